#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/features/missions/StageBonuses.h"
#include "game/model/MapData.h"

// A stage on its island: what it costs, how far it is explored, its goals as stars and their gifts in a box
class UI_MapNode : public Component {
public:
    enum class giftBoxStatus { unlocked, all_claimed, locked };
    void init(MapDataPtr map, const MissionAchievementList& bonuses);
    const MapDataPtr& map() const { return _map; }
    bool mapDisable() const { return _disabled; }
    bool giftBoxShake() const { return _giftWaits; }
    Button& button() const { return *object().component<Button>(); }
    void setHere(bool here); // the story goes on here

    Ref<Sprite> spot, thing; // which the stage is named after
    Ref<Object> glow, flag, lockSprite, eventIcon, detailContainer, presentBoxContainer, giftBox;
    Ref<Label> nameLabel, requirementLabel, explorationLabel;
    Ref<Button> missionBonusButton;
    std::vector<Ref<Object>> starSpriteList;
    FIELDS(UI_MapNode, NoFields, spot, thing, glow, flag, lockSprite, eventIcon, detailContainer, presentBoxContainer,
           giftBox, nameLabel, requirementLabel, explorationLabel, missionBonusButton, starSpriteList)

private:
    void setDisable(bool disable);
    void setGiftBox(giftBoxStatus status);
    Routine doShakeGiftBox();

    MapDataPtr _map;
    bool _disabled = false, _giftWaits = false;
};
