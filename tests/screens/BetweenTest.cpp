// From screen to screen, and from player to player: what was open stays open, and nobody meets what another one left.
#include "engine/template/Templates.h"
#include "game/battle/flow/EndGameTempData.h"
#include "game/battle/view/units/CharacterController.h"
#include "game/features/lobby/MainMenuLayer.h"
#include "game/features/summon/Summon.h"
#include "game/heroes/HeroChanges.h"
#include "game/heroes/HeroOrder.h"
#include "game/hub/MissionRoad.h"
#include "game/purchases/ShopManager.h"
#include "game/ui/OpenScreens.h"
#include "game/ui/UIRoot.h"
#include "tests/LaunchedGame.h"
#include "tests/screens/AllScreens.h"

#include <random>
#include <regex>

namespace {
using Texts = std::vector<std::string>;

// All that can be read on the current screen within some seconds and which buttons are on, from above to below, but for
// times, and what others have won against the giant by now
Texts textsOf(TestWorld& world) {
    // Drops texts such as "12h", "3 days" or "1:05", which change while the test waits. Four
    // digits in a row go too, such as a year, while "1,234" stays because of its comma.
    static const std::regex time(
        R"(\d+ ?((h|min|d|days?|s)\b|天|小時|分|秒|個月)|\d:\d\d|\d\d\d\d| ago)"); // in both languages
    static const std::regex score(R"(^[\d,]+$)");
    // Sorted by the negated height first, so what stands higher comes earlier: 900 becomes -900
    // and stands before -400. As a set it keeps a text once, however often it is seen at the same
    // place.
    std::set<std::tuple<int, int, std::string>> found;
    auto add = [&](Object& object, std::string text) {
        auto place = object.worldPosition();
        // Whole numbers, so tiny shifts between two looks don't count as a new place.
        found.emplace(-std::lround(place.y), std::lround(place.x), std::move(text));
    };
    // Ten looks, 0.4 seconds apart, cover about four seconds. Texts that take turns are all
    // gathered, so it doesn't matter which one was showing at the start.
    for (int moment = 0; moment < 10; ++moment, world.run(0.4)) { // some numbers take turns
        auto& screen = LayerController::GetInstance().getCurrentLayer()->object();
        bool scoresGoOn = screen.name == "WorldBossMissionLayer";
        for (auto* label : screen.componentsBelow<Label>())
            if (label->active() && !label->text().empty() && label->shownAlpha() > 0.01f &&
                !std::regex_search(label->text(), time) && !(scoresGoOn && std::regex_search(label->text(), score)))
                add(label->object(), label->text());
        // A button that goes off or on meanwhile leaves both forms in the list.
        for (auto* area : screen.componentsBelow<TouchArea>())
            if (area->active() && !area->cover)
                add(area->object(), area->object().name + (area->touchable() ? "" : " is off"));
    }
    Texts texts;
    for (auto& [y, x, text] : found) texts.push_back(text);
    return texts;
}
// Tells the first difference, or nothing when the two are equal. The shorter list is filled up
// with "nothing", so {A} against {A, B} gives "nothing" became "B".
std::string difference(const Texts& a, const Texts& b) {
    for (std::size_t i = 0; i < std::max(a.size(), b.size()); ++i) {
        std::string first = i < a.size() ? a[i] : "nothing", second = i < b.size() ? b[i] : "nothing";
        if (first != second) return fmt::format("\"{}\" became \"{}\"", first, second);
    }
    return "";
}

// What the player reads on all screens
std::map<std::string, Texts> tour(TestWorld& world) {
    std::map<std::string, Texts> read;
    for (auto* type : ScreenType::all()) {
        std::string name(type->name);
        if (name == "FriendExtractLayer" || name == "ConstellationLayer") continue; // friends ask for help meanwhile
        hub().push(name, examples(name));
        world.run(2);
        closeAll(world);
        // A screen that didn't open is left out, and expectEqual reports it when the other tour
        // has it.
        if (isThere(name)) read[name] = textsOf(world);
    }
    return read;
}
void expectEqual(const std::map<std::string, Texts>& anew, const std::map<std::string, Texts>& after) {
    // Two tours that opened hardly anything would agree as well, so a fair number of screens must
    // have been read.
    EXPECT_GT(anew.size(), 20u);
    // Goes by the screens of the first tour, so the one that sets the measure belongs there.
    for (auto& [screen, texts] : anew) {
        auto other = after.find(screen);
        if (other == after.end())
            ADD_FAILURE() << screen << " doesn't open";
        else
            EXPECT_EQ(difference(texts, other->second), "") << screen;
    }
}

constexpr std::int64_t calm = 1999999245; // for some time no friend begins with another star

struct Between : AllScreens {
    Between() {
        // Moves the clock by the distance to that moment, so the tests start at the same time
        // whenever they run. The restart in ownEverything comes after it and lets the game begin
        // at the new time.
        later(std::chrono::seconds(calm - DateTimeHelper::getCurrentTimeStamp()));
        ownEverything();
    }
    bool open(std::string_view screen) {
        hub().push(screen, examples(screen));
        // The count starts at 3 for an ordinary screen, which makes one round, and at 0 for the
        // lobby, which makes four, since several popups may greet the player there.
        for (int saying = screen == "LobbyLayer" ? 0 : 3; saying < 4; ++saying) world.run(2), closeAll(world);
        return isThere(screen);
    }
    Texts shown() { return textsOf(world); }
};
} // namespace

