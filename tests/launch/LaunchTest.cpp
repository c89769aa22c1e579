// From a cold start to the title, against the real server.
#include "engine/device/SocialLogin.h"
#include "engine/scene/Scenes.h"
#include "engine/text/TextStore.h"
#include "game/core/DatabaseZManager.h"
#include "game/core/InfoController.h"
#include "game/core/SerializationZManager.h"
#include "game/launch/AppDelegateZManager.h"
#include "game/launch/TitleSeam.h"
#include "game/model/AccountRequests.h"
#include "game/model/LocalSettingData.h"
#include "game/model/User.h"
#include "game/model/UserHeroList.h"
#include "game/net/AssetBundleManager.h"
#include "game/net/DownloadController.h"
#include "game/net/ServerConnection.h"
#include "game/ui/Loading.h"
#include "tests/LaunchedGame.h"

#include <fstream>

namespace {
// Counts how often the game gets to its title. The base class is given a routine that only counts,
// so a test ends its way there instead of going on into the title itself.
struct LaunchTest : LaunchedGame {
    int titles = 0;

    void startGame() {
        // Set back before the start, so that reachesTitle() can't be satisfied by a title from an
        // earlier one.
        titles = 0;
        LaunchedGame::startGame([this]() -> Routine {
            ++titles;
            co_return;
        });
    }
    // The number counts from the last startGame(). A game that begins again by itself, after a
    // popup for example, adds to the same count.
    bool reachesTitle(int times = 1) {
        return world->runUntil([&] { return titles >= times; }, 60);
    }
    std::size_t filesOnDevice() {
        std::size_t count = 0;
        // With an error code the iterator of a folder that doesn't exist is simply at its end;
        // without one it would throw on a device that has downloaded nothing yet.
        std::error_code missing;
        for (auto type : {DownloadController::DBFile, DownloadController::ZIP, DownloadController::Asset_Bundle})
            for (auto& file : std::filesystem::directory_iterator(DownloadController::folderOf(type), missing))
                count += DownloadController::isHash(file.path().filename().string());
        return count;
    }
};
} // namespace

TEST_F(LaunchTest, ANewDeviceGetsAnAccountAndTheContent) {
    startGame();
    ASSERT_TRUE(says("DownloadPopup/progressBar"));
    ASSERT_TRUE(reachesTitle());
    EXPECT_FALSE(ServerConnection::accessToken().empty());
    EXPECT_FALSE(LocalSettingData::current()->heroDataList.empty());
    EXPECT_EQ(localised("[[common_back]]"), "Back");
    world->run(2);
    EXPECT_FALSE(Loading::IsActive() || world->shows("DownloadPopup"));

    Awaited done(skipTutorial());
    world->run(2);
    EXPECT_TRUE(done.value() && User::current()->tutor_complete);
    EXPECT_FALSE(UserHeroList::current()->empty());

    startGame(); // everything is there, and so is the player
    ASSERT_TRUE(reachesTitle());
    EXPECT_FALSE(UserHeroList::current()->empty());
    // One title and no more: the second start got there without beginning again on the way.
    EXPECT_EQ(titles, 1);
}

// Each message is given twice, as a network may repeat itself. Were the speed noted again at the
// second shown(false), the 0 of the standing clock would replace the 2, and the game would never
// go on.
TEST(AppDelegate, TheGameStandsStillWhileTheNetworkCoversIt) {
    TestWorld world;
    AppDelegateZManager::GetInstance();
    world.clock.scale = 2;
    auto& shown = SocialLogin::GetInstance().gameShown;
    for (int told = 0; told < 2; ++told) shown(false);
    double covered = world.clock.game();
    world.run(1);
    EXPECT_EQ(world.clock.game(), covered);
    for (int told = 0; told < 2; ++told) shown(true);
    world.run(1);
    // One second at double speed moves the game's clock by 2.
    EXPECT_NEAR(world.clock.game(), covered + 2, 0.1) << "at the speed that it had";
}

TEST_F(LaunchTest, WaitsForTheServer) {
    startGame();
    // Changed before the world runs on, so that the start already meets the wrong address.
    ServerConnection::GetInstance().address = "https://127.0.0.1:1"; // nobody is there
    ASSERT_TRUE(says("FindNetworkPopup/centerBtn"));
    // Has to come before the tap, since the tap sets off the next try.
    findServer();
    world->tap("FindNetworkPopup/centerBtn");
    EXPECT_TRUE(reachesTitle());
}

// Each code is met by a fresh start, whose count of titles is 0 again. Reaching the title after
// the tap therefore shows that the game recovered from this very refusal.
TEST_F(LaunchTest, StartsAnewAfterWhatTheServerSays) {
    startGame();
    ASSERT_TRUE(reachesTitle());
    for (auto* code : {"100001", "100002", "100000"}) { // maintenance, any refusal, a token that counts no longer
        startGame();
        server->next({.errorCode = code});
        server->next({.errorCode = code}); // for the second try
        ASSERT_TRUE(says("GeneralPopup/okButton")) << code;
        world->tap("GeneralPopup/okButton");
        EXPECT_TRUE(reachesTitle()) << code;
    }
}

