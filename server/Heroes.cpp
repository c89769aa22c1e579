/*
 * Carries out what the client asks about its heroes and teams, and puts both into the form that
 * the client reads. An action takes its arguments from the RequestContext, changes the account
 * through it or directly, and leaves its result in context.reply; what isn't allowed ends in a
 * thrown Refusal. The sections at the end only read the account and return lists. Both kinds are
 * entered in tables, which heroTopic hands out. Heroes are named by their id in the account, while
 * hero_id is their kind, the key to the game's tables.
 */
#include "game/core/DatabaseZManager.h"
#include "game/core/DateTimeHelper.h"
#include "game/core/JsonText.h"
#include "game/model/HeroMerge.h"
#include "game/model/Price.h"
#include "game/model/Tuto_Data.h"
#include "game/model/UserHero.h"
#include "game/model/UserHeroHelper.h"
#include "server/Replies.h"
#include "server/Requests.h"

#include <set>

namespace {
// The heroes come back as values in the order of the ids, so that callers can still look at kind,
// level and talents when they work out what is due for them.
std::vector<Account::Hero> takeHeroes(RequestContext& context, const std::vector<int>& ids) {
    std::vector<Account::Hero> taken;
    for (int id : ids) taken.push_back(context.takeHero(id));
    return taken;
}

// Each entry replaces a whole team: a role that is missing or names a hero whom the account
// doesn't have becomes empty. A hero may stand in several teams, but only once in each.
void manageTeam(RequestContext& context) {
    auto& account = context.me();
    List ids;
    Value wanted = context.json("l");
    if (!wanted.is_object()) throw Refusal("[[popup_error]]", "100003");
    for (auto& [key, entry] : wanted.get_object()) {
        auto& source = entry.as_object();
        int id = std::atoi(textAt(source, "user_hero_team_id").value_or("").c_str());
        // The key counts from 0 and the id from 1, so key "2" means team 3.
        if (id == 0) id = std::atoi(std::string(key).c_str()) + 1; // a new team has only its place
        if (id < 1 || id > std::ssize(account.teams)) throw Refusal("[[error_unknown]]");
        Account::Team team;
        std::set<int> members;
        Account::Team::fields([&](std::string_view role, auto member) {
            int hero = std::atoi(textAt(source, role).value_or("").c_str());
            // This leaves only the lambda: the role stays empty, and the next one is looked at.
            if (!account.heroes.contains(hero)) return;
            if (!members.insert(hero).second) throw Refusal("[[error_hero_in_use]]");
            team.*member = hero;
        });
        // Tested after the roles are filled, so a leader who isn't in the account counts as none.
        if (!team.leader) throw Refusal("[[error_no_leader]]");
        account.teams[static_cast<std::size_t>(id) - 1] = team;
        // That the field is there is enough; its value isn't read. If several teams have it, the
        // last one wins.
        if (source.contains("default")) account.defaultTeam = id;
        ids.push_back(id);
    }
    context.reply["user_hero_team_id_list"] = std::move(ids);
}

void lock(RequestContext& context) {
    // Locking comes first, so an id in both lists ends up unlocked.
    for (auto [field, locked] : {std::pair("l", true), {"u", false}})
        for (int id : context.ids(field)) context.hero(id).locked = locked;
}

void summon(RequestContext& context) {
    auto& account = context.me();
    bool isFree = context.number("f") == 1, byTicket = context.number("g") == 1; // for one hero each
    // Whoever pays for ten gets eleven. A free draw or a ticket brings one hero, whatever "m"
    // says.
    int row = context.number("s"), count = context.number("m") == 10 && !isFree && !byTicket ? 11 : 1;
    auto pay = [&context](const Dict& requirement) {
        Dict payment = summonPayment(requirement);
        if (payment.empty()) throw Refusal("[[error_unknown]]"); // what has no price isn't for sale
        context.pay(payment);
    };
    // As long as one place is free, eleven may come.
    if (std::ssize(account.heroes) >= account.hero_limit) throw Refusal("[[popup_reach_hero_limit]]");
    std::vector<int> drawn;
    bool first = false; // the one that a newcomer gets as a gift
    // The row is looked up among the banners first, and among the heroes sold for chips only if no
    // banner has it.
    if (auto banner = Rules::tables().summonPromoDataList.find(row)) {
        std::int64_t now = DateTimeHelper::getCurrentTimeStamp();
        if (!banner->eventValid()) throw Refusal("[[popup_special_summon_timeout]]");
        constexpr int normalBanner = 1;
        if ((isFree || byTicket) && banner->type != normalBanner) throw Refusal("[[error_unknown]]");
        if (isFree) {
            if (now < account.hero_summon_free_ts + Rules::tables().heroSummonFreeInterval)
                throw Refusal("[[error_claimed]]");
            // Has to be read before the next line sets the time: 0 means that the account has
            // never had a free draw.
            first = account.hero_summon_free_ts == 0;
            account.hero_summon_free_ts = now;
        } else if (byTicket) {
            pay(objectAt(context.rules.world(), "summon_ticket"));
        } else {
            auto& combo = objectAt(objectAt(banner->extraDict, "combo"), "10");
            // Eleven heroes cost the banner's price for "10", not eleven times the single one.
            pay(count > 1 ? objectAt(combo, "requirement") : banner->requirementDict);
        }
        drawn =
            context.rules.summon(first ? objectAt(context.rules.world(), "first_summon") : banner->extraDict, count);
    } else {
        // Here nothing is left to luck: the row names the hero, and one comes for the coins and
        // chips paid, even if "m" was 10.
        for (auto& chips : DatabaseZManager::getDataFromDB<SummonChipData>(QueryEnum::GetSummonChipList)) {
            if (chips->hero_summon_id != row) continue;
            if (chips->requirementItemCount <= 0) throw Refusal("[[error_unknown]]");
            context.pay({{"coin", chips->requirementCoin},
                         {"item", {{std::to_string(chips->requirementItemId), chips->requirementItemCount}}}});
            drawn = {chips->hero_id};
        }
    }
    // Nothing drawn also means that neither table knows the row.
    if (drawn.empty()) throw Refusal("[[error_unknown]]");
    account.done["summon"] += static_cast<int>(drawn.size());
    List heroes;
    for (int hero_id : drawn) heroes.push_back({{"hero_id", hero_id}});
    context.reply["reward"] = context.give({{"hero", std::move(heroes)}});
}

void share(RequestContext& context) { // a picture of a new hero
    auto& account = context.me();
    // The letter comes with the first share of the day only, so the count may be raised only after
    // this test.
    if (account.since(account.day, "share") == 0) Rules::addMail(account, objectAt(context.rules.world(), "share"));
    ++account.done["share"];
}

// Never refused, since the client counts on what it has shown: as many units as the coins allow.
void upgrade(RequestContext& context) {
    auto& account = context.me();
    int id = context.number("h");
    auto& hero = context.hero(id);
    auto unit = UserHeroHelper::levelPrice();
    // With 750 coins and units at 100, a wish for 10 becomes 7; a negative wish becomes 0.
    int units = std::clamp(context.number("m"), 0, account.coin / unit.coin);
    account.coin -= units * unit.coin;
    int before = hero.level;
    Rules::train(hero, units * unit.exp());
    account.done["upgrade"] += hero.level - before; // quick taps come in one request
    context.reply["reward"] = Replies::given(account, {}, {id});
}

void sell(RequestContext& context) {
    int coins = 0;
    // A hero whose kind isn't in the tables is taken as well, but adds no coins.
    for (auto& hero : takeHeroes(context, context.ids("h")))
        if (auto definition = Rules::tables().heroDataList.find(hero.hero_id)) coins += definition->sell_price;
    context.reply["reward"] = context.give({{"coin", coins}});
}

// The chips of all heroes are gathered first and given in one go, so the reply holds a single
// reward.
void retire(RequestContext& context) {
    Reward chips;
    for (auto& hero : takeHeroes(context, context.ids("h")))
        if (auto definition = Rules::tables().heroDataList.find(hero.hero_id)) {
            // The grade decides how many chips there are, and the kind decides which: hero_id 1234
            // gives item 201234.
            int count = numberAt(Rules::tables().heroRetireRewardChipCountDict, std::to_string(definition->grade));
            constexpr int chipOfHero = 200000;
            chips.addReward(Reward(Dict{{"item", {{std::to_string(chipOfHero + hero.hero_id), count}}}}));
        }
    context.reply["reward"] = context.give(chips.rewardDict);
}

// The hero changes in place and keeps his id, so teams that name him still find him. Level and exp
// start afresh, the swallow count stays, and the skill is carried over as CreateDummyHero works it
// out.
void evolve(RequestContext& context) {
    auto path = Rules::tables().evolveDataList.find(context.number("v"));
    int id = context.number("h");
    auto& hero = context.hero(id);
    auto definition = Rules::tables().heroDataList.find(hero.hero_id);
    // The path must start at this very kind, or the client could turn any hero into any other.
    if (!path || !definition || path->evolve_from != hero.hero_id) throw Refusal("[[error_unknown]]");
    if (hero.level != definition->max_level) throw Refusal("[[error_short]]");
    context.pay(parseJsonObject(path->requirement));
    // The game's own model computes the new skill, so the old state is copied into a UserHero
    // while the hero still has it.
    UserHero before;
    before.heroData = definition;
    before.swallowCount = hero.swallow_count;
    before.activeSkillLevel = hero.active_skill_level;
    before.activeSkillExp = hero.active_skill_exp;
    auto after = UserHero::CreateDummyHero(path->evolve_into, before, 1, hero.swallow_count);
    hero.active_skill_level = std::max(1, after->activeSkillLevel);
    hero.active_skill_exp = after->activeSkillExp;
    hero.hero_id = path->evolve_into;
    hero.level = 1;
    hero.exp = 0;
    context.me().collected.insert(hero.hero_id);
    context.reply["user_hero"] = Replies::hero(context.me(), id);
}

void swallow(RequestContext& context) {
    auto& tables = Rules::tables();
    int id = context.number("h");
    auto& hero = context.hero(id);
    auto definition = tables.heroDataList.find(hero.hero_id);
    auto eaten = context.ids("s");
    if (std::ranges::count(eaten, id)) throw Refusal("[[error_hero_in_use]]"); // nobody swallows himself
    // One request may climb several steps, but not past the maximum: from 3, with a step of 5 and
    // a maximum of 6, it goes to 6.
    int to = std::min(hero.swallow_count + std::max(1, tables.heroSwallowCountStep), tables.maxSwallowCount());
    if (!definition || to == hero.swallow_count) throw Refusal("[[common_reach_max_lv]]");
    int heroes = 0;
    // Each step on the way has its own price. From 3 to 6, the rows for 4, 5 and 6 are paid, and
    // their numbers of heroes added up.
    for (int step = hero.swallow_count + 1; step <= to; ++step)
        if (auto row = tables.heroSwallowDataList.find(definition->element, step)) {
            context.pay(parseJsonObject(row->requirement));
            heroes += row->swallowRequireGroupQty;
        }
    // The number must match exactly, so no hero is eaten for nothing.
    if (std::ssize(eaten) != heroes) throw Refusal("[[error_short]]");
    for (auto& meal : takeHeroes(context, eaten)) {
        auto kind = tables.heroDataList.find(meal.hero_id);
        if (!kind || !std::ranges::count(definition->swallowRequireGroupList, kind->swallow_group))
            throw Refusal("[[error_short]]");
    }
    if (auto skill = tables.skillDataList.find(definition->active_skill_id)) // it learns from them, too
        Rules::teach(hero, skill->max_level_exp / tables.maxSwallowCount() * (to - hero.swallow_count));
    hero.swallow_count = to;
}

void upgradeSkill(RequestContext& context) {
    int id = context.number("h");
    auto& hero = context.hero(id);
    auto definition = Rules::tables().heroDataList.find(hero.hero_id);
    auto skill = definition ? Rules::tables().skillDataList.find(definition->active_skill_id) : nullptr;
    if (!skill || hero.active_skill_level >= skill->max_level) throw Refusal("[[common_reach_max_lv]]");
    // The row is chosen by the level that the skill has now, so it holds the price of the next
    // one.
    auto rows = DatabaseZManager::getDataFromDB<HeroSkillLevel>(
        QueryEnum::GetHeroSkillLevelByMaxLv_MaxLvExp_Lv,
        {skill->max_level, skill->max_level_exp, hero.active_skill_level});
    constexpr int expOfBook = 100;
    int books = 0;
    Value given = context.json("g");
    if (!rows.empty() && given.is_object())
        for (auto& [id, quantity] : convertedMap(objectAt(given.get_object(), "item"))) books += quantity;
    // A row with 300 exp asks for 3 books. Whether there is a row is tested first, since rows[0]
    // is read right after.
    if (rows.empty() || books < rows[0]->exp / expOfBook) throw Refusal("[[error_short]]");
    context.pay({{"coin", rows[0]->coin}, {"item", objectAt(given.get_object(), "item")}});
    ++hero.active_skill_level;
    context.reply["i"] = {{"uh", Replies::heroes(context.me(), {id})}}; // the client asks for all, and this one changed
}

// Gives the new hero the level and talents that MergedHero works out from those taken, the same
// model that the game has. A hero of unknown kind adds nothing.
void becomeWhatWasPromised(Account::Hero& hero, const HeroData& definition, const std::vector<Account::Hero>& taken) {
    // The materials get bare pointers to the definitions, so kinds holds on to these until the
    // merging is done.
    std::vector<HeroDataPtr> kinds;
    std::vector<MergeMaterial> materials;
    for (auto& from : taken) {
        kinds.push_back(Rules::tables().heroDataList.find(from.hero_id));
        if (!kinds.back()) continue;
        auto& material = materials.emplace_back(kinds.back().get(), from.level, from.exp, from.slots);
        for (auto& [slot, talent] : from.talents) material.talents.emplace_back(talent.id, talent.level);
    }
    auto merged = MergedHero::of(definition, materials);
    hero.level = merged.level;
    hero.slots = merged.talentSlots;
    hero.talents.clear();
    // Talents are numbered anew from 1 without gaps. The size is read before the entry is made, so
    // the first one gets 1.
    for (auto [id, level] : merged.talents) hero.talents[static_cast<int>(hero.talents.size()) + 1] = {id, level};
}

void merge(RequestContext& context) {
    auto& account = context.me();
    for (auto& recipe : DatabaseZManager::getDataFromDB<HeroMergeData>(QueryEnum::GetHeroMergeList)) {
        if (recipe->hero_merge_id != context.number("m")) continue;
        context.pay(parseJsonObject(recipe->requirement));
        auto taken = takeHeroes(context, context.ids("h"));
        std::ptrdiff_t needed = 0;
        // Each kind must be there often enough, and below the total must fit as well. For two of
        // one kind and one of another, exactly three heroes will do, so no stranger is lost among
        // them.
        for (auto [hero_id, quantity] : recipe->requireHeroes) {
            needed += quantity;
            if (std::ranges::count(taken, hero_id, &Account::Hero::hero_id) < quantity)
                throw Refusal("[[error_short]]");
        }
        auto definition = Rules::tables().heroDataList.find(recipe->hero_id);
        if (!definition || needed == 0 || std::ssize(taken) != needed) throw Refusal("[[error_short]]");
        // Comes after all refusals, as the new hero's id is needed to fill him in and to reply.
        int id = context.rules.addHero(account, recipe->hero_id);
        becomeWhatWasPromised(account.heroes[id], *definition, taken);
        account.tutor_step |= Tuto_Step::Finished_HERO_MERGE;
        context.reply["user_hero"] = Replies::hero(account, id);
        return;
    }
    throw Refusal("[[error_unknown]]");
}

Value owned(const Rules&, Account& account, const Dict& wanted) {
    auto& ids = listAt(wanted, "user_hero_id_list");
    // An empty list of ids asks for all heroes.
    return ids.empty() ? Replies::allHeroes(account) : Replies::heroes(account, convertedList<int>(ids));
}

Value teams(const Rules&, Account& account, const Dict&) {
    List list;
    for (std::size_t i = 0; i < account.teams.size(); ++i) {
        // Numbered from 1, as manageTeam expects the ids back.
        Dict team{{"user_hero_team_id", i + 1}};
        Account::Team::fields([&](std::string_view role, auto member) {
            int hero = account.teams[i].*member;
            // An empty role is sent as null rather than 0.
            team[role] = hero ? Value(hero) : Value();
        });
        list.push_back(std::move(team));
    }
    return list;
}

// Kinds, not heroes: evolve adds the new kind and leaves the old one in, so the collection also
// shows what the account no longer has.
Value collection(const Rules&, Account& account, const Dict&) {
    List list;
    for (int id : account.collected) list.push_back({{"hero_id", id}});
    return list;
}

// The functions above can't be seen outside this file, so a new action is reached only once it has
// an entry here.
constexpr Topic::Action actions[] = {{"h", "t", manageTeam}, {"h", "l", lock},    {"h", "c", summon},
                                     {"h", "u", upgrade},    {"h", "s", sell},    {"h", "d", retire},
                                     {"h", "e", evolve},     {"h", "w", swallow}, {"h", "k", upgradeSkill},
                                     {"h", "m", merge},      {"h", "f", share}};
constexpr Topic::Section sections[] = {{"uh", owned}, {"ut", teams}, {"uc", collection}};
} // namespace

Topic heroTopic() {
    return {actions, sections};
}
