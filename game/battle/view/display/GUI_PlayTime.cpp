/*
 * Rewrites a label in each frame with the mission's stored times, the running play clock and the
 * time since the start.
 */
#include "game/battle/view/display/GUI_PlayTime.h"

#include "engine/scene/World.h"
#include "game/battle/flow/GameController.h"
#include "game/core/DateTimeHelper.h"

COMPONENT(GUI_PlayTime)

void GUI_PlayTime::onFrame() {
    // Looked up anew in each frame, so the label empties when there is no game.
    auto* game = world().find<GameController>();
    if (!game) return label->setText("");
    auto& times = game->inGameData.statistics;
    auto text = [](double seconds) {
        return DateTimeHelper::textFromTimeStamp(static_cast<std::int64_t>(seconds), "HH:mm:ss");
    };
    // A start time of zero counts as not started and gives 0 instead of the whole Unix time.
    double passed = times.start_time ? world().clock.steadyUnixSeconds() - static_cast<double>(times.start_time) : 0;
    label->setText(fmt::format("Start Time : {}\nEnd Time : {}\n\nPlaying Time : {}\nSaved Play Time : {}\n"
                               "Time Passed : {}",
                               text(times.start_time), text(times.end_time), text(game->playClock.playTime()),
                               text(times.play_time), text(std::max(passed, 0.0))));
}
