/*
 * Leads through a finished mission in parts, one after another: records, coins and experience,
 * finds, and then out. init takes the result out of InfoController into _end, and all parts read
 * from there. onLayerButtonClick is the switch: it moves _stage on and starts the routine of the
 * next part in _showing, but not while the previous one still runs. Each hero's row works out its
 * climb in init and plays it later in updateActiveSkillExp, so the rows can slide in first and
 * then fill up in turn.
 */
#include "game/features/missions/MissionCompleteLayer.h"

#include "engine/anim/Tween.h"
#include "engine/text/TextStore.h"
#include "game/core/DatabaseZManager.h"
#include "game/core/InfoController.h"
#include "game/core/NumberText.h"
#include "game/core/Texts.h"
#include "game/core/UserDefaultZManager.h"
#include "game/features/missions/MissionCompleteLayerV2.h"
#include "game/features/social/AddFriendPopupController.h"
#include "game/heroes/UI_HeroIconNode.h"
#include "game/heroes/UI_HeroSkillNode.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/HeroCollection.h"
#include "game/model/HeroGrowth.h"
#include "game/model/LocalSettingData.h"
#include "game/model/Tuto_Data.h"
#include "game/rewards/NewHero.h"
#include "game/rewards/ShareScreen.h"
#include "game/ui/FXLManager.h"
#include "game/ui/Loading.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/SoundZManager.h"
#include "game/ui/TweenHelper.h"

#include <fmt/format.h>

#include <cmath>

COMPONENT(UI_HeroRewardDetailNode)
COMPONENT(MissionCompleteLayer)
LOBBY_SCREEN(MissionCompleteLayer,
             {.background = BGTag::StageMap, .backButton = false, .waysOut = false, .music = "#bgm_2"})

namespace {
constexpr float slideTime = 0.2f;

void showHero(const UserHeroPtr& hero, Object& place) {
    PoolHelper::Spawn<UI_HeroIconNode>(PoolType::UI, "UI_HeroIconNode", &place).init(hero);
}

using Counts = std::vector<std::pair<Ref<Label>, std::int64_t>>;
// Takes the counts by value, since the routine outlives the call and its callers pass temporaries.
Routine countUp(Counts counts) { // all at once
    constexpr float ticks = 5;
    co_await Tween(
        0.5f, [] {},
        [=, heard = 0](float share) mutable {
            // Multiplied as double, because a float would lose digits of a large damage number and
            // the last frame would not show the exact value.
            for (auto& [label, number] : counts)
                label->setText(grouped(std::llround(static_cast<double>(number) * share)));
            // Spreads five sounds over the half second, however many frames it has: they fall due
            // as the share passes 0, 0.2, 0.4, 0.6 and 0.8. At 0.3 the limit is 1.5, so a second
            // sound is played and a third has to wait.
            if (static_cast<float>(heard) >= share * ticks) return;
            ++heard;
            SoundZManager::Play("#sfx_004");
        });
}
} // namespace

// Expects the hero with the gain already in him, and shows the skill as it was before: levelClimb
// gets the present level and experience with the gain, and the row starts at the first step.
// Without a known skill or a skill level it returns early, leaving _steps empty and the level
// blank.
void UI_HeroRewardDetailNode::init(const UserHeroPtr& hero, int addedActiveSkillExp) {
    _added = addedActiveSkillExp;
    showHero(hero, *heroIcon);
    heroNameLabel->setText(localised(hero->heroData->name));
    heroLevelLabel->setText(levelText(hero->level));
    skillNameLabel->setText(
        localised(hero->activeSkillName.empty() ? "[[common_empty_skill_name]]" : hero->activeSkillName));
    skillCountDownLabel->setText(std::to_string(ChargeInBattle(*hero)));
    skillLevelLabel->setText("");
    auto learned = LocalSettingData::current()->skillDataList.find(hero->heroData->active_skill_id);
    if (!learned || hero->activeSkillLevel < 1) return;
    _maxLevel = learned->max_level;
    bool full = hero->activeSkillLevel >= _maxLevel;
    // For a skill at its highest level the climb gets no gain, so the bar doesn't move, though the
    // bubble still shows _added. The lambda gives the experience that a level needs, and 0 at the
    // top level or where the database has no row.
    _steps = levelClimb(hero->activeSkillLevel, hero->activeSkillExp, full ? 0 : _added, [&](int level) {
        if (level >= _maxLevel) return 0;
        auto rows = DatabaseZManager::getDataFromDB<HeroSkillLevel>(
            QueryEnum::GetHeroSkillLevelByMaxLv_MaxLvExp_Lv, {learned->max_level, learned->max_level_exp, level});
        return rows.empty() ? 0 : rows.front()->exp;
    });
    showLevel(_steps.front(), _steps.front().from);
}

