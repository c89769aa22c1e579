#pragma once
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"

// Introduces a boss before the battle: its picture, what it fears and what it does by itself.
class UI_BossInfoNode : public Component {
public:
    void init(int display_enemy_id); // 0: nobody knows who waits there

    Ref<Label> weaknessLabel, skillLabel;
    Ref<Sprite> bossIcon;
    FIELDS(UI_BossInfoNode, NoFields, weaknessLabel, skillLabel, bossIcon)
};
