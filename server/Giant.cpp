/*
 * Keeps an account's score against the giant for a round, ranks it among the helpers and mails the
 * prize afterwards. A blow adds to bossDamage and notes its round's end in bossRoundEnd; pass
 * compares the clock with that end, sends the letter and clears the score. Once a round is over,
 * pass has to run before the next hit, or old damage would count in the new round.
 */
#include "server/Giant.h"

#include "server/Tasks.h"

#include <algorithm>

// _land points into the rules' list, so the rules must outlive the giant. It stays null if no land
// has the boss's theme.
Giant::Giant(const Rules& rules) : _rules(rules) {
    for (auto& land : rules.list("turning_lands"))
        if (auto theme = Rules::tables().themeList.find(numberAt(land.as_object(), "id"));
            theme && theme->missionThemeType == MissionThemeType::WorldBoss)
            _land = &land.get_object();
}

void Giant::hit(Account& account, std::int64_t damage, std::int64_t now) const {
    account.bossDamage += damage;
    if (_land && damage != 0) account.bossRoundEnd = roundEnd(now);
}

std::int64_t Giant::roundEnd(std::int64_t now) const {
    auto end = Tasks::windowOf(*_land, now).to;
    // Who comes home when the giant has left already is the first of the next round.
    return now <= end ? end : Tasks::windowOf(*_land, Tasks::roundOf(*_land, now).to + 1).to;
}

void Giant::pass(Account& account, std::int64_t now) const {
    if (_land) account.bossRoundEnd = std::min(account.bossRoundEnd, roundEnd(now)); // the clock may have been ahead
    if (account.bossDamage == 0 || now <= account.bossRoundEnd) return;
    // Asked for the round's very end, the ranking has the helpers' full scores.
    int rank = rankOf(account, ranking(account, false, account.bossRoundEnd));
    for (auto& [tier, prize] : objectAt(_rules.world(), "world_boss_rewards"))
        if (auto& ranks = prize.as_object(); numberAt(ranks, "min") <= rank && rank <= numberAt(ranks, "max"))
            Rules::addMail(account, {{"title", "[[message_giant_title]]"},
                                     {"content", "[[message_giant_content]]"},
                                     {"reward", objectAt(ranks, "reward")}});
    account.bossDamage = 0;
}

Giant::Ranking Giant::ranking(const Account& account, bool friendsOnly, std::int64_t now) const {
    double share = 1; // of the round that is over
    if (_land) {
        auto round = Tasks::windowOf(*_land, now);
        // A helper with a boss_score of 1000 stands at 500 when half the round is over.
        share = std::clamp(static_cast<double>(now - round.from) / static_cast<double>(round.to - round.from), 0., 1.);
    }
    Ranking scores{{account.bossDamage, account.name}};
    for (auto& helper : _rules.list("helpers"))
        if (!friendsOnly || account.isFriend(numberAt(helper.as_object(), "account_id")))
            scores.emplace_back(static_cast<std::int64_t>(share * numberAt(helper.as_object(), "boss_score")),
                                helper.at("name").as_string());
    std::erase_if(scores, [](auto& entry) { return entry.first == 0; });
    // Stable, so the player, who was put in first, stays ahead of helpers with the same score.
    std::ranges::stable_sort(scores, std::greater(), [](auto& entry) { return entry.first; });
    return scores;
}

int Giant::rankOf(const Account& account, const Ranking& ranking) {
    if (account.bossDamage == 0) return 0;
    // Equals share a rank: of 900, 500 and 500, both the latter are second.
    auto better = [&](auto& entry) { return entry.first > account.bossDamage; };
    return static_cast<int>(std::ranges::count_if(ranking, better)) + 1;
}