void UI_HeroRewardDetailNode::showLevel(const LevelStep& level, float share) {
    skillLevelLabel->setText(fmt::format("{}/{}", levelText(level.level), _maxLevel));
    skillExpBar->setValue(share);
}

// A hero who gained nothing is passed over at once, so he costs no time in the row of heroes.
Routine UI_HeroRewardDetailNode::updateActiveSkillExp() {
    if (_added == 0) co_return;
    auto& bubble = *skillExpUpContainer;
    skillExpLabel->setText(fmt::format("+{}", _added));
    bubble.setActive(true);
    bubble.setScale(0);
    co_await scaleTo(bubble, glm::vec3(1), 0.3f).ease(Ease::OutBack);
    // Not awaited, because it loops without end and the bars would otherwise never get their turn.
    moveBy(bubble, {0, 8, 0}, 1).ease(Ease::OutQuad).loops(-1, Loop::BackAndForth);
    constexpr float wholeBar = 0.5f;
    for (auto& step : _steps) {
        SoundZManager::Play("#sfx_004");
        // Each step takes the same half second, whatever its length. A step from 0.25 to 1 stands
        // at 0.25 + 0.75 * 0.5 = 0.625 halfway.
        co_await Tween(
            wholeBar, [] {}, [this, step](float share) { showLevel(step, step.from + (step.to - step.from) * share); });
    }
}

void MissionCompleteLayer::init(const LayerInfo& info) {
    _fromResults = valuesOf<MissionCompleteLayerInfo>(info).fromResults;
    auto& cache = InfoController::GetInstance();
    if (auto end = cache.getInstanceInfo<EndGameTempData>()) _end = *end;
    // The result is used up here, so a later visit can't show it again. If there was none, _end
    // stays empty and the mission's details are left out.
    cache.resetInstanceInfo<EndGameTempData>();
    for (auto& part : {coinsAndExpPart, itemRewardPart}) part->setActive(false);
    if (_end.completedMap) showMission();
    // Kept until showExp has counted it. Without a reward it is built from an empty one, so
    // showExp can rely on it being there.
    _gains.emplace(_end.gainedReward.value_or(Reward()), userExpBar, nextLvExpValueLabel);
}

void MissionCompleteLayer::showMission() {
    auto& map = *_end.completedMap;
    missionNameLabel->setText(localised(map.name));
    if (auto theme = LocalSettingData::current()->themeList.find(map.theme_id))
        themeNameLabel->setText(localised(theme->name));
    auto goals = StageBonuses::of(map.map_id);
    // Goes over the stars of the layout, not the goals: surplus stars are hidden, and goals beyond
    // the last star aren't shown.
    for (std::size_t i = 0; i < achievementStarTemplate.size(); ++i) {
        achievementStarTemplate[i]->object().setActive(i < goals.size());
        if (i < goals.size()) achievementStarTemplate[i]->setSprite(goals[i]->unlocked ? "icon_star" : "icon_star_off");
    }
    requirementValueLabel->setText(std::to_string(_end.usedEnergy));
    int explored = UserDefaultZManager::GetInstance().Load<int>(std::to_string(map.map_id), FileType::MapExploration);
    ExplorationValueLabel->setText(fmt::format("{}%", explored));
    if (_end.usedTeam)
        for (auto& [role, hero] : _end.usedTeam->teamHeroDict) showHero(hero, teamGrid->object());
    if (_end.lastGameFriend && _end.lastGameFriend->userHero)
        showHero(_end.lastGameFriend->userHero, teamGrid->object());
    blocksTitle->setActive(!_end.bestComboBlockList.empty());
    // Makes a row for each entry of the dictionary, in its order, and showRecords relies on that
    // when it pairs rows with counts. They start at 0 because they are counted up there.
    for (auto& [block, count] : ComboBlock::getComboBlockDict(_end.bestComboBlockList))
        if (auto* row = PoolHelper::QuickSpawn(PoolType::UI, "BlockRecord", &blockGrid->object())) {
            row->find("size")->component<Label>()->setText(
                filled(localised("[[common_block_of]]"), {std::to_string(block.blockSize)}));
            row->find("count")->component<Label>()->setText("0");
        }
    // The rows have to be in place before the scroll view can measure them.
    blockScroll->measure();
    blockScroll->toStart();
}

