#pragma once
#include "game/net/HttpClient.h"
#include "game/net/Notice.h"
#include "game/net/ReplyOutcome.h"
#include "game/net/RequestSender.h"

// The server's content, as the latest reply tells it
struct ContentVersions {
    std::string data, text, asset, sound;
    FIELDS(ContentVersions, NoFields, data, text, asset, sound)
};

// What the connection asks of the screens above it. As it stands nobody looks: popups are answered at once.
class ConnectionScreen {
public:
    virtual ~ConnectionScreen() = default;
    virtual bool showOverlay() { return false; } // false if it is up already
    virtual void hideOverlay() {}
    virtual Routine showMessage(std::string /*text*/) { return {}; }      // until it is answered
    virtual Returning<bool> askAgain(std::string /*text*/) { return {}; } // whether to try it once more
    // Until the player wants a retry
    virtual Routine showNoNetwork(std::string /*text*/, bool /*atOnce*/) { return {}; }
    virtual void logOut() {} // forgets the player and starts the game anew
    virtual void reloadGame() {}
    virtual void openPage(const std::string& /*address*/) {}
};

// The way to the game server. Each request is signed, posted, tried once more after a failure, and decoded beside the
// main thread.
class ServerConnection final : public RequestSender {
public:
    std::string address; // of the API's host; the load balancer names another one
    HttpClient http;
    std::unique_ptr<ConnectionScreen> screen = std::make_unique<ConnectionScreen>();

    static ServerConnection& GetInstance() { return World::current().service<ServerConnection>(); }

    void sendQuietly(Request<void> request); // nobody waits for it, and the player notices nothing

    static std::string userAgent();
    static std::string accessToken(); // the player's; empty without one, or if it was made for another device
    static void setAccessToken(const std::string& token);
    static constexpr std::string_view appVersion = "1.1.9";

protected:
    Returning<RequestFailure> post(Request<void> request, IfRefused ifRefused) override;

private:
    using Envelope = std::shared_ptr<const Dict>;
    Dict seal(const Dict& fields, bool withoutAccount = false);
    Returning<Answer<Dict>> attempt(Envelope envelope, bool lostBefore = false);
    Returning<Answer<Dict>> exchange(Envelope envelope, bool retry, bool showLoading, bool lostBefore);
    Routine startAnew(FailureOutcome outcome, std::string message);
    Routine forceUpdate();

    std::vector<Dict> _latest; // requests, none of which is like another
};
