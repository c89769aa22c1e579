/*
 * Runs a mission from its start to its prize and reports the player's progress. start() checks,
 * charges and fills account.mission; goOn() sells another try in it; finish() closes it and keeps
 * the outcome in account.missionEnds, from which repeated calls and drawPrize() are answered.
 * Limits by day and week rest on counters in account.done, which start() and win() raise and
 * since() reads for a period. The sections at the end turn this state into lists for the client.
 */
#include "game/core/DateTimeHelper.h"
#include "game/core/JsonText.h"
#include "game/model/ThemeBonus.h"
#include "game/model/ThemeHelper.h"
#include "server/Giant.h"
#include "server/Replies.h"
#include "server/Requests.h"
#include "server/Tasks.h"

namespace {
bool isWorldBoss(const MapData& map) {
    auto theme = Rules::tables().themeList.find(map.theme_id);
    return theme && theme->missionThemeType == MissionThemeType::WorldBoss;
}
constexpr int bossFightsADay = 3;

// Newcomers have a land of their own for some days, and a few games a day in it.
constexpr int newcomerGamesADay = 3;
// Counted from the moment the account was made, not from midnight. Any theme that isn't Newbie
// gets 14 days here, so ask isForNewcomers() first.
std::int64_t newcomerEnd(const Account& account, const Theme& theme) {
    int days = theme.missionThemeType == MissionThemeType::Newbie ? 7 : 14;
    return account.create_ts + days * DateTimeHelper::day;
}
bool isForNewcomers(const Theme& theme) {
    return theme.missionThemeType == MissionThemeType::Newbie || theme.missionThemeType == MissionThemeType::Junior;
}
// The key in account.done under which start() counts the games of a theme, for isUsedUp() and
// themes() to read.
std::string gamesOf(int theme_id) {
    return "theme_" + std::to_string(theme_id);
}
// Either limit is enough: three games started today, or the newcomer's days being over. Other
// themes are never used up. As start() does the counting, a game that was lost or left counts as
// well.
bool isUsedUp(const Account& account, const MapData& map) {
    auto theme = Rules::tables().themeList.find(map.theme_id);
    if (!theme || !isForNewcomers(*theme)) return false;
    return account.since(account.day, gamesOf(map.theme_id)) >= newcomerGamesADay ||
           newcomerEnd(account, *theme) < DateTimeHelper::getCurrentTimeStamp();
}

// Lands with a key are open to whom it opened them, others at their times.
bool isOpen(const RequestContext& context, int theme_id) {
    auto theme = Rules::tables().themeList.find(theme_id);
    if (!theme || theme->missionThemeType == MissionThemeType::None) return true; // the story's own
    // With a key only the player's own end time matters; the dates of the theme itself are checked
    // in unlockTheme(), when the key is bought.
    if (theme->needsKey()) {
        auto& opened = context.account->unlockedThemes;
        auto until = opened.find(theme_id);
        return until != opened.end() && until->second > DateTimeHelper::getCurrentTimeStamp();
    }
    if (theme->missionThemeType != MissionThemeType::Special) return Theme::isMissionThemeValid(*theme);
    SpecialMission special(objectAt(objectAt(context.rules.world(), "sections"), "ts"));
    // The index of the theme in the special list. What must be valid is the theme that GetTheme()
    // gives for this index, not the entry found above.
    auto place = std::ranges::find(special.theme_id_list, theme_id) - special.theme_id_list.begin();
    auto today = special.GetTheme(static_cast<std::size_t>(place));
    return today && Theme::isMissionThemeValid(*today);
}

// The tower's floors count anew each week.
std::string climbsOf(int map_id) {
    // win() raises this counter and winsOfThemes() reads the week's share of it. The total of all
    // time is kept apart, in account.wins.
    return "floor_" + std::to_string(map_id);
}

// Points into the list of the rules, so it is not to be kept beyond them. Null if no helper has
// this id; start() then sends the team without a friend.
const Dict* helperOf(const Rules& rules, int account_id) {
    for (auto& helper : rules.list("helpers"))
        if (numberAt(helper.as_object(), "account_id") == account_id) return &helper.get_object();
    return nullptr;
}

// What a quick win lets the player choose from, until he has
std::vector<Reward> chestsOf(const Account::MissionEnd& end) {
    // Empty if the turn limit was missed, if the map is unknown or has no such rewards, or once
    // openChest() has cleared the mark.
    auto map = Rules::tables().mapList.find(end.map_id);
    return map && numberAt(end.told, "turn_limit_reward") == 1 ? map->challengeRewardList : std::vector<Reward>();
}
// Clearing the mark is what keeps a chest from being opened twice, by letter or by drawPrize(). A
// repeated finish() then reports 0 for it too. The caller makes sure that chests isn't empty,
// since the pick is an index into it.
std::size_t openChest(Rules& rules, Account::MissionEnd& end, const std::vector<Reward>& chests) {
    end.told["turn_limit_reward"] = 0;
    return rules.pick(chests.size());
}
// Whose program or connection ended before he could choose finds a prize in a letter when he sets out again.
void sendChests(Rules& rules, Account& account) {
    for (auto& [id, end] : account.missionEnds)
        if (auto chests = chestsOf(end); !chests.empty())
            Rules::addMail(account, {{"title", "[[message_chest_title]]"},
                                     {"content", "[[message_chest_content]]"},
                                     {"reward", chests[openChest(rules, end, chests)].rewardDict}});
}

void start(RequestContext& context) {
    auto& account = context.me();
    int map_id = context.number("m"), team = context.number("h");
    auto map = Rules::tables().mapList.find(map_id);
    // A start that was lost on its way and is asked for again comes too late once another device plays.
    auto asked = ObjectExtensions::ToInt64(Value(context.text("ts")));
    // An equal or later time passes, and the new mission then takes the place of the running one.
    if (account.mission.running && asked < account.mission.asked_ts) throw Refusal("[[error_unknown]]");
    Dict stage = context.rules.missionData(map_id);
    // Teams are numbered from 1, hence the - 1 where they are used below. This check has to come
    // before that.
    if (!map || stage.empty() || team < 1 || team > std::ssize(account.teams)) throw Refusal("[[error_unknown]]");
    // A copy, because the energy in it is changed below and the table must stay as it is.
    Dict price = map->mapRequirement.requirementDict;
    // Each map named here must have been won at least once.
    for (auto& before : listAt(price, "map"))
        if (!account.wins.contains(ObjectExtensions::ToInt(before))) throw Refusal("[[error_stage_locked]]");
    if (!isOpen(context, map->theme_id)) throw Refusal("[[theme_closed]]");
    if (isUsedUp(account, *map)) throw Refusal("[[error_tomorrow]]");
    if (isWorldBoss(*map) && account.since(account.day, "boss") >= bossFightsADay) throw Refusal("[[error_tomorrow]]");
    price["energy"] = ThemeHelper::energyCost(numberAt(price, "energy"), map->theme_id);
    // Comes after the checks above, so a start that they refuse costs nothing, and before the
    // changes to the account below.
    context.pay(price);

    Dict heroes;
    Account::Team::fields([&](std::string_view role, auto member) {
        // An empty place in the team is sent as null under its role rather than left out.
        Dict hero = Replies::hero(account, account.teams[static_cast<std::size_t>(team) - 1].*member);
        heroes[role] = hero.empty() ? Value() : Value(std::move(hero));
    });
    heroes["friend"] = nullptr;
    context.reply["friend_status"] = 0;
    if (auto* settings = helperOf(context.rules, context.number("f"))) {
        Dict helper = Replies::helper(account, *settings);
        heroes["friend"] = helper["leader"];
        context.reply["friend_status"] = helper["friend_status"];
    }

    // Only now, when the start can't be refused by the checks any more. Afterwards drawPrize()
    // finds no chest for the earlier missions, as their prizes are in letters.
    sendChests(context.rules, account);
    // Replaces the whole record, so what isn't named here, such as continues and heroes, falls
    // back to its default and nothing of the last mission stays.
    account.mission = {.id = account.newId(), .map_id = map_id, .asked_ts = asked, .running = true};
    // The heroes are noted by id at the start, so a team changed during the mission makes no
    // difference to who learns in whatHeroesLearn(). The friend isn't among them.
    auto& own = account.teams[static_cast<std::size_t>(team) - 1];
    for (int hero : {own.leader, own.member_1, own.member_2, own.member_3})
        if (hero != 0) account.mission.heroes.push_back(hero);
    account.last_map_id = map_id;
    account.done[gamesOf(map->theme_id)] += 1;
    if (isWorldBoss(*map)) account.done["boss"] += 1;
    context.reply["user_game_id"] = account.mission.id;
    context.reply["enemy_skill_list"] = Rules::enemySkills();
    // These two are read from the stage before it is moved into the reply below.
    context.reply["district_coin_pool"] = stage.at("district_coin_pool");
    context.reply["map_reward"] = stage.at("map_reward");
    context.reply["map_data"] = std::move(stage);
    context.reply["user_team"] = std::move(heroes);
    // A negative price means that this map can't be continued: the client gets null, and goOn()
    // refuses. Otherwise this is the price of the first time.
    context.reply["continue_requirement"] =
        map->continueReuireCredits < 0 ? Value() : Value{{"credit", map->continueReuireCredits}};
}

// The damage that the client counted, as its statistics have it
std::int64_t damageIn(const RequestContext& context) {
    // The statistics are JSON sent as text, with the number as text inside: {"cumulative_damage":
    // {"v": "1200"}} gives 1200. A missing, unreadable or negative number gives 0.
    auto text = textAt(objectAt(parseJsonObject(context.text("s")), "cumulative_damage"), "v");
    return text ? std::max(0LL, std::atoll(text->c_str())) : 0;
}

// Coins and things count twice while the player has bought that, however many of it run.
Dict withBuffs(const Account& account, Dict bundle) {
    auto now = DateTimeHelper::getCurrentTimeStamp();
    // One buff that hasn't ended is enough, and a second adds nothing.
    if (std::ranges::none_of(account.buffs, [now](auto& buff) { return now < buff.second; })) return bundle;
    // Only the kinds that count twice are copied to again, which is then added once: 100 coins
    // become 200, while other kinds stay as they were.
    Reward all(std::move(bundle)), again;
    for (auto kind : {Reward::kCoin, Reward::kItem})
        if (auto* found = all.rewardDict.if_contains(kind)) again.rewardDict[kind] = *found;
    all.addReward(again);
    return all.rewardDict;
}

// Who was there learns something about his skill, while there is something to learn.
Dict whatHeroesLearn(const Account& account) {
    constexpr int aMission = 5;
    Dict learned;
    // Passes over heroes that the player no longer has, those without a known skill, and those
    // whose skill is at its highest level.
    for (int id : account.mission.heroes) {
        auto hero = account.heroes.find(id);
        auto definition =
            hero == account.heroes.end() ? nullptr : Rules::tables().heroDataList.find(hero->second.hero_id);
        auto skill = definition ? Rules::tables().skillDataList.find(definition->active_skill_id) : nullptr;
        if (skill && hero->second.active_skill_level < skill->max_level) learned[std::to_string(id)] = aMission;
    }
    return learned;
}

void win(RequestContext& context, const MapData& map, Account::MissionEnd& end) {
    auto& account = context.me();
    int turns = context.number("l");
    // A map with a turn limit of 0 has none, so a win there is never quick and brings no chest.
    bool quick = map.turn_limit > 0 && turns <= map.turn_limit;
    int reached = 0;
    bool goals[Tasks::goalsOfStage] = {true, quick, account.mission.continues == 0};
    // insert() tells whether a goal is new, so reached counts only those met for the first time. A
    // slow first win without continuing gives 2; a quick one later adds 1, though it meets all
    // three.
    for (int goal = 1; goal <= Tasks::goalsOfStage; ++goal)
        if (goals[goal - 1]) reached += account.stageBonuses.insert(Tasks::goalOfStage(map.map_id, goal)).second;
    ++account.wins[map.map_id];
    account.done[climbsOf(map.map_id)] += 1;
    account.done["win"] += 1;
    end.won = true;
    end.bundle = withBuffs(account, parseJsonObject(context.text("r")));
    end.bundle["hero_active_skill_exp"] = whatHeroesLearn(account);
    // Granted here once. The bundle and the heroes are kept in end, so finish() can build the same
    // reply again without giving anything a second time.
    end.heroes = context.rules.grant(account, end.bundle);
    end.told["turn_limit_reward"] = quick ? 1 : 0;
    end.told["completed_achievement_count"] = reached;
}

// Never refused: a client that won asks until it is answered, also after a restart.
void finish(RequestContext& context) {
    auto& account = context.me();
    int id = context.number("g"), map_id = context.number("m");
    auto map = Rules::tables().mapList.find(map_id);
    // What a client gets for a mission that isn't known or no longer remembered.
    context.reply = {{"reward", nullptr}, {"turn_limit_reward", 0}, {"completed_achievement_count", 0}};
    // True for the first call only, as running is cleared at once. A repeated call skips to the
    // stored end below.
    if (map && account.mission.running && account.mission.id == id && account.mission.map_id == map_id) {
        account.mission.running = false;
        auto& end = account.missionEnds[id];
        end.map_id = map_id;
        if (isWorldBoss(*map)) {
            // Damage to the boss counts whether the mission was won or lost.
            end.told["world_boss_progress"] = damageIn(context);
            Giant(context.rules).hit(account, damageIn(context), DateTimeHelper::getCurrentTimeStamp());
        }
        // Of a lost mission only the statistics tell.
        account.done["chest"] += std::max(0, numberAt(parseJsonObject(context.text("s")), "chest_open"));
        if (context.number("w") == 1) win(context, *map, end);
        // An end dropped here can't be answered again, but no earlier chest is lost with it, since
        // start() has already sent those by letter.
        constexpr std::size_t remembered = 5;
        while (account.missionEnds.size() > remembered) account.missionEnds.erase(account.missionEnds.begin());
    }
    auto known = account.missionEnds.find(id);
    if (known == account.missionEnds.end()) return;
    // Overwrites the defaults set above, and adds world_boss_progress where there is one.
    for (auto& [key, value] : known->second.told) context.reply[key] = value;
    if (known->second.won)
        context.reply["reward"] = Replies::given(account, known->second.bundle, known->second.heroes);
}

// Once for each mission that kept its turn limit
void drawPrize(RequestContext& context) {
    auto end = context.me().missionEnds.find(context.number("g"));
    auto chests = end == context.me().missionEnds.end() ? std::vector<Reward>() : chestsOf(end->second);
    // The same refusal for an unknown mission, a missed turn limit and a chest that is already
    // open.
    if (chests.empty()) throw Refusal("[[error_unknown]]");
    // chests is a copy made beforehand, so it still holds the prizes after openChest() has cleared
    // the mark.
    auto drawn = openChest(context.rules, end->second, chests);
    context.reply["drawn"] = drawn;
    Dict given = context.give(chests[static_cast<std::size_t>(drawn)].rewardDict);
    given["user_info"] = Replies::user(context.me()); // the client asks for nothing else
    context.reply["reward"] = std::move(given);
}

void goOn(RequestContext& context) {
    auto& account = context.me();
    auto map = Rules::tables().mapList.find(account.mission.map_id);
    if (!map || map->continueReuireCredits < 0 || !account.mission.running || account.mission.id != context.number("g"))
        throw Refusal("[[error_unknown]]");
    // Works with the count at the time of the call: the first call gives the price to pay now, the
    // one after the increment the next. With a base of 10 that is 10, then 20, then 30. A continue
    // also costs the goal for winning without one in win().
    auto price = [&] { return map->continueReuireCredits * (account.mission.continues + 1); }; // each costs more
    context.pay({{"credit", price()}});
    ++account.mission.continues;
    context.reply["continue_requirement"] = {{"credit", price()}};
}

void unlockTheme(RequestContext& context) {
    int theme_id = context.number("m");
    auto theme = Rules::tables().themeList.find(theme_id);
    Dict price = theme ? parseJsonObject(theme->unlock_requirement) : Dict();
    // Catches an unknown theme as well as one that isn't for sale, so theme isn't null from here
    // on.
    if (price.empty()) throw Refusal("[[error_unknown]]");
    if (!Theme::isMissionThemeValid(*theme)) throw Refusal("[[theme_closed]]");
    context.pay(price);
    auto& end = context.me().unlockedThemes[theme_id]; // another key adds to what is left
    // A first key finds 0 and so runs from now, as does one bought after the last has ended. With
    // 1 hour left and a duration of 24 the land stays open for 25.
    end = std::max(end, DateTimeHelper::getCurrentTimeStamp()) + theme->unlock_duration;
}

Value status(const Rules&, Account& account, const Dict&) {
    // Without a running mission there is still one entry, with id 0 and status 1.
    bool running = account.mission.running;
    return List{{{"user_game_id", running ? account.mission.id : 0}, {"status", running ? 0 : 1}}};
}

Value explored(const Rules&, Account& account, const Dict&) {
    List list;
    // Any map that was won counts as explored; the others are left out.
    for (auto& [map, wins] : account.wins) list.push_back({{"map_id", map}, {"exploration", 1}});
    return list;
}

Value completed(const Rules&, Account& account, const Dict&) {
    List maps;
    for (auto& [map, wins] : account.wins) maps.push_back(map);
    return List{{{"progress", std::move(maps)}}};
}

Value winsOfThemes(const Rules&, Account& account, const Dict& wanted) {
    // Has two modes. Without themes it lists all maps won, with their totals and no end. With
    // themes it lists those themes' maps with the wins of this week, and when the week ends. A map
    // won ten times, twice this week, shows 10 or 2; one not won this week is still listed, with
    // 0.
    auto themes = convertedList<int>(listAt(wanted, "t"));
    List list;
    for (auto& [id, wins] : account.wins)
        if (auto map = Rules::tables().mapList.find(id);
            map && (themes.empty() || std::ranges::count(themes, map->theme_id)))
            list.push_back({{"map_id", id},
                            {"map_finish_count", themes.empty() ? wins : account.since(account.week, climbsOf(id))}});
    return {{"end_ts", themes.empty() ? 0 : Rules::nextWeek(DateTimeHelper::getCurrentTimeStamp())},
            {"progress_list", std::move(list)}};
}

Value themes(const Rules&, Account& account, const Dict& wanted) {
    auto ids = convertedList<int>(listAt(wanted, "t")); // none: all
    List list;
    for (auto& theme : Rules::tables().themeList)
        if (ids.empty() || std::ranges::count(ids, theme->theme_id)) {
            bool newcomers = isForNewcomers(*theme);
            // A 0 for the end and the limit goes to themes that aren't for newcomers. The count is
            // there for all, as start() counts the games of each theme.
            list.push_back({{"theme_id", theme->theme_id},
                            {"since_create_end_ts", newcomers ? newcomerEnd(account, *theme) : 0},
                            {"game_limit_daily", newcomers ? newcomerGamesADay : 0},
                            {"game_count_daily", account.since(account.day, gamesOf(theme->theme_id))}});
        }
    return list;
}

Value themeBonuses(const Rules& rules, Account&, const Dict&) {
    return rules.themeBonuses();
}

Value unlockedThemes(const Rules&, Account& account, const Dict&) {
    return toValue(account.unlockedThemes);
}

// A world boss goes by the id of its theme.
Dict worldBoss(const Theme& theme) {
    return {{"world_boss_id", theme.theme_id},
            {"title", theme.name},
            {"description", "[[common_world_boss_desc]]"},
            {"theme_id", theme.theme_id},
            {"valid_from", theme.valid_from},
            {"valid_to", theme.valid_to}};
}

Value worldBosses(const Rules&, Account&, const Dict&) {
    List list;
    for (auto& theme : Rules::tables().themeList)
        if (theme->missionThemeType == MissionThemeType::WorldBoss && Theme::isMissionThemeValid(*theme))
            list.push_back(worldBoss(*theme));
    return list;
}

Value worldBossInfo(const Rules& rules, Account& account, const Dict& wanted) {
    auto theme = Rules::tables().themeList.find(numberAt(wanted, "w"));
    if (!theme) return {{"world_boss_id", nullptr}};
    Giant giant(rules);
    auto now = DateTimeHelper::getCurrentTimeStamp();
    auto list = [](const Giant::Ranking& ranking) {
        List rows;
        // The rank is the place in the list: rows.size() is read before the row is added, so the
        // first gets 1. Rank and progress are sent as text.
        for (auto& [score, name] : ranking)
            rows.push_back(
                {{"rank", std::to_string(rows.size() + 1)}, {"name", name}, {"progress", std::to_string(score)}});
        return rows;
    };
    auto world = giant.ranking(account, false, now);
    int rank = Giant::rankOf(account, world);
    Dict info = worldBoss(*theme);
    info["game_limit_daily"] = bossFightsADay;
    info["game_count_daily"] = account.since(account.day, "boss");
    info["rank_progress_list"] = list(world);
    info["friend_rank_progress_list"] = list(giant.ranking(account, true, now));
    // A rank of 0 means that the player isn't in the ranking, shown as a dash.
    info["rank"] = rank ? std::to_string(rank) : "-";
    info["progress"] = std::to_string(account.bossDamage);
    info["reward_list"] = objectAt(rules.world(), "world_boss_rewards");
    return info;
}

constexpr Topic::Action actions[] = {
    {"g", "s", start}, {"g", "e", finish}, {"g", "r", goOn}, {"g", "c", drawPrize}, {"g", "u", unlockTheme}};
constexpr Topic::Section sections[] = {{"ug", status},       {"mp", explored},    {"tp", completed},
                                       {"am", winsOfThemes}, {"utl", themes},     {"uu", unlockedThemes},
                                       {"tb", themeBonuses}, {"wb", worldBosses}, {"uwb", worldBossInfo}};
} // namespace

Topic missionTopic() {
    return {actions, sections};
}
