#pragma once
#include "game/model/User.h"

// What a feature remembers for the player until the program ends. Another account begins anew.
template <class T> T& ofPlayer() {
    struct Kept {
        int account = 0;
        T value;
    };
    auto& kept = World::current().service<Kept>();
    if (int account = User::current()->account_id; account != kept.account) kept = {account, {}};
    return kept.value;
}
