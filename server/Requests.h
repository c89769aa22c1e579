#pragma once
#include "server/AccountStore.h"
#include "server/Rules.h"

#include <stdexcept>

// A request that the server turns down. The message is for the player: a text or a key in double brackets.
struct Refusal : std::runtime_error {
    Refusal(std::string code, const std::string& message) : std::runtime_error(message), code(std::move(code)) {}
    std::string code;
};

// What a request may look at and change. Its fields came as texts.
struct RequestContext {
    const Dict& fields;
    Rules& rules;
    AccountStore& accounts;
    std::optional<Account>& account; // the player's, none for a device without one
    Dict reply;                      // beside the sections

    std::string text(std::string_view field) const;
    int number(std::string_view field) const; // 0 if it is missing
    Value json(std::string_view field) const; // null if it is missing or damaged
};

// Does what the letters "c" and "a" ask for. Unknown ones do nothing.
void answerRequest(RequestContext& context);
