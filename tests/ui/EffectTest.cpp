/*
 * Plays effects, taps, fades, reward flights and sounds with the game's own templates and checks
 * what is active, drawn or audible after a given time. Each test builds its own world first,
 * fetches the singletons it needs afterwards, and then moves time on by steps or runs. Many checks
 * come in pairs, one before and one after a moment, to pin down when an effect ends or a callback
 * is called. Others repeat a call to show that its result does not add up.
 */
#include "engine/ui/Label.h"
#include "game/core/UserDefaultZManager.h"
#include "game/ui/FXLManager.h"
#include "game/ui/PopupZManager.h"
#include "game/ui/RewardFlyIn.h"
#include "game/ui/SoundZManager.h"
#include "game/ui/TapDisplayController.h"
#include "game/ui/TweenHelper.h"
#include "game/ui/UIRoot.h"
#include "game/ui/UI_ItemInfo.h"
#include "tests/ui/Content.h"

#include <gtest/gtest.h>

TEST(Effects, TheyGoBackByThemselves) {
    ContentWorld world;
    Object& root = UIRoot::GetInstance().scene();
    auto* spark = FXLManager::playGFX("GFX0221", &root);
    ASSERT_TRUE(spark);
    EXPECT_TRUE(spark->object().active());
    auto* panel = spark->object().component<Panel>();
    // The comma operator builds the geometry first and reads the version second. The version then
    // belongs to a finished build, and a higher one later comes from the running effect.
    unsigned before = (panel->geometry(), panel->geometryVersion());
    world.run(0.1);
    EXPECT_GT(panel->geometry().vertices.size(), 0u);
    EXPECT_GT(panel->geometryVersion(), before) << "its own panel draws it";
    world.run(10);
    EXPECT_FALSE(spark->object().active());

    std::string order;
    auto* again = FXLManager::playGFX("GFX0221", &root, 3);
    // An effect that has ended is switched off, not destroyed, and the next request for the same
    // name hands out the same object. Whoever keeps the pointer may therefore hold an effect that
    // is in use elsewhere.
    EXPECT_EQ(again, spark);
    EXPECT_EQ(again->object().layer, 3);
    again->setSortingOrder(5, true);
    // The same call twice must leave the order at 5. Adding to the present value instead of
    // setting it would give 10.
    again->setSortingOrder(5, true);
    EXPECT_EQ(again->object().component<Panel>()->sortingOrder(), 5);
    // The callback must run before the effect is switched off: it writes "a" while the object is
    // still active and "-" if it came too late.
    again->playFX(FXLManager::PlayType::Loop, [&](FXLManager& ended) { order += ended.object().active() ? "a" : "-"; });
    world.run(again->duration() + 0.1);
    EXPECT_EQ(order, "a");
    EXPECT_FALSE(again->object().active()) << "though it loops";
    EXPECT_EQ(FXLManager::playGFX("GFX9999", &root), nullptr);
}

TEST(Effects, ATapShowsOne) {
    ContentWorld world;
    auto& taps = TapDisplayController::GetInstance();
    UIRoot::GetInstance();
    auto& input = world.service<Input>();
    input.touchDown(0, {100, 100});
    world.step();
    // The finger goes down and then moves a long way in one touch. The press brings one effect and
    // the movement adds none.
    input.touchMove(0, {300, 300});
    world.step();
    auto shown = world.root().componentsBelow<FXLManager>();
    ASSERT_EQ(shown.size(), 1u);
    taps.forceRemoveAllTapGFX();
    EXPECT_FALSE(shown.front()->object().active());
}

TEST(Effects, Blinks) {
    ContentWorld world;
    auto& label = world.root().addChild("label").add<Label>();
    std::vector<int> cycles;
    TweenHelper::FadeInOut(label, 5, 1);
    // Both fades are started on the same label. The callback comes at moments when alpha is
    // exactly 0 and counts from 0, so six seconds give the cycles 0 and 1 and no third.
    TweenHelper::FadeInOutV2(label, 1, 0.5f, 0.5f, [&](int cycle) {
        cycles.push_back(cycle);
        EXPECT_EQ(label.alpha(), 0);
    });
    world.run(6);
    EXPECT_EQ(cycles, (std::vector{0, 1}));
}

TEST(Effects, RewardsFlyToTheirCounters) {
    ContentWorld world;
    int done = 0;
    Reward reward(Dict{{"coin", 5}, {"exp", 9}, {"item", Dict{{"1", 3}}}});
    auto flying = [&] {
        return std::ranges::count_if(world.root().componentsBelow<FXLManager>(), &FXLManager::active);
    };
    TweenHelper::claimRewardEffect({}, reward, {.skipBotBar = true}, [&] { ++done; });
    // The reward has three entries, but with skipBotBar set two effects fly. They start within the
    // call itself, as no time has passed yet.
    EXPECT_EQ(flying(), 2);
    world.run(0.5);
    EXPECT_EQ(done, 0);
    world.run(0.4);
    EXPECT_EQ(done, 1);
    // With an empty reward nothing flies, yet the callback must still come, or a caller that goes
    // on from there would be stuck.
    TweenHelper::claimRewardEffect({}, Reward(), {}, [&] { ++done; });
    world.run(0.1);
    EXPECT_EQ(done, 2);
}

