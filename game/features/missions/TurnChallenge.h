#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Label.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Sprite.h"
#include "game/model/MapData.h"

// A chest of the turn challenge. Closed, it trembles now and then.
class UI_RewardChallengeCell : public Component {
public:
    Routine open(Reward prize);
    Ref<Button> button;
    Ref<Sprite> chest;
    Ref<Object> place; // of what was in it
    Ref<Label> nameLabel;
    FIELDS(UI_RewardChallengeCell, NoFields, button, chest, place, nameLabel)

protected:
    void onStart() override { start(tremble(), "tremble"); }

private:
    Routine tremble();
};

// For a quick win the player opens one of the stage's chests. Then he sees what the others held.
class TurnChallenge : public Component {
public:
    // Until the prize is his, or the server refuses for good. What the top bar counts flies there.
    Routine play(int game_id, MapDataPtr map);
    Signal<const Reward&> won; // while the chests still cover the screen

    Ref<Grid> challengeItemGrid;
    Ref<Panel> body;
    Ref<Object> textMsgBoxContainer, textMsgSpineContainer;
    FIELDS(TurnChallenge, NoFields, challengeItemGrid, body, textMsgBoxContainer, textMsgSpineContainer)

private:
    Ref<UI_RewardChallengeCell> _chosen;
};
