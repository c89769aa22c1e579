#include "game/features/missions/MissionCompleteLayer.h"

#include "engine/anim/Tween.h"
#include "engine/text/TextStore.h"
#include "game/core/DatabaseZManager.h"
#include "game/core/InfoController.h"
#include "game/core/NumberText.h"
#include "game/core/Texts.h"
#include "game/core/UserDefaultZManager.h"
#include "game/features/missions/MissionCompleteLayerV2.h"
#include "game/features/missions/ResultGains.h"
#include "game/features/social/AddFriendPopupController.h"
#include "game/heroes/UI_HeroIconNode.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/HeroCollection.h"
#include "game/model/HeroGrowth.h"
#include "game/model/LocalSettingData.h"
#include "game/model/ThemeHelper.h"
#include "game/model/Tuto_Data.h"
#include "game/rewards/NewHero.h"
#include "game/rewards/ShareScreen.h"
#include "game/ui/Loading.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/SoundZManager.h"
#include "game/ui/TweenHelper.h"

#include <fmt/format.h>

#include <cmath>

COMPONENT(UI_HeroRewardDetailNode)
COMPONENT(MissionCompleteLayer)
LOBBY_SCREEN(MissionCompleteLayer, {.background = BGTag::StageMap, .backButton = false, .topButtons = false})

namespace {
constexpr float slideTime = 0.2f;

void showHero(const UserHeroPtr& hero, Object& place) {
    if (auto* icon = PoolHelper::Spawn<UI_HeroIconNode>(PoolType::UI, "UI_HeroIconNode", &place)) icon->init(hero);
}

Routine countUp(Ref<Label> label, std::int64_t number) {
    co_await Tween(
        0.5f, [] {}, [=](float share) { label->setText(grouped(std::llround(static_cast<double>(number) * share))); });
}
} // namespace

void UI_HeroRewardDetailNode::init(const UserHeroPtr& hero, int addedActiveSkillExp) {
    _hero = hero;
    _added = addedActiveSkillExp;
    showHero(hero, *heroIcon);
    heroNameLabel->setText(localised(hero->heroData->name));
    heroLevelLabel->setText(levelText(hero->level));
    skillNameLabel->setText(
        localised(hero->activeSkillName.empty() ? "[[common_empty_skill_name]]" : hero->activeSkillName));
    skillCountDownLabel->setText(std::to_string(hero->activeSkillCountdown));
}

Routine UI_HeroRewardDetailNode::updateActiveSkillExp() {
    auto learned = LocalSettingData::current()->skillDataList.find(_hero->heroData->active_skill_id);
    if (!learned || _hero->activeSkillLevel < 1) co_return;
    auto expOf = [&](int level) {
        if (level >= learned->max_level) return 0;
        auto rows = DatabaseZManager::getDataFromDB<HeroSkillLevel>(
            QueryEnum::GetHeroSkillLevelByMaxLv_MaxLvExp_Lv, {learned->max_level, learned->max_level_exp, level});
        return rows.empty() ? 0 : rows.front()->exp;
    };
    bool full = _hero->activeSkillLevel >= learned->max_level;
    auto steps = levelClimb(_hero->activeSkillLevel, _hero->activeSkillExp, full ? 0 : _added, expOf);
    skillLevelLabel->setText(fmt::format("{}/{}", levelText(steps.front().level), learned->max_level));
    skillExpBar->setValue(steps.front().from);
    if (_added == 0) co_return;
    skillExpLabel->setText(fmt::format("+{}", _added));
    skillExpUpContainer->setActive(true);
    skillExpUpContainer->setScale(0);
    co_await scaleTo(*skillExpUpContainer, glm::vec3(1), 0.3f).ease(Ease::OutBack);
    constexpr float wholeBar = 0.5f;
    for (auto& step : steps) {
        SoundZManager::Play("#sfx_004");
        skillLevelLabel->setText(fmt::format("{}/{}", levelText(step.level), learned->max_level));
        co_await Tween(
            wholeBar, [] {},
            [this, step](float share) { skillExpBar->setValue(step.from + (step.to - step.from) * share); });
    }
}

