// From an empty device to the home, and what the player does about his account on the way
#include "engine/base/AtEnd.h"
#include "engine/base/Log.h"
#include "engine/device/SocialLogin.h"
#include "engine/scene/Scenes.h"
#include "engine/sound/Sounds.h"
#include "engine/text/TextStore.h"
#include "engine/ui/InputField.h"
#include "game/battle/view/BattleScene.h"
#include "game/core/HashHelper.h"
#include "game/core/UserDefaultZManager.h"
#include "game/features/growth/LevelUps.h"
#include "game/features/lobby/LobbyScene.h"
#include "game/features/lobby/MainMenuLayer.h"
#include "game/features/lobby/NextStage.h"
#include "game/features/lobby/OptionPopupController.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/User.h"
#include "game/net/DownloadController.h"
#include "game/purchases/ShopManager.h"
#include "game/ui/LayerController.h"
#include "game/ui/SoundZManager.h"
#include "tests/AsOnServer.h"
#include "tests/LaunchedGame.h"

#include <regex>

namespace {
struct TitleTest : LaunchedGame {
    void startGame() { LaunchedGame::startGame(enterTitle); }
    // Waits until the named layer is the current one and no layer is moving any more, with 60 as
    // the limit. The extra run lets whatever opens on arrival appear, and the comma makes the
    // result true after it. Popups stay open, so a test that wants to read them calls this and not
    // stands.
    bool arrivesAt(std::string_view screen) {
        auto& layers = LayerController::GetInstance();
        auto isThere = [&] {
            auto* layer = layers.getCurrentLayer();
            return layer && layer->object().name == screen && layers.isAllLayerStaticOrHidden();
        };
        return world->runUntil(isThere, 60) && (world->run(1), true);
    }
    bool stands(std::string_view screen) {
        if (!arrivesAt(screen)) return false;
        if (screen == "LobbyLayer") closePopups();
        return true;
    }
    // Counts the local days since 1970 and shifts them by four, because the first of them was a
    // Thursday. On a Friday the remainder is 5, so Monday gives (1 + 7 - 5) % 7 = 3 days. If it is
    // that day already, the result is 0. The added 7 keeps the difference from becoming negative.
    int untilDay(int weekDay) const {                             // Monday 1 to Sunday 7
        constexpr std::int64_t day = 24 * 60 * 60, aThursday = 4; // in 1970
        return static_cast<int>((weekDay + 7 - ((server->time() + *zone) / day + aThursday) % 7) % 7);
    }
    // The refusal is queued twice, so that a second attempt meets it as well. Call it directly
    // before the press it is meant for, or another request may use it up.
    void refuseNext() {
        for (int attempt = 0; attempt < 2; ++attempt) server->next({.errorCode = "2000"});
    }
    // The run after the tap gives popups and answers time to appear before the next step looks for
    // them. A failed tap is reported with its path, but the test goes on.
    void press(const std::string& path) {
        EXPECT_TRUE(world->tap(path)) << path;
        world->run(1);
    }
    // Begins at the title and leaves the options open on their first tab, where the callers find
    // the account's buttons. It uses EXPECT because a fatal ASSERT can only stand in a function
    // that returns void.
    int openAccount() { // of a new player, whose number this is
        EXPECT_TRUE(stands("MainMenuLayer"));
        press("gameStartButton");
        EXPECT_TRUE(stands("LobbyLayer"));
        press("optionBtn");
        press("tabs[0]");
        return User::current()->account_id;
    }
};
} // namespace

