#include "game/core/WholeFile.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <algorithm>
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

namespace {
[[noreturn]] void fail(const std::filesystem::path& path) {
    throw std::system_error(errno, std::generic_category(), path.string());
}
} // namespace

void writeWholeFile(const std::filesystem::path& path, std::string_view bytes) {
    auto beside = path;
    beside += ".new";
    int file = open(beside.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
    if (file < 0) fail(beside);
    bool written = true;
    while (written && !bytes.empty()) {
        auto count = write(file, bytes.data(), bytes.size());
        written = count >= 0 || errno == EINTR;
        bytes.remove_prefix(static_cast<std::size_t>(std::max<ssize_t>(count, 0)));
    }
    // On the disk before the name is: else a battery that dies may leave an empty file.
    written = written && fsync(file) == 0;
    int problem = errno;
    close(file);
    errno = problem;
    if (!written) fail(beside);
    std::filesystem::rename(beside, path);
}

void holdFolder(const std::filesystem::path& folder) {
    int held = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC); // the system lets go of it, also after a crash
    for (int tries = 80; flock(held, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK; usleep(50'000))
        if (--tries == 0) throw std::runtime_error("it is open already"); // else the one before may still be closing
}
