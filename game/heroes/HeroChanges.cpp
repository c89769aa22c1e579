/*
 * Shows the player's changes to heroes and teams at once and sends them to the server later. Locks
 * are gathered for a moment and sent by sendHeroes() after the registered sources; teams go when
 * sendTeams() is called. For both, the last state the server is known to have is kept, so that a
 * refusal can be undone on screen. settleAll() sends everything, heroes first.
 */
#include "game/heroes/HeroChanges.h"

#include "engine/base/Log.h"
#include "game/core/InfoController.h"
#include "game/launch/Launch.h"
#include "game/model/HeroRequests.h"
#include "game/model/UserHeroList.h"
#include "game/net/ServerConnection.h"
#include "game/ui/GeneralPopupController.h"

namespace {
constexpr double lockDelay = 2; // after the last change: a player who tries it out costs one request
constexpr auto lockLater = "locks of heroes";
} // namespace

HeroChanges::HeroChanges() {
    gameRestarts().add([this] { forget(); });
    auto save = [this] {
        if (pending()) settle();
    };
    World::current().pauseChanged.add([save](bool paused) { // perhaps he never comes back
        if (paused) save();
    });
    World::current().quitting.add(save);
}

void HeroChanges::forget() {
    _locks.clear();
    _teams.clear();
    _teamsBefore.clear();
    _refusedBefore = false;
}

void HeroChanges::showLock(int userHeroId, bool locked) {
    HeroRoster::change(std::array{userHeroId}, [&](UserHero& hero) { hero.locked = locked; });
}

void HeroChanges::lock(int userHeroId, bool locked) {
    auto hero = UserHeroList::current()->find(userHeroId);
    if (!hero || hero->locked == locked) return;
    // Only the first change records what the server knows; later ones find the entry and replace
    // just the wish.
    auto& change = _locks.try_emplace(userHeroId, Lock{hero->locked, locked}).first->second;
    change.wished = locked;
    showLock(userHeroId, locked);
    World& world = World::current();
    world.stopRoutine(lockLater);
    // Locked and unlocked again within the delay, nothing is left to send. During a request the
    // entry must stay, as sendHeroes() looks it up when the answer comes.
    if (change.known == locked && !_sending.running()) _locks.erase(userHeroId);
    if (_locks.empty()) return;
    world.start(after(lockDelay, [this] { settleHeroes(); }), lockLater);
}

RoutineHandle HeroChanges::settleHeroes() {
    World& world = World::current();
    world.stopRoutine(lockLater);
    // One sender at a time: whoever asks during a request gets the handle of the running one,
    // whose loop also picks up newer locks.
    if (!_sending.running()) _sending = world.start(sendHeroes());
    return _sending;
}

Routine HeroChanges::sendHeroes() {
    std::erase_if(_sources, [](auto& entry) { return !entry.first; });
    // Goes through a copy, since sources may be added during the waits; an owner that has gone
    // meanwhile is passed over.
    for (auto& [owner, source] : std::vector(_sources))
        if (owner && source->pending()) co_await source->send();
    while (!_locks.empty()) {
        std::vector<int> lock, unlock;
        for (auto& [id, change] : _locks)
            if (change.wished != change.known) (change.wished ? lock : unlock).push_back(id);
        bool done = lock.empty() && unlock.empty();
        if (!done) done = bool(co_await ServerConnection::GetInstance().ask(ActionHeroLock(lock, unlock)));
        for (auto* sent : {&lock, &unlock})
            for (int id : *sent) {
                auto& change = _locks.at(id);
                // Success moves only the known state. If he locked a hero and unlocked it during
                // the request, known is now true and wished false, so the entry survives and the
                // next round sends the unlocking. A refusal drops the wish instead, which also
                // ends the loop.
                if (done)
                    change.known = sent == &lock;
                else
                    change.wished = change.known;
                showLock(id, change.wished); // he may have changed his mind meanwhile
            }
        std::erase_if(_locks, [](auto& entry) { return entry.second.wished == entry.second.known; });
    }
}

void HeroChanges::editTeam(int teamNum, UserHeroTeam team) {
    auto teams = UserHeroTeam::list();
    auto place = static_cast<std::size_t>(teamNum);
    if (place >= teams.size()) return;
    ++_edits;
    // Keeps the team as it was before the first unsent edit; later edits don't replace it.
    _teamsBefore.try_emplace(teamNum, teams[place]);
    _lastUpdatedTeamId = team.team_id;
    team.updateTeamMember(*UserHeroList::current());
    teams[place] = std::make_shared<UserHeroTeam>(team);
    _teams.insert_or_assign(teamNum, std::move(team));
    InfoController::GetInstance().setInstanceInfo(std::move(teams));
}

// True means nothing is left waiting, either saved or put back; false only comes after a first
// failure, with the edits kept for another try.
Returning<bool> HeroChanges::sendTeams() {
    auto sent = _teams;
    // Compared after the answer to notice edits made during the request. These are sent in another
    // round, with the teams just saved as the new state to fall back on.
    int edits = _edits;
    auto saved = co_await ServerConnection::GetInstance().ask(ActionManageTeam(sent, _lastUpdatedTeamId));
    bool done = saved && saved->size() == sent.size();
    if (saved && !done) {
        logError("Edited Team Count not Match");
        co_await GeneralPopupController::Tell("[[popup_try_again_later]]");
    }
    if (!done && !std::exchange(_refusedBefore, true)) co_return false; // the player may try once more
    if (done && edits != _edits) {                                      // he has gone on meanwhile
        for (auto& [number, team] : sent) _teamsBefore[number] = std::make_shared<UserHeroTeam>(team);
        co_return co_await sendTeams();
    }
    if (!done) {
        auto teams = UserHeroTeam::list();
        // After the second failure in a row the old teams return, with their members looked up
        // anew because the heroes may have changed since.
        for (auto& [number, before] : _teamsBefore) {
            auto restored = std::make_shared<UserHeroTeam>(*before);
            restored->updateTeamMember(*UserHeroList::current());
            teams[static_cast<std::size_t>(number)] = std::move(restored);
        }
        InfoController::GetInstance().setInstanceInfo(std::move(teams));
    }
    _refusedBefore = false;
    _teams.clear();
    _teamsBefore.clear();
    co_return true;
}

void HeroChanges::addSource(const Referable* owner, Source& source) {
    _sources.emplace_back(owner, &source);
}

bool HeroChanges::heroesPending() const {
    return !_locks.empty() ||
           std::ranges::any_of(_sources, [](auto& entry) { return entry.first && entry.second->pending(); });
}

Returning<bool> HeroChanges::settleAll() {
    co_await settleHeroes();
    // Without edited teams no request is made and the answer is true.
    co_return _teams.empty() || co_await sendTeams();
}
