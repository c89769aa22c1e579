#pragma once
#include "engine/assets/Texture.h"
#include "engine/scene/Routine.h"

#include <utility>

// Reads large pictures beside the frames, one at a time, so that no frame stands still for them. Until one is there,
// its place is clear. So whoever uncovers a screen waits a moment longer:
//
//     co_await pictures.allShown();
class PictureReader {
public:
    bool bring(const std::shared_ptr<Texture>& texture); // false: not yet
    void endFrame() { _complete = !std::exchange(_lacking, false); }
    Routine allShown(); // until a frame has all its pictures

private:
    bool _reading = false, _lacking = false, _complete = true;
};
