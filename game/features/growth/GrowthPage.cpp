/*
 * Holds what the pages of growth share: the panel that shows a hero, the button that tells why it
 * is grey, and the page that redraws itself when the player's data change. A page keeps the id of
 * its hero and looks him up for each draw. Picking a hero does not change the page by itself:
 * heroPicked announces him, and choose has to be called with his id. On a panel setHero comes
 * first, then rippleStars and Dim, since setHero clears the ripple and replaces the figure.
 */
#include "game/features/growth/GrowthPage.h"

#include "engine/anim/Tween.h"
#include "engine/text/TextStore.h"
#include "game/core/InfoWatch.h"
#include "game/core/Texts.h"
#include "game/heroes/HeroDetail.h"
#include "game/heroes/HeroPickers.h"
#include "game/heroes/TeamTotals.h"
#include "game/heroes/UI_HeroIconNode.h"
#include "game/model/LocalSettingData.h"
#include "game/model/User.h"
#include "game/model/UserItem.h"
#include "game/ui/PoolHelper.h"

#include <fmt/format.h>

COMPONENT(GrowthButtons)
COMPONENT(UI_HeroEvolveContainer)

void GrowthButtons::allow(std::string_view why) {
    confirmButton->setTouchable(why.empty());
    reason->setActive(!why.empty());
    // Callers pass keys as well as the finished text of reasonFor, and both go through here.
    reasonLabel->setText(localised(why));
}

void UI_HeroEvolveContainer::onCreated() {
    auto* area = object().component<TouchArea>();
    if (!area) return;
    area->longPresses.add([this] { ShowHeroDetail(_hero); });
    // The long press hands _hero on unchecked, so an empty panel answers that it can't be held.
    area->holdable = [this] { return _hero != nullptr; };
}

void UI_HeroEvolveContainer::setHero(UserHeroPtr hero, const UserHero* before) {
    // A hero without data counts as none, because everything after the early return reads
    // heroData.
    _hero = hero && hero->heroData ? std::move(hero) : nullptr;
    if (_figure) PoolHelper::QuickDespawn(PoolType::UI, &_figure->object());
    _figure = nullptr;
    // The routine moves the stars by index with a count taken at its start, so it has to stop
    // before SetStars changes them.
    stopRoutine("stars");
    _ripples.reset();
    SetStars(*starContainer, 0);
    selectLabel->object().setActive(!_hero);
    values->setActive(_hero != nullptr);
    if (changeBtn) changeBtn->setActive(_hero != nullptr);
    nameLabel->setText(_hero ? localised(_hero->heroData->name) : "");
    if (!_hero) return;
    _figure = &PoolHelper::Spawn<UI_TeamHeroNode>(PoolType::UI, "UI_TeamHeroNode", spineContainer);
    _figure->init(_hero);
    _figure->showInfoBtn(false);
    _figure->showStar(false);
    _figure->levelLabel->object().setPosition({104, -99, 0}); // beside his type, clear of the stars
    _figure->levelLabel->object().setScale(0.8f);
    _figure->object().setScale(1.4f);
    SetStars(*starContainer, _hero->heroData->grade, 60, 43);
    typeLabel->setText(localised(fmt::format("[[hero_type_{}_name]]", _hero->heroData->type)));
    criticalChanceBar->setValue(_hero->criticalChance / _hero->heroData->max_critical_chance);
    auto number = [](Label& label, std::string text, bool better) {
        label.setText(std::move(text));
        markBetter(label, better);
    };
    // Green needs a true gain over before, and without before the numbers stay dark. The exact
    // values are compared, not the rounded text: from 100.2 to 100.4 the label still reads 100,
    // but in green.
    number(*hpLabel, fmt::format("{:.0f}", _hero->realHp()), before && _hero->realHp() > before->realHp());
    number(*attackLabel, fmt::format("{:.0f}", _hero->realAtk()), before && _hero->realAtk() > before->realAtk());
    number(*criticalChanceLabel, _hero->CriticalChancePercentage(),
           before && _hero->criticalChance > before->criticalChance);
    activeSkillLabel->setText(SkillText(*_hero, _hero->heroData->active_skill_id).name);
    leaderSkillLabel->setText(SkillText(*_hero, _hero->heroData->leader_skill_id).name);
}

