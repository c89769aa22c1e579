/*
 * Changes accounts by the rules of the game: how they start, what time brings them, what they pay,
 * win and learn; it also puts together the stages. The lists of the server come from the JSON
 * world that the constructor loads, the rest from static tables and the database. An account gets
 * its first belongings from begin(), and pass() then brings it up to a given moment. Rewards run
 * through grant(), which calls the functions for levels, heroes and skills. Chests, summons and
 * talents draw from one shared random generator.
 */
#include "server/Rules.h"

#include "game/core/DatabaseZManager.h"
#include "game/core/DateTimeHelper.h"
#include "game/core/InfoController.h"
#include "game/core/JsonText.h"
#include "game/core/WholeFile.h"
#include "game/model/Price.h"
#include "game/model/ThemeBonus.h"
#include "game/model/UserHero.h"
#include "server/Giant.h"
#include "server/PageAddress.h"
#include "server/Sky.h"
#include "server/Tasks.h"

#include <boost/json/parse.hpp>
#include <boost/json/serialize.hpp>

#include <limits>
#include <tuple>

namespace {
// Enemies and their skills, as the missions need them
struct EnemyRow : DataModelBase {
    int enemy_id = 0, element = 0, hp = 0, attack = 0, critical = 0, passive_skill = 0, countdown = 0, level = 0,
        display_size = 0;
    float defense = 0, critical_chance = 0;
    // complete() walks through this list to copy a row, so a field that isn't named here doesn't
    // reach the stage.
    FIELDS(EnemyRow, DataModelBase, enemy_id, element, hp, attack, critical, passive_skill, countdown, level,
           display_size, defense, critical_chance)
};
struct EnemySkillRow : DataModelBase {
    int enemy_skill_id = 0, type = 0;
    std::string name, description, weakness, extra;
    FIELDS(EnemySkillRow, DataModelBase, enemy_skill_id, type, name, description, weakness, extra)
};

// An enemy of a stage: its row of the enemy table, and what the stage says otherwise
void complete(Dict& enemy, const std::map<int, std::shared_ptr<const EnemyRow>>& rows) {
    auto row = rows.find(numberAt(enemy, "enemy_id"));
    if (row == rows.end()) return;
    // Three layers, each overriding the one before: these defaults, the row of the table, the
    // stage's own entries. With an hp of 500 in the table and 800 in the stage, the enemy has 800.
    Dict whole{{"swallow_count", 0},
               {"damage_rate", 1},
               {"defense_rate", 1},
               {"drop_reward", nullptr},
               {"skill_pool", nullptr}};
    EnemyRow::fields([&](std::string_view name, auto member) { whole[name] = toValue((*row->second).*member); });
    for (auto& [key, value] : enemy) whole[key] = value;
    enemy = std::move(whole);
}

// A period that is known goes on: the device's clock was wrong for a while.
void begin(Account::Period& period, std::int64_t number, const Account& account) {
    if (period.number == number) return;
    // The account's totals go on growing, so what was done in the period has to be written down
    // before he leaves it.
    for (auto& [kind, total] : account.done)
        if (int since = account.since(period, kind)) period.done[kind] = since;
    // Has to be taken before the exchange below replaces the period and its number.
    bool back = number < period.number;
    // The history is taken out first, so the period that is stored below doesn't carry a copy of
    // it inside.
    auto last = std::exchange(period.last, {});
    last.push_back(std::exchange(period, {number, account.done, {}, {}, {}}));
    auto known = std::ranges::find(last, number, &Account::Period::number);
    // Whoever was in it before an earlier one had a clock that was ahead then: it begins only now.
    if (back && std::any_of(known, last.end(), [&](auto& later) { return later.number < number; })) {
        // With 9, 5 and 12 behind him, a return to 9 finds the 5 after it. The old 9 is dropped,
        // and the new one starts from the present totals with nothing claimed. The iterator is
        // invalid after the erase and must be set again.
        last.erase(known);
        known = last.end();
    }
    // Going forward, the start is moved down by what was done earlier: with a total of 50 now and
    // 7 done then, before becomes 43, and those 7 still count. What was claimed is kept both ways,
    // so no reward can be claimed a second time.
    if (known != last.end()) {
        period.claimed = std::move(known->claimed);
        if (back) { // whatever was done and claimed with the clock ahead belongs to it
            period.before = std::move(known->before);
            for (auto later = known + 1; later != last.end(); ++later)
                period.claimed.insert(later->claimed.begin(), later->claimed.end());
        } else // as he left it
            for (auto& [kind, since] : known->done) period.before[kind] -= since;
        last.erase(known);
    }
    constexpr std::size_t remembered = 4;
    // A call adds at most one period, so dropping the oldest one is enough to keep the limit.
    if (last.size() > remembered) last.erase(last.begin());
    period.last = std::move(last);
}
} // namespace

