#pragma once
#include <initializer_list>
#include <string>
#include <string_view>

// "{0} of {1}" with its values in place. A translation may leave some out, or ask for more than there are.
std::string filled(std::string_view text, std::initializer_list<std::string_view> values);

std::string levelText(int level); // "Lv 5"

// Whether "2 day" becomes "2 days". Chinese has no such ending, nor do the short "h" and "d".
bool takesPluralS(std::string_view unit);
