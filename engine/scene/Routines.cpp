/*
 * Runs coroutines in steps, frame by frame. A started routine runs at once to its first co_await,
 * where the awaited object leaves a RoutineWait with the scheduler or a WaitList: the run and a
 * number that its next wait outdates. A frame step or a wake later takes that entry out and
 * resumes the run only if the number still fits, so entries of stopped routines may stay queued
 * and are skipped. Awaiting code finds its run through executingRun, which is set only during
 * resume.
 */
#include "engine/scene/Routines.h"

#include "engine/base/Log.h"
#include "engine/scene/World.h"

#include <algorithm>
#include <limits>

namespace {
thread_local RoutineRun* executingRun = nullptr; // whoever awaits something is running

void resumeIfWaiting(const RoutineWait& wait) {
    if (wait.run->waits(wait.number)) wait.run->resume();
}
} // namespace

RunPtr::RunPtr(RoutineRun* run) : _run(run) {
    if (_run) ++_run->references;
}
RunPtr::RunPtr(const RunPtr& other) : RunPtr(other._run) {}
void RunPtr::release() {
    if (--_run->references == 0) destroy();
}
[[gnu::noinline]] void RunPtr::destroy() { // apart, so that counting stays small
    delete _run;
}

RoutineRun::RoutineRun(Routines& scheduler, Routine routine, RoutineOwner* owner, std::string name)
    : scheduler(scheduler),
      _at(routine._frame),
      _routine(std::move(routine)),
      _owner(owner),
      name(std::move(name)) {}

void RoutineRun::resume() {
    // Steps nest: when routine A starts B, this goes from A to B and back to A, so that A's next
    // wait is still noted for A.
    auto* before = std::exchange(executingRun, this);
    state = State::Executing;
    _at.resume();
    executingRun = before;
    // stop() can't destroy a frame that is still executing, so it only sets the state and the
    // frame goes here, once control is back.
    if (state == State::Stopped) {
        _routine = {}; // stopped from inside: this was the last step
        return;
    }
    state = State::Waiting;
    // Asks the outermost frame, since _at may belong to a routine awaited inside it.
    if (_routine._frame.done()) finish();
}

void RoutineRun::finish() {
    if (auto failure = _routine._frame.promise().failure) {
        try {
            std::rethrow_exception(failure);
        } catch (const std::exception& error) {
            logError("routine {} failed: {}", name, error.what());
        } catch (...) {
            logError("routine {} failed", name);
        }
    }
    state = State::Finished;
    leaveOwner();
    // The routine's locals die before its waiters are woken, so these find its cleanup done.
    _routine = {};
    joined.wakeAll();
}

void RoutineRun::stop() {
    if (!running()) return;
    // leaveOwner may drop the last other reference, and the lines after it still use this run.
    RunPtr alive(this);
    // The state changes before anything is destroyed, so a destructor in the frame that calls
    // stop() again returns at the first check.
    bool fromInside = std::exchange(state, State::Stopped) == State::Executing;
    leaveOwner();
    if (!fromInside) _routine = {};
    joined.stopAll();
}

// Callers must hold a reference: once the owner's entry and the temporary are gone, _owner is
// still written.
void RoutineRun::leaveOwner() {
    if (_owner) std::erase(_owner->_runs, RunPtr(this));
    _owner = nullptr;
}

void WaitList::add(std::coroutine_handle<> at) {
    _waits.push_back(executingRun->waitAt(at));
}

void WaitList::wakeAll() {
    // The list is emptied first, so a wait added meanwhile goes into a fresh one. Waking only
    // queues; the runs go on in runReady.
    for (auto& wait : std::exchange(_waits, {})) {
        auto& scheduler = wait.run->scheduler;
        scheduler.wake(std::move(wait));
    }
}

void WaitList::stopAll() {
    for (auto& wait : std::exchange(_waits, {}))
        if (wait.run->waits(wait.number)) wait.run->stop();
}

void RoutineHandle::stop() {
    if (_run) _run->stop();
}
bool RoutineHandle::running() const {
    return _run && _run->running();
}
bool RoutineHandle::stopped() const {
    return _run && _run->state == RoutineRun::State::Stopped;
}
void RoutineHandle::join(std::coroutine_handle<> at) {
    if (running())
        _run->joined.add(at);
    else
        executingRun->stop(); // it was stopped earlier, so its waiter ends as well
}

RoutineHandle RoutineOwner::start(Routine routine, std::string name) {
    if (!canRun()) {
        logError("routine {} can't start: its owner is inactive", name);
        return {};
    }
    if (!routine) return {};
    RunPtr run(new RoutineRun(World::current().routines(), std::move(routine), this, std::move(name)));
    // Listed before the first step, because a routine that ends within that step takes itself off
    // the list.
    _runs.push_back(run);
    run->resume();
    return RoutineHandle(std::move(run));
}

