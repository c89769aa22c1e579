#pragma once
#include "engine/scene/World.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/PopupBaseControllerV2.h"

#include <typeinfo>

// Makes popups from their templates, lays each newly shown one above all others, and gives the back key to the newest.
//
//     auto& popup = PopupZManager::Create<PausePopupController>("PausePopup");
//     popup.fill(game);                                                              // what it is about
//     if (co_await PopupZManager::ShowOnce(popup) == PopupButton::LEFT) giveUp();    // given back when it has closed
//
// A screen that shows the same popup again and again keeps it: ShowPopUp, then co_await popup->answer().
class PopupZManager {
public:
    static PopupZManager& GetInstance() { return World::current().service<PopupZManager>(); }
    PopupZManager();

    template <class T> static T& Create(std::string_view name) {
        T& popup = PoolHelper::Spawn<T>(PoolType::UI, name, &UIRoot::GetInstance().scene());
        prepare(popup);
        return popup;
    }
    template <class T> static T& ShowPopUp(std::string_view name, bool animated) {
        T& popup = Create<T>(name);
        ShowPopUp(&popup, animated);
        return popup;
    }
    static void ShowPopUp(PopupBaseControllerV2* popup, bool animated);
    static PopupAnswer ShowOnce(PopupBaseControllerV2& popup); // given back by itself when it has closed
    static void ClosePopUp(PopupBaseControllerV2* popup, bool animated) {
        if (popup) popup->close(animated);
    }
    static void CloseAllPopups(bool animated);
    template <class T> static void DespawnPopup(T*& popup) { give(std::exchange(popup, nullptr)); }
    template <class T> static void DespawnPopup(Ref<T>& popup) { give(std::exchange(popup, nullptr).get()); }

    static PopupBaseControllerV2* getLatestPopup(); // the newest that isn't inactive
    template <class T> static T* FindPopup() {      // the oldest open one of exactly this class
        auto all = FindPopups<T>();
        return all.empty() ? nullptr : all.front();
    }
    template <class T> static std::vector<T*> FindPopups() {
        std::vector<T*> found;
        for (PopupBaseControllerV2* popup : GetInstance().popupControllers)
            if (popup && typeid(*popup) == typeid(T)) found.push_back(static_cast<T*>(popup));
        return found;
    }
    static void updateAllPopupDepths();

    // A popup that doesn't fade takes its shade along at once. Whoever leaves the screen just then begins as dark, or
    // it would flash.
    void vanishes(const PopupBaseControllerV2& popup);
    float darknessLeft() const;
    // How much those that are closing hide of the screens just now, and how dark a cover has to be that together with
    // them hides so much: else the screens would flash.
    float closingShade() const;
    float coverFor(float darkness) const;

    std::vector<Ref<PopupBaseControllerV2>> popupControllers; // all active ones, the oldest first
    bool ENABLE_POPUP = true;                                 // off while the game is about to reload

private:
    float _darkness = 0; // of the latest to vanish
    double _vanished = -1;
    static void prepare(PopupBaseControllerV2& popup);
    static void give(PopupBaseControllerV2* popup);
};
