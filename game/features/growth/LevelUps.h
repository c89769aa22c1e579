#pragma once
#include "game/heroes/HeroChanges.h"

// Levels that the player has bought for coins. They show at once and go to the server together, two seconds after the
// last tap, or whenever the heroes' changes are settled. Only replies change the account; until then what is shown is
// the hero and the coins of the account, and what was bought on top.
//
//     if (levelUps.buy(*hero)) show(*levelUps.shown(hero));
class LevelUps final : public Referable, public HeroChanges::Source {
public:
    static LevelUps& GetInstance() { return World::current().service<LevelUps>(); }
    LevelUps();

    UserHeroPtr shown(const UserHeroPtr& hero) const; // with his bought levels
    int coins() const;                                // the account's, less what was spent since
    int coinsToNextLevel(const UserHero& shown) const;
    // One more level, if the coins last; nothing is kept of a part of one.
    bool buy(const UserHeroPtr& hero);
    struct Share {
        int coins = 0; // that can be spent on a part of a level
        float bar = 0; // and how far it would come with them
    };
    Share affordableShare(const UserHero& shown) const;

    bool pending() const override;
    Routine send() override;

private:
    struct Bought { // in units
        int waiting = 0, sent = 0;
    };
    int unitsToNextLevel(const UserHero& shown) const;
    void sendLater(int userHeroId);
    Routine post(int userHeroId);

    std::map<int, Bought> _bought; // by userHeroId
};
