#pragma once
#include "engine/scene/World.h"

#include <memory>
#include <shared_mutex>
#include <typeindex>
#include <unordered_map>

// What the server has told us, and a few records that several screens share: one of each type. A stored record never
// changes; a new one takes its place. So whoever reads keeps a whole picture, on any thread, and nobody copies.
//
//     auto& info = InfoController::GetInstance();
//     auto user = info.getInstanceInfo<User>();         // null if there is none
//     User changed = *user;
//     changed.coin += 5;
//     info.setInstanceInfo(changed);
class InfoController {
public:
    static InfoController& GetInstance() { return World::current().service<InfoController>(); }

    template <class T> std::shared_ptr<const T> getInstanceInfo() const {
        std::shared_lock lock(_lock);
        auto found = _records.find(typeid(T));
        return found == _records.end() ? nullptr : std::static_pointer_cast<const T>(found->second);
    }
    template <class T> auto watch(const Referable* owner, std::function<void(const T&)> show); // see InfoWatch.h
    template <class T> void setInstanceInfo(std::shared_ptr<T> record) {
        std::shared_ptr<const void> next = std::move(record); // takes the old one along, to free it unlocked
        std::unique_lock lock(_lock);
        _records[typeid(T)].swap(next);
        World::current().post([this, type = std::type_index(typeid(std::remove_const_t<T>))] {
            if (auto watched = _changes.find(type); watched != _changes.end()) watched->second();
        });
    }
    template <class T> void setInstanceInfo(T record) { setInstanceInfo(std::make_shared<const T>(std::move(record))); }
    template <class T> void resetInstanceInfo() {
        std::unique_lock lock(_lock);
        _records.erase(typeid(T));
    }
    void resetInfoController() {
        std::unique_lock lock(_lock);
        _records.clear();
    }

private:
    std::unordered_map<std::type_index, Signal<>> _changes; // main thread only
    mutable std::shared_mutex _lock;
    std::unordered_map<std::type_index, std::shared_ptr<const void>> _records;
};
