#pragma once
#include "engine/scene/ComponentType.h"

// The sound that a tap on its object makes.
class UI_PlaySound : public Component {
public:
    enum class SoundType { Button_1, Button_2 };
    SoundType type = SoundType::Button_1;
    void Play() const;
    FIELDS(UI_PlaySound, NoFields, type)
};
ENUMERATORS(UI_PlaySound::SoundType, Button_1, Button_2)
