/*
 * Fills the button from an extraction and renews the time left every 0.2 seconds until it is
 * finished.
 */
#include "game/features/constellation/UI_ExtractStateButton.h"

#include "game/features/constellation/Extraction.h"

#include <fmt/format.h>

COMPONENT(UI_ExtractStateButton)

void UI_ExtractStateButton::init(const UserStarExtract& extraction) {
    chip->show(extraction.star.reward_chip_rate, extraction.star.starReward);
    extractCountLabel->setText(fmt::format("{}/4", extraction.user_count));
    // Otherwise the count of an earlier extraction would go on writing into the same label.
    stopRoutine("count");
    start(count(extraction), "count");
}

// Taken by value, because the routine lives on after init has returned and its reference may be
// gone.
Routine UI_ExtractStateButton::count(UserStarExtract extraction) {
    for (;;) {
        extractTimeLabel->setText(Extraction::timeLeft(extraction.end_ts));
        if (extraction.isFinished()) co_return;
        co_await seconds(0.2);
    }
}
