/*
 * Remembers which heroes the player has ever collected, as a JSON list in the user defaults with a
 * cached copy for lookups. Reading goes through the cache, which is filled from storage on first
 * use. Saving builds a longer list, writes it and then replaces the cached copy, so readers keep
 * the one they hold.
 */
#include "game/model/HeroCollection.h"

#include "engine/base/Log.h"
#include "game/core/InfoController.h"
#include "game/core/JsonText.h"
#include "game/core/UserDefaultZManager.h"
#include "game/model/Entries.h"

#include <boost/json/serialize.hpp>

#include <algorithm>
#include <unordered_set>

namespace {
constexpr std::string_view kHeroCollectionTag = "User_Collected_Hero_IDs";

// Read once; screens read it on workers too, so it is replaced whole.
struct Collection {
    // Must stay declared before ids, which is built from it after the argument has been moved
    // away.
    std::vector<int> inOrder;
    std::unordered_set<int> ids;
    explicit Collection(std::vector<int> heroIds) : inOrder(std::move(heroIds)), ids(inOrder.begin(), inOrder.end()) {}
};

// A malformed text counts as an empty collection, so the next save of a new hero overwrites it.
std::vector<int> stored() {
    auto text = UserDefaultZManager::GetInstance().Load<std::string>(kHeroCollectionTag, FileType::UserDefault, "[]");
    try {
        return convertedList<int>(parseJsonArray(text));
    } catch (const std::invalid_argument& error) {
        logError("the hero collection is malformed: {}", error.what());
        return {};
    }
}

std::shared_ptr<const Collection> collection() {
    auto& info = InfoController::GetInstance();
    auto cached = info.getInstanceInfo<Collection>();
    if (!cached) info.setInstanceInfo(cached = std::make_shared<const Collection>(stored()));
    return cached;
}

void store(std::vector<int> heroIds) {
    // The text is made first, because the list is moved into the cache afterwards.
    UserDefaultZManager::GetInstance().Save(boost::json::serialize(List(heroIds.begin(), heroIds.end())),
                                            kHeroCollectionTag, FileType::UserDefault);
    InfoController::GetInstance().setInstanceInfo(Collection(std::move(heroIds)));
}
} // namespace

std::vector<int> HeroCollectionHelper::GetCollectionList() {
    return collection()->inOrder;
}

bool HeroCollectionHelper::IsNewHero(int heroId) {
    return !collection()->ids.contains(heroId);
}

// False for an empty list.
bool HeroCollectionHelper::ContainNewHero(std::span<const int> heroIds) {
    return std::ranges::any_of(heroIds, IsNewHero);
}

void HeroCollectionHelper::SaveHeroes(std::span<const int> heroIds) {
    auto known = collection();
    auto all = known->inOrder;
    // Catches repeats within one call: with 1 known, saving 2, 2, 1 stores 1, 2. If nothing is
    // new, nothing is written.
    std::unordered_set<int> added;
    for (int id : heroIds)
        if (!known->ids.contains(id) && added.insert(id).second) all.push_back(id);
    if (!added.empty()) store(std::move(all));
}
