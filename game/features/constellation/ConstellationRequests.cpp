/*
 * Builds the requests about skies, stars and extractions, pairing an action and its fields with a
 * function that turns the reply into a result. Where a request has a field i, it names the
 * sections wanted back, and the parsers look for the same keys under i in the reply. Several
 * parsers also write to the info cache, so other screens see the change without handling the reply
 * themselves. Stars are shared and constant, so a change is made to a copy, which then takes the
 * place of the old one.
 */
#include "game/features/constellation/ConstellationRequests.h"

#include "game/core/InfoController.h"
#include "game/core/UserDefaultZManager.h"
#include "game/model/Entries.h"
#include "game/model/ResponseParserHelper.h"
#include "game/model/User.h"
#include "game/net/ActionName.h"
#include "game/net/AnswerOrder.h"

#include <boost/json/serialize.hpp>

using boost::json::serialize;

namespace {
// One id is kept under this key, so a newly told notice takes the place of the one before.
constexpr std::string_view toldTag = "Extract_Told_Message_ID";

// For replies that bring the account and the running extraction, as after starting or joining one.
void applyAccountAndExtraction(const Dict& reply) {
    ResponseParserHelper::update(objectAt(reply, "i"));
}

void endExtraction() {
    if (!AnswerOrder::GetInstance().accept("se")) return; // he has begun another one meanwhile
    auto& info = InfoController::GetInstance();
    info.resetInstanceInfo<UserStarExtract>();
    User user = *User::current();
    user.last_constellation_id = user.last_star_id = 0;
    info.setInstanceInfo(std::move(user));
}

// Gives nothing if the server sends no notice, or sends again the one that told() has stored.
std::optional<ExtractionNotice> noticeOf(const Dict& summary) {
    if (!summary.contains("reward_notice")) return {};
    auto& source = objectAt(summary, "reward_notice");
    ExtractionNotice notice;
    readOptional(source, "user_message_id", notice.user_message_id, "reward", notice.reward);
    int told = UserDefaultZManager::GetInstance().Load<int>(toldTag, FileType::UserDefault);
    // With 57 stored, notice 57 is dropped and 58 passes. A stored 0 matches nothing, otherwise a
    // notice without an id, which keeps 0, would pass for one already told.
    if (told != 0 && told == notice.user_message_id) return {};
    return notice;
}

// Hands back the star as a new shared object; Stars::replace() puts it into the cache only if it
// is a system star found there.
StarDataPtr changed(const StarData& star) {
    auto shared = std::make_shared<const StarData>(star);
    Stars::replace(shared);
    return shared;
}

// Offset and count stay 0 if the section leaves them out.
FriendExtractPage pageOf(const Dict& section) {
    FriendExtractPage page;
    for (auto& entry : listAt(section, "list"))
        page.friendList.push_back(std::make_shared<const UserFriendExtractData>(entry.as_object()));
    readOptional(section, "next_offset", page.next_offset, "total_count", page.total_count);
    return page;
}
} // namespace

void ExtractionNotice::told() const {
    UserDefaultZManager::GetInstance().Save(user_message_id, toldTag, FileType::UserDefault);
}

Request<ConstellationInfo> ActionGetConstellationInfo(bool friends) {
    Dict wanted{{"es", List()}, {"se", List()}};
    if (friends) wanted["fi"] = List();
    return {ActionName::ACTION_GET_CONSTELLATION_INFO, {{"i", serialize(wanted)}}, [](const Dict& reply) {
                auto& sections = objectAt(reply, "i");
                ConstellationInfo info;
                auto& summary = objectAt(sections, "es");
                for (auto& entry : listAt(summary, "list")) {
                    int id = 0;
                    float stock = 0;
                    readEntries(entry.as_object(), "constellation_id", id, "stock", stock);
                    // If an id came twice, emplace would keep the first stock.
                    info.stockDict.emplace(id, stock);
                }
                info.reward_notice = noticeOf(summary);
                readOptional(summary, "total_extract", info.total_extract);
                // A section se that is there but is no object, such as an empty list, means that
                // nothing is running, so the cached extraction goes. A missing section says
                // nothing and leaves the cache as it is.
                if (auto* running = sections.if_contains("se"); running && !running->is_object()) endExtraction();
                ResponseParserHelper::update(sections);
                readOptional(objectAt(sections, "fi"), "user_friend_extract_count", info.user_friend_extract_count,
                             "user_friend_invite_extract_count", info.user_friend_invite_extract_count);
                return info;
            }};
}