TEST_F(TitleTest, ANewPlayerComesHomeAndFindsHisAccountAgain) {
    startGame();
    int account = openAccount();
    world->type("inputName", "Mira II");
    press("changeNameBtn");
    press("GeneralPopup/okButton");
    EXPECT_EQ(User::current()->name, "Mira II");
    EXPECT_NE(world->text("userNameLabel").find("Mira"), std::string::npos);

    press("createAccountBtn");
    world->type("accountIDInput", "mira");
    world->type("passwordInput", "one");
    // Only the capital letter differs, so the comparison has to respect case. Afterwards just this
    // field is typed again and the checkbox isn't touched, so the second attempt succeeds only if
    // the form has kept the rest.
    world->type("confirmPasswordInput", "One");
    press("CreateAccountPopup/checkbox");
    press("CreateAccountPopup/okButton"); // the passwords differ, and what he has typed stays
    press("GeneralPopup/okButton");
    world->type("confirmPasswordInput", "one");
    press("CreateAccountPopup/okButton");
    press("GeneralPopup/okButton");
    EXPECT_TRUE(User::current()->IsBindedWithPassword());

    press("logoutBtn");
    press("GeneralPopup/rightButton");
    ASSERT_TRUE(stands("MainMenuLayer"));
    press("logInButton");
    if (world->shows("GeneralPopup/rightButton")) press("GeneralPopup/rightButton"); // in place of the device's new one
    press("LoginOptionPopup/loginBtn");
    for (auto* password : {"two", "one"}) { // refused, he tries again
        world->type("AccountLoginPopup/accountIDInput", "mira");
        world->type("AccountLoginPopup/passwordInput", password);
        press("AccountLoginPopup/okButton");
        // The right password opens no message, so the loop ends before it would wait for one. The
        // comparison goes through std::string because two char pointers would compare addresses,
        // not letters.
        if (password == std::string("one")) break;
        ASSERT_TRUE(says("GeneralPopup/okButton"));
        press("GeneralPopup/okButton");
    }
    ASSERT_TRUE(stands("LobbyLayer"));
    // The same number shows that the login found the old account and didn't create another.
    EXPECT_EQ(User::current()->account_id, account);
    EXPECT_EQ(User::current()->name, "Mira II");
}

namespace {
// Stands in for a social network in which every login succeeds. The user id is constant, so
// logging in again after a logout names the same user, and that is how the server can find his
// account.
struct Network final : SocialLogin {
    bool in = false;
    bool exists() const override { return true; }
    Returning<bool> logIn() override {
        // The answer comes a frame later, so the game has to wait for it as for a real one.
        co_await nextFrame();
        co_return in = true;
    }
    void logOut() override { in = false; }
    bool loggedIn() const override { return in; }
    std::string userId() const override { return "mira@network"; }
    std::string token() const override { return "token"; }
};
} // namespace

TEST_F(TitleTest, ASocialAccountLeadsBackAsWell) {
    startGame();
    // The world exists only after startGame, so the network is put in place here, before the
    // account page needs it. The world owns it; the reference serves to look at its state later.
    auto& network = static_cast<Network&>(world->provide<SocialLogin>(std::make_unique<Network>()));
    int account = openAccount();
    press("fbBindBtn");
    press("GeneralPopup/okButton");
    EXPECT_TRUE(User::current()->IsBindedWithFacebook());
    press("logoutBtn");
    press("GeneralPopup/rightButton");
    ASSERT_TRUE(stands("MainMenuLayer"));
    // Leaving the account must also end the session with the network, which the binding had
    // opened.
    EXPECT_FALSE(network.in);
    press("gameStartButton"); // without an account he is asked for one
    press("LoginOptionPopup/fbLoginBtn");
    ASSERT_TRUE(stands("LobbyLayer"));
    EXPECT_EQ(User::current()->account_id, account);
}

TEST_F(TitleTest, APageOfTheDayLeadsOnAndOthersAreThereToRead) {
    // The clock has to be moved before the launch, so that the game already wakes up on a Monday.
    // The lobby is then awaited with arrivesAt, because stands would close the very page that is
    // to be read.
    server->moveClock(std::chrono::days(untilDay(1)));
    startGame();
    ASSERT_TRUE(arrivesAt("MainMenuLayer"));
    press("gameStartButton");
    ASSERT_TRUE(arrivesAt("LobbyLayer"));
    EXPECT_EQ(world->text("WebviewPopup/PageHeading"), "A new week, a new friend");
    press("WebviewPopup/PageLink");
    EXPECT_TRUE(stands("HeroSummonLayer"));
    LobbySceneController::GetInstance().home();
    ASSERT_TRUE(stands("LobbyLayer"));
    for (auto [button, heading] :
         {std::pair("boardBtn", "News from the meadow"), {"newbieRewardBtn", "Your first week"}}) {
        press(button);
        EXPECT_EQ(world->text("WebviewPopup/PageHeading"), heading);
        press("WebviewPopup/btnClose");
    }
    // It is still Monday, so Wednesday is 2 days away, and with the further week 9 days pass. That
    // is enough for the button of the first week to disappear.
    server->moveClock(std::chrono::days(untilDay(3) + 7)); // then nothing is advertised, and he is no newcomer
    startGame();
    ASSERT_TRUE(arrivesAt("MainMenuLayer"));
    press("gameStartButton");
    ASSERT_TRUE(arrivesAt("LobbyLayer"));
    EXPECT_EQ(world->text("WebviewPopup/PageHeading"), "News from the meadow");
    EXPECT_FALSE(world->shows("newbieRewardBtn"));
}

