#pragma once
#include "game/features/talents/TalentPlace.h"
#include "game/features/talents/TalentQuote.h"
#include "game/model/UserHeroList.h"

#include <map>

// Talents on their way from one hero, who leaves, to free places of another. The plan knows what may go where, and what
// the player does next; the screen only shows it. Places count from 1.
class InheritancePlan {
public:
    // The next step. Where a hero can't do his part, another one is to be chosen.
    enum class Step { Receiver, OtherReceiver, Giver, OtherGiver, Place, Talent, Confirm };
    Step step() const;

    const UserHeroPtr& receiver() const { return _receiver; }
    const UserHeroPtr& giver() const { return _giver; }
    // Whoever comes, all placements are taken back.
    void setReceiver(UserHeroPtr hero);
    void setGiver(UserHeroPtr hero);
    void clear();
    // The heroes as they are now. True if anything about them has changed; then placements are taken back, too.
    bool refresh(const UserHeroList& roster);

    // A tap on a free place chooses it, one on a placement takes that back.
    void tapPlace(int place);
    // Puts the talent into the chosen place. False if it can't go to this hero: he has one of its kind.
    bool tapTalent(int place);

    const std::map<int, int>& slots() const { return _slots; } // the giver's place → the receiver's
    TalentPtr talentAt(int place) const;                       // of the receiver, or to come there
    TalentQuote quote() const;

    TalentPlaces receiverPlaces() const;
    TalentPlaces giverPlaces() const;

private:
    int sourceOf(int place) const; // what is placed there; 0 for nothing
    bool isFree(int place) const;
    bool hasFreePlace() const;
    bool fits(int place) const; // one of the giver's talents
    bool anythingFits() const;

    UserHeroPtr _receiver, _giver;
    std::map<int, int> _slots;
    int _chosen = 0; // the free place that waits for a talent
};
