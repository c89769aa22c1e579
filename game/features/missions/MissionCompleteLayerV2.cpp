/*
 * Plays the results of a battle and then leads on to the next screen. init takes the battle's data
 * out of the info cache into _end and sets the facts that stand still. OnShowDone then starts
 * celebrate, which claims the stage's goals and, after a win, shows stars, coins, experience and
 * reward cells one after another. These steps hand on their work through _bonuses, _claimed and
 * _finds, so claiming comes before building the cells, and building before showing. A tap raises
 * _taps, which cuts short the pause then running. Lobby, again and next all go through leave.
 */
#include "game/features/missions/MissionCompleteLayerV2.h"

#include "engine/anim/Tween.h"
#include "engine/base/AtEnd.h"
#include "engine/device/Reporting.h"
#include "engine/text/TextStore.h"
#include "game/battle/view/BattleScene.h"
#include "game/core/DateTimeHelper.h"
#include "game/core/InfoController.h"
#include "game/core/NumberText.h"
#include "game/features/missions/MissionDetailPopupController.h"
#include "game/features/social/AddFriendPopupController.h"
#include "game/hub/LobbySceneController.h"
#include "game/hub/MissionRoad.h"
#include "game/model/Entries.h"
#include "game/model/HeroCollection.h"
#include "game/model/LocalSettingData.h"
#include "game/model/MissionRequests.h"
#include "game/model/TrackingHelper.h"
#include "game/model/Tuto_Data.h"
#include "game/model/User.h"
#include "game/net/ServerConnection.h"
#include "game/purchases/SpecialOfferZManager.h"
#include "game/rewards/Claim.h"
#include "game/rewards/NewHero.h"
#include "game/ui/DialogPopup.h"
#include "game/ui/FXLManager.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/SoundZManager.h"
#include "game/ui/WidgetHelper.h"

#include <fmt/format.h>

COMPONENT(MissionCompleteLayerV2)
LOBBY_SCREEN(MissionCompleteLayerV2, {.backKey = BackKey::Nothing,
                                      .background = BGTag::StageMap,
                                      .backButton = false,
                                      .waysOut = false,
                                      .music = "#bgm_2"})

namespace {
// The id starts at 0, so a name for which nothing is read gives 0.
int tutorialStage(std::string_view name) {
    int id = 0;
    readOptional(LocalSettingData::current()->tutorialIDInfoDict, name, id);
    return id;
}

LobbyBars& bars() {
    return LobbySceneController::GetInstance().bars();
}
} // namespace

void MissionCompleteLayerV2::init(const LayerInfo&) {
    auto& info = InfoController::GetInstance();
    // _end gets its copy before the cache entry is reset, and the screen works from that copy
    // alone. onDetailsClick has to put the data back for the screen that it opens.
    if (auto end = info.getInstanceInfo<EndGameTempData>()) _end = *end;
    info.resetInstanceInfo<EndGameTempData>();
    // Without a finished map nothing is set up here. OnShowDone makes the same check, and the
    // methods that dereference completedMap without asking rely on it.
    if (!_end.completedMap) return;
    auto& map = *_end.completedMap;
    if (auto theme = LocalSettingData::current()->themeList.find(map.theme_id)) _kind = theme->missionThemeType;
    // _kind must be settled by now, since the next map is looked up with it. An unknown theme
    // leaves it at Normal.
    _next = MissionRoad::TryGetNextMap(_kind, map.theme_id, map.map_id);
    // Only the heroes of the mission itself are noted here; those from the stage's goals join in
    // claimBonuses, once the claim has succeeded.
    for (auto& hero : _end.gainedReward.value_or(Reward()).TryGetHero())
        if (HeroCollectionHelper::IsNewHero(hero->hero_id)) _newHeroes.insert(hero->hero_id);
    SpecialOfferZManager::GetInstance().updateStats("dailyMissionCompleteCount");
    showFacts();
    // _gains exists only after a win. celebrate dereferences it behind its own won() check, so the
    // two conditions have to stay the same.
    if (won()) _gains.emplace(_end.gainedReward.value_or(Reward()));
}

bool MissionCompleteLayerV2::isFirstStage() const {
    return _end.completedMap->map_id == tutorialStage("stage_1");
}

