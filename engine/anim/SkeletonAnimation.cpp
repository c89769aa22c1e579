/*
 * Plays keyed animations on a skeleton and draws its slots as quads. Each frame advance moves the
 * current entry's time, fires the events and completions that were passed, changes to a queued
 * animation when it is due, and calls pose, which works out _bones and _slots for draw and the
 * bone queries. Handlers may change the animation in the middle of this, so the code compares its
 * own entry with _current after calling them. BoneFollower puts another object where a bone is.
 */
#include "engine/anim/SkeletonAnimation.h"

#include "engine/assets/Atlases.h"
#include "engine/base/Log.h"
#include "engine/draw/Geometry.h"
#include "engine/scene/World.h"

#include <algorithm>
#include <cmath>

COMPONENT(SkeletonAnimation)
COMPONENT(BoneFollower)

namespace {
// Between two keys the way is smooth: slow at both, quick between.
template <class T> T valueAt(const SkeletonData::Keys<T>& keys, float time, T none) {
    // Before the first key its value holds, after the last one that one's; texts jump instead of
    // blending. Between 0 and 100, a quarter of the way gives 15.6.
    if (keys.empty()) return none;
    auto next = std::ranges::upper_bound(keys, time, {}, &SkeletonData::Key<T>::time);
    if (next == keys.begin()) return keys.front().value;
    auto& before = *std::prev(next);
    if constexpr (std::is_same_v<T, std::string>)
        return before.value;
    else {
        if (next == keys.end()) return before.value;
        float part = (time - before.time) / std::max(next->time - before.time, 1e-6f);
        part = part * part * (3 - 2 * part);
        return before.value + (next->value - before.value) * part;
    }
}
// Unlike valueAt, it gives nothing before the first key, so that the slot keeps its own sprite.
// The pointer leads into the skeleton's data.
const std::string* spriteAt(const SkeletonData::Keys<std::string>& keys, float time) {
    auto next = std::ranges::upper_bound(keys, time, {}, &SkeletonData::Key<std::string>::time);
    return next == keys.begin() ? nullptr : &std::prev(next)->value;
}
glm::vec2 turned(glm::vec2 way, float degrees) {
    float angle = glm::radians(degrees);
    return {way.x * std::cos(angle) - way.y * std::sin(angle), way.x * std::sin(angle) + way.y * std::cos(angle)};
}
} // namespace

void SkeletonAnimation::onCreated() {
    if (!_skeleton.empty()) setSkeleton(world().service<Skeletons>().find(_skeleton));
}
void SkeletonAnimation::onEnabled() {
    Widget::onEnabled();
    callEachFrame();
}
void SkeletonAnimation::onDespawned() {
    // Order matters: resetPose ends the running entry and wakes its waiters, then the start
    // animation begins afresh.
    timeScale = 1;
    resetPose();
    if (_data && _data->find(_startAnimation)) setAnimation(_startAnimation, true);
}

void SkeletonAnimation::setSkeleton(std::shared_ptr<const SkeletonData> data) {
    if (data == _data) return;
    _data = std::move(data);
    // draw looks the atlas up again, as the new skeleton may name another one.
    _atlas = nullptr;
    // Has to follow the change of _data: it rebuilds the slots, whose sprite pointers still lead
    // into the old one.
    resetPose();
    if (!_data) return;
    setSize(glm::vec2(_data->width, _data->height) * _data->scale);
    if (_data->find(_startAnimation)) setAnimation(_startAnimation, true);
}

std::shared_ptr<TrackEntry> SkeletonAnimation::setAnimation(std::string_view name, bool loop) {
    auto* animation = _data ? _data->find(name) : nullptr;
    // An unknown name leaves the current animation and the queue untouched.
    if (!animation) {
        logError("no animation {} on {}", name, _data ? _data->name : object().name);
        return nullptr;
    }
    auto before = std::move(_current);
    _next.reset();
    _current = std::make_shared<TrackEntry>();
    // Points to the one animation but shares ownership of the whole skeleton, so the entry stays
    // valid after setSkeleton has put in another.
    _current->animation = std::shared_ptr<const SkeletonData::Animation>(_data, animation);
    _current->loop = loop;
    pose();
    // Kept for the return, since an interrupted handler below may already replace _current. They
    // are called last, when the new state is complete.
    auto entry = _current;
    // An entry that has already ended was not interrupted.
    if (before && !before->ended) {
        before->ended = true;
        before->interrupted();
        before->waiters.wakeAll();
    }
    return entry;
}

