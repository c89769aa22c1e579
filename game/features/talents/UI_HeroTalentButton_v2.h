#pragma once
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/TouchArea.h"
#include "game/features/talents/TalentPlace.h"
#include "game/ui/FXLManager.h"

// A medal: its metal says how good the talent is, its picture what it is about.
void showMedal(Sprite& rate, Sprite& type, const UserHeroTalentData& talent);
// What is said of it stands below its name, or in the middle where there is none
void placeText(Label& text, bool belowName);

// One looping effect on an object, for as long as it is wanted
void playWhile(bool wanted, Ref<FXLManager>& effect, std::string_view name, Object& at);

// One of a hero's five places for talents
class UI_HeroTalentButton_v2 : public Component {
public:
    void show(const TalentPlace& place);

    Ref<TouchArea> talentButton;
    Ref<Sprite> talenRateSprite, talenTypeSprite;
    Ref<Object> plusSprite, animSlot, pointer, level;
    Ref<Label> levelLabel;
    FIELDS(UI_HeroTalentButton_v2, NoFields, talentButton, talenRateSprite, talenTypeSprite, plusSprite, animSlot,
           pointer, level, levelLabel)

private:
    Ref<FXLManager> _chosen, _placed;
};
