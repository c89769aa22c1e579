/*
 * Plays the steps of a summon with tweens, skeleton animations and effects. `prepare` must come
 * first: it takes silver or gold and the shadow from the rarest hero, and the later steps only
 * read them. Most steps start tweens under the stage's id and return at once, so that one stop
 * ends them together; `burst` and `blink` are routines that wait. The flash over the screen runs
 * outside that id.
 */
#include "game/rewards/SummonStage.h"

#include "engine/base/AtEnd.h"
#include "engine/scene/World.h"
#include "game/net/AssetBundleManager.h"
#include "game/ui/SoundZManager.h"

#include <fmt/format.h>

COMPONENT(SummonStage)

namespace {
constexpr int effectOrder = 3; // above the screen's panels, below popups
constexpr const char* looks[] = {"silver", "gold"};
constexpr Colour glows[] = {{0.75f, 0.88f, 1}, {1, 0.82f, 0.32f}};
constexpr glm::vec3 middle{0, 130, 0}; // where the die bursts
} // namespace

// The stage's address is the id by which `showDie`, `clear` and `onDespawned` stop all these
// tweens. `fade` doesn't come through here, so a `clear` in the middle of it leaves the screen
// fading.
Tween SummonStage::own(Tween tween) {
    return tween.id(this);
}

void SummonStage::prepare(const std::vector<HeroDataPtr>& heroes) {
    auto rarest = std::ranges::max_element(heroes, {}, &HeroData::rarity);
    // Rarities 2, 3 and 5 give gold, 2 and 3 silver. An empty list is silver too and has no
    // shadow.
    _gold = rarest != heroes.end() && (*rarest)->rarity > 3;
    _shadowOf = rarest == heroes.end() ? "" : (*rarest)->asset_key + "/shadow";
    world().start(AssetBundleManager::GetInstance().LoadAsync("#" + _shadowOf)); // else the burst would wait for it
    screenSprite->setColour({0, 0, 0, 1});
    show->setActive(false);
    floor->setActive(true);
    gaChaAnim->setAnimation("summon_idle", true);
    if (goddessAnim->data()) goddessAnim->setAnimation("summon_idle00", true); // he is downloaded
    auto& die = waitingDie->object();
    // This loop has no end of its own; it runs until the stage's tweens are stopped.
    own(moveBy(die, {0, 26, 0}, 1.1f).ease(Ease::InOutSine).loops(-1, Loop::BackAndForth));
    _idle = play("GFX0102");
}

Tween SummonStage::fade(float alpha, Colour colour) {
    // The new colour takes over the alpha of the moment, so only the hue jumps. A black screen at
    // alpha 1 that gets `fade(0, white)` is white at once and clears from there.
    screenSprite->setColour(colour.faded(screenSprite->alpha()));
    return fadeTo(*screenSprite, alpha, fadeTime);
}

Routine SummonStage::blink(std::function<void()> change, Colour colour) {
    co_await fade(1, colour);
    // Runs between the two fades, at alpha 1, when the screen covers everything. The whole blink
    // takes twice `fadeTime`, one second.
    change();
    co_await fade(0, colour);
}

void SummonStage::awaken() {
    // Emptying `_idle` here keeps a later `clear` from despawning the same effect again.
    if (auto idle = std::exchange(_idle, nullptr)) idle->stopAndDespawnFX();
    const char* animation = _gold ? "summon_gold" : "summon_silver";
    if (goddessAnim->data()) goddessAnim->setAnimation(animation, false);
    gaChaAnim->setAnimation(animation, false);
    // `_gold` serves as an index: false is 0, silver, and true is 1, gold. `looks`, `glows` and
    // `lights` must keep that order.
    own(colourTo(*gaChaAnim, glows[_gold], 0.3f));
    waitingDie->setSprite(fmt::format("die_{}", looks[_gold]));
    own(punchScale(waitingDie->object(), glm::vec3(0.25f), 0.5f, 4));
}

