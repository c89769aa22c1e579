#pragma once
#include "engine/data/Records.h"
#include "game/ui/BackGroundZManager.h"
#include "game/ui/Layer.h"

// How a screen stands in the lobby. It is declared once, in the screen's own source file:
//
//     LOBBY_SCREEN(HeroMergeLayer, {.feature = "hero_merge", .backKey = BackKey::Home})
//
// The template has the name of the class. What the screen needs to know, if anything, is its nested HeroMergeLayerInfo,
// a LayerInfo with FIELDS. Everybody opens it by name: see LobbySceneController.
enum class BackKey { Previous, Home, Nothing };
// What a screen does that is found below the current one and opened without values: as it stands; filled anew; the rest
// stays.
enum class WhenBelow { Show, Refill, Switch };
struct ScreenRules {
    std::string_view feature = {};       // locked until this one is unlocked
    BackKey backKey = BackKey::Previous; // counts where there is no back button; with one, the key presses it
    WhenBelow whenBelow = WhenBelow::Show;
    BGTag background = BGTag::Lobby;
    bool backButton = true; // the top bar's, to the screen before
    bool bars = true;
    bool waysOut = true;         // the bottom bar, mail, tasks and settings; else only the screen itself leads on
    std::string_view music = {}; // goes on if it plays already; empty leaves what plays
};

// The base of the lobby's screens: background, bars, back button and fade come as declared.
class LobbyScreen : public Layer {
public:
    const ScreenRules& rules() const;
    void init(const LayerInfo&) override {}
    void Show() override;
    void Hide() override;
    void back() override; // what the back button does: to the screen before; without one, home
    void onBackKey() override;
};

// What the hub knows of a screen without its header
struct ScreenType {
    std::string_view name;
    ScreenRules rules;
    // Fills the screen's LayerInfo. An unknown entry or a wrong value is a problem.
    std::unique_ptr<Layer::LayerInfo> (*info)(const Dict& values, std::string& problem);

    static const ScreenType* find(std::string_view name); // null if there is no such screen
    static std::vector<const ScreenType*> all();
    ScreenType(std::string_view name, const ScreenRules& rules, decltype(info) info);
};

template <class Info> std::unique_ptr<Layer::LayerInfo> fillLayerInfo(const Dict& values, std::string& problem) {
    auto filled = std::make_unique<Info>();
    std::size_t known = 0;
    if constexpr (HasFields<Info>)
        Info::fields([&](std::string_view name, auto member) {
            auto* value = values.if_contains(name);
            if (!value) return;
            ++known;
            if (!fromValue(*value, (*filled).*member)) problem = "a wrong value for " + std::string(name);
        });
    if (known < values.size()) problem = "values that it doesn't know";
    return filled;
}

#define LOBBY_SCREEN(Class, ...)                                                                                       \
    static const ScreenType screenType##Class(#Class, ScreenRules __VA_ARGS__, []<class Screen>(const Screen*) {       \
        if constexpr (requires { typename Screen::Class##Info; })                                                      \
            return fillLayerInfo<typename Screen::Class##Info>;                                                        \
        else                                                                                                           \
            return fillLayerInfo<Layer::LayerInfo>;                                                                    \
    }(static_cast<const Class*>(nullptr)));