TEST_F(Between, WhoLooksElsewhereFindsHisPageAgain) {
    for (auto* type : ScreenType::all()) {
        std::string name(type->name);
        if (name == "Shop2Layer" || !open(name)) continue;
        auto& screen = LayerController::GetInstance().getCurrentLayer()->object();
        Toggle* last = nullptr;
        for (auto* toggle : screen.componentsBelow<Toggle>())
            if (toggle->active() && toggle->touchable() && toggle->object().name.find("abs[") != std::string::npos)
                last = toggle;
        if (!last) continue;
        SCOPED_TRACE(name);
        // The last tab is taken, so a page that fell back to its first one would be noticed.
        last->click();
        world.run(2);
        Texts before = shown();
        PopupZManager::ShowOnce(PopupZManager::Create<PopupBaseControllerV2>("OptionPopup"));
        world.run(1);
        // The settings have tabs of their own, and using them mustn't switch those of the page
        // behind.
        for (auto* tab : {"OptionPopup/tabs[1]", "OptionPopup/tabs[0]"}) world.tap(tab), world.run(0.3);
        PopupZManager::CloseAllPopups(false);
        world.run(1);
        EXPECT_TRUE(last->value());
        EXPECT_EQ(difference(before, shown()), "") << "after the settings";

        hub().push("Shop2Layer");
        world.run(2);
        hub().back();
        world.run(2);
        EXPECT_TRUE(isThere(name));
        // The toggle is the same object as before, so the page has to be kept while the shop lies
        // above it.
        EXPECT_TRUE(last->value());
        EXPECT_EQ(difference(before, shown()), "") << "after the shop";
    }
}

