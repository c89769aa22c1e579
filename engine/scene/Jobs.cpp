/*
 * Runs queued functions on a few threads and counts each in _unfinished from add() until its
 * captures are gone, so finish() waits for running jobs as well as queued ones. _lock guards the
 * queue, the count and _closing; the jobs run without it.
 */
#include "engine/scene/Jobs.h"

#include "engine/scene/World.h"

#include <algorithm>

Jobs::Jobs() : _world(World::current()) {
    // The core count may come back as 0 for unknown, which gives 2 threads; 16 cores give 4.
    unsigned count = std::clamp(std::thread::hardware_concurrency(), 2u, 4u);
    for (unsigned i = 0; i < count; ++i) _threads.emplace_back([this] { work(); });
    _world.waitingForOthers.add([this] { finish(); });
}

Jobs::~Jobs() {
    stop();
}

void Jobs::stop() {
    std::deque<std::function<void()>> dropped;
    {
        std::lock_guard guard(_lock);
        _closing = true;
        // Dropped jobs never reach the decrement in work(): with 3 queued and 1 running, 4 becomes
        // 1, and the running job takes it to 0.
        _unfinished -= _queue.size();
        dropped.swap(_queue);
    }
    _added.notify_all();
    for (auto& thread : std::exchange(_threads, {})) thread.join();
}

void Jobs::add(std::function<void()> job) {
    {
        std::lock_guard guard(_lock);
        if (_closing) return;
        _queue.push_back(std::move(job));
        ++_unfinished;
    }
    _added.notify_one();
}

void Jobs::work() {
    World::Use use(_world);
    std::unique_lock guard(_lock);
    while (true) {
        _added.wait(guard, [this] { return _closing || !_queue.empty(); });
        if (_closing) return;
        auto job = std::move(_queue.front());
        _queue.pop_front();
        guard.unlock();
        job();
        job = nullptr; // its copies go before anybody hears that it is done
        guard.lock();
        if (--_unfinished == 0) _done.notify_all();
    }
}

void Jobs::finish() {
    std::unique_lock guard(_lock);
    _done.wait(guard, [this] { return _unfinished == 0; });
}

void postJob(std::function<void()> job, std::function<void()> whenDone) {
    World& world = World::current();
    world.service<Jobs>().add([&world, job = std::move(job), whenDone = std::move(whenDone)] {
        job();
        world.post(whenDone);
    });
}