void UI_HeroEvolveContainer::rippleStars(bool lastOneTurns) {
    if (!_hero) return;
    // Remembered as well as started, so a panel that is not active yet begins to ripple when it is
    // enabled.
    _ripples = lastOneTurns;
    if (active()) onEnabled();
}

void UI_HeroEvolveContainer::onEnabled() { // its page draws before the parts are there
    // Asks whether a ripple is wanted at all. A stored false still starts one, in which the last
    // star doesn't turn.
    if (_ripples) start(shakingStars(*_ripples), "stars");
}

Routine UI_HeroEvolveContainer::shakingStars(bool lastOneTurns) {
    constexpr float half = 0.18f, next = 0.12f, jump = 19;
    // Runs until it is stopped from outside.
    for (auto count = starContainer->children().size();;) {
        for (std::size_t i = 0; i < count; ++i) {
            auto& star = starContainer->child(i);
            // Read anew in each round, which holds only if the star has landed by then: a hop
            // takes 0.36 seconds, and the pause after the last star is at least 0.5.
            auto place = star.position();
            star.setRotation(glm::quat(1, 0, 0, 0));
            sequence()
                .append(moveTo(star, place + glm::vec3(0, jump, 0), half))
                .join(scaleTo(star, 1.6f, half))
                .append(moveTo(star, place, half))
                .join(scaleTo(star, 1, half))
                .target(star);
            // The turn goes by way of 180 degrees, since 360 is the same orientation as the start.
            // It lasts as long as the hop it runs beside.
            if (lastOneTurns && i + 1 == count)
                sequence().append(turnTo(star, {0, 0, 180}, half)).append(turnTo(star, {0, 0, 360}, half)).target(star);
            else
                co_await seconds(next);
        }
        // With five stars the pause is 0.5 + 0.12 * 5 = 1.1 seconds if the last one turns, else
        // 1.22.
        co_await seconds(0.5 + next * static_cast<double>(count + !lastOneTurns));
    }
}

void UI_HeroEvolveContainer::Dim() {
    constexpr float half = 128 / 255.f;
    if (auto* figure = _figure ? _figure->GetSkeletonAnimation() : nullptr) figure->setColour({half, half, half});
}

void GrowthPage::onStart() {
    auto follow = [this](auto&...) {
        // A hidden page can skip this, as it draws when it is enabled. While the growing routine
        // runs, the data change under it, and a redraw would disturb what it shows.
        if (active() && !runsRoutine(growing)) draw();
    };
    InfoController::GetInstance().watch<User>(this, follow);
    InfoController::GetInstance().watch<UserItemList>(this, follow);
    HeroRoster::watch(this, follow);
}

void GrowthPage::choose(int userHeroId) {
    // chosen() runs for a different hero only, while the draw below also happens when the same one
    // is picked again.
    if (std::exchange(_userHeroId, userHeroId) != userHeroId) chosen();
    if (active()) draw();
}

void GrowthPage::OnSelectHero() {
    // The name keeps a second tap from opening another picker over the first.
    if (!runsRoutine("pick")) start(selectHero(), "pick");
}

Routine GrowthPage::selectHero() {
    auto roster = UserHeroList::current();
    HeroChoice choice{.heroes = {roster->begin(), roster->end()}};
    if (auto now = hero()) choice.selected = {now->userHeroId};
    if (auto picked = co_await PickHero(std::move(choice)); picked && *picked) heroPicked((*picked)->userHeroId);
}

void markBetter(Label& number, bool better) {
    number.setColour(better ? Colour{0.12f, 0.56f, 0.33f} : Colour{0.23f, 0.165f, 0.36f});
}

std::string reasonFor(const Price& price) {
    Price missing = price.lacking();
    // Lacking coins alone have their own message. Lacking items are listed by name without their
    // numbers, and coins, if short too, come last in that list.
    if (missing.items.empty()) return missing.empty() ? "" : localised("[[popup_no_coin]]");
    std::string names;
    auto add = [&](std::string_view name) {
        if (!names.empty()) names += localised("[[common_between_names]]");
        names += localised(name);
    };
    for (auto [id, quantity] : missing.items)
        if (auto item = LocalSettingData::current()->itemList.find(id)) add(item->name);
    if (missing.coin) add("[[common_coin]]");
    return filled(localised("[[hero_growth_short_items]]"), {names});
}
