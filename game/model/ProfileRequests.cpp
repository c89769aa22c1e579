/*
 * Builds the requests that end steps of the tutorial, and picks the heroes offered at the start.
 * Each request carries a function that files the reply's changes through ResponseParserHelper and
 * hands back the Reward.
 */
#include "game/model/ProfileRequests.h"

#include "game/core/ObjectExtensions.h"
#include "game/model/AccountRequests.h"
#include "game/model/Entries.h"
#include "game/model/ResponseParserHelper.h"
#include "game/net/ActionName.h"

#include <boost/json/serialize.hpp>
#include <fmt/format.h>

int firstHero(int place) {
    constexpr int usual[] = {6, 11, 1, 16}; // where the settings name none
    // Places count from 1, so 0 and 5 both give 0.
    if (place < 1 || place > std::ssize(usual)) return 0;
    auto settings = LocalSettingData::current();
    auto* hero = settings->newbieHeroDict.if_contains(fmt::format("newbie_hero_{}", place));
    // The settings go before the usual hero: place 2 takes newbie_hero_2, or 11 without it.
    return hero ? ObjectExtensions::ToInt(*hero) : usual[place - 1];
}

Request<Reward> ActionCompleteTutorial(const Profile& profile) {
    Dict sections;
    AddUserRequestParams(sections);
    Dict fields{{"c", "u"},           {"a", "t"}, {"n", profile.name}, {"g", profile.gender}, {"z", profile.zodiac},
                {"h", profile.heroId}};
    if (!profile.referralCode.empty()) fields["r"] = profile.referralCode;
    // The sections travel as JSON text within a single field.
    fields["i"] = boost::json::serialize(sections);
    return {ActionName::ACTION_COMPLETE_TUTORIAL, std::move(fields), [](const Dict& reply) {
                ResponseParserHelper::handleLoginUserData(objectAt(reply, "i"), LocalSettingData::current());
                return Reward(objectAt(objectAt(reply, "reward"), "reward"));
            }};
}

Request<Reward> ActionCompleteConstellationTutorial(bool group) {
    return {ActionName::ACTION_COMPLETE_CONSTELLATION_TUTORIAL,
            {{"c", "u"}, {"a", "e"}, {"g", +group}},
            [](const Dict& reply) {
                auto given = ResponseParserHelper::updateReward(reply);
                // A reply without a reward gives an empty one, not an error.
                return given ? given->reward : Reward();
            }};
}
