/*
 * Leads the player through handing talents from one hero to another. Taps change _plan; say() then
 * notes which talent to describe and calls paint(), which redraws the page from the step the plan
 * is at. handOn() settles the payment, sends the placements, plays the effects and begins anew
 * with the receiver.
 */
#include "game/features/talents/HeroInheritController.h"

#include "engine/text/TextStore.h"
#include "game/core/Texts.h"
#include "game/features/talents/TalentRequests.h"
#include "game/heroes/HeroChanges.h"
#include "game/model/TagsConversionHelper.h"
#include "game/net/ServerConnection.h"

#include <fmt/format.h>

COMPONENT(HeroInheritController)

using Step = InheritancePlan::Step;

void HeroInheritController::onCreated() {
    // Whoever is picked needs at least one talent slot and may be neither of the two already in
    // the plan. Heroes are compared by number, not by pointer.
    auto isOther = [this](const UserHero& hero) {
        auto same = [&](auto& known) { return known && known->userHeroId == hero.userHeroId; };
        return hero.talentSlot > 0 && !same(_plan.receiver()) && !same(_plan.giver());
    };
    heroTalentEditNode2->heroTapped.add([this, isOther] {
        start(pick(isOther, false, [this](UserHeroPtr hero) {
            _plan.setReceiver(std::move(hero));
            say(nullptr);
        }));
    });
    heroTalentEditNode1->heroTapped.add([this, isOther] {
        // As long as a receiver is missing or has to be replaced, taps on the giver do nothing:
        // the receiver comes first.
        if (_plan.step() == Step::Receiver || _plan.step() == Step::OtherReceiver) return;
        // A giver must also have a talent, or there would be nothing to hand on.
        auto gives = [isOther](const UserHero& hero) { return isOther(hero) && hasTalents(hero); };
        start(pick(gives, true, [this](UserHeroPtr hero) {
            _plan.setGiver(std::move(hero));
            say(nullptr);
        }));
    });
    heroTalentEditNode2->placeTapped.add([this](int place) {
        _plan.tapPlace(place);
        // talentAt() is asked after the tap has gone into the plan, so the detail tells what the
        // place holds now.
        say(_plan.talentAt(place));
    });
    heroTalentEditNode1->placeTapped.add([this](int place) {
        auto talent = talentOf(_plan.giver(), place);
        if (!talent) return;
        // A talent that the plan refuses is still named, but a warning takes the place of its
        // description.
        bool fits = _plan.tapTalent(place);
        say(talent, fits ? "" : "[[common_talent_warning_4]]");
    });
}

void HeroInheritController::onEnabled() {
    // When refresh() returns true the described talent is dropped as well; otherwise it stays and
    // the page is only redrawn.
    if (_plan.refresh(*UserHeroList::current()))
        say(nullptr);
    else
        paint();
}

void HeroInheritController::begin(UserHeroPtr hero) {
    // A fresh plan, so that no giver and no placement of an earlier round stays behind.
    _plan = {};
    _plan.setReceiver(std::move(hero));
    say(nullptr);
}

void HeroInheritController::say(TalentPtr talent, std::string remark) {
    _told = std::move(talent);
    _remark = std::move(remark);
    paint();
}

void HeroInheritController::clearSelectedSwallowTalent() {
    _plan.clear();
    say(nullptr);
}

