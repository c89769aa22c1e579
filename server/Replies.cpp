/*
 * Turns an account into the objects and lists that the client reads, and leaves the account as it
 * is. Small builders feed the larger ones: the owner's view of a hero starts from the one that
 * others see, and the reply to a reward joins balances, stacks and heroes. What goes out is the
 * state at the moment of the call, so a change to the account has to come before it. Strengths and
 * skills are worked out from the static tables, which must be loaded by then.
 */
#include "server/Replies.h"

#include "game/core/DatabaseZManager.h"
#include "game/core/DateTimeHelper.h"
#include "game/core/JsonText.h"
#include "game/model/UserHeroHelper.h"
#include "server/Sky.h"
#include "server/Tasks.h"

#include <boost/json/serialize.hpp>

#include <cmath>

using boost::json::serialize;

namespace {
// Each row below the hero's level adds its change to max_countdown, so rows that shorten the wait
// are negative. From 10, with -1 for levels 1 and 2, a skill at level 3 gets 10 - 1 - 1 = 8; a
// min_countdown of 9 would lift that to 9.
int skillCountdown(const SkillData& skill, int level) {
    int countdown = skill.max_countdown;
    for (auto& row : DatabaseZManager::getDataFromDB<HeroSkillLevel>(QueryEnum::GetHeroSkillLevelByMaxLv_MaxLvExp,
                                                                     {skill.max_level, skill.max_level_exp}))
        if (row->level < level) countdown += row->skillCountdown;
    return std::max(skill.min_countdown, countdown);
}

// A talent that the table doesn't know gives an empty object, which still takes up its slot in the
// hero's talents. The type lies within the JSON text of the row and becomes null if the text
// doesn't name one.
Dict talentEntry(const Account::Talent& talent) {
    auto row = Rules::tables().heroTalentDataList.find(talent.id);
    if (!row) return {};
    return {{"talent_id", talent.id},
            {"talent_type", parseJsonObject(row->extra)["talent_type"]},
            {"args", row->argsAt(talent.level)},
            {"level", talent.level}};
}

// An account keeps one stack per item, so the item's id also serves as the id of the stack.
Dict stack(const Item& item, int quantity) {
    return {{"user_item_id", item.item_id},
            {"item_id", item.item_id},
            {"item_type", item.type},
            {"qty", quantity},
            {"extra", nullptr}};
}
} // namespace

Dict Replies::user(const Account& account) {
    auto level = Rules::levelOf(account);
    Dict buffs;
    // Buffs that have ended aren't left out; end_ts alone tells them from running ones.
    for (auto& [name, end] : account.buffs) buffs[name] = {{"end_ts", end}, {"rate", 2}};
    // Null unless stars are being gathered; both ids below are then sent as 0.
    auto* star = account.extraction ? &*account.extraction : nullptr;
    return {{"account_id", account.id},
            {"name", account.name},
            {"credit", account.credit},
            {"coin", account.coin},
            {"level", account.level},
            {"exp", account.exp},
            {"level_up_exp", level.exp},
            {"energy", account.energy},
            {"max_energy", level.base_energy},
            {"energy_refill_ts", account.energy_refill_ts},
            {"power", account.power},
            {"max_power", Rules::maxPower},
            {"power_refill_ts", account.power_refill_ts},
            {"gender", account.gender},
            {"zodiac", account.zodiac},
            {"hero_limit", account.hero_limit},
            {"friend_limit", account.friend_limit},
            {"language", account.language},
            {"referral_code", std::to_string(Rules::firstReferralCode + account.id)},
            {"referral_count", account.referral_count},
            {"referred", account.referred ? 1 : 0},
            {"last_constellation_id", star ? star->constellation : 0},
            {"last_star_id", star ? star->star : 0},
            {"last_map_id", account.last_map_id},
            {"facebook_id", account.facebookId},
            {"password", account.passwordHash.empty() ? 0 : 1},
            {"tutor_complete", account.tutor_complete ? 1 : 0},
            {"tutor_step", account.tutor_step},
            {"payment_amount", account.total("pay")},
            {"payment_count", account.total("payments")},
            {"goddess_mission_complete",
             account.claimedGoddessMissions.size() == Rules::tables().goddessMissionDataList.size() ? 1 : 0},
            {"create_ts", account.create_ts},
            {"payment", account.total("payments") > 0 ? 1 : 0},
            {"hero_summon_free_ts", account.hero_summon_free_ts},
            {"default_hero_team_id", account.defaultTeam},
            {"theme_reward_buff", std::move(buffs)}};
}

