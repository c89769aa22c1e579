#pragma once
#include "engine/base/Referable.h"
#include "game/model/UserHero.h"

#include <functional>
#include <span>
#include <unordered_map>

// The heroes that the player owns, in the server's order. As a list never changes, neither can its index and counts
// be out of date.
class UserHeroList {
public:
    UserHeroList() = default;
    explicit UserHeroList(std::vector<UserHeroPtr> heroes);
    static std::shared_ptr<const UserHeroList> current(); // never null

    UserHeroPtr find(int userHeroId) const; // null if there is none
    int count(int display_id) const;        // how many have this number in the catalogue

    auto begin() const { return _heroes.begin(); }
    auto end() const { return _heroes.end(); }
    std::size_t size() const { return _heroes.size(); }
    bool empty() const { return _heroes.empty(); }
    const UserHeroPtr& operator[](std::size_t index) const { return _heroes[index]; }

private:
    std::vector<UserHeroPtr> _heroes;
    std::unordered_map<int, std::size_t> _byId;
    std::unordered_map<int, int> _counts;
};

// The one place that changes the player's heroes. The teams follow.
namespace HeroRoster {
// Calls now and whenever heroes or teams have changed, as long as the owner lives.
void watch(const Referable* owner, std::function<void()> show);

void replace(std::vector<UserHeroPtr> heroes);
void update(std::span<const UserHeroPtr> changed); // they move to the end; new ones are added
void remove(std::span<const int> userHeroIds);     // sold, fed or merged

// Marks of heroes that stay where they are:
//     HeroRoster::change(std::vector{id}, [](UserHero& hero) { hero.isNew = false; });
void change(std::span<const int> userHeroIds, const std::function<void(UserHero&)>& change);
} // namespace HeroRoster
