#pragma once
#include "engine/ui/Grid.h"
#include "game/features/growth/UI_HeroMergeNode.h"
#include "game/heroes/RequiredItems.h"
#include "game/hub/LobbyScreen.h"
#include "game/model/HeroMerge.h"
#include "game/model/HeroRecipes.h"

// Several heroes become one: whom the player would like, and who goes into it.
class HeroMergeLayer : public LobbyScreen {
public:
    struct HeroMergeLayerInfo : LayerInfo {
        int preSelectedHeroId = 0, preSelectedUserHeroId = 0;
        FIELDS(HeroMergeLayerInfo, NoFields, preSelectedHeroId, preSelectedUserHeroId)
    };
    void init(const LayerInfo& info) override;
    void Show() override;
    void OnShowDone() override;
    void OnSelectMerge(); // the new hero
    void OnStartMerge();
    void OnTipsButtonClick();

    Ref<Object> mergeNodeContainer, fxContainer, reason;
    Ref<UI_HeroMergeNode> centerHeroMergeNode;
    Ref<Grid> talentGrid;
    Ref<RequiredItems> price;
    Ref<Button> mergeButton;
    Ref<Label> step, stepNumber, reasonLabel;
    FIELDS(HeroMergeLayer, LobbyScreen, mergeNodeContainer, fxContainer, reason, centerHeroMergeNode, talentGrid, price,
           mergeButton, step, stepNumber, reasonLabel)
    OPERATIONS(HeroMergeLayer, LobbyScreen, OnSelectMerge, OnStartMerge, OnTipsButtonClick)

protected:
    void onCreated() override;

private:
    using Recipe = std::shared_ptr<const HeroMergeData>;
    void SetMergeData(Recipe recipe);
    void CheckMergeState(); // draws the promise, and what is lacking
    Price cost() const;
    std::vector<int> merged() const; // who was placed
    bool isFree(const UserHero& hero) const;
    Routine selectResult();
    Routine selectMaterial(std::size_t slot);
    Routine merge();

    Recipe _mergePlan;
    std::vector<Ref<UI_HeroMergeNode>> _nodes; // a place for each hero that it takes
    HeroMergeLayerInfo _wanted;                // until it has been laid out
};
