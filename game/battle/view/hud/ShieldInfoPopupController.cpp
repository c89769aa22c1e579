/*
 * Fills a popup with one line of icon and text per shield and hides it without shields.
 */
#include "game/battle/view/hud/ShieldInfoPopupController.h"

#include "game/ui/widgets/GridRows.h"

COMPONENT(ShieldInfoPopupController)
COMPONENT(UI_ShieldInfo)

void ShieldInfoPopupController::show(const std::vector<ShieldInfo>& shields) {
    fillRows<UI_ShieldInfo>(*grid, "ShieldInfoLine", shields, [](auto& line, auto& shield) {
        line.infoSprite->setSprite("ui", shield.sprite);
        line.infoLabel->setText(shield.text);
    });
    // One cell to spare: three shields make it four cells high.
    bgSprite->setSize({bgSprite->size().x, grid->cellSize.y * static_cast<float>(shields.size() + 1)});
    object().setActive(!shields.empty());
}
