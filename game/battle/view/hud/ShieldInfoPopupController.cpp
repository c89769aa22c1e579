#include "game/battle/view/hud/ShieldInfoPopupController.h"

#include "game/ui/PoolHelper.h"

COMPONENT(ShieldInfoPopupController)
COMPONENT(UI_ShieldInfo)

void ShieldInfoPopupController::show(const std::vector<ShieldInfo>& shields) {
    PoolHelper::DespawnChildren(PoolType::UI, grid->object());
    for (auto& shield : shields)
        if (auto* line = PoolHelper::Spawn<UI_ShieldInfo>(PoolType::UI, "ShieldInfoLine", &grid->object())) {
            line->infoSprite->setSprite("ui", shield.sprite);
            line->infoLabel->setText(shield.text);
        }
    grid->reposition();
    bgSprite->setSize({bgSprite->size().x, grid->cellSize.y * static_cast<float>(shields.size() + 1)});
    object().setActive(!shields.empty());
}
