#pragma once
#include "engine/assets/AssetLoader.h"
#include "engine/device/Device.h"
#include "engine/input/TestWorld.h"
#include "game/core/SerializationZManager.h"
#include "game/launch/Launch.h"
#include "game/net/ServerConnection.h"
#include "game/ui/PopupZManager.h"
#include "tests/server/ServerFixture.h"

// The whole program on a device with an empty disk, against a server of its own
struct LaunchedGame : ServerTest {
    std::unique_ptr<TestWorld> world;

    // The program starts: what lies on the device's disk is all that it knows.
    void startGame(std::function<Routine()> title) {
        world.reset();
        world = std::make_unique<TestWorld>();
        installAssets(*world, *Bundle::open(PACKED_CONTENT "/builtin.bundle"));
        auto& device = world->service<Device>() = Device::desktop(data / "client");
        world->service<Secrets>() = secrets;
        world->provide<KeyValueFiles>(std::make_unique<SerializationZManager>(device.data, device.id, secrets));
        findServer();
        startLaunch(*world, std::move(title));
    }
    void findServer() {
        auto& connection = ServerConnection::GetInstance();
        connection.address = server->address();
        connection.http.trust = {{ServerTrust::pinOf(server->certificate())}, server->certificate()};
        connection.http.connectTimeout = 60; // a busy machine isn't a lost connection
    }
    void closePopups() { // a launch brings a page, and perhaps an offer
        for (int popup = 0; popup < 5 && (world->run(1), PopupZManager::getLatestPopup()); ++popup)
            world->press(Key::Back);
    }
    bool says(const std::string& path) {
        return world->runUntil([&] { return world->shows(path); }, 60) && (world->run(0.5), true);
    }
};