TEST_F(TitleTest, VolumesOutliveALogoutAndAFormKeepsWhatWasTyped) {
    startGame();
    openAccount();
    auto& music = world->service<Sounds>().music;
    // A volume that is merely set lasts until the options are closed with Back: the music returns
    // to 1. Only the value saved below counts, first when it is loaded and then beyond the logout.
    SoundZManager::GetInstance().UpdateVolume(0, 0);
    world->press(Key::Back); // only tried
    world->run(1);
    EXPECT_EQ(music.volume, 1);
    UserDefaultZManager::GetInstance().Save(0.f, "music", FileType::UserDefault);
    SoundZManager::GetInstance().useStoredVolumes();
    EXPECT_EQ(music.volume, 0);
    press("optionBtn");
    press("tabs[0]");
    press("logoutBtn");
    press("GeneralPopup/rightButton");
    ASSERT_TRUE(stands("MainMenuLayer"));
    EXPECT_EQ(music.volume, 0);

    auto typed = [&](const char* field) { return world->at(field).component<InputField>()->text(); };
    // The first round finds an empty form, fills it in and is refused. The second opens it anew
    // and finds name and password again, but the confirmation empty, and ends there.
    for (bool again : {false, true}) {
        press("gameStartButton");
        press("LoginOptionPopup/gameBtn");
        EXPECT_EQ(typed("accountIDInput"), again ? "mira" : "");
        EXPECT_EQ(typed("passwordInput"), again ? "one" : "");
        EXPECT_EQ(typed("confirmPasswordInput"), "");
        if (again) break;
        world->type("accountIDInput", "mira");
        for (auto* field : {"passwordInput", "confirmPasswordInput"}) world->type(field, "one");
        press("CreateAccountPopup/checkbox");
        refuseNext(); // the name is taken
        press("CreateAccountPopup/okButton");
        ASSERT_TRUE(says("GeneralPopup/okButton"));
        press("GeneralPopup/okButton");
    }
}

TEST_F(TitleTest, ANewAccountMeetsTheSameShopAsANewDeviceAndOutlivesItsFile) {
    startGame();
    openAccount();
    press("logoutBtn");
    press("GeneralPopup/rightButton");
    ASSERT_TRUE(stands("MainMenuLayer"));
    press("gameStartButton");
    press("LoginOptionPopup/directBtn");
    ASSERT_TRUE(stands("LobbyLayer"));
    EXPECT_TRUE(ShopManager::productOf(ShopUserItem::HeroLimit));
    int account = User::current()->account_id;
    // The player's settings lie in a file named by the hash of this text and the device's id.
    // Without it the next launch has to find the account in another way.
    auto file = HashHelper::SHA1::getHashByString("userDefault" + world->service<Device>().id);
    // The file is removed from every folder that may have one; std::filesystem::remove merely
    // returns false where there is none.
    for (auto& folder : std::filesystem::directory_iterator(data / "client"))
        if (folder.is_directory()) std::filesystem::remove(folder.path() / file);
    startGame();
    ASSERT_TRUE(stands("MainMenuLayer"));
    EXPECT_EQ(User::current()->account_id, account);
}

TEST_F(TitleTest, WhateverGoesWrongTheStartButtonIsFreeAgain) {
    startGame();
    ASSERT_TRUE(stands("MainMenuLayer"));
    press("logInButton");
    // Declining the question must bring the start button back. Restoring the data hides it for as
    // long as the download takes, and it has to return by itself.
    press("GeneralPopup/leftButton");
    EXPECT_TRUE(world->shows("gameStartButton"));
    press("dataRestoreButton");
    EXPECT_FALSE(world->shows("gameStartButton"));
    press("GeneralPopup/rightButton"); // all content comes, also what a newcomer didn't need yet
    EXPECT_TRUE(says("gameStartButton"));
    press("gameStartButton");
    EXPECT_TRUE(stands("LobbyLayer"));
}

