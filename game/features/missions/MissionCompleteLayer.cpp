#include "game/features/missions/MissionCompleteLayer.h"

#include "engine/anim/Tween.h"
#include "engine/base/Random.h"
#include "engine/text/TextStore.h"
#include "game/battle/flow/BattleRequests.h"
#include "game/core/DatabaseZManager.h"
#include "game/core/InfoController.h"
#include "game/core/Texts.h"
#include "game/core/UserDefaultZManager.h"
#include "game/features/missions/LevelClimb.h"
#include "game/features/missions/MissionCompleteLayerV2.h"
#include "game/features/social/AddFriendPopupController.h"
#include "game/model/HeroCollection.h"
#include "game/model/HeroGrowth.h"
#include "game/model/LocalSettingData.h"
#include "game/net/ServerConnection.h"
#include "game/rewards/NewHero.h"
#include "game/ui/Loading.h"
#include "game/ui/PoolHelper.h"

#include <fmt/format.h>

COMPONENT(UI_HeroRewardDetailNode)
COMPONENT(UI_RewardChallengeCell)
COMPONENT(MissionCompleteLayer)
LOBBY_SCREEN(MissionCompleteLayer, {.backKey = BackKey::Nothing, .background = BGTag::StageMap, .backButton = false})

void UI_HeroRewardDetailNode::init(const UserHero& hero, int addedActiveSkillExp) {
    _hero = hero;
    _added = addedActiveSkillExp;
    heroNameLabel->setText(localised(hero.heroData->name));
    skillNameLabel->setText(
        localised(hero.activeSkillName.empty() ? "[[common_empty_skill_name]]" : hero.activeSkillName));
    skillExpLabel->setText("+0");
}

Routine UI_HeroRewardDetailNode::updateActiveSkillExp() {
    auto skill = LocalSettingData::current()->skillDataList.find(_hero.heroData->active_skill_id);
    if (!skill || _hero.activeSkillLevel < 1) co_return;
    auto expOf = [&](int level) {
        if (level >= skill->max_level) return 0;
        auto rows = DatabaseZManager::getDataFromDB<HeroSkillLevel>(QueryEnum::GetHeroSkillLevelByMaxLv_MaxLvExp_Lv,
                                                                    {skill->max_level, skill->max_level_exp, level});
        return rows.empty() ? 0 : rows.front()->exp;
    };
    constexpr float wholeBar = 0.5f;
    bool full = _hero.activeSkillLevel >= skill->max_level;
    for (auto& step : levelClimb(_hero.activeSkillLevel, _hero.activeSkillExp, full ? 0 : _added, expOf)) {
        skillLevelLabel->setText(fmt::format("{}/{}", levelText(step.level), skill->max_level));
        co_await Tween(
            wholeBar, [] {},
            [this, step](float part) { skillExpBar->setValue(step.from + (step.to - step.from) * part); });
    }
    skillExpLabel->setText(fmt::format("+{}", _added));
}

void MissionCompleteLayer::init(const LayerInfo&) {
    auto& info = InfoController::GetInstance();
    if (auto end = info.getInstanceInfo<EndGameTempData>()) _end = *end;
    info.resetInstanceInfo<EndGameTempData>();
    if (!_end.completedMap) return;
    missionNameLabel->setText(localised(_end.completedMap->name));
    for (auto& part : {coinsAndExpPart, itemRewardPart, challengePart}) part->setActive(false);
    showRecords();
}

void MissionCompleteLayer::showRecords() {
    constexpr std::string_view best = "HighestDamage";
    auto& files = UserDefaultZManager::GetInstance();
    bool record = files.Load<std::int64_t>(best, FileType::UserDefault) < _end.highest_totalDamageInOneTurn;
    if (record) files.Save(_end.highest_totalDamageInOneTurn, best, FileType::UserDefault);
    newRecordContainer->setActive(record);
    damageLabel->setText(std::to_string(_end.highest_totalDamageInOneTurn));
    diceLabel->setText(fmt::format("{} · {}", _end.best_oneElement_DiceCleared, _end.best_twoElement_DiceCleared));
    std::string blocks;
    for (auto& [block, count] : ComboBlock::getComboBlockDict(_end.bestComboBlockList))
        blocks += fmt::format("{}{} × {}", blocks.empty() ? "" : "   ", block.blockSize, count);
    blocksLabel->setText(blocks);
}

// The first tap ends what moves, the next one leads on.
void MissionCompleteLayer::onLayerButtonClick() {
    world().service<Tweens>().completeAll();
    for (auto& cell : _cells)
        if (cell && cell->isOpening()) cell->skip();
    if (_showing.running()) return;
    using enum CompleteStage;
    if (_stage == GameResultStage) {
        _stage = CoinsAndExpStage;
        _showing = start(showExp());
    } else if (_stage == CoinsAndExpStage) {
        _stage = ItemAndHeroStage;
        _showing = start(showFinds());
    } else if (_stage == ItemAndHeroStage) {
        _stage = ChallengeStage;
        _showing = start(moveToNextLayer());
    }
}

