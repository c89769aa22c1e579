#pragma once
#include "game/core/TimeWindow.h"
#include "game/rewards/Claim.h"
#include "game/rewards/ClaimEntry.h"

// What runs for a limited time, and what there is to do in it

enum class EventType { Collection = 1, Payment, Mission, Spend };
ENUMERATORS(EventType, Collection, Payment, Mission, Spend)

struct EventTaskData {
    int event_id = 0, event_task_id = 0;
    std::string name, description; // localisation keys
    Dict requirementDict;          // {"item": {id: how many a trade takes}}
    int claim_limit = 0, claim_count = 0;
    Reward reward;
    std::optional<Dict> incompleteRedirectDict;
    int step = 0, progress = 0;
    bool completed = false;

    EventTaskData(const Dict& source, int event_id, int event_task_id);
    bool IsClaimed() const { return claim_count != 0 && claim_count == claim_limit; }
    ClaimEntry entry(EventType type) const; // as a line of its event
};

// The event whose task the player followed: he finds it again, even if the way back led him home.
struct FollowedEvent {
    int event_id = 0;
};

struct UserEventData {
    int id = 0, type = 0, order = 0;
    std::string name, description; // localisation keys
    std::string bannerAssetKey;
    TimeWindow window;
    std::vector<EventTaskData> eventTaskList;

    explicit UserEventData(const Dict& source);
    EventTaskData* task(int id); // null if there is none
    bool IsValid() const { return window.isOpenNow(); }
};

using UserEventList = std::vector<UserEventData>;
Request<UserEventList> ActionGetEventList();
Request<Claim> ActionClaimEventReward(int event_id, int task_id);

// How long an event lasts, in the player's language; empty if that needn't be said
std::string eventTimeText(std::int64_t secondsLeft);
