/*
 * Keeps the player's heroes as an immutable list with an index by id and counts by catalogue
 * number. The functions of HeroRoster build a new vector from the current list and hand it to
 * replace, which publishes the new list and then teams refreshed from it. Readers who hold an
 * older list keep a consistent one.
 */
#include "game/model/UserHeroList.h"

#include "game/core/InfoWatch.h"
#include "game/model/UserHeroTeam.h"
#include "game/net/AnswerOrder.h"

#include <algorithm>
#include <unordered_set>

UserHeroList::UserHeroList(std::vector<UserHeroPtr> heroes) : _heroes(std::move(heroes)) {
    for (std::size_t i = 0; i < _heroes.size(); ++i) {
        // If an id occurs twice, emplace keeps the first position, so find returns the earlier
        // record. The counts below include both.
        _byId.emplace(_heroes[i]->userHeroId, i);
        // A hero without a definition has no catalogue number and is left out of the counts, but
        // find still returns it.
        if (_heroes[i]->heroData) ++_counts[_heroes[i]->heroData->display_id];
    }
}

std::shared_ptr<const UserHeroList> UserHeroList::current() {
    // One shared empty list stands in until heroes have been stored, so callers can iterate
    // without a check.
    static const auto none = std::make_shared<const UserHeroList>();
    auto list = InfoController::GetInstance().getInstanceInfo<UserHeroList>();
    return list ? list : none;
}

UserHeroPtr UserHeroList::find(int userHeroId) const {
    auto found = _byId.find(userHeroId);
    return found == _byId.end() ? nullptr : _heroes[found->second];
}

int UserHeroList::count(int display_id) const {
    auto found = _counts.find(display_id);
    return found == _counts.end() ? 0 : found->second;
}

void HeroRoster::watch(const Referable* owner, std::function<void()> show) {
    // The teams are renewed with every change of the heroes.
    InfoController::GetInstance().watch<UserHeroTeamList>(owner, [show = std::move(show)](auto&) { show(); });
}

void HeroRoster::replace(std::vector<UserHeroPtr> heroes) {
    auto& info = InfoController::GetInstance();
    auto roster = std::make_shared<const UserHeroList>(std::move(heroes));
    // The heroes must be stored before the teams: watch listens to the teams, and whoever it calls
    // should already find the new heroes.
    info.setInstanceInfo(roster);
    UserHeroTeamList teams;
    for (auto& team : UserHeroTeam::list()) {
        // Stored teams are const and shared, so a copy is refreshed and takes the old one's place.
        auto refreshed = std::make_shared<UserHeroTeam>(*team);
        refreshed->updateTeamMember(*roster);
        teams.push_back(std::move(refreshed));
    }
    info.setInstanceInfo(std::move(teams));
}

void HeroRoster::update(std::span<const UserHeroPtr> changed) {
    std::unordered_set<int> ids;
    for (auto& hero : changed) ids.insert(hero->userHeroId);
    std::vector<UserHeroPtr> heroes;
    // Changed heroes are taken out first and then appended, so none is listed twice: 1, 2, 3 with
    // a new record of 2 becomes 1, 3, 2.
    std::ranges::copy_if(*UserHeroList::current(), std::back_inserter(heroes),
                         [&](auto& hero) { return !ids.contains(hero->userHeroId); });
    heroes.insert(heroes.end(), changed.begin(), changed.end());
    replace(std::move(heroes));
}

void HeroRoster::remove(std::span<const int> userHeroIds) {
    std::unordered_set<int> ids(userHeroIds.begin(), userHeroIds.end());
    for (int id : ids) AnswerOrder::GetInstance().supersede("hero", id); // a late answer won't bring them back
    std::vector<UserHeroPtr> heroes;
    std::ranges::copy_if(*UserHeroList::current(), std::back_inserter(heroes),
                         [&](auto& hero) { return !ids.contains(hero->userHeroId); });
    replace(std::move(heroes));
}

void HeroRoster::change(std::span<const int> userHeroIds, const std::function<void(UserHero&)>& change) {
    std::vector<UserHeroPtr> heroes(UserHeroList::current()->begin(), UserHeroList::current()->end());
    for (auto& hero : heroes) {
        if (std::ranges::find(userHeroIds, hero->userHeroId) == userHeroIds.end()) continue;
        // The record is copied before the change, as others may hold the old one. Its place in the
        // vector stays the same, and ids that the player doesn't own have no effect.
        auto changed = std::make_shared<UserHero>(*hero);
        change(*changed);
        hero = std::move(changed);
    }
    replace(std::move(heroes));
}