Rules::Rules(const std::filesystem::path& content) : _content(content) {
    _world = boost::json::parse(readWholeFile(content / "server.json").value_or("")).as_object();
    auto* promotions = _world.at("sections").as_object().if_contains("pr");
    if (!promotions) return;
    for (auto& promotion : promotions->as_array()) {
        // The field is JSON stored as text, so it is parsed, changed and written back as text.
        // Promotions that name no page stay as they are.
        Dict extra = parseJsonObject(textAt(promotion.as_object(), "extra").value_or(""));
        auto page = textAt(extra, "url");
        if (!page) continue;
        extra["url"] = addressOf(*page);
        promotion.as_object()["extra"] = boost::json::serialize(extra);
    }
}

std::string Rules::addressOf(std::string_view page) const {
    // The pages lie in a directory beside the content, not within it.
    return pageAddress(_content.parent_path() / "pages" / page);
}

void Rules::turnBonuses(std::int64_t now) {
    // Both lists are built anew from the world's entries, so this can be repeated. It has to be,
    // as time goes on, because the windows depend on now.
    _themeBonuses.clear();
    ThemeBonusList bonuses; // the cost of a stage depends on them
    for (auto& entry : list("theme_bonuses")) {
        Dict bonus = entry.as_object();
        auto window = Tasks::windowOf(bonus, now);
        bonus["valid_from"] = DateTimeHelper::textFromTimeStamp(window.from);
        bonus["valid_to"] = DateTimeHelper::textFromTimeStamp(window.to);
        // Must come before the entry is moved into _themeBonuses below.
        bonuses.push_back(std::make_shared<ThemeBonus>(bonus));
        _themeBonuses.push_back(std::move(bonus));
    }
    InfoController::GetInstance().setInstanceInfo(std::move(bonuses));
}

// The pointer leads into the world's own data and is null if no entry has the id.
const Dict* Rules::entry(std::string_view name, int id) const {
    for (auto& entry : list(name))
        if (numberAt(entry.as_object(), "id") == id) return &entry.get_object();
    return nullptr;
}

// --- Accounts

void Rules::begin(Account& account) const {
    // Having a hero is the mark of an account that has begun, so calling this again changes
    // nothing for it.
    if (!account.heroes.empty()) return;
    fromValue(objectAt(_world, "first_purse"), account);
    for (auto& start : list("first_heroes")) {
        int id = account.newId();
        fromValue(start, account.heroes[id]);
        account.collected.insert(account.heroes[id].hero_id);
    }
    // Fills the places in the order of the map. With fewer than four heroes the last places keep
    // their default.
    auto hero = account.heroes.begin();
    Account::Team team;
    for (int* place : {&team.leader, &team.member_1, &team.member_2, &team.member_3})
        if (hero != account.heroes.end()) *place = (hero++)->first;
    account.teams.assign(5, {.leader = team.leader}); // who isn't in the first one can be merged
    account.teams.front() = team;
    for (auto& letter : list("letters")) addMail(account, letter.as_object());
    addMail(account, objectAt(_world, "welcome"));
    // A helper without a friend_status stays a stranger. One with status 2 becomes a friend in
    // pass(), a minute after the account was created at the earliest.
    for (auto& helper : list("helpers"))
        if (int status = numberAt(helper.as_object(), "friend_status"))
            account.friends[numberAt(helper.as_object(), "account_id")] = {status, account.create_ts};
}

