#pragma once
#include "game/net/HttpClient.h"

// What becomes of a request that failed, once its automatic retry is used up.
enum class FailureOutcome {
    Handler,     // its sender deals with it
    Message,     // a popup says why
    NoNetwork,   // the popup for lost connections, then once more
    LoginAgain,  // the account isn't known any longer
    Maintenance, // a popup, then the game starts anew
};

struct RequestProblem {
    bool fromServer = false;   // it answered, if only with an error
    std::string code, message; // of the server, or a key of ours
};

FailureOutcome outcomeOf(const RequestProblem& problem, bool hasHandler);
RequestProblem problemOf(const HttpReply& reply); // that isn't a decoded success

// Dot-separated numbers, compared one by one; a missing one counts lower than 0.
bool isOlderVersion(std::string_view version, std::string_view than);
