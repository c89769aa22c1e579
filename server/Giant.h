#pragma once
#include "server/Rules.h"

// The giant whom all players fight, round after round. Whoever hit it finds a letter afterwards, with his rank's prize.
class Giant {
public:
    explicit Giant(const Rules& rules);
    void pass(Account& account, std::int64_t now) const; // what time alone changes
    void hit(Account& account, std::int64_t damage, std::int64_t now) const;
    // All who have hit it, the hardest blows first, with their names
    using Ranking = std::vector<std::pair<std::int64_t, std::string>>;
    Ranking ranking(const Account& account, bool friendsOnly, std::int64_t now) const;
    static int rankOf(const Account& account, const Ranking& ranking); // 0 without a score

private:
    std::int64_t roundEnd(std::int64_t now) const; // of the round for which a blow counts
    const Rules& _rules;
    const Dict* _land = nullptr; // and when it comes
};
