#pragma once
#include "engine/base/Signal.h"
#include "engine/scene/Clock.h"
#include "engine/scene/Object.h"
#include "engine/scene/Routines.h"

#include <array>
#include <atomic>
#include <functional>
#include <memory>
#include <mutex>
#include <vector>

// Everything that runs: the clock, the scene tree, the routines, and the services (whatever exists once). The app has
// one world, each test its own:
//
//     World world;
//     auto& door = world.root().addChild("Door").add<Door>();
//     door.open();
//     world.run(0.5);          // steps frames, never sleeps
//
// A frame: calls posted from other threads, input, per-frame hooks, routines, tweens, skeletons and particles,
// after-frame hooks, drawing, end-of-frame routines.
class World : public Referable, public RoutineOwner {
public:
    static constexpr double defaultFrame = 1.0 / 40;

    World();
    ~World() override;
    static World& current(); // of this thread; a worker has one only inside World::Use
    static World* currentOrNone();
    class Use { // makes a world current on this thread for as long as the guard lives
    public:
        explicit Use(World& world);
        ~Use();
        Use(const Use&) = delete;

    private:
        World* _before;
    };

    Clock clock;
    Object& root() { return *_root; }
    Routines& routines() { return _routines; }

    void step(double seconds = defaultFrame);
    void run(double seconds, double frame = defaultFrame);
    // Steps until the condition holds, at most so many seconds; true if it held. Time in which nothing but timers is
    // due is skipped, so whole missions take milliseconds.
    bool runUntil(const std::function<bool()>& condition, double atMost = 60);

    void post(std::function<void()> call); // from any thread: runs at the start of the next frame

    // What the parts of the engine do in each frame. A stage runs its calls in the order in which they were added.
    enum class Stage { Input, Frame, Animate, AfterFrame, Draw, Count };
    Signal<>& at(Stage stage) { return _stages[static_cast<std::size_t>(stage)]; }

    // Whoever needs each single frame lowers the seconds that runUntil may skip.
    Signal<double&> skipping;
    // Headless, a frame first waits here for the work beside the main thread, so that tests meet no races.
    Signal<> waitingForOthers;

    Signal<bool> focusChanged, pauseChanged;
    Signal<> quitting;

    // The one T of this world, made on first use; from any thread. Services die in the reverse order of their making.
    template <class T> T& service() {
        if (void* made = _services[serviceId<T>()].load(std::memory_order_acquire)) return *static_cast<T*>(made);
        std::lock_guard lock(_serviceLock);
        if (void* made = _services[serviceId<T>()].load()) return *static_cast<T*>(made);
        return provide<T>(std::make_unique<T>());
    }
    template <class T> T* serviceOrNone() const {
        return static_cast<T*>(_services[serviceId<T>()].load(std::memory_order_acquire));
    }
    template <class T> // an implementation of the interface T, before anybody asked for it
    T& provide(std::unique_ptr<T> service) {
        T* made = service.release();
        own(serviceId<T>(), {made, [](void* service) { delete static_cast<T*>(service); }});
        return *made;
    }

    template <class T> // the first in the tree, inactive ones too
    T* find() {
        return _root->componentBelow<T>();
    }

private:
    friend class Object;
    friend class Component;
    using Hook = void (Component::*)();
    struct HookList { // may change while it runs
        std::vector<Component*> components;
        void remove(Component* component);
        void call(Hook hook);
    };
    using ServiceOwner = std::unique_ptr<void, void (*)(void*)>;
    void own(std::size_t id, ServiceOwner service);
    static std::size_t newServiceId();
    template <class T> static std::size_t serviceId() {
        static const std::size_t id = newServiceId();
        return id;
    }
    void startComponents();
    bool anythingPosted();

    std::array<std::atomic<void*>, 512> _services{};
    std::recursive_mutex _serviceLock;
    std::vector<ServiceOwner> _serviceOwners;

    Routines _routines;
    std::array<Signal<>, static_cast<std::size_t>(Stage::Count)> _stages;
    std::vector<Ref<Component>> _starting;
    HookList _eachFrame, _afterEachFrame;
    std::vector<std::unique_ptr<Object>> _gone;
    std::mutex _postLock;
    std::vector<std::function<void()>> _posted;
    std::unique_ptr<Object> _root;
    World* _before;
};
