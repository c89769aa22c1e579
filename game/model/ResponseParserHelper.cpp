/*
 * Files what replies bring into the info cache and a few helpers that keep their own data. A table
 * ties the keys of a section to the function that applies it and says whether it replaces the
 * known data, is merged record by record, or counts as whole only at login. handleLoginUserData
 * walks the full table, update leaves out the login sections, and heroes outside a login go
 * through updateUserHeroes. AnswerOrder is asked before known data gives way, and errors are
 * caught per section and, in parsed lists, per entry.
 */
#include "game/model/ResponseParserHelper.h"

#include "engine/base/Log.h"
#include "game/core/InfoController.h"
#include "game/core/UserDefaultZManager.h"
#include "game/model/DailyRecords.h"
#include "game/model/Entries.h"
#include "game/model/HeroCollection.h"
#include "game/model/NotificationZManager.h"
#include "game/model/Promotion.h"
#include "game/model/ShopProduct.h"
#include "game/model/ThemeBonus.h"
#include "game/model/Tuto_Data.h"
#include "game/model/User.h"
#include "game/model/UserGameStatus.h"
#include "game/model/UserItem.h"
#include "game/model/UserTheme.h"
#include "game/net/AnswerOrder.h"

#include <algorithm>
#include <unordered_map>

namespace {
// Stops a std::exception here, so that the caller goes on with the next entry or section. What the
// action did before it threw stays done.
template <class Action> void guarded(std::string_view what, Action&& action) {
    try {
        action();
    } catch (const std::exception& error) {
        logError("{} is malformed: {}", what, error.what());
    }
}

template <class Record> using Records = std::vector<std::shared_ptr<const Record>>;

template <class Record> std::shared_ptr<const Record> make(const Dict& source) {
    return std::make_shared<const Record>(source);
}

// One record for each entry of a list; a malformed one doesn't take the others along.
template <class Record, class Make = decltype(&make<Record>)>
Records<Record> parseList(std::string_view section, const Value& list, const Make& makeRecord = &make<Record>) {
    // Anything but an array gives an empty list. Callers that replace stored data with the result
    // test for an array first, or a malformed section would wipe out what was known.
    Records<Record> records;
    if (!list.is_array()) return records;
    records.reserve(list.get_array().size());
    for (auto& entry : list.get_array())
        guarded(section, [&] {
            // Caught by the guard around this same entry, so it is logged like an error of the
            // record's constructor.
            if (!entry.is_object()) throw std::invalid_argument("an entry is no object");
            records.push_back(makeRecord(entry.get_object()));
        });
    return records;
}

// A copy of the list that shares its records, empty while nothing is cached. Changes to it count
// only once it is stored again.
template <class Record> Records<Record> cachedList() {
    auto list = InfoController::GetInstance().getInstanceInfo<Records<Record>>();
    return list ? *list : Records<Record>();
}

template <class T> void store(T record) {
    InfoController::GetInstance().setInstanceInfo(std::move(record));
}

// Whether AnswerOrder lets this data replace what is known. Single records pass their own id,
// whole sections leave it at 0.
bool accept(std::string_view what, int id = 0) {
    return AnswerOrder::GetInstance().accept(what, id);
}

// Records take the place of those with the same id; new ones are added at the end.
template <class Record> void merge(const Records<Record>& changed, int Record::* id) {
    auto all = cachedList<Record>();
    // Known 3 and 5 with changed 5 and 8 become 3, the new 5, and 8: a replaced record keeps its
    // place.
    for (auto& record : changed) {
        // The type's name keeps equal ids of different kinds of records apart.
        if (!accept(typeid(Record).name(), (*record).*id)) continue;
        auto known = std::ranges::find(all, (*record).*id, id);
        if (known == all.end())
            all.push_back(record);
        else
            *known = record;
    }
    store(std::move(all));
}

template <class Record> void applyRecord(const Value& section) {
    if (section.is_object()) store(Record(section.get_object()));
}

// An empty array empties the stored list, while a value of another type leaves it alone.
template <class Record> void applyList(const Value& section) {
    if (section.is_array()) store(parseList<Record>("an entry of a reply", section));
}

void applyUser(const Value& section) {
    // Throws where other sections just return, so that a malformed account shows up in the log.
    // The stored user and tutorial stay as they were.
    if (!section.is_object()) throw std::invalid_argument("it is no object");
    User user(section.get_object());
    Tuto_Data tutorial; // each account record begins the tutorial's script anew
    tutorial.tutor_step = user.tutor_step;
    // Must be read before the new user is stored, or the accounts would always match. For the same
    // account, the step known so far is applied to the fresh script too; another account starts
    // from its own step alone.
    auto before = InfoController::GetInstance().getInstanceInfo<User>();
    if (before && before->account_id == user.account_id)
        tutorial.FinishTutor(Tuto_Data::current()->tutor_step); // this reply may have left before a step arrived
    store(std::move(tutorial));
    store(std::move(user));
}

// Stacks 1, 2 and 3 with a reply of 2 at quantity 0 and 1 at quantity 4 become 3, 1: both are
// taken out, and just the one that still holds something is put back.
void applyItems(const Value& section) {
    if (!section.is_array()) return;
    auto changed = parseList<UserItem>("an item stack", section);
    std::erase_if(changed, [](auto& stack) { return !accept("item", stack->userItemId); });
    auto stacks = UserItem::list();
    std::unordered_map<int, UserItemPtr> last;
    // If a reply names a stack twice, the later entry wins. The comparison of pointers below then
    // drops the earlier one.
    for (auto& stack : changed) last[stack->userItemId] = stack;
    std::erase_if(stacks, [&last](auto& stack) { return last.contains(stack->userItemId); });
    for (auto& stack : changed) // what is used up is gone, what changed moves to the end
        if (stack->qty >= 1 && last[stack->userItemId] == stack) stacks.push_back(stack);
    store(std::move(stacks));
}

void applyTeams(const Value& section) {
    if (!section.is_array()) return;
    // Teams are built from the heroes known now, which is why "uh" stands before "ut" in the
    // table.
    auto heroes = UserHeroList::current();
    store(parseList<UserHeroTeam>(
        "a team", section, [&](const Dict& source) { return std::make_shared<const UserHeroTeam>(source, *heroes); }));
}

void applyGameStatus(const Value& section) {
    // The status comes as a list whose first entry counts. An empty list changes nothing.
    if (section.is_array() && !section.get_array().empty()) applyRecord<UserGameStatus>(section.get_array()[0]);
}

void applyCollection(const Value& section) {
    std::vector<int> heroIds;
    // The ids are gathered first and saved in one go, so an entry that throws while being read
    // keeps the whole section from being saved.
    if (section.is_array())
        for (auto& entry : section.get_array())
            if (entry.is_object()) readEntries(entry.get_object(), "hero_id", heroIds.emplace_back());
    HeroCollectionHelper::SaveHeroes(heroIds);
}

void applyNotifications(const Value& section) {
    if (!section.is_object()) return;
    int timeRange = 0;
    readEntries(section.get_object(), "time_range", timeRange);
    // Passes false for syncToServer, as these settings have just come from the server.
    NotificationZManager::GetInstance().updateNotificationSetting(
        false, convertedList<ReceiveType>(listAt(section.get_object(), "type")), ReceiveTimeRange(timeRange));
}

void applyExploration(const Value& section) {
    // Built anew and saved even if the section is no list, in which case the saved exploration is
    // empty.
    Dict explored;
    if (section.is_array())
        for (auto& entry : section.get_array()) {
            std::string map_id;
            float exploration = 0;
            if (!entry.is_object()) continue;
            readEntries(entry.get_object(), "map_id", map_id, "exploration", exploration);
            // Turns a fraction into percent: 0.25 becomes 25, and 1.2 is held at 100. emplace
            // leaves a key alone that is already there.
            explored.emplace(map_id, std::clamp(exploration * 100, 0.0f, 100.0f)); // the first of a stage counts
        }
    UserDefaultZManager::GetInstance().SaveMapExploration(std::move(explored));
}

void applyCompletion(const Value& section) {
    // Used as a set: the texts of all progress lists become keys, so one that comes twice is
    // entered once.
    Dict completed;
    if (section.is_array())
        for (auto& entry : section.get_array())
            if (entry.is_object())
                for (auto& progress : listAt(entry.get_object(), "progress"))
                    completed.emplace(ObjectExtensions::ToText(progress), true);
    UserDefaultZManager::GetInstance().SaveMapCompletion(std::move(completed));
}

void applyUnlockedThemes(const Value& section) { // theme id → when it locks again
    if (!section.is_object()) return;
    Records<UserUnlockedTheme> themes;
    for (auto& [id, expiry] : section.get_object()) {
        auto theme = std::make_shared<UserUnlockedTheme>();
        // The id is the key of a JSON object and therefore text, so it is wrapped in a Value to be
        // converted.
        theme->themeId = ObjectExtensions::ToInt(Value(id));
        theme->expiry_ts = ObjectExtensions::ToInt64(expiry);
        themes.push_back(std::move(theme));
    }
    // Themes that the section doesn't name stay in the list, since this merges and doesn't
    // replace.
    merge(themes, &UserUnlockedTheme::themeId);
}

void applyThemes(const Value& section) {
    if (section.is_array()) merge(parseList<UserTheme>("a player's theme", section), &UserTheme::themeId);
}

void applyStars(const Value& section) {
    if (section.is_array()) merge(parseList<StarData>("a star", section), &StarData::starId);
}

void replaceHeroes(const Value& section) {
    // Without this test, a malformed section would replace the roster with an empty one.
    if (section.is_array()) HeroRoster::replace(parseList<UserHero>("a hero", section));
}

enum class Brought {
    Whole,    // in place of what was known
    OneByOne, // each record in place of its older one
    AtLogin,  // whole; else it is only a part, which whoever asked for it shows
};
// A row of the table below. A OneByOne function has to call accept for its records itself, as
// merge and applyItems do, because apply() doesn't ask for the section as a whole.
struct Section {
    std::string_view key, otherKey; // the first of them that is there counts
    void (*apply)(const Value&);
    Brought brought = Brought::Whole;
};
using enum Brought;

// In this order, since the later ones need the earlier ones
constexpr Section sections[] = {{"user_info", "us", applyUser},
                                {"user_item_list", "ui", applyItems, OneByOne},
                                {"uh", "uh", replaceHeroes, AtLogin},
                                {"ut", "ut", applyTeams, AtLogin},
                                {"ug", "ug", applyGameStatus, AtLogin},
                                {"uf", "user_friend_list", applyList<UserFriend>, AtLogin},
                                {"uc", "user_collected_hero_list", applyCollection, AtLogin},
                                {"se", "se", applyRecord<UserStarExtract>},
                                {"un", "un", applyNotifications, AtLogin},
                                {"ul", "ul", applyRecord<UserLuckyDrawInfo>},
                                {"ub", "ub", applyRecord<UserLoginBonusInfo>},
                                {"ux", "ux", applyRecord<UserSideMissionInfo>},
                                {"mp", "mp", applyExploration, AtLogin},
                                {"tp", "tp", applyCompletion, AtLogin},
                                {"user_unlocked_theme_list", "uu", applyUnlockedThemes, OneByOne},
                                {"user_theme_list", "utl", applyThemes, OneByOne},
                                {"tb", "theme_bonus_list", applyList<ThemeBonus>, AtLogin},
                                {"ts", "ts", applyRecord<SpecialMission>, AtLogin},
                                {"pr", "promotion_list", applyList<Promotion>, AtLogin},
                                {"sp", "shop_product_list", applyList<ShopProduct>, AtLogin},
                                {"st", "star_list", applyStars, OneByOne},
                                {"usb", "user_special_daily_bonus_info", applyRecord<UserSpecialDailyBonusInfo>}};

// A key that holds null counts as there, so the other key isn't tried then. Null is returned if
// neither is there.
const Value* find(const Dict& source, const Section& section) {
    auto* value = source.if_contains(section.key);
    return value ? value : source.if_contains(section.otherKey);
}

void apply(const Section& section, const Dict& source) {
    auto* value = find(source, section);
    // Whole and AtLogin sections are accepted or refused under their first key, whichever of the
    // two the reply used.
    if (value && (section.brought == OneByOne || accept(section.key)))
        guarded(section.key, [&] { section.apply(*value); });
}
} // namespace

