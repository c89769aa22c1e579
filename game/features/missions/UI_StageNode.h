#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/features/missions/StageState.h"
#include "game/ui/widgets/CountDown.h"

// A stage in its land's list. The row starts it, its info button tells more.
class UI_StageNode : public Component {
public:
    // How often it was finished, -1 if nobody knows
    void show(const Theme& theme, MapDataPtr map, const UserTheme* own, int finishCount);
    void showNext();  // the stage to play now
    void showStars(); // from the goals in the info cache
    const MapDataPtr& map() const { return _map; }
    Button& button() const { return *object().component<Button>(); }

    Ref<Sprite> bgSprite, costSign, costPlate;
    Ref<Label> nameLabel, clearCountLabel, requirementLabel, requirementTitleLabel, reasonLabel;
    Ref<Object> lockSprite, stars, clearProgressContainer, requiremmentContainer, newSprite, clearSprite;
    Ref<Button> missionDetailButton;
    Ref<CountDown> timeContainer;
    std::vector<Ref<Sprite>> starSpriteList;
    FIELDS(UI_StageNode, NoFields, bgSprite, costSign, costPlate, nameLabel, clearCountLabel, requirementLabel,
           requirementTitleLabel, reasonLabel, lockSprite, stars, clearProgressContainer, requiremmentContainer,
           newSprite, clearSprite, missionDetailButton, timeContainer, starSpriteList)

private:
    void close(std::string_view reason); // until the list is built anew
    MapDataPtr _map;
};
