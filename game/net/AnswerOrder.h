#pragma once
#include "engine/data/Value.h"
#include "engine/scene/World.h"

#include <functional>
#include <map>

// Answers overtake each other on their way. The server numbers them, and whoever keeps what one tells asks here first,
// so that a late one doesn't bring back what was true before:
//
//     if (AnswerOrder::GetInstance().accept("hero", id)) keep(hero);
class AnswerOrder {
public:
    static AnswerOrder& GetInstance() { return World::current().service<AnswerOrder>(); }

    // False if a later answer has told of it; else earlier ones no longer count. What comes from no answer, or from one
    // without a number, always does.
    [[nodiscard]] bool accept(std::string_view what, int id = 0);
    void supersede(std::string_view what, int id = 0);    // for who keeps it in any case: earlier ones no longer count
    bool isLate(std::string_view what, int id = 0) const; // only whether a later answer has told of it
    // The game starts anew, perhaps with another server, which has numbers of its own.
    void forget() { _latest.clear(); }

    class Reading { // of this answer, until the end of the scope
    public:
        explicit Reading(const Dict& answer);
        ~Reading() { GetInstance()._read = 0; }
        Reading(const Reading&) = delete;
    };

    std::function<double()> delay; // for tests: each answer takes so many seconds longer

private:
    std::int64_t _read = 0;
    std::map<std::pair<std::string, int>, std::int64_t> _latest;
};
