#pragma once
#include "game/net/HttpClient.h"
#include "game/net/Request.h"

// What becomes of a request that failed, once its automatic retry is used up.
enum class FailureOutcome {
    Handler,     // its sender deals with it
    Message,     // a popup says why
    NoNetwork,   // the popup for lost connections, then once more
    LoginAgain,  // the account isn't known any longer
    Maintenance, // a popup, then the game starts anew
};

FailureOutcome outcomeOf(const RequestFailure& failure, bool hasHandler);
RequestFailure failureOf(const HttpReply& reply); // that brings nothing to decode

// Dot-separated numbers, compared one by one; a missing one counts lower than 0.
bool isOlderVersion(std::string_view version, std::string_view than);
