#include "engine/assets/PictureReader.h"

#include "engine/scene/Jobs.h"
#include "engine/scene/World.h"

namespace {
void take(Texture& texture, const std::shared_ptr<Picture>& read) {
    texture.picture = read ? std::move(*read) : Picture(texture.picture.width, texture.picture.height); // clear
}
} // namespace

bool PictureReader::bring(const std::shared_ptr<Texture>& texture) {
    constexpr int quick = 600'000; // pixels: some four milliseconds
    constexpr double start = 1;    // of the program: nothing moves yet that could stand still
    auto& size = texture->picture;
    auto& clock = World::current().clock;
    if (size.width * size.height <= quick || clock.unscaled() < start || !clock.followsDevice()) {
        take(*texture, texture->read());
        return true;
    }
    _lacking = true;
    if (std::exchange(_reading, true)) return false;
    auto read = std::make_shared<std::shared_ptr<Picture>>();
    postJob([texture, read] { *read = texture->read(); },
            [this, texture, read] {
                take(*texture, *read);
                _reading = false;
            });
    return false;
}

Routine PictureReader::allShown() {
    co_await endOfFrame();
    co_await until([this] { return _complete; });
}