List Replies::items(const Account& account) {
    List list;
    // Paying lowers a quantity without erasing the entry, so a used up stack stays in this list
    // with 0.
    for (auto [id, quantity] : account.items)
        if (auto item = Rules::tables().itemList.find(id)) list.push_back(stack(*item, quantity));
    return list;
}

// Only the ids in wanted count, not its quantities: the reply tells what the account owns now. For
// a bundle with 5 of an ordinary item, granted to somebody who had 3, it says 8. An item he has no
// entry for is listed with 0, as happens with chests, which are opened when they are granted.
List Replies::items(const Account& account, const Dict& wanted) {
    List list;
    for (auto& [id, quantity] : convertedMap(wanted)) {
        auto owned = account.items.find(id);
        auto item = Rules::tables().itemList.find(id);
        if (item) list.push_back(stack(*item, owned == account.items.end() ? 0 : owned->second));
    }
    return list;
}

// Strengths are without what swallowing adds: the client adds that itself.
Dict Replies::lentHero(const Account::Hero& hero) {
    auto& tables = Rules::tables();
    auto definition = tables.heroDataList.find(hero.hero_id);
    if (!definition) return {};
    auto strength = UserHeroHelper::CalculateAttribute(*definition, hero.level);
    auto skill = tables.skillDataList.find(definition->active_skill_id);
    auto leader = tables.skillDataList.find(definition->leader_skill_id);
    // Slots become text keys, and the whole object goes out as JSON text within the JSON, not as a
    // nested object.
    Dict talents;
    for (auto& [slot, talent] : hero.talents) talents[std::to_string(slot)] = talentEntry(talent);
    Dict made{{"hero_id", hero.hero_id},
              {"level", hero.level},
              {"attack", strength.atk},
              {"hp", strength.hp},
              {"critical", definition->base_critical},
              {"critical_chance", definition->base_critical_chance},
              {"active_skill_level", skill ? hero.active_skill_level : 0},
              {"active_skill_countdown", skill ? skillCountdown(*skill, hero.active_skill_level) : 0},
              {"swallow_count", hero.swallow_count},
              {"damage_rate", 1},
              {"defense_rate", 1},
              {"slot", hero.slots},
              {"talent", serialize(talents)}};
    // The keys for the two skills are absent, not null, for a hero whose skill isn't in the table.
    if (leader) made["leader_skill"] = {{"extra", leader->extra}};
    if (skill)
        made["active_skill"] = {{"name", skill->name}, {"description", skill->description}, {"extra", skill->extra}};
    return made;
}

namespace {
// The stars help heroes of the player's sign.
double starBonus(const Account& account, int hero_id) {
    // The first entry for the player's sign decides. Its bonus is a fraction on top of 1, so 0.2
    // gives a factor of 1.2.
    for (auto& entry : listAt(Rules::tables().heroAttributeBonusDict, std::to_string(hero_id)))
        if (numberAt(objectAt(entry.as_object(), "requirement"), "zodiac") == account.zodiac)
            return 1 + entry.at("bonus").to_number<double>();
    return 1;
}
} // namespace

// Adds to the lent view what concerns the owner alone. An id that he doesn't own gives an empty
// object, and heroes() relies on that to skip it.
Dict Replies::hero(const Account& account, int id) {
    auto found = account.heroes.find(id);
    if (found == account.heroes.end()) return {};
    Dict made = lentHero(found->second);
    // The fields are missing if the hero table doesn't know the hero, hence the check. Rounding
    // keeps them whole: 101 with a factor of 1.2 is 121.2 and goes out as 121.
    for (auto* strength : {"hp", "attack"})
        if (auto* value = made.if_contains(strength))
            *value = std::llround(value->to_number<double>() * starBonus(account, found->second.hero_id));
    made["user_hero_id"] = id;
    made["exp"] = found->second.exp;
    made["active_skill_exp"] = found->second.active_skill_exp;
    made["lock"] = found->second.locked ? 1 : 0;
    List teams;
    // Teams are numbered from 1 for the client. A hero in the first and the third team gets the
    // text "[1,3]", one in no team "[]".
    for (std::size_t i = 0; i < account.teams.size(); ++i) {
        auto& team = account.teams[i];
        for (int member : {team.leader, team.member_1, team.member_2, team.member_3})
            if (member == id) teams.push_back(std::int64_t(i) + 1);
    }
    made["team"] = serialize(teams);
    return made;
}

