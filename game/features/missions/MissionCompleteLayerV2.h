#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Grid.h"
#include "engine/ui/ScrollView.h"
#include "game/battle/flow/EndGameTempData.h"
#include "game/features/missions/ResultGains.h"
#include "game/features/missions/StageBonuses.h"
#include "game/features/missions/TurnChallenge.h"
#include "game/features/missions/UI_RewardCell.h"
#include "game/hub/LobbyScreen.h"

// The joy after the fight: stars, coins, levels, cards that turn, and where to go next. It takes the finished mission
// out of the info cache, where the battle has left it. A tap shortens what plays; whatever fails, the buttons come.
class MissionCompleteLayerV2 : public LobbyScreen {
public:
    void init(const LayerInfo& info) override;
    void OnShowDone() override;

    void onLayerButtonClick(); // shortens
    void onLobbyButtonClick();
    void onAgainButtonClick();
    void onNextButtonClick();
    void onRankingBtnClick();
    void onDetailsClick();                           // more about the battle
    static Routine goddessSpeaks(std::string phase); // the tutorial's words, if its mission was that of this phase
    std::function<void()> tuto_onUISetupDone;        // once, when the buttons are there

    Ref<Label> missionNameLabel, totalDamageValueLabel, diceClearValueLabel, timeUsedLabel, markValueLabel,
        coinValueLabel, expValueLabel;
    Ref<Object> titleAndDetailPart, coinsAndExpPart, itemRewardPart, BtnContainer, markTitleContainer,
        gachaEffectContainer, destination, detailsBtn;
    Ref<TurnChallenge> turnChallenge;
    Ref<Button> lobbyButton, againButton, nextButton, rankingButton;
    Ref<ScrollView> scrollView;
    Ref<Table> table;
    std::vector<Ref<Sprite>> achievementStarTemplate;
    FIELDS(MissionCompleteLayerV2, LobbyScreen, missionNameLabel, totalDamageValueLabel, diceClearValueLabel,
           timeUsedLabel, markValueLabel, coinValueLabel, expValueLabel, titleAndDetailPart, coinsAndExpPart,
           itemRewardPart, BtnContainer, markTitleContainer, gachaEffectContainer, destination, detailsBtn,
           turnChallenge, lobbyButton, againButton, nextButton, rankingButton, scrollView, table,
           achievementStarTemplate)
    OPERATIONS(MissionCompleteLayerV2, LobbyScreen, onLayerButtonClick, onLobbyButtonClick, onAgainButtonClick,
               onNextButtonClick, onRankingBtnClick, onDetailsClick)

private:
    struct Find {
        Ref<UI_RewardCell> cell;
        int star = -1;               // of the stage's goal that brought it
        std::optional<Reward> flies; // with the first cell of a goal
    };
    bool won() const { return _end.layerBtnChosen == LoseAdviceChoice::None; }
    bool isFirstStage() const;
    void showFacts();

    Routine celebrate();
    Routine claimBonuses();
    void makeFinds();
    void addFinds(const Reward& reward, bool coins, int star);
    void layFinds();
    Routine showStars();
    Routine showFinds();
    Routine showFind(Find& find);
    void showButtons();
    Routine pause(double length); // or until a tap

    enum class Way { Lobby, Again, Next };
    Routine leave(Way way);

    EndGameTempData _end;
    MissionThemeType _kind = MissionThemeType::Normal;
    MapDataPtr _next;
    MissionAchievementList _bonuses;              // of the stage
    std::vector<std::pair<int, Reward>> _claimed; // its goals' places, and what they brought
    std::set<int> _newHeroes;                     // that haven't been presented yet
    std::vector<Find> _finds;
    std::optional<ResultGains> _gains; // until all has been counted
    int _taps = 0;
    bool _celebrated = false, _offered = false; // friendship
    bool _editedTeams = false;
};