TEST_F(TitleTest, AFileThatWentAstrayIsFetchedAgain) {
    startGame();
    ASSERT_TRUE(stands("MainMenuLayer"));
    auto folder = DownloadController::folderOf(DownloadController::DBFile);
    // Whichever file the folder lists first is taken, so the game can't rely on a particular one
    // being there.
    std::filesystem::remove(std::filesystem::directory_iterator(folder)->path());
    press("gameStartButton");
    ASSERT_TRUE(says("GeneralPopup/okButton"));
    press("GeneralPopup/okButton"); // the launch begins anew
    // The old title is still standing when the message is closed. Without first waiting for it to
    // vanish, the next line would be content with the old layer and press a button that is about
    // to go.
    ASSERT_TRUE(world->runUntil([&] { return !world->shows("MainMenuLayer"); }, 30));
    ASSERT_TRUE(stands("MainMenuLayer"));
    press("gameStartButton");
    EXPECT_TRUE(stands("LobbyLayer"));
}

TEST_F(TitleTest, ANewLanguageCountsOnceTheServerKnowsIt) {
    startGame();
    ASSERT_TRUE(stands("MainMenuLayer"));
    std::string start = world->text("gameStartButton");
    press("gameStartButton");
    ASSERT_TRUE(stands("LobbyLayer"));
    press("optionBtn");
    auto& languages = *world->at("OptionPopup").component<OptionPopupController>()->languagePopupList;
    // Switches between the languages with index 0 and 1, whichever is chosen now.
    languages.choose(1 - languages.index());
    auto stored = [] {
        return UserDefaultZManager::GetInstance().Load<std::string>("language", FileType::GlobalDefault);
    };
    std::string before = stored();
    // The stored language is read before and after a refused change and has to be the same. Were
    // it written before the server agrees, the next launch would speak a language the server
    // doesn't know of.
    refuseNext();
    press("confirmBtn");
    ASSERT_TRUE(says("GeneralPopup/okButton"));
    press("GeneralPopup/okButton");
    EXPECT_EQ(stored(), before);
    auto& files = UserDefaultZManager::GetInstance(); // where its texts lay yesterday, there may be nothing today
    auto list = files.Load<std::string>("text_zip_hash_list", FileType::UserDefault);
    // The stored addresses now point to a port where the test's server isn't listening. A launch
    // that still trusted this list would lose its texts, and the log would tell.
    list = std::regex_replace(list, std::regex(R"(127\.0\.0\.1:\d+)"), "127.0.0.1:1");
    files.Save(list, "text_zip_hash_list", FileType::UserDefault);
    int lost = 0;
    {
        // Setting a sink returns the one before it, which AtEnd puts back when the block ends,
        // even if an ASSERT leaves early. This has to happen while lost still exists, because the
        // new sink counts into it by reference.
        AtEnd back([sink = setLogSink([&](LogLevel, std::string_view text) {
                        lost += text.ends_with("didn't arrive");
                    })] { setLogSink(sink); });
        // The popup still holds the chosen language, so the second attempt needs no new choice.
        // This time the message leads back to the title.
        press("confirmBtn");
        ASSERT_TRUE(says("GeneralPopup/okButton"));
        press("GeneralPopup/okButton");
        ASSERT_TRUE(stands("MainMenuLayer"));
    }
    EXPECT_EQ(lost, 0);
    EXPECT_NE(stored(), before);
    EXPECT_NE(world->text("gameStartButton"), start);

    press("gameStartButton");
    ASSERT_TRUE(stands("LobbyLayer"));
    // Logging out has to work after this restart too, without the way through the options.
    world->root().componentsBelow<LobbyScene>().front()->showLogOutPopup();
    world->run(1);
    press("GeneralPopup/rightButton");
    EXPECT_TRUE(stands("MainMenuLayer"));
}

