/*
 * Lets the player tick heroes in a borrowed list, shows their number and total price, and sells
 * them after a question. useHeroes must come first, since it takes the list and ties its marks and
 * taps to _selected. A change of ticks then goes through UpdateSelection, which drops ids that may
 * not be sold, sums the price anew and refreshes the list. The sale is a routine that asks the
 * player, lets HeroChanges settle, and then asks the server.
 */
#include "game/features/growth/HeroSellControllerV2_2.h"

#include "engine/text/TextStore.h"
#include "game/core/NumberText.h"
#include "game/heroes/Farewell.h"
#include "game/heroes/HeroChanges.h"
#include "game/model/HeroRequests.h"
#include "game/model/LocalSettingData.h"
#include "game/net/ServerConnection.h"
#include "game/ui/GeneralPopupController.h"
#include "game/ui/SoundZManager.h"

#include <fmt/format.h>

COMPONENT(HeroSellControllerV2_2)

void HeroSellControllerV2_2::useHeroes(HeroTableViewController& heroes, std::function<void()> finished) {
    _heroes = &heroes;
    _finished = std::move(finished);
    _selected.clear();
    findHeroesInUse();
    heroes.marksOf = [this](const UserHero& hero, HeroMarks& marks) {
        marks.ticked = std::ranges::count(_selected, hero.userHeroId) > 0;
        marks.inUse = _heroesInUse.contains(hero.userHeroId);
        marks.locked = hero.locked;
    };
    heroes.heroTapped.set([this](const UserHeroPtr& hero) { OnHeroSelected(hero); });
    heroes.OnComplete.set([this] { UpdateSelection(); });
    heroes.spaceBelow = 200;
    heroes.update({UserHeroList::current()->begin(), UserHeroList::current()->end()});
}

void HeroSellControllerV2_2::findHeroesInUse() {
    auto members = UserHeroTeam::GetUserHeroIdsFromTeam();
    _heroesInUse = {members.begin(), members.end()};
}

bool HeroSellControllerV2_2::maySell(const UserHero& hero) const {
    return !hero.locked && !_heroesInUse.contains(hero.userHeroId);
}

void HeroSellControllerV2_2::OnHeroSelected(const UserHeroPtr& hero) {
    if (!hero) return;
    int most = LocalSettingData::current()->heroSellMaxCount;
    // A locked or busy hero stops at the first test, so erase runs only for one who may be sold,
    // and takes his tick away if he had one. With a limit of 10 and 10 ticked, a tap on another
    // adds nothing and makes no sound.
    if (!maySell(*hero) || std::erase(_selected, hero->userHeroId) > 0) {
        SoundZManager::Play("#sfx_002");
    } else if (std::ssize(_selected) < most) {
        _selected.push_back(hero->userHeroId);
        SoundZManager::Play("#sfx_001");
    }
    UpdateSelection();
}

void HeroSellControllerV2_2::UpdateSelection() {
    findHeroesInUse();
    auto roster = UserHeroList::current();
    std::erase_if(_selected, [&](int id) {
        auto hero = roster->find(id);
        return !hero || !maySell(*hero) || !_heroes->shows(id);
    });
    _price = 0;
    // The roster knows each id by now, because the erasing above removed those that find didn't
    // return.
    for (int id : _selected) _price += roster->find(id)->heroData->sell_price;
    selectedValueLabel->setText(fmt::format("{}/{}", _selected.size(), LocalSettingData::current()->heroSellMaxCount));
    priceValueLabel->setText(grouped(_price));
    okButton->setTouchable(!_selected.empty());
    cancelBtnLabel->setText(localised(_selected.empty() ? "[[common_back]]" : "[[common_deselect_button]]"));
    _heroes->refresh();
}

void HeroSellControllerV2_2::onSellCancel() {
    // The function is swapped for an empty one before it runs, so leaving twice calls it once.
    // With ticks present, the button only clears them.
    if (_selected.empty()) return std::exchange(_finished, [] {})();
    _selected.clear();
    UpdateSelection();
}

void HeroSellControllerV2_2::onSellConfirm() {
    UpdateSelection(); // somebody may have gone elsewhere
    if (!_selected.empty() && !runsRoutine("sell")) start(sell(), "sell");
}

Routine HeroSellControllerV2_2::sell() {
    auto message = fmt::format("{} ＄{}\n{}\n{}", localised("[[common_total_sell_price]]"), grouped(_price),
                               farewellTo(_selected), localised("[[popup_sell_hero_confirm]]"));
    auto roster = UserHeroList::current();
    if (std::ranges::any_of(_selected, [&](int id) { return roster->find(id)->heroData->rarity > 3; }))
        message = localised("[[popup_sell_4star_hero]]") + "\n" + message;
    // Copied before the first wait, so that the request names the same heroes as the message, even
    // if _selected changes meanwhile.
    auto sold = _selected;
    if (co_await GeneralPopupController::Ask(message, "[[popup_sell_hero_title]]") != PopupButton::RIGHT) co_return;
    co_await HeroChanges::GetInstance().settleHeroes(); // somebody may have been unlocked just now
    if (!co_await ServerConnection::GetInstance().ask(ActionHeroSell(sold), IfRefused::AskAgain)) co_return;
    SoundZManager::Play("#sfx_003");
    UpdateSelection();
}
