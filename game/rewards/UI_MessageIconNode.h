#pragma once
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/TouchArea.h"
#include "game/ui/RewardPicture.h"

// A gift in a list: one picture with its number.
class UI_MessageIconNode : public Component {
public:
    void init(const Reward& reward);         // all of it in one picture
    void init(const RewardPicture& picture); // one of its things, which tells what it is while a finger holds it
    void showSign(std::string_view sprite);  // of a letter without a gift
    void dim() { setTint(takenTint); }
    void undim() { setTint({}); }
    static constexpr Colour takenTint{0.8f, 0.77f, 0.89f};

    TouchArea& touchArea() const { return *object().component<TouchArea>(); }
    Ref<Sprite> icon, iconBg, heroBg, frame, heroType;
    Ref<Label> rewardLabel;
    FIELDS(UI_MessageIconNode, NoFields, icon, iconBg, heroBg, frame, heroType, rewardLabel)

protected:
    void onCreated() override;

private:
    void show(const RewardPicture& picture, std::string amount);
    void setTint(const Colour& tint);
    RewardPicture _picture;
    glm::vec2 _room{0}; // for the picture
};
