/*
 * Builds the talent requests, each with its parameters and a handler that brings the local data up
 * to date from the reply. The handlers pass section "i" to ResponseParserHelper and then make the
 * changes to the hero themselves where the reply has none. Only the request for the awake bonus
 * leaves the roster alone and just reads two numbers.
 */
#include "game/features/talents/TalentRequests.h"

#include "game/model/Entries.h"
#include "game/model/ResponseParserHelper.h"
#include "game/net/ActionName.h"

#include <boost/json/serialize.hpp>

#include <array>

using boost::json::serialize;

namespace {
// Handing on and removing ask for these two sections and no hero, so their handlers must edit the
// roster themselves.
constexpr const char* accountAndItems = R"({"us":[],"ui":[]})";

// Serves both as a step of the awake handler and as the whole handler of the bonus request.
AwakeBonus bonusIn(const Dict& reply) {
    AwakeBonus bonus;
    readOptional(objectAt(objectAt(reply, "i"), "ab"), "fail", bonus.failure, "shop", bonus.bought);
    return bonus;
}
} // namespace

Request<void> ActionTalentUpgrade(int userHeroId, int place, int level, TalentPayment payment) {
    // The hero comes along, since only the server knows what the talent does now.
    Dict sections{{"us", List()}, {"ui", List()}, {"uh", {{"user_hero_id_list", List{userHeroId}}}}};
    return {ActionName::ACTION_TALENT_UPGRADE,
            {{"c", "h"},
             {"a", "p"},
             {"h", userHeroId},
             {"l", place},
             {"v", level},
             {"o", static_cast<int>(payment)},
             {"i", serialize(sections)}},
            [=](const Dict& reply) {
                // The handler runs after this function has returned, so it captures the ids and
                // the level by value.
                auto& info = objectAt(reply, "i");
                ResponseParserHelper::update(info);
                // Heroes that came with the reply are taken as they are. The level is written by
                // hand only when there were none.
                if (!ResponseParserHelper::updateUserHeroes(info, false).empty()) return;
                HeroRoster::change(std::array{userHeroId}, [=](UserHero& hero) {
                    auto talent = hero.talentDict.find(place);
                    // A place without a talent is left alone, since indexing the dict would create
                    // an empty one there.
                    if (talent != hero.talentDict.end()) talent->second.talent_lv = level;
                });
            }};
}

Request<void> ActionTalentInherit(int receiver, int giver, std::map<int, int> slots, TalentPayment payment) {
    Dict pairs;
    // JSON keys have to be strings, so the pair 2 to 1 is sent as {"2":1}.
    for (auto [source, target] : slots) pairs[std::to_string(source)] = target;
    return {ActionName::ACTION_TALENT_INHERIT,
            {{"c", "h"},
             {"a", "i"},
             {"h", receiver},
             {"s", giver},
             {"l", serialize(pairs)},
             {"o", static_cast<int>(payment)},
             {"i", accountAndItems}},
            [=](const Dict& reply) {
                ResponseParserHelper::update(objectAt(reply, "i"));
                // The giver has to be found before he is removed below, because his talents are
                // copied from his record. If he isn't in the roster, the receiver stays as he was.
                if (auto from = UserHeroList::current()->find(giver))
                    HeroRoster::change(std::array{receiver}, [&](UserHero& hero) {
                        // What stood in a target place is overwritten. The map runs by rising
                        // source, so of two sources with one target the higher one stays.
                        for (auto [source, target] : slots)
                            if (auto talent = from->talentDict.find(source); talent != from->talentDict.end())
                                hero.talentDict[target] = talent->second;
                    });
                // Stands outside the condition, so the giver goes even when nothing could be
                // copied.
                HeroRoster::remove(std::array{giver});
            }};
}

Request<void> ActionTalentRemove(int userHeroId, int place) {
    return {ActionName::ACTION_TALENT_REMOVE,
            {{"c", "h"}, {"a", "r"}, {"h", userHeroId}, {"l", place}, {"i", accountAndItems}},
            [=](const Dict& reply) {
                ResponseParserHelper::update(objectAt(reply, "i"));
                // Only the talent goes. talentSlot keeps its value, so placesOf shows the place as
                // Empty and not as Sealed.
                HeroRoster::change(std::array{userHeroId}, [=](UserHero& hero) { hero.talentDict.erase(place); });
            }};
}

Request<AwakeResult> ActionTalentAwake(int userHeroId) {
    return {ActionName::ACTION_TALENT_AWAKE,
            {{"c", "h"}, {"a", "a"}, {"h", userHeroId}, {"i", R"({"us":[],"ab":[]})"}},
            [=](const Dict& reply) {
                AwakeResult result;
                readOptional(reply, "awake_suc", result.success);
                // The sections asked for hold no hero, so the new place is counted here. A failed
                // attempt leaves the hero unchanged but still brings a bonus.
                if (result.success)
                    HeroRoster::change(std::array{userHeroId}, [](UserHero& hero) { ++hero.talentSlot; });
                ResponseParserHelper::update(objectAt(reply, "i"));
                result.bonus = bonusIn(reply);
                return result;
            }};
}

Request<AwakeBonus> ActionGetTalentAwakeBonus() {
    return {ActionName::ACTION_GET_TALENT_AWAKE_BONUS, {{"i", R"({"ab":[]})"}}, bonusIn};
}