TEST_F(LaunchTest, AnOldGameIsSentToItsUpdate) {
    server->setVersion("app_min", "9.0");
    startGame();
    ASSERT_TRUE(says("GeneralPopup/okButton"));
    EXPECT_EQ(titles, 0);
    // The server is content with the game again before the button is tapped, because the tap leads
    // to another check of the version.
    server->setVersion("app_min", "1.0.0");
    world->tap("GeneralPopup/okButton");
    EXPECT_TRUE(reachesTitle());
}

// First a single cut and a single damaged answer, which have to be made good silently. Then so
// many cuts that the repeated tries run out and the player is asked. What was counted after the
// first part tells whether the second one ends with everything.
TEST_F(LaunchTest, DownloadsGoOnAfterTrouble) {
    startGame();
    ASSERT_TRUE(world->runUntil([&] { return world->shows("DownloadPopup"); }));
    server->next({.cut = true});
    server->next({.damage = true});
    ASSERT_TRUE(reachesTitle()) << "the player notices nothing";
    auto complete = filesOnDevice();

    // Takes away what the client has stored, so that there is something to download again.
    std::filesystem::remove_all(data / "client");
    startGame();
    ASSERT_TRUE(world->runUntil([&] { return world->shows("DownloadPopup"); }));
    for (int i = 0; i < 60; ++i) server->next({.cut = true});
    ASSERT_TRUE(says("GeneralPopup/okButton")) << "not even a second try helped";
    // Drops the cuts that are still waiting, or the next try would run into them as well.
    server->calmDown();
    EXPECT_LT(filesOnDevice(), complete);
    world->tap("GeneralPopup/okButton");
    EXPECT_TRUE(reachesTitle());
    EXPECT_EQ(filesOnDevice(), complete);
}

// Also from a server that has moved since the last time
TEST_F(LaunchTest, DamagedFilesAreFetchedAgain) {
    startGame();
    ASSERT_TRUE(reachesTitle());
    auto& info = InfoController::GetInstance();
    std::pair<DownloadController::FileType, std::string> needed[]{
        // at each start; others are seen to when they are
        {DownloadController::DBFile, info.getInstanceInfo<DBFileNames>()->tableNameToHash.at("tbl_hero")},
        {DownloadController::Asset_Bundle, info.getInstanceInfo<ABFileNames>()->bundleNameToHash.at("figures")}};
    for (auto& [type, name] : needed) {
        // Keeps the name, which is the hash, but replaces the content, so the two no longer match.
        // The stream is a temporary and closes at the end of the line, before the game starts
        // again.
        std::ofstream(DownloadController::folderOf(type) / name) << "damaged";
        start();
        startGame();
        ASSERT_TRUE(reachesTitle());
        EXPECT_TRUE(DownloadController::checkFilesExistsAndVerify(type, name, true));
    }
}

TEST_F(LaunchTest, AStartThatIsCutOffDoesNoHarm) {
    startGame();
    ASSERT_TRUE(world->runUntil([&] { return world->shows("DownloadPopup"); }));
    // Long enough to be in the middle of the download, not at its end. What is half done by then
    // is what the next start finds.
    world->run(0.2);
    start();
    startGame();
    EXPECT_TRUE(reachesTitle());
}

TEST_F(LaunchTest, OnTheWayToTheLobbyNewContentIsFetched) {
    startGame();
    ASSERT_TRUE(reachesTitle());
    auto& scenes = world->service<Scenes>();
    // An empty scene is enough, as the test only asks whether the way through DownloadScene ends
    // there.
    scenes.define("LobbyScene", [](Object&) {});
    // Waits for DownloadScene first. From the second call on LobbyScene is still the current one
    // at the beginning, and waiting for it alone would succeed at once.
    auto reachesLobby = [&] {
        Loading::LoadScene("DownloadScene");
        world->runUntil([&] { return scenes.current() == "DownloadScene"; }, 10);
        return world->runUntil([&] { return scenes.current() == "LobbyScene"; }, 30);
    };
    // Names the bundles that are absent or damaged, each followed by a space, so that one
    // comparison covers the whole list.
    auto missing = [] {
        std::string names;
        for (auto& [bundle, file] : InfoController::GetInstance().getInstanceInfo<ABFileNames>()->bundleNameToHash)
            if (!DownloadController::checkFilesExistsAndVerify(DownloadController::Asset_Bundle, file, true))
                names += bundle + " ";
        return names;
    };
    EXPECT_EQ(missing(), "offers portraits scenes ") << "a newcomer waits only for what the story shows";
    EXPECT_TRUE(reachesLobby());
    // Portraits stay missing even now: the way to the lobby doesn't wait for them. The same holds
    // below, after all the bundles were removed.
    EXPECT_EQ(missing(), "portraits ");
    for (auto& file :
         std::filesystem::directory_iterator(DownloadController::folderOf(DownloadController::Asset_Bundle)))
        std::filesystem::remove(file);
    EXPECT_TRUE(reachesLobby());
    EXPECT_EQ(missing(), "portraits ");

    // Refused, the player may try again, and back out of going back.
    for (int i = 0; i < 2; ++i) server->next({.errorCode = "100002"});
    Loading::LoadScene("DownloadScene");
    ASSERT_TRUE(says("GeneralPopup/leftButton"));
    // The left button asks whether to go back to the home page, the left one there declines, and
    // the right one of the first popup then tries again. The two refusals are used up by now, so
    // this try succeeds.
    world->tap("GeneralPopup/leftButton");
    world->run(1);
    EXPECT_EQ(world->text("GeneralPopup/textDesc"), localised("[[common_confirm_back_homepage]]"));
    world->tap("GeneralPopup/leftButton");
    world->run(1);
    world->tap("GeneralPopup/rightButton");
    EXPECT_TRUE(world->runUntil([&] { return scenes.current() == "LobbyScene"; }, 30));
}

