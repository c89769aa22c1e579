// The tour through the lobby, as somebody takes it who only follows the finger
#include "game/features/tutorial/TutorialStory.h"
#include "game/hub/LobbyScreen.h"
#include "game/model/MissionRequests.h"
#include "game/model/Tuto_Data.h"
#include "tests/FingerPlayer.h"
#include "tests/MissionTest.h"

namespace {
struct TourTest : MissionTest {
    bool saidFarewell = false;
    int picture = 0;

    void enterLobby() {
        world.provide<Tutorial>(std::make_unique<TutorialStory>());
        Tutorial::GetInstance().onTutorialCompleted.add([this] { saidFarewell = true; });
        BattleScene::GetInstance().run = nullptr;
        Loading::LoadScene("LobbyScene");
    }
    static int finishedSteps() {
        auto tutorial = InfoController::GetInstance().getInstanceInfo<Tuto_Data>();
        return tutorial ? tutorial->tutor_step : 0;
    }
    bool missesSummon() { // its screen isn't there yet
        return !ScreenType::find("HeroSummonLayer") && world.shows("LobbyLayer") &&
               !(finishedSteps() & Tuto_Step::Finished_FIRST_DRAW) &&
               UserDefaultZManager::GetInstance().Load<bool>("3", FileType::MapCompletion);
    }
    // Until the farewell, or until this holds
    void follow(const std::function<bool()>& holds = [] { return false; }) {
        FingerPlayer player(world);
        player.before = [this](auto& deed) {
            if (shots) shot(fmt::format("{:03}-{}", picture++, deed.substr(deed.rfind('/') + 1, 4)));
        };
        while (!saidFarewell && !holds()) {
            bool goesOn = player.playUntil([&] { return saidFarewell || holds() || onMission() || missesSummon(); });
            if (missesSummon()) {
                ServerConnection::GetInstance().sendQuietly(ActionUpdateTutorialStep(Tuto_Step::Finished_FIRST_DRAW));
                enterLobby();
                continue;
            }
            ASSERT_TRUE(goesOn) << "last: " << player.doing << ", finished steps: " << finishedSteps();
            if (!onMission()) return;
            winMission();
            enterLobby();
        }
    }
};
} // namespace

TEST_F(TourTest, LeadsToTheFarewell) {
    change([](Account& account) { // as rich as a new player really is
        account.credit = 300;
        account.coin = 2000;
    });
    restart();
    enterLobby();
    follow();
    EXPECT_EQ(finishedSteps() & Tuto_Step::mandatory, Tuto_Step::mandatory);
}