Routine MissionCompleteLayer::showExp() {
    gameResultPart->setActive(false);
    coinsAndExpPart->setActive(true);
    auto gained = _end.gainedReward.value_or(Reward());
    coinValueLabel->setText(std::to_string(gained.TryGetCoin().value_or(0)));
    expValueLabel->setText(std::to_string(gained.TryGetExp().value_or(0)));
    auto learned = gained.TryGetHeroActiveSkill();
    std::vector<UI_HeroRewardDetailNode*> rows;
    for (auto& [role, hero] : _end.usedTeam ? _end.usedTeam->teamHeroDict : decltype(UserHeroTeam::teamHeroDict)()) {
        if (role == UserHeroTeam::JobRoll::Friend || !hero->heroData || hero->heroData->active_skill_id == 0) continue;
        auto* row = PoolHelper::Spawn<UI_HeroRewardDetailNode>(PoolType::UI, "UI_HeroRewardDetailNode",
                                                               &heroExpNodePart->object());
        if (!row) continue;
        row->init(*hero, learned[hero->userHeroId]);
        rows.push_back(row);
    }
    heroExpNodePart->reposition();
    for (auto* row : rows) co_await row->updateActiveSkillExp();
}

Routine MissionCompleteLayer::showFinds() {
    coinsAndExpPart->setActive(false);
    makeCells(
        _end.gainedReward.value_or(Reward()), false, [this]() -> Object& { return finds->object(); },
        [this](UI_RewardCell& cell) { _cells.emplace_back(&cell); });
    if (_cells.empty()) {
        _stage = CompleteStage::ChallengeStage;
        co_return co_await moveToNextLayer();
    }
    itemRewardPart->setActive(true);
    finds->reposition();
    for (auto& cell : _cells) {
        co_await cell->open();
        if (auto hero = cell->hero(); hero && HeroCollectionHelper::IsNewHero(hero->hero_id)) {
            HeroCollectionHelper::SaveHero(hero->hero_id);
            co_await ShowNewHeroes({hero});
        }
    }
}

Routine MissionCompleteLayer::moveToNextLayer() {
    co_await MissionCompleteLayerV2::goddessSpeaks("5.15");
    bool goOn = true;
    co_await offerFriendship(_end.lastGameFriend, goOn);
    Loading::LoadScene("DownloadScene");
}

// --- The turn challenge: a chest for each of the stage's prizes

void MissionCompleteLayer::showChallenge() {
    for (auto& part : {gameResultPart, coinsAndExpPart, itemRewardPart}) part->setActive(false);
    challengePart->setActive(true);
    for (std::size_t i = 0; i < _end.completedMap->challengeRewardList.size(); ++i)
        if (auto* chest = PoolHelper::Spawn<UI_RewardChallengeCell>(PoolType::UI, "UI_RewardChallengeCell",
                                                                    &challengeItemGrid->object()))
            chest->button->clicks.add(this, [this, chest = Ref(chest)] {
                if (!_showing.running()) _showing = start(openChest(chest));
            });
    challengeItemGrid->reposition();
}

Routine MissionCompleteLayer::openChest(Ref<UI_RewardChallengeCell> chosen) {
    auto drawn = co_await ServerConnection::GetInstance().ask(
        ActionClaimTurnLimitReward(_end.completedGameId, _end.completedMap->map_id), IfRefused::AskAgain);
    if (!drawn) co_return; // he may choose again
    auto prizes = _end.completedMap->challengeRewardList;
    auto index = static_cast<std::size_t>(drawn->drawnRewardIdx);
    if (index >= prizes.size()) co_return;
    auto open = [](UI_RewardChallengeCell& chest, const Reward& prize) {
        chest.closed->setActive(false);
        chest.button->setTouchable(false);
        makeCells(prize, true, [&]() -> Object& { return *chest.place; }, [](UI_RewardCell& cell) { cell.skip(); });
    };
    open(*chosen, prizes[index]);
    prizes.erase(prizes.begin() + static_cast<std::ptrdiff_t>(index));
    co_await seconds(1);
    Random random(static_cast<std::uint64_t>(_end.completedGameId));
    for (auto* chest : challengeItemGrid->object().componentsBelow<UI_RewardChallengeCell>()) {
        if (chest == chosen || prizes.empty()) continue;
        auto other = static_cast<std::ptrdiff_t>(random.below(static_cast<int>(prizes.size())));
        open(*chest, prizes[static_cast<std::size_t>(other)]);
        prizes.erase(prizes.begin() + other);
    }
}
