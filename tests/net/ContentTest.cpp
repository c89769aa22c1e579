// What the client downloads, and what it makes of it.
#include "ContentFixture.h"

#include "engine/anim/SkeletonData.h"
#include "engine/assets/Atlases.h"
#include "engine/ui/Panel.h"
#include "game/net/UIAtlasManager.h"

#include <fstream>

TEST_F(ContentTest, DownloadsSurviveWhatNetworksDo) {
    auto file = tables.at(0);
    std::map<std::string, std::int64_t> wanted{{file.filename, file.filesize}};
    // Nothing has been fetched yet, so the wanted file is missing.
    EXPECT_FALSE(DownloadController::checkFilesCompletion(file.type, wanted));
    // Each trouble spoils one answer, in this order: an error status, a broken transfer, changed
    // bytes. None is left for the fourth try.
    for (GameServer::Trouble trouble : {GameServer::Trouble{.httpStatus = 404}, {.cut = true}, {.damage = true}})
        server->next(trouble);
    EXPECT_TRUE(download({file, file})) << "the same file twice is one, and the fourth try succeeds";
    EXPECT_TRUE(has(file) && DownloadController::checkFilesCompletion(file.type, wanted));
    // Completeness goes by size as well: one byte more than the file has, and it counts as
    // incomplete.
    wanted[file.filename] += 1;
    EXPECT_FALSE(DownloadController::checkFilesCompletion(file.type, wanted));

    // Four bad answers use up every try. The damaged file must not stay behind as if it were good,
    // and the failure must not block the next batch.
    for (int i = 0; i < 4; ++i) server->next({.damage = true});
    EXPECT_FALSE(download({tables.at(1)}));
    EXPECT_FALSE(has(tables.at(1)));
    EXPECT_TRUE(download(tables)) << "the player can go on";
    EXPECT_TRUE(std::ranges::all_of(tables, has));
    // An empty batch has nothing that can fail and succeeds at once.
    EXPECT_TRUE(download({}));
}

TEST_F(ContentTest, OnlyHashesBecomeFiles) {
    // The name becomes part of a path, so steps upwards, absolute paths and an empty name are
    // refused, for fetching as well as for looking up. Capital letters are refused too, though
    // they are hex digits.
    for (std::string name : {"../keys.json", "", "ABCDEFABCDEFABCDEFABCDEFABCDEFABCDEFABCD", "/etc/passwd"}) {
        auto file = tables.at(0);
        file.filename = name;
        EXPECT_FALSE(download({file})) << name;
        EXPECT_FALSE(DownloadController::checkFilesExistsAndVerify(file.type, name, false)) << name;
    }
}

TEST_F(ContentTest, AFullDiskFailsTheDownload) {
    // The temporary stream creates the file and closes it at once.
    std::ofstream(data / "device"); // a file where the folder should be: nothing can be written
    EXPECT_FALSE(download({tables.at(0)}));
}

TEST_F(ContentTest, TellsHowFarItIs) {
    DownloadController batch;
    // With no files to fetch the progress is already complete, which avoids a share of nothing.
    EXPECT_EQ(batch.checkDownloadProgress(), 1);
    Awaited run(batch.downloadFilesBatch(tables));
    float last = 0;
    while (run.running()) {
        // Asked twice per step without anything running in between, so both calls give the same
        // value. It may stand still but never fall.
        EXPECT_GE(batch.checkDownloadProgress(), last);
        last = batch.checkDownloadProgress();
        world.step();
    }
    // The last value read is from before the final step, so it need not be 1 yet.
    EXPECT_GT(last, 0.5f);
    EXPECT_EQ(batch.checkDownloadProgress(), 1);

    // No share can be worked out from a size of 0, so a small fixed value shows that something has
    // begun.
    tables.at(0).filesize = 0; // an unknown size
    run = Awaited(batch.downloadFilesBatch({tables.at(0)}));
    EXPECT_EQ(batch.checkDownloadProgress(), 0.01f);
    // Stopping destroys the coroutine in the middle of its work. The controller must still report
    // itself done, or whoever waits for it would wait forever.
    run.stop();
    EXPECT_TRUE(batch.IsDone());
}

