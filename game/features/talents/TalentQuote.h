#pragma once
#include "game/model/Price.h"
#include "game/model/UserHero.h"

#include <optional>

enum class TalentPayment { Items = 1, Credit = 2 }; // as the server counts them

// What it takes to raise talents or to hand them on: things of the hero's element, or credit for all of it.
struct TalentQuote {
    Price items;
    int credit = 0;
    bool takesItems = true, takesCredit = true; // a way to pay may not be offered

    // Things, unless some are missing. None if he can't pay at all. Decided anew whenever he confirms.
    std::optional<TalentPayment> payment(const Price& owned = Price::owned()) const;
    void add(const Price& more); // to the things

    // The steps from the talent's level up to another one; those without a row are free.
    static TalentQuote toRaise(const HeroData& hero, const UserHeroTalentData& talent, int level);
    // What talents of these qualities take on their way to this hero
    static TalentQuote toHandOn(const HeroData& receiver, const std::vector<int>& rates);
};

// The credit that removing a talent costs; none if it can't be removed.
std::optional<int> creditToRemove(const UserHeroTalentData& talent);
