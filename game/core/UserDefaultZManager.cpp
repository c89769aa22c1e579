/*
 * Caches the entries of each kind in memory and passes changes on to the world's KeyValueFiles, if
 * there are any. The private load, save and replace, like Remove and the clearing methods, take
 * _lock and work on the dictionary that entries fetches at the first access. numberOf and rounded
 * serve the conversions in Load.
 */
#include "game/core/UserDefaultZManager.h"

#include "game/core/ObjectExtensions.h"

#include <cmath>
#include <stdexcept>

std::optional<long double> UserDefaultZManager::numberOf(const Value& value) {
    // Whole numbers don't go through a double, which would turn 9007199254740993 into
    // 9007199254740992.
    if (value.is_int64()) return value.get_int64(); // 64 bits fit a long double whole
    if (value.is_bool()) return value.get_bool();
    try {
        return ObjectExtensions::ToDouble(value);
    } catch (const std::invalid_argument&) {
        return {};
    }
}

long double UserDefaultZManager::rounded(long double number) {
    return std::nearbyint(number); // halves to the even neighbour
}

// The caller must hold _lock. A missing file is cached as an empty dictionary, so it isn't looked
// for again until the cache is cleared.
Dict& UserDefaultZManager::entries(FileType kind) {
    auto& cached = _kinds[static_cast<std::size_t>(kind)];
    if (!cached) {
        auto* files = World::current().serviceOrNone<KeyValueFiles>();
        cached = files ? files->read(kind).value_or(Dict()) : Dict();
    }
    return *cached;
}

Value UserDefaultZManager::load(std::string_view tag, FileType kind) {
    std::lock_guard lock(_lock);
    auto* value = entries(kind).if_contains(tag);
    // A copy, since another thread may change the entry once the lock is released; null if the tag
    // is missing.
    return value ? *value : Value();
}

void UserDefaultZManager::save(Value value, std::string_view tag, FileType kind) {
    std::lock_guard lock(_lock);
    entries(kind)[tag] = std::move(value);
    if (auto* files = World::current().serviceOrNone<KeyValueFiles>()) files->write(kind, entries(kind));
}

void UserDefaultZManager::Remove(std::string_view tag, FileType kind) {
    std::lock_guard lock(_lock);
    auto& all = entries(kind);
    auto found = all.find(tag);
    if (found == all.end()) return;
    // Keeps the order of the other entries, where a plain erase would move the last one into the
    // gap.
    all.stable_erase(found);
    if (auto* files = World::current().serviceOrNone<KeyValueFiles>()) files->write(kind, all);
}

void UserDefaultZManager::replace(Dict all, FileType kind) {
    std::lock_guard lock(_lock);
    entries(kind) = std::move(all);
    if (auto* files = World::current().serviceOrNone<KeyValueFiles>()) files->write(kind, entries(kind));
}

void UserDefaultZManager::ClearCache() {
    std::lock_guard lock(_lock);
    _kinds = {};
}

void UserDefaultZManager::ClearPlayerData() {
    std::lock_guard lock(_lock);
    // The cached entries must go with the files, or the next save would write the old ones back.
    for (auto kind :
         {FileType::UserDefault, FileType::MapExploration, FileType::MapCompletion, FileType::ThemeExploration})
        _kinds[static_cast<std::size_t>(kind)].reset();
    if (auto* files = World::current().serviceOrNone<KeyValueFiles>()) files->removePlayerFiles();
}
