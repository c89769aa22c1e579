/*
 * Shows new heroes one to a page, side by side on a strip that slides under the screen. The popup
 * spawns and fills all pages first; their effects start later, in showWithAnimation. Only the
 * first page is animated. The arrows also steer the taps: while the right one is active, a tap
 * turns the page, and on the last page it closes the popup.
 */
#include "game/rewards/HeroFirstTimeAppearPopupController.h"

#include "engine/anim/Tween.h"
#include "engine/text/TextStore.h"
#include "game/model/TrackingHelper.h"
#include "game/model/Tuto_Data.h"
#include "game/rewards/NewHero.h"
#include "game/rewards/ShareScreen.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/SoundZManager.h"

#include <fmt/format.h>

COMPONENT(UI_FirstAppearHeroDisplayNode)
COMPONENT(HeroFirstTimeAppearPopupController)

namespace {
constexpr int starCount = 5;
constexpr int giant = 16; // a race that needs more room
// More than the widest screen shows: nobody sees the next one.
constexpr float pageWidth = 2000;

struct RarityLook {
    Colour halo, rays, core;
    std::string_view sound, effect;
};
// In order of rarity, beginning with 1. The last has neither sound nor effect, and both users of
// these texts check for that.
constexpr RarityLook looks[] = {{{0.66f, 0.64f, 0.81f}, {0.9f, 0.89f, 1}, {0.96f, 0.96f, 1}, "#sfx_011", "GFX0242"},
                                {{0.37f, 0.81f, 0.42f}, {0.85f, 1, 0.82f}, {0.95f, 1, 0.94f}, "#sfx_011", "GFX0243"},
                                {{0.31f, 0.61f, 1}, {0.82f, 0.91f, 1}, {0.93f, 0.97f, 1}, "#sfx_012", "GFX0244"},
                                {{0.69f, 0.42f, 1}, {0.94f, 0.82f, 1}, {0.98f, 0.93f, 1}, "#sfx_012", "GFX0245"},
                                {{1, 0.73f, 0.23f}, {1, 0.95f, 0.72f}, {1, 0.96f, 0.82f}, "", ""}};
const RarityLook& lookOf(int rarity) {
    // Values outside the table take the nearest look: 0 gives the first, 7 the fifth.
    return looks[std::clamp(rarity, 1, static_cast<int>(std::size(looks))) - 1];
}
} // namespace

// Must come before shine(), which relies on the rarity, race and animation flag kept here.
void UI_FirstAppearHeroDisplayNode::init(const HeroData& hero, bool animate) {
    _rarity = hero.rarity;
    _race = hero.race;
    _animates = animate;
    auto& look = lookOf(hero.rarity);
    halo->setColour(look.halo);
    rays->setColour(look.rays);
    core->setColour(look.core);
    showStars(hero.grade);
    auto& figure = PoolHelper::Spawn<UI_TeamHeroNode>(PoolType::UI, "UI_TeamHeroNode", model);
    figure.initByHeroData(hero);
    // The looping idle is queued only if the skeleton has the winning animation.
    if (auto* spine = figure.GetSkeletonAnimation(); spine && animate && spine->setAnimation("win00", false))
        spine->queueAnimation("idle00", true, 0);
    heroIDLabel->setText(fmt::format("no.{}", hero.display_id));
    heroNameLabel->setText(localised(hero.name));
    heroTypeSprite->setSprite("ui", HeroData::getHeroTypeIconName(hero.element));
    // A giant's texts sit 180 units higher than those of the others.
    heroDataPanel->object().setPosition({0, hero.race == giant ? -145 : -325, 0});
    if (animate && !look.sound.empty()) SoundZManager::Play(look.sound);
}

// Spawns all five stars and marks those beyond the grade as off. When animated, they fade in
// together after 1 second, then shrink to size one after another: the first at 1.1 seconds, the
// fifth at 1.5.
void UI_FirstAppearHeroDisplayNode::showStars(int grade) {
    for (int i = 0; i < starCount; ++i) {
        auto& star = PoolHelper::Spawn<Sprite>(PoolType::UI, "Star", &starGrid->object());
        star.setSize(starGrid->cellSize);
        if (i >= grade) star.setSprite("icon_star_off");
        if (!_animates) continue;
        star.setAlpha(0);
        star.object().setScale(2);
        float waits = 1 + 0.1f * static_cast<float>(i);
        fadeTo(star, 1, 0.1f).delay(1).target(star.object());
        scaleTo(star.object(), 1, 0.3f).delay(waits + 0.1f).ease(Ease::OutBack).target(star.object());
    }
}

// Remembers what it starts, so that onDespawned can give it back. The result is null for an empty
// name, and callers must allow for that.
FXLManager* UI_FirstAppearHeroDisplayNode::play(std::string_view effect, Object& at) {
    auto* gfx = effect.empty() ? nullptr : FXLManager::playGFX(effect, &at);
    if (gfx) _effects.emplace_back(gfx);
    return gfx;
}