TEST_F(Between, WhoAsksForATabGetsItWhereverTheScreenLies) {
    const struct {
        std::string screen;
        int tabs;
    } cases[] = {{"HeroUpgradeLayer", 3}, {"HeroSummonLayer", 4}, {"ItemInventoryLayer", 4}, {"FriendExtractLayer", 2}};
    // All ways from tab to tab, once with the screen on top and once with another above it: (9 +
    // 16 + 16 + 4) * 2 = 90 cases.
    for (auto& c : cases)
        for (bool below : {false, true})
            for (int from = 0; from < c.tabs; ++from)
                for (int to = 0; to < c.tabs; ++to) {
                    SCOPED_TRACE(fmt::format("{} from {} to {}{}", c.screen, from, to, below ? ", from below" : ""));
                    hub().open(c.screen, {{"tabIdx", from}});
                    world.run(1);
                    // The tab is also tapped by hand, so the screen can't rely on the number it
                    // was opened with before.
                    world.tap(fmt::format("{}/tabs[{}]", c.screen, from)); // however he came there
                    // Now the screen lies below and has to come up again with the tab that is
                    // asked for.
                    if (below) hub().push("TipsLayer"), world.run(1);
                    hub().open(c.screen, {{"tabIdx", to}});
                    world.run(1.5);
                    ASSERT_TRUE(isThere(c.screen));
                    // Exactly the wanted tab may be on; one that stayed on from before fails here.
                    for (int tab = 0; tab < c.tabs; ++tab)
                        EXPECT_EQ(world.at(fmt::format("{}/tabs[{}]", c.screen, tab)).component<Toggle>()->value(),
                                  tab == to);
                }
}

// Then it is told anew what to show, but stands already.
TEST_F(Between, AScreenThatComesUpFromBelowIsAsNew) {
    auto objects = [] {
        std::size_t count = 0;
        // A lambda can't name itself, so it gets itself as an argument to go down through the
        // children.
        auto add = [&](auto& self, Object& object) -> void {
            ++count;
            for (auto& child : object.children()) self(self, *child);
        };
        add(add, LayerController::GetInstance().getCurrentLayer()->object());
        return count;
    };
    int seen = 0;
    for (auto* type : ScreenType::all()) {
        std::string name(type->name);
        if (!type->rules.bars || !open(name)) continue;
        ++seen;
        SCOPED_TRACE(name);
        Texts before = shown();
        auto many = objects();
        // Two rounds, so that something which is added at each return shows clearly in the count.
        for (int time = 0; time < 2; ++time) {
            hub().push("TipsLayer");
            world.run(1);
            auto* screen = LayerController::GetInstance().previousLayer.get();
            std::string problem;
            // Sets the screen up a second time although its rows and labels are there already. It
            // must replace them, not add to them, which the count of objects below checks.
            screen->init(*type->info(examples(name), problem));
            hub().back();
            for (int saying = 0; saying < 4; ++saying) world.run(2), closeAll(world);
        }
        EXPECT_TRUE(isThere(name));
        EXPECT_EQ(difference(before, shown()), "");
        EXPECT_EQ(objects(), many);
    }
    // Screens that don't open are passed over above, so this makes sure that enough were really
    // tried.
    EXPECT_GT(seen, 30);
}

