#pragma once
#include "engine/draw/Camera.h"
#include "engine/scene/World.h"

class ScrollView;

enum class BGTag { None, BattleMap, Lobby, StageMap, StartScene, SummonHero, Summon10Hero };
ENUMERATORS(BGTag, None, BattleMap, Lobby, StageMap, StartScene, SummonHero, Summon10Hero)

// The scenery behind the screens: the template "Background_" + tag, under the scene's main camera, with which it goes.
class BackGroundZManager {
public:
    static BackGroundZManager& GetInstance() { return World::current().service<BackGroundZManager>(); }

    void changeBackground(BGTag tag) { heroDetailBg(tag == BGTag::BattleMap ? tag : BGTag::Lobby); }
    void heroDetailBg(BGTag tag); // exactly this one; None clears it
    // The background goes a little of the view's way along, as what is far away does, until the view is gone.
    void setObserverForScrollingBg(ScrollView& view);
    void scrollBG(float dx, float dy);                    // never so far that an edge shows
    void SetCamera(Camera& camera) { _camera = &camera; } // else the one that draws the default layer
    BGTag CurrentBGTag() const { return _background ? _tag : BGTag::None; }
    Object* CurrentBackground() const { return _background; }

private:
    Routine follow(Ref<ScrollView> view);
    void shift(glm::vec2 offset);
    Ref<Camera> _camera;
    Ref<Object> _background;
    BGTag _tag = BGTag::None;
    glm::vec3 _place{0};  // where its template has it
    glm::vec2 _offset{0}; // from there
    RoutineHandle _following;
};
