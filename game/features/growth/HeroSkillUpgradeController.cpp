/*
 * Shows a hero's active skill as it is and as it would be one level higher, and buys that level.
 * nextStep works out cost and gain from the settings and the database; draw, the tap and the
 * upgrade routine each call it anew, so no step is stored between them. priceOf turns the step
 * into the price that is shown and tested. After the server agrees, the routine plays its effects
 * and ends in draw, which reads the hero again.
 */
#include "game/features/growth/HeroSkillUpgradeController.h"

#include "engine/anim/Tween.h"
#include "engine/input/Input.h"
#include "engine/text/TextStore.h"
#include "game/core/DatabaseZManager.h"
#include "game/core/Texts.h"
#include "game/heroes/HeroChanges.h"
#include "game/heroes/TeamTotals.h"
#include "game/heroes/UI_HeroSkillNode.h"
#include "game/model/LocalSettingData.h"
#include "game/net/ServerConnection.h"
#include "game/ui/FXLManager.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/SoundZManager.h"

#include <fmt/format.h>

COMPONENT(HeroSkillUpgradeController)

namespace {
constexpr int expPerBook = 100;

// All kinds of books lie there; those that he doesn't need are pale.
Price priceOf(const std::optional<SkillStep>& step) {
    Price price;
    // Each kind of book gets an entry of zero first, so the row holds all kinds even without a
    // step; the one that is needed is overwritten below.
    for (auto& item : LocalSettingData::current()->itemList)
        if (item->itemType() == Item::ItemType::SkillExpMaterial) price.items[item->item_id] = 0;
    if (!step) return price;
    price.coin = step->coin;
    price.items[step->itemId] = step->books;
    return price;
}
} // namespace

std::optional<SkillStep> HeroSkillUpgradeController::nextStep() const {
    auto hero = this->hero();
    auto settings = LocalSettingData::current();
    auto skill = hero ? settings->skillDataList.find(hero->heroData->active_skill_id) : nullptr;
    // No hero, no skill and the highest level all end here with an empty step, so callers must
    // test before they read it.
    if (!skill || hero->activeSkillLevel >= skill->max_level) return {};
    // The row is looked up by the level that the hero has now, and describes the way from there to
    // the next.
    auto rows = DatabaseZManager::getDataFromDB<HeroSkillLevel>(
        QueryEnum::GetHeroSkillLevelByMaxLv_MaxLvExp_Lv,
        {skill->max_level, skill->max_level_exp, hero->activeSkillLevel});
    if (rows.empty()) return {};
    // Books come from whole hundreds of experience: 300 gives 3. The item id stays 0 until a book
    // of the hero's element is found.
    SkillStep step{0, rows[0]->exp / expPerBook, rows[0]->coin, rows[0]->skillCountdown};
    for (auto& item : settings->itemList)
        if (item->itemType() == Item::ItemType::SkillExpMaterial && item->subtype == hero->heroData->element)
            step.itemId = item->item_id;
    // Without a matching book the step costs coins alone, and upgrade then has no book to let fly.
    if (!step.itemId) step.books = 0;
    return step;
}

void HeroSkillUpgradeController::draw() {
    // The figure of the last draw goes back to the pool first, or a second one would stand in the
    // same place.
    PoolHelper::DespawnChildren(PoolType::UI, *heroContainer);
    upgradeLabel->setText(fmt::format("{} {}", localised("[[common_skill]]"), localised("[[common_upgrade_cost]]")));
    auto hero = this->hero();
    auto step = nextStep();
    needs->show(priceOf(step));
    selectLabel->setActive(!hero);
    changeBtn->setActive(hero != nullptr);
    for (auto& part : numbers) part->setActive(hero != nullptr);
    if (!hero) {
        for (auto* label : {&heroNameLabel, &activeSkillLabel, &activeSkillDescriptionLabel, &nextActiveSkillLabel,
                            &nextActiveSkillDescriptionLabel})
            (*label)->setText("");
        return buttons->allow("[[common_choose_hero]]");
    }
    heroNameLabel->setText(localised(hero->heroData->name));
    auto& figure = PoolHelper::Spawn<UI_TeamHeroNode>(PoolType::UI, "UI_TeamHeroNode", heroContainer);
    figure.init(hero);
    figure.showInfoBtn(false);
    figure.object().setPosition({0, -92, 0});
    figure.object().setScale(1.5f);
    auto skill = LocalSettingData::current()->skillDataList.find(hero->heroData->active_skill_id);
    SkillText text(*hero, hero->heroData->active_skill_id);
    // Without a skill both numbers are 0, which also keeps the missing skill from being read.
    int level = skill ? hero->activeSkillLevel : 0, most = skill ? skill->max_level : 0;
    for (auto* label : {&activeSkillLabel, &nextActiveSkillLabel}) (*label)->setText(text.name);
    for (auto* label : {&activeSkillDescriptionLabel, &nextActiveSkillDescriptionLabel})
        (*label)->setText(text.description);
    bool atTop = skill && level >= most;
    if (atTop) activeSkillDescriptionLabel->setText(localised("[[common_reach_max_lv]]"));
    activeSkillLevelLabel->setText(fmt::format("{}/{}", levelText(level), most));
    nextActiveSkillLevelLabel->setText(fmt::format("{}/{}", levelText(step ? level + 1 : level), most));
    activeSkillCountdownLabel->setText(skill ? fmt::to_string(ChargeInBattle(*hero)) : "-");
    // The countdown of a step is a change, not a total: a charge of 8 with -1 shows 7 and is
    // marked as better. Without a step both columns show the same charge.
    nextActiveSkillCountdownLabel->setText(skill ? fmt::to_string(ChargeInBattle(*hero) + (step ? step->countdown : 0))
                                                 : "-");
    markBetter(*nextActiveSkillCountdownLabel, step && step->countdown < 0);
    if (!step)
        buttons->allow(skill ? "[[common_reach_max_lv]]" : "[[common_empty_skill_name]]");
    else
        buttons->allow(reasonFor(priceOf(step)));
}

void HeroSkillUpgradeController::onClickUpgrade() {
    if (auto step = nextStep(); step && priceOf(step).affordable() && !runsRoutine(growing)) start(upgrade(), growing);
}

Routine HeroSkillUpgradeController::upgrade() {
    // Read without a test, because onClickUpgrade starts this routine only when there is a step
    // that can be paid.
    auto step = *nextStep();
    co_await HeroChanges::GetInstance().settleHeroes();
    if (!co_await ServerConnection::GetInstance().ask(ActionActiveSkillUpgrade(hero()->userHeroId, step)))
        co_return draw();
    InputLock learning;
    // Null when the step takes no books; the flight is then left out, and the effects still play.
    auto* book = step.books > 0 ? needs->iconOf(step.itemId) : nullptr;
    if (book) {
        SoundZManager::Play("#sfx_008");
        co_await moveWorldTo(book->object(), heroContainer->worldPosition(), 0.8f).ease(Ease::InBack);
        SoundZManager::Play("#sfx_009");
        book->object().setScale(0); // the others stay where they are
    }
    for (auto* name : {"GFX0068", "GFX0076", "GFX0234"}) FXLManager::playGFX(name, fxContainer);
    co_await seconds(0.5);
    if (book) {
        // The flight moved and shrank this icon, so it gets its size back and the row is laid out
        // again before draw fills it.
        book->object().setScale(1);
        needs->items->reposition();
    }
    draw();
}
