#pragma once
#include "engine/ui/Grid.h"
#include "engine/ui/Label.h"
#include "engine/ui/ProgressBar.h"
#include "engine/ui/ScrollView.h"
#include "game/battle/flow/EndGameTempData.h"
#include "game/features/missions/ResultGains.h"
#include "game/features/missions/UI_RewardCell.h"
#include "game/hub/LobbyScreen.h"

// A hero of the team, and what he has learned about his skill
class UI_HeroRewardDetailNode : public Component {
public:
    void init(const UserHeroPtr& hero, int addedActiveSkillExp); // as he is now, and what of it is new
    Routine updateActiveSkillExp();

    Ref<Object> heroIcon, skillExpUpContainer;
    Ref<Label> heroNameLabel, heroLevelLabel, skillNameLabel, skillLevelLabel, skillCountDownLabel, skillExpLabel;
    Ref<ProgressBar> skillExpBar;
    FIELDS(UI_HeroRewardDetailNode, NoFields, heroIcon, skillExpUpContainer, heroNameLabel, heroLevelLabel,
           skillNameLabel, skillLevelLabel, skillCountDownLabel, skillExpLabel, skillExpBar)

private:
    void showLevel(const LevelStep& level, float share);
    std::vector<LevelStep> _steps; // none without a skill
    int _added = 0, _maxLevel = 0;
};

// More about a finished mission, a part for each tap: its records, what the player and his heroes have learned, its
// finds. The results lead here, and the last tap leads back to them.
class MissionCompleteLayer : public LobbyScreen {
public:
    struct MissionCompleteLayerInfo : LayerInfo {
        bool fromResults = false;
        FIELDS(MissionCompleteLayerInfo, NoFields, fromResults)
    };
    enum class CompleteStage { GameResultStage, CoinsAndExpStage, ItemAndHeroStage, ChallengeStage };
    void init(const LayerInfo& info) override;
    void OnShowDone() override;
    void onLayerButtonClick();
    void onFacebookShareBtnClick();
    CompleteStage currentStage() const { return _stage; }

    Ref<Label> missionNameLabel, themeNameLabel, requirementValueLabel, ExplorationValueLabel, damageLabel,
        oneElementLabel, twoElementsLabel, coinValueLabel, expValueLabel, nextLvExpValueLabel;
    Ref<Object> newRecordContainer, blocksTitle, gameResultPart, coinsAndExpPart, itemRewardPart, shareBtn;
    Ref<Grid> teamGrid, blockGrid;
    Ref<Table> heroExpNodePart, table;
    Ref<ProgressBar> userExpBar;
    Ref<ScrollView> scrollView, blockScroll;
    Ref<Panel> fadeScreen;
    std::vector<Ref<Sprite>> achievementStarTemplate;
    FIELDS(MissionCompleteLayer, LobbyScreen, missionNameLabel, themeNameLabel, requirementValueLabel,
           ExplorationValueLabel, damageLabel, oneElementLabel, twoElementsLabel, coinValueLabel, expValueLabel,
           nextLvExpValueLabel, newRecordContainer, blocksTitle, gameResultPart, coinsAndExpPart, itemRewardPart,
           shareBtn, teamGrid, blockGrid, heroExpNodePart, table, userExpBar, scrollView, blockScroll, fadeScreen,
           achievementStarTemplate)
    OPERATIONS(MissionCompleteLayer, LobbyScreen, onLayerButtonClick, onFacebookShareBtnClick)

private:
    void showMission();
    Routine showRecords();
    Routine showExp();
    Routine showFinds();
    void addFinds(std::string_view title, const Reward& finds, bool named = false);
    Routine moveToNextLayer();

    EndGameTempData _end;
    bool _fromResults = false;
    CompleteStage _stage = CompleteStage::GameResultStage;
    std::optional<ResultGains> _gains; // until they are counted
    std::vector<Ref<UI_RewardCell>> _cells;
    RoutineHandle _showing;
};
