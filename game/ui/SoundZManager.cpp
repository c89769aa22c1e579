/*
 * Plays effects and music through the shared Sounds service, under names turned by assetName().
 * Effects take _soundVolume at the moment they start, while music has one lasting source whose
 * volume is set directly. The constructor loads the stored volumes; init() loads them again and
 * hooks up the click sounds once.
 */
#include "game/ui/SoundZManager.h"

#include "engine/base/Random.h"
#include "game/core/AssetKey.h"
#include "game/core/UserDefaultZManager.h"
#include "game/ui/UI_PlaySound.h"
#include "game/ui/widgets/WidgetEventZManager.h"

SoundZManager::SoundZManager() : _sounds(World::current().service<Sounds>()) {
    useStoredVolumes();
}

void SoundZManager::init() {
    useStoredVolumes();                            // not what somebody has only tried
    if (std::exchange(_clicksSound, true)) return; // the start-up runs again whenever the game reloads
    // A second handler would play the sound twice for one click; objects without UI_PlaySound stay
    // silent.
    WidgetEventZManager::GetInstance().onClick.add([](Object& clicked) {
        if (auto* sound = clicked.component<UI_PlaySound>()) sound->Play();
    });
}

void SoundZManager::useStoredVolumes() {
    auto& stored = UserDefaultZManager::GetInstance();
    UpdateVolume(stored.Load("sound", FileType::UserDefault, 1.f), stored.Load("music", FileType::UserDefault, 1.f));
}
void SoundZManager::UpdateVolume(float sound, float music) {
    _soundVolume = sound;
    _musicVolume = _sounds.music.volume = music;
}

SoundZManager::Source SoundZManager::play(std::string_view name, float pitch, bool loop) {
    return _sounds.play(assetName(name), _soundVolume, pitch, loop);
}
SoundZManager::Source SoundZManager::Play(std::string_view name, bool loop) {
    return GetInstance().play(name, 1, loop);
}
// From 0.9 to 1.1, a random 0.25 gives a pitch of 0.95.
SoundZManager::Source SoundZManager::PlayWithVaryPitch(std::string_view name, float least, float most) {
    return GetInstance().play(name, least + (most - least) * World::current().service<Random>().unit(), false);
}
void SoundZManager::StopAndDestroy(const Source& source) {
    if (source) source->stop();
}

void SoundZManager::PlayBGM(std::string_view name) {
    auto& self = GetInstance();
    auto clip = self._sounds.find(assetName(name));
    // Checked before anything is touched, so an unknown name leaves the present music playing.
    if (!clip) return;
    self._sounds.music.loop = true;
    self._sounds.music.play(std::move(clip));
}
bool SoundZManager::checkIfBGMExist(std::string_view name) const {
    return _sounds.find(assetName(name)) != nullptr;
}
bool SoundZManager::checkIfBGMIsPlaying(std::string_view name) const {
    // playing() has to come first, as clip() is dereferenced.
    return _sounds.music.playing() && _sounds.music.clip()->name == assetName(name);
}