// The text stays empty if the reply has no description.
Request<std::string> ActionGetHoroscopeInfo() {
    return {ActionName::ACTION_GET_HOROSCOPE_INFO, {{"i", R"({"uz":[]})"}}, [](const Dict& reply) {
                std::string description;
                readOptional(objectAt(objectAt(reply, "i"), "uz"), "description", description);
                return description;
            }};
}

// An id of 0 or less is left out of the request, which widens what is asked for.
Request<StarDataList> ActionGetStarInfo(StarData::StarType type, int constellation_id, int star_id) {
    Dict wanted{{"type", static_cast<int>(type)}};
    if (constellation_id > 0) wanted["constellation_id"] = constellation_id;
    if (star_id > 0) wanted["star_id"] = star_id;
    return {ActionName::ACTION_GET_STAR_INFO, {{"i", serialize(Dict{{"st", wanted}})}}, [type](const Dict& reply) {
                auto& sections = objectAt(reply, "i");
                // System stars go through the cache, and the result is the whole cached list, even
                // if a single star was asked for. Manual stars are only handed back and leave the
                // cache alone.
                if (type == StarData::StarType::SYSTEM) {
                    ResponseParserHelper::update(sections);
                    return Stars::system();
                }
                StarDataList stars;
                for (auto& entry : listAt(sections, "st"))
                    stars.push_back(std::make_shared<const StarData>(entry.as_object()));
                return stars;
            }};
}

Request<StarDataPtr> ActionStarDetermine(StarDataPtr star) {
    return {ActionName::ACTION_STAR_DETERMINE,
            {{"c", "s"}, {"a", "d"}, {"s", star->starId}, {"i", R"({"us":[]})"}},
            [star](const Dict& reply) {
                StarData determined = *star;
                readOptional(reply, "reward_chip_rate", determined.reward_chip_rate);
                // Added to what the star already holds; a reply without a reward leaves that
                // unchanged.
                if (auto found = ResponseParserHelper::updateReward(reply))
                    determined.starReward.addReward(found->reward);
                ResponseParserHelper::update(objectAt(reply, "i"));
                return changed(determined);
            }};
}

// Unlike ActionStarDetermine() this one doesn't go through changed(), so the tutorial's star never
// gets into the cache.
Request<StarDataPtr> ActionUserConstelltaionInfo(StarDataPtr star) {
    return {ActionName::ACTION_USER_CONSTELLATION_TUTORIAL_INFO, {{"i", R"({"ct":[]})"}}, [star](const Dict& reply) {
                StarData determined = *star;
                auto& own = objectAt(objectAt(objectAt(reply, "i"), "ct"), "self");
                readOptional(own, "reward_chip_rate", determined.reward_chip_rate, "reward", determined.starReward);
                return std::make_shared<const StarData>(determined);
            }};
}

Request<StarDataPtr> ActionStarExtract(StarDataPtr star, bool publicExtract) {
    // The plus turns the bool into an int, so the field carries 1 or 0 rather than true or false.
    return {ActionName::ACTION_STAR_EXTRACT,
            {{"c", "s"}, {"a", "e"}, {"s", star->starId}, {"p", +publicExtract}, {"i", R"({"us":[],"se":[]})"}},
            [star](const Dict& reply) {
                applyAccountAndExtraction(reply);
                auto running = InfoController::GetInstance().getInstanceInfo<UserStarExtract>();
                // The cache has just taken in the reply. If it holds no extraction, or one of
                // another star, there is no count to take over and the star goes back as it came.
                if (!running || !running->isExtractingStar(*star)) return star;
                StarData counted = *star;
                // Taken from the server's extraction rather than raised by one here, so it can't
                // drift from the server's count.
                counted.extract_count = running->star.extract_count;
                return changed(counted);
            }};
}

