#pragma once
#include "engine/scene/Routine.h"

#include <cstdint>
#include <queue>

class Routines;

// One started routine. Its wait number tells which entries of the scheduler still mean it.
class RoutineRun {
public:
    enum class State { Waiting, Executing, Finished, Stopped };

    RoutineRun(Routines& scheduler, Routine routine, RoutineOwner* owner, std::string name);
    void resume(); // up to the next wait; the caller holds a reference
    void stop();
    RoutineWait waitAt(std::coroutine_handle<> at) {
        _at = at;
        return {RunPtr(this), ++_wait};
    }
    bool running() const { return state <= State::Executing; }
    bool waits(unsigned number) const { return number == _wait && state == State::Waiting; }

    // What each step touches stands together.
    Routines& scheduler;
    unsigned references = 0;
    State state = State::Waiting;

private:
    void finish();
    void leaveOwner();

    unsigned _wait = 0;
    std::coroutine_handle<> _at; // the innermost wait
    Routine _routine;
    RoutineOwner* _owner;

public:
    WaitList joined;
    std::string name;
};

// The scheduler, stepped by the World. A sleeping routine costs nothing until its time comes.
class Routines {
public:
    void runFrame(double gameTime, double unscaledTime);
    void runEndOfFrame();
    void clear() { *this = {}; }

    void wake(RoutineWait wait) { _ready.push_back(std::move(wait)); }
    void waitForNextFrame(RoutineWait wait) { _nextFrame.push_back(std::move(wait)); }
    void sleep(RoutineWait wait, double length, ClockKind clock);
    void waitForEndOfFrame(RoutineWait wait) { _endOfFrame.push_back(std::move(wait)); }
    void poll(RoutineWait wait, Until& condition); // the condition lives in the routine that waits

    // Real seconds until a routine is due: 0 if one wants every frame, infinity if none waits for time.
    double idleTime(double gameScale) const;

private:
    struct Polled {
        RoutineWait wait;
        Until* condition;
    };
    struct Timer {
        double due;
        std::uint64_t order;
        RoutineWait wait;
        Until* condition;
        bool operator<(const Timer& other) const { return due != other.due ? due > other.due : order > other.order; }
    };
    struct Timers {
        double now = 0;
        std::priority_queue<Timer> queue;
    };
    void runReady();
    void runTimers(Timers& timers);

    std::vector<RoutineWait> _nextFrame, _due, _ready, _endOfFrame;
    std::vector<Polled> _polled, _testing;
    Timers _game, _unscaled;
    std::uint64_t _order = 0;
};
