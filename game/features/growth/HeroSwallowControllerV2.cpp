/*
 * Raises a hero's swallowCount by feeding him items, coins and other heroes. nextStep adds up what
 * the next counts cost, and _picks holds the ids of those to be eaten. chosen fills _picks anew,
 * selectMaterials lets the player change them, and draw first drops whoever is no longer free,
 * then shows both plates, the price and the reason if the button is barred. The swallow routine
 * sends the picks to the server, plays the meal, picks again and redraws.
 */
#include "game/features/growth/HeroSwallowControllerV2.h"

#include "engine/anim/Tween.h"
#include "engine/input/Input.h"
#include "engine/text/TextStore.h"
#include "game/core/Texts.h"
#include "game/heroes/HeroChanges.h"
#include "game/heroes/HeroPickers.h"
#include "game/model/HeroRequests.h"
#include "game/model/LocalSettingData.h"
#include "game/net/ServerConnection.h"
#include "game/ui/FXLManager.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/SoundZManager.h"
#include "game/ui/TipsPopupController.h"

#include <fmt/format.h>

COMPONENT(UI_HeroSwallowIconNode)
COMPONENT(HeroSwallowControllerV2)

namespace {
// What the player has put into a hero: whoever has least of it is eaten first.
int stepsMade(const UserHero& hero) {
    // A hero of level 10 with count 2, skill level 3 and talents at 1 and 4 has 20 steps, and is
    // eaten after one with 12.
    int steps = hero.level + hero.swallowCount + hero.activeSkillLevel;
    for (auto& [place, talent] : hero.talentDict) steps += talent.talent_lv;
    return steps;
}
} // namespace

void UI_HeroSwallowIconNode::show(const HeroData& kind, int chosen, int needed) {
    iconSprite->setSprite("icons", kind.asset_key + "-icon");
    heroTypeSprite->setSprite(HeroData::getHeroTypeIconName(kind.element));
    countLabel->setText(fmt::to_string(chosen));
    requiredQtyLabel->setText(fmt::to_string(needed));
    countLabel->setColour(chosen < needed ? Colour{1, 0.35f, 0.3f} : Colour{});
    // The plus, the red count and the dimmed icon go together: with 1 of 3 chosen all are shown,
    // with 3 of 3 none.
    plus->setActive(chosen < needed);
    constexpr float half = 128 / 255.f;
    iconSprite->setColour(chosen < needed ? Colour{half, half, half} : Colour{});
}

void HeroSwallowControllerV2::onStart() {
    GrowthPage::onStart();
    for (auto* label : {&swallowCountLabel, &nextSwallowCountLabel}) // they beat as long as the page is there
        sequence()
            .append(scaleTo((*label)->object(), 1.6f, 0.45f))
            .append(scaleTo((*label)->object(), 1, 0.45f))
            .wait(0.3f)
            .target((*label)->object())
            .loops(-1);
}

std::optional<HeroSwallowControllerV2::Step> HeroSwallowControllerV2::nextStep(const UserHero& hero) const {
    auto settings = LocalSettingData::current();
    // One meal may cover several counts, but never goes past the highest. From 3, with a step of 5
    // and a highest count of 6, it leads to 6.
    int to = std::min(hero.swallowCount + settings->heroSwallowCountStep, settings->maxSwallowCount());
    Step step;
    for (auto& row : settings->heroSwallowDataList) {
        // Rows of his element above the present count and up to the goal are added together; from
        // 3 to 6 those are rows 4, 5 and 6.
        if (row->element != hero.heroData->element || row->swallow_count <= hero.swallowCount ||
            row->swallow_count > to)
            continue;
        step.to = to;
        step.heroes += row->swallowRequireGroupQty;
        step.price.coin += row->coinRequired;
        for (auto [id, quantity] : row->itemRequirementDict) step.price.items[id] += quantity;
    }
    // The goal stays 0 if no row matched, as at the highest count, and callers then get no step.
    return step.to > 0 ? std::optional(step) : std::nullopt;
}

std::vector<int> HeroSwallowControllerV2::heroesInUse(const UserHero& hero) const {
    auto members = UserHeroTeam::GetUserHeroIdsFromTeam();
    std::vector<int> used(members.begin(), members.end());
    // He counts as in use himself, which keeps him from being offered as his own meal.
    used.push_back(hero.userHeroId);
    return used;
}