TEST_F(Between, WhoLacksCrystalsFindsTheShopAndTheWayBack) {
    for (auto* type : ScreenType::all()) {
        std::string name(type->name);
        if (name == "Shop2Layer" || name == "ShopLayer" || !open(name)) continue; // they sell them themselves
        SCOPED_TRACE(name);
        PopupZManager::ShowOnce(
            PopupZManager::Create<PopupBaseControllerV2>("HeroLimitPopup")); // asked from within one
        world.run(1);
        // More than he owns, so the offer to go to the shop comes while the other popup is still
        // open.
        ShopManager::GetInstance().checkUserCredit(1'000'000'000);
        world.run(1);
        world.tap("GeneralPopup/rightButton");
        world.run(2);
        EXPECT_TRUE(isThere("Shop2Layer"));
        auto* popup = PopupZManager::getLatestPopup();
        // The message is put together only when the check fails, so a null popup is not followed
        // here.
        EXPECT_FALSE(popup) << popup->object().name << ": " << world.text("GeneralPopup/textDesc");
        hub().back();
        // He may need some time, since the page below has to be shown again.
        EXPECT_TRUE(world.runUntil([&] { return isThere(name); }, 10))
            << LayerController::GetInstance().getCurrentLayer()->object().name;
    }
}

TEST_F(Between, AButtonOfTheCurrentScreenChangesNothingWhateverLiesBelow) {
    // The shop lies below, the summon above it, and openCrystals brings the shop in front once
    // more.
    ASSERT_TRUE(open("Shop2Layer"));
    ASSERT_TRUE(open("HeroSummonLayer"));
    ShopManager::GetInstance().openCrystals(); // he lacks some
    world.run(2);
    auto* crystals = LayerController::GetInstance().getCurrentLayer();
    EXPECT_TRUE(isThere("Shop2Layer"));
    hub().open("Shop2Layer");
    world.run(2);
    // Opening what is in front already mustn't go down to the shop at the bottom. The pointer
    // tells the two apart, which the name couldn't.
    EXPECT_EQ(LayerController::GetInstance().getCurrentLayer(), crystals);
    hub().back();
    world.run(2);
    EXPECT_TRUE(isThere("HeroSummonLayer"));
}

TEST_F(Between, BackFromTheTeamsForgetsWhatLiesBelowTheHome) {
    // With the home in between, going back has to end there and not at the stage further below.
    for (bool home : {false, true}) {
        ASSERT_TRUE(open("StageLayer"));
        if (home) ASSERT_TRUE(open("LobbyLayer"));
        ASSERT_TRUE(open("TeamEditLayer"));
        closeAll(world);
        world.press(Key::Back);
        world.run(2);
        EXPECT_TRUE(isThere(home ? "LobbyLayer" : "StageLayer"))
            << LayerController::GetInstance().getCurrentLayer()->object().name;
    }
}

// The leader on the right: who stands opposite decides who is struck.
TEST_F(Between, ATeamHasTheSameOrderWhereverItStands) {
    for (auto [name, places] : {std::pair("UI_TeamEditNode", "heroEditSlots"),
                                {"UI_TeamDialogNode", "userHeroContainerList"},
                                {"BattleHUD", "heroInfoContainerList"}}) {
        auto& page = world.service<Templates>().create(name, UIRoot::GetInstance().scene());
        // A higher number stands further left, so place 0 is at the far right in each of the three
        // pages.
        for (int place = 1; place < 4; ++place)
            EXPECT_LT(page.find(fmt::format("{}[{}]", places, place))->worldPosition().x,
                      page.find(fmt::format("{}[{}]", places, place - 1))->worldPosition().x)
                << name;
        // The page was made just for measuring and would stay in the UI scene otherwise.
        page.destroy();
    }
    using enum InGame_Character::General_Pos;
    for (bool heroes : {true, false})
        EXPECT_LT(CharacterController::getSpawnPosition(heroes, P_2).x,
                  CharacterController::getSpawnPosition(heroes, P_1).x);
}

TEST_F(Between, AFullHouseIsEmptiedAndTheSummonGoesOn) {
    // Room for one hero, while he has more, so the summon is stopped by the question about room.
    // The restart lets the client learn of the limit.
    change([](Account& account) { account.hero_limit = 1; });
    restart();
    ASSERT_TRUE(open("HeroSummonLayer"));
    world.tap("summon10Btn");
    world.run(1);
    world.tap("HeroLimitPopup/centerButton");
    world.run(2);
    ASSERT_TRUE(isThere("HeroInventoryLayer"));
    world.press(Key::Back);
    world.run(2);
    EXPECT_TRUE(isThere("HeroSummonLayer"));
}

TEST_F(Between, WhoNeedsCrystalsForRoomIsLeftInTheShop) {
    change([](Account& account) {
        account.hero_limit = 1;
        // Without credit the wish for more room leads on to a second popup, the one that offers
        // the shop.
        account.credit = 0;
    });
    restart();
    Loading::LoadScene("LobbyScene");
    ASSERT_TRUE(world.runUntil([] { return isThere("LobbyLayer"); }, 30));
    for (int saying = 0; saying < 4; ++saying) world.run(2), closeAll(world);
    MissionRoad::openTheme(MissionThemeType::Normal, 1); // he is asked for room on the way
    // The first button asks for more room, the second agrees to buy crystals for it.
    for (auto* button : {"HeroLimitPopup/leftButton", "GeneralPopup/rightButton"}) {
        world.run(2);
        world.tap(button);
    }
    world.run(3);
    EXPECT_TRUE(isThere("Shop2Layer"));
}

TEST_F(Between, WhoTapsElevenMoreTwicePaysOnce) {
    Loading::LoadScene("LobbyScene"); // only there a screen fades
    ASSERT_TRUE(world.runUntil([] { return isThere("LobbyLayer"); }, 30));
    for (int saying = 0; saying < 4; ++saying) world.run(2), closeAll(world);
    summonHeroes(LocalSettingData::current()->summonPromoDataList.find(1), true, AskFirst::No);
    ASSERT_TRUE(world.runUntil([&] { return world.shows("GachaLayer/finger"); }, 10));
    for (int tap = 0; tap < 2; ++tap) world.tap("gachaButton"), world.run(0.3);
    // The button may show while rare heroes are still to come. So popups are sent away with Back,
    // which starts the count again, and only more than 40 looks in a row without one mean that all
    // have been met. The calm in here is this counter, not the moment above.
    auto meetsAll = [&, calm = 0]() mutable { // the last one may be rare and come after the button
        if (PopupZManager::getLatestPopup()) world.press(Key::Back), calm = 0;
        return world.shows("gaChaChainButton") && ++calm > 40;
    };
    ASSERT_TRUE(world.runUntil(meetsAll, 60));
    // Read after the first summon is paid, so that only what the next taps cost is counted.
    int credit = User::current()->credit;
    // The second tap follows within a tenth of a second, while the first is still being dealt
    // with. Paying twice would take 1000.
    for (int tap = 0; tap < 2; ++tap) world.tap("gaChaChainButton"), world.run(0.1);
    world.run(5);
    EXPECT_EQ(User::current()->credit, credit - 500);
}

TEST_F(Between, ANewDayIsToldOnceTheResultsAreLeft) {
    auto told = [&] {
        return world.shows("GeneralPopup/textDesc") &&
               world.text("GeneralPopup/textDesc") == localised("[[popup_force_refresh]]");
    };
    // With results waiting, the lobby scene starts on their page and not at the home.
    InfoController::GetInstance().setInstanceInfo(EndGameTempData());
    Loading::LoadScene("LobbyScene");
    ASSERT_TRUE(world.runUntil([] { return isThere("MissionCompleteLayerV2"); }, 30));
    // More than a full day, so midnight is passed whatever the hour was.
    later(std::chrono::hours(26));
    world.run(8);
    EXPECT_FALSE(told());
    closeAll(world);
    hub().home();
    bool heard = false;
    // The news stands somewhere among the other popups. They are closed one after the other, for
    // at most 20 * 2 = 40 seconds.
    for (int popup = 0; popup < 20 && !heard; ++popup) { // home has more to tell
        world.run(2);
        heard = told();
        if (!heard) closeAll(world);
    }
    EXPECT_TRUE(heard);
}

TEST_F(Between, TheGiantsRankingFollowsANewName) {
    give([](Account& account) {
        // So much damage gives him a place in the ranking, and a round that ends tomorrow is still
        // running when the page opens.
        account.bossDamage = 1'000'000'000;
        account.bossRoundEnd = DateTimeHelper::getCurrentTimeStamp() + DateTimeHelper::day;
    });
    ASSERT_TRUE(open("WorldBossMissionLayer"));
    PopupZManager::ShowOnce(PopupZManager::Create<PopupBaseControllerV2>("OptionPopup"));
    world.run(1);
    world.tap("OptionPopup/tabs[0]");
    world.run(1);
    world.type("inputName", "Mira II");
    world.tap("changeNameBtn");
    world.run(1);
    closeAll(world);
    // The page stayed open behind the settings, so it has to take up the new name without being
    // opened again.
    EXPECT_EQ(world.text("UI_WorldBossRankNode/nameLabel"), "Mira II");
}

TEST_F(Between, AWindowAnswersOnlyWhileItIsOpen) {
    ASSERT_TRUE(open("LobbyLayer"));
    closeAll(world);
    auto& settings = PopupZManager::Create<PopupBaseControllerV2>("OptionPopup");
    PopupZManager::ShowOnce(settings);
    // A tenth of a second is too short for the window to have come in, and after close just as
    // short for it to be gone.
    world.run(0.1);
    EXPECT_FALSE(world.tap("OptionPopup/tipsBtn")) << "it comes";
    world.run(1);
    settings.close(true);
    world.run(0.1);
    EXPECT_FALSE(world.tap("OptionPopup/tipsBtn")) << "it goes";
    world.run(1);
    EXPECT_TRUE(isThere("LobbyLayer"));
}

TEST_F(Between, AfterARandomWalkAllIsAsInAGameStartedAnew) {
    // The walk is the same in each run, since it starts from 1 unless the environment gives
    // another number. That allows a failing walk to be repeated.
    const char* first = std::getenv("FIRST");
    std::mt19937 chance(first ? static_cast<unsigned>(std::atoi(first)) : 1);
    // Gives 0 to count - 1. The count mustn't be 0, as count - 1 would then wrap round to a huge
    // number.
    auto below = [&](std::size_t count) { return std::uniform_int_distribution<std::size_t>(0, count - 1)(chance); };
    auto screens = ScreenType::all();
    for (int round = 0; round < 10; ++round) {
        open(screens[below(screens.size())]->name);
        // Stops as soon as a tap has led out of the lobby's scenes, since the hub's screens aren't
        // there then. The restart below brings them back for the next round.
        for (int tap = 0; tap < 12 && !hasLeft(); ++tap) {
            auto& input = world.service<Input>();
            glm::vec2 point(below(1080), below(1920));
            input.touchDown(1, point);
            // One frame between down and up, so the game sees the finger on the screen before it
            // leaves.
            world.step();
            input.touchUp(1, point);
            world.run(0.5);
        }
        if (hasLeft()) restart();
        answerPopups();
    }
    // Edits that still wait must reach the server before the account is copied below, or the game
    // started anew would lack them.
    HeroChanges::GetInstance().settle();
    world.run(5);
    using enum FilterHelper::FilterGroup;
    // These choices are kept on the device and outlive a restart, so they would differ from
    // nothing but still change what both tours show.
    for (auto group :
         {Lobby, HeroEdit, HeroUpgrade, HeroMergeFrom, HeroMergeTo, FriendDetail, FriendList, HeroSummonChip})
        FilterHelper::ResetFilter(group); // what he has chosen himself
    Account before;
    give([&](Account& account) {
        account.power = 10; // else more comes meanwhile, also friends
        if (account.extraction) account.extraction->coming.clear();
        // Copied last, with the changes above in it, as the second tour has to start from the same
        // account.
        before = account;
    });
    open("LobbyLayer"); // where the day's throw of the die is told once
    world.run(4);
    auto after = tour(world);
    change([&](Account& account) { account = before; }); // some screens count who looks
    // The account is put back first, so the new game loads it as it was before the first tour.
    restart();
    expectEqual(tour(world), after);
}

// --- Two players with one device

namespace {
struct TwoPlayers : LaunchedGame {
    std::map<std::string, Account> accounts; // as they were when they began

    // The same calm moment as for the other fixture, but set on the server's clock, because no
    // game runs yet.
    TwoPlayers() { server->moveClock(std::chrono::seconds(calm - server->time())); }

    void open(const std::string& name, const std::function<void(Account&)>& change) { // an account, on the server
        // The old token is dropped first, so the new account isn't asked for in the name of the
        // player before. The second request needs the token that the first one brings.
        token.clear();
        token = ask({{"c", "u"}, {"a", "r"}, {"o", name}, {"p", "secret"}}).at("access_token").as_string();
        ask({{"c", "u"}, {"a", "t"}, {"n", name}, {"g", 1}, {"z", 3}, {"h", 1}});
        server->change(token, change);
        // Copied after the change, so that logIn can put the account back to exactly this state.
        server->change(token, [&](Account& account) { accounts[name] = account; });
        tokens[name] = token;
    }
    std::map<std::string, std::string> tokens;

    bool stands(std::string_view screen) {
        // The two further seconds run only if the screen has come. After 60 seconds without it the
        // answer is false.
        return world->runUntil([&] { return isThere(screen); }, 60) && (world->run(2), true);
    }
    void press(const std::string& path) {
        // A failed ASSERT leaves just this function, so the caller goes on; the path in the
        // message tells where it began.
        ASSERT_TRUE(world->tap(path)) << path;
        world->run(1);
    }
    void cleanDevice() {
        // The game has to end before its files are removed, or it could still write them. Only the
        // client's folder goes, so the server keeps its accounts.
        world.reset();
        std::filesystem::remove_all(data / "client");
        startGame(enterTitle);
        ASSERT_TRUE(stands("MainMenuLayer"));
    }
    void beginAnew() { // as somebody whom the server doesn't know
        press("gameStartButton");
        // The choice how to log in comes only in some cases, so it is answered only when it shows.
        if (world->shows("LoginOptionPopup/directBtn")) press("LoginOptionPopup/directBtn");
        ASSERT_TRUE(stands("LobbyLayer"));
    }
    void logIn(const std::string& name) {
        // Undoes what the account went through on an earlier visit. Otherwise a difference between
        // two tours could come from the player's own progress and not from what the device kept.
        server->change(tokens.at(name), [&](Account& account) { account = accounts.at(name); });
        press("logInButton");
        if (world->shows("GeneralPopup/rightButton")) press("GeneralPopup/rightButton");
        press("LoginOptionPopup/loginBtn");
        world->type("AccountLoginPopup/accountIDInput", name);
        world->type("AccountLoginPopup/passwordInput", "secret");
        press("AccountLoginPopup/okButton");
        ASSERT_TRUE(stands("LobbyLayer"));
    }
    void logOut() {
        UserDefaultZManager::GetInstance().Save(true, "level_up_package_tuto", FileType::GlobalDefault); // no finger
        hub().home();
        // Two quiet rounds in a row are needed, since the next popup may follow a moment after one
        // was closed. After 30 rounds, about a minute, it goes on anyway.
        for (int quiet = 0, time = 0; quiet < 2 && time < 30; ++time) { // until the home has told all that is new
            world->run(2);
            // A popup or a screen that takes no touches starts the count again.
            quiet = somethingCovers() || !world->service<Input>().takesTouches() ? 0 : quiet + 1;
            closeAll(*world);
        }
        press("optionBtn");
        press("tabs[0]");
        press("logoutBtn");
        press("GeneralPopup/rightButton");
        ASSERT_TRUE(stands("MainMenuLayer"));
    }
};
} // namespace

TEST_F(TwoPlayers, EachMeetsWhatHeWouldMeetOnADeviceOfHisOwn) {
    cleanDevice();
    open("rich", makeRich);
    open("poor", [](Account& account) { account.credit = account.coin = 0; });
    logIn("rich");
    auto rich = tour(*world);
    // Leaves a choice of the rich player on the device, which the poor one mustn't find on his
    // tour.
    FilterHelper::SetFilterSettingByGroupId(FilterHelper::FilterGroup::HeroEdit, {ElementMask::Fire, SortMode::Attack});
    logOut();
    logIn("poor");
    auto poorAfterRich = tour(*world);
    logOut();
    logIn("rich");
    // The rich player's second visit comes after somebody else's, and has to look like his first.
    expectEqual(rich, tour(*world));
    logOut();
    beginAnew();
    auto newAfterRich = tour(*world);
    // From here on the measure is made: the same players on an empty device, compared with what
    // they saw after the rich one.
    cleanDevice();
    beginAnew();
    expectEqual(tour(*world), newAfterRich);
    cleanDevice();
    logIn("poor");
    expectEqual(tour(*world), poorAfterRich);
}
