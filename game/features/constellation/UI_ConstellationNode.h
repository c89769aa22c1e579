#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/model/StarData.h"

// A constellation on the list: its figure, its name and how many of its stars are left
class UI_ConstellationNode : public Component {
public:
    void init(const ConstellationData& data);
    void SetStock(float stock); // a percentage
    Button& button() const { return *object().component<Button>(); }

    Ref<Object> constellationContainer;
    Ref<Sprite> figure;
    Ref<Label> nameLabel, stockLabel, stockValueLabel;
    FIELDS(UI_ConstellationNode, NoFields, constellationContainer, figure, nameLabel, stockLabel, stockValueLabel)
};
