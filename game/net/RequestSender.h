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
    //     if (auto mails = co_await connection.ask(ActionGetMessageList(50))) show(*mails);
    template <class Result> Asked<Result> ask(Request<Result> request, IfRefused ifRefused = IfRefused::Tell) {
        auto run = [](RequestSender& self, Request<Result> request, IfRefused ifRefused) -> Returning<Answer<Result>> {
            Answer<Result> answer;
            auto parse = [&](const Dict& reply) { answer.result.emplace(request.parse(reply)); };
            answer.failure = co_await self.post({request.name, request.fields, parse, request.showLoading,
                                                 request.withoutAccount, request.sealed, request.refused},
                                                ifRefused);
            co_return answer;
        };
        return Asked<Result>(run(*this, std::move(request), ifRefused));
    }
    Asked<std::monostate> ask(Request<void> request, IfRefused ifRefused = IfRefused::Tell) {
        auto parse = [parse = std::move(request.parse)](const Dict& reply) {
            if (parse) parse(reply);
            return std::monostate();
        };
        return ask(Request<std::monostate>{request.name, std::move(request.fields), parse, request.showLoading,
                                           request.withoutAccount, request.sealed, request.refused},
                   ifRefused);
    }

    // For callers that handle failures themselves
    template <class Result> auto send(Request<Result> request) { return ask(std::move(request), IfRefused::HandBack); }

protected:
    // Ends once the reply is parsed, or nothing more is to be tried; then the failure says why.
    virtual Returning<RequestFailure> post(Request<void> request, IfRefused ifRefused) = 0;

    static bool parse(const Request<void>& request, const Dict& reply, RequestFailure& failure);
};
