#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "game/model/MapData.h"
#include "game/model/WorldBoss.h"
#include "game/ui/widgets/UIBetterGrid.h"

// One of the world boss's pages: a list, the player's own place, and the way into the battle
class WorldBossPage : public Component {
public:
    enum class List { World, Friends, Prizes };
    void show(const MapData& map, const WorldBossInfo* info); // null until it is known
    void onChallengeBtnClick() { challenged(); }
    void onTeamBtnClick();
    void onTopBtnClick() { scrollView->toStart(); }
    Signal<> challenged;

    List list{};
    Ref<ScrollView> scrollView;
    Ref<UIBetterGrid> bGrid;
    Ref<Button> battleBtn, battleContinueBtn;
    Ref<Label> requirementValueLabel, countLabel;
    Ref<Object> topBtn;
    OptionalRef<Label> rankingLabel, scoreLabel;
    FIELDS(WorldBossPage, NoFields, list, scrollView, bGrid, battleBtn, battleContinueBtn, requirementValueLabel,
           countLabel, topBtn, rankingLabel, scoreLabel)
    OPERATIONS(WorldBossPage, NoOperations, onChallengeBtnClick, onTeamBtnClick, onTopBtnClick)
};
ENUMERATORS(WorldBossPage::List, World, Friends, Prizes)