TEST_F(LaunchTest, ASecondRetryWithoutNetworkHasToWait) {
    startGame();
    ASSERT_TRUE(reachesTitle());
    auto& screen = *ServerConnection::GetInstance().screen;
    bool again = false;
    // Sets again only once the popup has been answered. The routine uses what the lambda has
    // captured, so the lambda has to outlive it; that is why it has a name here.
    auto ask = [&](bool atOnce) -> Routine {
        again = false;
        co_await screen.showNoNetwork("lost", atOnce);
        again = true;
    };
    for (bool atOnce : {true, false}) {
        world->start(ask(atOnce));
        world->run(1);
        // The back key must not count as an answer. With atOnce false, again would otherwise be
        // true before the button allows it.
        world->press(Key::Back);
        world->tap("FindNetworkPopup/centerBtn");
        world->run(1);
        EXPECT_EQ(again, atOnce);
    }
    // Two seconds have run since the popup opened, so a wait of 30 shows 28.
    EXPECT_EQ(world->text("FindNetworkPopup/centerBtn"), "28");
    world->run(30);
    world->tap("FindNetworkPopup/centerBtn");
    world->run(1);
    EXPECT_TRUE(again);
}

TEST_F(LaunchTest, AnAccountMovesToAnotherDevice) {
    startGame();
    ASSERT_TRUE(reachesTitle());
    auto& connection = ServerConnection::GetInstance();
    // The quotation marks show that a password survives being packed into a request and compared
    // on the other side.
    const Credentials anna{.loginName = "anna", .password = "\"quoted\" pass"};
    auto created = connection.ask(ActionCreateUser(anna));
    world->run(2);
    ASSERT_TRUE(created.value());
    world->start(enterAccount(*created.value().result));
    world->run(2);
    Awaited{skipTutorial()};
    world->run(2);
    // Noted before the device is emptied, to tell the old account from the one that the new device
    // gets by itself.
    int account = User::current()->account_id;

    std::filesystem::remove_all(data / "client"); // now on the other one
    startGame();
    ASSERT_TRUE(reachesTitle());
    EXPECT_NE(User::current()->account_id, account);
    auto logIn = [&](Credentials credentials) {
        auto asked = ServerConnection::GetInstance().ask(ActionLogin(credentials));
        world->run(5);
        return asked.value().result;
    };
    // The refusal leaves a popup, which has to be closed before the right password is tried.
    EXPECT_FALSE(logIn({.loginName = "anna", .password = "guessed"}));
    world->tap("GeneralPopup/okButton");
    auto reply = logIn(anna);
    ASSERT_TRUE(reply);
    world->start(enterAccount(std::move(*reply)));
    world->run(2);
    EXPECT_EQ(User::current()->account_id, account);
    EXPECT_FALSE(UserHeroList::current()->empty() || LocalSettingData::current()->heroDataList.empty());
    startGame(); // and stays there
    ASSERT_TRUE(reachesTitle());
    EXPECT_EQ(User::current()->account_id, account);
}

TEST_F(LaunchTest, AServerThatBeginsAnewIsBelieved) {
    auto becomePlayer = [this] {
        Awaited done(skipTutorial());
        world->run(2);
        EXPECT_TRUE(done.value() && User::current()->tutor_complete);
    };
    start(); // its answers have higher numbers than those of a new one
    startGame();
    ASSERT_TRUE(reachesTitle());
    becomePlayer();
    // The old server has to be gone before its files are removed. The copy goes too, or the old
    // accounts would still be on the disk.
    server.reset();
    for (auto* file : {"accounts.sqlite", "accounts.sqlite.copy"}) std::filesystem::remove(data / file);
    start();
    findServer();
    restartGame();
    ASSERT_TRUE(says("GeneralPopup/okButton")) << "it doesn't know him";
    world->tap("GeneralPopup/okButton");
    // The second title: startGame() wasn't called in between, so the one from before still counts.
    ASSERT_TRUE(reachesTitle(2));
    world->run(2);
    auto created = ServerConnection::GetInstance().ask(ActionCreateUser({.loginName = "anna", .password = "secret"}));
    world->run(2);
    ASSERT_TRUE(created.value());
    world->start(enterAccount(*created.value().result));
    world->run(2);
    // Done once more on the new server, to show that the client accepts its answers although their
    // numbers begin low again.
    becomePlayer();
}
