/*
 * Turns an exception from a request's parser into an Unreadable failure, so that whoever posts can
 * handle it like the others; on success failure stays untouched.
 */
#include "game/net/RequestSender.h"

#include "engine/base/Log.h"
#include "game/net/ActionName.h"

bool RequestSender::parse(const Request<void>& request, const Dict& reply, RequestFailure& failure) {
    try {
        request.parse(reply);
        return true;
    } catch (const std::exception& error) {
        logError("{}: unreadable reply, {}", enumName(request.name), error.what());
        failure = {RequestFailure::Kind::Unreadable, {}, {}};
        return false;
    }
}
