/*
 * Lets the player pick a hero, one of his talents and a target level, then pays for the raise and
 * has the server carry it out. begin() and choose() set the hero's id, the place and the target,
 * and paint() draws everything from these three; a change of the target alone goes through aim()
 * and showTarget(). The hero is looked up by id each time, so a paint after the server's reply
 * shows the new level. While the page is active, a pulse alternates between the present and the
 * target level until stopPulse() ends it.
 */
#include "game/features/talents/HeroTalentController.h"

#include "engine/text/TextStore.h"
#include "game/features/talents/TalentRequests.h"
#include "game/heroes/HeroChanges.h"
#include "game/model/TagsConversionHelper.h"
#include "game/net/ServerConnection.h"
#include "game/ui/TweenHelper.h"

#include <fmt/format.h>

COMPONENT(HeroTalentController)

namespace {
// What the talent will do; its numbers in a green that can be read on the light panel
std::string promise(const UserHeroTalentData& talent, int level) {
    constexpr std::string_view bright = "[00FF00FF]";
    std::string text = TagsConversionHelper::ConvertTalentTagsWithColor(talent.raisedTo(level));
    // The search goes on from the same spot; this ends because the new tag doesn't contain the old
    // one.
    for (auto at = text.find(bright); at != std::string::npos; at = text.find(bright, at))
        text.replace(at, bright.size(), "[1F8F55FF]");
    return text;
}
} // namespace

void HeroTalentController::onCreated() {
    heroTalentEditNode3->heroTapped.add([this] {
        auto may = [this](const UserHero& hero) { return hero.userHeroId != _hero && hasTalents(hero); };
        start(pick(may, false, [this](UserHeroPtr hero) { begin(std::move(hero)); }));
    });
    heroTalentEditNode3->placeTapped.add([this](int place) {
        // Taps on empty places, and on talents without heroTalentData, leave the choice as it is.
        if (auto tapped = talentOf(hero(), place); tapped && tapped->heroTalentData) choose(place);
    });
    increaseLvBtn->OnUpgradeTick.add([this] { lvUp(); });
    decreaseLvBtn->OnUpgradeTick.add([this] { lvDown(); });
}

// The first talent that can still grow is chosen, else the first.
void HeroTalentController::begin(UserHeroPtr hero) {
    _hero = hero ? hero->userHeroId : 0;
    int first = 0, growing = 0;
    // Counts down, so the lowest matching place is written last and wins. With a talent at the top
    // level in place 1 and one below it in place 3, first is 1 and growing is 3, and 3 is chosen.
    for (int place = HeroMaxTalentSlots; place > 0; --place)
        if (auto talent = talentOf(hero, place); talent && talent->heroTalentData) {
            first = place;
            if (talent->talent_lv < TopTalentLevel) growing = place;
        }
    choose(growing ? growing : first);
}

void HeroTalentController::choose(int place) {
    _place = place;
    auto talent = chosen();
    // One level up is offered at first. At the top level the target equals the present level,
    // which showTarget() takes as nothing to raise.
    _target = talent ? std::min(talent->talent_lv + 1, TopTalentLevel) : 0;
    paint();
}

void HeroTalentController::paint() {
    // Has to come before the node is shown again: the label may still carry the pulse's colour,
    // and another place may be chosen by now.
    stopPulse();
    auto shown = hero();
    auto places = placesOf(shown);
    auto now = chosen();
    if (now) places[_place - 1].chosen = true;
    heroTalentEditNode3->show(shown, places);
    heroTalentEditNode3->setTurn(!shown);
    talent->setActive(now != nullptr);
    price->setActive(now != nullptr);
    if (!now) {
        showStep(shown ? 2 : 1, shown ? "[[hero_growth_raise_step_2]]" : "[[hero_growth_raise_step_1]]");
        return;
    }
    showMedal(*rate, *type, *now);
    talentName->setText(localised(fmt::format("[[hero_talent_{}_name]]", now->talent_id)));
    nowLabel->setText(talentLevelText(now->talent_lv));
    showTarget();
    // An inactive page doesn't pulse. onDisabled() stops the pulse, and the paint on enabling
    // starts it again.
    if (active() && now->talent_lv < TopTalentLevel) start(after(0.3, [this] { pulse(); }), "pulse");
}