void MissionCompleteLayer::init(const LayerInfo& info) {
    _fromResults = valuesOf<MissionCompleteLayerInfo>(info).fromResults;
    auto& cache = InfoController::GetInstance();
    if (auto end = cache.getInstanceInfo<EndGameTempData>()) _end = *end;
    cache.resetInstanceInfo<EndGameTempData>();
    for (auto& part : {coinsAndExpPart, itemRewardPart}) part->setActive(false);
    if (_end.completedMap) showMission();
}

void MissionCompleteLayer::showMission() {
    auto& map = *_end.completedMap;
    missionNameLabel->setText(localised(map.name));
    if (auto theme = LocalSettingData::current()->themeList.find(map.theme_id))
        themeNameLabel->setText(localised(theme->name));
    auto goals = StageBonuses::of(map.map_id);
    for (std::size_t i = 0; i < achievementStarTemplate.size(); ++i) {
        achievementStarTemplate[i]->object().setActive(i < goals.size());
        if (i < goals.size()) achievementStarTemplate[i]->setSprite(goals[i]->unlocked ? "icon_star" : "icon_star_off");
    }
    requirementValueLabel->setText(std::to_string(ThemeHelper::energyCost(map.energy, map.theme_id)));
    int explored = UserDefaultZManager::GetInstance().Load<int>(std::to_string(map.map_id), FileType::MapExploration);
    ExplorationValueLabel->setText(fmt::format("{}%", explored));
    if (_end.usedTeam)
        for (auto& [role, hero] : _end.usedTeam->teamHeroDict) showHero(hero, teamGrid->object());
    if (_end.lastGameFriend && _end.lastGameFriend->userHero)
        showHero(_end.lastGameFriend->userHero, teamGrid->object());
    blocksTitle->setActive(!_end.bestComboBlockList.empty());
    for (auto& [block, count] : ComboBlock::getComboBlockDict(_end.bestComboBlockList))
        if (auto* row = PoolHelper::QuickSpawn(PoolType::UI, "BlockRecord", &blockGrid->object())) {
            row->find("size")->component<Label>()->setText(
                filled(localised("[[common_block_of]]"), {std::to_string(block.blockSize)}));
            row->find("count")->component<Label>()->setText("0");
        }
}

void MissionCompleteLayer::OnShowDone() {
    LobbyScreen::OnShowDone();
    if (_end.completedMap && !_showing.running()) _showing = start(showRecords());
}

Routine MissionCompleteLayer::showRecords() {
    constexpr std::string_view best = "HighestDamage";
    auto& files = UserDefaultZManager::GetInstance();
    bool record = files.Load<std::int64_t>(best, FileType::UserDefault) < _end.highest_totalDamageInOneTurn;
    if (record) files.Save(_end.highest_totalDamageInOneTurn, best, FileType::UserDefault);
    co_await countUp(damageLabel, _end.highest_totalDamageInOneTurn);
    newRecordContainer->setActive(record);
    start(countUp(oneElementLabel, _end.best_oneElement_DiceCleared));
    co_await countUp(twoElementsLabel, _end.best_twoElement_DiceCleared);
    auto rows = blockGrid->object().children().begin();
    for (auto& [block, count] : ComboBlock::getComboBlockDict(_end.bestComboBlockList))
        start(countUp((*rows++)->find("count")->component<Label>(), count));
}

void MissionCompleteLayer::onFacebookShareBtnClick() {
    start(shareScreen(shareBtn, fadeScreen));
}

// The first tap ends what moves, the next one leads on.
void MissionCompleteLayer::onLayerButtonClick() {
    world().service<Tweens>().completeAll();
    for (auto& cell : _cells)
        if (cell && cell->isOpening()) cell->skip();
    if (_showing.running()) return;
    using enum CompleteStage;
    SoundZManager::Play("#sfx_001");
    if (_stage == GameResultStage) {
        _stage = CoinsAndExpStage;
        _showing = start(showExp());
    } else if (_stage == CoinsAndExpStage) {
        _stage = ItemAndHeroStage;
        _showing = start(showFinds());
    } else {
        _stage = ChallengeStage;
        _showing = start(moveToNextLayer());
    }
}

