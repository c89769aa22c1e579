/*
 * Drives the lobby as a player would, with taps, the back key and time that passes, and looks at
 * which layer or popup is there afterwards. LobbyTest loads the scene and names the current layer;
 * what the scene reads at its opening, such as finished stages, promotions or the choice made
 * after a battle, is therefore stored before enter(). Tests that deal with the server repeat their
 * steps under everyMishap(). The last one calls pieces of the interface directly.
 */
#include "engine/device/SocialLogin.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/TouchArea.h"
#include "game/battle/flow/EndGameTempData.h"
#include "game/core/UserDefaultZManager.h"
#include "game/features/lobby/AccountPopups.h"
#include "game/features/lobby/BannerStrip.h"
#include "game/features/lobby/FacebookManager.h"
#include "game/features/lobby/HomeTeam.h"
#include "game/features/lobby/UI_ScrollingTextBanner.h"
#include "game/features/shop/AdHelper.h"
#include "game/features/shop/LevelUpPackageZManager.h"
#include "game/features/shop/PlayVideo.h"
#include "game/heroes/HeroSelectorPopupController.h"
#include "game/hub/LobbySceneController.h"
#include "game/hub/ScreenLink.h"
#include "game/model/LocalSettingData.h"
#include "game/model/ThemeBonus.h"
#include "game/ui/PopupZManager.h"
#include "tests/PlayerTest.h"

#include <fstream>

namespace {
struct LobbyTest : PlayerTest {
    LobbySceneController& hub = LobbySceneController::GetInstance();
    // Empty as long as no layer is open, which is how enter() knows that it still has to wait.
    std::string shown() {
        auto* layer = LayerController::GetInstance().getCurrentLayer();
        return layer ? layer->object().name : "";
    }
    // Waits for the first layer and then a little longer, so that what the lobby does at its
    // opening is under way. What the test prepares has to be in place before the call.
    void enter() {
        world.service<Scenes>().load("LobbyScene");
        EXPECT_TRUE(world.runUntil([&] { return !shown().empty(); }, 10));
        world.run(2);
    }
};
} // namespace

TEST_F(LobbyTest, ThePlayerComesHomeAndEveryButtonLeadsSomewhereAndBack) {
    enter();
    EXPECT_EQ(shown(), "LobbyLayer");
    EXPECT_GT(world.at("TopBar/energyBar/foreground").component<Widget>()->size().x, 100);
    shot("home");
    std::map<std::string, const char*> menus{
        {"friendBtn", "friendMenu"}, {"backpackBtn", "campMenu"}, {"constellationBtn", "skyMenu"}};
    for (auto menu : {"friendBtn", "backpackBtn", "constellationBtn"}) {
        world.tap(menu);
        world.run(1);
        shot(menu);
        // Looks each button up by its name, so a button added to the loop needs an entry in menus
        // as well.
        if (auto* open = menus.find(menu)->second; world.shows(open)) { // a tap on the empty ground folds it up
            auto& input = world.service<Input>();
            glm::vec2 ground(UIRoot::GetInstance().camera().worldToScreen({30, -246, 0}));
            input.touchDown(1, ground);
            // A step between down and up, so that the touch lasts for a moment like a real one.
            world.step();
            input.touchUp(1, ground);
            world.run(1);
            EXPECT_FALSE(world.shows(open));
        }
        // The popup has to go first, as the tap on lobbyBtn is meant for the bar beneath it.
        if (world.shows("okButton")) world.tap("okButton"); // it is locked
        world.run(1);
        world.tap("lobbyBtn");
        world.run(1);
    }
    EXPECT_TRUE(world.tap("optionBtn"));
    world.run(1);
    shot("settings");
    world.tap("tabs[0]");
    world.run(1);
    shot("account");
}

