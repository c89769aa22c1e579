#pragma once
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/ui/RewardPicture.h"

// The picture of something the player gets, with how many of it.
class UI_ItemInfo : public Component {
public:
    void show(const RewardPicture& picture, bool withAmount = true);
    void showSprite(std::string_view spriteName, int quantity); // of the shared signs
    void showTexture(std::string_view assetKey, int quantity);  // of an item or hero: "#hero_21-icon"
    void setText(std::string text);

    Ref<Sprite> uiSprite, frameSprite; // the frame is for its users to switch on
    Ref<Label> label;
    FIELDS(UI_ItemInfo, NoFields, uiSprite, frameSprite, label)

protected:
    void onCreated() override;

private:
    void fit(bool known, int quantity); // as large as its place allows
    glm::vec2 _size{0};                 // of the place for the picture
};