bool ResponseParserHelper::handleLoginUserData(const Dict& requestInfo,
                                               std::shared_ptr<const LocalSettingData> settings) {
    auto& info = InfoController::GetInstance();
    // The settings are in the cache before the first section is applied.
    info.setInstanceInfo(std::move(settings));
    for (auto& section : sections) apply(section, requestInfo);
    return info.getInstanceInfo<User>() != nullptr;
}

void ResponseParserHelper::update(const Dict& source) {
    for (auto& section : sections)
        if (section.brought != AtLogin) apply(section, source);
}

std::vector<UserHeroPtr> ResponseParserHelper::updateUserHeroes(const Dict& source, bool checkNewHero) {
    // A row made up for the lookup alone. Its function is null and must not be called.
    auto* section = find(source, {"user_hero_list", "uh", nullptr});
    if (!section || !section->is_array()) return {};
    // Taken before the roster is updated, or none of the heroes would look new.
    auto known = UserHeroList::current();
    std::vector<int> heroIds;
    auto heroes = parseList<UserHero>("a hero", *section, [&](const Dict& source) {
        auto hero = std::make_shared<UserHero>(source);
        // The server's own "new" field goes first. Without it, a hero is new if his user hero id
        // isn't in the list yet.
        if (!source.contains("new")) hero->isNew = !known->find(hero->userHeroId);
        heroIds.push_back(hero->heroId);
        return hero;
    });
    if (checkNewHero) HeroCollectionHelper::SaveHeroes(heroIds);
    // Refused heroes are kept out of the roster but still handed back, so the caller can show all
    // that the reply brought. The list is copied because of this.
    auto news = heroes;
    std::erase_if(news, [](auto& hero) { return !accept("hero", hero->userHeroId); });
    HeroRoster::update(news);
    return heroes;
}

