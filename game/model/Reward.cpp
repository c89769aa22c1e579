/*
 * Reads a reward by kind and adds one to another. The getters look into rewardDict at each call
 * and keep no converted copy, so they see what addReward changed. Adding works in three ways:
 * amounts are summed, items and skill experience are summed key by key, and lists of heroes are
 * joined.
 */
#include "game/model/Reward.h"

#include "engine/base/Log.h"
#include "game/model/Entries.h"
#include "game/model/LocalSettingData.h"

// No value means that the kind is absent, which differs from a given amount of 0.
std::optional<int> Reward::amount(std::string_view kind) const {
    auto* value = rewardDict.if_contains(kind);
    return value ? std::optional(ObjectExtensions::ToInt(*value)) : std::nullopt;
}

std::vector<std::pair<ItemPtr, int>> Reward::TryGetItem() const {
    return LocalSettingData::current()->itemsOf(objectAt(rewardDict, kItem));
}

std::vector<HeroDataPtr> Reward::TryGetHero() const {
    auto settings = LocalSettingData::current();
    std::vector<HeroDataPtr> heroes;
    for (auto& entry : listAt(rewardDict, kHero)) {
        int hero_id = 0;
        // An entry that is no object keeps id 0 and goes through the same lookup as the others.
        if (entry.is_object()) readOptional(entry.get_object(), "hero_id", hero_id);
        if (auto hero = settings->heroDataList.find(hero_id))
            heroes.push_back(std::move(hero));
        else
            logError("Hero {} not found", hero_id);
    }
    return heroes;
}

List Reward::TryGetMergeHero() const {
    return listAt(rewardDict, kMergeHero);
}

std::map<int, int> Reward::TryGetHeroActiveSkill() const {
    return convertedMap(objectAt(rewardDict, kHeroActiveSkillExp));
}

void Reward::addReward(const Reward& reward) {
    auto addAmount = [](Dict& sums, std::string_view key, const Value& value) {
        // A key that is new here takes the value as it stands. Conversion to int starts with the
        // second one: 100 and 50 give 150.
        if (auto* sum = sums.if_contains(key))
            *sum = ObjectExtensions::ToInt(*sum) + ObjectExtensions::ToInt(value);
        else
            sums.emplace(key, value);
    };
    const Dict added = reward.rewardDict; // a copy: a bundle may be added to itself
    for (auto kind : {kCredit, kCoin, kExp, kEnergy, kPower, kFriendLimit, kHeroLimit})
        if (auto* value = added.if_contains(kind)) addAmount(rewardDict, kind, *value);
    // {"1001": 2} and {"1001": 3, "1002": 1} give {"1001": 5, "1002": 1}.
    for (auto kind : {kItem, kHeroActiveSkillExp})
        if (auto* value = added.if_contains(kind); value && value->is_object()) {
            auto& sums = rewardDict[kind];
            // operator[] has just made a null if the kind was absent, and get_object() below needs
            // an object.
            if (!sums.is_object()) sums.emplace_object();
            for (auto& [key, more] : value->get_object()) addAmount(sums.get_object(), key, more);
        }
    for (auto kind : {kHero, kMergeHero})
        if (auto* value = added.if_contains(kind); value && value->is_array()) {
            auto& all = rewardDict[kind];
            if (!all.is_array()) all.emplace_array();
            // Entries are appended without a look for duplicates, so the same hero given twice
            // stays twice.
            all.get_array().insert(all.get_array().end(), value->get_array().begin(), value->get_array().end());
        }
}

bool Reward::ContainMultipleRewards() const {
    // Counts kinds and entries, not quantities: ten pieces of a single item are one reward, two
    // different items are several.
    return rewardDict.size() > 1 || objectAt(rewardDict, kItem).size() > 1 || listAt(rewardDict, kHero).size() > 1 ||
           listAt(rewardDict, kMergeHero).size() > 1;
}