TEST_F(ContentTest, TextsOfALanguageReplaceThoseOfAnother) {
    auto speak = [&](std::string language) {
        std::optional<LocalizationHelper::Texts> read;
        // The coroutine takes what it needs as parameters and captures nothing: its captures would
        // live in the lambda and be gone once speak() returns. The result is written through a
        // reference to a local, so loading has to finish within the run below.
        auto load = [](std::string language, auto& read) -> Routine {
            read = co_await LocalizationHelper::getDataDictByZipNameAsync(language);
        };
        world.start(load(language, read));
        world.run(0.1);
        // The result stays empty when loading fails, and the texts in use are then left alone.
        if (!read) return false;
        LocalizationHelper::updateLocalizationByDataDict(std::move(*read));
        return true;
    };
    EXPECT_TRUE(speak("en")) << "without its package there is nothing to say";
    EXPECT_EQ(localised("[[common_back]]"), "[[common_back]]");
    EXPECT_TRUE(download(texts));
    EXPECT_TRUE(speak("en"));
    EXPECT_EQ(localised("[[common_back]]"), "Back");
    // Each line is treated by itself. The first has one known key and is filled in, an unknown key
    // stays, and a line with two keys is left as it is.
    EXPECT_EQ(LocalizationHelper::GetLocalizedString("Go [[common_back]]!\n[[no_key]]\n[[common_back]] [[common_ok]]"),
              "Go Back!\n[[no_key]]\n[[common_back]] [[common_ok]]");
    EXPECT_TRUE(speak("zh-Hant"));
    EXPECT_NE(localised("[[common_back]]"), "Back");

    auto& package = texts.at(0);
    // Overwritten in place, so the file exists under the right name but can't be read as a
    // package.
    std::ofstream(DownloadController::folderOf(package.type) / package.filename) << "damaged";
    EXPECT_FALSE(speak(package.name));
}

TEST_F(ContentTest, DownloadedAssetsAreFoundByName) {
    auto& assets = AssetBundleManager::GetInstance();
    EXPECT_TRUE(download(tables));
    world.start(assets.Initialize());
    world.run(0.1);
    // Load() only uses what is already on the device, whereas LoadAsync() below fetches a missing
    // bundle.
    EXPECT_FALSE(assets.Load("#hero_1-spine")) << "its bundle isn't here";

    // An address left over from an earlier run must not decide where bundles come from: the loads
    // below succeed in spite of it.
    assets.DownloadPath = "http://127.0.0.1:1/"; // where the server was the last time
    world.start(assets.LoadAsync("#hero_1-spine"));
    // The unknown name in the list must not keep the others from loading.
    world.start(UIAtlasManager::Preload({"#hero_1-atlasicon", "#hero_2-atlasicon", "#nobody-atlasicon"}));
    world.run(1);
    EXPECT_TRUE(world.service<Skeletons>().find("hero_1-spine"));
    auto& panel = world.root().addChild("Panel").add<Panel>();
    auto& sprite = panel.object().addChild("Icon").add<Sprite>();
    EXPECT_TRUE(UIAtlasManager::SetSprite("#hero_1-atlasicon", sprite));
    EXPECT_EQ(sprite.spriteName(), "hero_1-atlasicon");
    // A name that can't be found leaves the sprite with the picture it had.
    EXPECT_FALSE(UIAtlasManager::SetSprite("#nobody-atlasicon", sprite));
    EXPECT_EQ(sprite.spriteName(), "hero_1-atlasicon");

    // Without this the bundle would still be served from memory and the damaged files never read.
    assets.ClearCache();
    for (auto& file :
         std::filesystem::directory_iterator(DownloadController::folderOf(DownloadController::Asset_Bundle)))
        std::ofstream(file.path()) << "damaged";
    // The damaged file is refused, not used. Loading asynchronously then replaces it from the
    // server.
    EXPECT_FALSE(assets.Load("#hero_1-spine"));
    world.start(assets.LoadAsync("#hero_1-spine"));
    world.run(1);
    EXPECT_TRUE(world.service<Skeletons>().find("hero_1-spine")) << "fetched again";

    // Nobody has asked for this one before: the service brings it by itself.
    EXPECT_TRUE(world.service<Skeletons>().find("hero_2-spine"));
    // A name that belongs to no bundle gives nothing, even though the service may fetch by itself.
    EXPECT_FALSE(world.service<Skeletons>().find("hero_999-spine"));
    // Clearing the cache also drops the atlases made from it, so the same name leads to a newly
    // made one.
    auto before = world.service<Atlases>().find("icons");
    assets.ClearCache();
    EXPECT_NE(world.service<Atlases>().find("icons"), before);
}
