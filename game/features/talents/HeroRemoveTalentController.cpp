/*
 * Removes a chosen talent from a hero for credit. The page keeps only the hero's number and the
 * place, and looks both up in the hero list whenever it paints or removes, so it follows changes
 * of the list. begin() makes the first choice, taps change it, and remove() checks the credit,
 * asks, sends and paints the emptied place.
 */
#include "game/features/talents/HeroRemoveTalentController.h"

#include "engine/text/TextStore.h"
#include "game/core/NumberText.h"
#include "game/features/talents/TalentRequests.h"
#include "game/heroes/UI_StoneRequireIconNode.h"
#include "game/model/TagsConversionHelper.h"
#include "game/model/User.h"
#include "game/net/ServerConnection.h"
#include "game/purchases/ShopManager.h"
#include "game/ui/GeneralPopupController.h"

#include <fmt/format.h>

COMPONENT(HeroRemoveTalentController)

void HeroRemoveTalentController::onCreated() {
    heroTalentEditNode3->heroTapped.add([this] {
        auto may = [this](const UserHero& hero) { return hero.userHeroId != _hero && hasTalents(hero); };
        start(pick(may, false, [this](UserHeroPtr hero) { begin(std::move(hero)); }));
    });
    heroTalentEditNode3->placeTapped.add([this](int place) {
        // A tap on an empty place leaves the earlier choice as it is.
        if (!talentOf(UserHeroList::current()->find(_hero), place)) return;
        _place = place;
        _removed = false;
        paint();
    });
}

void HeroRemoveTalentController::begin(UserHeroPtr hero) {
    _hero = hero ? hero->userHeroId : 0;
    _place = 0;
    _removed = false;
    // Counts down so that the lowest filled place wins: with talents in 2 and 3, _place becomes 3
    // and then 2. Without talents it stays 0, which means none is chosen.
    for (int place = HeroMaxTalentSlots; place > 0; --place)
        if (talentOf(hero, place)) _place = place;
    paint();
}

void HeroRemoveTalentController::paint() {
    auto hero = UserHeroList::current()->find(_hero);
    auto places = placesOf(hero);
    auto talent = talentOf(hero, _place);
    // No value means that nothing can be removed: there is no talent, or creditToRemove() names no
    // price for it. The confirm button hangs on this.
    auto credit = talent ? creditToRemove(*talent) : std::nullopt;
    // Places count from 1, the vector from 0.
    if (_place) places[_place - 1].chosen = true;
    heroTalentEditNode3->show(hero, places);
    heroTalentEditNode3->setTurn(!hero);
    if (!hero)
        showStep(1, "[[hero_growth_raise_step_1]]");
    else
        showStep(2, hasTalents(*hero) ? "[[hero_growth_remove_step_2]]" : "[[common_talent_none]]");
    // After a removal the place has no talent any more, and _removed alone keeps the detail open
    // to say so.
    detail->setActive(talent || _removed);
    price->setActive(hero != nullptr);
    detailRate->object().setActive(talent != nullptr);
    detailType->object().setActive(talent != nullptr);
    placeText(*talentDetailLabel2, talent != nullptr);
    if (talent) showMedal(*detailRate, *detailType, *talent);
    talentName->setText(talent ? localised(fmt::format("[[hero_talent_{}_name]]", talent->talent_id)) : "");
    talentDetailLabel2->setText(talent ? TagsConversionHelper::ConvertTalentTags(*talent)
                                       : localised("[[common_talent_removed]]"));
    creditValueLabel->setText(grouped(credit.value_or(0)));
    // Too little credit is only marked here. The button stays touchable, and remove() checks the
    // credit when it is pressed.
    showShort(*creditValueLabel, credit.value_or(0) > User::current()->credit);
    confirmButton->setTouchable(credit.has_value());
}

void HeroRemoveTalentController::showConfirmRemovePopup() {
    if (!runsRoutine("remove")) start(remove(), "remove");
}

Routine HeroRemoveTalentController::remove() {
    // Held through all the waits: once the server has agreed, the place may be empty, yet the
    // burst still needs the talent's rate.
    auto talent = talentOf(UserHeroList::current()->find(_hero), _place);
    auto credit = talent ? creditToRemove(*talent) : std::nullopt;
    // The credit is checked before the question, so nobody confirms what he can't pay for.
    if (!credit || !ShopManager::GetInstance().checkUserCredit(*credit)) co_return;
    if (co_await GeneralPopupController::Ask("[[popup_remove_talent]]") != PopupButton::RIGHT) co_return;
    if (!co_await ServerConnection::GetInstance().ask(ActionTalentRemove(_hero, _place))) co_return;
    InputLock cover;
    burst(heroTalentEditNode3->places[_place - 1]->object(), 197, talent->rate());
    co_await seconds(0.9);
    // Has to be set before paint(), which would otherwise close the detail over the emptied place.
    _removed = true;
    paint();
    done();
}
