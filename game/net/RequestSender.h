#pragma once
#include "engine/scene/Awaited.h"
#include "game/net/Request.h"

#include <optional>
#include <variant>

// What became of a request:
//
//     auto end = co_await connection.send(request);
//     if (end) show(*end); else if (end.failure.code == "2001") …
template <class Result> struct Answer {
    std::optional<Result> result;
    RequestFailure failure; // if there is no result

    explicit operator bool() const { return result.has_value(); }
    Result& operator*() { return *result; }
    Result* operator->() { return &*result; }
};

template <class Result> using Asked = Awaited<Answer<Result>>; // a request on its way

// What the player meets when the server refuses, or when its answer can't be read
enum class IfRefused {
    Tell,     // a popup says why
    AskAgain, // it also offers to try once more
    HandBack, // nothing: the caller deals with it, and with a lost connection
};

// Brings descriptions to the game server: the envelope, the signature, the retry and the loading overlay are its own.
// A request goes on, and its reply is applied, even if whoever waits for it is switched off or gone. One that ends the
// player's session never comes back: its caller ends as well.
class RequestSender {
public:
    virtual ~RequestSender() = default;

    // Failures are told to the player, and a lost connection is tried again as often as he wants:
    //     if (auto events = co_await connection.ask(ActionGetEventList())) show(*events);
    template <class Result> Asked<Result> ask(Request<Result> request, IfRefused ifRefused = IfRefused::Tell) {
        auto run = [](RequestSender& self, Request<Result> request, IfRefused ifRefused) -> Returning<Answer<Result>> {
            Answer<Result> answer;
            auto parse = [&](const Dict& reply) { answer.result.emplace(request.parse(reply)); };
            answer.failure = co_await self.post(parsedBy<void>(request, parse), ifRefused);
            co_return answer;
        };
        return Asked<Result>(run(*this, std::move(request), ifRefused));
    }
    Asked<std::monostate> ask(Request<void> request, IfRefused ifRefused = IfRefused::Tell) {
        auto parse = [parse = request.parse](const Dict& reply) {
            if (parse) parse(reply);
            return std::monostate();
        };
        return ask(parsedBy<std::monostate>(request, parse), ifRefused);
    }

    // For callers that handle failures themselves
    template <class Result> auto send(Request<Result> request) { return ask(std::move(request), IfRefused::HandBack); }

protected:
    // Ends once the reply is parsed, or nothing more is to be tried; then the failure says why.
    virtual Returning<RequestFailure> post(Request<void> request, IfRefused ifRefused) = 0;

    static bool parse(const Request<void>& request, const Dict& reply, RequestFailure& failure);

private:
    // The same request with another parser. Without all members of Request it doesn't compile.
    template <class To, class From>
    static Request<To> parsedBy(const Request<From>& request, std::function<To(const Dict&)> parse) {
        auto& [name, fields, parser, showLoading, withoutAccount, sealed, refused] = request;
        return {name, fields, std::move(parse), showLoading, withoutAccount, sealed, refused};
    }
};
