#pragma once
#include "engine/data/Value.h"
#include "game/model/HeroData.h"
#include "game/model/Item.h"

#include <map>
#include <optional>
#include <utility>
#include <vector>

// Everything the game hands out: amounts, items and heroes by kind. Reading a malformed amount throws.
struct Reward {
    static constexpr std::string_view kCredit = "credit", kCoin = "coin", kExp = "exp", kEnergy = "energy",
                                      kPower = "power", kFriendLimit = "friend_limit", kHeroLimit = "hero_limit",
                                      kItem = "item", kHero = "hero", kMergeHero = "merge_hero",
                                      kHeroActiveSkillExp = "hero_active_skill_exp",
                                      kThemeRewardBuff = "theme_reward_buff";

    Dict rewardDict;
    FIELDS(Reward, NoFields, rewardDict)

    Reward() = default;
    explicit Reward(Dict rewardDict) : rewardDict(std::move(rewardDict)) {}
    explicit Reward(const Value& value) : rewardDict(value.is_object() ? value.get_object() : Dict()) {}

    std::optional<int> TryGetCredit() const { return amount(kCredit); }
    std::optional<int> TryGetCoin() const { return amount(kCoin); }
    std::optional<int> TryGetExp() const { return amount(kExp); }
    std::optional<int> TryGetEnergy() const { return amount(kEnergy); }
    std::optional<int> TryGetPower() const { return amount(kPower); }
    std::optional<int> TryGetFriendLimit() const { return amount(kFriendLimit); }
    std::optional<int> TryGetHeroLimit() const { return amount(kHeroLimit); }
    // In the order of the reward; empty if there are none. Unknown ids are logged and passed over.
    std::vector<std::pair<ItemPtr, int>> TryGetItem() const;
    std::vector<HeroDataPtr> TryGetHero() const;
    List TryGetMergeHero() const;
    std::map<int, int> TryGetHeroActiveSkill() const; // owned hero → experience

    void addReward(const Reward& reward);
    bool ContainMultipleRewards() const;

private:
    std::optional<int> amount(std::string_view kind) const;
};