int Rules::addMail(Account& account, const Dict& mail) {
    // The id and the time are set after the fields were read, so they win over whatever the letter
    // itself says.
    auto& added = account.mails.emplace_back();
    fromValue(mail, added);
    added.id = account.newId();
    added.sent = DateTimeHelper::getCurrentTimeStamp();
    return added.id;
}

std::int64_t Rules::dayOf(std::int64_t now) {
    // A positive offset lets the day begin earlier. With 3600 and days of 86400 seconds, day 1
    // begins at 82800, since 82800 + 3600 = 86400.
    return (now + tables().timestampOffsetDailyReset) / DateTimeHelper::day;
}

std::int64_t Rules::nextDay(std::int64_t now) {
    return (dayOf(now) + 1) * DateTimeHelper::day - tables().timestampOffsetDailyReset;
}

std::int64_t Rules::nextWeek(std::int64_t now) {
    // The weekday is taken from the number of the game's day, not from the clock, so it changes at
    // the reset too. A weekday of 7 adds nothing to the next reset, a 1 adds six days.
    return nextDay(now) + (7 - DateTimeHelper::dayOfWeek(dayOf(now) * DateTimeHelper::day)) * DateTimeHelper::day;
}

void Rules::pass(Account& account, std::int64_t now) const {
    account.visit_ts = now;
    if (account.create_ts < firstDate) account.create_ts = now; // he began before the date was known
    // The device's clock was ahead, and somebody put it back: whatever waits counts from now on.
    for (auto* since :
         {&account.energy_refill_ts, &account.power_refill_ts, &account.last_bonus_ts, &account.hero_summon_free_ts})
        *since = std::min(*since, now);
    // This one may lie ahead, but by no more than one pause.
    account.sideMission.assign_ts = std::min(account.sideMission.assign_ts, now + sideMissionPause);
    account.mission.asked_ts = std::min(account.mission.asked_ts, now);
    if (auto& extraction = account.extraction; extraction && extraction->start > now) {
        // Start, end and arrivals move by the same amount, so the duration stays. A start of 1000
        // and an end of 1600 become 900 and 1500 if it is 900 now.
        auto ahead = extraction->start - now;
        extraction->start = now;
        extraction->end -= ahead;
        for (auto& arrival : extraction->coming) arrival.at -= ahead;
    }
    // At least 1, because it is a divisor below.
    int every = std::max(1, tables().autoRefillTime), amount = tables().autoRefillAmount;
    for (auto [balance, most, since] :
         {std::tuple(&account.energy, levelOf(account).base_energy, &account.energy_refill_ts),
          {&account.power, maxPower, &account.power_refill_ts}}) {
        // Not negative, since the times were limited to now above. With a step every 300 seconds,
        // 1000 seconds make 3 steps; the time moves on by 900, and the other 100 count towards the
        // next step.
        std::int64_t steps = (now - *since) / every;
        // While the balance is full no waiting time is saved up. A balance above the limit, from a
        // reward for example, is left alone.
        if (*balance >= most)
            *since = now;
        else if (steps > 0) {
            *balance = static_cast<int>(std::min<std::int64_t>(most, *balance + steps * amount));
            *since += steps * every;
        }
    }
    std::int64_t day = dayOf(now);
    ::begin(account.day, day, account);
    ::begin(account.week, (day + 3) / 7, account); // weeks begin on Mondays, 1970 on a Thursday
    // A subscription whose product is no longer in the list brings nothing.
    for (auto& [id, subscription] : account.subscriptions)
        if (auto* product = entry("payment_products", id)) deliver(account, *product, subscription, now);
    // An event is a period as well, with the start of its window as the number, so a new window
    // begins a new count.
    for (auto& event : list("events"))
        ::begin(account.events[numberAt(event.as_object(), "event_id")], Tasks::windowOf(event.as_object(), now).from,
                account);
    // Who was invited has thought about it for a while, and comes when there is a place.
    constexpr int aMinute = 60;
    // Counted once and then raised with each acceptance, so the limit holds within the loop: with
    // 29 friends, a limit of 30 and two who wait, one gets in.
    auto friends = std::ranges::count_if(account.friends, [](auto& entry) { return entry.second.status == 1; });
    for (auto& [id, friendship] : account.friends) {
        friendship.since = std::min(friendship.since, now);
        if (friendship.status != 2 || now - friendship.since < aMinute || friends >= account.friend_limit) continue;
        friendship.status = 1;
        ++friends;
    }
    Sky(*this).pass(account, now);
    Giant(*this).pass(account, now);
}

