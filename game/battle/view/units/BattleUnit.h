#pragma once
#include "engine/anim/SkeletonAnimation.h"
#include "game/battle/skills/SkillEffectOutput.h"
#include "game/battle/view/display/UIController.h"
#include "game/battle/view/units/FigureAids.h"

#include <map>

class BattleView;
class DamageHudText;

// One blow as its victim shows it
struct UnitHit {
    const InGameAttackData* attack;
    std::int64_t damage;
    bool isFirstHit, isLastHit;
    std::vector<Routine> before, after; // what skills answer to the first and the last one
};

// A fighter on the field. It stands where its object is; everything that is drawn of it hangs below.
class BattleUnit : public Component {
public:
    void init(BattleView& battle, InGame_Character& character, glm::vec2 home, int displaySize);
    virtual void setupSpineObj(const std::string& assetKey, int displaySize);

    InGame_Character& character() const { return *_character; }
    Object& body() const { return *_2dTrans; } // the figure's ground; displays scale and shrink it
    SkeletonAnimation& skeleton() const { return *_spineObj; }
    glm::vec2 home() const { return _home; }
    void setHome(glm::vec2 home);
    glm::vec2 size() const;                            // of the figure on the field
    glm::vec2 boneOffset(std::string_view bone) const; // from its ground, on the field

    // --- Drawing order
    void moveOnTop() { _panel->setSortingOrder(fieldUnits + 2); }
    void resetDepth();
    void setFlipped(bool flipped); // looks the other way than it came
    void fadeTo(float alpha);

    // --- Being struck
    virtual Routine damaged(UnitHit hit);
    void showLoss(std::int64_t damage, std::optional<Element> element = {}, bool isCritical = false,
                  bool isBreak = false); // as a number
    void showHealing(std::int64_t value);

    // --- Effects at a place of the figure. Those that return a time say how long they last.
    FXLManager* playGFX(std::string_view name, glm::vec2 at = {0, 0}, bool behind = false);
    void showSparks(TrackEntry& animation); // at the places that it names
    float playStateInFx(State::StateType type);
    float playStateOutFX();
    float playActiveSkillEffectFX(Effect::EffectType type, bool add);
    virtual void updateStateFx(const std::vector<State>& states); // anger and stun show as long as they last

    static constexpr float figureScale = 0.72f;

protected:
    virtual Routine updateHpBar(std::int64_t) { return {}; }
    void returnHome(); // after a knock
    BattleView* battle = nullptr;

private:
    bool isBesideEnemies() const;
    glm::vec2 freePlace(const DamageHudText& number) const;
    FXLManager* keepStateFx(State::StateType type);
    float playOnStateEffectFX(State::StateType type);

    InGame_Character* _character = nullptr;
    glm::vec2 _home{0};
    Ref<Panel> _panel;
    Ref<Object> _2dTrans;
    Ref<SkeletonAnimation> _spineObj;
    Ref<TarvelAnimationEventReceiver> _sparks;
    std::map<State::StateType, Ref<FXLManager>> _stateInFxDict;
};
