#pragma once
#include "engine/data/Value.h"

#include <string>
#include <string_view>

// MessagePack, in which the game server answers. Maps keep their order. Text keys only; bytes become texts.
Value decodeMessagePack(std::string_view bytes); // throws std::invalid_argument if it is malformed
std::string encodeMessagePack(const Value& value);
