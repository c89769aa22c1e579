#pragma once
#include "engine/anim/SkeletonData.h"
#include "engine/assets/Atlas.h"
#include "engine/base/Signal.h"
#include "engine/ui/Widget.h"

// An animation that was set on a figure. Whoever set it hears of its events and of each end of a loop, or that another
// one took its place.
struct TrackEntry {
    std::shared_ptr<const SkeletonData::Animation> animation;
    bool loop = false;
    float time = 0; // since it was set
    int loopCount = 0;
    Signal<const std::string&> events;
    Signal<int> completed; // with the loops so far
    Signal<> interrupted;
    bool ended = false;
    WaitList waiters; // completed once, or interrupted
};

// A figure that moves. It is a widget of its panel like any other; its object's scale mirrors and sizes it.
class SkeletonAnimation : public Widget {
public:
    void setSkeleton(std::shared_ptr<const SkeletonData> data);
    const SkeletonData* data() const { return _data.get(); }

    // None, with a log line, if the figure has no such animation.
    std::shared_ptr<TrackEntry> setAnimation(std::string_view name, bool loop);
    void queueAnimation(std::string_view name, bool loop, float delay); // after the current one, and so long more
    const std::shared_ptr<TrackEntry>& current() const { return _current; }
    std::string_view animationName() const { return _current ? std::string_view(_current->animation->name) : ""; }
    float timeScale = 1; // 0 freezes
    void resetPose();    // to the setup pose, without animation

    // Places of a bone (the root for an unknown one), as the figure stands now
    bool hasBone(std::string_view name) const { return _data && _data->boneIndex(name) >= 0; }
    glm::vec3 bonePosition(std::string_view name) const; // in the world
    glm::vec3 bonePosition(std::string_view name, const Object& space) const;
    float boneTurn(std::string_view name) const; // degrees, in the figure

    void draw(Geometry& into) const override;
    FIELDS(SkeletonAnimation, Widget, _skeleton, _startAnimation)

protected:
    void onCreated() override;
    void onEnabled() override;
    void onFrame() override;
    void onDespawned() override;

private:
    struct Pose { // of a bone in the figure's space
        glm::vec2 x{1, 0}, y{0, 1}, at{0};
        glm::vec2 apply(glm::vec2 point) const { return at + x * point.x + y * point.y; }
    };
    void advance(float step);
    void pose();
    const Pose& bone(std::string_view name) const;

    std::string _skeleton, _startAnimation = "idle00";
    std::shared_ptr<const SkeletonData> _data;
    std::shared_ptr<TrackEntry> _current;
    struct Queued {
        std::string name;
        bool loop;
        float delay;
    };
    std::optional<Queued> _next;
    std::vector<Pose> _bones;
    struct SlotState {
        const std::string* sprite;
        float alpha;
    };
    std::vector<SlotState> _slots;
    mutable std::shared_ptr<const Atlas> _atlas;
};

// Holds its object at a bone of a figure.
class BoneFollower : public Component {
public:
    Ref<SkeletonAnimation> skeleton;
    std::string bone;
    bool turns = false;
    void follow();
    FIELDS(BoneFollower, NoFields, bone, turns)

protected:
    void onEnabled() override { callAfterEachFrame(); }
    void onAfterFrame() override { follow(); }
    void onDespawned() override { skeleton = nullptr; }
};
