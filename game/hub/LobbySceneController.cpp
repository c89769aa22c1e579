/*
 * Opens and leaves screens by name on top of LayerController, and keeps track of the features that
 * open with a stage. A screen's name and values become a ScreenType and a filled LayerInfo before
 * the layers are changed. enterLobby() comes first in a lobby scene, since it sets the bars and
 * reloads the stored unlocks. A feature found open for the first time joins the due lists, from
 * which its effect and its dialog are taken. Dialogs then wait in _pending until
 * startPendingCoroutines() runs them in order.
 */
#include "game/hub/LobbySceneController.h"

#include "engine/base/Log.h"
#include "engine/input/Input.h"
#include "engine/text/TextStore.h"
#include "game/core/ObjectExtensions.h"
#include "game/core/Texts.h"
#include "game/core/UserDefaultZManager.h"
#include "game/hub/WebviewPopupController.h"
#include "game/model/LocalSettingData.h"
#include "game/model/User.h"
#include "game/ui/FXLManager.h"
#include "game/ui/GeneralPopupController.h"
#include "game/ui/LayerController.h"
#include "game/ui/PopupZManager.h"
#include "game/ui/TipsPopupController.h"
#include "game/ui/UIRoot.h"
#include "game/ui/guide/Tuto_DialogHelper.h"

#include <ranges>

namespace {
// Either both members are set or neither is: after a logged problem read() returns an empty Wish,
// so callers need to test only type before they use info.
struct Wish {
    const ScreenType* type = nullptr;
    std::unique_ptr<Layer::LayerInfo> info;
};
Wish read(std::string_view screen, const Dict& values) {
    Wish wish{ScreenType::find(screen), nullptr};
    std::string problem = "no such screen";
    if (wish.type) {
        problem.clear();
        wish.info = wish.type->info(values, problem);
    }
    if (problem.empty()) return wish;
    logError("can't open {}: {}", screen, problem);
    return {};
}
} // namespace

void LobbySceneController::open(std::string_view screen, const Dict& values) {
    Wish wish = read(screen, values);
    if (!wish.type) return;
    auto feature = wish.type->rules.feature;
    // The feature is checked before the layers are, so a locked screen is told to the player even
    // while another one is still moving.
    if (!feature.empty() && !isFeatureUnlocked(feature)) return showFeatureLockedPopup(feature);
    auto& layers = LayerController::GetInstance();
    if (!layers.isAllLayerStaticOrHidden()) return;            // or a second tap would change what the first one brings
    for (Layer* layer : layers.layers | std::views::reverse) { // some screens lie there twice
        if (!layer || layer->object().name != screen) continue;
        if (layer == layers.getCurrentLayer()) {
            // replaceLayer() begins the screen anew with the values; without values a link to the
            // current screen does nothing.
            if (!values.empty()) layers.replaceLayer(screen, *wish.info);
            return;
        }
        // Only Show without values leaves the found layer as it was. Refill and Switch fill it
        // again even from empty values, which gives the defaults of its info.
        if (wish.type->rules.whenBelow != WhenBelow::Show || !values.empty()) layer->init(*wish.info);
        if (wish.type->rules.whenBelow == WhenBelow::Switch) return layers.switchLayer(*layer);
        return layers.ShowLayerOnTop(layer);
    }
    // mayLeave() is also false when there is no current layer, so that case is asked first;
    // otherwise the first screen would be sent to replaceLayer() with nothing to replace.
    if (layers.getCurrentLayer() && !mayLeave())
        layers.replaceLayer(screen, *wish.info); // nobody comes back to a scene that has played
    else
        layers.addLayer(screen, *wish.info);
}

// Adds a new layer at once, without open()'s feature check, its wait for moving layers or its
// search for a layer of the same name. A caller whose screen can be locked checks the feature
// beforehand, as ScreenLink does.
void LobbySceneController::push(std::string_view screen, const Dict& values) {
    if (Wish wish = read(screen, values); wish.type) LayerController::GetInstance().addLayer(screen, *wish.info);
}

void LobbySceneController::back() {
    auto& layers = LayerController::GetInstance();
    if (layers.previousLayer)
        layers.removeLayer();
    else
        home();
}

