#pragma once
#include "engine/ui/Panel.h"

// Lets the player show what he sees to his friends, without the button that he pressed for it. Meanwhile the screen is
// covered by `fade`.
Routine shareScreen(Ref<Object> button, Ref<Panel> fade);