// A letter for each day that was paid for, also for those on which the player didn't come
void Rules::deliver(Account& account, const Dict& product, Account::Subscription& subscription, std::int64_t now) {
    std::int64_t today = dayOf(now);
    // The day is the last one that was delivered. A new subscription starts at yesterday, so
    // today's letter comes at once.
    if (!subscription.day) subscription.day = today - 1;
    if (auto ahead = subscription.day - today; ahead > 0) { // somebody put the clock back
        subscription.day = today;
        // The end moves back by as many days as the last delivery did, so the number of letters
        // still to come doesn't change.
        subscription.end -= ahead * DateTimeHelper::day;
    }
    // The day on which the subscription ends brings no letter. With 100 delivered, today 103 and
    // an end on day 103, the letters for 101 and 102 are added.
    for (auto last = std::min(today, dayOf(subscription.end) - 1); subscription.day < last;) {
        ++subscription.day;
        addMail(account, {{"title", textAt(product, "name").value_or("")},
                          {"content", "[[message_subscription]]"},
                          {"reward", objectAt(objectAt(objectAt(product, "extra"), "subscription"), "reward")}});
        // addMail() stamps the present time, so a late letter is dated back to its own day: the
        // one for 101 by two days if today is 103.
        account.mails.back().sent -= (today - subscription.day) * DateTimeHelper::day;
    }
}

Level Rules::levelOf(const Account& account) {
    auto rows = DatabaseZManager::getDataFromDB<Level>(QueryEnum::GetLevelDetail, {account.level});
    // A level without a row gives a default Level, so callers needn't check.
    return rows.empty() ? Level() : *rows[0];
}

void Rules::gainExp(Account& account, int exp) {
    account.exp += exp;
    // One gain can bring several levels, and the need is read again for each. With 250 exp and
    // needs of 100 and 120, two levels are gained and 30 remain. A need of 0 ends the climb, and
    // exp goes on gathering.
    for (int needed = levelOf(account).exp; needed > 0 && account.exp >= needed; needed = levelOf(account).exp) {
        account.exp -= needed;
        ++account.level;
        account.energy = std::max(account.energy, levelOf(account).base_energy); // a full meal for every level
    }
}

// --- Heroes