void MissionCompleteLayer::OnShowDone() {
    LobbyScreen::OnShowDone();
    // showRecords reads completedMap without asking, so it must not start without one.
    if (_end.completedMap && !_showing.running()) _showing = start(showRecords());
}

Routine MissionCompleteLayer::showRecords() {
    constexpr std::string_view best = "HighestDamage";
    auto& files = UserDefaultZManager::GetInstance();
    // Compared before the new value is saved; afterwards the two would be equal and no record
    // would be seen. Saving comes ahead of the counting, so it doesn't depend on the player
    // watching to the end.
    bool record = files.Load<std::int64_t>(best, FileType::UserDefault) < _end.highest_totalDamageInOneTurn;
    if (record) files.Save(_end.highest_totalDamageInOneTurn, best, FileType::UserDefault);
    auto goals = StageBonuses::of(_end.completedMap->map_id);
    for (std::size_t i = 0; i < std::min(achievementStarTemplate.size(), goals.size()); ++i)
        if (goals[i]->unlocked) FXLManager::playGFX("GFX0186", &achievementStarTemplate[i]->object());
    co_await countUp({{damageLabel, _end.highest_totalDamageInOneTurn}});
    newRecordContainer->setActive(record);
    co_await countUp(
        {{oneElementLabel, _end.best_oneElement_DiceCleared}, {twoElementsLabel, _end.best_twoElement_DiceCleared}});
    Counts blocks;
    // Walks the rows in step with the dictionary. This holds as long as blockGrid contains just
    // the rows that showMission made, in the same order.
    auto rows = blockGrid->object().children().begin();
    for (auto& [block, count] : ComboBlock::getComboBlockDict(_end.bestComboBlockList))
        blocks.emplace_back((*rows++)->find("count")->component<Label>(), count);
    if (!blocks.empty()) co_await countUp(std::move(blocks));
}

void MissionCompleteLayer::onFacebookShareBtnClick() {
    // Not kept in _showing, so sharing doesn't hold up the taps that lead on.
    start(shareScreen(shareBtn, fadeScreen));
}