// There is room for one: a second call replaces the first. The delay counts from the end of the
// current animation's first pass, and is ignored if nothing is playing.
void SkeletonAnimation::queueAnimation(std::string_view name, bool loop, float delay) {
    if (!_current)
        setAnimation(name, loop);
    else
        _next = Queued{std::string(name), loop, delay};
}

void SkeletonAnimation::resetPose() {
    auto before = std::move(_current);
    _next.reset();
    _current = nullptr;
    pose();
    if (before && !before->ended) {
        before->ended = true;
        before->interrupted();
        before->waiters.wakeAll();
    }
}

void SkeletonAnimation::onFrame() {
    if (_current && timeScale > 0) advance(static_cast<float>(world().clock.frameTime()) * timeScale);
}

void SkeletonAnimation::advance(float step) {
    auto entry = _current; // handlers may set another one
    auto& animation = *entry->animation;
    float from = entry->time;
    entry->time += step;
    // Goes pass by pass, so that a long step skips nothing: with a duration of 1, a looped step
    // from 0.9 to 2.2 is handled as 0.9 to 1, 1 to 2 and 2 to 2.2, and completes twice.
    for (float at = from; at < entry->time && entry == _current;) {
        int loop = static_cast<int>(at / animation.duration);
        // An animation that doesn't loop has nothing more to fire after its first pass.
        if (loop > 0 && !entry->loop) break;
        float loopStart = animation.duration * static_cast<float>(loop), loopEnd = loopStart + animation.duration;
        float to = std::min(entry->time, loopEnd);
        for (auto& event : animation.events) {
            float time = loopStart + event.time;
            // An event belongs to the stretch that ends on it, so that the next frame doesn't fire
            // it again. One at time 0 has no stretch before it and fires when the pass starts.
            if ((time > at || (time == at && at == loopStart)) && time <= to && entry == _current)
                entry->events(event.value);
        }
        if (entry->time >= loopEnd && entry == _current) {
            entry->loopCount = loop + 1;
            // Set before the handlers run: if one of them starts another animation, this entry
            // doesn't count as interrupted.
            if (!entry->loop) entry->ended = true;
            entry->completed(entry->loopCount);
            entry->waiters.wakeAll();
        }
        // Rounding may leave a stretch without length, and the loop would then never end.
        if (to <= at) break;
        at = to;
    }
    // Whoever replaced the entry has already called pose.
    if (entry != _current) return;
    // Measured from the entry's start, so a loop that is past its first pass and the delay gives
    // way in this frame, even in the middle of a pass.
    if (_next && entry->time >= animation.duration + _next->delay) {
        // A copy, because setAnimation empties _next.
        auto next = *_next;
        entry->ended = true;
        setAnimation(next.name, next.loop);
        return;
    }
    pose();
}

void SkeletonAnimation::pose() {
    if (!_data) {
        _bones.clear();
        _slots.clear();
        return changed();
    }
    // Starts from the resting pose each time, so that nothing adds up over the frames.
    std::vector<SkeletonData::Bone> locals = _data->bones;
    _slots.clear();
    for (auto& slot : _data->slots) _slots.push_back({&slot.sprite, 1});
    if (_current) {
        auto& animation = *_current->animation;
        // A loop wraps round; anything else stays on its last moment.
        float time = _current->loop ? std::fmod(_current->time, animation.duration)
                                    : std::min(_current->time, animation.duration);
        for (auto& timeline : animation.bones) {
            auto& bone = locals[static_cast<std::size_t>(timeline.bone)];
            // Turns and places are added to the resting pose and scales multiplied, so a timeline
            // without keys changes nothing.
            bone.turn += valueAt(timeline.turn, time, 0.f);
            bone.at += valueAt(timeline.at, time, glm::vec2(0));
            bone.scale *= valueAt(timeline.scale, time, glm::vec2(1));
        }
        for (auto& timeline : animation.slots) {
            auto& slot = _slots[static_cast<std::size_t>(timeline.slot)];
            if (auto* sprite = spriteAt(timeline.sprite, time)) slot.sprite = sprite;
            slot.alpha = valueAt(timeline.alpha, time, 1.f);
        }
    }
    _bones.resize(locals.size());
    // Parents must come before their children in the list, as a child reads its parent's finished
    // pose from _bones.
    for (std::size_t i = 0; i < locals.size(); ++i) {
        auto& bone = locals[i];
        Pose parent;
        if (bone.parent >= 0) parent = _bones[static_cast<std::size_t>(bone.parent)];
        glm::vec2 x = turned({bone.scale.x, 0}, bone.turn), y = turned({0, bone.scale.y}, bone.turn);
        // Carries the bone's axes and place over into the parent's: under a parent turned by 90
        // degrees, a child at (10, 0) lies at (0, 10) from it.
        _bones[i] = {parent.x * x.x + parent.y * x.y, parent.x * y.x + parent.y * y.y, parent.apply(bone.at)};
    }
    changed();
}

