#pragma once
#include "engine/anim/SkeletonAnimation.h"
#include "engine/ui/TouchArea.h"
#include "game/model/UserHero.h"

// A tap on a figure plays its next attack or walk, with a word from the hero; then it stands idle again.
class UI_PlaySpineAnim : public Component {
public:
    void init(SkeletonAnimation* animator, bool fitSize);
    void PlayAnimation(); // the tap
    void Play(std::string_view animation);
    bool playing() const { return _playing; }
    void reset();

    UserHeroPtr userHero; // who speaks
    OptionalRef<TouchArea> boxCollider;
    std::string defaultAnimation = "idle00";
    std::vector<std::string> playableAnims{"attack", "walk"}; // parts of names
    FIELDS(UI_PlaySpineAnim, NoFields, boxCollider, defaultAnimation, playableAnims)
    OPERATIONS(UI_PlaySpineAnim, NoOperations, PlayAnimation)

protected:
    void onDespawned() override;

private:
    Routine play(std::shared_ptr<TrackEntry> entry);
    Ref<SkeletonAnimation> _animator;
    std::vector<std::string> _animations;
    std::size_t _next = 0;
    bool _playing = false;
};
