#pragma once
#include <filesystem>
#include <string>
#include <string_view>

// Digests as 40 lower-case hexadecimal digits, on any thread
namespace HashHelper::SHA1 {
std::string getHashByString(std::string_view text);               // or bytes
std::string getHashByFilePath(const std::filesystem::path& path); // empty if there is no such file
} // namespace HashHelper::SHA1