void MissionCompleteLayerV2::showFacts() {
    auto& map = *_end.completedMap;
    auto theme = LocalSettingData::current()->themeList.find(map.theme_id);
    // A Normal or unknown theme shows the map's name alone. Otherwise the theme goes in front:
    // theme "Cave" and map "3" give "Cave-3".
    missionNameLabel->setText(_kind == MissionThemeType::Normal || !theme
                                  ? localised(map.name)
                                  : fmt::format("{}-{}", localised(theme->name), localised(map.name)));
    totalDamageValueLabel->setText(grouped(_end.cumulative_Damage));
    diceClearValueLabel->setText(grouped(_end.total_DiceCleared));
    timeUsedLabel->setText(won() ? DateTimeHelper::getTimeUsedStringWithFormat(_end.play_time) : "-");
    // -1 stands for a battle without a world boss, so a progress of 0 still counts as a boss
    // battle. It gets the ranking button in place of the next button.
    bool boss = _end.world_boss_progress != -1;
    markTitleContainer->setActive(boss);
    markValueLabel->setText(boss ? grouped(_end.world_boss_progress) : "");
    for (auto& star : achievementStarTemplate) star->object().setActive(false);
    nextButton->object().setActive(!boss);
    rankingButton->object().setActive(boss);
    againButton->setTouchable(MissionRoad::validThemeWithLockCheck(map.theme_id));
    coinValueLabel->setText("0");
    expValueLabel->setText("0");
    // After a defeat the title and the buttons are there from the start. After a win they stay
    // hidden, because celebrate slides the title in and brings the buttons at its end.
    titleAndDetailPart->setActive(!won());
    coinsAndExpPart->setActive(false);
    itemRewardPart->setActive(false);
    BtnContainer->setActive(!won());

    // The tour leads on from here.
    if (!isFirstStage() || Tuto_Data::current()->IsFinishedTutor(Tuto_Step::Finished_STAGE_BATTLE)) return;
    // On the first stage, until this tutorial step is finished, neither next nor again can be
    // pressed.
    nextButton->setTouchable(false);
    againButton->setTouchable(false);
    ServerConnection::GetInstance().sendQuietly(ActionUpdateTutorialStep(Tuto_Step::Finished_STAGE_BATTLE));
}

void MissionCompleteLayerV2::OnShowDone() {
    LobbyScreen::OnShowDone();
    if (!_end.completedMap) return;
    BattleScene::GetInstance().resultsShown(_end.completedGameId); // not while they were still covered
    // The screen is shown again whenever the player comes back to it, but the celebration runs
    // only the first time. If he left through the popup's team button, _editedTeams is set, and
    // next is pressed for him so that he returns to the stage he was preparing.
    if (!std::exchange(_celebrated, true))
        start(celebrate(), "celebrate");
    else if (std::exchange(_editedTeams, false)) // for the next stage
        onNextButtonClick();
}

// --- What was won, one after the other

Routine MissionCompleteLayerV2::celebrate() {
    // This runs however the routine ends, be it an early co_return after a defeat or the last
    // line, so each way out brings the buttons. The layer may be gone by then, hence the check of
    // self.
    AtEnd leadOn([self = Ref(this)] {
        if (!self) return;
        self->_gains.reset(); // the top bar shows the truth again
        self->showButtons();
    });
    if (won()) {
        titleAndDetailPart->setActive(true);
        TweenHelper::slideIn(*titleAndDetailPart, -canvasSize.x, 0.2f);
    }
    // Goals are claimed after a defeat too; what follows the next check is for a win only.
    co_await claimBonuses();
    if (!won()) co_return;
    // Needs _claimed, so it can't move above claimBonuses.
    makeFinds();
    FXLManager::playGFX("GFX0273", gachaEffectContainer);
    co_await showStars();
    coinsAndExpPart->setActive(true);
    TweenHelper::slideIn(*coinsAndExpPart, canvasSize.x, 0.2f);
    co_await pause(0.3);
    co_await _gains->countCoins(coinValueLabel);
    co_await pause(0.3);
    co_await _gains->countExp(expValueLabel);
    if (_gains->levelUp())
        Reporting::GetInstance().attribute("af_level_achieved", {{"af_level", std::to_string(User::current()->level)}});
    co_await pause(0.1);
    if (!_finds.empty()) co_await showFinds();
    if (!_end.challengeSuccess) co_return;
    _gains.reset(); // the player may take his time over the chests
    // The prize joins the cells already there, and all are turned at once instead of one by one.
    // layFinds is needed again because a row may have been added, and because showFinds, which
    // otherwise makes the part visible, was skipped if there was nothing to show before.
    turnChallenge->won.add(this, [this](const Reward& prize) {
        addFinds(prize, true, -1);
        for (auto& find : _finds) find.cell->skip();
        layFinds();
    });
    fadeTo(scrollView->panel(), 0, 0.2f); // the chests stand there, and on a tall screen they cover less
    // Declared after leadOn and therefore destroyed before it: the cells start to fade back in
    // before the buttons appear.
    AtEnd back([self = Ref(this)] {
        if (self) fadeTo(self->scrollView->panel(), 1, 0.2f);
    });
    co_await turnChallenge->play(_end.completedGameId, _end.completedMap);
}

