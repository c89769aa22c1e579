/*
 * Shows the shared fall time in a field and writes valid input back.
 */
#include "game/battle/view/display/GUI_DiceSpeed.h"

#include "engine/scene/World.h"

#include <fmt/format.h>

#include <cstdlib>

COMPONENT(GUI_DiceSpeed)

void GUI_DiceSpeed::onStart() {
    input->setText(fmt::format("{}", world().service<DiceFall>().seconds));
    input->changed.add([this] {
        char* end = nullptr;
        float seconds = std::strtof(input->text().c_str(), &end);
        // "0.3" is taken; an empty text, "0.3s" or "-1" leaves the time alone.
        if (end != input->text().c_str() && *end == 0 && seconds >= 0) world().service<DiceFall>().seconds = seconds;
    });
}
