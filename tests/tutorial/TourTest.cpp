// The tour through the lobby, as somebody takes it who only follows the finger
#include "game/features/tutorial/TutorialStory.h"
#include "game/model/Tuto_Data.h"
#include "game/ui/widgets/WidgetEventZManager.h"
#include "tests/FingerPlayer.h"
#include "tests/MissionTest.h"

namespace {
struct TourTest : MissionTest {
    Account newcomer;
    std::optional<GameServer::Trouble> trouble; // that every request has
    std::shared_ptr<InGameData> battle;
    bool saidFarewell = false;
    int picture = 0;

    TourTest() {
        change([this](Account& account) { // as rich as a new player really is
            account.credit = 300;
            account.coin = 2000;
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
        battle = std::exchange(BattleScene::GetInstance().run, nullptr); // its scene may still be there
        constexpr int manyRequests = 100;
        for (int i = 0; i < manyRequests && trouble; ++i) {
            for (int tries = 0; tries < 2; ++tries) server->next(*trouble);
            server->next({});
        }
        Loading::LoadScene("LobbyScene");
    }
    static int finishedSteps() {
        auto tutorial = InfoController::GetInstance().getInstanceInfo<Tuto_Data>();
        return tutorial ? tutorial->tutor_step : 0;
    }
    static bool finishedAll() { return (finishedSteps() & Tuto_Step::mandatory) == Tuto_Step::mandatory; }
    // Until the farewell, or until this holds
    void follow(const std::function<bool()>& holds = [] { return false; }) {
        FingerPlayer player(world);
        player.before = [this](auto& deed) {
            if (shots) shot(fmt::format("{:03}-{}", picture++, deed.substr(deed.rfind('/') + 1, 4)));
        };
        while (!saidFarewell && !holds()) {
            bool goesOn = player.playUntil([&] { return saidFarewell || holds() || onMission(); });
            if (!goesOn) shot("stuck");
            ASSERT_TRUE(goesOn) << "last: " << player.doing << ", finished steps: " << finishedSteps();
            if (!onMission()) return;
            server->calmDown();
            winMission();
            enterLobby();
        }
    }
};
} // namespace

TEST_F(TourTest, LeadsToTheFarewell) {
    enterLobby();
    follow();
    EXPECT_TRUE(finishedAll());
}

// Each request fails once for the player: twice, since the game tries again by itself.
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
