// The tour through the lobby, as somebody takes it who only follows the finger
#include "engine/scene/Scenes.h"
#include "game/features/constellation/Extraction.h"
#include "game/features/constellation/SelectConstellationLayer.h"
#include "game/features/constellation/UI_FriendExtractRequestNode.h"
#include "game/features/tutorial/TutorialStory.h"
#include "game/heroes/UI_HeroIconNode.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/Tuto_Data.h"
#include "game/net/AnswerOrder.h"
#include "game/ui/widgets/WidgetEventZManager.h"
#include "tests/FingerPlayer.h"
#include "tests/MissionTest.h"

namespace {
struct TourTest : MissionTest {
    Account newcomer;
    std::optional<GameServer::Trouble> trouble; // that each kind of request has once after coming home
    std::shared_ptr<InGameData> fought;         // the latest
    std::optional<std::mt19937> restless;       // he also taps around
    bool saidFarewell = false, beginsAnew = false;
    int picture = 0;

    TourTest() {
        change([this](Account& account) { // as a new player really is
            account.credit = 300;
            account.coin = 2000;
            for (auto& team : account.teams) team.member_3 = 0;
            account.teams.front().member_3 = std::next(account.heroes.begin(), 3)->first;
            newcomer = account;
        });
        restart();
    }
    void startAnew() {
        server->calmDown();
        std::filesystem::remove_all(data / "client");
        change([this](Account& account) { account = newcomer; });
        restart();
        saidFarewell = false;
    }
    void enterLobby() {
        world.provide<Tutorial>(std::make_unique<TutorialStory>());
        Tutorial::GetInstance().onTutorialCompleted.add([this] { saidFarewell = true; });
        fought = BattleScene::GetInstance().run;
        world.service<Scenes>().define("StartupScene", [this](Object&) { beginsAnew = true; }); // as some refusals want
        if (trouble) server->firstOfEach(*trouble);
        if (world.shows("Main Camera")) world.at("Main Camera").setActive(false); // the scenes bring their own
        Loading::LoadScene("LobbyScene");
    }
    void takePicture(const std::string& deed) {
        if (shots) shot(fmt::format("{:03}-{}", picture++, deed.substr(deed.rfind('/') + 1, 4)));
    }
    bool setsOut() const { return onMission() && BattleScene::GetInstance().run != fought; }
    static int finishedSteps() { return Tuto_Data::current()->tutor_step; }
    static bool finishedAll() { return (finishedSteps() & Tuto_Step::mandatory) == Tuto_Step::mandatory; }
    static int strength() { // of the team that goes to the missions
        int hp = 0;
        for (int id : UserHeroTeam::GetUserHeroIdsFromTeam())
            if (auto hero = UserHeroList::current()->find(id)) hp += hero->hp;
        return hp;
    }
    // Until the farewell, or until this holds
    void follow(const std::function<bool()>& holds = [] { return false; }) {
        FingerPlayer player(world);
        player.before = [this](auto& deed) { takePicture(deed); };
        if (restless) player.restless = &*restless;
        while (!saidFarewell && !holds()) {
            bool goesOn = player.playUntil([&] { return saidFarewell || beginsAnew || holds() || setsOut(); });
            if (!goesOn) shot("stuck");
            ASSERT_TRUE(goesOn) << "last: " << player.doing << ", finished steps: " << finishedSteps();
            if (!beginsAnew && (!setsOut() || holds())) return;
            server->calmDown();
            if (std::exchange(beginsAnew, false)) {
                restart();
                auto usual = std::exchange(trouble, {}); // this time it works
                enterLobby();
                trouble = usual;
                continue;
            }
            winMission();
            enterLobby();
        }
    }
    // As somebody does who rolls any die. Beaten, he gives up and takes this advice; without one he goes on.
    void fight(const std::string& advice = {}) {
        bool over = false;
        BattleScene::GetInstance().missionOver = [&] { over = true; };
        FingerPlayer player(world);
        player.before = [this](auto& deed) { takePicture(deed); };
        auto goesOn = [&](const std::function<bool()>& holds) {
            bool there = player.playUntil(holds, 7200);
            EXPECT_TRUE(there) << player.doing;
            return there;
        };
        if (!advice.empty()) {
            if (!goesOn([&] { return world.shows("GameQuitPopup/leftButton"); })) return;
            world.run(1);
            world.tap("GameQuitPopup/leftButton");
            ASSERT_TRUE(world.runUntil([&] { return world.shows("EndGameOptionPopup"); }, 20));
            world.run(1);
            takePicture(advice);
            world.tap("EndGameOptionPopup/" + advice);
        }
        if (!goesOn([&] { return over; })) return;
        later(std::chrono::minutes(1)); // as a battle takes; two starts within a second would be the same to the server
        enterLobby();
    }
    void weaken() { // the next blow fells them
        auto* leader = BattleScene::GetInstance().run->leaderHero();
        leader->updateCurrentHp(1 - leader->currentHp());
    }
};
} // namespace

