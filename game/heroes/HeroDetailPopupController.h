#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/ProgressBar.h"
#include "engine/ui/Toggle.h"
#include "game/heroes/HeroDetail.h"
#include "game/heroes/UI_HeroIconNode.h"
#include "game/heroes/UI_HeroObtainNode.h"
#include "game/heroes/UI_HeroSkillNode.h"
#include "game/heroes/UI_TeamHeroNode.h"
#include "game/ui/UI_PlaySpineAnim.h"

// What another feature adds to the hero popup: a widget at one of its places (see LobbyPlace), such as the panel of the
// next level or the page of evolutions.
class HeroPopupPart {
public:
    virtual void showHero(const UserHeroPtr& userHero) = 0; // at the opening, and after each change

protected:
    ~HeroPopupPart() = default;
};

// One hero from close by. ShowHeroDetail opens it; the house of heroes has a richer one, in which he grows.
class HeroDetailPopupController : public PopupBaseControllerV2 {
public:
    void init() override;
    void setHero(UserHeroPtr hero, bool enableLock, std::optional<ChipSummon> chips = {});
    const UserHeroPtr& userHero() const { return _userHero; }
    void showStrength(const UserHero& hero); // also as he will be soon
    UI_TeamHeroNode* figure() const { return _teamHeroNode.get(); }
    void onBackBtnClick() override { leave(PopupButton::CENTER); } // once the server knows his lock
    void onLockBtnToggle();
    void onChipSummonBtnClick() { _chips->summon(); }

    Ref<Label> heroNoLabel, heroNameLabel, heroRaceLabel, rarityLabel, swallowCountLabel, heroHpLabel, heroAttLabel,
        heroCriticalChanceLabel, heroLevelLabel, cvLabel, heroMergeLabel;
    Ref<ProgressBar> heroExpBar;
    Ref<Object> starContainer, heroDetailContainer;
    Ref<UI_PlaySpineAnim> animateBox;
    Ref<UI_HeroIconNode> heroInfoNode;
    Ref<SpineLoader> walker;
    Ref<Widget> light; // behind him, in the colour of his element
    Ref<Toggle> heroLockToggle;
    std::vector<Ref<Toggle>> tabs; // skills, where to find, evolutions
    Ref<UI_HeroSkillNode> skillPage;
    Ref<UI_HeroObtainNode> obtainPage;
    Ref<Object> evolvePage;
    OptionalRef<Object> chipSummonContainer, summonLockSprite, storyPanel, obtainedContainer;
    OptionalRef<Sprite> chipSprite;
    OptionalRef<Label> chipValueLabel, storyLabel, heroObtainedLabel;
    OptionalRef<Button> chipSummonBtn;
    FIELDS(HeroDetailPopupController, PopupBaseControllerV2, heroNoLabel, heroNameLabel, heroRaceLabel, rarityLabel,
           swallowCountLabel, heroHpLabel, heroAttLabel, heroCriticalChanceLabel, heroLevelLabel, cvLabel,
           heroMergeLabel, heroExpBar, starContainer, heroDetailContainer, animateBox, heroInfoNode, walker, light,
           heroLockToggle, tabs, skillPage, obtainPage, evolvePage, chipSummonContainer, summonLockSprite, storyPanel,
           obtainedContainer, chipSprite, chipValueLabel, storyLabel, heroObtainedLabel, chipSummonBtn)
    OPERATIONS(HeroDetailPopupController, PopupBaseControllerV2, onLockBtnToggle, onChipSummonBtnClick)

protected:
    virtual void refresh(); // the hero as he is now
    void leave(PopupButton button);
    Routine settle(); // what was changed here, before what builds on it
    void closeComplete() override;

private:
    bool isUnknown() const; // nobody whom the player has ever had
    void showFigures();
    void showChips();
    void showStory();
    Routine settleAndClose(PopupButton button);
    Routine walkingSpine();

    UserHeroPtr _userHero;
    bool _enableLock = true, _leaving = false;
    std::optional<ChipSummon> _chips;
    Ref<UI_TeamHeroNode> _teamHeroNode;
};
