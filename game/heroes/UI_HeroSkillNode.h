#pragma once
#include "engine/ui/Label.h"
#include "engine/ui/ProgressBar.h"
#include "game/model/UserHero.h"

int ChargeInBattle(const UserHero& hero); // the dice that his skill takes, less what his talents save

// What a hero can do: his leader skill and his active one
class UI_HeroSkillNode : public Component {
public:
    void init(const UserHero& userHero) { show(userHero, false); }
    void initMax(const UserHero& userHero) { show(userHero, true); } // at the skill's top level

    Ref<Label> leaderSkillLabel, leaderSkillDescriptionLabel, activeSkillLabel, activeSkillDescriptionLabel;
    Ref<Label> activeSkillLevelLabel, activeSkillCountdownLabel;
    OptionalRef<ProgressBar> expBar;
    FIELDS(UI_HeroSkillNode, NoFields, leaderSkillLabel, leaderSkillDescriptionLabel, activeSkillLabel,
           activeSkillDescriptionLabel, activeSkillLevelLabel, activeSkillCountdownLabel, expBar)

private:
    void show(const UserHero& userHero, bool max);
};
