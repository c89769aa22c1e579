/*
 * Carries the state of the world's sound sources over to OpenAL once a frame, in the Draw stage.
 * frame() finds a voice for the music and each effect, follow() brings it up to date, and
 * bufferOf() uploads a clip's samples when they are first needed. Without a device or context the
 * hook isn't added, so no voice is ever made.
 */
#include "engine/sound/SoundDevice.h"

#include "engine/base/Log.h"
#include "engine/scene/World.h"
#include "engine/sound/Sounds.h"

#include <al.h>
#include <alc.h>

#include <map>

struct SoundDevice::Al {
    ALCdevice* device = nullptr;
    ALCcontext* context = nullptr;
    struct Voice {
        ALuint source = 0;
        unsigned started = 0;
        std::weak_ptr<SoundSource> owner;
    };
    std::map<const SoundSource*, Voice> voices;
    struct Buffer {
        ALuint buffer = 0;
        std::weak_ptr<const SoundClip> clip;
    };
    std::map<const SoundClip*, Buffer> buffers;

    // Sources go before buffers, since OpenAL refuses to delete a buffer still attached to one;
    // both need the context, and that the device.
    ~Al() {
        for (auto& [owner, voice] : voices) alDeleteSources(1, &voice.source);
        for (auto& [clip, made] : buffers) alDeleteBuffers(1, &made.buffer);
        if (context) alcMakeContextCurrent(nullptr), alcDestroyContext(context);
        if (device) alcCloseDevice(device);
    }
    ALuint bufferOf(const std::shared_ptr<const SoundClip>& clip) {
        auto& made = buffers[clip.get()];
        if (made.clip.expired()) { // new, or another clip had this address
            if (made.buffer) alDeleteBuffers(1, &made.buffer);
            made.clip = clip;
            alGenBuffers(1, &made.buffer);
            // The size is in bytes, two for each 16-bit sample.
            alBufferData(made.buffer, clip->channels == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, clip->samples.data(),
                         static_cast<ALsizei>(clip->samples.size() * 2), clip->rate);
        }
        return made.buffer;
    }
    void follow(const SoundSource& source, Voice& voice, const std::shared_ptr<const SoundClip>& clip,
                unsigned started) {
        if (!voice.source) alGenSources(1, &voice.source);
        alSourcef(voice.source, AL_GAIN, source.volume);
        alSourcef(voice.source, AL_PITCH, source.pitch);
        alSourcei(voice.source, AL_LOOPING, source.loop);
        // While the clip loads, voice.started keeps its old value, so this is tried again each
        // frame and the sound begins once decoding is over.
        if (voice.started != started && clip && clip->state != SoundClip::LoadState::Loading) {
            voice.started = started;
            // OpenAL takes a new buffer only on a source that isn't playing or paused.
            alSourceStop(voice.source);
            alSourcei(voice.source, AL_BUFFER, static_cast<ALint>(bufferOf(clip)));
            alSourcePlay(voice.source);
        }
        ALint state = 0;
        // Read after the start above, so a sound paused before it was ever heard is paused at
        // once.
        alGetSourcei(voice.source, AL_SOURCE_STATE, &state);
        if (!clip && state != AL_STOPPED) {
            alSourceStop(voice.source);
            alSourcei(voice.source, AL_BUFFER, 0); // lets go of it, so that it can be deleted
        }
        if (clip && !source.playing() && state == AL_PLAYING) alSourcePause(voice.source);
        if (clip && source.playing() && state == AL_PAUSED) alSourcePlay(voice.source);
    }
};

SoundDevice::SoundDevice(World& world) : _world(world), _al(std::make_unique<Al>()) {
    _al->device = alcOpenDevice(nullptr);
    if (_al->device) _al->context = alcCreateContext(_al->device, nullptr);
    if (!_al->context || !alcMakeContextCurrent(_al->context)) {
        logInfo("no sound device: the game stays silent");
        return;
    }
    _following = world.at(World::Stage::Draw).add([this] { frame(); });
}
SoundDevice::~SoundDevice() {
    _world.at(World::Stage::Draw).remove(_following);
}

void SoundDevice::frame() {
    auto& sounds = _world.service<Sounds>();
    auto& music = sounds.music;
    _al->follow(music, _al->voices[&music], music._clip, music._started);
    for (auto& effect : sounds.effects()) {
        // A new source may lie where a dead one was and inherit its voice. Its play number
        // differs, so follow() restarts the voice with the new clip.
        auto& voice = _al->voices[effect.get()];
        voice.owner = effect;
        _al->follow(*effect, voice, effect->_clip, effect->_started);
    }
    std::erase_if(_al->voices, [&](auto& entry) {
        // The music's voice never gets an owner, so it would look expired here.
        if (entry.first == &music || !entry.second.owner.expired()) return false;
        alDeleteSources(1, &entry.second.source);
        return true;
    });
}
