/*
 * Declares the page on which a hero's next talent place is opened by chance. It combines three
 * things: the hero, held by id, the bonus last heard from the server, and the purchase option
 * chosen. chanceNow() turns the first two into a chance, points() turns the option into an amount,
 * and paintChance() shows both.
 */
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Toggle.h"
#include "game/features/talents/TalentPage.h"
#include "game/features/talents/TalentRequests.h"
#include "game/features/talents/UI_HeroTalentNode.h"
#include "game/model/AwakeChance.h"
#include "game/model/ShopProduct.h"

// Opens a hero's next place, with some luck. Credit makes the next attempt likelier.
class HeroWakeController : public TalentPage {
public:
    void begin(UserHeroPtr hero) override;
    void setChangeable(bool changeable) override { heroTalentEditNode->setChangeable(changeable); }
    void onClickAwake();
    void onShowEnhanceOptions();
    void onSelectEnhanceOption(int option); // and buys it
    // Buys the option chosen last, the one whose price stands on the main button.
    void onEnhanceSuccessChance() { onSelectEnhanceOption(_option); }

    Ref<UI_HeroTalentEditNode> heroTalentEditNode;
    Ref<UI_HeroTalentNode> talentNode;
    Ref<Label> coinValueLabel, creditValueLabel, enhanceLabel, startRateValueLabel, failRateValueLabel,
        totalRateValueLabel;
    Ref<Button> awakeButton, enhanceButton;
    Ref<Toggle> enhanceToggle;
    Ref<Panel> enhanceOptionContainer;
    std::vector<Ref<Button>> enhanceOptionList; // one point, ten, and as many as are missing
    // Runs parallel to enhanceOptionList: the same index means the same option.
    std::vector<Ref<Label>> enhanceCostValueLabel;
    FIELDS(HeroWakeController, TalentPage, heroTalentEditNode, talentNode, coinValueLabel, creditValueLabel,
           enhanceLabel, startRateValueLabel, failRateValueLabel, totalRateValueLabel, awakeButton, enhanceButton,
           enhanceToggle, enhanceOptionContainer, enhanceOptionList, enhanceCostValueLabel)
    OPERATIONS(HeroWakeController, NoOperations, onClickAwake, onShowEnhanceOptions, onSelectEnhanceOption,
               onEnhanceSuccessChance)

protected:
    void onCreated() override;
    void onEnabled() override;
    void onDisabled() override;
    void paint() override;

private:
    UserHeroPtr hero() const;
    void paintChance();
    AwakeChance chanceNow() const;
    // For the last option this depends on the present chance, so ask again after each change.
    int points(int option) const; // that it buys
    Routine learnBonus();
    Routine awake();
    // The amount is fixed when the purchase starts and doesn't follow later changes of _option.
    Routine enhance(int points);

    // _option is an index into enhanceOptionList; paintChance() sets it to 0 when it would buy
    // more than is missing.
    int _hero = 0, _option = 0;
    bool _tellsResult = false;        // of the latest attempt
    std::optional<AwakeBonus> _bonus; // none: not asked for yet
};
