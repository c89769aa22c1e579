#pragma once
#include "engine/ui/Grid.h"
#include "game/heroes/UI_TeamHeroNode.h"
#include "game/rewards/SummonPrice.h"
#include "game/ui/FXLManager.h"
#include "game/ui/PopupBaseControllerV2.h"

// One hero who has just come, as large as the screen allows, in the light of his rarity
class UI_FirstAppearHeroDisplayNode : public Component {
public:
    void init(const HeroData& hero, bool animate);
    void shine();             // its effects, once the popup has its place among the others
    void setOrder(int order); // above the figure lie effects, above them texts and stars

    Ref<Object> model;
    Ref<Panel> heroDataPanel, starPanel;
    Ref<Sprite> halo, rays, core, heroTypeSprite;
    Ref<Label> heroIDLabel, heroNameLabel;
    Ref<Grid> starGrid;
    FIELDS(UI_FirstAppearHeroDisplayNode, NoFields, model, heroDataPanel, starPanel, halo, rays, core, heroTypeSprite,
           heroIDLabel, heroNameLabel, starGrid)

protected:
    void onDespawned() override;

private:
    void showStars(int grade);
    Routine burstOfStars();
    FXLManager* play(std::string_view effect, Object& at);

    int _rarity = 0, _race = 0;
    bool _animates = false;
    std::vector<Ref<FXLManager>> _effects;
};

// Presents heroes over the whole screen; see ShowNewHeroes.
class HeroFirstTimeAppearPopupController : public PopupBaseControllerV2 {
public:
    std::vector<HeroDataPtr> heroDataList;
    std::optional<SummonPrice> again; // what one more costs; none: it isn't offered

    int sortingOrderBuffer() const override { return 4; }
    float darkness() const override { return 1; }

    Ref<TouchArea> touchPanel;
    Ref<Object> bgGalaxy, tapToExit, scrollGrid, fbShareButton, returnButton, leftArrow, rightArrow;
    Ref<UI_SummonButton> gaChaButton;
    Ref<Panel> buttons, fadeScreen;
    Ref<Sprite> fadeSprite;
    FIELDS(HeroFirstTimeAppearPopupController, PopupBaseControllerV2, touchPanel, bgGalaxy, tapToExit, scrollGrid,
           fbShareButton, returnButton, leftArrow, rightArrow, gaChaButton, buttons, fadeScreen, fadeSprite)
    OPERATIONS(HeroFirstTimeAppearPopupController, PopupBaseControllerV2, onScreenClick, onShare, onLeftArrowClick,
               onRightArrowClick)
    void onScreenClick() {
        if (!tapToExit->activeSelf()) return;
        if (rightArrow->activeSelf())
            onRightArrowClick(); // nobody who has come stays unseen
        else
            onCenterBtnClick();
    }
    void onShare() { start(share()); }
    void onLeftArrowClick() { turnTo(_page - 1); }
    void onRightArrowClick() { turnTo(_page + 1); }

    static constexpr float tapTime = 3; // until a tap leads on

protected:
    void showPopUp() override;
    Routine showWithAnimation() override;
    bool fades() const override { return false; }
    void onDepthChanged() override;

private:
    void showButtons();
    void turnTo(int page);
    Routine share();

    std::vector<Ref<UI_FirstAppearHeroDisplayNode>> _heroDisplayList;
    int _page = 0;
};
