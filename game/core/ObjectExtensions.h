#pragma once
#include "engine/data/Value.h"

#include <cstdint>
#include <string>

// Loosely typed values of replies and JSON texts as what they should be. The server writes numbers as numbers or as
// texts, so a value goes by its text: 7 and "7" are both the number 7; 7.5 is no integer, and true is no number.
// What doesn't convert throws std::invalid_argument.
namespace ObjectExtensions {
int ToInt(const Value& source);
std::int64_t ToInt64(const Value& source);
float ToFloat(const Value& source);
double ToDouble(const Value& source);
bool ToBool(const Value& source);
std::string ToText(const Value& source); // never throws; null is empty, a map or list its JSON
} // namespace ObjectExtensions
