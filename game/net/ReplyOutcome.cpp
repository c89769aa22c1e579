/*
 * Sorts failed requests by what the game does next, turns replies into failures, and compares
 * version numbers.
 */
#include "game/net/ReplyOutcome.h"

#include <charconv>

FailureOutcome outcomeOf(const RequestFailure& failure, bool hasHandler) {
    // The order decides: maintenance comes before a lost connection, and a sender's handler is
    // asked only when none of the general cases applies.
    if (failure.code == "100001") return FailureOutcome::Maintenance;
    if (failure.kind == RequestFailure::Kind::Lost) return FailureOutcome::NoNetwork;
    if (failure.code == "100000") return FailureOutcome::LoginAgain;
    return hasHandler ? FailureOutcome::Handler : FailureOutcome::Message;
}

RequestFailure failureOf(const HttpReply& reply) {
    using enum RequestFailure::Kind;
    switch (reply.state) {
    case TransferState::Finished: return {Unreadable, {}, {}}; // a proxy's page, say
    case TransferState::Aborted: return {Lost, {}, "[[popup_aborted]]"};
    case TransferState::Error:
    case TransferState::ConnectionTimedOut: return {Lost, {}, "[[popup_connection_time_out]]"};
    case TransferState::TimedOut: return {Lost, {}, "[[popup_time_out]]"};
    }
    return {};
}

// "1.9" is older than "1.10", as 9 < 10, and "1.2" is older than "1.2.0", as the missing part
// counts as -1. Equal versions give false.
bool isOlderVersion(std::string_view version, std::string_view than) {
    auto next = [](std::string_view& text) {
        int number = -1;
        if (text.empty()) return number;
        auto end = std::min(text.find('.'), text.size());
        std::from_chars(text.data(), text.data() + end, number);
        // Steps over the dot as well, but not past the end when the last number has none.
        text.remove_prefix(std::min(end + 1, text.size()));
        return number;
    };
    while (!version.empty() || !than.empty()) {
        int own = next(version), other = next(than);
        if (own != other) return own < other;
    }
    return false;
}