// Then he looks at merging, where a finger points at the next one to choose: his sign's hero is the only one offered.
TEST_F(TourTest, LeadsToTheFarewellAndToAFirstMergeUnderEverySign) {
    enterLobby();
    follow();
    EXPECT_TRUE(finishedAll());
    Account before;
    change([&](Account& account) { before = account; });
    for (int sign = 1; sign <= 12; ++sign) {
        SCOPED_TRACE(fmt::format("sign {}", sign));
        change([&](Account& account) { account = before, account.zodiac = sign; });
        restart();
        open("HeroMergeLayer");
        auto choose = [&] { // whoever may be chosen
            for (auto* icon : PopupZManager::getLatestPopup()->object().componentsBelow<UI_HeroIconNode>()) {
                if (!PopupZManager::getLatestPopup()) return;
                icon->object().component<TouchArea>()->click();
                world.run(1);
            }
        };
        choose();
        while (world.shows("UI_HeroMergeNode/pointer")) {
            world.at("UI_HeroMergeNode/pointer").parent()->component<TouchArea>()->click();
            world.run(1);
            choose();
            ASSERT_FALSE(PopupZManager::getLatestPopup()) << "there is nobody to choose";
        }
        shot(fmt::format("merge{}", sign));
        EXPECT_TRUE(world.tap("HeroMergeLayer/mergeButton")) << world.text("HeroMergeLayer/reasonLabel");
        world.run(1);
        if (PopupZManager::getLatestPopup()) world.tap("GeneralImagePopup/rightButton");
        world.run(1);
        EXPECT_TRUE(LobbySceneController::GetInstance().isOpen("HeroCombineLayer"));
    }
}

// Each kind of request fails once for the player, at each home again.
TEST_F(TourTest, LeadsOnThoughEachRequestFailsOnce) {
    for (GameServer::Trouble trouble :
         {GameServer::Trouble{.errorCode = "2000"}, {.loseRequest = true}, {.loseReply = true}}) {
        SCOPED_TRACE(trouble.loseReply     ? "lost on its way back"
                     : trouble.loseRequest ? "lost on its way there"
                                           : "refused");
        startAnew();
        this->trouble = trouble;
        enterLobby();
        follow();
        server->calmDown();
        EXPECT_TRUE(finishedAll());
        agree();
    }
}

// The program ends as soon as something was tapped for the first time.
TEST_F(TourTest, GoesOnWhereverTheProgramEnded) {
    std::set<std::string> tapped;
    bool ends = false;
    while (!finishedAll()) {
        enterLobby();
        WidgetEventZManager::GetInstance().onClick.add([&](Object& hit) { ends |= tapped.insert(hit.name).second; });
        follow([&] { return ends; });
        if (HasFailure()) return;
        if (std::exchange(ends, false)) restart();
    }
    agree();
}

// His first missions aren't won for him. In the very first he can't lose; later he does, and follows each advice.
TEST_F(TourTest, LeadsOnAfterADefeat) {
    enterLobby();
    follow([&] { return setsOut(); });
    weaken();
    fight();
    follow([&] { return finishedSteps() & Tuto_Step::Finished_STAGE_BATTLE; });
    for (auto* advice : {"okButton", "upgradeButton", "inventoryButton", "teamButton", "summonButton"}) {
        SCOPED_TRACE(advice);
        follow([&] { return setsOut(); });
        if (HasFailure()) return;
        weaken();
        fight(advice);
    }
    follow();
    EXPECT_TRUE(finishedAll());
}

// He taps once more before the next finger has come: that closes the hero who has just grown, and a menu.
TEST_F(TourTest, LeadsOnAfterATapTooMany) {
    AnswerOrder::GetInstance().delay = [] { return 0.5; };
    enterLobby();
    bool folded = false;
    WidgetEventZManager::GetInstance().onClick.add([&](Object& hit) {
        if (hit.name == "upgradeButton") world.start(after(0.1, [&] { world.service<Input>().keyDown(Key::Back); }));
        if (hit.name == "backpackBtn" && !std::exchange(folded, true))
            world.start(after(0.2, [] { LobbySceneController::GetInstance().bars().closeMenus(); }));
    });
    follow();
    EXPECT_TRUE(finishedAll());

    FingerPlayer player(world); // and he turns away from his first star while he gathers it
    ASSERT_TRUE(player.playUntil([] { return bool(Extraction::running()); }));
    world.run(1);
    world.find<SelectConstellationLayer>()->inputController().MoveTo({-130, 50}, true);
    world.run(1);
    EXPECT_TRUE(player.playUntil([] { return Extraction::lesson() != Extraction::Lesson::Alone; })) << player.doing;
}

