#include "game/features/constellation/UI_ConstellationNode.h"

#include "engine/text/TextStore.h"

#include <fmt/format.h>

#include <cmath>

COMPONENT(UI_ConstellationNode)

void UI_ConstellationNode::init(const ConstellationData& data) {
    // One that nobody has drawn yet has no figure.
    constellationContainer->setActive(figure->setSprite("sky", fmt::format("constellation_{}", data.constellation_id)));
    figure->takeNaturalSize();
    nameLabel->setText(localised(data.name));
    stockLabel->setText(localised("[[common_extract_stock]]"));
    stockValueLabel->setText({});
}

void UI_ConstellationNode::SetStock(float stock) {
    stockValueLabel->setColour({});
    stockValueLabel->setText(fmt::format("{}%", std::lrint(stock))); // a half goes to the even neighbour
}