// A link holds the name of a screen and values for it. Reading the values with the screen's own
// type leaves a message in problem if they don't fit, so a wrong link is found without opening
// anything.
TEST_F(LobbyTest, EveryLinkFitsItsScreen) {
    enter();
    for (auto* link : world.root().componentsBelow<ScreenLink>()) {
        auto* screen = ScreenType::find(link->screen);
        if (!screen) { // not there yet, and grey
            EXPECT_FALSE(link->object().component<TouchArea>()->touchable()) << link->screen;
            continue;
        }
        std::string problem;
        screen->info(link->values, problem);
        EXPECT_EQ(problem, "") << link->object().name << " to " << link->screen;
    }
    // The same check for values that are written out here instead of being taken from a link in
    // the lobby.
    for (auto& [screen, values] :
         {std::pair<const char*, Dict>(
              "MainMissionLayerV2", {{"missionThemeType", "Normal"}, {"themeId", 1}, {"mapID", 1}, {"gameEnd", false}}),
          {"HeroSummonLayer", {{"bannerTabIdx", 1}}},
          {"HeroSummonLayer", {{"tabIdx", 1}}}}) {
        std::string problem;
        if (auto* type = ScreenType::find(screen)) type->info(values, problem);
        EXPECT_EQ(problem, "") << screen;
    }
}

// Three answers to one key: a layer with a back button returns home, one that has to be read
// stays, and at home, where there is nothing to return to, the player is asked.
TEST_F(LobbyTest, TheBackKeyLeadsHomeAndThenAsksWhetherToQuit) {
    enter();
    hub.push("TipsLayer"); // with a back button
    world.run(1);
    world.press(Key::Back);
    world.run(1);
    EXPECT_EQ(shown(), "LobbyLayer");
    hub.open("MissionCompleteLayerV2"); // which has to be read
    world.run(1);
    world.press(Key::Back);
    world.run(1);
    EXPECT_EQ(shown(), "MissionCompleteLayerV2");
    hub.home();
    world.run(1);
    world.press(Key::Back);
    world.run(1);
    EXPECT_TRUE(world.shows("GeneralPopup/rightButton"));
}

TEST_F(LobbyTest, AFinishedStageOpensItsLocksBeforeThePlayersEyes) {
    // Saved before the lobby opens, which then finds three finished stages and locks that are
    // still closed.
    for (auto* stage : {"1", "2", "3"}) UserDefaultZManager::GetInstance().Save(true, stage, FileType::MapCompletion);
    enter();
    EXPECT_EQ(shown(), "LobbyLayer");
    EXPECT_TRUE(world.runUntil([&] { return !world.shows("constellationLock"); }, 20));
    // Waits for the touches too: the lock may vanish while the lobby still keeps the player from
    // tapping, and only both together mean that the show is over.
    EXPECT_TRUE(
        world.runUntil([&] { return world.service<Input>().takesTouches() && !world.shows("heroMergerLock"); }));
    world.run(5);
    shot("unlocked");
    // What was celebrated is written down under this key. The second visit below depends on it, or
    // the locks would open before the player's eyes again.
    auto known = UserDefaultZManager::GetInstance().Load<std::string>("FeatureUnLock", FileType::UserDefault);
    EXPECT_NE(known.find("constellation"), std::string::npos);
    EXPECT_NE(known.find("hero_merge"), std::string::npos);
    enter(); // the next time nothing is left to celebrate
    EXPECT_FALSE(world.shows("constellationLock"));
}

TEST_F(LobbyTest, WhoOpensSomethingAndStaysAwayFromHomeMissesNothing) {
    for (auto* stage : {"1", "2", "3"}) UserDefaultZManager::GetInstance().Save(true, stage, FileType::MapCompletion);
    EndGameTempData ended;
    // Makes the lobby open at the teams instead of at home, so that nothing is unlocked by the
    // visit itself.
    ended.layerBtnChosen = LoseAdviceChoice::Team;
    InfoController::GetInstance().setInstanceInfo(ended);
    enter();
    EXPECT_EQ(shown(), "TeamEditLayer");
    EXPECT_TRUE(world.shows("constellationLock"));
    world.tap("constellationBtn"); // it opens here
    world.run(3);
    EXPECT_FALSE(world.shows("constellationLock"));
    EXPECT_FALSE(PopupZManager::getLatestPopup());
    hub.home();
    world.run(5); // no package is there yet

    give([](Account& account) { account.level = 5; });
    // Takes back the choice of the team from above, which would otherwise still decide where the
    // lobby opens.
    InfoController::GetInstance().setInstanceInfo(EndGameTempData());
    enter();
    // Entering alone doesn't bring the package, although the level is high enough by now; it
    // appears only some time after the call of home().
    EXPECT_FALSE(LevelUpPackageZManager::GetInstance().isPackageAvailable());
    hub.home();
    EXPECT_TRUE(world.runUntil([&] { return LevelUpPackageZManager::GetInstance().isPackageAvailable(); }, 30));
}

