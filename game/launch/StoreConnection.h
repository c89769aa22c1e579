#pragma once
#include "engine/data/Value.h"

// Tells the phone's store which products there are, as the server lists them. Nobody waits for it: without a store the
// game goes on.
void connectStore(const List& products);
