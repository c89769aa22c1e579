/*
 * Joins a client to a test server and replaces the player by a screen that answers by itself.
 * ServerTest brings the server and the account; ConnectionTest points the ServerConnection
 * singleton at them and saves the device id and token where the client keeps them. Tests then read
 * from TestScreen what the player would have seen, and in which order.
 */
#pragma once
#include "engine/device/Device.h"
#include "game/core/UserDefaultZManager.h"
#include "game/net/ServerConnection.h"
#include "tests/server/ServerFixture.h"

// Notes what the player is shown, and answers at once.
struct TestScreen : ConnectionScreen {
    // Each thing shown adds a word, so the whole sequence can be compared as one text.
    std::string told;
    // Both kinds of retry draw on the same count: with 3, two are granted and the third is
    // refused.
    int covers = 0, retries = 3;
    bool up = false;
    // True only for the call that puts the overlay up, so covers counts overlays and not calls.
    bool showOverlay() override { return up ? false : (++covers, up = true); }
    void hideOverlay() override { up = false; }
    Routine showMessage(std::string) override { return told += "message ", Routine(); }
    Returning<bool> askAgain(std::string) override {
        told += "again? ";
        co_return --retries > 0;
    }
    Routine showNoNetwork(std::string, bool atOnce) override {
        told += atOnce ? "lost " : "lostAgain ";
        if (--retries > 0) co_return;
        // With no retries left this waits on a list nobody wakes, like a player who leaves the
        // message open.
        WaitList never;
        co_await never;
    }
    void logOut() override { told += "logOut "; }
    void reloadGame() override { told += "reload "; }
    void openPage(const std::string&) override { told += "page "; }
};

// A client with an account on a server of its own.
struct ConnectionTest : ServerTest {
    World world;
    ServerConnection& connection = ServerConnection::GetInstance();
    TestScreen* screen = new TestScreen;

    ConnectionTest() {
        world.service<Secrets>() = secrets;
        // The connection takes ownership here. The plain pointer is kept so tests can reach the
        // screen, and it holds as long as the connection keeps that screen.
        connection.screen.reset(screen);
        connection.address = server->address();
        connection.http.trust = {{ServerTrust::pinOf(server->certificate())}, server->certificate()};
        connection.http.connectTimeout = 60; // a busy machine isn't a lost connection
        join();
        auto& files = UserDefaultZManager::GetInstance();
        files.Save(world.service<Device>().id, "device_id", FileType::UserDefault);
        files.Save(token, "access_token", FileType::UserDefault);
    }
};
