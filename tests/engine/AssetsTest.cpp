/*
 * Packs named assets into the bytes of a bundle, writes them to a file in a test folder and opens
 * that file again. From there the tests look at the names, kinds and contents that come back, at
 * files cut short, and at the step from an opened bundle to the atlases of a world. The fixture
 * holds the folder and the path, so each test writes its own bundle before it opens one.
 */
#include "engine/assets/AssetLoader.h"
#include "engine/assets/Atlases.h"
#include "engine/assets/Bundle.h"
#include "engine/scene/World.h"
#include "tests/TestFolder.h"

#include <gtest/gtest.h>

#include <fstream>

namespace {
Bundle::Bytes bytesOf(std::string_view text) {
    return {text.begin(), text.end()};
}

struct Assets : testing::Test {
    TestFolder folder;
    std::filesystem::path file = folder / "assets.bundle";
    void write(const Bundle::Bytes& bytes) {
        // The stream is a temporary, closed at the end of this statement, so a bundle opened right
        // afterwards finds all the bytes on disk.
        std::ofstream(file, std::ios::binary)
            .write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
    }
};

TEST_F(Assets, BundleGivesBackWhatWasPacked) {
    std::map<std::string, Bundle::Asset> assets{{"note", {"text", bytesOf("hello")}}, {"empty", {"text", {}}}};
    write(Bundle::pack(assets));
    auto bundle = Bundle::open(file);
    ASSERT_TRUE(bundle);
    EXPECT_EQ(bundle->names(), (std::vector<std::string>{"empty", "note"}));
    EXPECT_EQ(bundle->kind("note"), "text");
    EXPECT_EQ(bundle->read("note"), bytesOf("hello"));
    EXPECT_EQ(bundle->read("other"), std::nullopt);
}

TEST_F(Assets, DamagedBundlesAreRefused) {
    auto good = Bundle::pack({{"note", {"text", bytesOf("hello")}}});
    EXPECT_FALSE(Bundle::open(file)) << "no file";
    for (std::size_t length : {std::size_t(0), std::size_t(10), good.size() / 2, good.size() - 1}) {
        write({good.begin(), good.begin() + static_cast<std::ptrdiff_t>(length)});
        EXPECT_FALSE(Bundle::open(file)) << length << " bytes";
    }
}

TEST_F(Assets, SpritesOfAnAtlas) {
    Picture picture(4, 2);
    picture.at(3, 1)[0] = 200;
    picture.at(3, 1)[3] = 255;
    auto list = bytesOf(
        R"({"dot": {"area": [3, 1, 4, 2], "border": [0, 0, 0, 0], "size": [1, 1], "offset": [0, 0], "scale": 0.5}})");
    write(Bundle::pack({{"ui", {"atlas", list}},
                        {"ui.png", {"picture", picture.toPng()}},
                        {"broken", {"atlas", list}},
                        {"broken.png", {"picture", bytesOf("no picture")}}}));
    World world;
    installAssets(world, *Bundle::open(file));
    auto atlas = world.service<Atlases>().find("ui");
    // The texture is read further down, after the file has lost its name, so reading must not open
    // the path again.
    std::filesystem::remove(file);
    ASSERT_TRUE(atlas);
    ASSERT_TRUE(atlas->find("dot"));
    // The area runs from pixel (3, 1) to (4, 2) in a picture of 4 by 2: 3/4 = 0.75 and 1/2 = 0.5,
    // up to (1, 1).
    EXPECT_EQ(atlas->uvOf(*atlas->find("dot")), (Rect{{0.75f, 0.5f}, {1, 1}}));
    EXPECT_EQ(atlas->texture->read()->at(3, 1)[0], 200);
    EXPECT_EQ(atlas->find("dash"), nullptr);
    EXPECT_FALSE(world.service<Atlases>().find("broken"));
}
} // namespace
