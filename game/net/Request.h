#pragma once
#include "engine/data/Value.h"
#include "game/net/ActionName.h"

#include <functional>

// A request to the game server, as a description: what it is called, its fields in the order in which they are sent,
// and how its reply becomes a result. Whoever sends it adds the envelope and the signature, retries and reports.
//
// The parser runs on the main thread once the reply is in; it puts the reply's sections into the info cache itself. If
// it throws, the request has failed.
template <class Result> struct Request {
    ActionName name;
    Dict fields;
    std::function<Result(const Dict& reply)> parse;
    bool showLoading = true; // the player waits for it
};
