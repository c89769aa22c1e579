#pragma once
#include "engine/anim/Tween.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"

// Counts down the time of a move. In its last seconds it hurries: red, with a beat, and the screen flashes ever faster.
class DiceTimer : public Component {
public:
    void startTimer(float turnTime, bool hurries = true);
    float timeLeft() const { return progressBar->fillAmount(); } // the share of it
    void stopTimer();                                            // stays as it is
    void resumeTimer();
    void runOut(bool letGo, float seconds); // sooner, unless the player takes a die again
    void resetTimer();                      // full again, and out of the way

    Ref<Object> timerTrans;
    Ref<Sprite> progressBar, flashingScreen;
    Ref<Label> timeLabel;
    FIELDS(DiceTimer, NoFields, timerTrans, progressBar, flashingScreen, timeLabel)

protected:
    void onCreated() override;

private:
    Tween slideTo(glm::vec3 place);
    glm::vec3 awayPosition() const; // beyond the edge, however wide the screen is
    void showTime();
    void showSeconds(int seconds);
    void flash();

    static constexpr int HURRY_SEC = 3;
    glm::vec3 _onPosition{0};
    int _seconds = 0;
    float _turnTime = 0, _left = 0; // of the turn, in seconds
    float _held = 1;                // the share of them that is shown
    bool _flashes = false;
};
