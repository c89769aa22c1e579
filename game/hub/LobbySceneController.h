#pragma once
#include "engine/base/AtEnd.h"
#include "engine/scene/World.h"
#include "game/hub/LobbyBars.h"
#include "game/hub/LobbyScreen.h"
#include "game/ui/PopupBaseControllerV2.h"

#include <deque>

enum class PageLinks { Close, Lead }; // what a page's links to screens do: only promotions lead there

// The hub of all screens outside a battle. Bars, banners, links, tasks and results name a screen as data, and so does
// everybody else:
//
//     auto& hub = LobbySceneController::GetInstance();
//     hub.open("HeroMergeLayer", {{"preSelectedUserHeroId", 12}});
class LobbySceneController : public Referable {
public:
    static LobbySceneController& GetInstance() { return World::current().service<LobbySceneController>(); }

    // A locked feature is told to the player. An unknown screen or value is a logged error. A screen that lies below
    // comes up, and those above it go. Values always count: the screen on which the player stands begins anew with
    // them, and stays as it is without any.
    void open(std::string_view screen, const Dict& values = {});
    // The same from within another screen, to which Back leads
    void push(std::string_view screen, const Dict& values = {});
    void back(); // to the screen before; without one, home
    void home() { open("LobbyLayer"); }
    bool isOpen(std::string_view screen) const; // it is the current one
    bool mayLeave() const; // do links lead away from here? Not from a scene that plays, nor from a battle.
    PopupAnswer showWebView(std::string url, PageLinks links = PageLinks::Close); // a page inside the game

    // --- Around the screens
    LobbyBars& bars() const;
    // The bars show the old amounts as long as the guard lives, until what was won has flown there:
    //     auto counters = hub.holdCounters();
    //     if (auto reward = co_await connection.ask(ActionClaim(id))) co_await fly(*reward);
    [[nodiscard]] std::unique_ptr<AtEnd> holdCounters();
    bool countersHeld() const { return _held > 0; }

    // --- Features that open with a stage
    // Finding one open for the first time makes its effect and its dialog due.
    bool isFeatureUnlocked(std::string_view feature);
    std::string getMapNameToUnlockFeature(std::string_view feature) const; // empty if no stage does
    void showFeatureLockedPopup(std::string_view feature);
    bool willPlayUnlockFeatureGFX(std::string_view feature) const;
    // On the feature's button; `opened` takes its lock away in the middle of the effect.
    Routine playUnlockFeatureGFX(std::string feature, Ref<Object> button, std::function<void()> opened);
    void queueUnlockDialogs(); // of all features that have opened since

    // What the lobby has to show once the player stands at home and nothing else is open, one after the other
    void whenHome(Routine step) { _pending.push_back(std::move(step)); }
    Routine startPendingCoroutines();

    void enterLobby(LobbyBars& bars); // a new lobby scene begins

private:
    Routine showUnlockDialog(std::string feature, std::string tag, int tips);
    void saveUnlocked();

    Ref<LobbyBars> _bars;
    int _held = 0;
    std::vector<std::string> _unlockedFeatureList, _unlockFeatureGFXPlayList, _unlockFeatureTutoShowList;
    std::deque<Routine> _pending;
};
