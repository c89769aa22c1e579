#pragma once
#include "engine/ui/Sprite.h"

// A picture of a letter, as large as it was drawn
class UI_MailIconNode : public Component {
public:
    void init(std::string_view spriteName) {
        icon->setSprite(spriteName);
        icon->takeNaturalSize();
        icon->object().setActive(true);
    }
    Ref<Sprite> icon;
    FIELDS(UI_MailIconNode, NoFields, icon)
};
