// The local game server on its own: gameServer DATA [PORT]
#include "game/core/WholeFile.h"
#include "server/GameServer.h"

#include <fmt/core.h>

#include <csignal>
#include <cstdlib>

int main(int count, char** words) try {
    if (count < 2) {
        fmt::print(
            "gameServer DATA [PORT]: keeps its accounts in DATA, and serves whoever has the keys that lie there\n");
        return 2;
    }
    sigset_t ends; // blocked before the server starts its threads, so that they leave them to us
    sigemptyset(&ends);
    sigaddset(&ends, SIGINT);
    sigaddset(&ends, SIGTERM);
    pthread_sigmask(SIG_BLOCK, &ends, nullptr);
    auto here = std::filesystem::read_symlink("/proc/self/exe").parent_path();
    std::filesystem::path data = words[1];
    std::filesystem::create_directories(data);
    holdFolder(data);
    GameServer server(
        {here / "content", data, Secrets::loadOrMake(data / "keys.json"), count > 2 ? std::atoi(words[2]) : 0});
    fmt::print("The game server answers at {}\n", server.address());
    std::fflush(stdout);
    int signal = 0;
    sigwait(&ends, &signal);
} catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
}
