#pragma once
#include "engine/data/Value.h"

#include <string_view>

// Texts holding JSON, as tables and replies have them. What isn't there or isn't of the wanted kind is empty.
Value parseJson(std::string_view text);
Dict parseJsonObject(std::string_view text);
List parseJsonArray(std::string_view text);
