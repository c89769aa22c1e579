#pragma once
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"

// Counts down the time of a move. In its last seconds it hurries: red, with a beat, and the screen flashes ever faster.
class DiceTimer : public Component {
public:
    void startTimer(float turnTime);
    void stopTimer();  // stays as it is
    void resetTimer(); // full again, and out of the way

    Ref<Object> timerTrans;
    Ref<Sprite> progressBar, flashingScreen;
    Ref<Label> timeLabel;
    FIELDS(DiceTimer, NoFields, timerTrans, progressBar, flashingScreen, timeLabel)

protected:
    void onCreated() override;

private:
    void showSeconds(int seconds);
    void flash();

    static constexpr int HURRY_SEC = 3;
    glm::vec3 _onPosition{0};
    int _seconds = 0;
};
