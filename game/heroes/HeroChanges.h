#pragma once
#include "engine/scene/Awaited.h"
#include "game/model/UserHeroTeam.h"

// What the player has changed about his heroes and teams shows at once. What the server hasn't confirmed yet lies here,
// whatever screen it came from, and is sent in order: level-ups, locks, teams. What it refuses is taken back.
//
//     HeroChanges::GetInstance().lock(hero->userHeroId, true);   // goes two seconds after the last change
//     co_await HeroChanges::GetInstance().settleHeroes();        // before a request that builds on it
class HeroChanges {
public:
    static HeroChanges& GetInstance() { return World::current().service<HeroChanges>(); }
    HeroChanges();

    void lock(int userHeroId, bool locked);
    void editTeam(int teamNum, UserHeroTeam team); // by its place in the list; goes when somebody settles

    // Another feature's changes, sent before all others
    struct Source {
        virtual ~Source() = default;
        virtual bool pending() const = 0;
        virtual Routine send() = 0; // returns once nothing is pending
    };
    void addSource(const Referable* owner, Source& source);

    bool heroesPending() const; // locks, and whatever the sources have
    RoutineHandle settleHeroes();
    bool pending() const { return heroesPending() || !_teams.empty(); }
    // The teams as well. False if the server refused them and they are kept for another attempt. The second refusal in
    // a row takes them back.
    Awaited<bool> settle() { return Awaited(settleAll()); }

private:
    void forget();
    Routine sendHeroes();
    Returning<bool> settleAll();
    Returning<bool> sendTeams();
    void showLock(int userHeroId, bool locked);

    struct Lock {
        bool known, wished; // by the server, and by the player
    };
    std::map<int, Lock> _locks; // by userHeroId
    std::map<int, UserHeroTeam> _teams;
    std::map<int, UserHeroTeamPtr> _teamsBefore;
    int _lastUpdatedTeamId = -1, _edits = 0;
    bool _refusedBefore = false;
    RoutineHandle _sending;
    std::vector<std::pair<Ref<const Referable>, Source*>> _sources;
};