// Has no result of its own: the joined extraction is found in the cache afterwards.
Request<void> ActionStarJoinExtract(int account_id, int user_star_extract_id, bool publicExtract) {
    return {ActionName::ACTION_STAR_JOIN_EXTRACT,
            {{"c", "s"},
             {"a", "j"},
             {"f", account_id},
             {"u", user_star_extract_id},
             {"p", +publicExtract},
             {"i", R"({"us":[],"se":[]})"}},
            applyAccountAndExtraction};
}

Request<Reward> ActionStarInstantExtract(int user_star_extract_id, bool group) {
    return {ActionName::ACTION_STAR_INSTANT_EXTRACT,
            {{"c", "s"}, {"a", "i"}, {"u", user_star_extract_id}, {"g", +group}, {"i", R"({"us":[]})"}},
            [](const Dict& reply) {
                auto given = ResponseParserHelper::updateReward(reply);
                ResponseParserHelper::update(objectAt(reply, "i"));
                // The request asks only for us, so no section se in the reply would clear the
                // extraction; it has to be done here.
                endExtraction();
                // A reply without a reward still counts as success and gives an empty one.
                return given ? given->reward : Reward();
            }};
}

Request<void> ActionStarStopExtract(int user_star_extract_id) {
    return {ActionName::ACTION_STAR_STOP_EXTRACT,
            {{"c", "s"}, {"a", "s"}, {"u", user_star_extract_id}},
            [](const Dict&) { endExtraction(); }};
}

// The ids travel as JSON text in one field: 3 and 8 become [3,8]. The reply isn't read here; a
// caller who wants to act on it puts in a parse of its own, as the invitation popup does.
Request<void> ActionStarInviteExtract(int user_star_extract_id, const std::vector<int>& friend_ids) {
    return {ActionName::ACTION_STAR_INVITE_EXTRACT,
            {{"c", "s"},
             {"a", "v"},
             {"u", user_star_extract_id},
             {"f", serialize(List(friend_ids.begin(), friend_ids.end()))}},
            [](const Dict&) {},
            false};
}

Request<FriendExtractPage> ActionGetFriendExtractList(int offset) {
    return {ActionName::ACTION_GET_FRIEND_EXTRACT_LIST,
            {{"i", serialize(Dict{{"fe", {{"offset", offset}}}})}},
            [](const Dict& reply) { return pageOf(objectAt(objectAt(reply, "i"), "fe")); }};
}

// The offset goes along twice, as field o and within section ie, whereas
// ActionGetFriendExtractList() sends it only within its section.
Request<FriendExtractPage> ActionGetFriendInviteExtractList(int offset) {
    return {ActionName::ACTION_GET_FRIEND_INVITE_EXTRACT_LIST,
            {{"o", offset}, {"i", serialize(Dict{{"ie", {{"offset", offset}}}})}},
            [](const Dict& reply) { return pageOf(objectAt(objectAt(reply, "i"), "ie")); }};
}

// Returns a copy, empty if nothing is cached, so changing the list has no effect until it is set
// again.
StarDataList Stars::system() {
    auto stars = InfoController::GetInstance().getInstanceInfo<StarDataList>();
    return stars ? *stars : StarDataList();
}

void Stars::replace(StarDataPtr star) {
    auto stars = system();
    auto known = std::ranges::find(stars, star->starId, [](auto& other) { return other->starId; });
    // The search goes by starId alone, so the type has to be checked too: a manual star with the
    // same id must not displace a system star. A star that isn't in the list yet is not added.
    if (star->starType != StarData::StarType::SYSTEM || known == stars.end()) return;
    *known = std::move(star);
    InfoController::GetInstance().setInstanceInfo(std::move(stars));
}
