#pragma once
#include "engine/anim/SkeletonAnimation.h"
#include "engine/ui/Sprite.h"
#include "game/features/growth/UI_HeroMergeNode.h"
#include "game/hub/LobbyScreen.h"

enum class CombineType { Evolve, Fusion };
ENUMERATORS(CombineType, Evolve, Fusion)

// What was spent melts into a new hero, who is then presented. Everything is stored before it begins.
class HeroCombineLayer : public LobbyScreen {
public:
    struct HeroCombineLayerInfo : LayerInfo {
        CombineType combineType{};
        int fromHeroID = 0;           // who evolves, as a definition
        int displayHero = 0;          // the new one, as the player's own
        std::vector<int> combineList; // things of an evolution, or the merged heroes' definitions
        FIELDS(HeroCombineLayerInfo, NoFields, combineType, fromHeroID, displayHero, combineList)
    };
    void init(const LayerInfo& info) override;
    void OnShowDone() override;
    void back() override {} // it runs to its end

    Ref<SkeletonAnimation> comebineSkeleton;
    std::vector<Ref<Object>> boneAttachmentList;
    Ref<UI_HeroMergeNode> mergeNode;
    Ref<Sprite> screenSprite;
    Ref<Object> fxContainer;
    FIELDS(HeroCombineLayer, LobbyScreen, comebineSkeleton, boneAttachmentList, mergeNode, screenSprite, fxContainer)

private:
    void place(const std::vector<int>& materials);
    Routine PlayCombineAnimation();
    HeroCombineLayerInfo _info;
};
