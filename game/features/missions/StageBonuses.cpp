/*
 * Keeps the goals of all stages in the info cache and hands out the part a screen needs. learn
 * fills the cache once, of picks one stage's goals, and claim wraps the request so that a
 * successful reply also marks the goals there. The entries are shared and constant, so a change
 * means a new entry and a newly stored list.
 */
#include "game/features/missions/StageBonuses.h"

#include "game/core/InfoController.h"
#include "game/model/Entries.h"
#include "game/net/ActionName.h"
#include "game/net/ServerConnection.h"

#include <algorithm>

Request<MissionAchievementList> ActionGetAchievementList() {
    return {ActionName::ACTION_GET_ACHIEVEMENT_LIST, {{"i", R"({"ua":{"s":0,"m":1}})"}}, [](const Dict& reply) {
                MissionAchievementList all;
                // The reply nests goals by land and then by map, with the numbers as text keys:
                // {"3":{"31":[a,b]}} gives two goals with land 3 and map 31. Anything of another
                // shape is skipped.
                for (auto& [theme, maps] : objectAt(objectAt(reply, "i"), "ua"))
                    if (maps.is_object())
                        for (auto& [map, goals] : maps.get_object())
                            if (goals.is_array())
                                for (auto& goal : goals.get_array())
                                    all.push_back(std::make_shared<MissionAchievement>(
                                        goal.as_object(), ObjectExtensions::ToInt(Value(theme)),
                                        ObjectExtensions::ToInt(Value(map))));
                return all;
            }};
}

namespace {
void markClaimed(const std::vector<int>& ids) {
    auto known = InfoController::GetInstance().getInstanceInfo<MissionAchievementList>();
    if (!known) return;
    auto all = *known;
    for (auto& bonus : all)
        if (std::ranges::count(ids, bonus->id)) {
            // Lists handed out earlier share these entries, so the changed one is a copy and those
            // lists keep their old state.
            auto changed = std::make_shared<MissionAchievement>(*bonus);
            changed->claimed = true;
            bonus = std::move(changed);
        }
    StageBonuses::store(std::move(all));
}
} // namespace

bool StageBonuses::known() {
    return InfoController::GetInstance().getInstanceInfo<MissionAchievementList>() != nullptr;
}
Routine StageBonuses::learn() {
    if (known()) co_return;
    if (auto all = co_await ServerConnection::GetInstance().ask(ActionGetAchievementList(), IfRefused::AskAgain))
        store(std::move(*all));
}
void StageBonuses::store(MissionAchievementList all) {
    InfoController::GetInstance().setInstanceInfo(std::move(all));
}
void StageBonuses::forget() {
    InfoController::GetInstance().resetInstanceInfo<MissionAchievementList>();
}

// An empty list can mean a stage without goals or a cache that isn't filled yet; known() tells the
// two apart.
MissionAchievementList StageBonuses::of(int map_id) {
    MissionAchievementList own;
    if (auto all = InfoController::GetInstance().getInstanceInfo<MissionAchievementList>())
        std::ranges::copy_if(*all, std::back_inserter(own), [&](auto& bonus) { return bonus->map_id == map_id; });
    return own;
}

std::vector<int> StageBonuses::claimable(const MissionAchievementList& bonuses) {
    std::vector<int> ids;
    for (auto& bonus : bonuses)
        if (bonus->unlocked && !bonus->claimed) ids.push_back(bonus->id);
    return ids;
}

Request<Claim> StageBonuses::claim(std::vector<int> ids) {
    // The request is built while ids still holds its values; only then are they moved into the
    // parser.
    auto request = ActionClaimAchievementReward(ids);
    request.parse = [parse = std::move(request.parse), ids = std::move(ids)](const Dict& reply) {
        Claim claim = parse(reply);
        // Marking comes after the reply has been parsed, so if parsing throws, the cache stays
        // unchanged.
        markClaimed(ids);
        return claim;
    };
    return request;
}
