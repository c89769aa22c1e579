/*
 * Runs the clock of a move as one tween that takes the remaining seconds down to 0 and redraws
 * bar, number and alarm at each step. A second factor, the held share, can pull the display to
 * zero early without touching the real time. startTimer clears what the last run left and slides
 * the clock in; stopTimer freezes it and resetTimer slides it out. Each animation has its own id,
 * so that one can be stopped without the others.
 */
#include "game/battle/view/hud/DiceTimer.h"

#include "engine/draw/Camera.h"
#include "engine/scene/World.h"

#include <cmath>
#include <utility>

COMPONENT(DiceTimer)

namespace {
constexpr float dimFlash = 0.4f;
} // namespace

void DiceTimer::onCreated() {
    // Noted before the clock is moved, because awayPosition is reckoned from it.
    _onPosition = timerTrans->position();
    timerTrans->setPosition(awayPosition());
    timerTrans->setActive(false);
    flashingScreen->setAlpha(0);
}

glm::vec3 DiceTimer::awayPosition() const {
    // Half of what the screen has beyond the canvas: 400 more moves the clock 200 further out. A
    // narrower screen changes nothing.
    float wider = (visibleCanvas(world().service<Screen>()).size().x - canvasSize.x) / 2;
    return _onPosition - glm::vec3(200 + std::max(0.f, wider), 0, 0);
}

Tween DiceTimer::slideTo(glm::vec3 place) {
    world().service<Tweens>().stop(timerTrans.get());
    return moveTo(*timerTrans, place, 0.3f, true).id(timerTrans.get());
}

void DiceTimer::startTimer(float turnTime, bool hurries) {
    stopTimer();
    flashingScreen->setSize(visibleCanvas(world().service<Screen>()).size()); // a window may have grown
    _seconds = 0;
    _turnTime = _left = turnTime;
    // True means that no flash is to start any more, so showTime can start the chain just once.
    _flashes = !hurries || turnTime <= HURRY_SEC; // a short move never does
    showTime();
    resumeTimer();
    timerTrans->setActive(true);
    slideTo(_onPosition);
}

// Goes from _left to 0 in _left seconds, so it keeps real time both at the start and after a stop.
void DiceTimer::resumeTimer() {
    change<float>([this] { return _left; },
                  [this](float left) {
                      _left = left;
                      showTime();
                  },
                  0, _left)
        .id(progressBar.get())
        .target(object());
}

void DiceTimer::runOut(bool letGo, float seconds) {
    world().service<Tweens>().stop(&_held);
    _held = 1;
    if (letGo)
        change<float>([this] { return _held; }, [this](float held) { _held = held; }, 0, seconds)
            .id(&_held)
            .target(object());
}

void DiceTimer::showTime() {
    // With 6 s left and half the share held, 3 s are shown, while _left itself keeps its pace.
    float shown = _left * _held;
    progressBar->setFillAmount(_turnTime > 0 ? shown / _turnTime : 0);
    bool moving = _held == 1; // whoever has let go needs no alarm
    if (moving && _left <= HURRY_SEC && !std::exchange(_flashes, true)) flash();
    showSeconds(static_cast<int>(std::ceil(shown)));
}

void DiceTimer::showSeconds(int seconds) {
    if (seconds == _seconds) return;
    // startTimer sets _seconds to 0, so the first number of a run comes without a beat.
    bool began = std::exchange(_seconds, seconds) == 0;
    bool hurry = seconds <= HURRY_SEC;
    timeLabel->setText(std::to_string(seconds));
    timeLabel->setColour(hurry ? Colour{1, 0.1f, 0.1f, 1} : Colour{1, 1, 1, 1});
    timeLabel->setOutline(hurry ? Colour{1, 1, 1, 1} : Colour{0, 0, 0, 1});
    if (!hurry || began) return;
    auto& label = timeLabel->object();
    world().service<Tweens>().stop(timeLabel.get());
    label.setScale(1.2f);
    auto beat = sequence().append(scaleTo(label, 1, 0.1f));
    // 0.1 + 0.7 + 0.2 s fill the second until the next number; 0 has no next one to swell for.
    if (seconds >= 1) beat.wait(0.7f).append(scaleTo(label, 1.2f, 0.2f).ease(Ease::InSine));
    beat.id(timeLabel.get()).target(label);
}

// Calls itself again at the end of each fade until stopTimer stops the tween. The emptier the bar,
// the shorter the fade: 0.11 s at 0.3, 0.05 s at 0.
void DiceTimer::flash() {
    bool bright = flashingScreen->alpha() <= dimFlash;
    fadeTo(*flashingScreen, bright ? 1 : dimFlash, 0.05f + 0.2f * progressBar->fillAmount())
        .id(flashingScreen.get())
        .onEnd([this] { flash(); });
}

void DiceTimer::stopTimer() {
    auto& tweens = world().service<Tweens>();
    for (Widget* widget : std::initializer_list<Widget*>{progressBar, timeLabel, flashingScreen}) tweens.stop(widget);
    tweens.stop(&_held);
    if (std::exchange(_held, 1) < 1 || timeLeft() < 0.05f) { // it ended by itself, or is about to
        progressBar->setFillAmount(0);
        timeLabel->setText("0");
    }
    timeLabel->object().setScale(1);
    flashingScreen->setAlpha(0);
}

void DiceTimer::resetTimer() {
    progressBar->setFillAmount(1);
    slideTo(awayPosition()).onEnd([this] { timerTrans->setActive(false); });
}
