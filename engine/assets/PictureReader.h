#pragma once
#include "engine/assets/Texture.h"
#include "engine/scene/Routine.h"

#include <set>
#include <utility>

// Reads a few small pictures in each frame and all others beside the frames, so that none takes long. Until one is
// there, its place is clear. So whoever uncovers a screen waits a moment longer:
//
//     co_await pictures.allShown();
class PictureReader {
public:
    bool bring(const std::shared_ptr<Texture>& texture); // false: not yet
    int takeRows(const Picture& picture, int rows);      // how many of them may go to the GPU in this frame
    void endFrame();
    bool complete() const { return _complete; } // the last frame had all its pictures
    Routine allShown();                         // until a frame has all its pictures

private:
    std::set<std::shared_ptr<Texture>> _coming; // from workers
    int _comingPixels = 0;
    bool _lacking = false, _complete = true;
    int _read = 0, _copied = 0; // pixels, in this frame
};
