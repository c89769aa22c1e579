/*
 * Measures play time as a stored sum plus the stretch running since _mark. Each pause adds the
 * open stretch to the sum and saves it, and each resume reads the sum back, so it outlives the
 * app. Focus, pause and quit signals of the world lead to the same pause and resume that the game
 * states call.
 */
#include "game/battle/flow/PlayClock.h"

#include "engine/scene/World.h"

#include <cmath>

PlayClock::PlayClock(World& world, GamePlayStatistics& statistics, BattleServices& services)
    : _world(world),
      _statistics(statistics),
      _services(services) {
    world.focusChanged.add(this, [this](bool focused) { setFocused(focused); });
    world.pauseChanged.add(this, [this](bool paused) { setFocused(!paused); });
    world.quitting.add(this, [this] { pause(); });
}

void PlayClock::start() {
    _statistics.play_time = 0;
    _statistics.start_time = std::llrint(_world.clock.steadyUnixSeconds());
    _services.savePlayTime(0);
    _running = true;
    _mark = _world.clock.unscaled();
}

void PlayClock::resume() {
    // A second resume would move _mark and drop the seconds counted since the first.
    if (_running) return;
    _statistics.play_time = _services.savedPlayTime();
    _running = true;
    _mark = _world.clock.unscaled();
}

void PlayClock::pause() {
    _lostFocus = false; // whoever pauses it meanwhile also lets it go on
    if (!_running) return;
    // Must come before _running is cleared, or the open stretch is lost. With 40 stored, _mark at
    // 100 and the clock at 130, it stores 70.
    _statistics.play_time = playTime();
    _running = false;
    _services.savePlayTime(_statistics.play_time);
}

void PlayClock::stop() {
    pause();
    _statistics.end_time = std::llrint(_world.clock.steadyUnixSeconds());
}

double PlayClock::playTime() const {
    if (_statistics.start_time <= 0) return 0;
    return _statistics.play_time + (_running ? _world.clock.unscaled() - _mark : 0);
}

// Only what lost focus has paused goes on when it comes back.
void PlayClock::setFocused(bool focused) {
    if (!focused && _running) {
        pause();
        // Set after pause(), which clears it.
        _lostFocus = true;
    } else if (focused && std::exchange(_lostFocus, false)) {
        resume();
    }
}
