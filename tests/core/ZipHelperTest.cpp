/*
 * Packs small 7z archives with libarchive and checks what ZipHelper makes of them: whole, cut
 * short and missing.
 */
#include "game/core/ZipHelper.h"
#include "game/core/WholeFile.h"
#include "tests/TestFolder.h"

#include <archive.h>
#include <archive_entry.h>
#include <gtest/gtest.h>

#include <map>

namespace {
// Size and type must be set before the header is written, as the header carries them. The map
// gives the entries in the order of their names.
void pack(const std::filesystem::path& target, const std::map<std::string, std::string>& files) {
    archive* out = archive_write_new();
    archive_write_set_format_7zip(out);
    ASSERT_EQ(archive_write_open_filename(out, target.c_str()), ARCHIVE_OK);
    for (auto& [name, content] : files) {
        archive_entry* entry = archive_entry_new();
        archive_entry_set_pathname(entry, name.c_str());
        archive_entry_set_size(entry, static_cast<la_int64_t>(content.size()));
        archive_entry_set_filetype(entry, AE_IFREG);
        archive_write_header(out, entry);
        archive_write_data(out, content.data(), content.size());
        archive_entry_free(entry);
    }
    // Also closes the archive, which writes its end; before this the file is incomplete.
    archive_write_free(out);
}
} // namespace

TEST(ZipHelper, UnpacksEverythingSideBySide) {
    TestFolder folder;
    std::string large(300'000, 'x');
    // Only the last part of a name counts: "in/side/two" becomes out/two, and "../../three" stays
    // inside the target as out/three.
    pack(folder / "a.7z", {{"one", "1"}, {"in/side/two", large}, {"../../three", "3"}});
    ZipHelper::unzip(folder / "a.7z", folder / "out");
    EXPECT_EQ(readWholeFile(folder / "out/one"), "1");
    EXPECT_EQ(readWholeFile(folder / "out/two"), large);
    EXPECT_EQ(readWholeFile(folder / "out/three"), "3");

    auto bytes = *readWholeFile(folder / "a.7z");
    // A 7z file has its directory of entries at the end, so half a file has lost it and must
    // throw.
    bytes.resize(bytes.size() / 2);
    writeWholeFile(folder / "a.7z", bytes);
    EXPECT_THROW(ZipHelper::unzip(folder / "a.7z", folder / "out"), std::runtime_error);
    EXPECT_THROW(ZipHelper::unzip(folder / "none.7z", folder / "out"), std::runtime_error);
}
