#pragma once
#include "game/heroes/HeroOrder.h"
#include "game/model/UserFriend.h"

// Lists of players are questions: whom of these, and in which order?
//
//     auto invited = playersOf(*Friends::all(), FriendStatus::Invited, filter);
//
// Elements and order look at the heroes that they lend. Players without a hero stand last, whatever the elements.
UserFriendList playersOf(const UserFriendList& players, std::optional<FriendStatus> status,
                         const FilterSetting& filter);

// What a player is sorted by, beside his name; empty where the row shows it anyway
std::string infoOf(const UserFriend& player, SortMode sortMode);
