#pragma once
#include "game/features/talents/TalentQuote.h"
#include "game/features/talents/UI_HeroTalentEditNode.h"

#include <functional>

// A page of the talents' screen. All have one course: choose a hero and a place, see the price, confirm, enjoy the
// result; then the other pages begin anew.
class TalentPage : public Component {
public:
    virtual void begin(UserHeroPtr hero) = 0; // anew, with a hero or with none
    virtual void setChangeable(bool changeable) = 0;
    Signal<> done; // something has changed for the others

    Ref<Label> stepNumber, stepText; // what the player does next
    FIELDS(TalentPage, NoFields, stepNumber, stepText)

protected:
    void onEnabled() override { paint(); }
    virtual void paint() = 0;
    void showStep(int number, std::string_view text); // a key or a text

    // Asks for one of the player's heroes that `may` be chosen.
    static Routine pick(std::function<bool(const UserHero&)> may, bool onlyFree, std::function<void(UserHeroPtr)> use);
    static bool hasTalents(const UserHero& hero) { return hero.talentSlot > 0 && !hero.talentDict.empty(); }
    // Asks the question that fits the way to pay. False if he won't or can't.
    static Routine agree(TalentQuote quote, std::string forItems, std::string forCredit,
                         std::optional<TalentPayment>& payment);
    static void burst(Object& at, int firstEffect, int rate); // the effect of a talent's quality
};