int Rules::addHero(Account& account, int hero_id) {
    // Returns the id of the new hero within the account, which is not its hero_id: the same hero
    // can be owned several times.
    int id = account.newId();
    auto& hero = account.heroes[id];
    hero.hero_id = hero_id;
    account.collected.insert(hero_id);
    // Rare heroes come with a talent of their own.
    auto definition = tables().heroDataList.find(hero_id);
    auto& talents = tables().heroTalentDataList;
    if (definition && definition->rarity >= 4 && !talents.empty()) {
        std::vector<int> weights; // the better ones are rarer
        for (auto& talent : talents) {
            auto entries = parseJsonObject(talent->extra); // who strikes with his own element anyway needn't join in
            bool idle = textAt(entries, "talent_type") == "Attack_When_OtherElementBlock" &&
                        numberAt(objectAt(entries, "args"), "element") == definition->element;
            // A weight of 0 rules the talent out. Otherwise a rate of 1 weighs 5 and a rate of 5
            // weighs 1; higher rates stay at 1, so they remain possible.
            weights.push_back(idle ? 0 : std::max(1, 6 - talent->rate));
        }
        std::discrete_distribution<std::size_t> pick(weights.begin(), weights.end());
        hero.slots = 1;
        hero.talents[1].id = talents[pick(_chance)]->hero_talent_id;
    }
    return id;
}

void Rules::train(Account::Hero& hero, int exp) {
    auto definition = tables().heroDataList.find(hero.hero_id);
    if (!definition) return;
    hero.exp += exp;
    // The exp of a hero counts within the present level, so each step takes off what the level
    // cost. If the exp doesn't suffice or the table has no row, the rest is kept for the next
    // time.
    while (hero.level < definition->max_level) {
        auto row = tables().heroLevelDataList.find(definition->exp_type, hero.level);
        if (!row || hero.exp < row->exp) return;
        hero.exp -= row->exp;
        ++hero.level;
    }
    // Reached only at the highest level, where left over exp is dropped.
    hero.exp = 0;
}

void Rules::teach(Account::Hero& hero, int exp) {
    auto definition = tables().heroDataList.find(hero.hero_id);
    auto skill = definition ? tables().skillDataList.find(definition->active_skill_id) : nullptr;
    if (!skill) return;
    // Takes the exp gathered so far together with the new one and gives back the level and the
    // rest, so both have to be stored.
    auto learned =
        UserHero::calculateActiveSkillProperties(*skill, hero.active_skill_level, hero.active_skill_exp + exp);
    hero.active_skill_level = learned.level;
    hero.active_skill_exp = learned.exp;
}

std::vector<int> Rules::summon(const Dict& extra, int count) {
    std::vector<int> pool, drawn;
    std::vector<double> weights;
    for (auto& entry : listAt(extra, "display_hero")) {
        int hero_id = numberAt(entry.as_object(), "hero_id");
        auto hero = tables().heroDataList.find(hero_id);
        // Skipped before either list grows, because the index drawn from the weights has to fit
        // the pool.
        if (!hero) continue;
        pool.push_back(hero_id);
        // The weights are for each hero and relative, not percentages. With one hero each of
        // rarity 5, 4 and 3 the chances are 3, 10 and 22 out of 35. Heroes aren't taken out of the
        // pool, so one can be drawn repeatedly.
        weights.push_back(hero->rarity >= 5 ? 3 : hero->rarity == 4 ? 10 : 22);
    }
    std::discrete_distribution<std::size_t> pick(weights.begin(), weights.end());
    while (!pool.empty() && std::ssize(drawn) < count) drawn.push_back(pool[pick(_chance)]);
    // Some banners promise a rare hero among eleven.
    auto isRare = [](int hero_id) { return tables().heroDataList.find(hero_id)->rarity >= 4; };
    bool promised = count > 1 && numberAt(extra, "forceGold") != 0;
    // If no rare one was drawn, the last hero is replaced by the first rare one of the pool. A
    // pool without any leaves the draw as it is.
    if (promised && std::ranges::none_of(drawn, isRare))
        if (auto rare = std::ranges::find_if(pool, isRare); rare != pool.end()) drawn.back() = *rare;
    return drawn;
}

int Rules::heroOf(int rarity) { // out of a chest
    std::vector<int> pool;
    for (auto& hero : tables().heroDataList)
        if (hero->rarity == rarity) pool.push_back(hero->hero_id);
    // For a rarity without heroes the pool is empty, and at() throws.
    return pool.at(std::uniform_int_distribution<std::size_t>(0, pool.size() - 1)(_chance));
}