std::vector<UserHeroPtr> HeroSwallowControllerV2::kin(const UserHero& hero) const {
    std::vector<UserHeroPtr> found;
    // Matched by group alone: he himself, locked heroes and team members can be in the result.
    // Callers have to sort these out through heroesInUse and the lock.
    for (auto& other : *UserHeroList::current())
        if (std::ranges::count(hero.heroData->swallowRequireGroupList, other->heroData->swallow_group) > 0)
            found.push_back(other);
    return found;
}

std::string HeroSwallowControllerV2::reasonForMissing(const UserHero& hero, int count) const {
    auto others = kin(hero);
    std::erase_if(others, [&](auto& other) {
        return other->userHeroId == hero.userHeroId || std::ranges::count(_picks, other->userHeroId) > 0;
    });
    auto used = heroesInUse(hero);
    // This is also true for an empty list, so the return asks for at least one other hero before
    // it says that all are busy.
    bool nobodyIsFree = std::ranges::all_of(
        others, [&](auto& other) { return other->locked || std::ranges::count(used, other->userHeroId) > 0; });
    return !others.empty() && nobodyIsFree
               ? "[[hero_growth_all_busy]]"
               : filled(localised("[[hero_growth_choose_heroes]]"), {fmt::to_string(count)});
}

void HeroSwallowControllerV2::forgetWhoLeft() {
    auto hero = this->hero();
    if (!hero) return _picks.clear();
    auto used = heroesInUse(*hero);
    std::erase_if(_picks, [&](int id) {
        // A pick can be sold, locked or put into a team after it was made, so each id is looked up
        // again.
        auto pick = UserHeroList::current()->find(id);
        return !pick || pick->locked || std::ranges::count(used, id) > 0;
    });
}

void HeroSwallowControllerV2::chosen() {
    _picks.clear();
    auto hero = this->hero();
    constexpr int firstFood = 17, lastFood = 19; // these races are there to be fed to their like
    // Other races start without picks, and the player chooses for them by hand.
    if (!hero || hero->heroData->race < firstFood || hero->heroData->race > lastFood) return;
    auto step = nextStep(*hero);
    auto used = heroesInUse(*hero);
    std::vector<UserHeroPtr> food;
    for (auto& other : *UserHeroList::current())
        if (other->heroId == hero->heroId && !other->locked && std::ranges::count(used, other->userHeroId) == 0)
            food.push_back(other);
    // The sort is stable, so heroes with equal steps keep the order of the roster.
    std::ranges::stable_sort(food, {}, [](auto& other) { return stepsMade(*other); });
    // If 3 are needed and 5 are there, the first 3 of the sorted list go in. If fewer are there,
    // all go in and draw reports the rest as missing.
    for (auto& other : food)
        if (step && std::ssize(_picks) < step->heroes) _picks.push_back(other->userHeroId);
}

void HeroSwallowControllerV2::draw() {
    // The icon hangs among the price items but comes from the pool, so it is given back before the
    // items are shown anew.
    if (_heroIcon) PoolHelper::QuickDespawn(PoolType::UI, &_heroIcon->object());
    _heroIcon = nullptr;
    // Must come before the farewell and the counts below, since they read _picks.
    forgetWhoLeft();
    farewell->show(_picks);
    auto hero = this->hero();
    auto step = hero ? nextStep(*hero) : std::nullopt;
    nowPlate->setHero(hero);
    needs->show(step ? step->price : Price());
    int count = hero ? hero->swallowCount : 0;
    swallowCountLabel->setText(hero ? fmt::format("+{}", count) : "");
    nextSwallowCountLabel->setText(hero ? fmt::format("+{}", step ? step->to : count) : "");
    if (!hero) {
        nextPlate->setHero(nullptr);
        return buttons->allow("[[common_choose_hero]]");
    }
    // A copy carries the higher count for the preview, so that the player's own hero stays as he
    // is.
    auto after = std::make_shared<UserHero>(*hero);
    after->swallowCount = step ? step->to : count;
    nextPlate->setHero(after, hero.get());
    if (!step) return buttons->allow("[[common_reach_max_lv]]");
    int missing = step->heroes - static_cast<int>(_picks.size());
    if (step->heroes > 0) {
        _heroIcon =
            &PoolHelper::Spawn<UI_HeroSwallowIconNode>(PoolType::UI, "UI_HeroSwallowIconNode", &needs->items->object());
        _heroIcon->show(*hero->heroData, static_cast<int>(_picks.size()), step->heroes);
        _heroIcon->object().component<TouchArea>()->clicks.add([this] {
            if (!runsRoutine("pick")) start(selectMaterials(), "pick");
        });
    }
    // Missing heroes are named before missing coins or items, so the player hears of one lack at a
    // time.
    if (missing > 0)
        buttons->allow(reasonForMissing(*hero, missing));
    else
        buttons->allow(reasonFor(step->price));
}

