#pragma once
#include "engine/ui/Button.h"
#include "game/features/talents/TalentPage.h"
#include "game/features/talents/TalentRequests.h"
#include "game/model/AwakeChance.h"
#include "game/model/ShopProduct.h"

// A line of the list of a hero's talents
class UI_HeroTalentDetailNode : public Component {
public:
    void showTalentDetail(const UserHeroTalentData* talentData); // none: an open place
    Ref<Sprite> rate, type;
    Ref<Label> label, lvLabel;
    FIELDS(UI_HeroTalentDetailNode, NoFields, rate, type, label, lvLabel)
};

// Opens a hero's next place, with some luck. Credit makes the next attempt likelier.
class HeroWakeController : public TalentPage {
public:
    void begin(UserHeroPtr hero) override;
    void setChangeable(bool changeable) override { heroTalentEditNode->setChangeable(changeable); }
    void onClickAwake();
    void onSelectEnhanceOption(int option);

    Ref<UI_HeroTalentEditNode> heroTalentEditNode;
    Ref<Object> talentGrid, price, chance;
    Ref<Label> coinValueLabel, startRateValueLabel, failRateValueLabel, totalRateValueLabel;
    Ref<Button> awakeButton;
    std::vector<Ref<Button>> enhanceOptionList; // one point, ten, and as many as are missing
    std::vector<Ref<Label>> enhanceCostValueLabel;
    FIELDS(HeroWakeController, TalentPage, heroTalentEditNode, talentGrid, price, chance, coinValueLabel,
           startRateValueLabel, failRateValueLabel, totalRateValueLabel, awakeButton, enhanceOptionList,
           enhanceCostValueLabel)
    OPERATIONS(HeroWakeController, NoOperations, onClickAwake, onSelectEnhanceOption)

protected:
    void onCreated() override;
    void onEnabled() override;
    void paint() override;

private:
    UserHeroPtr hero() const;
    void paintChance();
    AwakeChance chanceNow() const;
    int points(int option) const; // that it buys
    Routine learnBonus();
    Routine awake();
    Routine enhance(int points);

    int _hero = 0;
    std::optional<AwakeBonus> _bonus; // none: not asked for yet
};
