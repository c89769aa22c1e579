#pragma once
#include "server/Rules.h"

// How the parts of an account look to the client
namespace Replies {
Dict user(const Account& account);
Dict hero(const Account& account, int id); // empty for none
Dict lentHero(const Account::Hero& hero);  // as other players see it
List heroes(const Account& account, const std::vector<int>& ids);
List allHeroes(const Account& account);
List items(const Account& account);                        // all stacks
List items(const Account& account, const Dict& wanted);    // those named by "1001": …
Dict helper(const Account& account, const Dict& settings); // another player, with the hero to borrow

// A bundle that was given, with all that it changed
Dict given(const Account& account, const Dict& bundle, const std::vector<int>& heroes);

Dict notice(const Rules& rules, const Account& account); // the counters of red dots
} // namespace Replies