namespace {
// The player changes his first team, locks a hero and buys him a level, and the game starts anew before he has left the
// page of the teams.
struct PendingChanges : TitleTest {
    using Roll = UserHeroTeam::JobRoll;
    // What is compared before and after a restart: the leader of the first team, and level and
    // lock of the newest hero. These may be two different heroes.
    struct Heroes {
        int leader = 0, level = 0;
        bool locked = false;
        bool operator==(const Heroes&) const = default;
    };
    // The newest hero is the one with the highest number. The list must not be empty, since
    // std::ranges::max has no answer for that.
    static UserHeroPtr latest() { return std::ranges::max(*UserHeroList::current(), {}, &UserHero::userHeroId); }
    static Heroes heroes() {
        auto hero = latest();
        return {UserHeroTeam::list().front()->teamHeroDict.at(Roll::Leader)->userHeroId, hero->level, hero->locked};
    }
    void openTeams() {
        LobbySceneController::GetInstance().push("TeamEditLayer");
        ASSERT_TRUE(stands("TeamEditLayer"));
    }
    // Makes all three changes and returns what should come of them. The team is edited on a copy
    // and handed over whole. The state is read after that but before level and lock change, so it
    // already has the new leader and still the old rest: an unlocked hero of level 1 gives level 2
    // and locked. Read any later, the level might be counted twice.
    Heroes changeHeroes() { // as he wants them
        auto team = *UserHeroTeam::list().front();
        std::swap(team.teamHeroDict.at(Roll::Leader), team.teamHeroDict.at(Roll::Member_1));
        HeroChanges::GetInstance().editTeam(0, team);
        Heroes wanted = heroes();
        EXPECT_TRUE(LevelUps::GetInstance().buy(latest()));
        HeroChanges::GetInstance().lock(latest()->userHeroId, !wanted.locked);
        return {wanted.leader, wanted.level + 1, !wanted.locked};
    }
    void comeHome() {
        ASSERT_TRUE(stands("MainMenuLayer"));
        press("gameStartButton");
        ASSERT_TRUE(stands("LobbyLayer"));
    }
    void failNext(const char* errorCode) {
        for (int attempt = 0; attempt < 2; ++attempt) server->next({.errorCode = errorCode});
    }

    void speakAnotherLanguage() {
        press("optionBtn");
        auto& languages = *world->at("OptionPopup").component<OptionPopupController>()->languagePopupList;
        languages.choose(1 - languages.index());
        press("confirmBtn");
    }
    // Both clocks move by the same 86400 seconds: the server's own and the game's idea of it. With
    // only one of them moved, the two would disagree about the day.
    void letADayPass() {
        constexpr std::chrono::seconds day = std::chrono::hours(24);
        server->moveClock(day);
        DateTimeHelper::setLocalServerTime(DateTimeHelper::getCurrentTimeStamp() + day.count());
    }
    // The team is still unsaved after the wait, so the queued errors meet it when the page is
    // left. That is why this way can lose the leader while level and lock have already arrived.
    void saveWhileTheServerCloses() {
        world->run(4); // it knows the level and the lock
        failNext("100001");
        LobbySceneController::GetInstance().back();
    }
    // Relies on the account that the test creates at its beginning. It returns right after the
    // last press, and the caller waits for the lobby.
    void logOutAndIn() {
        press("optionBtn");
        press("OptionPopup/tabs[0]");
        press("logoutBtn");
        press("GeneralPopup/rightButton");
        ASSERT_TRUE(stands("MainMenuLayer"));
        press("logInButton");
        if (world->shows("GeneralPopup/rightButton")) press("GeneralPopup/rightButton");
        press("LoginOptionPopup/loginBtn");
        world->type("AccountLoginPopup/accountIDInput", "mira");
        world->type("AccountLoginPopup/passwordInput", "one");
        press("AccountLoginPopup/okButton");
    }
};
} // namespace

