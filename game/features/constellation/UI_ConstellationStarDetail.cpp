/*
 * Shows one star and offers what power, price and a running extraction allow. Show fills the
 * panel, locks its buttons and starts slide and count; once the slide is over, each pass of count
 * lets allow decide about the buttons anew. Determining and extracting both ask the player first,
 * in a routine named "ask". The first then goes to the server and raises determined; the second
 * only raises extracting and leaves the rest to whoever listens.
 */
#include "game/features/constellation/UI_ConstellationStarDetail.h"

#include "engine/anim/Tween.h"
#include "engine/text/TextStore.h"
#include "game/core/NumberText.h"
#include "game/core/Texts.h"
#include "game/features/constellation/Extraction.h"
#include "game/model/LocalSettingData.h"
#include "game/model/Price.h"
#include "game/model/User.h"
#include "game/net/ServerConnection.h"
#include "game/purchases/ShopManager.h"
#include "game/ui/GeneralPopupController.h"
#include "game/ui/SoundZManager.h"

#include <fmt/format.h>

COMPONENT(UI_ConstellationStarDetail)

namespace {
constexpr float below = -265, slideTime = 0.5f;

// A constellation number below 1 marks a lesson: its star costs nothing to determine and can be
// extracted whatever the power or the count left.
bool isLesson(const StarData& star) {
    return star.constellationId < 1;
}
} // namespace

void UI_ConstellationStarDetail::Show(StarDataPtr star) {
    _star = std::move(star);
    object().setActive(true);
    fill();
    auto running = Extraction::running();
    detailControl->setActive(!running);
    extractControl->setActive(running != nullptr);
    bool gathered = running && running->isExtractingStar(*_star);
    gatheredControl->setActive(gathered); // else they would end the other one
    otherGathered->setActive(!gathered);
    for (auto& button : {determineButton, extractButton, instantExtractButton, stopExtractButton})
        button->setTouchable(false);
    stopRoutines();
    if (running) {
        miner->show(User::current()->account_id);
        miner->play("mining00");
        start(UI_StarMiner::soundOfDigging());
    }
    // count looks for a routine named "slide", so this one has to start first; otherwise allow
    // could free the buttons while the panel is still below.
    start(slide(true), "slide");
    start(count()); // which allows the buttons, but not before they are there
}

void UI_ConstellationStarDetail::Hide() {
    if (!active()) return;
    stopRoutines();
    for (auto& button : {determineButton, extractButton, instantExtractButton, stopExtractButton})
        button->setTouchable(false);
    start(slide(false), "slide");
}

Routine UI_ConstellationStarDetail::slide(bool in) {
    auto& panel = *object().component<Panel>();
    // Nobody awaits the fade, so it can outlive a slide that was stopped and would then work
    // against the new one. Both tweens carry the object as their id so that they can be ended
    // here.
    world().service<Tweens>().stop(&object());
    if (in) object().setPosition({0, below, 0});
    fadeTo(panel, in ? 1 : 0, slideTime).id(&object());
    co_await moveAxis(object(), 1, in ? 0 : below, slideTime).ease(Ease::OutCubic).id(&object());
    if (in)
        allow();
    else
        object().setActive(false);
}

void UI_ConstellationStarDetail::fill() {
    chip->show(_star->reward_chip_rate, _star->starReward);
    determineButton->object().setActive(!_star->isDetermined());
    auto cost = GetDetermineCost();
    determineCostLabel->setText(cost ? fmt::to_string(*cost) : "---");
    energyCostLabel->setText(fmt::to_string(_star->power));
    extractCountLabel->setText(fmt::to_string(_star->GetRemainExtractCount()));
    auto price = Extraction::priceToFinish(false);
    instantExtractCreditLabel->setText(price ? grouped(*price) : "---");
}

void UI_ConstellationStarDetail::allow() {
    auto running = Extraction::running();
    bool lesson = isLesson(*_star), strong = lesson || User::current()->power >= _star->power;
    energyCostLabel->setColour(strong ? Colour{} : Colour{1, 0.55f, 0.5f});
    // The optional is tested and not the number in it, so a cost of 0 doesn't lock the button, but
    // a missing price does.
    determineButton->setTouchable(GetDetermineCost() && (!running || !running->isExtractingStar(*_star)));
    extractButton->setTouchable(lesson || (!running && strong && _star->GetRemainExtractCount() > 0));
    instantExtractButton->setTouchable(Extraction::priceToFinish(false).has_value());
    stopExtractButton->setTouchable(Extraction::isOpen());
}

Routine UI_ConstellationStarDetail::count() {
    for (;;) {
        lifeTimeValueLabel->setText(Extraction::timeLeft(_star->validTo));
        if (auto running = Extraction::running()) extractTimeLabel->setText(Extraction::timeLeft(running->end_ts));
        // Asking five times a second keeps the buttons right without any event: with 38 power and
        // a star that needs 40, extracting opens up soon after the power gets there, if nothing
        // else is running.
        if (!runsRoutine("slide")) allow(); // power comes back, and time runs out
        co_await seconds(0.2);
    }
}

std::optional<int> UI_ConstellationStarDetail::GetDetermineCost() const {
    if (isLesson(*_star)) return 0;
    auto prices = TryGetValidGameSetting(LocalSettingData::current()->starDetermineRequirementDictList);
    // Prices are keyed by the grade as text, so a star of rate 3 looks for "3". Without settings,
    // that key or a credit entry there is no cost, which fill shows as ---.
    auto* price = prices ? prices->valueDict.if_contains(fmt::to_string(_star->rate)) : nullptr;
    if (!price || !price->is_object() || !price->get_object().contains("credit")) return {};
    return Price::of(price->get_object()).credit;
}

void UI_ConstellationStarDetail::OnDeterminie() {
    // Both questions share the name "ask", so a second click, or one on the other button, does
    // nothing until the first is dealt with.
    if (!_star->isDetermined() && !runsRoutine("ask")) start(determine(), "ask");
}

Routine UI_ConstellationStarDetail::determine() {
    auto star = _star;
    auto cost = GetDetermineCost();
    if (!cost || !ShopManager::GetInstance().checkUserCredit(*cost)) co_return;
    auto question = *cost ? filled(localised("[[popup_constell_determine]]"), {fmt::to_string(*cost)})
                          : localised("[[popup_constell_free]]");
    if (co_await GeneralPopupController::Ask(question, "[[popup_constell_determine_title]]") != PopupButton::RIGHT)
        co_return;
    auto known = co_await ServerConnection::GetInstance().ask(isLesson(*star) ? ActionUserConstelltaionInfo(star)
                                                                              : ActionStarDetermine(star));
    if (!known) co_return;
    // Listeners get the star in any case; only the panel's own update depends on the same star
    // still being shown.
    determined(*known);
    if (_star->starId != star->starId) co_return;
    _star = *known;
    fill();
    allow();
}

void UI_ConstellationStarDetail::OnExtract() {
    if (!runsRoutine("ask")) start(askToExtract(), "ask");
}

Routine UI_ConstellationStarDetail::askToExtract() {
    auto star = _star;
    auto question = filled(localised("[[popup_constell_extract]]"), {fmt::to_string(star->power)});
    if (co_await GeneralPopupController::Ask(question, "[[popup_constell_extract_title]]") != PopupButton::RIGHT)
        co_return;
    SoundZManager::Play("#sfx_1001");
    // The box is read after the answer, so its state at that moment counts, while the star is the
    // one from before the question.
    extracting(star, checkBox->value());
}
