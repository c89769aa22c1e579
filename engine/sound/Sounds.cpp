/*
 * Keeps the clips by name and the effects now playing, and decodes wave or Vorbis data into 16-bit
 * samples. The first find() of a clip hands its decoding to a job, and play() returns a source at
 * once, even while that job runs. frame() counts each source's time by the clock and drops those
 * that are over. None of this asks the sound device, so effects end on time in a silent game too.
 */
#include "engine/sound/Sounds.h"

#include "engine/assets/AssetSource.h"
#include "engine/base/Log.h"
#include "engine/scene/Jobs.h"
#include "engine/scene/World.h"

#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <cstring>
#include <span>

namespace {
struct Reader {
    std::span<const std::uint8_t> bytes;
    std::size_t at = 0;
};
std::size_t readBytes(void* to, std::size_t size, std::size_t count, void* from) {
    auto& reader = *static_cast<Reader*>(from);
    // Never reads past the end: with 10 bytes left, a request for 4096 gives 10, and the next
    // gives 0, which ends the stream.
    std::size_t length = std::min(size * count, reader.bytes.size() - reader.at);
    std::memcpy(to, reader.bytes.data() + reader.at, length);
    reader.at += length;
    return length / size;
}

bool decodeVorbis(SoundClip& clip, std::span<const std::uint8_t> bytes) {
    Reader reader{bytes};
    OggVorbis_File file;
    // Without seek and tell functions the library reads the data as a plain stream, front to back.
    if (ov_open_callbacks(&reader, &file, nullptr, 0, {readBytes, nullptr, nullptr, nullptr}) != 0) return false;
    clip.rate = static_cast<int>(file.vi->rate);
    clip.channels = file.vi->channels;
    char block[8192];
    int section = 0;
    // Asks for signed 16-bit little-endian samples. The length is in bytes, hence the halving
    // below; 0 is the end and a negative value an error, and both end the loop.
    for (long length; (length = ov_read(&file, block, sizeof block, 0, 2, 1, &section)) > 0;) {
        auto* samples = reinterpret_cast<std::int16_t*>(block);
        clip.samples.insert(clip.samples.end(), samples, samples + length / 2);
    }
    ov_clear(&file);
    return !clip.samples.empty() && clip.channels <= 2;
}

bool decodeWave(SoundClip& clip, std::span<const std::uint8_t> bytes) {
    auto number = [&](std::size_t at, int size) {
        std::uint32_t value = 0;
        // Lowest byte first: 0x44 0xAC gives 0xAC44, a rate of 44100.
        for (int i = 0; i < size; ++i) value |= std::uint32_t(bytes[at + static_cast<std::size_t>(i)]) << 8 * i;
        return value;
    };
    if (bytes.size() < 44 || std::memcmp(bytes.data(), "RIFF", 4) != 0) return false;
    // Chunks begin after the 12 bytes of the file header, each with a name and a size of 4 bytes.
    for (std::size_t at = 12; at + 8 <= bytes.size();) {
        std::size_t size = number(at + 4, 4), from = at + 8;
        // Compared with the bytes left, not as a sum, so a huge size can't overflow. The loop
        // condition keeps from within the data.
        if (size > bytes.size() - from) return false;
        if (!std::memcmp(&bytes[at], "fmt ", 4) && size >= 16) {
            clip.channels = static_cast<int>(number(from + 2, 2));
            clip.rate = static_cast<int>(number(from + 4, 4));
            // Only plain PCM with 16 bits and one or two channels is taken.
            if (number(from, 2) != 1 || number(from + 14, 2) != 16 || clip.channels < 1 || clip.channels > 2 ||
                clip.rate < 1000)
                return false;
        } else if (!std::memcmp(&bytes[at], "data", 4)) {
            clip.samples.resize(size / 2);
            // An odd last byte is dropped: a size of 7 gives 3 samples from 6 bytes.
            std::memcpy(clip.samples.data(), &bytes[from], size / 2 * 2);
            return !clip.samples.empty();
        }
        // Chunks are padded to even length, so one of 5 bytes takes up 6.
        at = from + size + size % 2;
    }
    return false;
}
} // namespace

void SoundClip::decode() {
    if (!decodeWave(*this, packed) && !decodeVorbis(*this, packed)) {
        logWarning("sound {} can't be read", name);
        // A refused file may have left samples, such as a Vorbis one with more than two channels.
        // find() takes an empty list as the sign of failure.
        samples.clear();
    }
    packed = {};
}

void SoundSource::play(std::shared_ptr<const SoundClip> clip) {
    _clip = std::move(clip);
    _paused = false;
    _time = 0;
    // Shared by all sources, so no two plays have the same number, and the device can tell a new
    // play even on a reused voice.
    static unsigned latest = 0;
    _started = ++latest;
}

Sounds::Sounds() {
    World::current().at(World::Stage::AfterFrame).add([this] { frame(); });
}

void Sounds::remove(std::string_view name) {
    if (auto found = _clips.find(name); found != _clips.end()) _clips.erase(found);
}

std::shared_ptr<const SoundClip> Sounds::find(std::string_view name) const {
    auto clip = findOrBring(_clips, name);
    if (clip && clip->state == SoundClip::LoadState::Unloaded) {
        using enum SoundClip::LoadState;
        // Set before the job is posted, so further calls don't decode the clip again. A failed
        // clip isn't tried again either.
        clip->state = Loading;
        postJob([clip] { clip->decode(); }, [clip] { clip->state = clip->samples.empty() ? Failed : Loaded; });
    }
    return clip;
}

std::shared_ptr<SoundSource> Sounds::play(std::string_view name, float volume, float pitch, bool loop) {
    auto clip = find(name);
    if (!clip) {
        logWarning("no sound {}", name);
        return nullptr;
    }
    // The time also stays 0 while a clip loads, so repeated plays until then share one source.
    for (auto& same : _effects) // the same sound twice in a frame would only be louder
        if (same->_clip == clip && same->_time == 0 && same->pitch == pitch && !same->loop && !loop) return same;
    auto source = std::make_shared<SoundSource>();
    source->volume = volume;
    source->pitch = pitch;
    source->loop = loop;
    source->play(std::move(clip));
    _effects.push_back(source);
    return source;
}

void Sounds::frame() {
    auto step = static_cast<float>(World::current().clock.unscaledFrameTime());
    for (auto& source : _effects) {
        // A loading clip doesn't age, so it isn't cut short by the time its decoding took.
        if (!source->playing() || source->_clip->state == SoundClip::LoadState::Loading) continue;
        source->_time += step;
        if (!source->loop && source->_time >= source->_clip->length()) source->stop();
    }
    std::erase_if(_effects, [](auto& source) { return !source->_clip; });
}