void HeroTalentController::aim(int level) {
    auto now = chosen();
    // Keeps the target between the present level and the top one; steps beyond either end are
    // ignored.
    if (!now || level > TopTalentLevel || level < now->talent_lv) return;
    _target = level;
    showTarget();
}

// Needs a chosen talent, since it reads it unchecked; paint() and aim() make sure of that first.
void HeroTalentController::showTarget() {
    auto now = chosen();
    bool grows = _target > now->talent_lv, top = now->talent_lv >= TopTalentLevel;
    showStep(3, top ? "[[common_reach_max_lv]]" : "[[hero_growth_raise_step_3]]");
    way->setActive(!top);
    playWhile(grows, _way, "GFX0228", *way);
    targetLvText->object().setActive(!top);
    targetLvText->setText(talentLevelText(_target));
    targetLvText->setColour(grows ? Colour{0.55f, 1, 0.69f} : Colour{});
    increaseLvBtn->object().setActive(_target < TopTalentLevel);
    decreaseLvBtn->object().setActive(grows);
    talentDetailLabel2->setText(grows ? promise(*now, _target) : TagsConversionHelper::ConvertTalentTags(*now));
    needs->show(TalentQuote::toRaise(*hero()->heroData, *now, _target).items);
    confirmUpgradeButton->setTouchable(grows);
}

// The level below the medal and the numbers of the text turn from what is to what will be, and back.
void HeroTalentController::pulse() {
    _pulsing = heroTalentEditNode3->places[_place - 1]->levelLabel.get();
    TweenHelper::FadeInOutV2(*_pulsing, 0.7f, 0.2f, 0.3f, [this](int loops) {
        auto now = chosen();
        if (!_pulsing || !now) return;
        // Reads the target afresh on each call, so the level buttons work during the pulse. From
        // level 3 to 5, even loops show 5 and odd ones 3; with no raise in view, both show 3.
        bool next = loops % 2 == 0 && _target > now->talent_lv;
        _pulsing->setText(talentLevelText(next ? _target : now->talent_lv));
        // The label's own alpha is passed on, as the fade is changing it at this moment.
        _pulsing->setColour(next ? Colour{0.55f, 1, 0.69f, _pulsing->alpha()} : Colour{1, 1, 1, _pulsing->alpha()});
        talentDetailLabel2->setText(next ? promise(*now, _target) : TagsConversionHelper::ConvertTalentTags(*now));
    });
}

void HeroTalentController::stopPulse() {
    // Comes before the check, because a pulse may still be waiting for its 0.3 seconds with no
    // label set yet.
    stopRoutine("pulse");
    if (!_pulsing) return;
    world().service<Tweens>().stop(_pulsing.get());
    _pulsing->setColour({});
    _pulsing = nullptr;
}

void HeroTalentController::showConfirmUpgradePopup() {
    // A second tap while a raise is under way does nothing, so one question and one payment are
    // open at a time.
    if (!runsRoutine("raise")) start(raise(), "raise");
}

Routine HeroTalentController::raise() {
    auto now = chosen();
    int target = _target; // a finger that stays on the button may go on raising it behind the question
    if (!now || target <= now->talent_lv) co_return;
    std::optional<TalentPayment> payment;
    // Price and request both use the copied target, so the player gets the level he agreed to pay
    // for. No payment means that he declined or couldn't pay.
    co_await agree(TalentQuote::toRaise(*hero()->heroData, *now, target), "[[popup_upgrade_talent]]",
                   "[[popup_upgrade_talent_2]]", payment);
    if (!payment) co_return;
    co_await HeroChanges::GetInstance().settleHeroes(); // the reply brings the whole hero
    if (!co_await ServerConnection::GetInstance().ask(ActionTalentUpgrade(_hero, _place, target, *payment))) co_return;
    // Held until the routine ends, so no tap can change the choice during the effect.
    InputLock cover;
    burst(heroTalentEditNode3->places[_place - 1]->object(), 197, now->rate());
    co_await seconds(1.5);
    // Sets the next target from the level the hero has now and paints; only then do the other
    // pages hear of it.
    choose(_place);
    done();
}
