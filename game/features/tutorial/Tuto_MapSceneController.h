#pragma once
#include "game/features/map/MapSceneController.h"
#include "game/ui/Layer.h"

// The board between the parts of the story. The phase says which part begins: the way to the first battle, the profile,
// or the wishing die with the first heroes and the way to the lobby.
class Tuto_MapSceneController : public MapSceneController {
public:
    static constexpr int battleground = 238, gate = 8; // where the first way leads, and the last one

    void onSkipBtnClick();
    void on4_4DiceClick() { _dieTapped = true; }

    Ref<Object> skipBtn, dieButton, startUpCard, filmEdges;
    FIELDS(Tuto_MapSceneController, MapSceneController, skipBtn, dieButton, startUpCard, filmEdges)
    OPERATIONS(Tuto_MapSceneController, MapSceneController, onSkipBtnClick, on4_4DiceClick)

    void setZoneCursor(UI_DistrictNode& node) override;
    void onDistrictExlporated() override; // nothing of this run is saved
    void setDistrictsActive() override;
    void reachedEndDistrict() override { endGame(true); }
    void goBattle() override;
    bool canPause() const override { return false; } // the story can only be skipped

protected:
    Routine enter() override;

private:
    Routine opening();
    Routine showStartUpCard();
    Routine askWhoHeIs();
    Routine firstHeroes();
    // He moves, waits while somebody speaks, and moves on.
    Routine meetCharacter(std::string comes, std::string waits, std::string words, std::string goesOn);
    Routine wishingDie();
    Routine summon();
    void gather();
    Routine farewell();
    // What only a start with its phase leads to
    Routine callToBattle();
    Routine wakeAtCamp();
    Routine lookAround();
    Routine followScout();
    Routine lookAtNextDistrict();
    Routine pointAtNextDistrict();
    Routine walkFreely();
    UI_DistrictNode& nextDistrict() const {
        return *districtNode(_inGameData->getCurrentDistrict()->neighbourDistrictId.front());
    }
    int enemiesDistrict() const; // the first neighbour of the battleground
    Tween lookFrom(const UI_DistrictNode& here, const UI_DistrictNode& there); // half-way across
    Routine walkTo(int districtId);
    // Plays a part of the story character's, and waits for its end.
    Routine act(std::string animation);
    void onAnimationEvent(const std::string& event);
    void endGame(bool playTransition);

    Ref<SkeletonAnimation> _character; // of the story
    bool _dieTapped = false;
};
