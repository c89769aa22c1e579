/*
 * Builds the requests that change or fetch heroes and teams, each with a handler that applies the
 * reply to the player's data. The fields are put together when the function is called; the handler
 * works later, so it owns copies of the ids and items it needs. Handlers typically take away what
 * was spent, then store what the reply brings. Where a result depends on heroes that are about to
 * leave, it is collected before they are removed.
 */
#include "game/model/HeroRequests.h"

#include "game/model/Entries.h"
#include "game/model/ResponseParserHelper.h"
#include "game/model/UserItem.h"
#include "game/net/ActionName.h"

#include <boost/json/serialize.hpp>

#include <array>
#include <unordered_set>

using boost::json::serialize;

Request<std::vector<int>> ActionManageTeam(const std::map<int, UserHeroTeam>& heroTeams, int lastUpdatedTeamId) {
    constexpr std::string_view places[] = {"leader", "member_1", "member_2", "member_3"};
    Dict teams;
    for (auto& [number, team] : heroTeams) {
        // A team whose id is below 1 is sent with an empty id.
        Dict entry{{"user_hero_team_id", team.team_id >= 1 ? std::to_string(team.team_id) : ""}};
        for (std::size_t i = 0; i < std::size(places); ++i) {
            auto member = team.teamHeroDict.find(UserHeroTeam::ownRolls[i]);
            // An empty place is sent as an empty text, so each entry names all four places.
            entry[places[i]] = member == team.teamHeroDict.end() ? Value("") : Value(member->second->userHeroId);
        }
        // The test for -1 comes first so that a team whose own id is -1 isn't made the default by
        // accident.
        if (lastUpdatedTeamId != -1 && team.team_id == lastUpdatedTeamId) entry["default"] = 1;
        // The key is the number from the map, not the team's id, which may still be empty.
        teams[std::to_string(number)] = std::move(entry);
    }
    Dict fields{{"c", "h"}, {"a", "t"}};
    if (lastUpdatedTeamId != -1) fields["i"] = R"({"us":[]})";
    // The teams travel as JSON text inside a single field.
    fields["l"] = serialize(teams);
    return {ActionName::ACTION_MANAGE_TEAM, std::move(fields), [](const Dict& reply) {
                List ids;
                readEntries(reply, "user_hero_team_id_list", ids);
                ResponseParserHelper::update(objectAt(reply, "i"));
                return convertedList<int>(ids);
            }};
}

Request<void> ActionHeroLock(std::vector<int> lockUserHeroIdList, std::vector<int> unlockUserHeroIdList) {
    // The ids are written out before the lists are moved into the handler; the other way round,
    // empty lists would be sent.
    Dict fields{{"c", "h"},
                {"a", "l"},
                {"l", serialize(List(lockUserHeroIdList.begin(), lockUserHeroIdList.end()))},
                {"u", serialize(List(unlockUserHeroIdList.begin(), unlockUserHeroIdList.end()))}};
    auto apply = [lock = std::move(lockUserHeroIdList), unlock = std::move(unlockUserHeroIdList)](const Dict&) {
        HeroRoster::change(lock, [](UserHero& hero) { hero.locked = true; });
        // Unlocking has to come second, or a hero in both lists would end locked.
        HeroRoster::change(unlock, [](UserHero& hero) { hero.locked = false; });
    };
    return {ActionName::ACTION_HEROLOCK, std::move(fields), std::move(apply), false};
}

Request<void> ActionHeroRetire(std::vector<int> userHeroIdList) {
    Dict fields{{"c", "h"}, {"a", "d"}, {"h", serialize(List(userHeroIdList.begin(), userHeroIdList.end()))}};
    return {ActionName::ACTION_HERO_RETIRE, std::move(fields), [ids = std::move(userHeroIdList)](const Dict& reply) {
                // The handler removes the ids that were asked for; it doesn't read them from the
                // reply.
                HeroRoster::remove(ids);
                ResponseParserHelper::updateReward(reply);
            }};
}

Request<HeroInfoReply> ActionGetHeroInfo(const Dict& sections) {
    return {ActionName::ACTION_GETHEROINFO, {{"i", serialize(sections)}}, [](const Dict& reply) {
                Value info;
                readEntries(reply, "i", info);
                // get_object() needs an object, so another kind of value ends in an exception here
                // instead of an empty result.
                if (!info.is_object()) throw std::invalid_argument("i is no object");
                return HeroInfoReply{listAt(info.get_object(), "uh"), listAt(info.get_object(), "ut")};
            }};
}

Request<std::vector<UserHeroPtr>> ActionHeroSummon(int heroSummonId, int combo, bool isFree, bool isFreeTicket,
                                                   std::map<int, int> items) {
    Dict fields{{"c", "h"}, {"a", "c"}, {"s", heroSummonId}, {"m", combo}};
    // The two flags are sent just when they are set; otherwise their fields are absent, not 0.
    if (isFree) fields["f"] = 1;
    if (isFreeTicket) fields["g"] = 1;
    fields["i"] = R"({"us":[]})";
    return {ActionName::ACTION_HEROSUMMON, std::move(fields), [items = std::move(items)](const Dict& reply) {
                if (!items.empty()) UserItem::removeItems(items);
                auto given = ResponseParserHelper::updateReward(reply);
                ResponseParserHelper::update(objectAt(reply, "i"));
                // A reply without a reward gives an empty list. The heroes are moved out of the
                // reward, which isn't used afterwards.
                return given ? std::move(given->heroes) : std::vector<UserHeroPtr>();
            }};
}

