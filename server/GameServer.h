#pragma once
#include "engine/data/Value.h"
#include "game/core/Secrets.h"

#include <chrono>
#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>

struct Account;

// The game server for local play: it answers the client's requests and hosts the content, on this machine alone.
class GameServer {
public:
    struct Options {
        std::filesystem::path content; // what packContent made
        std::filesystem::path data;    // accounts and the key pair; made if missing
        Secrets secrets;               // the client's: nobody else is served
        int port = 0;                  // 0: any free one
        bool richPlayers = false;      // new ones own everything, to look at any screen
        unsigned luck = 0;             // the same each time for the same number; 0: nobody knows
        std::string language = "en";   // of new players
        std::chrono::seconds later{0}; // how far its clock is ahead of the device's
        std::optional<int> zone;       // the player's: seconds that it adds to UTC; else the device's
        bool clockStands = false;      // unless it is moved, for tests that take their own time
        int patience = 5;              // seconds for a client that says nothing; closing may take as long
    };
    explicit GameServer(const Options& options); // throws std::runtime_error if it can't start
    ~GameServer();

    std::string address() const;               // "https://127.0.0.1:PORT"
    std::string fileAddress() const;           // "http://…": the content, open to everybody
    std::filesystem::path certificate() const; // PEM; the client pins its key

    bool restored() const; // the accounts were damaged, and an earlier copy took their place

    std::int64_t time() const;               // of its clock
    void moveClock(std::chrono::seconds by); // the game's follows with the next reply
    void change(const std::string& token, const std::function<void(Account&)>& change); // between two requests

    // For tests: what happens to the next request or download, once
    struct Trouble {
        std::string errorCode; // refuses with it
        int httpStatus = 0;    // answers with it and nothing else
        std::chrono::milliseconds delay{0};
        bool loseRequest = false, loseReply = false; // the connection breaks before or after it was done
        bool cut = false;                            // ends a download half-way
        bool damage = false;                         // changes a byte of a download
    };
    void next(Trouble trouble);
    // The same from now on to each kind of request when it first comes: to two tries, as the game makes two by itself
    void firstOfEach(Trouble trouble);
    std::size_t calmDown(); // forgets all troubles, and says how many of the next ones haven't come yet
    void setVersion(std::string_view kind, std::string version); // "data", "text", "asset", "sound", "app_min"

private:
    struct State;
    std::unique_ptr<State> _state;
};
