#pragma once
#include <filesystem>
#include <string>

// Content names a web page by its file in content/pages. Clients get where it lies on this machine.
std::string pageAddress(const std::filesystem::path& file);
