#pragma once
#include "engine/assets/Picture.h"
#include "engine/draw/Rect.h"

#include <functional>
#include <memory>

// A picture as it is drawn: its colours are multiplied by their alpha. The renderer keeps a copy for the GPU and renews
// the rows that changed.
class Texture {
public:
    using Read = std::function<std::shared_ptr<Picture>()>; // on any thread; none if it is damaged
    explicit Texture(Picture pixels) : picture(std::move(pixels)), changedTo(picture.height) {}
    // One that is read when it is drawn, forgotten when it rests for long, and then read again
    Texture(glm::ivec2 size, Read read) : changedTo(size.y), read(std::move(read)) {
        picture.width = size.x, picture.height = size.y;
    }

    Picture picture;                    // empty for what the renderer draws itself (a render target)
    int changedFrom = 0, changedTo = 0; // rows that the GPU's copy lacks
    glm::vec2 targetSize{0};            // of a render target
    const Read read;

    void changed(int from, int to) {
        bool clean = changedFrom == changedTo;
        changedFrom = clean ? from : std::min(changedFrom, from);
        changedTo = clean ? to : std::max(changedTo, to);
    }
    glm::vec2 size() const { return picture.width ? glm::vec2(picture.width, picture.height) : targetSize; }

    static const std::shared_ptr<Texture>& white(); // one white pixel, for plain areas
};