Routine MissionCompleteLayer::showExp() {
    gameResultPart->setActive(false);
    coinsAndExpPart->setActive(true);
    co_await TweenHelper::slideIn(*coinsAndExpPart, canvasSize.x, slideTime);
    auto gained = _end.gainedReward.value_or(Reward());
    ResultGains gains(gained);
    co_await gains.countCoins(coinValueLabel);
    co_await gains.countExp(expValueLabel, userExpBar);
    auto learned = gained.TryGetHeroActiveSkill();
    std::vector<Ref<UI_HeroRewardDetailNode>> rows;
    for (auto& [role, hero] : _end.usedTeam ? _end.usedTeam->teamHeroDict : decltype(UserHeroTeam::teamHeroDict)()) {
        if (role == UserHeroTeam::JobRoll::Friend || !hero->heroData || hero->heroData->active_skill_id == 0) continue;
        auto* row = PoolHelper::Spawn<UI_HeroRewardDetailNode>(PoolType::UI, "UI_HeroRewardDetailNode",
                                                               &heroExpNodePart->object());
        if (!row) continue;
        auto now = UserHeroList::current()->find(hero->userHeroId);
        row->init(now ? now : hero, learned[hero->userHeroId]);
        rows.emplace_back(row);
    }
    heroExpNodePart->reposition();
    for (auto& row : rows) co_await row->updateActiveSkillExp();
}

void MissionCompleteLayer::addFinds(std::string_view title, const Reward& finds) {
    constexpr std::size_t perRow = 5;
    std::size_t first = _cells.size();
    auto place = [&]() -> Object& {
        if (_cells.size() == first) {
            auto* head = PoolHelper::QuickSpawn(PoolType::UI, "FindsTitle", &table->object());
            head->find("word")->component<Label>()->setText(localised(title));
        }
        if ((_cells.size() - first) % perRow == 0)
            PoolHelper::QuickSpawn(PoolType::UI, "RewardCellGrid", &table->object());
        return *table->object().children().back()->find("cells");
    };
    makeCells(finds, false, place, [this](UI_RewardCell& cell) { _cells.emplace_back(&cell); });
}

Routine MissionCompleteLayer::showFinds() {
    coinsAndExpPart->setActive(false);
    auto gained = _end.gainedReward.value_or(Reward());
    Reward things(gained.rewardDict), chips, heroes; // crystals are things, too
    Dict items, chipItems;
    for (auto& [item, count] : gained.TryGetItem())
        (item->itemType() == Item::ItemType::Chip ? chipItems : items)[std::to_string(item->item_id)] = count;
    things.rewardDict["item"] = items;
    things.rewardDict.erase("hero");
    chips.rewardDict["item"] = chipItems;
    if (auto* won = gained.rewardDict.if_contains("hero")) heroes.rewardDict["hero"] = *won;
    addFinds("[[common_tools]]", things);
    addFinds("[[common_chip]]", chips);
    addFinds("[[common_hero_warehouse]]", heroes);
    if (_cells.empty()) {
        _stage = CompleteStage::ChallengeStage;
        co_return co_await moveToNextLayer();
    }
    itemRewardPart->setActive(true);
    table->reposition();
    scrollView->measure();
    scrollView->toStart();
    co_await TweenHelper::slideIn(*itemRewardPart, canvasSize.x, slideTime);
    constexpr glm::vec2 rowSize(184, 220);
    for (auto& cell : _cells) {
        scrollView->reveal(cell->object(), rowSize, false);
        co_await cell->open();
        if (auto hero = cell->hero(); hero && HeroCollectionHelper::IsNewHero(hero->hero_id)) {
            HeroCollectionHelper::SaveHero(hero->hero_id);
            co_await ShowNewHeroes({hero});
        }
    }
}

Routine MissionCompleteLayer::moveToNextLayer() {
    if (_fromResults) {
        back();
        co_return;
    }
    co_await MissionCompleteLayerV2::goddessSpeaks(Tuto_Phase::FollowScout);
    bool goOn = true;
    co_await offerFriendship(_end.lastGameFriend, goOn);
    Loading::LoadScene("DownloadScene");
}
