#include "game/core/WholeFile.h"

#include <cerrno>
#include <fstream>
#include <sstream>
#include <system_error>

std::optional<std::string> readWholeFile(const std::filesystem::path& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file) return {};
    std::ostringstream bytes;
    bytes << file.rdbuf();
    return file.bad() ? std::nullopt : std::optional(std::move(bytes).str());
}

void writeWholeFile(const std::filesystem::path& path, std::string_view bytes) {
    auto beside = path;
    beside += ".new";
    std::ofstream file(beside, std::ios::binary | std::ios::trunc);
    file.write(bytes.data(), static_cast<std::streamsize>(bytes.size()));
    file.close();
    if (!file) throw std::system_error(errno, std::generic_category(), beside.string());
    std::filesystem::rename(beside, path);
}
