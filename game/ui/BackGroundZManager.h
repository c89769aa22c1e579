#pragma once
#include "engine/draw/Camera.h"
#include "engine/scene/World.h"

enum class BGTag { None, BattleMap, Lobby, StageMap, StartScene, SummonHero, Summon10Hero };
ENUMERATORS(BGTag, None, BattleMap, Lobby, StageMap, StartScene, SummonHero, Summon10Hero)

// The scenery behind the screens: the template "Background_" + tag, under the scene's main camera, with which it goes.
class BackGroundZManager {
public:
    static BackGroundZManager& GetInstance() { return World::current().service<BackGroundZManager>(); }

    void changeBackground(BGTag tag) { heroDetailBg(tag == BGTag::BattleMap ? tag : BGTag::Lobby); }
    void heroDetailBg(BGTag tag);                         // exactly this one; None clears it
    void SetCamera(Camera& camera) { _camera = &camera; } // else the one that draws the default layer
    BGTag CurrentBGTag() const { return _background ? _tag : BGTag::None; }
    Object* CurrentBackground() const { return _background; }

private:
    Ref<Camera> _camera;
    Ref<Object> _background;
    BGTag _tag = BGTag::None;
};