namespace {
// Writes ids as a JSON array: 4 and 7 become "[4,7]".
std::string idsOf(const std::vector<int>& ids) {
    return serialize(List(ids.begin(), ids.end()));
}
} // namespace

Request<std::vector<UserHeroPtr>> ActionHeroUpgrade(int userHeroId, int multiple, int currentLevel, int currentExp) {
    constexpr int priceSetting = 15;
    return {ActionName::ACTION_HERO_UPGRADE,
            {{"c", "h"},
             {"a", "u"},
             {"s", priceSetting},
             {"h", userHeroId},
             {"m", multiple},
             {"l", currentLevel},
             {"x", currentExp},
             {"i", R"({"us":[]})"}},
            [](const Dict& reply) {
                // Here the section "i" is applied before the reward, unlike in ActionHeroSummon.
                ResponseParserHelper::update(objectAt(reply, "i"));
                auto given = ResponseParserHelper::updateReward(reply);
                return given ? std::move(given->heroes) : std::vector<UserHeroPtr>();
            },
            false};
}

Request<void> ActionHeroSell(std::vector<int> userHeroIdList) {
    // idsOf() must read the list before the handler takes it over by move.
    Dict fields{{"c", "h"}, {"a", "s"}, {"h", idsOf(userHeroIdList)}};
    return {ActionName::ACTION_HEROSELL, std::move(fields), [ids = std::move(userHeroIdList)](const Dict& reply) {
                HeroRoster::remove(ids);
                ResponseParserHelper::updateReward(reply);
            }};
}

Request<int> ActionHeroEvolution(int userHeroId, const HeroEvolveData& path) {
    // The recipe is read now and its items are copied into the handler, so path needn't live until
    // the reply.
    return {ActionName::ACTION_HERO_EVOLUTION,
            {{"c", "h"}, {"a", "e"}, {"v", path.hero_evolve_id}, {"h", userHeroId}, {"i", R"({"us":[]})"}},
            [items = std::map<int, int>(path.requireItems.begin(), path.requireItems.end())](const Dict& reply) {
                UserItem::removeItems(items);
                // The id is kept aside because the section "i" still has to be applied before it
                // is returned.
                int evolved = ResponseParserHelper::updateUserHero(reply, true);
                ResponseParserHelper::update(objectAt(reply, "i"));
                return evolved;
            }};
}

Request<void> ActionHeroSwallow(int userHeroId, std::vector<int> swallowIds, std::map<int, int> items) {
    // "uh" is narrowed to the hero who is fed, and the handler passes the reply's "i" to
    // updateUserHeroes() as well.
    Dict sections{{"us", List()}, {"uh", {{"user_hero_id_list", List{userHeroId}}}}};
    Dict fields{{"c", "h"}, {"a", "w"}, {"h", userHeroId}, {"s", idsOf(swallowIds)}, {"i", serialize(sections)}};
    return {ActionName::ACTION_HERO_SWALLOW, std::move(fields),
            [ids = std::move(swallowIds), items = std::move(items)](const Dict& reply) {
                UserItem::removeItems(items);
                // Those swallowed leave the roster before the heroes in the reply are stored.
                HeroRoster::remove(ids);
                ResponseParserHelper::update(objectAt(reply, "i"));
                ResponseParserHelper::updateUserHeroes(objectAt(reply, "i"), false);
            }};
}

Request<void> ActionActiveSkillUpgrade(int userHeroId, const SkillStep& step) {
    Dict books;
    // Both item and quantity are texts: 2 books of item 7 become {"item":{"7":"2"}}.
    books[std::to_string(step.itemId)] = std::to_string(step.books);
    return {ActionName::ACTION_SKILL_UPGRADE,
            {{"c", "h"},
             {"a", "k"},
             {"h", userHeroId},
             {"g", serialize(Dict{{"item", std::move(books)}})},
             {"i", R"({"us":[],"uh":[]})"}},
            [userHeroId, step](const Dict& reply) { // the hero learns here, whatever the reply says of him
                // A step that needs no books leaves the items alone.
                if (step.books > 0) UserItem::removeItem(step.itemId, step.books);
                // The changes are relative, one level up and the step's countdown added, so a
                // negative countdown shortens the wait. Applying the same reply twice would raise
                // the hero twice.
                HeroRoster::change(std::array{userHeroId}, [&](UserHero& hero) {
                    ++hero.activeSkillLevel;
                    hero.activeSkillCountdown += step.countdown;
                });
                ResponseParserHelper::update(objectAt(reply, "i"));
            }};
}

Request<HeroMerged> ActionHeroMerge(int heroMergeId, std::vector<int> userHeroIdList) {
    Dict fields{
        {"c", "h"}, {"a", "m"}, {"m", heroMergeId}, {"h", idsOf(userHeroIdList)}, {"i", R"({"us":[],"ui":[]})"}};
    return {ActionName::ACTION_HERO_MERGE, std::move(fields), [ids = std::move(userHeroIdList)](const Dict& reply) {
                HeroMerged merged{ResponseParserHelper::updateUserHero(reply, true), {}};
                auto roster = UserHeroList::current();
                // The definitions must be looked up while the heroes are still in the roster, so
                // this comes before remove(). Ids that aren't found are skipped, which can leave
                // heroIds shorter than the list that was sent.
                for (int id : ids)
                    if (auto hero = roster->find(id)) merged.heroIds.push_back(hero->heroId);
                HeroRoster::remove(ids);
                ResponseParserHelper::update(objectAt(reply, "i"));
                return merged;
            }};
}
