#pragma once
#include "server/Rules.h"

// A star of the sample world. Each place of a sky always has one: when it fades, the next is born there. So its id
// alone tells all of it, also when it has long gone out.
struct Star {
    enum Type { System = 1, Manual };
    int id = 0, constellation = 0, x = 0, y = 0;
    Type type = System;
    std::int64_t from = 0, to = 0; // both included
    const Dict* kind = nullptr;    // a row of "star_kinds"

    int of(std::string_view what) const { return numberAt(*kind, what); }
    int duration() const; // seconds that one player needs to gather it
};

// A friend who gathers a star, and whom the player may help
struct FriendsStar {
    int account = 0, id = 0, count = 1;  // who, his extraction, and how many are at it
    std::int64_t end = 0, newEnd = 0;    // the latter with the player
    bool invites = false, known = false; // the player was asked to come; they know what the star holds
    Star star;
};

class Sky {
public:
    explicit Sky(const Rules& rules) : _rules(rules) {}
    std::optional<Star> star(int id) const;
    std::vector<Star> stars(std::int64_t from, std::int64_t until) const; // that shine at some time in between
    std::optional<FriendsStar> starOf(const Account& account, int friendId, std::int64_t now) const;
    std::vector<FriendsStar> friendsStars(const Account& account, bool invites, std::int64_t now) const; // not full

    void pass(Account& account, std::int64_t now) const; // who joins, and what is finished
    static constexpr std::size_t mostTogether = 4;       // players on one star

private:
    Star born(const Dict& sky, Star::Type type, int place, std::int64_t generation) const;
    Star shining(const Dict& sky, Star::Type type, int place, std::int64_t time) const;
    const Rules& _rules;
};
