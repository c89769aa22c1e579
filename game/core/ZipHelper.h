#pragma once
#include <filesystem>
#include <map>
#include <string>
#include <vector>

// Unpacks a whole 7z archive, its files side by side: folders inside it don't count. Each file takes its place only
// when it is whole. Throws std::runtime_error if the archive is damaged or the disk is full; on any thread.
namespace ZipHelper {
std::vector<std::string> unzip(const std::filesystem::path& archive,
                               const std::filesystem::path& folder);           // their names
std::map<std::string, std::string> read(const std::filesystem::path& archive); // the same without a disk: name → bytes
} // namespace ZipHelper
