/*
 * Builds the requests about stages, themes, world bosses and the tutorial. Each pairs an action's
 * name and parameters with a function that turns the reply into a result or applies it to the
 * local data. Most parameters travel as JSON text in "i", and the reply's section is found under
 * "i" again.
 */
#include "game/model/MissionRequests.h"

#include "game/core/InfoController.h"
#include "game/model/Entries.h"
#include "game/model/ResponseParserHelper.h"
#include "game/model/ThemeAccess.h"
#include "game/model/Tuto_Data.h"
#include "game/model/UserItem.h"
#include "game/net/ActionName.h"

#include <boost/json/serialize.hpp>

using boost::json::serialize;

Request<MapProgressReply> ActionGetMapProgressList(std::string_view kind, const std::vector<int>& ids) {
    Dict wanted;
    // The kind "t" with the id 5 gives {"am":{"t":[5]}}; an empty kind leaves "am" empty, which
    // asks for all.
    if (!kind.empty()) wanted.emplace(kind, List(ids.begin(), ids.end()));
    return {ActionName::ACTION_GET_MAP_PROGRESS_LIST, {{"i", serialize(Dict{{"am", wanted}})}}, [](const Dict& reply) {
                // A reply without an object in "i" is refused, so it can't pass for a list of
                // stages never finished.
                if (auto* sections = reply.if_contains("i"); !sections || !sections->is_object())
                    throw std::invalid_argument("i is no object");
                auto& section = objectAt(objectAt(reply, "i"), "am");
                MapProgressReply progress;
                std::int64_t end = 0;
                readOptional(section, "end_ts", end);
                // An end of 0 or none keeps the largest time, so the counts don't seem to have run
                // out already.
                if (end != 0) progress.endTs = end;
                for (auto& entry : listAt(section, "progress_list"))
                    if (entry.is_object()) progress.mapProgressList.emplace_back(entry.get_object());
                return progress;
            }};
}

Request<std::vector<WorldBoss>> ActionWorldBossList() {
    return {ActionName::ACTION_WORLD_BOSS_LIST, {{"i", R"({"wb":[]})"}}, [](const Dict& reply) {
                std::vector<WorldBoss> bosses;
                for (auto& entry : listAt(objectAt(reply, "i"), "wb"))
                    if (entry.is_object()) bosses.emplace_back(entry.get_object());
                return bosses;
            }};
}

Request<WorldBossInfo> ActionUserWorldBossInfo(int world_boss_id) {
    return {ActionName::ACTION_USER_WORLD_BOSS_INFO,
            {{"i", serialize(Dict{{"uwb", {{"w", world_boss_id}}}})}},
            [](const Dict& reply) { return WorldBossInfo(objectAt(objectAt(reply, "i"), "uwb")); }};
}

Request<void> ActionUpdateTutorialStep(int checkpoint) {
    // Works on a copy and puts it in place of the current one. This happens while the request is
    // built, so calling this function changes the local state even before a reply.
    Tuto_Data tutorial = *Tuto_Data::current();
    tutorial.FinishTutor(checkpoint);
    InfoController::GetInstance().setInstanceInfo(tutorial);
    return {ActionName::ACTION_UPDATE_TUTORIAL_STEP,
            {{"c", "u"}, {"a", "c"}, {"s", tutorial.tutor_step}},
            [](const Dict&) {},
            false};
}

Request<void> ActionUnlockTheme(int theme_id) {
    // The list is a text within the text.
    return {ActionName::ACTION_UNLOCK_THEME,
            {{"c", "g"}, {"a", "u"}, {"m", theme_id}, {"i", serialize(Dict{{"uu", serialize(List{theme_id})}})}},
            [theme_id](const Dict& reply) {
                // The key items leave the local list when the reply is read, not when the request
                // is built. A theme that isn't found takes none.
                ResponseParserHelper::update(objectAt(reply, "i"));
                auto theme = Themes::find(theme_id);
                if (auto key = theme ? ThemeKey::of(*theme) : ThemeKey(); key.needed > 0)
                    UserItem::removeItem(key.item_id, key.needed);
            }};
}

Request<void> ActionGetUserThemeList(const std::vector<int>& theme_ids) {
    Dict wanted;
    // Without ids "t" is left out altogether rather than sent as an empty list.
    if (!theme_ids.empty()) wanted["t"] = List(theme_ids.begin(), theme_ids.end());
    return {ActionName::ACTION_GET_USER_THEME_LIST, {{"i", serialize(Dict{{"utl", wanted}})}}, [](const Dict& reply) {
                ResponseParserHelper::update(objectAt(reply, "i"));
            }};
}