// What the stage's goals bring is claimed in one go. If that fails, what the mission itself brought is shown.
Routine MissionCompleteLayerV2::claimBonuses() {
    // What was known before the battle is dropped first, so that the goals are learnt anew with
    // this battle's result.
    StageBonuses::forget();
    co_await StageBonuses::learn();
    _bonuses = StageBonuses::of(_end.completedMap->map_id);
    auto ids = StageBonuses::claimable(_bonuses);
    if (ids.empty()) co_return;
    // Collected before the claim but merged into _newHeroes only after it succeeds. A failed claim
    // leaves both _newHeroes and _claimed as they were.
    std::set<int> newHeroes; // the claim adds them to the collection
    for (auto& bonus : _bonuses)
        for (auto& hero : bonus->reward.TryGetHero())
            if (std::ranges::count(ids, bonus->id) && HeroCollectionHelper::IsNewHero(hero->hero_id))
                newHeroes.insert(hero->hero_id);
    auto claim = co_await ServerConnection::GetInstance().ask(StageBonuses::claim(ids), IfRefused::AskAgain);
    if (!claim) co_return StageBonuses::forget(); // whatever became of it, the next screen asks
    _newHeroes.merge(newHeroes);
    // The place is the goal's index in _bonuses, which is also the index of its star. If the claim
    // brings rewards for the first and third of three goals, _claimed holds places 0 and 2.
    for (std::size_t place = 0; place < _bonuses.size(); ++place)
        if (auto reward = claim->rewards.find(_bonuses[place]->id); reward != claim->rewards.end())
            _claimed.emplace_back(static_cast<int>(place), reward->second);
}

// Appends the cells of one reward to _finds and to the table. star is the index of the goal that
// brought it, or -1 for anything else.
void MissionCompleteLayerV2::addFinds(const Reward& reward, bool coins, int star) {
    constexpr std::size_t perRow = 5;
    auto place = [&]() -> Object& {
        // A new row begins whenever the count of finds is a multiple of five: the first find opens
        // row one, the sixth, at size 5, opens row two. Each cell must therefore be in _finds
        // before the place for the next is asked for.
        if (_finds.size() % perRow == 0) PoolHelper::QuickSpawn(PoolType::UI, "RewardCellGrid", &table->object());
        auto* row = table->object().children().back()->find("cells");
        return *row;
    };
    bool first = true;
    auto add = [&](UI_RewardCell& cell) {
        // Only a goal's first cell carries the reward, so that it flies out of the star once and
        // not once per cell.
        _finds.push_back({&cell, star, first && star >= 0 ? std::optional(reward) : std::nullopt});
        first = false;
    };
    makeCells(reward, coins, place, add);
}

