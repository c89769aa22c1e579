/*
 * Plays one sound for Button_1 and another for other types.
 */
#include "game/ui/UI_PlaySound.h"

#include "game/ui/SoundZManager.h"

COMPONENT(UI_PlaySound)

void UI_PlaySound::Play() const {
    SoundZManager::Play(type == SoundType::Button_1 ? "#sfx_0001" : "#sfx_0002");
}
