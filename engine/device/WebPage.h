#pragma once
#include "engine/device/System.h"

#include <map>
#include <string>

// A web page inside the game. It may send the game messages. A desktop opens its browser instead.
class WebPage {
public:
    using Message = std::map<std::string, std::string>;

    virtual ~WebPage() = default;
    static WebPage& GetInstance() { return World::current().service<WebPage>(); }

    Signal<bool> loaded; // false if it failed
    Signal<const std::string& /*path*/, const Message&> message;
    Signal<> wantsToClose;

    virtual void load(const std::string& address) {
        System::GetInstance().openPage(address);
        World::current().post([this] { loaded(true); });
    }
    virtual void show(int /*freeAbove*/) {} // pixels that it leaves to the game
    virtual void hide() {}
};
