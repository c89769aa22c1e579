#pragma once
#include "engine/base/Log.h"
#include "engine/scene/World.h"
#include "game/net/Request.h"

#include <optional>
#include <string>

// Why a request has no result.
struct RequestFailure {
    bool noNetwork = false;
    std::string message; // for the player, in his language
};

// Brings descriptions to the game server: the envelope, the signature, the retry and the loading overlay are its own.
class RequestSender {
public:
    virtual ~RequestSender() = default;
    virtual Routine post(ActionName name, Dict fields, bool showLoading, std::optional<Dict>& reply,
                         RequestFailure& failure) = 0;

    // For callers that handle failures themselves. Without a result the failure says why.
    template <class Result>
    Routine send(Request<Result> request, std::optional<Result>& result, RequestFailure& failure) {
        std::optional<Dict> reply;
        co_await post(request.name, std::move(request.fields), request.showLoading, reply, failure);
        if (!reply) co_return;
        try {
            result.emplace(request.parse(*reply));
        } catch (const std::exception& error) {
            logError("{}: unreadable reply, {}", enumName(request.name), error.what());
        }
    }
};