void SummonStage::strike() {
    pongSprite->object().setActive(true);
    pongSprite->setColour(glows[_gold]);
    pongSprite->object().setScale(0.2f);
    own(scaleTo(pongSprite->object(), 1.6f, 0.35f).ease(Ease::OutCubic));
    own(fadeTo(*pongSprite, 0, 0.35f).delay(0.1f));
    // Eight swings of 0.12 s take 0.96 s, so the die rocks for about as long as it swells in the
    // next line.
    own(turnTo(waitingDie->object(), {0, 0, 14}, 0.12f).loops(8, Loop::BackAndForth));
    own(scaleTo(waitingDie->object(), 1.25f, 1).ease(Ease::InQuad));
}

void SummonStage::showDie() {
    // Has to come before the new tweens below, which carry the same id and would be stopped as
    // well. It also ends the waiting die's loop and whatever an earlier step left running.
    world().service<Tweens>().stop(this);
    floor->setActive(false);
    pongSprite->object().setActive(false);
    show->setActive(true);
    // From here on everything that `burst` and `scatter` switch on is switched off, so the stage
    // can play again after an earlier summon.
    for (std::size_t look = 0; look < lights.size(); ++look) lights[look]->setActive(false);
    for (auto* hidden : {&summonStone, &shadow, &shadowRim, &tarvelLight}) (*hidden)->object().setActive(false);
    for (auto& piece : pieces) piece->object().setActive(false);
    for (auto& sign : signs) sign->setActive(false);
    auto& die = tarvel->object();
    die.setActive(true);
    die.setPosition(middle);
    die.setScale(1);
    tarvel->setSprite(fmt::format("die_{}", looks[_gold]));
    own(moveBy(die, {0, 18, 0}, 0.8f).ease(Ease::InOutSine).loops(-1, Loop::BackAndForth));
}

void SummonStage::join() {
    // Goes first, since it stops the stage's tweens and hides the pieces; the lines below then
    // change what it has set up.
    showDie();
    tarvel->object().setScale(0);
    own(scaleTo(tarvel->object(), 1, 0.3f).ease(Ease::OutBack).delay(0.85f));
    constexpr glm::vec3 from[] = {{-700, 300, 0}, {700, 420, 0}, {60, 1100, 0}};
    for (std::size_t i = 0; i < pieces.size(); ++i) {
        auto& piece = pieces[i]->object();
        pieces[i]->setSprite(fmt::format("piece_{}_{}", looks[_gold], i + 1));
        pieces[i]->setAlpha(1);
        piece.setActive(true);
        piece.setPosition(from[i % std::size(from)]);
        // Pieces 0, 1 and 2 set out at 0, 0.3 and 0.6 s and fly for 0.3 s each. The last one lands
        // at 0.9 s, when all of them fade and the die is already growing in their place. A fourth
        // would set out only as it fades.
        float arrives = 0.3f * static_cast<float>(i) + 0.2f; // each with its sound
        own(moveTo(piece, middle, 0.3f).ease(Ease::InCubic).delay(arrives - 0.2f));
        own(fadeTo(*pieces[i], 0, 0.1f).delay(0.9f));
    }
}

Tween SummonStage::feed() {
    auto& star = summonStone->object();
    star.setActive(true);
    star.setPosition({0, -900, 0});
    star.setScale(1);
    own(turnTo(star, {0, 0, 540}, fadeTime));
    // The caller gets this tween to wait for the landing. The star turns one and a half times on
    // the way, and the die's jolt hangs on the end of the flight, so the two stay together if
    // `fadeTime` changes.
    return own(moveTo(star, middle, fadeTime).ease(Ease::InQuad).onEnd([this] {
        summonStone->object().setActive(false);
        own(punchScale(tarvel->object(), glm::vec3(0.3f), 0.4f, 4));
    }));
}

FXLManager* SummonStage::play(std::string_view effect) {
    auto* gfx = FXLManager::playGFX(effect, fxContainer);
    if (gfx) gfx->setSortingOrder(effectOrder);
    return gfx;
}

