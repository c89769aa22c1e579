/*
 * Holds what the talent pages share: the line for the next step, the choice of a hero, the
 * question before paying and the effect at the end. pick() and agree() are routines that wait for
 * the player; one passes its result to a callback, the other to a variable of the caller.
 */
#include "game/features/talents/TalentPage.h"

#include "engine/text/TextStore.h"
#include "game/core/NumberText.h"
#include "game/core/Texts.h"
#include "game/heroes/HeroPickers.h"
#include "game/purchases/ShopManager.h"
#include "game/ui/GeneralPopupController.h"
#include "game/ui/SoundZManager.h"

#include <fmt/format.h>

void TalentPage::showStep(int number, std::string_view text) {
    stepNumber->setText(fmt::to_string(number));
    stepText->setText(localised(text));
}

Routine TalentPage::pick(std::function<bool(const UserHero&)> may, bool onlyFree,
                         std::function<void(UserHeroPtr)> use) {
    HeroChoice choice;
    for (auto& hero : *UserHeroList::current())
        if (hero->heroData && may(*hero)) choice.heroes.push_back(hero);
    if (onlyFree) { // he will leave
        auto members = UserHeroTeam::GetUserHeroIdsFromTeam();
        choice.heroesInUse = {members.begin(), members.end()};
        choice.enableLock = true;
    }
    // Without a chosen hero, use is never called and the page stays as it was.
    if (auto hero = co_await PickHero(std::move(choice)); hero && *hero) use(*hero);
}

Routine TalentPage::agree(TalentQuote quote, std::string forItems, std::string forCredit,
                          std::optional<TalentPayment>& payment) {
    auto wanted = quote.payment();
    // The quote knows no way to pay, so payment stays empty, as it does after a no.
    if (!wanted) {
        co_await GeneralPopupController::Tell("[[error_short]]");
        co_return;
    }
    bool byCredit = *wanted == TalentPayment::Credit;
    std::string question = byCredit ? filled(localised(forCredit), {grouped(quote.credit)}) : forItems;
    if (co_await GeneralPopupController::Ask(question) != PopupButton::RIGHT) co_return;
    // The credit is checked only after a yes; if it falls short, payment stays empty.
    if (!byCredit || ShopManager::GetInstance().checkUserCredit(quote.credit)) payment = wanted;
}

void TalentPage::burst(Object& at, int firstEffect, int rate) {
    // Five effects follow each other: from 197, rate 3 plays GFX0199, and rates above 5 play
    // GFX0201.
    FXLManager::playGFX(fmt::format("GFX{:04}", firstEffect + std::clamp(rate, 1, 5) - 1), &at);
    SoundZManager::Play("#sfx_022");
}
