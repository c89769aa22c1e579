#pragma once
#include "engine/data/Records.h"

#include <memory>
#include <variant>

// How an attack or a skill looks: a tree of steps, each of which starts those below it when it is done. The files in
// content/sequences hold them:
//
//     "hero_attack": [
//         { "do": "Move", "destination": "Target", "then": [
//             { "do": "SpineAnimation", "animationName": "attack00",
//               "on": { "hit": [ { "do": "ShowDamage" } ] },                      // at this event of the animation
//               "then": [ { "do": "Move", "then": [ { "do": "End" } ] } ] } ] } ]
//
// Every step may have a "delay" in seconds and an "id" by which another one names it. A tree may also be another one
// with other values, those that begin with $ there:
//
//     "hero_6_attack": { "like": "blow", "spark": "GFX0001" }

enum class Destination { Self, Target, Center };
enum class SpawnOn { Self, Target, FixPosition };
enum class FixPosition {
    Pos_Center,
    Pos_Hero_1,
    Pos_Hero_2,
    Pos_Hero_3,
    Pos_Hero_4,
    Pos_Hero_5,
    Pos_Enemy_1,
    Pos_Enemy_2,
    Pos_Enemy_3,
    Pos_Enemy_4,
    Pos_Enemy_5
};
ENUMERATORS(Destination, Self, Target, Center)
ENUMERATORS(SpawnOn, Self, Target, FixPosition)
ENUMERATORS(FixPosition, Pos_Center, Pos_Hero_1, Pos_Hero_2, Pos_Hero_3, Pos_Hero_4, Pos_Hero_5, Pos_Enemy_1,
            Pos_Enemy_2, Pos_Enemy_3, Pos_Enemy_4, Pos_Enemy_5)

struct PCSStart { // the root
    FIELDS(PCSStart, NoFields)
};
struct PCSEnd { // whoever waits for the sequence may go on once all damage has been shown
    FIELDS(PCSEnd, NoFields)
};
struct PCSAnimationEvent { // heads what an event of an animation starts
    std::string eventName;
    FIELDS(PCSAnimationEvent, NoFields, eventName)
};
struct PCSMove { // the acting unit, home or in front of its first target
    Destination destination = Destination::Self;
    FIELDS(PCSMove, NoFields, destination)
};
struct PCSFlip {
    enum class State { Normal, Flipped };
    SpawnOn spawnOn = SpawnOn::Self;
    State state = State::Normal;
    FIELDS(PCSFlip, NoFields, spawnOn, state)
};
ENUMERATORS(PCSFlip::State, Normal, Flipped)
struct PCSShoot { // an effect that flies to each target, or once to a place
    std::string FXTemplate;
    float duration = 0.3f;
    std::string spawnBoneName = "Hitpoint", hitBoneName = "Hitpoint";
    SpawnOn destination = SpawnOn::Target;
    FixPosition fixPosition = FixPosition::Pos_Center;
    FIELDS(PCSShoot, NoFields, FXTemplate, duration, spawnBoneName, hitBoneName, destination, fixPosition)
};
struct PCSPlayFX { // a looping one plays until a PCSStopFX names it, and starts nothing
    enum class PlayType { Once, Loop };
    std::string FXTemplate;
    SpawnOn spawnOn = SpawnOn::Self;
    FixPosition fixPosition = FixPosition::Pos_Center;
    std::string spawnBoneName = "Hitpoint";
    PlayType playType = PlayType::Once;
    bool spawnBehind = false;
    FIELDS(PCSPlayFX, NoFields, FXTemplate, spawnOn, fixPosition, spawnBoneName, playType, spawnBehind)
};
ENUMERATORS(PCSPlayFX::PlayType, Once, Loop)
struct PCSStopFX {
    int fxToStopPCSId = 0;
    FIELDS(PCSStopFX, NoFields, fxToStopPCSId)
};
struct PCSCameraColor {
    enum class Color { Black_On, Black_Off, White };
    Color color = Color::Black_On;
    FIELDS(PCSCameraColor, NoFields, color)
};
ENUMERATORS(PCSCameraColor::Color, Black_On, Black_Off, White)
struct PCSCameraShake {
    FIELDS(PCSCameraShake, NoFields)
};
struct PCSCameraState {
    enum class State { Standard, Full_View, Focus_Self, Battle_Close_Up, Battle_Far };
    State state = State::Standard;
    FIELDS(PCSCameraState, NoFields, state)
};
ENUMERATORS(PCSCameraState::State, Standard, Full_View, Focus_Self, Battle_Close_Up, Battle_Far)
struct PCSShowDamage { // one hit: a share of the damage of the skill with this id
    float weight = 1;
    int order = 0; // among the hits of its skill
    int skill_id = 1;
    FIELDS(PCSShowDamage, NoFields, weight, order, skill_id)
};
struct PCSSkillMovie { // stands for a hero's cut-in: with it the skill plays no sound of its own
    FIELDS(PCSSkillMovie, NoFields)
};
struct PCSSpineAnimation {
    std::string animationName;
    bool looping = false;
    FIELDS(PCSSpineAnimation, NoFields, animationName, looping)
};
struct PCSSkillEffectTrigger { // the lasting effects of the skill with this id
    int skill_id = 1;
    FIELDS(PCSSkillEffectTrigger, NoFields, skill_id)
};

using PCSStep = std::variant<PCSStart, PCSEnd, PCSAnimationEvent, PCSMove, PCSFlip, PCSShoot, PCSPlayFX, PCSStopFX,
                             PCSCameraColor, PCSCameraShake, PCSCameraState, PCSShowDamage, PCSSkillMovie,
                             PCSSpineAnimation, PCSSkillEffectTrigger>;

struct PCSNode {
    int psc_id = 0;
    float delay = 0;
    PCSStep step;
    std::vector<int> children; // their places in the tree
};

// It never changes; what lives during one run of it belongs to the run.
struct PCSTree {
    std::string name;
    std::vector<PCSNode> treeList; // the first one is the start

    PCSTree(std::string name, const Value& steps); // throws std::runtime_error if it is malformed
    template <class Step> std::vector<int> nodesWith() const {
        std::vector<int> found;
        for (std::size_t i = 0; i < treeList.size(); ++i)
            if (std::holds_alternative<Step>(treeList[i].step)) found.push_back(static_cast<int>(i));
        return found;
    }

    // The first of these that there is in the game's content; none for none.
    static std::shared_ptr<const PCSTree> find(const std::vector<std::string>& names);

private:
    int add(const Value& source);
    std::vector<int> addAll(const Value& steps);
};
