/*
 * Shows the hero of a player as a digging figure. show looks up the leader by account and loads
 * his figure, play sets its animation, and dropIn brings a hidden miner in behind an effect.
 */
#include "game/features/constellation/UI_StarMiner.h"

#include "game/core/InfoController.h"
#include "game/model/User.h"
#include "game/model/UserFriend.h"
#include "game/ui/FXLManager.h"
#include "game/ui/SoundZManager.h"

#include <fmt/format.h>

COMPONENT(UI_StarMiner)

namespace {
// Looks at the player's own default team first, then through the friends; without a team, a leader
// or a matching friend the result is null, and show falls back to the guide.
UserHeroPtr leaderOf(int accountId) {
    auto user = User::current();
    if (accountId == user->account_id) {
        auto team = user->getDefaultUserHeroTeam();
        auto leader =
            team ? team->teamHeroDict.find(UserHeroTeam::JobRoll::Leader) : decltype(team->teamHeroDict.end())();
        return team && leader != team->teamHeroDict.end() ? leader->second : nullptr;
    }
    if (auto friends = InfoController::GetInstance().getInstanceInfo<UserFriendList>())
        for (auto& player : *friends)
            if (player->accountId == accountId) return player->userHero;
    return nullptr;
}
} // namespace

void UI_StarMiner::show(int accountId) {
    auto leader = leaderOf(accountId);
    bool known = leader && leader->heroData;
    spineLoader->Load(known ? fmt::format("#{}-spine", leader->heroData->asset_key) : "#npc_001-spine");
}

void UI_StarMiner::play(std::string_view animation, float delay) {
    auto* figure = spineLoader->Spine();
    if (!figure) return;
    if (delay > 0)
        figure->queueAnimation(animation, true, delay);
    else
        figure->setAnimation(animation, true);
}

Routine UI_StarMiner::dropIn() {
    SoundZManager::Play("#sfx_022");
    // The effect goes under the parent, as the miner himself may still be inactive and would hide
    // it.
    if (auto* effect = FXLManager::playGFX("GFX0165", object().parent())) {
        effect->object().setPosition(object().position());
        effect->setSortingOrder(1);
        // The miner appears while the effect still plays: one of 2 seconds brings him in after
        // 0.8. Without an effect he is there at once.
        co_await seconds(0.4f * effect->duration());
    }
    object().setActive(true);
    play("mining00");
}

// Touches no miner, so one routine serves a whole group; it has no end of its own and has to be
// started on a component that stops it.
Routine UI_StarMiner::soundOfDigging() {
    co_await seconds(0.5);
    for (;;) {
        SoundZManager::PlayWithVaryPitch("#sfx_047");
        co_await seconds(0.8);
    }
}
