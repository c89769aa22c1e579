// A new player's first minutes, as somebody plays them who only follows the finger
#include "engine/ui/Toggle.h"
#include "game/battle/flow/GameStates.h"
#include "game/features/tutorial/Tuto_GameController.h"
#include "game/features/tutorial/TutorialStory.h"
#include "game/model/Tuto_Data.h"
#include "game/model/User.h"
#include "game/ui/DialogPopup.h"
#include "game/ui/guide/GuideView.h"
#include "tests/PlayerTest.h"

namespace {
struct StoryTest : PlayerTest {
    StoryTest() { world.provide<Tutorial>(std::make_unique<TutorialStory>()); }

    std::string phase() const {
        auto tutorial = InfoController::GetInstance().getInstanceInfo<Tuto_Data>();
        return tutorial ? tutorial->current_phase : "";
    }
    Tuto_GameController* lesson() { return world.root().componentBelow<Tuto_GameController>(); }
    void begin(const char* where, const char* scene) {
        TutorialStory::setPhase(where);
        world.at("Main Camera").setActive(false); // the scenes bring their own
        Loading::LoadScene(scene);
    }
    int picture = 0;
    // Reads whatever is said until this holds.
    bool readUntil(const std::function<bool()>& holds, double longest = 90) {
        for (double time = 0; time < longest; time += 0.5) {
            if (holds()) return true;
            if (PopupQueueController::GetInstance().getCurrentPopup()) {
                if (picture < 40 && shots) shot(fmt::format("words-{:02}", picture++));
                world.tap("DialogPopup/tapArea");
            }
            world.run(0.5);
        }
        return holds();
    }
    bool mayRoll() { return lesson() && lesson()->canPause() && lesson()->input().acceptsInput(); }
    bool pointsAtSomething() {
        auto* guide = world.root().componentBelow<GuideView>();
        return guide && guide->cover->active();
    }
    void roll(IntVector2 from, IntVector2 to) {
        auto& input = lesson()->input();
        input.startTouching({from.x, from.z});
        input.touchMoving({to.x, to.z});
        input.stopTouching();
    }
    bool waitsAt(const char* step) {
        return readUntil(
            [&] { return phase() == step && mayRoll() && !PopupQueueController::GetInstance().getCurrentPopup(); });
    }
};
} // namespace

TEST_F(StoryTest, TheFirstBattleTeachesToRollToAimAndToUseASkill) {
    begin("1.3", "Tuto_GameScene");
    ASSERT_TRUE(waitsAt("1.3"));
    world.run(1.5);
    EXPECT_TRUE(pointsAtSomething());
    shot("lesson-1");
    roll({4, 4}, {3, 4}); // not this one
    EXPECT_TRUE(mayRoll());
    roll({1, 3}, {2, 3}); // not far enough: once more
    world.run(0.5);
    ASSERT_TRUE(waitsAt("1.3"));
    EXPECT_EQ(lesson()->board().activeDices().size(), 22u);
    roll({1, 3}, {3, 3});

    ASSERT_TRUE(waitsAt("1.3.1"));
    shot("lesson-2");
    EXPECT_FALSE(lesson()->board().getTakenDice({4, 3}));
    auto anyMove = [&] {
        auto& board = lesson()->board();
        for (auto& die : board.activeDices())
            for (Direction side : Direction::sides)
                if (board.checkIfGridFree(die.coordinate + side.vector()))
                    return roll(die.coordinate, die.coordinate + side.vector());
    };
    anyMove();

    ASSERT_TRUE(readUntil([&] { return phase() == "1.4" && lesson()->view.isPanned(); }));
    world.run(1.5);
    EXPECT_TRUE(pointsAtSomething());
    shot("lesson-3");
    auto* guide = world.root().componentBelow<GuideView>();
    auto& pointer = guide->pointer->object();
    auto* hit =
        world.service<Input>().areaAt(glm::vec2(UIRoot::GetInstance().camera().worldToScreen(pointer.worldPosition())));
    ASSERT_TRUE(hit);
    hit->clicks();
    ASSERT_TRUE(readUntil([&] { return !lesson()->view.isPanned() && mayRoll(); }));
    EXPECT_TRUE(lesson()->inGameData.inGameEnemyList[1]->isTargeted);
    readUntil([&] { return !PopupQueueController::GetInstance().getCurrentPopup(); });
    anyMove();

    ASSERT_TRUE(waitsAt("1.7"));
    world.run(1);
    shot("lesson-4");
    EXPECT_EQ(lesson()->board().activeDices().size(), 6u);
    roll({4, 2}, {3, 2});

    ASSERT_TRUE(readUntil([&] { return phase() == "1.8" && lesson()->view.hud().heroActiveSkillTrigger->hero(); }));
    world.run(1.5);
    EXPECT_TRUE(pointsAtSomething());
    shot("lesson-5");
    lesson()->onActiveSkillTrigger(*lesson()->inGameData.inGameHeroList.front());
    world.run(3);
    shot("lesson-6");
    EXPECT_TRUE(readUntil([&] { return world.shows("CreateUserLayer"); }));
    EXPECT_EQ(phase(), "4.1");
    change([](Account& account) { EXPECT_TRUE(account.tutor_step & Tuto_Step::Finished_DEMO); });
}

TEST_F(StoryTest, WhoeverSkipsTheBattleTellsHisNameAndMeetsHisHeroes) {
    begin("1.1", "Tuto_MapScene");
    ASSERT_TRUE(readUntil([&] { return world.shows("TutoSkip"); }));
    world.run(1);
    world.tap("TutoSkip/button");
    ASSERT_TRUE(readUntil([&] { return world.shows("CreateUserLayer/confirmBtn"); }));
    world.run(1);
    shot("profile");
    world.type("inputName", "Nora");
    world.tap("confirmBtn"); // without a sign he is asked for it
    world.run(1);
    world.tap("GeneralPopup/okButton");
    world.run(1);
    world.tap("Gemini");
    world.tap("confirmBtn");
    ASSERT_TRUE(readUntil(
        [&] { return world.shows("Tuto_GachaLayer/die") && !PopupQueueController::GetInstance().getCurrentPopup(); }));
    EXPECT_EQ(User::current()->name, "Nora");
    world.run(1);
    shot("summon-1");
    world.tap("Tuto_GachaLayer/die");
    world.run(3.5);
    shot("summon-2");
    EXPECT_TRUE(readUntil([&] { return world.shows("LobbyLayer") && !Loading::IsActive(); }));
    world.run(2);
    shot("lobby");
    change([](Account& account) { EXPECT_EQ(account.zodiac, 3); });
}
