#pragma once
#include "engine/scene/World.h"
#include "engine/sound/Sounds.h"

// Music and sound effects, named by their asset keys. A name that nobody has drawn a sound for plays nothing. Volumes
// are the player's; the music follows at once, effects from the next one on.
class SoundZManager {
public:
    static SoundZManager& GetInstance() { return World::current().service<SoundZManager>(); }
    SoundZManager();
    void init(); // buttons sound from now on

    using Source = std::shared_ptr<SoundSource>;
    static Source Play(std::string_view name, bool loop = false); // a loop goes on until somebody stops it
    static Source PlayWithVaryPitch(std::string_view name, float least = 0.9f, float most = 1.1f);
    static void StopAndDestroy(const Source& source);

    static void PlayBGM(std::string_view name); // from its start, in place of the music before
    void StopBGM() { _sounds.music.stop(); }
    void PauseBGM() { _sounds.music.pause(); }
    void UnpauseBGM() { _sounds.music.resume(); }
    bool checkIfBGMExist(std::string_view name) const;
    bool checkIfBGMIsPlaying(std::string_view name) const;

    void UpdateVolume(float sound, float music); // from 0 to 1
    void useStoredVolumes();                     // the player's, or those of who has none yet

private:
    Source play(std::string_view name, float pitch, bool loop);
    Sounds& _sounds;
    float _soundVolume, _musicVolume;
    bool _clicksSound = false;
};
