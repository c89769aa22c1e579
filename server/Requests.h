#pragma once
#include "server/AccountStore.h"
#include "server/Rules.h"

#include <span>
#include <stdexcept>

// A request that the server turns down. The message is for the player: a text or a key in double brackets.
struct Refusal : std::runtime_error {
    explicit Refusal(const std::string& message, std::string code = "2000")
        : std::runtime_error(message),
          code(std::move(code)) {}
    std::string code;
};

// What a request may look at and change. Its fields came as texts. Changes count only if it isn't refused.
struct RequestContext {
    const Dict& fields;
    Rules& rules;
    AccountStore& accounts;
    std::optional<Account>& account; // the player's, none for a device without one
    Dict reply;                      // beside the sections

    std::string text(std::string_view field) const;
    int number(std::string_view field) const; // 0 if it is missing
    Value json(std::string_view field) const; // null if it is missing or damaged
    std::vector<int> ids(std::string_view field) const;

    Account& me() const { return *account; }
    Account::Hero& hero(int id) const; // or refuses, as the next three do
    // Takes a hero off the account. One that fights in a team or is locked stays with the player.
    Account::Hero takeHero(int id) const;
    void pay(const Dict& price, int times = 1) const;
    const Dict& entry(std::string_view list, int id) const; // of the server's own tables
    // Grants a bundle and tells what it changed.
    Dict give(const Dict& bundle, int times = 1) const;
    Dict givePlain(const Dict& bundle) const; // the same for replies that hold the bundle itself
};

// All that the server does about one thing: actions by their letters, and data sections by name.
struct Topic {
    struct Action {
        std::string_view controller, action;
        void (*answer)(RequestContext&);
        bool needsAccount = true;
    };
    struct Section {
        std::string_view name;
        Value (*make)(const Rules&, Account&, const Dict& parameters);
    };
    std::span<const Action> actions;
    std::span<const Section> sections;
};
// Each in a file of its own
Topic accountTopic();
Topic heroTopic();
Topic talentTopic();
Topic missionTopic();
Topic taskTopic();
Topic luckyDrawTopic();
Topic sideMissionTopic();
Topic mailTopic();
Topic shopTopic();
Topic friendTopic();
Topic starTopic();

// Does what the letters "c" and "a" ask for. Unknown ones do nothing.
void answerRequest(RequestContext& context);
// Nothing for a section that the server doesn't know
std::optional<Value> makeSection(std::string_view name, const Rules& rules, Account& account, const Value& parameters);
