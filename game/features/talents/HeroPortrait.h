#pragma once
#include "engine/ui/Sprite.h"
#include "game/model/HeroData.h"
#include "game/ui/SpineLoader.h"

// A hero as his definition wants him to be seen: a picture, his figure standing still, or a figure of its own that
// moves
class HeroPortrait : public Component {
public:
    void show(const HeroData& hero);

    Ref<Sprite> ground, picture;
    Ref<SpineLoader> spineLoader;
    FIELDS(HeroPortrait, NoFields, ground, picture, spineLoader)

private:
    static Routine showPicture(Ref<HeroPortrait> portrait, std::string name);
    std::string _picture; // the one that is to be seen
};