Routine SummonStage::burst(Beats beats) {
    auto gathers = SoundZManager::Play(beats.glows.sound);
    // Holds the handle by reference: once the cracks have a sound of their own, that is the one
    // stopped here. It runs at the normal end too. The sound of the burst itself isn't kept, so it
    // plays out.
    AtEnd quiet([&gathers] { SoundZManager::StopAndDestroy(gathers); }); // whoever skips it hears no more of it
    play("GFX0060");
    tarvelLight->object().setActive(true);
    tarvelLight->setColour(glows[_gold].faded(0));
    own(fadeTo(*tarvelLight, 0.9f, beats.glows.length));
    co_await seconds(beats.glows.length);

    // Without a sound for the cracks the first handle stays, and the gathering sound may go on
    // through them.
    if (!beats.cracks.sound.empty()) gathers = SoundZManager::Play(beats.cracks.sound);
    lights[_gold]->setActive(true);
    lights[_gold]->setScale(0.1f);
    own(scaleTo(*lights[_gold], 1, beats.cracks.length).ease(Ease::InCubic));
    auto& die = tarvel->object();
    // The number of swings follows from the length: 1.5 s at 0.05 s each makes 30, so the die
    // trembles until it bursts.
    own(turnTo(die, {0, 0, 9}, 0.05f).loops(static_cast<int>(beats.cracks.length / 0.05f), Loop::BackAndForth));
    own(scaleTo(die, 1.45f, beats.cracks.length).ease(Ease::InQuad));
    co_await seconds(beats.cracks.length);

    SoundZManager::Play(beats.bursts.sound);
    play("GFX0061");
    scatter();
    // The longest tween of `scatter` takes 1.3 s; a shorter beat followed by `clear` cuts it off.
    co_await seconds(beats.bursts.length);
}

void SummonStage::scatter() {
    tarvel->object().setActive(false);
    tarvelLight->object().setActive(false);
    for (auto* picture : {&shadowRim, &shadow}) {
        auto& sprite = **picture;
        // The name is tested first, so no sprite is looked up without one. If the picture can't be
        // set, it stays hidden.
        sprite.object().setActive(!_shadowOf.empty() && sprite.setSprite("shadows", _shadowOf));
        // The rim is the same picture 6% larger, which leaves an edge around the shadow.
        float size = picture == &shadow ? 1 : 1.06f;
        sprite.object().setScale(0.3f * size);
        own(scaleTo(sprite.object(), size, 0.5f).ease(Ease::OutBack));
    }
    // These are offsets from `middle`, unlike `places` below, which are targets: piece 0 ends at
    // -356, 130. A list longer than the table starts again at its first entry.
    constexpr glm::vec3 ways[] = {{-356, 0, 0}, {366, 30, 0}, {40, 520, 0}};
    for (std::size_t i = 0; i < pieces.size(); ++i) {
        auto& piece = pieces[i]->object();
        pieces[i]->setSprite(fmt::format("piece_{}_{}", looks[_gold], i + 1));
        pieces[i]->setAlpha(1);
        piece.setActive(true);
        piece.setPosition(middle);
        piece.setScale(0.6f);
        own(moveBy(piece, ways[i % std::size(ways)], 0.9f).ease(Ease::OutCubic));
        own(scaleTo(piece, 1, 0.9f).ease(Ease::OutCubic));
        own(turnTo(piece, {0, 0, i % 2 ? -24 : 24}, 1.3f).ease(Ease::OutQuad));
    }
    constexpr glm::vec3 places[] = {{-300, 420, 0}, {-190, -270, 0}, {330, -140, 0}, {300, 440, 0}};
    for (std::size_t i = 0; i < signs.size(); ++i) {
        signs[i]->setActive(true);
        signs[i]->setPosition(middle);
        signs[i]->setScale(0.2f);
        own(moveTo(*signs[i], places[i % std::size(places)], 1).ease(Ease::OutCubic));
        own(scaleTo(*signs[i], 1, 0.6f).ease(Ease::OutBack));
    }
}

void SummonStage::clear() {
    world().service<Tweens>().stop(this);
    // Still set only if `awaken` hasn't run since `prepare`, as when the opening is skipped.
    if (auto idle = std::exchange(_idle, nullptr)) idle->despawnFX();
    floor->setActive(false);
    show->setActive(false);
}

void SummonStage::onDespawned() {
    // The tweens belong to the world's service and not to this component, so they have to be
    // stopped when it goes.
    world().service<Tweens>().stop(this);
}
