#pragma once
#include "engine/input/TestWorld.h"
#include "engine/template/Templates.h"
#include "engine/text/TextStore.h"

// A world with the game's own templates and effects.
struct ContentWorld : TestWorld {
    ContentWorld() {
        for (auto* folder : {"content/templates", "content/effects"}) service<Templates>().addFolder(folder);
    }
};
