#pragma once
#include "server/Rules.h"

// The data sections that requests ask for by name, as the client reads them.
namespace Sections {
// The section of that name; nothing for one that the server doesn't know. The parameter is what the client sent with
// it.
std::optional<Value> make(std::string_view name, const Rules& rules, Account& account, const Value& parameter);

Dict user(Account& account);
List items(const Account& account);
Dict hero(const Account& account, int id);
List heroes(const Account& account, const std::vector<int>& ids);
List helpers(const Rules& rules);                        // other players who lend a hero
Dict notice(const Rules& rules, const Account& account); // the counters of red dots
} // namespace Sections