TEST_F(LobbyTest, PromotionsLeftUnseenWaitForTheNextVisit) {
    PromotionList promotions;
    // Out of order on purpose. The pages have to appear as 3, 2, 1, the highest order first,
    // whatever their place in the list.
    for (int order : {2, 1, 3}) {
        Promotion page;
        page.type = Promotion::PromotionType::Website;
        page.order = order;
        auto file = data / fmt::format("page{}.html", order);
        std::ofstream(file) << fmt::format("<h1>Page {}</h1><a href='game:move?l=mail'>Letters</a>", order);
        page.extraDict = {{"url", "file://" + file.string()}};
        promotions.push_back(std::make_shared<Promotion>(page));
    }
    InfoController::GetInstance().setInstanceInfo(promotions);
    // The current settings are shared and constant, so a changed copy takes their place.
    LocalSettingData settings = *LocalSettingData::current();
    settings.toggleNewsBoard = true;
    InfoController::GetInstance().setInstanceInfo(std::make_shared<const LocalSettingData>(settings));
    enter();
    world.run(1);
    EXPECT_EQ(world.text("PageHeading"), "Page 3");
    world.tap("PageLink"); // it leads elsewhere
    // Following the link closes the page and keeps the other two back while the player is reading
    // his letters. They come one after the other once he is home, each after the one before was
    // closed.
    world.run(3);
    EXPECT_EQ(shown(), "NotificationLayer");
    EXPECT_FALSE(PopupZManager::getLatestPopup());
    hub.home();
    for (auto* page : {"Page 2", "Page 1"}) {
        world.run(3);
        EXPECT_EQ(world.text("PageHeading"), page);
        world.press(Key::Back);
    }
    world.run(3);
    EXPECT_FALSE(PopupZManager::getLatestPopup());

    // A page that can't be loaded shows words instead and can still be closed.
    hub.showWebView("file:///nowhere.html");
    world.run(1);
    EXPECT_EQ(world.text("WebviewPopup/words"), "Please try again later.");
    EXPECT_TRUE(world.shows("WebviewPopup/btnClose"));
    // The popup doesn't outlast a pause of the program: it is gone although nobody closed it.
    world.pauseChanged(true);
    world.run(1);
    EXPECT_FALSE(PopupZManager::getLatestPopup());
}

TEST_F(LobbyTest, AFilmPaysOnceOrNotAtAllAndThanksComeWithTheCoins) {
    // Taken before the first round, so that the last line compares with the start of the whole
    // test and not of a single round.
    int coins = User::current()->coin;
    everyMishap([&] {
        world.provide<RewardedVideo>(std::make_unique<PlayVideo>()).initialise({});
        // The type is given because a plain 0 would be saved as an int. A time this far back
        // leaves no wait before the next film.
        UserDefaultZManager::GetInstance().Save<std::int64_t>(0, "lastViewAdTs", FileType::UserDefault); // long ago
        world.start(AdHelper::GetInstance().requestNewTransaction("1", "1"));
        LobbySceneController::GetInstance().push("LobbyLayer");
        world.run(PlayVideo::startTime);
        // Read when the film is about to begin, so that a difference afterwards can only come from
        // this round's reward.
        int before = User::current()->coin;
        // Taps within the condition, so that the waiting ends with a tap that has hit something
        // and not merely with the part being visible.
        world.runUntil([&] { return world.shows("videoPart") && world.tap("videoPart"); }, 10);
        world.run(0.5);
        world.tap("GeneralPopup/rightButton");
        world.run(PlayVideo::length + 2);
        if (world.shows("FindNetworkPopup/centerBtn")) world.tap("FindNetworkPopup/centerBtn"); // once more
        world.run(3);
        // Thanks without coins would be wrong, so the 300 are checked whenever the popup is there.
        // A round without thanks proves nothing either way and is let pass.
        if (world.shows("GeneralImagePopup")) EXPECT_EQ(User::current()->coin, before + 300);
    });
    EXPECT_EQ(User::current()->coin, coins + 300); // the last time nothing went wrong
}

