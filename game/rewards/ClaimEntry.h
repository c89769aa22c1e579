#pragma once
#include "game/model/Reward.h"

// One line of a list to claim from, whatever the server keeps it as: a task, an achievement, a trade of an event …
struct ClaimEntry {
    int id = 0;
    int section = 0;               // of a list that has several, one after the other
    std::string name, description; // localisation keys
    int progress = 0, step = 0;    // a step of 0: there is nothing to count
    Reward reward;
    bool done = false, claimed = false;
    std::optional<Dict> go;                      // where it gets done; an empty one leads nowhere
    std::vector<std::pair<ItemPtr, int>> needed; // what the player gives for it

    enum class State { Claimable, Short, Go, Unfinished, Claimed }; // Short: of what is needed
    State state() const;

    ClaimEntry() = default;
    // The server's keys differ by list: "mission_id", "achievement_id" …; "completed" or "unlocked".
    ClaimEntry(const Dict& source, std::string_view idKey, std::string_view doneKey);
};

// What can be claimed first, by id; then what is left to do, and what has been claimed, both as the server has them
void sortForClaiming(std::vector<ClaimEntry>& entries);
