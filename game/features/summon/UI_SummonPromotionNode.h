#pragma once
#include "game/heroes/UI_HeroSkillNode.h"
#include "game/heroes/UI_TeamHeroNode.h"
#include "game/ui/UI_PlaySpineAnim.h"

// Promotes a hero: his figure, his strengths and what he can do. The page of chips shows there whom they call.
class UI_SummonPromotionNode : public Component {
public:
    void init(const HeroData& heroData); // at his best
    void show(const UserHeroPtr& hero);  // as he is
    void Dim();                          // he can't come yet

    Ref<Label> nameLabel, levelLabel, raceLabel, hpLabel, atkLabel, criChanceLabel;
    Ref<Sprite> elementIcon;
    Ref<Object> heroNodeContainer;
    Ref<UI_PlaySpineAnim> animateBox;
    Ref<UI_HeroSkillNode> heroSkillNode;
    FIELDS(UI_SummonPromotionNode, NoFields, nameLabel, levelLabel, raceLabel, hpLabel, atkLabel, criChanceLabel,
           elementIcon, heroNodeContainer, animateBox, heroSkillNode)

protected:
    void onCreated() override;

private:
    Ref<UI_TeamHeroNode> _teamHeroNode;
};