void RoutineOwner::stopRoutines() {
    // Each stop erases from _runs, hence the copy, which also keeps the runs alive during the
    // loop.
    for (auto& run : std::vector(_runs)) run->stop();
}

void RoutineOwner::stopRoutine(std::string_view name) {
    for (auto& run : std::vector(_runs))
        if (run->name == name) run->stop();
}

bool RoutineOwner::runsRoutine(std::string_view name) const {
    return std::ranges::any_of(_runs, [name](auto& run) { return run->name == name; });
}

Routine after(double length, std::function<void()> call) {
    co_await unscaledSeconds(length);
    call();
}

void NextFrame::await_suspend(std::coroutine_handle<> at) {
    executingRun->scheduler.waitForNextFrame(executingRun->waitAt(at));
}
void Sleep::await_suspend(std::coroutine_handle<> at) {
    executingRun->scheduler.sleep(executingRun->waitAt(at), length, clock);
}
void EndOfFrame::await_suspend(std::coroutine_handle<> at) {
    executingRun->scheduler.waitForEndOfFrame(executingRun->waitAt(at));
}
void Until::await_suspend(std::coroutine_handle<> at) {
    executingRun->scheduler.poll(executingRun->waitAt(at), *this);
}

void Routines::sleep(RoutineWait wait, double length, ClockKind clock) {
    // Even a wait of zero lets one frame pass, so a loop of such waits can't hang a frame.
    if (length <= 0) return waitForNextFrame(std::move(wait));
    auto& timers = clock == ClockKind::Game ? _game : _unscaled;
    // With now at 2 and a length of 0.5 it is due at 2.5. Equal times go by _order, first come
    // first.
    timers.queue.push({timers.now + length, _order++, std::move(wait), nullptr});
}

void Routines::poll(RoutineWait wait, Until& condition) {
    if (condition.interval <= 0)
        _polled.push_back({std::move(wait), &condition});
    else
        _game.queue.push({_game.now + condition.interval, _order++, std::move(wait), &condition});
}

void Routines::runFrame(double gameTime, double unscaledTime) {
    _game.now = gameTime;
    _unscaled.now = unscaledTime;
    _due.swap(_nextFrame); // whoever waits again meanwhile waits for the frame after
    _testing.swap(_polled);
    // Routines woken since the last frame go first, then timers, next-frame waits and conditions.
    // The second call below lets those who joined a routine that ended in this frame go on in the
    // same frame.
    runReady();
    runTimers(_game);
    runTimers(_unscaled);
    for (auto& wait : _due) resumeIfWaiting(wait);
    _due.clear();
    for (auto& [wait, condition] : _testing) {
        // Must come before the test: the condition lives in the coroutine's frame, which is gone
        // if the routine was stopped.
        if (!wait.run->waits(wait.number)) continue;
        if (condition->test())
            resumeIfWaiting(wait);
        else
            _polled.push_back({std::move(wait), condition});
    }
    _testing.clear();
    runReady();
}

void Routines::runReady() {
    while (!_ready.empty())
        for (auto& wait : std::exchange(_ready, {})) resumeIfWaiting(wait);
}

void Routines::runTimers(Timers& timers) {
    while (!timers.queue.empty() && timers.queue.top().due <= timers.now) {
        Timer timer = timers.queue.top();
        // Popped before anything is resumed, since the routine may push a new timer and change the
        // top.
        timers.queue.pop();
        if (!timer.wait.run->waits(timer.wait.number)) continue;
        if (timer.condition && !timer.condition->test()) {
            // Counted from now, not from the missed time: with an interval of 0.25, due at 1.0 and
            // tested at 1.1, the next test is at 1.35. That is later than now, so the loop ends.
            timer.due = timers.now + timer.condition->interval;
            timers.queue.push(std::move(timer));
        } else {
            resumeIfWaiting(timer.wait);
        }
    }
}

void Routines::runEndOfFrame() {
    for (auto& wait : std::exchange(_endOfFrame, {})) resumeIfWaiting(wait);
}

double Routines::idleTime(double gameScale) const {
    if (!_nextFrame.empty() || !_polled.empty() || !_ready.empty() || !_endOfFrame.empty()) return 0;
    double idle = std::numeric_limits<double>::infinity();
    // At scale 2 a game timer 3 seconds away is due in 1.5 real seconds. At scale 0 game time
    // stands still, so its timers don't count and nothing is divided by zero. Entries of stopped
    // routines still count, which can only shorten the answer.
    if (!_game.queue.empty() && gameScale > 0) idle = (_game.queue.top().due - _game.now) / gameScale;
    if (!_unscaled.queue.empty()) idle = std::min(idle, _unscaled.queue.top().due - _unscaled.now);
    return idle;
}