// Lines up the mission's own finds first, then those of each claimed goal. Only the mission's own
// are reported here.
void MissionCompleteLayerV2::makeFinds() {
    auto gained = _end.gainedReward.value_or(Reward());
    auto report = [&](std::string_view kind, int id, int count) {
        Reporting::GetInstance().event(
            "Stage", "Get Reward", fmt::format("(Map Id: {} | {} Id: {})", _end.completedMap->map_id, kind, id), count);
    };
    for (auto& [item, count] : gained.TryGetItem()) report("Item", item->item_id, count);
    for (auto& hero : gained.TryGetHero()) report("Hero", hero->hero_id, 1);
    addFinds(gained, false, -1);
    for (auto& [place, reward] : _claimed) addFinds(reward, true, place);
    // Cells from goals stay hidden until showFind has let their reward fly out of the star.
    for (auto& find : _finds)
        if (find.star >= 0) find.cell->object().setActive(false);
}

Routine MissionCompleteLayerV2::showStars() {
    if (_end.world_boss_progress != -1) co_return;
    // Stops at the shorter of the two lists, so stars without a goal stay hidden as showFacts left
    // them.
    for (std::size_t i = 0; i < achievementStarTemplate.size() && i < _bonuses.size(); ++i) {
        auto& star = *achievementStarTemplate[i];
        bool lit = _bonuses[i]->unlocked;
        star.setSprite(lit ? "star_won" : "star_missed");
        star.object().setActive(true);
        if (!lit) continue;
        // The normal size is read before the star is enlarged, since the tween has to end there:
        // from 1.8 times back to 1.
        auto size = star.object().scale();
        star.object().setScale(size * 1.8f);
        scaleTo(star.object(), size, 0.25f).ease(Ease::OutBack);
        FXLManager::playGFX("GFX0186", &star.object());
        co_await pause(0.2);
    }
}

void MissionCompleteLayerV2::layFinds() {
    itemRewardPart->setActive(true);
    table->reposition();
    scrollView->measure();
    scrollView->toStart();
    // Up to five finds fit in one row and need no scrolling.
    scrollView->setTouchable(_finds.size() > 5);
    if (auto finds = areaBelow(table->object(), table->object(), false)) { // few lie in the middle of their room
        // In a panel 500 high, finds 220 high leave a room of 280, and the part moves to -140. If
        // the finds are higher than the panel, room is negative and min keeps the position at 0.
        float room = scrollView->panel().size().y - finds->size().y;
        itemRewardPart->setPosition({0, std::min(0.f, -room / 2), 0});
    }
}

Routine MissionCompleteLayerV2::showFinds() {
    SoundZManager::Play("#sfx_001");
    layFinds();
    TweenHelper::slideIn(*table->object().parent(), canvasSize.x, 0.2f);
    co_await pause(0.3);
    // showFind holds a reference into _finds while it waits, so nothing may be added to the vector
    // during this loop. The prize of the turn challenge is safe to add because its handler is
    // attached only afterwards.
    for (auto& find : _finds) co_await showFind(find);
}

Routine MissionCompleteLayerV2::showFind(Find& find) {
    constexpr glm::vec2 rowSize(184, 220);
    scrollView->reveal(find.cell->object(), rowSize, false);
    if (find.star >= 0) {
        if (find.flies) { // out of its star
            auto from = achievementStarTemplate[static_cast<std::size_t>(find.star)]->object().worldPosition();
            TweenHelper::claimRewardEffect(bars().rewardTargets(), *find.flies,
                                           {from, from, from, false, destination->worldPosition()});
            co_await pause(0.3);
        }
        find.cell->object().setActive(true);
    }
    co_await find.cell->open();
    // erase gives 1 only the first time, so a hero who turns up in two cells is presented once.
    if (auto hero = find.cell->hero(); hero && _newHeroes.erase(hero->hero_id)) {
        co_await ShowNewHeroes({hero});
        HeroCollectionHelper::SaveHero(hero->hero_id);
    } else if (find.star >= 0) {
        co_await pause(0.5);
    }
}

void MissionCompleteLayerV2::showButtons() {
    BtnContainer->setActive(true);
    detailsBtn->setActive(won() && _end.completedMap);
    // The callback is taken out before it is called, so it runs once even if showButtons comes
    // round again.
    if (auto done = std::exchange(tuto_onUISetupDone, nullptr)) done();
    for (auto [stage, step] : {std::pair("stage_1", UserStep::Finish_Stage_1),
                               {"stage_2", UserStep::Finish_Stage_2},
                               {"stage_3", UserStep::Finish_Stage_3}})
        if (won() && _end.completedMap->map_id == tutorialStage(stage)) TrackingHelper::checkUserPlayProgress(step);
}

