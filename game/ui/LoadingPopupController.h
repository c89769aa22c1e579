#pragma once
#include "engine/anim/Tween.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/ui/Loading.h"
#include "game/ui/PopupBaseControllerV2.h"

class UI_GameHints;

// The overlay itself; the game goes through Loading.
class LoadingPopupController : public PopupBaseControllerV2 {
public:
    static LoadingPopupController* current(); // none while nothing waits
    static LoadingPopupController& take();    // or a new one, as dark as one that was just leaving

    Loading::Look look;
    void showTips(bool show);
    void load(std::string levelName, std::function<void()> onLoadComplete);
    bool loadsScene() const;

    Ref<Object> words;
    Ref<Label> loadingLabel;
    Ref<Widget> bgSprite;
    Ref<UI_GameHints> gameHints;
    FIELDS(LoadingPopupController, PopupBaseControllerV2, words, loadingLabel, bgSprite, gameHints)

    void onBackBtnClick() override {}             // nobody leaves it
    float darkness() const override { return 0; } // it fades by itself
    float shade() const override { return bgSprite->alpha() * basePanel()->alpha(); }

protected:
    void showPopUp() override;
    void showComplete() override;
    Routine showWithAnimation() override;
    Routine closeWithAnimation() override;
    void closePopUp() override;
    void onAfterFrame() override;
    bool fades() const override { return false; }
    bool isComing() const override { return _patient && popStatus() == PopupState::POPING; }

private:
    Tween fade(float alpha);
    Tween darken();
    Routine animateText();
    Routine loadScene(std::string levelName);
    float targetAlpha() const { return look.opaqueBG || !_levelName.empty() ? 1 : 180 / 255.f; }

    std::optional<InputLock> _hold; // nobody leaves meanwhile, also while nothing is dimmed yet
    bool _patient = false;          // the answer may come before anybody sees the overlay
    float _dark = 0;                // with what a popup that is closing still hides
    std::string _levelName;         // still to be loaded
    std::function<void()> _onLoadComplete;
};
