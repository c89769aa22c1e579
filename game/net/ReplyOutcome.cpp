#include "game/net/ReplyOutcome.h"

#include <charconv>

FailureOutcome outcomeOf(const RequestProblem& problem, bool hasHandler) {
    if (problem.code == "100001") return FailureOutcome::Maintenance;
    if (!problem.fromServer) return FailureOutcome::NoNetwork;
    if (problem.code == "100000") return FailureOutcome::LoginAgain;
    return hasHandler ? FailureOutcome::Handler : FailureOutcome::Message;
}

RequestProblem problemOf(const HttpReply& reply) {
    switch (reply.state) {
    case TransferState::Finished: return {true, "", ""};
    case TransferState::Error: return {false, "", "[[popup_error]]"};
    case TransferState::Aborted: return {false, "", "[[popup_aborted]]"};
    case TransferState::ConnectionTimedOut: return {false, "", "[[popup_connection_time_out]]"};
    case TransferState::TimedOut: return {false, "", "[[popup_time_out]]"};
    }
    return {};
}

bool isOlderVersion(std::string_view version, std::string_view than) {
    auto next = [](std::string_view& text) {
        int number = -1;
        if (text.empty()) return number;
        auto end = std::min(text.find('.'), text.size());
        std::from_chars(text.data(), text.data() + end, number);
        text.remove_prefix(std::min(end + 1, text.size()));
        return number;
    };
    while (!version.empty() || !than.empty()) {
        int own = next(version), other = next(than);
        if (own != other) return own < other;
    }
    return false;
}
