/*
 * Steps a world and decides in which order its parts live and die. step() fixes the order within a
 * frame, while run() and runUntil() only choose how long each step is. Other threads reach the
 * world through _posted, under a lock, and through the service slots, which are atomic so that
 * reading a made service needs none. On destruction the objects and routines go before the
 * services they may use.
 */
#include "engine/scene/World.h"

#include "engine/base/Log.h"
#include "engine/scene/Jobs.h"

#include <algorithm>
#include <cstdlib>

namespace {
thread_local World* currentWorld = nullptr;

void removeAll(std::vector<std::unique_ptr<Object>>& gone) { // what they own may go with them, and comes to this list
    while (!gone.empty()) std::exchange(gone, {}).clear();
}
} // namespace

World::Use::Use(World& world) : _before(std::exchange(currentWorld, &world)) {}
World::Use::~Use() {
    currentWorld = _before;
}

World* World::currentOrNone() {
    return currentWorld;
}
World& World::current() {
    if (!currentWorld) {
        logError("no world is current on this thread");
        std::abort();
    }
    return *currentWorld;
}

World::World() : _root(std::make_unique<Object>(*this, "World")), _before(std::exchange(currentWorld, this)) {
    _root->refreshActive();
}

World::~World() {
    if (auto* jobs = serviceOrNone<Jobs>()) jobs->stop(); // they use services that die before theirs
    stopRoutines();
    _root->setActive(false);
    _root->expireBelow();
    removeAll(_gone);
    _root.reset();
    stopRoutines(); // some began as the objects ended
    while (!_serviceOwners.empty()) {
        void* last = _serviceOwners.back().get();
        for (auto& slot : _services)
            if (slot.load() == last) slot = nullptr;
        _serviceOwners.pop_back();
    }
    _routines.clear();
    currentWorld = _before;
}

void World::own(std::size_t id, ServiceOwner service) {
    std::lock_guard lock(_serviceLock);
    // Pairs with the acquire in service(): a thread that sees the pointer also sees the finished
    // object.
    _services[id].store(service.get(), std::memory_order_release);
    _serviceOwners.push_back(std::move(service));
}

std::size_t World::newServiceId() {
    // One count for the whole process: a type has the same slot in every world.
    static std::atomic<std::size_t> next = 0;
    std::size_t id = next++;
    if (id >= std::tuple_size_v<decltype(_services)>) {
        logError("too many kinds of services");
        std::abort();
    }
    return id;
}

void World::post(std::function<void()> call) {
    std::lock_guard lock(_postLock);
    _posted.push_back(std::move(call));
}

bool World::anythingPosted() {
    if (!clock.followsDevice()) waitingForOthers();
    std::lock_guard lock(_postLock);
    return !_posted.empty();
}

void World::step(double seconds) {
    clock.advance(seconds);
    if (!clock.followsDevice()) waitingForOthers();
    std::vector<std::function<void()>> posted;
    {
        std::lock_guard lock(_postLock);
        // The calls run outside the lock, so they may post again; that waits for the next step.
        posted.swap(_posted);
    }
    for (auto& call : posted) call();
    at(Stage::Input)();
    startComponents();
    _eachFrame.call(&Component::onFrame);
    at(Stage::Frame)();
    _routines.runFrame(clock.game(), clock.unscaled());
    at(Stage::Animate)();
    _afterEachFrame.call(&Component::onAfterFrame);
    at(Stage::AfterFrame)();
    at(Stage::Draw)();
    _routines.runEndOfFrame();
    removeAll(_gone);
}

void World::run(double seconds, double frame) {
    // For 0.06 seconds in frames of 0.025 it asks for 0.025, 0.025 and 0.01. The tolerance keeps a
    // rounding rest from becoming one more tiny frame.
    for (double end = clock.unscaled() + seconds; clock.unscaled() < end - 1e-9;)
        step(std::min(frame, end - clock.unscaled()));
}

bool World::runUntil(const std::function<bool()>& condition, double atMost) {
    for (double end = clock.unscaled() + atMost; !condition();) {
        double left = end - clock.unscaled();
        if (left <= 1e-9) return false;
        bool busy = anythingPosted() || !_eachFrame.components.empty() || !_afterEachFrame.components.empty() ||
                    !_starting.empty();
        double skip = busy ? 0 : _routines.idleTime(clock.scale);
        skipping(skip);
        // If only a timer 3 seconds away is left, this is one step of 3 seconds. It is at least a
        // default frame, unless less time is left.
        step(std::min(left, std::max(skip, defaultFrame)));
    }
    return true;
}

void World::startComponents() {
    // Components that arrive during onStart go to the fresh list and start in the next frame.
    for (auto& component : std::exchange(_starting, {}))
        if (component && component->_active && !std::exchange(component->_started, true)) component->onStart();
}

void World::HookList::remove(Component* component) {
    // Only blanked, because call() may be going through the list by index; it removes the gaps at
    // its end.
    std::ranges::replace(components, component, static_cast<Component*>(nullptr));
}

void World::HookList::call(Hook hook) {
    // The count is taken once, so components added during the pass are first called in the next
    // one.
    for (std::size_t i = 0, count = components.size(); i < count; ++i)
        if (auto* component = components[i]) (component->*hook)();
    std::erase(components, nullptr);
}
