#pragma once
#include <string>
#include <string_view>

// Tables and code name downloaded art by keys such as "#hero_21-icon"; the asset itself goes without the sign.
inline std::string_view assetName(std::string_view key) {
    return key.starts_with('#') ? key.substr(1) : key;
}
