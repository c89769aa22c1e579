/*
 * Picks players by friend status and by the element of the hero they lend, sorts them, and words
 * the value they are sorted by. The sort compares the arrays of keysOf() from left to right, so a
 * later key matters only when those before it are equal.
 */
#include "game/features/social/PlayerOrder.h"

#include "engine/text/TextStore.h"
#include "game/core/Texts.h"

#include <fmt/format.h>

namespace {
// Smaller ones stand first.
std::array<double, 6> keysOf(const UserFriend& player, SortMode mode) {
    bool ofPlayers = mode == SortMode::User_Level || mode == SortMode::User_LastPlay;
    // Negated, so that higher levels and later activity come first: level 30 gives -30 and stands
    // before level 12.
    double first = mode == SortMode::User_Level      ? -player.userLevel
                   : mode == SortMode::User_LastPlay ? -static_cast<double>(player.lastActiveTs)
                                                     : 0;
    // The 1 puts players without a hero behind those with one when the first key is equal. It is 0
    // for everybody when sorting by heroes, so there they come last of all.
    if (!player.userHero) return {first, 1};
    // When players themselves are sorted, their heroes only break ties, by element.
    auto hero = HeroOrder::keys(*player.userHero, ofPlayers ? SortMode::Element : mode);
    return {first, 0, hero[0], hero[1], hero[2], hero[3]};
}
} // namespace

UserFriendList playersOf(const UserFriendList& players, std::optional<FriendStatus> status,
                         const FilterSetting& filter) {
    UserFriendList listed;
    for (auto& player : players) {
        auto* data = player->userHero ? player->userHero->heroData.get() : nullptr;
        if (status && player->friendStatus != *status) continue;
        // A player without hero data passes whatever element is chosen.
        if (data && !HeroOrder::MatchElement(filter.elementType, data->real_element.type)) continue;
        listed.push_back(player);
    }
    // Equal players keep the order they came in, and None leaves the whole list as it was.
    if (filter.sortMode != SortMode::None)
        std::ranges::stable_sort(listed, {}, [&](auto& player) { return keysOf(*player, filter.sortMode); });
    return listed;
}

std::string infoOf(const UserFriend& player, SortMode sortMode) {
    if (!player.userHero || !player.userHero->heroData) return "";
    auto& hero = *player.userHero;
    constexpr std::string_view types[] = {"[[common_filter_fire]]", "[[common_filter_water]]", "[[common_filter_wood]]",
                                          "[[common_filter_thunder]]"};
    // Types count from 1, so 1 finds fire at index 0. A type of 0 wraps round to a huge index,
    // which the bounds check below turns into an empty text.
    auto type = static_cast<std::size_t>(hero.heroData->type - 1);
    switch (sortMode) {
    case SortMode::Level: return levelText(hero.level);
    case SortMode::Rarity: return fmt::to_string(hero.heroData->rarity);
    case SortMode::CriticalRate: return hero.CriticalChancePercentage();
    case SortMode::HP: return fmt::format("{:.0f}", hero.realHp());
    case SortMode::Attack: return fmt::format("{:.0f}", hero.realAtk());
    case SortMode::CriticalPower: return fmt::to_string(hero.critical);
    case SortMode::ID: return fmt::to_string(hero.heroId);
    case SortMode::Type: return type < std::size(types) ? localised(types[type]) : "";
    default: return "";
    }
}
