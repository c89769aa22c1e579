/*
 * Unpacks 7z archives with libarchive, either into a folder or into memory. eachFile walks through
 * the entries and hands each regular file's name to a visitor, together with a function that
 * streams its bytes; unzip and read differ only in where they let these flow. Errors of the
 * archive leave as exceptions from check.
 */
#include "game/core/ZipHelper.h"

#include <archive.h>
#include <archive_entry.h>
#include <fmt/format.h>

#include <fstream>
#include <functional>
#include <memory>
#include <sstream>
#include <stdexcept>

namespace {
using Copy = std::function<void(std::ostream& into)>;

// The visitor must call its Copy before it returns: the bytes come from the entry at which the
// archive stands just then.
void eachFile(const std::filesystem::path& path,
              const std::function<void(const std::string& name, const Copy&)>& visit) {
    std::unique_ptr<archive, decltype(&archive_read_free)> source(archive_read_new(), archive_read_free);
    auto check = [&](la_ssize_t result) {
        // Sizes, the end of the archive and mere warnings pass; ARCHIVE_FAILED and ARCHIVE_FATAL
        // lie below ARCHIVE_WARN and throw.
        if (result >= ARCHIVE_WARN) return result;
        const char* why = archive_error_string(source.get());
        throw std::runtime_error(fmt::format("can't unpack {}: {}", path.string(), why ? why : "it is damaged"));
    };
    check(archive_read_support_format_7zip(source.get()));
    check(archive_read_open_filename(source.get(), path.c_str(), 1 << 16));
    std::vector<char> part(1 << 16);
    auto copy = [&](std::ostream& into) {
        while (auto size = check(archive_read_data(source.get(), part.data(), part.size())))
            into.write(part.data(), size);
    };
    archive_entry* entry = nullptr;
    while (check(archive_read_next_header(source.get(), &entry)) != ARCHIVE_EOF) {
        const char* inside = archive_entry_pathname(entry);
        // Only the last part of the path counts: "a/b.txt" becomes "b.txt". Of two files with the
        // same last part, the later one replaces the earlier.
        auto name = std::filesystem::path(inside ? inside : "").filename();
        if (archive_entry_filetype(entry) != AE_IFREG || name.empty() || name == "." || name == "..") continue;
        visit(name, copy);
    }
}
} // namespace

std::vector<std::string> ZipHelper::unzip(const std::filesystem::path& path, const std::filesystem::path& folder) {
    std::vector<std::string> names;
    std::filesystem::create_directories(folder);
    eachFile(path, [&folder, &names](const std::string& name, const Copy& copy) {
        auto target = folder / name, beside = folder / (name + ".new");
        std::ofstream file(beside, std::ios::binary | std::ios::trunc);
        copy(file);
        // Closing writes out what is still buffered, so a full disk may show only here; the stream
        // has to be checked after it and before the rename.
        file.close();
        if (!file) throw std::runtime_error(fmt::format("can't write {}", target.string()));
        std::filesystem::rename(beside, target);
        names.push_back(name);
    });
    return names;
}

std::map<std::string, std::string> ZipHelper::read(const std::filesystem::path& path) {
    std::map<std::string, std::string> files;
    eachFile(path, [&files](const std::string& name, const Copy& copy) {
        std::ostringstream bytes;
        copy(bytes);
        files[name] = std::move(bytes).str();
    });
    return files;
}
