#pragma once
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

std::optional<std::string> readWholeFile(const std::filesystem::path& path); // none if it can't be read
// Writes beside the old file and takes its place only when everything is there: whenever the program is killed, the old
// or the new content is whole. Throws std::system_error if it can't be written.
void writeWholeFile(const std::filesystem::path& path, std::string_view bytes);
// The folder is this program's alone until it ends: two would write over each other's files. Throws if another one
// still has it after some seconds.
void holdFolder(const std::filesystem::path& folder);
