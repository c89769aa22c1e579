#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Sprite.h"
#include "game/features/map/DistrictBoard.h"

// A district on the board. In the fog it is dark and can't be tapped.
class UI_DistrictNode : public Component {
public:
    void init(const District& district, int depth);
    const District& district() const { return *_district; }
    DistrictIconType iconType() const { return _iconType; }
    void setIcon(DistrictIconType iconType);
    void setLit(bool lit);
    bool isLit() const { return button->touchable(); }

    Ref<Sprite> districtSprite;
    Ref<Button> button;
    Ref<Object> iconContainer;
    std::vector<Ref<Sprite>> icons; // by type
    FIELDS(UI_DistrictNode, NoFields, districtSprite, button, iconContainer, icons)

private:
    const District* _district = nullptr;
    DistrictIconType _iconType = DistrictIconType::Null;
};

// Gives a piece of ground its picture, with the given point of it at the origin. An unknown picture changes nothing.
void setGround(Sprite& sprite, const std::string& image, glm::vec2 centre, float width);
void setInFog(Sprite& sprite, bool inFog);