const SkeletonAnimation::Pose& SkeletonAnimation::bone(std::string_view name) const {
    static const Pose none;
    if (!_data) return none;
    int index = _data->boneIndex(name);
    // An unknown name gives the first bone. The next pose overwrites what the reference shows.
    return _bones[index < 0 ? 0 : static_cast<std::size_t>(index)];
}
glm::vec3 SkeletonAnimation::bonePosition(std::string_view name) const {
    // Poses are in the skeleton's own units, so its scale comes in before the object's transform.
    return object().toWorld(glm::vec3(bone(name).at * (_data ? _data->scale : 1), 0));
}
glm::vec3 SkeletonAnimation::bonePosition(std::string_view name, const Object& space) const {
    return space.toLocal(bonePosition(name));
}
float SkeletonAnimation::boneTurn(std::string_view name) const {
    auto& pose = bone(name);
    // Taken from the x axis, in the skeleton's space and between -180 and 180 degrees; the
    // object's own rotation isn't in it.
    return glm::degrees(std::atan2(pose.x.y, pose.x.x));
}

void SkeletonAnimation::draw(Geometry& into) const {
    if (!_data) return;
    if (!_atlas) _atlas = object().world().service<Atlases>().find(_data->atlas);
    Colour tint = shownColour();
    // Slots are drawn in their order in the data, which _slots shares index by index.
    for (std::size_t i = 0; i < _slots.size(); ++i) {
        auto& slot = _data->slots[i];
        if (_slots[i].sprite->empty() || _slots[i].alpha <= 0) continue;
        auto* sprite = _atlas ? _atlas->find(*_slots[i].sprite) : nullptr;
        // A slot's own size goes first; one of zero takes the sprite's.
        glm::vec2 size = slot.size != glm::vec2(0) || !sprite ? slot.size : sprite->size * sprite->scale;
        auto& pose = _bones[static_cast<std::size_t>(slot.bone)];
        Rect place = Rect::around({0, 0}, size), uv{{0, 0}, {1, 1}};
        if (sprite) { // what was cut from the picture's edges stays free
            // With a sprite of 100 by 100 shown at 50 by 50, a unit is 0.5, and an offset of (10,
            // 20) moves the top left corner from (-25, 25) to (-20, 15).
            glm::vec2 unit = size / sprite->size;
            glm::vec2 corner(place.min.x + sprite->offset.x * unit.x, place.max.y - sprite->offset.y * unit.y);
            glm::vec2 shown = sprite->area.size() * unit;
            place = {{corner.x, corner.y - shown.y}, {corner.x + shown.x, corner.y}};
            uv = _atlas->uvOf(*sprite);
        }
        Geometry::Corners corners{place.min, {place.max.x, place.min.y}, place.max, {place.min.x, place.max.y}};
        for (auto& corner : corners) corner = pose.apply(slot.at + turned(corner, slot.turn)) * _data->scale;
        // A sprite that isn't found is shown as a faint plain box of the slot's size.
        std::uint32_t colour = (tint * slot.colour).faded(_slots[i].alpha * (sprite ? 1 : 0.25f)).packed();
        into.quad(sprite ? _atlas->textureOf(*sprite) : Texture::white(), object().worldMatrix(), corners,
                  {glm::vec2(uv.min.x, uv.max.y), uv.max, {uv.max.x, uv.min.y}, uv.min},
                  {colour, colour, colour, colour}, Blend::Normal);
    }
}

void BoneFollower::follow() {
    if (!skeleton) return;
    object().setWorldPosition(skeleton->bonePosition(bone));
    // boneTurn leaves out the object's rotation, so that is put in front of it here.
    if (turns)
        object().setWorldRotation(skeleton->object().worldRotation() *
                                  glm::angleAxis(glm::radians(skeleton->boneTurn(bone)), glm::vec3(0, 0, 1)));
}