bool LobbySceneController::isOpen(std::string_view screen) const {
    auto* current = LayerController::GetInstance().getCurrentLayer();
    return current && current->object().name == screen;
}

bool LobbySceneController::mayLeave() const {
    // A layer that isn't a LobbyScreen makes the cast null, so links don't lead away from it
    // either.
    auto* current = dynamic_cast<LobbyScreen*>(LayerController::GetInstance().getCurrentLayer());
    return current && current->rules().bars;
}

PopupAnswer LobbySceneController::showWebView(std::string url, PageLinks links) {
    auto& page = PopupZManager::Create<WebviewPopupController>("WebviewPopup");
    page.url = std::move(url);
    page.leads = links == PageLinks::Lead;
    return PopupZManager::ShowOnce(page);
}

// --- Around the screens

LobbyBars& LobbySceneController::bars() const {
    // Callers get this shared object while no bars are set, so they can use the result without a
    // null check.
    static LobbyBars none;
    return _bars ? *_bars : none;
}

// Guards may overlap, so they are counted: with two alive the first to go takes _held from 2 to 1
// and changes nothing, and the second takes it to 0 and updates the top bar. The guard keeps a
// plain pointer to the hub and must not outlive it.
std::unique_ptr<AtEnd> LobbySceneController::holdCounters() {
    ++_held;
    return std::make_unique<AtEnd>([this] {
        if (--_held == 0) bars().updateTopBar();
    });
}

// Drops the steps and due lists of the scene before. Because _unlockedFeatureList is read afresh
// from the store, a feature that was found open but never saved is found again and becomes due
// once more.
void LobbySceneController::enterLobby(LobbyBars& bars) {
    _bars = &bars;
    _pending.clear();
    _unlockFeatureGFXPlayList.clear();
    _unlockFeatureTutoShowList.clear();
    _unlockedFeatureList.clear();
    std::string stored = UserDefaultZManager::GetInstance().Load<std::string>("FeatureUnLock", FileType::UserDefault);
    for (std::size_t at = 0; at < stored.size();) {
        // Without a further '|' find() gives npos, and min() turns that into the end of the text.
        // "a||bc" gives "a" and "bc": the empty part between the bars is skipped, and the last
        // step sets at past the size, which ends the loop.
        std::size_t end = std::min(stored.find('|', at), stored.size());
        if (end > at) _unlockedFeatureList.push_back(stored.substr(at, end - at));
        at = end + 1;
    }
}

// --- Features

namespace {
bool contains(const std::vector<std::string>& features, std::string_view feature) {
    return std::ranges::find(features, feature) != features.end();
}
std::string stageThatUnlocks(std::string_view feature) {
    auto settings = LocalSettingData::current();
    auto* stage = settings->gameFeatureUnlockedDict.if_contains(feature);
    return stage ? ObjectExtensions::ToText(*stage) : "";
}
} // namespace

// More than a question: the first call that finds the feature's stage completed also makes its
// effect and dialog due. A feature for which no stage is set counts as open and is never due.
bool LobbySceneController::isFeatureUnlocked(std::string_view feature) {
    if (contains(_unlockedFeatureList, feature)) return true;
    std::string stage = stageThatUnlocks(feature);
    if (stage.empty()) return true;
    if (!UserDefaultZManager::GetInstance().Load<bool>(stage, FileType::MapCompletion)) return false;
    // The entry in _unlockedFeatureList lets later calls return early, so the feature enters the
    // due lists once per lobby scene. Nothing is stored yet; that happens when the effect or the
    // dialog has been shown.
    for (auto* due : {&_unlockFeatureGFXPlayList, &_unlockFeatureTutoShowList, &_unlockedFeatureList})
        due->emplace_back(feature);
    return true;
}

std::string LobbySceneController::getMapNameToUnlockFeature(std::string_view feature) const {
    std::string stage = stageThatUnlocks(feature);
    if (stage.empty()) return {};
    // The stage is kept as text, while mapList is searched by number. A number that isn't in the
    // list gives an empty name.
    auto map = LocalSettingData::current()->mapList.find(std::atoi(stage.c_str()));
    return map ? localised(map->name) : "";
}

