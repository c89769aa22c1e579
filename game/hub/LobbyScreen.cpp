/*
 * Keeps the register of declared screens and applies a screen's rules to what surrounds it.
 * ScreenType objects enter themselves by name, and LobbyScreen looks its rules up under its
 * object's name. Show() sets background, bars, back button and music before the layer itself
 * appears, and Hide() chooses the fade before the layer goes.
 */
#include "game/hub/LobbyScreen.h"

#include "game/hub/LobbySceneController.h"
#include "game/ui/LayerController.h"
#include "game/ui/SoundZManager.h"

#include <map>

namespace {
std::map<std::string_view, const ScreenType*>& types() {
    static std::map<std::string_view, const ScreenType*> all;
    return all;
}
} // namespace

ScreenType::ScreenType(std::string_view name, const ScreenRules& rules, decltype(info) info)
    : name(name),
      rules(rules),
      info(info) {
    // The name is the key, so a later type of the same name replaces the earlier one.
    types()[name] = this;
}
const ScreenType* ScreenType::find(std::string_view name) {
    auto found = types().find(name);
    return found == types().end() ? nullptr : found->second;
}
std::vector<const ScreenType*> ScreenType::all() {
    std::vector<const ScreenType*> all;
    for (auto& [name, type] : types()) all.push_back(type);
    return all;
}

const ScreenRules& LobbyScreen::rules() const {
    static const ScreenRules standard;
    auto* type = ScreenType::find(object().name);
    // A screen that was never declared gets the default rules.
    return type ? type->rules : standard;
}

void LobbyScreen::Show() {
    auto& bars = LobbySceneController::GetInstance().bars();
    if (auto* fade = bars.fadePanel()) AssignTransition(*fade);
    BackGroundZManager::GetInstance().heroDetailBg(rules().background);
    bars.show(rules().bars, rules().bars && rules().waysOut);
    bars.moveTopToHeroOptionPopup(true);
    bars.showTopButtons(rules().waysOut);
    // The bars keep this callback and may outlive the screen, so it holds a Ref and checks it.
    bars.setTopBarBackBtnEnabled(rules().backButton, [self = Ref<LobbyScreen>(this)] {
        if (self) self->back();
    });
    bars.closeMenus();
    bars.screenChanged(object().name);
    if (auto music = rules().music; !music.empty() && !SoundZManager::GetInstance().checkIfBGMIsPlaying(music))
        SoundZManager::PlayBGM(music);
    Layer::Show();
}

void LobbyScreen::Hide() {
    auto& bars = LobbySceneController::GetInstance().bars();
    auto* next = dynamic_cast<LobbyScreen*>(LayerController::GetInstance().getCurrentLayer());
    // The current layer is taken as the one that follows. The fade is black if either side has no
    // bars.
    bars.fadeToBlack(!rules().bars || (next && !next->rules().bars));
    if (auto* fade = bars.fadePanel()) AssignTransition(*fade);
    Layer::Hide();
}

void LobbyScreen::back() {
    LobbySceneController::GetInstance().back();
}

void LobbyScreen::onBackKey() {
    auto& hub = LobbySceneController::GetInstance();
    // The key does nothing while layers move, and the bars may use it up before the screen's own
    // rules count.
    if (!LayerController::GetInstance().isAllLayerStaticOrHidden() || hub.bars().pressBack()) return;
    if (rules().backButton || rules().backKey == BackKey::Previous)
        back();
    else if (rules().backKey == BackKey::Home)
        hub.home();
}
