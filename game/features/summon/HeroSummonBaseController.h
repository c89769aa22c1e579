#pragma once
#include "engine/ui/Grid.h"
#include "engine/ui/ScrollView.h"
#include "game/features/summon/Summon.h"
#include "game/ui/widgets/CountDown.h"

// A page of the summon screen. It looks anew at what is offered whenever it opens, and shows one of its banners: the
// picture, the heroes that it favours, and a button for one hero and for eleven.
class HeroSummonBaseController : public Component {
public:
    int bannerType = 1; // which rows of the table belong to it
    const Banner& summonPromo() const { return _banner; }
    void showBanner(Banner banner); // null for none
    bool forgetIfEnded();           // its picture stays until the tab looks anew

    Ref<Object> heroSummonView, bannerLockedSprite, summonDetailBtn, uiGrid;
    Ref<Sprite> bannerTexture;
    Ref<Label> nameLabel, bannerDateLabel;
    Ref<ScrollView> scrollView;
    Ref<UI_SummonButton> summonOneTimeBtn, summon10Btn;
    FIELDS(HeroSummonBaseController, NoFields, bannerType, heroSummonView, bannerLockedSprite, summonDetailBtn, uiGrid,
           bannerTexture, nameLabel, bannerDateLabel, scrollView, summonOneTimeBtn, summon10Btn)
    OPERATIONS(HeroSummonBaseController, NoOperations, onSummon1Click, onSummon10Click, showSummonDetailInWebview)
    void onSummon1Click() { summonHeroes(_banner, false, AskFirst::Yes); }
    void onSummon10Click() { summonHeroes(_banner, true, AskFirst::Yes); }
    void showSummonDetailInWebview();

protected:
    void onCreated() override;
    void onEnabled() override;
    virtual void show(std::vector<Banner> offered); // those that are valid now
    virtual void updateUI();                        // prices, and what follows from them

private:
    void showHeroes();
    Banner _banner;
};

// The banner that always stands. One hero a day is free.
class HeroSummonController : public HeroSummonBaseController {
public:
    Ref<Object> waiting, freeGlow;
    Ref<Label> waitingTimeLabel;
    FIELDS(HeroSummonController, HeroSummonBaseController, waiting, freeGlow, waitingTimeLabel)

    static std::string waitingText(std::int64_t seconds); // "Free in 5 h 12 min"; empty for a month and more

protected:
    void updateUI() override;

private:
    Routine updateTime(std::int64_t freeFrom);
};

// A banner in the list; null: one that is still to come
class UI_EventSummonNode : public Component {
public:
    void init(const Banner& promoData);

    Ref<Object> bannerContainer, nameContainer, lockContainer;
    Ref<Sprite> bannerTexture;
    Ref<Label> nameLabel;
    Ref<CountDown> timeContainer;
    FIELDS(UI_EventSummonNode, NoFields, bannerContainer, nameContainer, lockContainer, bannerTexture, nameLabel,
           timeContainer)
};

// Banners that stay for a while. Of several the player picks one first.
class HeroSummonSpecialController : public HeroSummonBaseController {
public:
    Ref<Object> eventSummonListView, eventSummonGrid, backBtn, owned, goldTag;
    Ref<ScrollView> eventSummonScrollView;
    Ref<Sprite> ownedSprite;
    Ref<Label> ownedLabel;
    FIELDS(HeroSummonSpecialController, HeroSummonBaseController, eventSummonListView, eventSummonGrid, backBtn, owned,
           goldTag, eventSummonScrollView, ownedSprite, ownedLabel)
    OPERATIONS(HeroSummonSpecialController, HeroSummonBaseController, onBackClick)
    void onBackClick() { showEventSummonListUI(); }

protected:
    void show(std::vector<Banner> offered) override;
    void updateUI() override;

private:
    void showEventSummonListUI();
    void choose(Banner banner);
    std::vector<Banner> _offered;
};