// Waits for game time to pass or for a tap. The count of taps is taken when the pause begins: if
// it starts at 2, the next tap makes it 3 and ends it. Earlier taps don't shorten it.
Routine MissionCompleteLayerV2::pause(double length) {
    co_await until([this, taps = _taps, end = world().clock.game() + length] {
        return _taps != taps || world().clock.game() >= end;
    });
}

// One tap ends the running pause, completes the tweens and skips the cells that are just opening;
// the celebration then goes on with its next step. Once the buttons are there, it also lets the
// goddess speak, unless she already does.
void MissionCompleteLayerV2::onLayerButtonClick() {
    ++_taps;
    world().service<Tweens>().completeAll();
    for (auto& find : _finds)
        if (find.cell && find.cell->isOpening()) find.cell->skip();
    if (BtnContainer->activeSelf() && !runsRoutine("goddess")) start(goddessSpeaks(Tuto_Phase::FirstHeroes), "goddess");
}

// phase is taken by value because the routine goes on after its caller has returned.
Routine MissionCompleteLayerV2::goddessSpeaks(std::string phase) {
    auto tutorial = Tuto_Data::current();
    if (!tutorial->IsFinishedTutor(Tuto_Step::Finished_BATTLE) || tutorial->current_phase != phase) co_return;
    using enum DialogData::Emotion;
    std::vector<std::string> sentences;
    for (auto* key : {"[[dialog_tuto_89_content]]", "[[dialog_tuto_90_content]]", "[[dialog_tuto_91_content]]"})
        sentences.push_back(localised(key));
    co_await DialogPopup::PlayDialog(
        {DialogData::setDialogData("npc_003", localised("[[common_goddess]]"), sentences, {Shock, None, Evil}, true,
                                   DialogData::Position::P_3, true)},
        false);
    // The phase moves on only after the dialogue has been played to its end.
    Tuto_Data::setPhase(Tuto_Phase::Download);
}

// --- Where to go next

void MissionCompleteLayerV2::onLobbyButtonClick() {
    auto& offers = SpecialOfferZManager::GetInstance();
    offers.updateStats("battleToLobbyCount");
    offers.show(SpecialOfferType::MissionComplete_To_Lobby);
    start(leave(Way::Lobby), "leave");
}

void MissionCompleteLayerV2::onAgainButtonClick() {
    auto& offers = SpecialOfferZManager::GetInstance();
    offers.updateStats("battleTryAgainCount");
    offers.show(SpecialOfferType::MissionComplete_Try_Again);
    start(leave(Way::Again), "leave");
}

void MissionCompleteLayerV2::onNextButtonClick() {
    start(leave(Way::Next), "leave");
}

// Friendship is offered at the first attempt to leave only. _offered is set before the answer is
// awaited, so if the offer holds the player here, his next press goes straight on. Without a
// finished map each way leads home.
Routine MissionCompleteLayerV2::leave(Way way) {
    if (!std::exchange(_offered, true) && !co_await offerFriendship(_end.lastGameFriend)) co_return;
    if (way == Way::Lobby || !_end.completedMap) co_return LobbySceneController::GetInstance().home();
    auto& map = *_end.completedMap;
    if (way == Way::Again)
        StageEntrance::enter(map);
    else if (MissionRoad::goesOnTo(_next, _kind))
        MissionDetailPopupController::open(*_next).teamWanted.add(this, [this] { _editedTeams = true; });
}

void MissionCompleteLayerV2::onDetailsClick() {
    // A copy goes back into the cache, and _end stays whole for this screen and for another press.
    InfoController::GetInstance().setInstanceInfo(EndGameTempData(_end));
    LobbySceneController::GetInstance().push("MissionCompleteLayer", {{"fromResults", true}});
}

void MissionCompleteLayerV2::onRankingBtnClick() {
    auto& map = *_end.completedMap;
    MissionRoad::openMissions(MissionThemeType::WorldBoss, map.theme_id, map.map_id, true);
}
