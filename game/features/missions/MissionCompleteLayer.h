#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Label.h"
#include "engine/ui/ProgressBar.h"
#include "game/battle/flow/EndGameTempData.h"
#include "game/features/missions/UI_RewardCell.h"
#include "game/hub/LobbyScreen.h"

// A hero who has learned something about his skill
class UI_HeroRewardDetailNode : public Component {
public:
    void init(const UserHero& hero, int addedActiveSkillExp); // as he is now, and what of it is new
    Routine updateActiveSkillExp();

    Ref<Label> heroNameLabel, skillNameLabel, skillLevelLabel, skillExpLabel;
    Ref<ProgressBar> skillExpBar;
    FIELDS(UI_HeroRewardDetailNode, NoFields, heroNameLabel, skillNameLabel, skillLevelLabel, skillExpLabel,
           skillExpBar)

private:
    UserHero _hero;
    int _added = 0;
};

// A closed chest of the turn challenge
class UI_RewardChallengeCell : public Component {
public:
    Ref<Button> button;
    Ref<Object> closed, place; // the lid, and where what was in it lies
    FIELDS(UI_RewardChallengeCell, NoFields, button, closed, place)
};

// The older results, a part for each tap: records of the battle, coins and experience, finds. Nobody opens it.
class MissionCompleteLayer : public LobbyScreen {
public:
    struct MissionCompleteLayerInfo : LayerInfo {};
    enum class CompleteStage { GameResultStage, CoinsAndExpStage, ItemAndHeroStage, ChallengeStage };
    void init(const LayerInfo& info) override;
    void onLayerButtonClick();
    void showChallenge(); // the player may open one chest
    CompleteStage currentStage() const { return _stage; }

    Ref<Label> missionNameLabel, damageLabel, diceLabel, blocksLabel, coinValueLabel, expValueLabel;
    Ref<Object> newRecordContainer, gameResultPart, coinsAndExpPart, itemRewardPart, challengePart;
    Ref<Table> heroExpNodePart;
    Ref<Grid> finds, challengeItemGrid;
    FIELDS(MissionCompleteLayer, LobbyScreen, missionNameLabel, damageLabel, diceLabel, blocksLabel, coinValueLabel,
           expValueLabel, newRecordContainer, gameResultPart, coinsAndExpPart, itemRewardPart, challengePart,
           heroExpNodePart, finds, challengeItemGrid)
    OPERATIONS(MissionCompleteLayer, LobbyScreen, onLayerButtonClick)

private:
    void showRecords();
    Routine showExp();
    Routine showFinds();
    Routine openChest(Ref<UI_RewardChallengeCell> chosen);
    Routine moveToNextLayer();

    EndGameTempData _end;
    CompleteStage _stage = CompleteStage::GameResultStage;
    std::vector<Ref<UI_RewardCell>> _cells;
    RoutineHandle _showing;
};
