/*
 * Lets the player open one of several chests and then reveals the rest. play() fills the grid from
 * the stage's prizes, waits for a click to set _chosen and asks the server which prize was drawn;
 * the click picks the chest, not its content. The chosen chest opens first and its prize flies to
 * the top bar, then the others open with what is left. Each chest trembles in a routine of its own
 * until open() stops it.
 */
#include "game/features/missions/TurnChallenge.h"

#include "engine/anim/Tween.h"
#include "engine/base/Random.h"
#include "engine/text/TextStore.h"
#include "game/battle/flow/BattleRequests.h"
#include "game/features/missions/UI_RewardCell.h"
#include "game/hub/LobbySceneController.h"
#include "game/net/ServerConnection.h"
#include "game/ui/SoundZManager.h"
#include "game/ui/TweenHelper.h"
#include "game/ui/widgets/GridRows.h"

COMPONENT(UI_RewardChallengeCell)
COMPONENT(TurnChallenge)

Routine UI_RewardChallengeCell::tremble() {
    // Drawn once per chest, so that they don't tremble in step; a draw of 0.5 gives a rest of 4
    // seconds.
    double rest = 2 + 4 * Random().unit();
    for (;;) {
        co_await seconds(rest);
        co_await shake(chest->object(), {10, 10, 0}, 0.3f, 5);
    }
}

// The prize is taken by value, because play() erases it from its list while this routine may still
// be running.
Routine UI_RewardChallengeCell::open(Reward prize) {
    stopRoutine("tremble");
    button->setTouchable(false);
    SoundZManager::Play("#sfx_048");
    co_await punchScale(chest->object(), {0.2f, -0.2f, 0}, 0.25f);
    chest->setSprite("icon_chest_open");
    makeCells(prize, true, [&]() -> Object& { return *place; }, [](UI_RewardCell& cell) { cell.skip(); });
    if (auto items = prize.TryGetItem(); !items.empty()) nameLabel->setText(localised(items.front().first->name));
    place->setScale(0);
    co_await scaleTo(*place, glm::vec3(1), 0.25f).ease(Ease::OutBack);
}

Routine TurnChallenge::play(int game_id, MapDataPtr map) {
    auto prizes = map->challengeRewardList;
    if (prizes.empty()) co_return;
    object().setActive(true);
    fillRows<UI_RewardChallengeCell>(*challengeItemGrid, "UI_RewardChallengeCell", prizes, [this](auto& chest, auto&) {
        chest.button->clicks.add(this, [this, chest = Ref(&chest)] { _chosen = chest; });
    });
    SoundZManager::Play("#sfx_001");
    co_await TweenHelper::slideIn(body->object(), canvasSize.x, 0.2f);
    for (auto& part : {textMsgBoxContainer, textMsgSpineContainer}) part->setActive(true);
    TweenHelper::slideIn(*textMsgBoxContainer, -canvasSize.x, 0.2f);
    TweenHelper::slideIn(*textMsgSpineContainer, canvasSize.x, 0.2f);
    co_await until([this] { return _chosen.get() != nullptr; });

    auto chests = challengeItemGrid->object().componentsBelow<UI_RewardChallengeCell>();
    for (auto* chest : chests) chest->button->setTouchable(false);
    auto bars = LobbySceneController::GetInstance().holdCounters(); // or they would tell what is in the chest
    auto drawn = co_await ServerConnection::GetInstance().ask(ActionClaimTurnLimitReward(game_id, map->map_id),
                                                              IfRefused::AskAgain);
    // Without an answer, -1 turns into the largest size_t, so the check below fails and the screen
    // just fades out.
    auto index = static_cast<std::size_t>(drawn ? drawn->drawnRewardIdx : -1);
    if (index < prizes.size()) {
        co_await moveTo(_chosen->object(), _chosen->object().position() + glm::vec3(0, 50, 0), 1);
        co_await _chosen->open(prizes[index]);
        auto from = _chosen->place->worldPosition();
        TweenHelper::claimRewardEffect(LobbySceneController::GetInstance().bars().rewardTargets(), prizes[index],
                                       {from, from, from, true});
        won(prizes[index]);
        co_await seconds(1);
        // The counters are let go only after the prize has had a second to fly.
        bars.reset();
        prizes.erase(prizes.begin() + static_cast<std::ptrdiff_t>(index));
        Random random(static_cast<std::uint64_t>(game_id));
        for (auto* chest : chests) {
            if (chest == _chosen.get() || prizes.empty()) continue;
            // With prizes A, B and C and index 1, the chosen chest shows B. The others draw from A
            // and C, and each is erased once used, so none appears twice.
            auto other = static_cast<std::ptrdiff_t>(random.below(static_cast<int>(prizes.size())));
            // Started without waiting, so that the remaining chests open together.
            chest->start(chest->open(prizes[static_cast<std::size_t>(other)]));
            prizes.erase(prizes.begin() + other);
        }
        co_await seconds(1.5);
    }
    co_await fadeTo(*body, 0, 0.2f);
    object().setActive(false);
}
