#pragma once
#include "server/Account.h"

// Somebody who has been everywhere and owns everything, to look at any screen. The static tables must be current.
void makeRich(Account& account);
