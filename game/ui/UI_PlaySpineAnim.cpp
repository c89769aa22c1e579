/*
 * Plays a figure's animations one at a time and then returns it to defaultAnimation. init() must
 * come first, since it stores the figure and collects the playable names. A tap takes the next
 * name in turn, and Play() starts a routine that watches the track; until that ends, _playing
 * turns further calls away.
 */
#include "game/ui/UI_PlaySpineAnim.h"

#include "engine/base/AtEnd.h"
#include "engine/base/Random.h"
#include "game/ui/SoundZManager.h"
#include "game/ui/SpineLoader.h"

COMPONENT(UI_PlaySpineAnim)

void UI_PlaySpineAnim::init(SkeletonAnimation* animator, bool fitSize) {
    reset();
    _animator = animator;
    if (!animator || !animator->data()) return;
    if (fitSize && boxCollider) fitToFigure(*boxCollider, *animator);
    // A name that contains several of the parts is still added once.
    for (auto& animation : animator->data()->animations)
        if (std::ranges::any_of(playableAnims,
                                [&](auto& part) { return animation->name.find(part) != std::string::npos; }))
            _animations.push_back(animation->name);
}

void UI_PlaySpineAnim::PlayAnimation() {
    if (_playing || !_animator || _animations.empty()) return;
    Play(_animations[_next]);
    // Three names are taken in the order 0, 1, 2, 0.
    _next = (_next + 1) % _animations.size();
    if (!userHero || !userHero->heroData || userHero->heroData->cv.empty()) return;
    auto& words = userHero->heroData->soundAssetKeyList;
    if (!words.empty()) SoundZManager::Play(world().service<Random>().pick(words));
}

void UI_PlaySpineAnim::Play(std::string_view animation) {
    if (_playing || !_animator) return;
    if (auto entry = _animator->setAnimation(animation, animation.find("walk") != std::string_view::npos))
        start(play(entry), "play");
}

Routine UI_PlaySpineAnim::play(std::shared_ptr<TrackEntry> entry) {
    _playing = true;
    // Clears the flag however the routine is left; if it stayed set, no animation could be started
    // again.
    AtEnd done([this] { _playing = false; });
    int loops = entry->loop ? 3 : 1;
    // True once the figure is gone or shows another animation, which must not be overwritten with
    // the default one.
    auto replaced = [&] { return !_animator || _animator->current() != entry; };
    co_await until([&] { return entry->loopCount >= loops || replaced(); });
    if (!replaced()) _animator->setAnimation(defaultAnimation, true);
}

void UI_PlaySpineAnim::reset() {
    stopRoutine("play");
    if (_animator) _animator->resetPose();
    _animator = nullptr;
    _animations.clear();
    _next = 0;
}
void UI_PlaySpineAnim::onDespawned() {
    reset();
    userHero = nullptr;
}