// --- Prices and rewards

bool Rules::pay(Account& account, const Dict& price, int times) {
    Price sum = Price::of(price).times(times);
    // Everything is checked before anything is taken, so a failed payment leaves the account
    // unchanged. A times below 1 is refused, as a negative price would add to the balances.
    if (times < 1 || !sum.lacking({account.credit, account.coin, account.energy, account.power, account.items}).empty())
        return false;
    account.credit -= sum.credit;
    account.coin -= sum.coin;
    account.energy -= sum.energy;
    account.power -= sum.power;
    for (auto [id, quantity] : sum.items) account.items[id] -= quantity;
    // Counts credit alone; the other balances don't enter this total.
    account.done["spend"] += sum.credit;
    return true;
}

std::vector<int> Rules::grant(Account& account, const Dict& reward, int times) {
    for (auto [key, balance, most] : {std::tuple("credit", &account.credit, std::numeric_limits<int>::max()),
                                      {"coin", &account.coin, std::numeric_limits<int>::max()},
                                      {"energy", &account.energy, tables().maxEnergy},
                                      {"power", &account.power, std::numeric_limits<int>::max()},
                                      {"friend_limit", &account.friend_limit, tables().maxFriendLimit},
                                      {"hero_limit", &account.hero_limit, tables().maxHeroLimit}}) {
        // Added up in 64 bits, so a large reward stops at the limit instead of overflowing.
        // Whoever is above the limit already keeps what he has: 150 energy with a limit of 100 and
        // a reward of 10 stay 150. Negative amounts count as 0.
        std::int64_t sum = *balance + std::int64_t(std::max(0, numberAt(reward, key))) * times;
        *balance = std::max(*balance, static_cast<int>(std::min<std::int64_t>(most, sum)));
    }
    // The bundle's energy was added before this, so a level gained here only fills up what is
    // still lacking.
    gainExp(account, std::max(0, numberAt(reward, "exp")) * times);
    std::vector<int> heroes;
    for (auto& [id, quantity] : convertedMap(objectAt(reward, "item"))) {
        auto item = tables().itemList.find(id);
        int many = std::max(0, quantity) * times;
        // Chests don't enter the items: each is opened at once, and its subtype is the rarity of
        // the hero inside. An item that the table doesn't know is stored like an ordinary one.
        if (item && item->itemType() == Item::ItemType::Chest)
            for (int opened = 0; opened < many; ++opened) heroes.push_back(addHero(account, heroOf(item->subtype)));
        else
            account.items[id] += many;
    }
    for (auto& [id, exp] : convertedMap(objectAt(reward, "hero_active_skill_exp")))
        if (auto hero = account.heroes.find(id); hero != account.heroes.end()) {
            teach(hero->second, exp);
            // The hero isn't new, but its id is returned as well, so that the reply shows its
            // changed skill.
            heroes.push_back(id);
        }
    if (auto& buff = objectAt(reward, "theme_reward_buff"); !buff.empty()) {
        std::int64_t begin = DateTimeHelper::getCurrentTimeStamp(); // two at once would double no more than one
        for (auto& [key, end] : account.buffs) begin = std::max(begin, end);
        // Starts when the last buff of any key ends: if it is 1000 now, another one ends at 1600
        // and the period is 300, this one ends at 1900.
        account.buffs[textAt(buff, "key").value_or("")] = begin + numberAt(buff, "period");
    }
    std::vector<int> hero_ids;
    for (auto& hero : listAt(reward, "hero")) hero_ids.push_back(numberAt(hero.as_object(), "hero_id"));
    // A "zodiac" in place of an id stands for the hero that belongs to the player's sign.
    for (auto& hero : listAt(reward, "merge_hero"))
        hero_ids.push_back(hero.at("merge_hero_id") == "zodiac"
                               ? numberAt(tables().zodiacHeroDict, std::to_string(account.zodiac))
                               : numberAt(hero.as_object(), "merge_hero_id"));
    // Counts times down, so it has to stay the last step that uses it.
    while (times-- > 0)
        for (int hero_id : hero_ids)
            if (tables().heroDataList.find(hero_id)) heroes.push_back(addHero(account, hero_id));
    return heroes;
}