// Everything is derived from _plan, _told and _remark, so each change has to end here to be seen.
void HeroInheritController::paint() {
    auto step = _plan.step();
    bool needsReceiver = step == Step::Receiver || step == Step::OtherReceiver;
    bool needsGiver = step == Step::Giver || step == Step::OtherGiver;
    auto nameOf = [](auto& hero) { return hero ? localised(hero->heroData->name) : ""; };
    switch (step) {
    case Step::Receiver: showStep(1, "[[hero_growth_hand_step_1]]"); break;
    case Step::OtherReceiver: showStep(1, "[[common_talent_warning_2]]"); break;
    case Step::Giver: showStep(2, "[[hero_growth_hand_step_2]]"); break;
    case Step::OtherGiver: showStep(2, "[[common_talent_warning]]"); break;
    case Step::Place: showStep(3, filled(localised("[[hero_growth_hand_step_3]]"), {nameOf(_plan.receiver())})); break;
    case Step::Talent: showStep(4, "[[hero_growth_hand_step_4]]"); break;
    case Step::Confirm: showStep(5, "[[hero_growth_hand_step_5]]"); break;
    }
    heroTalentEditNode2->show(_plan.receiver(), _plan.receiverPlaces());
    heroTalentEditNode2->setTurn(needsReceiver);
    heroTalentEditNode1->show(_plan.giver(), _plan.giverPlaces());
    heroTalentEditNode1->setTurn(needsGiver);
    heroTalentEditNode1->object().component<Widget>()->setTint({1, 1, 1, needsReceiver ? 0.6f : 1});

    // Ready means that at least one talent has been given a place. Cost, farewell and the confirm
    // button depend on it.
    bool both = _plan.receiver() && _plan.giver(), ready = !_plan.slots().empty();
    arrowObj->setActive(both);
    playWhile(step == Step::Place || step == Step::Talent, _way, "GFX0228", *arrowObj);
    idea->setActive(!both);
    detail->setActive(both);
    price->setActive(both);
    clearButton->object().setActive(both && ready);
    // The giver is named as leaving only once a placement exists; an empty list takes the farewell
    // back.
    farewell->show(both && ready ? std::vector{_plan.giver()->userHeroId} : std::vector<int>());
    // Without both heroes detail and price have just been switched off, so what follows may keep
    // its old content until there is a pair.
    if (!both) return;
    detailRate->object().setActive(_told != nullptr);
    detailType->object().setActive(_told != nullptr);
    placeText(*talentDetailLabel, _told != nullptr);
    if (_told) {
        showMedal(*detailRate, *detailType, *_told);
        talentName->setText(localised(fmt::format("[[hero_talent_{}_name]]", _told->talent_id)));
        // A remark wins over the talent's own description.
        talentDetailLabel->setText(_remark.empty() ? TagsConversionHelper::ConvertTalentTags(*_told)
                                                   : localised(_remark));
    } else {
        talentName->setText("");
        talentDetailLabel->setText(localised("[[common_talent_warning_3]]"));
    }
    needs->object().setActive(ready);
    auto cost = _plan.quote().items;
    if (ready) needs->show(cost);
    coins->setActive(cost.coin > 0);
    reason->setActive(!ready);
    confirmButton->setTouchable(ready);
}

void HeroInheritController::onInheritTalent() {
    // The routine's name guards against a second tap, which would otherwise send the same request
    // twice.
    if (!runsRoutine("handOn")) start(handOn(), "handOn");
}

Routine HeroInheritController::handOn() {
    std::optional<TalentPayment> payment;
    // The answer comes back through payment; if it is still empty, nothing is sent.
    co_await agree(_plan.quote(), "[[popup_inherit_talent_3]]", "[[popup_inherit_talent_4]]", payment);
    if (!payment) co_return;
    if (!co_await HeroChanges::GetInstance().settle()) co_return; // the server may still hold the giver in a team
    int receiver = _plan.receiver()->userHeroId, giver = _plan.giver()->userHeroId;
    if (!co_await ServerConnection::GetInstance().ask(ActionTalentInherit(receiver, giver, _plan.slots(), *payment)))
        co_return;
    // Held to the end of the routine, across both waits, because the effects still read the plan.
    InputLock cover;
    // Each pair names the giver's place and the receiver's. Places count from 1 and the vectors
    // from 0, so {2, 1} bursts places[1] of the giver and places[0] of the receiver.
    for (auto [source, target] : _plan.slots()) {
        int rate = talentOf(_plan.giver(), source)->rate();
        burst(heroTalentEditNode1->places[source - 1]->object(), 197, rate);
        burst(heroTalentEditNode2->places[target - 1]->object(), 202, rate);
    }
    FXLManager::playGFX("GFX0209", arrowObj.get());
    co_await seconds(0.9);
    heroTalentEditNode1->show(nullptr, {});
    farewell->show({});
    co_await seconds(1);
    // The receiver is looked up by his number, so the next round starts with him as the list holds
    // him now. This comes after the effects because begin() empties the plan they need.
    begin(UserHeroList::current()->find(receiver));
    done();
}
