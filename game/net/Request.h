#pragma once
#include "engine/data/Value.h"

#include <functional>
#include <memory>
#include <string>

enum class ActionName; // see ActionName.h

// Why a request has no result.
struct RequestFailure {
    enum class Kind {
        Refused,    // the server says no, and has changed nothing
        Lost,       // no answer came; whether it was done, only the same request can tell
        Unreadable, // an answer came, but nobody understands it
    };
    Kind kind = Kind::Refused;
    std::string code;    // the server's
    std::string message; // for the player; in his language, once it is handed back
};

// A request to the game server, as a description: what it is called, its fields in the order in which they are sent,
// and how its reply becomes a result. Whoever sends it adds the envelope and the signature, retries and reports.
//
// The parser runs on the main thread once the reply is in; it puts the reply's sections into the info cache itself. If
// it throws, the request has failed.
//
// The envelope's names "d", "e", "t" and "zz" are taken: a field that is called so fails when it is sent.
//
// Sent again, it is the same request: the server does it only once. To repeat it after a restart as well, keep its time
// and give it as the field "ts".
template <class Result> struct Request {
    ActionName name;
    Dict fields;
    std::function<Result(const Dict& reply)> parse;
    bool showLoading = true;                                 // the player waits for it
    bool withoutAccount = false;                             // asked as nobody, even if an account is open
    std::shared_ptr<Dict> sealed = std::make_shared<Dict>(); // what was posted, signed and dated
    std::function<void()> refused;                           // called before the player, or the caller, hears of it
};
