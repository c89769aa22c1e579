#pragma once
#include <string>
#include <string_view>

// "a%20b" is "a b", as addresses and forms write it.
std::string unescaped(std::string_view text);
