#pragma once
#include "game/features/talents/HeroPortrait.h"
#include "game/features/talents/UI_HeroTalentButton_v2.h"
#include "game/heroes/UI_HeroIconNode.h"

// A hero with his places for talents, or the wish for one
class UI_HeroTalentEditNode : public Component {
public:
    void show(const UserHeroPtr& hero, const TalentPlaces& places);
    void setTurn(bool turn) { ring->setActive(turn); } // the player is to choose him now
    void setChangeable(bool changeable);

    Signal<> heroTapped;
    Signal<int> placeTapped; // from 1

    Ref<Object> hero, choose, ring, role;
    Ref<UI_HeroIconNode> icon;
    Ref<HeroPortrait> portrait;
    Ref<TouchArea> changeBtn;
    std::vector<Ref<UI_HeroTalentButton_v2>> places;
    Ref<Label> nameLabel, roleLabel;
    FIELDS(UI_HeroTalentEditNode, NoFields, hero, choose, ring, icon, role, portrait, changeBtn, places, nameLabel,
           roleLabel)

protected:
    void onCreated() override;
};
