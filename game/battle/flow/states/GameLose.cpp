/*
 * Handles the end of a mission by defeat or by giving up. After a defeat, skills may still save
 * the team; if not, the player is offered a continue, which leads either to a revival and back
 * into the battle or to the report and the lobby. The stage reached is kept in the run and saved,
 * so that closing the app neither skips the offer nor loses a purchase. Giving up goes straight to
 * the report.
 */
#include "engine/scene/World.h"
#include "game/battle/flow/EffectCountdown.h"
#include "game/battle/flow/GameStates.h"
#include "game/core/DateTimeHelper.h"
#include "game/core/InfoController.h"

using Event = BattleServices::Event;
using AfterDefeat = InGameData::AfterDefeat;

Routine GameLose_GameState::play() {
    game.enableInput(false, false);
    run.autoMode = false;
    // Damage records and the OnGameOver skills were dealt with before that save, so they are not
    // repeated.
    bool answered = run.afterDefeat != AfterDefeat::Nothing; // before the game was closed
    if (answered) {
        _next = run.afterDefeat;
    } else {
        run.updateDamageRecords();
        co_await game.trigger({TriggerEvent::OnGameOver});
    }
    // Asked again because the skills may have revived the team. It is also false after a relaunch
    // if revive() had saved already; then no second continue is offered.
    if (game.checkIfGameLose()) {
        // Saved below, so that the next launch comes back to this state and still knows where to
        // go on.
        run.afterDefeat = _next;
        game.playClock.stop();
        game.save();
        game.services.track(Event::StageFail, run);
        co_await display.heroesDefeated();
        game.enableInput(false, true);
        if (!co_await offerContinue()) co_return co_await endMission();
        co_await revive();
        game.playClock.resume();
    }
    run.afterDefeat = AfterDefeat::Nothing;
    // Turn starts a turn, NextRound and RoundEnd both end the round, the first with true and the
    // second with false.
    if (_next == AfterDefeat::Turn)
        goTo<TurnStart_GameState>();
    else
        goTo<RoundEnd_GameState>(_next == AfterDefeat::NextRound);
}

Returning<bool> GameLose_GameState::offerContinue() {
    // A negative price means that no continue can be had; a free one costs 0 and needs no request
    // to the server.
    int price = game.settings.freeContinue ? 0 : run.continueRequireCredits;
    if (price < 0) co_return false;
    if (run.continueAskedAt && co_await buyContinue()) co_return true; // asked for before the game was closed
    bool accepted = co_await display.offerContinue(price, run.getGainedReward(!game.settings.freeContinue));
    if (game.settings.freeContinue) co_return true;
    if (!accepted) co_return false;
    // Comes back to the credits offer until there are enough. Declining it gives up the continue
    // as well.
    while (game.services.credit() < price) {
        if (!co_await display.offerCredits(price)) co_return false;
        game.services.track(Event::StageContinueWithPayment, run);
    }
    // Saved before the request goes out, so that a launch after a crash sends it again and doesn't
    // ask the player anew.
    run.continueAskedAt = DateTimeHelper::getCurrentTimeStamp();
    game.save();
    co_return co_await buyContinue() || co_await offerContinue(); // refused, he may try again or give up
}

// Sends the same request until it is answered. Whether a lost one was paid for, only the server knows.
Returning<bool> GameLose_GameState::buyContinue() {
    auto forget = [game = Ref(&game)] { // else the next launch would pay without a question
        if (!game) return;
        game->inGameData.continueAskedAt = 0;
        game->save();
    };
    ContinueOutcome outcome;
    for (;;) {
        auto cover = display.coverScreen();
        outcome = co_await game.services.buyContinue(run, outcome.noNetwork, forget);
        // Uncovers the screen before an error is shown.
        cover = nullptr;
        if (outcome.success) break;
        co_await display.showError(outcome.error, outcome.noNetwork);
        // The time is 0 only once forget has run; otherwise the request may still count and is
        // sent again.
        if (!run.continueAskedAt) co_return false;
    }
    // Not saved here. revive() saves it together with the restored health, so until then the saved
    // run still holds the request.
    run.continueAskedAt = 0;
    run.continueRequireCredits = outcome.nextPrice;
    game.services.track(Event::StageContinue, run);
    co_return true;
}

// Everything is done and saved at once, so that a continue that was paid for can't be lost.
Routine GameLose_GameState::revive() {
    for (auto& hero : run.inGameHeroList) clearHeroEffects(*hero);
    auto* leader = run.leaderHero();
    leader->team->trapStateList.clear();
    run.trapTriggeredEffectList.clear();
    run.globalAuraEffectData.removeAuraDisplay(Target::HeroTeam);
    // Needs the effects cleared above, and comes before the healing, which fills up to the new
    // maximum.
    leader->updateHpMaxAndCurrent(false); // without what the effects had made of it
    leader->updateCurrentHp(leader->maxHp());
    // Begun before the save but awaited after it, so the save doesn't wait for what is shown.
    Routine dice = game.activeSkill_resetAllDices();
    auto answers = game.skills.checkIfPassiveSkillTrigger({TriggerEvent::OnHeroTeamHpChanged});
    game.save();
    co_await display.revived();
    co_await std::move(dice);
    co_await game.play(std::move(answers));
}

Routine GameLose_GameState::endMission() {
    auto record = std::make_shared<EndGameTempData>(EndGameTempData::of(run));
    co_await game.sendReport(MissionReport::lost(run), record);
    record->layerBtnChosen = LoseAdviceChoice::Upgrade;
    record->missionThemeType = run.missionThemeType;
    // After a world boss the full record goes to the lobby with Upgrade chosen. Elsewhere the
    // player chooses, and the record is emptied down to that choice, or not passed on at all for
    // None.
    if (run.missionThemeType != MissionThemeType::WorldBoss) {
        auto choice = co_await display.adviseAfterDefeat();
        *record = {};
        record->layerBtnChosen = choice;
    }
    if (record->layerBtnChosen != LoseAdviceChoice::None) InfoController::GetInstance().setInstanceInfo(record);
    // The clock belongs to the world, so a changed speed would go on in the lobby.
    game.world().clock.scale = 1;
    display.leaveBattle(BattleDisplay::Next::Lobby);
}

Routine GameQuit_GameState::play() {
    game.enableInput(false, false);
    game.playClock.stop();
    game.services.track(Event::StageExist, run);
    run.updateDamageRecords(); // what skills have done in this turn counts as well
    auto report = MissionReport::lost(run);
    // A mission given up names no world boss, unlike one that was lost.
    report.world_boss_id = -1;
    co_await game.sendReport(std::move(report), std::make_shared<EndGameTempData>());
    game.world().clock.scale = 1;
    display.leaveBattle(BattleDisplay::Next::Lobby);
}
