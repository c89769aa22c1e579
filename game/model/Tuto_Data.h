#pragma once
#include "game/model/Reward.h"

#include <memory>
#include <string>

// The steps of the tutorial: bits of what a player has finished
namespace Tuto_Step {
constexpr int NOT_START = 0, Finished_DEMO = 1 << 0, Finished_BATTLE = 1 << 1, Finished_FIRST_DRAW = 1 << 3,
              Finished_LEVEL_UP = 1 << 4, Finished_STAR_EXTRACTION_SINGLE = 1 << 5,
              Finished_STAR_EXTRACTION_GROUP = 1 << 6, Finished_STAGE_BATTLE = 1 << 7,
              Finished_SET_THUNDER_HERO = 1 << 8, Finished_SIDE_MISSION = 1 << 9, Finished_HERO_MERGE = 1 << 11,
              Finished_SHOP_PURCHASE = 1 << 12, Finished_HERO_EVOLVE = 1 << 13, Finished_DAILY_REWARD = 1 << 14;
constexpr int mandatory = Finished_DEMO | Finished_BATTLE | Finished_FIRST_DRAW | Finished_LEVEL_UP |
                          Finished_STAGE_BATTLE | Finished_SET_THUNDER_HERO | Finished_SIDE_MISSION |
                          Finished_SHOP_PURCHASE | Finished_HERO_EVOLVE | Finished_DAILY_REWARD;
} // namespace Tuto_Step

// The phases at which the story turns; content/lessons has those between them.
namespace Tuto_Phase {
constexpr auto *Opening = "1.1", *Profile = "4.1", *FirstHeroes = "4.2", *FollowScout = "5.15";
constexpr auto *Download = "6.1", *Lobby = "6.2"; // the rest of the game comes, and opens
constexpr auto *StarTakenAlone = "11.6", *FriendJoined = "11.6.4", *StarTakenTogether = "11.7.4";
} // namespace Tuto_Phase

// How far the player is in the tutorial
struct Tuto_Data : DataModelBase {
    int tutor_step = Tuto_Step::NOT_START;
    std::string current_phase; // empty outside the story; forgotten when the program ends
    int selectedNewbieHeroId = 0;
    Reward completeTutoReward;
    FIELDS(Tuto_Data, DataModelBase, tutor_step, current_phase, selectedNewbieHeroId, completeTutoReward)

    static std::shared_ptr<const Tuto_Data> current(); // never null: an empty record if nobody is logged in
    static void setPhase(std::string phase);

    bool IsFinishedTutor(int checkpoint) const { return (tutor_step & checkpoint) == checkpoint; }
    void FinishTutor(int checkpoint) { tutor_step |= checkpoint; }
    bool IsFinishedAllTutor() const { return IsFinishedTutor(Tuto_Step::mandatory); }
};
