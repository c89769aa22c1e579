#pragma once
#include "engine/ui/Label.h"
#include "game/features/constellation/UI_StarChip.h"
#include "game/model/StarData.h"

// The running extraction as a button: what it brings, how many take part and how long it takes
class UI_ExtractStateButton : public Component {
public:
    void init(const UserStarExtract& extraction);

    Ref<UI_StarChip> chip;
    Ref<Label> extractTimeLabel, extractCountLabel;
    FIELDS(UI_ExtractStateButton, NoFields, chip, extractTimeLabel, extractCountLabel)

private:
    Routine count(UserStarExtract extraction);
};
