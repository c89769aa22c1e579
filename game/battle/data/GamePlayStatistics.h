#pragma once
#include "engine/data/OrderedMap.h"
#include "engine/data/Records.h"
#include "game/model/Element.h"

#include <cstdint>
#include <string>
#include <vector>

// Numbers by key; the server gets them in the order in which the keys first came.
template <class T> using CountMap = OrderedMap<int, T>;

// What the player did during one mission, across all its battles. The server gets it with the mission's end.
struct GamePlayStatistics {
    CountMap<int> dice_clear;                                // by element code of the cleared block
    CountMap<int> multi_element_dice_clear;                  // by 2 and 3 elements
    CountMap<CountMap<int>> connect_dice_clear;              // blocks by element code and size
    CountMap<int> enemy_kill;                                // by enemy id
    int enemy_exhaust = 0, enemy_poison = 0, enemy_stun = 0; // put on an enemy by a hero's skill
    int chest_open = 0;
    int active_skill_use = 0;
    int critical_trigger = 0;        // heroes with a critical attack, summed over the turns
    int max_connect_block_clear = 0; // most blocks of one size in a turn
    std::int64_t highest_damage = 0; // in one turn
    std::int64_t cumulative_damage = 0;
    CountMap<int> total_damage;                // the levels that highest_damage exceeds
    double play_time = 0;                      // seconds
    std::int64_t start_time = 0, end_time = 0; // of the play clock, Unix seconds
    FIELDS(GamePlayStatistics, NoFields, dice_clear, multi_element_dice_clear, connect_dice_clear, enemy_kill,
           enemy_exhaust, enemy_poison, enemy_stun, chest_open, active_skill_use, critical_trigger,
           max_connect_block_clear, highest_damage, cumulative_damage, total_damage, play_time, start_time, end_time)

    void diceClear(Element::Type type, int sum) { dice_clear[Element::elementTypeToIntCode(type)] += sum; }
    void multiElementDiceClear(int numOfElement, int sum) { multi_element_dice_clear[numOfElement] += sum; }
    void connectDiceClear(Element::Type type, int blockSize, int sum) {
        connect_dice_clear[Element::elementTypeToIntCode(type)][blockSize] += sum;
    }
    void enemyKill(int enemy_id, int sum) { enemy_kill[enemy_id] += sum; }
    void countTotalDamage(std::int64_t totalDamage); // a new highest one
    // As the server wants it: all numbers as texts, the cumulative damage with a digest that the salt goes into.
    std::string ToJson(std::string_view salt) const;
};
