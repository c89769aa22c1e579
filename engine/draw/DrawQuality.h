#pragma once

// How much the device is asked to draw; the player's choice. At level 0 nothing throws a shadow.
struct DrawQuality {
    int level = 1;
};