// He has spent his coins: what he can't do now waits, and the tour goes on to the missions that bring some.
TEST_F(TourTest, PutsOffWhatHeCannotPay) {
    auto has = [](int step) { return [step] { return (finishedSteps() & step) != 0; }; };
    enterLobby();
    follow(has(Tuto_Step::Finished_SHOP_PURCHASE));
    give([](Account& account) { account.coin = 150; }); // for a level or two
    follow(has(Tuto_Step::Finished_SIDE_MISSION));
    EXPECT_FALSE(has(Tuto_Step::Finished_LEVEL_UP)());
    give([](Account& account) { account.energy = 0; });
    open("Shop2Layer");
    auto pointsHome = [&] {
        auto* finger = world.root().componentBelow<GuideView>();
        return finger && finger->pointer->object().active();
    };
    EXPECT_FALSE(world.runUntil(pointsHome, 5)) << "he came for energy";
    give([](Account& account) { account.energy = 50; });
    EXPECT_TRUE(world.runUntil(pointsHome, 5));
    give([](Account& account) { account.coin = 0; });
    follow(has(Tuto_Step::Finished_SET_THUNDER_HERO));
    EXPECT_FALSE(has(Tuto_Step::Finished_HERO_EVOLVE)());
    give([](Account& account) { account.coin = 5000; });
    enterLobby();
    follow();
    EXPECT_TRUE(finishedAll());
}

// RUNS=50 tries more of them, FIRST=20 from there on
TEST_F(TourTest, LeadsWhoeverTapsAroundAndHisTeamGetsStronger) {
    auto number = [](const char* name) {
        auto* value = std::getenv(name);
        return value ? std::stoi(value) : 1;
    };
    for (int draw = number("FIRST"), end = draw + number("RUNS"); draw < end; ++draw) {
        SCOPED_TRACE(draw);
        startAnew();
        restless.emplace(static_cast<unsigned>(draw));
        enterLobby();
        follow([] { return (finishedSteps() & Tuto_Step::Finished_FIRST_DRAW) != 0; });
        int before = strength();
        follow();
        if (HasFailure()) return;
        EXPECT_TRUE(finishedAll());
        EXPECT_GT(strength(), before);
        world.run(3);
        answerPopups();
        agree();
    }
}

TEST_F(TourTest, LeadsOnToBothStarsWhomeverHeHelpsBefore) {
    enterLobby();
    follow();
    FingerPlayer player(world);
    player.before = [this](auto& deed) { takePicture(deed); };
    auto stands = [](const char* screen) { return LobbySceneController::GetInstance().isOpen(screen); };
    ASSERT_TRUE(player.playUntil([&] { return stands("SelectConstellationLayer"); }));
    auto* sky = world.find<SelectConstellationLayer>();
    for (SkyPlace tooFar : {SkyPlace(120, 50), {-30, 85}, {50, -89}, {-130, 50}}) { // the star is at 50, 50
        world.run(4);
        sky->inputController().MoveTo(tooFar, true);
        world.run(1);
        EXPECT_TRUE(player.playUntil([&] { return sky->TargetStar(); }, 100)) << tooFar.x << ", " << tooFar.y;
    }
    LobbySceneController::GetInstance().open("ConstellationLayer");
    world.run(3);
    world.tap("friendsAtWork");
    world.run(4);
    auto stars = world.root().componentsBelow<UI_FriendExtractRequestNode>();
    auto free = std::ranges::find_if(stars, [](auto* row) { return row->friendExtractData()->user_count < 4; });
    ASSERT_NE(free, stars.end()) << "every friend's star has all its helpers";
    (*free)->requestButton->click();
    world.run(4);
    ASSERT_TRUE(stands("ExtractionLayer"));
    EXPECT_FALSE(world.shows("Guide/pointer")) << "to finish this one costs crystals";
    LobbySceneController::GetInstance().open("ConstellationLayer");
    bool learnt = player.playUntil([] { return Extraction::lesson() == Extraction::Lesson::Done; }, 600);
    if (!learnt) shot("stuck");
    EXPECT_TRUE(learnt) << player.doing;
    EXPECT_TRUE(player.playUntil([&] { return stands("LobbyLayer"); }));
    ServerConnection::GetInstance().ask(ActionGetConstellationInfo()); // as the sky does: he still helps a friend
    world.run(1);
    agree();
}
