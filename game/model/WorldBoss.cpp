/*
 * Turns the server's answer about a world-boss event into the event itself, the player's standing,
 * the rankings and the reward bands. WorldBossInfo fills its WorldBoss part first and then adds
 * what concerns the player.
 */
#include "game/model/WorldBoss.h"

#include "game/core/DateTimeHelper.h"
#include "game/model/Entries.h"

namespace {
std::vector<RankProgress> ranking(const List& source) {
    std::vector<RankProgress> ranks;
    for (auto& entry : source) {
        // The row is added before the entry is looked at, so a malformed entry stays as a blank
        // row and the later ones keep their positions.
        auto& place = ranks.emplace_back();
        if (entry.is_object())
            readEntries(entry.get_object(), "rank", place.rank, "name", place.name, "progress", place.progress);
    }
    return ranks;
}

bool isNull(const Dict& source, std::string_view key) {
    // Only a key that is present with a null counts; a missing key doesn't.
    auto* value = source.if_contains(key);
    return value && value->is_null();
}
} // namespace

WorldBoss::WorldBoss(const Dict& source) {
    std::string from, to;
    readEntries(source, "world_boss_id", world_boss_id, "title", title, "description", description, "theme_id",
                theme_id, "valid_from", from, "valid_to", to);
    // An empty text leaves the time at 0, which stands for no such end.
    if (!from.empty()) valid_from = DateTimeHelper::timeStampFromText(from);
    if (!to.empty()) valid_to = DateTimeHelper::timeStampFromText(to);
}

WorldBossInfo::WorldBossInfo(const Dict& source) {
    // An empty answer or a null id means no event, so nothing is read and the defaults stay.
    if (source.empty() || isNull(source, "world_boss_id")) return;
    static_cast<WorldBoss&>(*this) = WorldBoss(source);
    readEntries(source, "game_limit_daily", game_limit_daily, "game_count_daily", game_count_daily, "rank", rank,
                "progress", progress);
    rankProgressList = ranking(listAt(source, "rank_progress_list"));
    friendRankProgressList = ranking(listAt(source, "friend_rank_progress_list"));
    // Only the values matter here; the keys of the bands aren't kept.
    for (auto& [key, band] : objectAt(source, "reward_list")) {
        auto& added = rankRewardList.emplace_back();
        if (band.is_object())
            readEntries(band.get_object(), "min", added.min, "max", added.max, "reward", added.reward);
    }
}
