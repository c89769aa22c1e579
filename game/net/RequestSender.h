#pragma once
#include "engine/base/Log.h"
#include "engine/scene/World.h"
#include "game/net/Request.h"

#include <optional>
#include <string>
#include <variant>

// Why a request has no result.
struct RequestFailure {
    bool noNetwork = false;
    std::string message; // for the player, in his language
};

// A request on its way. Awaited, it gives the result, or none if it failed.
template <class Result> struct Asked {
    RoutineHandle run;
    std::shared_ptr<std::optional<Result>> result;
    auto operator co_await() const {
        struct Wait {
            decltype(std::declval<const RoutineHandle&>().operator co_await()) end;
            std::shared_ptr<std::optional<Result>> result;
            bool await_ready() { return end.await_ready(); }
            void await_suspend(std::coroutine_handle<> at) { end.await_suspend(at); }
            std::optional<Result> await_resume() { return std::move(*result); }
        };
        return Wait{run.operator co_await(), result};
    }
};

// Brings descriptions to the game server: the envelope, the signature, the retry and the loading overlay are its own.
class RequestSender {
public:
    virtual ~RequestSender() = default;
    virtual Routine post(ActionName name, Dict fields, bool showLoading, std::optional<Dict>& reply,
                         RequestFailure& failure) = 0;

    // The same, but failures are told to the player, and a lost connection is tried again as often as he wants.
    virtual Routine postWithPopups(ActionName name, Dict fields, bool showLoading, std::optional<Dict>& reply) {
        RequestFailure failure;
        co_await post(name, std::move(fields), showLoading, reply, failure);
    }

    // To the player, when a reply turns out to be unreadable
    virtual Routine tellFailure() { return {}; }

    // The same for everybody else: `if (auto mails = co_await connection.ask(ActionGetMessageList(50))) show(*mails);`
    // It goes on, and its reply is applied, even if whoever waits for it is switched off or gone.
    template <class Result> Asked<Result> ask(Request<Result> request) {
        auto result = std::make_shared<std::optional<Result>>();
        auto run = [](RequestSender& self, Request<Result> request, auto result) -> Routine {
            co_await self.ask(std::move(request), *result);
        };
        return {World::current().start(run(*this, std::move(request), result)), result};
    }
    Asked<std::monostate> ask(Request<void> request) { return ask(withResult(std::move(request))); }

    template <class Result> Routine ask(Request<Result> request, std::optional<Result>& result) {
        std::optional<Dict> reply;
        co_await postWithPopups(request.name, std::move(request.fields), request.showLoading, reply);
        if (!reply) co_return;
        parse(request, *reply, result);
        if (!result) co_await tellFailure();
    }

    Routine ask(Request<void> request, bool& done) {
        std::optional<std::monostate> result;
        co_await ask(withResult(std::move(request)), result);
        done = result.has_value();
    }

    // For callers that handle failures themselves. Without a result the failure says why.
    template <class Result>
    Routine send(Request<Result> request, std::optional<Result>& result, RequestFailure& failure) {
        std::optional<Dict> reply;
        co_await post(request.name, std::move(request.fields), request.showLoading, reply, failure);
        if (reply) parse(request, *reply, result);
    }

    Routine send(Request<void> request, bool& done, RequestFailure& failure) {
        std::optional<std::monostate> result;
        co_await send(withResult(std::move(request)), result, failure);
        done = result.has_value();
    }

private:
    static Request<std::monostate> withResult(Request<void> request) {
        auto parse = [parse = std::move(request.parse)](const Dict& reply) { return parse(reply), std::monostate(); };
        return {request.name, std::move(request.fields), std::move(parse), request.showLoading};
    }

    template <class Result>
    static void parse(const Request<Result>& request, const Dict& reply, std::optional<Result>& result) {
        try {
            result.emplace(request.parse(reply));
        } catch (const std::exception& error) {
            logError("{}: unreadable reply, {}", enumName(request.name), error.what());
        }
    }
};
