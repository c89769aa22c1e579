#pragma once
#include "engine/assets/Texture.h"
#include "engine/scene/Routine.h"

#include <utility>

// Reads large pictures beside the frames, one at a time, and of small ones a few in each frame, so that none takes
// long. Until one is there, its place is clear. So whoever uncovers a screen waits a moment longer:
//
//     co_await pictures.allShown();
class PictureReader {
public:
    bool bring(const std::shared_ptr<Texture>& texture); // false: not yet
    int rowsToCopy(const Picture& picture, int rows);    // to the GPU, in this frame
    void endFrame();
    Routine allShown(); // until a frame has all its pictures

private:
    bool _reading = false, _lacking = false, _complete = true;
    int _read = 0, _copied = 0; // pixels, in this frame
};
