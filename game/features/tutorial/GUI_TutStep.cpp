/*
 * Blanks its label at the start, then rewrites it with step and phase whenever the watch on
 * Tuto_Data calls.
 */
#include "game/features/tutorial/GUI_TutStep.h"

#include "game/core/InfoWatch.h"
#include "game/model/Tuto_Data.h"

#include <fmt/format.h>

COMPONENT(GUI_TutStep)

void GUI_TutStep::onStart() {
    text->setText("");
    InfoController::GetInstance().watch<Tuto_Data>(this, [this](const Tuto_Data& tutorial) {
        text->setText(fmt::format("Tuto Step : {}\nTuto Phase : {}", tutorial.tutor_step, tutorial.current_phase));
    });
}