TEST(Sound, VolumesAndNames) {
    ContentWorld world;
    const std::vector<std::uint8_t> wave = [] { // a tenth of a second
        std::vector<std::uint8_t> bytes{'R', 'I', 'F', 'F', 0,  0, 0,   0,   'W', 'A',  'V',  'E', 'f', 'm',  't',
                                        ' ', 16,  0,   0,   0,  1, 0,   1,   0,   0x40, 0x1F, 0,   0,   0x80, 0x3E,
                                        0,   0,   2,   0,   16, 0, 'd', 'a', 't', 'a',  0x40, 6,   0,   0};
        // The added bytes are zeros, so the wave is silent. Its length is what counts: after a
        // second the single sound has ended while the loop still plays.
        bytes.resize(bytes.size() + 1600);
        return bytes;
    }();
    for (auto* name : {"sfx_0001", "bgm_2"}) world.service<Sounds>().add(name, wave);
    // Saved before this test first fetches the sound manager, whose music then plays at 0.5.
    UserDefaultZManager::GetInstance().Save(0.5f, "music", FileType::UserDefault);
    auto& sounds = SoundZManager::GetInstance();
    SoundZManager::PlayBGM("#bgm_2");
    SoundZManager::PlayBGM("#bgm_missing"); // the music goes on
    EXPECT_TRUE(sounds.checkIfBGMIsPlaying("#bgm_2"));
    EXPECT_EQ(world.service<Sounds>().music.volume, 0.5f);
    auto loop = SoundZManager::Play("#sfx_0001", true);
    // The first value is for effects and the second for music. The music follows at once, and
    // effects started later get 0.2, but the loop that already plays keeps its volume of 1.
    sounds.UpdateVolume(0.2f, 0.9f);
    auto once = SoundZManager::PlayWithVaryPitch("#sfx_0001");
    EXPECT_EQ(loop->volume, 1);
    EXPECT_EQ(once->volume, 0.2f);
    EXPECT_EQ(world.service<Sounds>().music.volume, 0.9f);
    world.run(1);
    EXPECT_TRUE(loop->playing());
    EXPECT_FALSE(once->playing());
    SoundZManager::StopAndDestroy(loop);
    EXPECT_FALSE(loop->playing());
    sounds.PauseBGM();
    EXPECT_FALSE(sounds.checkIfBGMIsPlaying("#bgm_2"));

    sounds.init();
    // If a second init listened for taps once more, one tap on the button would play two sounds,
    // and the count below would grow by 2 instead of 1.
    sounds.init(); // the start-up runs again when the game reloads
    auto& button = world.service<Templates>().create("PrimaryButton", UIRoot::GetInstance().scene());
    world.step();
    auto before = world.service<Sounds>().effects().size();
    world.tap(button.name);
    EXPECT_EQ(world.service<Sounds>().effects().size(), before + 1);
}

TEST(Effects, AClaimedRewardRisesAndFades) {
    ContentWorld world;
    Object& row = UIRoot::GetInstance().scene().addChild("row");
    auto& gift = row.addChild("gift").add<Sprite>();
    auto& fan = row.addChild("fan").add<Sprite>();
    auto& end = row.addChild("end");
    // The entry with a null value gets no child, so four entries make three. The call moves end to
    // its height of 41.3 at once, while the fan needs time to rise there and then fades to 0.
    createFlyingRewardSprite(
        gift, end, Reward(Dict{{"coin", 5}, {"credit", 1}, {"energy", 3}, {"hero_active_skill_exp", nullptr}}), fan);
    ASSERT_EQ(fan.object().children().size(), 3u);
    EXPECT_EQ(fan.object().child(1).position(), glm::vec3(20, 35, 0));
    EXPECT_EQ(end.position().y, 41.3f);
    EXPECT_EQ(fan.object().child(0).component<UI_ItemInfo>()->uiSprite->depth(), 99);
    world.run(0.7);
    EXPECT_NEAR(fan.object().position().y, 41.3f, 0.01f);
    world.run(1);
    EXPECT_EQ(fan.alpha(), 0);
}

TEST(Effects, ThoseOfAPopupLieBetweenItAndTheNext) {
    ContentWorld world;
    auto& first = PopupZManager::Create<PopupBaseControllerV2>("GeneralPopup");
    PopupZManager::ShowPopUp(&first, false);
    auto& below = PopupZManager::Create<PopupBaseControllerV2>("GeneralPopup");
    PopupZManager::ShowPopUp(&below, false);
    // The spark starts while its popup is the second of two. When the first closes, the popup's
    // place in the order changes and the spark has to move with it, or it could end up above the
    // popup that opens next.
    auto* spark = FXLManager::playGFX("GFX0221", &below.object());
    PopupZManager::ClosePopUp(&first, false); // the others move down
    auto& above = PopupZManager::Create<PopupBaseControllerV2>("GeneralPopup");
    PopupZManager::ShowPopUp(&above, false);
    auto order = spark->object().component<Panel>()->drawOrder();
    EXPECT_GT(order, below.basePanel()->drawOrder());
    EXPECT_LT(order, above.basePanel()->drawOrder());
}
