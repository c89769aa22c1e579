#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/model/ThemeAccess.h"
#include "game/ui/SpineLoader.h"
#include "game/ui/widgets/CountDown.h"

// The card of a land: how far the player is, what it offers now, how long it is open or what opens it
class UI_ThemeNodeV2 : public Component {
public:
    static constexpr float height = 336, tallHeight = 634;
    void makeTall(); // before it shows anything: where there is room
    void show(ThemePtr theme);
    const ThemePtr& theme() const { return _theme; }
    const ThemeAccess& access() const { return *_access; }
    Button& button() const { return *object().component<Button>(); }

    Ref<Sprite> bgSprite, keyImg;
    Ref<Label> nameLabel, desLabel, keyNeededLabel, reasonLabel;
    Ref<Object> progressContainer, newSprite, clearSprite, allClearSprite, specialSprite, bonusContainer, keyContainer,
        unlockBtn;
    std::vector<Ref<Object>> bonusList;
    Ref<CountDown> timeContainer;
    Ref<SpineLoader> ruler; // whom its last stages lead to
    FIELDS(UI_ThemeNodeV2, NoFields, bgSprite, keyImg, nameLabel, desLabel, keyNeededLabel, reasonLabel,
           progressContainer, newSprite, clearSprite, allClearSprite, specialSprite, bonusContainer, keyContainer,
           unlockBtn, bonusList, timeContainer, ruler)

private:
    void showPicture();
    void showRuler();
    void showProgress();
    void showBonuses();
    void showLock();

    ThemePtr _theme;
    std::optional<ThemeAccess> _access;
    bool _tall = false;
};
