#pragma once
#include "engine/base/Referable.h"

#include <algorithm>
#include <functional>
#include <optional>
#include <vector>

// A list of handlers, called in the order in which they were added. One that is tied to an owner is dropped silently
// once that owner is gone. Handlers may come and go while the list runs: new ones are called from the next time on.
template <class... Args> class Signal {
public:
    using Handler = std::function<void(Args...)>;
    using Id = unsigned;

    Id add(Handler handler) { return insert(std::move(handler), std::nullopt); }
    Id add(const Referable* owner, Handler handler) { return insert(std::move(handler), Ref<const Referable>(owner)); }
    void remove(Id id) {
        for (auto& entry : _entries)
            if (entry.id == id) entry.handler = nullptr;
        tidy();
    }
    void remove(const Referable* owner) {
        for (auto& entry : _entries)
            if (entry.owner && entry.owner->get() == owner) entry.handler = nullptr;
        tidy();
    }
    void clear() {
        for (auto& entry : _entries) entry.handler = nullptr;
        tidy();
    }
    void set(Handler handler) { // in place of all
        clear();
        add(std::move(handler));
    }
    bool empty() const {
        return std::ranges::none_of(_entries, [](auto& entry) { return entry.live(); });
    }

    void operator()(Args... args) {
        ++_running;
        struct Done {
            Signal& signal;
            ~Done() {
                --signal._running;
                signal.tidy();
            }
        } done{*this};
        for (std::size_t i = 0, count = _entries.size(); i < count; ++i)
            if (_entries[i].live()) Handler(_entries[i].handler)(args...); // a copy: the list may grow meanwhile
    }

private:
    struct Entry {
        Id id;
        Handler handler;
        std::optional<Ref<const Referable>> owner;
        bool live() const { return handler && (!owner || *owner); }
    };
    Id insert(Handler handler, std::optional<Ref<const Referable>> owner) {
        _entries.push_back({++_lastId, std::move(handler), std::move(owner)});
        return _lastId;
    }
    void tidy() {
        if (_running == 0) std::erase_if(_entries, [](auto& entry) { return !entry.live(); });
    }

    std::vector<Entry> _entries;
    Id _lastId = 0;
    int _running = 0;
};
