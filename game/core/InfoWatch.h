#pragma once
#include "game/core/InfoController.h"

// Calls with the record now and whenever another one has taken its place, as long as the owner lives:
//
//     info.watch<User>(this, [this](const User& user) { coins->setText(fmt::to_string(user.coin)); });
template <class T> auto InfoController::watch(const Referable* owner, std::function<void(const T&)> show) {
    auto call = [this, show = std::move(show)] {
        if (auto record = getInstanceInfo<T>()) show(*record);
    };
    call();
    _changes[typeid(T)].add(owner, std::move(call));
}