// --- Missions

Dict Rules::missionData(int map_id) const {
    auto text = readWholeFile(_content / "stages" / (std::to_string(map_id) + ".json"));
    // No file means an empty object, which callers can tell from a stage; a file with damaged JSON
    // throws.
    if (!text) return {};
    Value parsed = boost::json::parse(*text);
    Dict& stage = parsed.as_object();

    // Read once and kept by id, because every enemy of the stage is looked up in it.
    std::map<int, std::shared_ptr<const EnemyRow>> rows;
    for (auto& row : DatabaseZManager::getDataFromDB<EnemyRow>(QueryEnum::GetEnemyList)) rows[row->enemy_id] = row;
    Dict link;
    auto ground = [](const char* picture, int x, int y) {
        return Dict{{"asset_key", picture}, {"centerX", x}, {"centerY", y}};
    };
    for (auto& [id, entry] : stage.at("district").as_object()) {
        auto& district = entry.as_object();
        district["ground"] = ground("A01_meadow", 200, 184);
        // Neighbours name each other, so a way is seen from both ends, and only the end with the
        // smaller text adds it. Texts are compared, not numbers: districts 9 and 10 give "10|9".
        for (auto& neighbour : district.at("neighbour").as_array())
            if (std::string other = ObjectExtensions::ToText(neighbour); std::string(id) < other)
                link[std::string(id) + "|" + other] = {{"ground", ground("A01_way", 156, 103)}};
        if (auto* enemies = district.if_contains("enemy"))
            for (auto& [position, enemy] : enemies->as_object()) complete(enemy.as_object(), rows);
        // The minions lie one level deeper than the enemies, each under "_v" in its pool entry.
        if (auto* minions = district.if_contains("boss_minion_pool"))
            for (auto& minion : minions->at("pool").as_array()) complete(minion.at("_v").as_object(), rows);
    }
    stage["link"] = std::move(link);
    // The stage is a reference into parsed, so without the move the whole tree would be copied.
    return std::move(stage);
}

Dict Rules::enemySkills() {
    Dict all;
    for (auto& row : DatabaseZManager::getDataFromDB<EnemySkillRow>(QueryEnum::GetEnemySkillList))
        all[std::to_string(row->enemy_skill_id)] = {{"name", row->name},
                                                    {"type", row->type},
                                                    {"extra", row->extra},
                                                    {"description", row->description},
                                                    {"weakness", row->weakness}};
    return all;
}

std::vector<int> Rules::finishedGoddessMissions(const Account& account) const {
    std::vector<int> finished;
    for (auto& mission : tables().goddessMissionDataList) {
        auto& stages = list("goddess_missions");
        // The number finished so far is also the index of the next stage, as missions and stages
        // are paired by position. The first stage that isn't won ends the search: with stages 11,
        // 12 and 13 and wins in 11 and 13, one mission is finished.
        auto place = static_cast<std::size_t>(finished.size());
        if (place >= stages.size() || !account.wins.contains(ObjectExtensions::ToInt(stages[place]))) break;
        finished.push_back(mission->goddess_mission_id);
    }
    return finished;
}

int Rules::currentGoddessMission(const Account& account) const {
    auto& missions = tables().goddessMissionDataList;
    // The finished missions are the first ones of the table without a gap, so their number is the
    // index of the next.
    auto done = finishedGoddessMissions(account).size();
    return done < missions.size() ? missions[done]->goddess_mission_id : 0;
}