List Replies::heroes(const Account& account, const std::vector<int>& ids) {
    List list;
    for (int id : ids)
        if (auto made = hero(account, id); !made.empty()) list.push_back(std::move(made));
    return list;
}

List Replies::allHeroes(const Account& account) {
    std::vector<int> ids;
    for (auto& [id, hero] : account.heroes) ids.push_back(id);
    return heroes(account, ids);
}

// The settings must hold "hero", "name" and "level", since at() throws without them. The other
// fields may be absent.
Dict Replies::helper(const Account& account, const Dict& settings) {
    int id = numberAt(settings, "account_id");
    Account::Hero leader;
    fromValue(settings.at("hero"), leader);
    // Without a "seen" the id spreads the helpers over time: id 1234 gives 34 minutes, and the one
    // added below makes it 35 minutes ago. That one also keeps a 0 from meaning this very second.
    int minutes = settings.contains("seen") ? numberAt(settings, "seen") : id % 100;
    auto friendship = account.friends.find(id);
    return {{"account_id", id},
            {"last_active_ts", DateTimeHelper::getCurrentTimeStamp() - 60 * (minutes + 1)},
            {"name", settings.at("name")},
            {"level", settings.at("level")},
            {"friend_status", friendship == account.friends.end() ? 0 : friendship->second.status},
            {"leader", lentHero(leader)}};
}

// To be called after the bundle was granted. heroList holds the ids that Rules::grant() returned,
// because the bundle itself names just the kinds of heroes and not the ids that the new ones got.
Dict Replies::given(const Account& account, const Dict& bundle, const std::vector<int>& heroList) {
    return {{"reward", bundle},
            {"user_info", user(account)},
            {"user_item_list", items(account, objectAt(bundle, "item"))},
            {"user_hero_list", heroes(account, heroList)}};
}

Dict Replies::notice(const Rules& rules, const Account& account) {
    constexpr int knowsFriendsStars = 1 << 6; // in the tutorial; until then the client shows no invitations to them
    // A read letter never lights the dot; an unread one of type 3 does so once its bit in
    // tutor_step is set.
    bool mail = std::ranges::any_of(account.mails, [&](auto& mail) {
        return !mail.read && (mail.type != 3 || (account.tutor_step & knowsFriendsStars) != 0);
    });
    bool request = std::ranges::any_of(account.friends, [](auto& entry) { return entry.second.status == 3; });
    // The cheap tests stand first, so the search through the friends' stars runs only if its
    // result can matter.
    bool star = (account.tutor_step & knowsFriendsStars) != 0 && !account.extraction && // who gathers one can't help
                !Sky(rules).friendsStars(account, true, DateTimeHelper::getCurrentTimeStamp()).empty();
    // Lit by a mission that is finished but not claimed: with 1, 2 and 3 finished and 1 and 2
    // claimed, it is the 3.
    auto goddess = rules.finishedGoddessMissions(account);
    bool goddessReward =
        std::ranges::any_of(goddess, [&](int mission) { return !account.claimedGoddessMissions.contains(mission); });
    // "g" is no flag but the id of the goddess mission in progress, 0 when all are finished. "q"
    // stands for two things, the daily tasks and the payment bonuses.
    return {{"m", mail ? 1 : 0},
            {"a", Tasks::anyReward(rules, account, "achievements") ? 1 : 0},
            {"q", Tasks::anyReward(rules, account, "daily_tasks") || Tasks::anyPaymentBonus(rules, account) ? 1 : 0},
            {"w", Tasks::anyReward(rules, account, "weekly_tasks") ? 1 : 0},
            {"n", Tasks::anyReward(rules, account, "newbie_tasks") ? 1 : 0},
            {"c", star ? 1 : 0},
            {"f", request ? 1 : 0},
            {"g", rules.currentGoddessMission(account)},
            {"ug", goddessReward ? 1 : 0}};
}
