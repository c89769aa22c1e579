#include "engine/assets/PictureReader.h"

#include "engine/scene/Jobs.h"
#include "engine/scene/World.h"

namespace {
void take(Texture& texture, const std::shared_ptr<Picture>& read) {
    texture.picture = read ? std::move(*read) : Picture(texture.picture.width, texture.picture.height); // clear
}

// Without a window nobody waits, and before the first second has passed nothing moves yet that could stand still.
bool atOnce() {
    auto& clock = World::current().clock;
    return clock.unscaled() < 1 || !clock.followsDevice();
}
} // namespace

bool PictureReader::bring(const std::shared_ptr<Texture>& texture) {
    constexpr int quick = 300'000; // pixels a frame: some three milliseconds
    int area = texture->picture.width * texture->picture.height;
    bool comes = _coming.contains(texture);
    if (!comes && (_read + area <= quick || atOnce())) {
        _read += area;
        take(*texture, texture->read());
        return true;
    }
    _lacking = true;
    constexpr int most = 2'000'000; // pixels that workers read: one large picture, or several small ones
    if (comes || (!_coming.empty() && _comingPixels + area > most)) return false;
    _coming.insert(texture);
    _comingPixels += area;
    auto read = std::make_shared<std::shared_ptr<Picture>>();
    postJob([texture, read] { *read = texture->read(); },
            [this, texture, read, area] {
                take(*texture, *read);
                _coming.erase(texture);
                _comingPixels -= area;
            });
    return false;
}

int PictureReader::takeRows(const Picture& picture, int rows) {
    constexpr int quick = 1'000'000; // pixels a frame
    if (atOnce()) return rows;
    int now = std::min(rows, (quick - _copied) / picture.width);
    _copied += now * picture.width;
    if (now < rows) _lacking = true;
    return now;
}

void PictureReader::endFrame() {
    _complete = !std::exchange(_lacking, false);
    _read = _copied = 0;
}

Routine PictureReader::allShown() {
    co_await endOfFrame();
    co_await until([this] { return _complete; });
}