void UI_FirstAppearHeroDisplayNode::shine() {
    if (auto* glow = play(lookOf(_rarity).effect, object())) {
        glow->object().setPosition({0, _race == giant ? 300 : 120, 0});
        glow->playFX(FXLManager::PlayType::Loop);
    }
    if (_animates) start(burstOfStars());
}

Routine UI_FirstAppearHeroDisplayNode::burstOfStars() {
    // The moment at which the third star begins to shrink.
    co_await seconds(1.3);
    play("GFX0011", starGrid->object());
}

void UI_FirstAppearHeroDisplayNode::setOrder(int order) {
    heroDataPanel->setSortingOrder(order + 2);
    starPanel->setSortingOrder(order + 2);
}

void UI_FirstAppearHeroDisplayNode::onDespawned() {
    // Effects may have ended before the page goes; their references are null by then.
    for (auto& effect : _effects)
        if (effect) effect->despawnFX();
}

void HeroFirstTimeAppearPopupController::showPopUp() {
    showButtons();
    for (std::size_t i = 0; i < heroDataList.size(); ++i) {
        auto& page =
            PoolHelper::Spawn<UI_FirstAppearHeroDisplayNode>(PoolType::UI, "UI_FirstAppearHeroDisplayNode", scrollGrid);
        // Page 0 lies at 0, page 1 at 2000, page 2 at 4000; turnTo moves the whole strip the other
        // way.
        page.object().setPosition({pageWidth * static_cast<float>(i), 0, 0});
        page.init(*heroDataList[i], i == 0);
        _heroDisplayList.emplace_back(&page);
    }
    turnTo(0);
    FXLManager::playGFX("GFX0241", bgGalaxy);
    updatePanelCount();
    tapToExit->setActive(false);
    // onScreenClick ignores taps while this hint is inactive, so the delay also keeps a hasty tap
    // from closing the popup.
    start(after(tapTime, [this] { tapToExit->setActive(true); }));
}

// With a price the player may summon again or return; without one he may share. Between the first
// draw and the setting of the thunder hero, the tutorial overrules both and leaves only the way
// back.
void HeroFirstTimeAppearPopupController::showButtons() {
    gaChaButton->object().setActive(again.has_value());
    returnButton->setActive(again.has_value());
    fbShareButton->setActive(!again);
    if (again) gaChaButton->init(*again, "[[common_summon_1]]");
    auto tutorial = Tuto_Data::current();
    if (!tutorial->IsFinishedTutor(Tuto_Step::Finished_FIRST_DRAW) ||
        tutorial->IsFinishedTutor(Tuto_Step::Finished_SET_THUNDER_HERO))
        return;
    TrackingHelper::checkUserPlayProgress(UserStep::SummonHero); // a new player is led on from here
    gaChaButton->object().setActive(false);
    fbShareButton->setActive(false);
    returnButton->setActive(true);
}

Routine HeroFirstTimeAppearPopupController::showWithAnimation() {
    // The effects start while the screen is still fully covered, and are uncovered within half a
    // second.
    for (auto& page : _heroDisplayList) page->shine();
    fadeScreen->object().setActive(true);
    fadeScreen->setAlpha(1);
    co_await fadeTo(*fadeScreen, 0, 0.5f);
    fadeScreen->object().setActive(false);
}

// Pages use up to order + 2, and buttons and the fade lie at order + 3. sortingOrderBuffer()
// returns 4 to leave room for these, so a higher layer here needs a larger buffer there.
void HeroFirstTimeAppearPopupController::onDepthChanged() {
    int order = basePanel()->sortingOrder();
    for (auto& page : _heroDisplayList) page->setOrder(order);
    buttons->setSortingOrder(order + 3);
    fadeScreen->setSortingOrder(order + 3);
}

void HeroFirstTimeAppearPopupController::turnTo(int page) {
    // Converted before the subtraction: an empty list gives -1 instead of a huge unsigned number,
    // and max() below keeps the range for clamp valid.
    int last = static_cast<int>(heroDataList.size()) - 1;
    _page = std::clamp(page, 0, std::max(0, last));
    leftArrow->setActive(_page > 0);
    rightArrow->setActive(_page < last);
    moveTo(*scrollGrid, {-pageWidth * static_cast<float>(_page), 0, 0}, 0.25f).ease(Ease::OutCubic);
}

Routine HeroFirstTimeAppearPopupController::share() {
    // The opening fade uses the same sprite, so it is black only while sharing and gets the
    // default colour back afterwards.
    fadeSprite->setColour({0, 0, 0});
    co_await shareScreen(fbShareButton, fadeScreen);
    fadeSprite->setColour({});
}
