/*
 * Opens the lobby with a store that counts how often it is asked for purchases still held. The
 * test runs once per place where the lobby may open, chosen by what the player picked after a
 * battle.
 */
#include "engine/device/Billing.h"
#include "engine/scene/Scenes.h"
#include "game/battle/flow/EndGameTempData.h"
#include "tests/PlayerTest.h"

namespace {
// A store that may hold what was paid for before the program was killed
struct HeldStore final : Billing {
    mutable int asked = 0;
    std::vector<StorePurchase> stillHeld() const override {
        ++asked;
        return {};
    }
};
struct Held : PlayerTest, testing::WithParamInterface<LoseAdviceChoice> {};
} // namespace

TEST_P(Held, IsAskedForWhereverTheLobbyOpens) {
    auto& store = static_cast<HeldStore&>(world.provide<Billing>(std::make_unique<HeldStore>()));
    EndGameTempData ended;
    ended.layerBtnChosen = GetParam();
    // Has to be set before the scene loads, as it decides which layer opens.
    InfoController::GetInstance().setInstanceInfo(ended);
    world.service<Scenes>().load("LobbyScene");
    EXPECT_TRUE(world.runUntil([&] { return store.asked > 0; }, 10));
}
INSTANTIATE_TEST_SUITE_P(AtHomeAndAtTheTeams, Held, testing::Values(LoseAdviceChoice::None, LoseAdviceChoice::Team));
