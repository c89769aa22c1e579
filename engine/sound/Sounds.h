#pragma once
#include "engine/base/Signal.h"

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

// A sound: one or two channels of 16 bits. It is decoded beside the frames when somebody first asks for it.
struct SoundClip {
    enum class LoadState { Unloaded, Loading, Loaded, Failed };
    std::string name;
    std::vector<std::uint8_t> packed; // WAV or Vorbis, until it is decoded
    LoadState state = LoadState::Unloaded;
    int rate = 22050, channels = 1;
    std::vector<std::int16_t> samples;
    float length() const { // seconds
        return static_cast<float>(samples.size()) / static_cast<float>(rate * channels);
    }
    void decode();
};

// One place that a sound comes from. Its state is plain data; the sound device follows it.
class SoundSource {
public:
    void play(std::shared_ptr<const SoundClip> clip); // from its start
    void stop() { _clip = nullptr; }
    void pause() { _paused = true; }
    void resume() { _paused = false; }
    bool playing() const { return _clip && !_paused; }
    const SoundClip* clip() const { return _clip.get(); }

    float volume = 1, pitch = 1;
    bool loop = false;

private:
    friend class Sounds;
    friend class SoundDevice;
    std::shared_ptr<const SoundClip> _clip;
    bool _paused = false;
    float _time = 0;       // played so far
    unsigned _started = 0; // no two plays ever have the same
};

// All clips by name, and what plays. One source is for the music; effects get theirs from a pool and give them back
// when the clip's length is over.
class Sounds {
public:
    Sounds();
    void add(const std::string& name, std::vector<std::uint8_t> bytes) {
        _clips[name] = std::make_shared<SoundClip>(name, std::move(bytes));
    }
    void remove(std::string_view name);
    std::shared_ptr<const SoundClip> find(std::string_view name) const;

    SoundSource music;
    std::shared_ptr<SoundSource> play(std::string_view clip, float volume = 1, float pitch = 1, bool loop = false);
    const std::vector<std::shared_ptr<SoundSource>>& effects() const { return _effects; }

private:
    void frame();
    std::map<std::string, std::shared_ptr<SoundClip>, std::less<>> _clips;
    std::vector<std::shared_ptr<SoundSource>> _effects;
};
