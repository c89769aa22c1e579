#pragma once
#include "engine/data/Value.h"
#include "engine/scene/Routine.h"

#include <atomic>
#include <condition_variable>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

// How a transfer ended. Only Finished has a status from the server.
enum class TransferState { Finished, Error, Aborted, ConnectionTimedOut, TimedOut };

struct HttpReply {
    TransferState state = TransferState::Error;
    int status = 0;
    std::string body;
};

// Whom posts trust: the game server's key is pinned. Downloads take the system's authorities.
struct ServerTrust {
    std::vector<std::string> pinnedKeys;                          // "sha256//…" as Base64, of the public key
    std::string authorities;                                      // a PEM file in place of the system's
    static std::string pinOf(const std::string& certificateFile); // for a server whose certificate is at hand
};

// HTTP on threads of its own; connections stay open between requests. Ask on the main thread and await the reply there.
class HttpClient {
public:
    HttpClient();
    ~HttpClient(); // aborts what is under way

    ServerTrust trust;
    double connectTimeout = 2, requestTimeout = 300; // in real seconds

    struct Transfer {
        HttpReply reply;
        std::atomic<bool> abort = false;
        std::atomic<std::int64_t> received = 0;
        bool done = false; // on the main thread
        WaitList waiters;
    };
    using TransferPtr = std::shared_ptr<Transfer>;

    // Fields in order: URL-encoded, or in parts as soon as one is longer than 256 characters
    TransferPtr post(const std::string& address, const Dict& fields, const std::string& userAgent);
    // Each piece of the body goes to the receiver, on the transfer's thread; one that returns false ends it.
    TransferPtr get(const std::string& address, std::function<bool(std::string_view)> receive);

    static Routine wait(TransferPtr transfer) {
        if (!transfer->done) co_await transfer->waiters;
    }

private:
    void finish(); // waits until nothing is under way
    struct Request;
    void start(std::unique_ptr<Request> request);

    struct Threads { // outlives the client until the last thread is through
        std::mutex lock;
        std::condition_variable idle;
        std::size_t underWay = 0;
        bool closing = false;
        std::vector<void*> handles; // idle ones, with their connections
    };
    static void* takeHandle(Threads& threads);
    std::shared_ptr<Threads> _threads = std::make_shared<Threads>();
    std::vector<std::weak_ptr<Transfer>> _transfers;
};
