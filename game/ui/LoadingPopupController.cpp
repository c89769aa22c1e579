#include "game/ui/LoadingPopupController.h"

#include "engine/anim/Tween.h"
#include "engine/assets/PictureReader.h"
#include "engine/base/Log.h"
#include "engine/scene/Scenes.h"
#include "engine/text/TextStore.h"
#include "game/ui/PopupZManager.h"
#include "game/ui/UIRoot.h"
#include "game/ui/UI_GameHints.h"

COMPONENT(LoadingPopupController)

namespace {
struct Overlay {
    Ref<LoadingPopupController> popup;
};
} // namespace

LoadingPopupController* LoadingPopupController::current() {
    return World::current().service<Overlay>().popup;
}

LoadingPopupController& LoadingPopupController::take() {
    auto& popup = World::current().service<Overlay>().popup;
    float darkness = popup ? popup->shade() : 0;
    if (popup) popup->stopRoutine("closing"); // which ends the closing at once
    if (popup) return *popup;
    popup = &PopupZManager::Create<LoadingPopupController>("LoadingPopup");
    popup->popupName = PopupName::POPUP_LOADING;
    popup->bgSprite->setAlpha(darkness);                       // it goes on where the one before was
    popup->object().setParent(UIRoot::GetInstance().object()); // it outlives the scenes
    popup->onPopupDidClose = [&popup] { PopupZManager::DespawnPopup(popup); };
    return *popup;
}

bool LoadingPopupController::loadsScene() const {
    return !_levelName.empty() || world().service<Scenes>().loading();
}

void LoadingPopupController::load(std::string levelName, std::function<void()> onLoadComplete) {
    stopRoutine("scene load");
    _levelName = std::move(levelName);
    _onLoadComplete = std::move(onLoadComplete);
    if (!isActive()) show(true);
    if (popStatus() == PopupState::NORMAL) showComplete();
}

void LoadingPopupController::showPopUp() {
    if (!look.showTips) _hold.emplace(); // its hints can be leafed through
    world().service<Tweens>().stop(&object());
    basePanel()->setAlpha(1);
    if (!look.runFadeInTweening) bgSprite->setAlpha(targetAlpha());
    // What a popup began stays as dark as the popup's shade was. Only what shows a new hero leaves into the light.
    if (float shade = PopupZManager::GetInstance().darknessLeft(); shade < 1)
        bgSprite->setAlpha(std::max(bgSprite->alpha(), shade));
    showTips(look.showTips);
}

void LoadingPopupController::showTips(bool show) {
    gameHints->object().setActive(show);
    if (show) gameHints->showRandom(3);
}

Tween LoadingPopupController::fade(float alpha) {
    world().service<Tweens>().stop(&bgSprite->object());
    return fadeTo(*bgSprite, alpha, 0.3f);
}

Routine LoadingPopupController::showWithAnimation() {
    if (!look.runFadeInTweening) co_return;
    _patient = look.patient && _levelName.empty();
    if (_patient) co_await unscaledSeconds(0.3);
    _patient = false;
    if (popStatus() != PopupState::CLOSING) co_await darken();
}

// From the alpha it has, since another one may just have been leaving, or from the shade of a popup that is closing.
Tween LoadingPopupController::darken() {
    float from = std::max(bgSprite->alpha(), std::min(PopupZManager::GetInstance().closingShade(), targetAlpha()));
    auto set = [this](float dark) {
        _dark = dark;
        callAfterEachFrame(); // the popup fades in this frame too
    };
    world().service<Tweens>().stop(&bgSprite->object());
    return change<float>([from] { return from; }, set, targetAlpha(), 0.3f).target(bgSprite->object());
}

void LoadingPopupController::onAfterFrame() {
    callAfterEachFrame(false);
    bgSprite->setAlpha(PopupZManager::GetInstance().coverFor(_dark));
}

void LoadingPopupController::showComplete() {
    if (popStatus() == PopupState::CLOSING || !active()) return; // hidden before it stood there
    words->setActive(true);
    stopRoutine("text");
    start(animateText(), "text");
    if (!_levelName.empty()) start(loadScene(std::exchange(_levelName, {})), "scene load");
}

Routine LoadingPopupController::animateText() {
    std::string text = localised("[[common_loading]]");
    for (std::size_t dots = 0;; dots = (dots + 1) % 3) {
        loadingLabel->setText(text + std::string(dots + 1, '.'));
        co_await unscaledSeconds(0.2f);
    }
}

Routine LoadingPopupController::loadScene(std::string levelName) {
    logInfo("LoadLevelAsync: levelName:{}", levelName);
    world().clock.scale = 1;
    auto load = world().service<Scenes>().load(levelName);
    load->allowActivation = false;
    if (bgSprite->alpha() < 1) co_await fade(1); // nobody sees one scene go and the next being put together
    co_await until([load] { return load->progress >= 0.9f; });
    if (auto call = std::exchange(_onLoadComplete, nullptr)) {
        call();
        co_await endOfFrame();
    }
    load->allowActivation = true;
}

void LoadingPopupController::closePopUp() {
    _hold.reset();
    words->setActive(false); // what comes to light has its own
    if (!look.runFadeOutTweening) bgSprite->setAlpha(0);
}
Routine LoadingPopupController::closeWithAnimation() {
    if (!look.runFadeOutTweening) co_return;
    world().service<Tweens>().stop(&bgSprite->object()); // it gets no darker while pictures are read
    co_await world().service<PictureReader>().allShown();
    fadeTo(*basePanel(), 0, 0.3f).ease(Ease::InQuad); // the hints go with it, late enough for others to take them over
    co_await fade(0);
}