Routine HeroSwallowControllerV2::selectMaterials() {
    auto hero = this->hero();
    auto step = nextStep(*hero);
    if (!step) co_return;
    auto used = heroesInUse(*hero);
    HeroChoice choice{.heroesInUse = {used.begin(), used.end()}, .enableLock = true, .selected = _picks};
    choice.maxSelection = step->heroes;
    choice.heroes = kin(*hero);
    std::vector<UserHeroPtr> picks;
    // A step for one hero uses the single picker, and its answer is put into a list so that both
    // ways end alike. An empty answer leaves the earlier picks.
    if (choice.maxSelection == 1) {
        auto picked = co_await PickHero(std::move(choice));
        if (!picked) co_return draw();
        picks = {*picked};
    } else {
        auto picked = co_await PickHeroes(std::move(choice));
        if (!picked) co_return draw();
        picks = *picked;
    }
    _picks.clear();
    for (auto& pick : picks)
        if (pick) _picks.push_back(pick->userHeroId);
    draw();
}

void HeroSwallowControllerV2::onClickSwallow() {
    auto hero = this->hero();
    auto step = hero ? nextStep(*hero) : std::nullopt;
    // The number must match exactly, as both too few and too many picks would differ from what the
    // step asks.
    if (step && std::ssize(_picks) == step->heroes && step->price.affordable() && !runsRoutine(growing))
        start(swallow(), growing);
}

Routine HeroSwallowControllerV2::swallow() {
    int id = hero()->userHeroId;
    auto step = *nextStep(*hero());
    co_await HeroChanges::GetInstance().settleHeroes(); // somebody may have been unlocked just now
    // If the server refuses, _picks is still filled, and draw keeps those who are still free.
    if (!co_await ServerConnection::GetInstance().ask(ActionHeroSwallow(id, _picks, step.price.items)))
        co_return draw();
    _picks.clear();
    InputLock eating;
    std::vector<Ref<Object>> meals;
    for (auto [item, quantity] : step.price.items)
        if (auto* icon = needs->iconOf(item)) meals.emplace_back(&icon->object());
    if (_heroIcon) meals.emplace_back(&_heroIcon->object());
    std::vector<RoutineHandle> bites;
    // The number of bites begun so far sets the delay: three meals start at 0, 0.2 and 0.4
    // seconds, and the last lands after about 1.2.
    for (auto& meal : meals) bites.push_back(start(eat(*meal, 0.2 * static_cast<double>(bites.size()))));
    // All bites must end before draw, which gives the hero icon back to the pool while it might
    // still be flying.
    for (auto& bite : bites) co_await bite;
    Ref<FXLManager> strength = FXLManager::playGFX("GFX0240", fxContainer);
    // Before draw, because that shows the picks made here.
    chosen(); // his like for the next meal
    draw();
    co_await seconds(4);
    // The reference is tested again, as the effect may have ended during the wait.
    if (strength) strength->stopAndDespawnFX();
}

Routine HeroSwallowControllerV2::eat(Object& meal, double delay) {
    co_await seconds(delay);
    SoundZManager::Play("#sfx_008");
    co_await moveWorldTo(meal, nowPlate->spineContainer->worldPosition(), 0.8f).ease(Ease::InBack);
    SoundZManager::Play("#sfx_009");
    if (auto* effect = FXLManager::playGFX("GFX0068", fxContainer)) effect->object().setPosition({-273, 311, 0});
    meal.setActive(false);
}

void HeroSwallowControllerV2::onTipsButtonClick() {
    TipsPopupController::Show({20}, "Hero Swallow Tips");
}
