#pragma once
#include "game/model/Price.h"
#include "game/model/User.h"
#include "game/model/UserHeroList.h"
#include "game/model/UserHeroTeam.h"
#include "server/Account.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

// Client and server agree on what the player owns.
inline void expectAsOnServer(const Account& account) {
    Price owned = Price::owned();
    EXPECT_EQ(owned.credit, account.credit);
    EXPECT_EQ(owned.coin, account.coin);
    for (auto [id, quantity] : account.items) EXPECT_EQ(owned.items[id], quantity) << "item " << id;
    auto roster = UserHeroList::current();
    EXPECT_EQ(roster->size(), account.heroes.size());
    for (auto& [id, hero] : account.heroes) {
        auto shown = roster->find(id);
        EXPECT_TRUE(shown && shown->heroId == hero.hero_id && shown->level == hero.level &&
                    shown->locked == hero.locked)
            << "hero " << id << (shown ? fmt::format(": locked {}, level {}", shown->locked, shown->level) : ": none")
            << "; on the server locked " << hero.locked << ", level " << hero.level;
    }
    for (auto& team : UserHeroTeam::list()) {
        auto& known = account.teams.at(static_cast<std::size_t>(team->team_id) - 1);
        int members[] = {known.leader, known.member_1, known.member_2, known.member_3};
        for (std::size_t i = 0; i < std::size(members); ++i) {
            auto member = team->teamHeroDict.find(UserHeroTeam::ownRolls[i]);
            EXPECT_EQ(member == team->teamHeroDict.end() ? 0 : member->second->userHeroId, members[i])
                << "place " << i << " of team " << team->team_id;
        }
    }
    EXPECT_EQ(User::current()->defaultHeroTeamId, account.defaultTeam);
}