int ResponseParserHelper::updateUserHero(const Dict& source, bool checkNewHero) {
    auto* hero = source.if_contains("user_hero");
    if (!hero) return -1;
    // Wrapped into a list of one to take the same path as many. If the hero is malformed, the list
    // comes back empty and the result is -1.
    auto heroes = updateUserHeroes({{"user_hero_list", List{*hero}}}, checkNewHero);
    return heroes.empty() ? -1 : heroes[0]->userHeroId;
}

std::optional<ResponseParserHelper::GivenReward> ResponseParserHelper::updateReward(const Dict& source) {
    auto* reward = source.if_contains("reward");
    if (!reward || !reward->is_object()) return {};
    auto& given = reward->get_object();
    // Applies sections that lie inside the reward. Heroes among them are passed over here, as "uh"
    // is an AtLogin section, and are filed by updateUserHeroes below.
    update(given);
    // With {"reward": {"reward": {"coin": 5}, "uh": [...]}} the bundle is the inner object with
    // the 5 coins. Without an inner one, the outer object is the bundle itself.
    auto* bundle = given.if_contains("reward"); // some replies hold it beside what it changed
    return GivenReward{Reward(bundle ? *bundle : *reward), updateUserHeroes(given, true)};
}

UserFriendList ResponseParserHelper::parseFriends(const Value& list) {
    // Nothing is stored, unlike with the friends of a login, so the player's own list stays as it
    // is.
    return parseList<UserFriend>("a friend", list);
}