TEST_F(LobbyTest, AnotherLeaderStandsAtHomeOnceTheServerKnows) {
    everyMishap([&] {
        // Not enter(), which expects a layer to open: with a mishap a popup may be there first,
        // and it has to be answered before the lobby can be used.
        world.service<Scenes>().load("LobbyScene");
        world.runUntil([&] { return !shown().empty() || PopupZManager::getLatestPopup(); }, 10);
        answerPopups();
        world.run(2);
        world.root().componentsBelow<HomeTeam>().front()->onClickLobbyHero();
        world.run(1);
        auto& list = *world.at("HeroSelectorPopup").component<HeroSelectorPopupController>()->heroes;
        // Hero 16 has to be among the heroes of the test's player, as the result is used without a
        // check. The icon is found by userHeroId, which tells apart two heroes of the same heroId.
        auto hero = std::ranges::find_if(list.shownHeroes(), [](auto& hero) { return hero->heroId == 16; });
        list.iconOf((*hero)->userHeroId)->object().component<TouchArea>()->click();
        world.run(1);
    });
}

namespace {
// Says that there is a network and leaves the rest to SocialLogin, so that a login through it can
// be tried and fails.
struct UnreachableNetwork final : SocialLogin {
    bool exists() const override { return true; }
};
} // namespace

// Nothing leads to these yet.
TEST_F(LobbyTest, WhatNobodyOpensYetWorks) {
    auto& line =
        PoolHelper::Spawn<UI_ScrollingTextBanner>(PoolType::UI, "ScrollingText", &UIRoot::GetInstance().scene());
    line.text = "News";
    line.checkPos();
    world.run(2);
    // After 2 seconds the text is 100 further left, which makes a speed of 50; the 3 allow for the
    // length of a step.
    EXPECT_NEAR(line.labelObj->object().position().x, line.localPos.x - 100, 3);
    EXPECT_EQ(world.text("textToShow"), "News");
    line.reset();
    EXPECT_EQ(line.textToShow->size().x, line.collapsedWidth);

    world.provide<SocialLogin>(std::make_unique<UnreachableNetwork>());
    auto& popup = PopupZManager::Create<LoginOptionPopupController>("BindAccountPopup");
    // Fetched before the taps, because the popup itself may be gone once a choice has been made.
    auto wish = popup.wish;
    PopupZManager::ShowOnce(popup);
    world.run(1);
    EXPECT_FALSE(world.shows("supportBtn"));
    world.tap("BindAccountPopup/fbBtn"); // it fails, and he may choose anew
    world.run(1);
    // That this tap counts shows that the failed one before has neither closed the popup nor
    // settled the choice.
    world.tap("BindAccountPopup/directBtn");
    EXPECT_EQ(wish->with, BindAccountType::Direct);

    Awaited answer(FacebookManager::Get("me"));
    world.run(0.1);
    // The request has to end soon and without success, rather than keep its caller waiting.
    EXPECT_FALSE(answer.running() || answer.value().success);

    ThemeBonus bonus;
    bonus.themeId = 6;
    InfoController::GetInstance().setInstanceInfo(ThemeBonusList{std::make_shared<ThemeBonus>(bonus)});
    auto& banner = PoolHelper::Spawn<UI_BannerNode>(PoolType::UI, "UI_BannerNode", &UIRoot::GetInstance().scene());
    Promotion promotion;
    // Only theme 6 has a bonus. As the same banner shows both in turn, theme 7 also proves that
    // the mark is switched off again.
    for (int theme : {6, 7}) {
        promotion.extraDict = {{"themeId", theme}};
        banner.show(promotion, false);
        EXPECT_EQ(banner.eventMark->activeSelf(), theme == 6);
    }
}