void LobbySceneController::showFeatureLockedPopup(std::string_view feature) {
    auto text = localised("[[popup_feature_locked]]");
    GeneralPopupController::Tell(filled(text, {getMapNameToUnlockFeature(feature)}));
}

bool LobbySceneController::willPlayUnlockFeatureGFX(std::string_view feature) const {
    return contains(_unlockFeatureGFXPlayList, feature);
}

void LobbySceneController::saveUnlocked() {
    std::string joined;
    // The bar goes before every entry but the first, which gives "a|b", the form that enterLobby()
    // splits.
    for (auto& feature : _unlockedFeatureList) joined += (joined.empty() ? "" : "|") + feature;
    UserDefaultZManager::GetInstance().Save(joined, "FeatureUnLock", FileType::UserDefault);
}

// The feature leaves the due list before the first wait, so willPlayUnlockFeatureGFX() is false
// from then on. The lock is a local and holds input until the routine ends, through both waits.
// Without a button or an effect the waits, the saving and the call of opened still happen.
Routine LobbySceneController::playUnlockFeatureGFX(std::string feature, Ref<Object> button,
                                                   std::function<void()> opened) {
    std::erase(_unlockFeatureGFXPlayList, feature);
    InputLock step;
    if (button)
        if (auto* effect = FXLManager::playGFX("GFX0225", button, static_cast<int>(RenderLayer::UI))) {
            effect->setSortingOrder(5, true);
            effect->playFX(FXLManager::PlayType::Once);
        }
    co_await seconds(1.2f);
    saveUnlocked();
    if (opened) opened();
    co_await seconds(0.5f);
}

namespace {
struct UnlockDialog {
    std::string_view feature, tag;
    int tips;
};
// With tips at 0 no tips popup follows: hero_summon_chip shows its dialog and then tips 21,
// event_mission just its dialog. A feature without a row here has no dialog.
constexpr UnlockDialog unlockDialogs[] = {
    {"hero_summon_chip", "stage_4_unlock", 21}, {"event_mission", "stage_6_unlock", 0},
    {"daily_mission", "stage_7_unlock", 0},     {"hero_retire", "stage_9_unlock", 27},
    {"tower_mission", "stage_12_unlock", 0},    {"hero_awake", "stage_25_unlock", 20}};
} // namespace

void LobbySceneController::queueUnlockDialogs() {
    for (auto feature : lockedFeatureList) {
        // Called for its side effect: it puts a newly opened feature on the list that the next
        // line reads.
        isFeatureUnlocked(feature);
        // erase() returns how many entries it took out, so this both asks whether the dialog is
        // due and keeps a second call from queueing it again.
        if (std::erase(_unlockFeatureTutoShowList, feature) == 0) continue;
        for (auto& dialog : unlockDialogs)
            if (dialog.feature == feature)
                whenHome(showUnlockDialog(std::string(feature), std::string(dialog.tag), dialog.tips));
    }
}

Routine LobbySceneController::showUnlockDialog(std::string feature, std::string tag, int tips) {
    // The feature is stored after its dialog, so if the routine ends before that, a later lobby
    // scene can find the dialog due again.
    co_await Tuto_DialogHelper::WaitForDialogDone(std::move(tag));
    auto& files = UserDefaultZManager::GetInstance();
    auto stored = files.Load<std::string>("FeatureUnLock", FileType::UserDefault);
    // Adds this one feature to the stored text. Saving the whole _unlockedFeatureList would also
    // mark features whose dialogs still wait in the queue.
    files.Save(stored + (stored.empty() ? "" : "|") + feature, "FeatureUnLock", FileType::UserDefault);
    if (tips) co_await TipsPopupController::Show({tips});
}

Routine LobbySceneController::startPendingCoroutines() {
    while (!_pending.empty()) {
        // The step is moved out and popped before it runs, because whenHome() or enterLobby() may
        // change the deque meanwhile. Steps added during the wait are run by this same loop.
        Routine next = std::move(_pending.front());
        _pending.pop_front();
        co_await std::move(next);
    }
}