// The first tap ends what moves, the next one leads on.
void MissionCompleteLayer::onLayerButtonClick() {
    // Ends the tweens that run now, but a routine then goes on to its next one. While it does, the
    // check of _showing below keeps the tap from also changing the part, so a long routine may
    // take several taps.
    world().service<Tweens>().completeAll();
    for (auto& cell : _cells)
        if (cell && cell->isOpening()) cell->skip();
    if (_showing.running()) return;
    using enum CompleteStage;
    SoundZManager::Play("#sfx_001");
    if (_stage == GameResultStage) {
        // The stage moves on before its routine starts, so the tap after that finds the next part.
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
    co_await _gains->countCoins(coinValueLabel);
    co_await _gains->countExp(expValueLabel);
    // Counted once and then gone; showExp must not run a second time, which _stage sees to.
    _gains.reset();
    auto learned = _end.gainedReward.value_or(Reward()).TryGetHeroActiveSkill();
    std::vector<Ref<UI_HeroRewardDetailNode>> rows;
    for (auto& [role, hero] : _end.usedTeam ? _end.usedTeam->teamHeroDict : decltype(UserHeroTeam::teamHeroDict)()) {
        // The friend's hero isn't the player's, and one without an active skill has no bar to
        // fill.
        if (role == UserHeroTeam::JobRoll::Friend || !hero->heroData || hero->heroData->active_skill_id == 0) continue;
        auto& row = PoolHelper::Spawn<UI_HeroRewardDetailNode>(PoolType::UI, "UI_HeroRewardDetailNode",
                                                               &heroExpNodePart->object());
        auto now = UserHeroList::current()->find(hero->userHeroId);
        // The row needs the hero as he is now, while the team may hold him as he went into battle.
        // If the list doesn't know him, the team's copy has to do.
        row.init(now ? now : hero, learned[hero->userHeroId]);
        rows.emplace_back(&row);
    }
    heroExpNodePart->reposition();
    auto slide = sequence();
    float at = 0;
    // The rows overlap: they start at 0.16, 0.32, 0.48 and so on and take 0.5 seconds each. With
    // four rows the last one arrives at 0.64 + 0.5 = 1.14 seconds.
    for (auto& row : rows)
        slide.insert(at += 0.16f, TweenHelper::slideIn(row->object(), canvasSize.x, 0.5f).ease(Ease::OutCubic));
    co_await slide;
    for (auto& row : rows) co_await row->updateActiveSkillExp();
}

// Adds a titled group of cells to the table. The title and the grids are made on demand in place,
// so an empty reward leaves no heading behind. It counts from first, the number of cells that
// earlier groups have put into _cells, so every group begins with a fresh grid.
void MissionCompleteLayer::addFinds(std::string_view title, const Reward& finds, bool named) {
    const std::size_t perRow = named ? 4 : 5;
    std::size_t first = _cells.size();
    auto place = [&]() -> Object& {
        if (_cells.size() == first) {
            auto* head = PoolHelper::QuickSpawn(PoolType::UI, "FindsTitle", &table->object());
            head->find("word")->component<Label>()->setText(localised(title));
        }
        // A new grid starts whenever the last is full. Six named finds open one at 0 and one at 4,
        // which gives rows of four and two. This needs makeCells to ask for a place before each
        // cell and to report the cell afterwards, as _cells grows there.
        if ((_cells.size() - first) % perRow == 0)
            PoolHelper::QuickSpawn(PoolType::UI, named ? "NamedCellGrid" : "RewardCellGrid", &table->object());
        // The grid in use is the table's last child, so nothing else may be added to the table in
        // between.
        return *table->object().children().back()->find("cells");
    };
    makeCells(finds, false, place, [&](UI_RewardCell& cell) {
        cell.nameLabel->object().setActive(named);
        _cells.emplace_back(&cell);
    });
}

Routine MissionCompleteLayer::showFinds() {
    coinsAndExpPart->setActive(false);
    auto gained = _end.gainedReward.value_or(Reward());
    // Starts as a copy of the whole reward, so kinds not named here stay among the things. Its
    // items are then replaced by those that aren't chips and its heroes taken out, or they would
    // appear in two groups.
    Reward things(gained.rewardDict), chips, heroes; // crystals are things, too
    Dict items, chipItems;
    for (auto& [item, count] : gained.TryGetItem())
        (item->itemType() == Item::ItemType::Chip ? chipItems : items)[std::to_string(item->item_id)] = count;
    things.rewardDict["item"] = items;
    things.rewardDict.erase("hero");
    chips.rewardDict["item"] = chipItems;
    if (auto* won = gained.rewardDict.if_contains("hero")) heroes.rewardDict["hero"] = *won;
    addFinds("[[common_tools]]", things, true);
    addFinds("[[common_chip]]", chips);
    addFinds("[[shop_tab7]]", heroes);
    // With nothing to show there is no empty part to tap away: the stage jumps to the last one and
    // the way out starts at once.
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
    // The cells open one after the other, each scrolled into view first. A tap skips the one that
    // is opening, and the loop goes on with the next.
    for (auto& cell : _cells) {
        scrollView->reveal(cell->object(), rowSize, false);
        co_await cell->open();
        if (auto hero = cell->hero(); hero && HeroCollectionHelper::IsNewHero(hero->hero_id)) {
            // Saved before the wait, so the hero is noted even if his presentation is cut short.
            HeroCollectionHelper::SaveHero(hero->hero_id);
            co_await ShowNewHeroes({hero});
        }
    }
}

// Coming from the results it just goes back to them. Otherwise the talk and the offer of
// friendship come first, as loading the scene ends this screen.
Routine MissionCompleteLayer::moveToNextLayer() {
    if (_fromResults) {
        back();
        co_return;
    }
    co_await MissionCompleteLayerV2::goddessSpeaks(Tuto_Phase::FollowScout);
    co_await offerFriendship(_end.lastGameFriend);
    Loading::LoadScene("DownloadScene");
}
