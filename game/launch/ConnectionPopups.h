#pragma once
#include "game/net/ServerConnection.h"

// How the player meets the connection: the loading overlay, and popups for what goes wrong
class ConnectionPopups final : public ConnectionScreen {
public:
    bool showOverlay() override;
    void hideOverlay() override;
    Routine showMessage(std::string text) override;
    Returning<bool> askAgain(std::string text) override;
    Routine showNoNetwork(std::string text, bool atOnce) override;
    void logOut() override;
    void reloadGame() override;
    void openPage(const std::string& address) override;
};