TEST_F(PendingChanges, HoldForAllOrForNobody) {
    startGame();
    openAccount();
    press("createAccountBtn");
    for (auto* field : {"passwordInput", "confirmPasswordInput"}) world->type(field, "one");
    world->type("accountIDInput", "mira");
    press("CreateAccountPopup/checkbox");
    press("CreateAccountPopup/okButton");
    press("GeneralPopup/okButton");
    // The coins are added on the server only, and the game learns of them by starting again. They
    // pay for a level in each of the five rounds.
    server->change(ServerConnection::accessToken(), [](Account& account) { account.coin = 100'000; });
    startGame();
    comeHome();

    // A way that tells shows a message and restarts at the title; the other one ends in the lobby.
    // A way that holds must keep all three changes, otherwise the old leader has to be back. There
    // only the leader is compared, since level and lock may have been accepted before.
    struct {
        const char* what;
        void (*begins)(PendingChanges&);
        bool tells, holds;
    } ways[] = {
        {"another language", [](auto& test) { test.speakAnotherLanguage(); }, true, true},
        {"maintenance", [](auto& test) { test.saveWhileTheServerCloses(); }, true, false},
        {"a refused level", [](auto& test) { test.failNext("2000"); }, true, false},
        {"a new day", [](auto& test) { test.letADayPass(); }, true, true},
        {"another login", [](auto& test) { test.logOutAndIn(); }, false, true},
    };
    for (auto& way : ways) {
        SCOPED_TRACE(way.what);
        openTeams();
        // The order matters: before is read first, because changeHeroes already alters what
        // heroes() returns. Each round starts from what the last one left, so the two heroes take
        // turns as leader.
        auto before = heroes(), wanted = changeHeroes();
        way.begins(*this);
        if (way.tells) {
            ASSERT_TRUE(says("GeneralPopup/okButton"));
            press("GeneralPopup/okButton");
            comeHome();
        } else {
            ASSERT_TRUE(stands("LobbyLayer"));
        }
        // Opening and leaving the page unchanged must not bring back an older team or save a
        // forgotten edit.
        openTeams(); // without a touch
        LobbySceneController::GetInstance().back();
        ASSERT_TRUE(stands("LobbyLayer"));
        if (way.holds)
            EXPECT_EQ(heroes(), wanted);
        else
            EXPECT_EQ(heroes().leader, before.leader);
        // A restart or a login may have brought a new token, and the comparison with the server
        // has to ask for the account that is playing now.
        token = ServerConnection::accessToken();
        expectAsOnServer(*this);
    }
    world->start(startNextStage(1));
    ASSERT_TRUE(world->runUntil([&] { return world->service<Scenes>().current() == "GameScene"; }));
    EXPECT_EQ(BattleScene::GetInstance().run->leaderHero()->userHeroId, heroes().leader);
}

TEST_F(TitleTest, WhoWasTornOutOfAMissionDecidesWhetherToGoOn) {
    startGame();
    ASSERT_TRUE(stands("MainMenuLayer"));
    press("gameStartButton");
    ASSERT_TRUE(stands("LobbyLayer"));
    auto fights = [&] { return world->service<Scenes>().current() == "GameScene"; };
    // Starts the first stage, lets it run a little and launches the game again without leaving it,
    // so the mission is still open on the server. An ASSERT in here ends only the lambda, not the
    // test.
    auto tearOut = [&] {
        server->moveClock(std::chrono::seconds(2)); // or an equal start would count as repeated
        world->start(startNextStage(1));
        ASSERT_TRUE(world->runUntil(fights));
        world->run(5);
        startGame();
        ASSERT_TRUE(stands("MainMenuLayer"));
    };
    // Expects the warning about the running mission. The left button keeps the present account and
    // with it the mission, the right one goes on to the login.
    auto logInElsewhere = [&](const char* answer) { // which costs him the mission
        press("logInButton");
        ASSERT_TRUE(says("GeneralPopup/textDesc"));
        EXPECT_EQ(world->text("GeneralPopup/textDesc"), localised("[[popup_login_mission]]"));
        press(std::string("GeneralPopup/") + answer);
    };
    tearOut();
    logInElsewhere("leftButton");
    // The first round returns to the battle and is torn out of it again by the next startGame. The
    // second gives the mission up, but only at the second attempt: after the refusal the same
    // question must come again.
    for (auto* answer : {"rightButton", "leftButton"}) { // on, and the next time he gives it up
        startGame();
        ASSERT_TRUE(stands("MainMenuLayer"));
        press("gameStartButton");
        ASSERT_TRUE(says(std::string("GeneralPopup/") + answer));
        if (answer == std::string("leftButton")) { // the server refuses: he decides anew
            refuseNext();
            press("GeneralPopup/leftButton");
            ASSERT_TRUE(says("GeneralPopup/okButton"));
            press("GeneralPopup/okButton");
            press("gameStartButton");
            ASSERT_TRUE(says("GeneralPopup/leftButton"));
        }
        press(std::string("GeneralPopup/") + answer);
        if (answer == std::string("rightButton")) EXPECT_TRUE(world->runUntil(fights));
        world->run(5);
    }
    EXPECT_TRUE(stands("LobbyLayer"));
    startGame();
    ASSERT_TRUE(stands("MainMenuLayer"));
    press("gameStartButton");
    EXPECT_TRUE(stands("LobbyLayer")); // nothing is left of it
    tearOut();
    logInElsewhere("rightButton");
    press("LoginOptionPopup/directBtn");
    EXPECT_TRUE(stands("LobbyLayer"));
    // The new player must not inherit the battle of the one before him.
    EXPECT_FALSE(BattleScene::GetInstance().run);
}
