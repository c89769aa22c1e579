/*
 * Shows, orders and closes popups by one list, popupControllers, which they enter when enabled and
 * leave when disabled, so the newest stands last. The back key, depths and closing shades are
 * worked out from it afresh rather than kept. Create leaves a popup inactive, ShowPopUp or
 * ShowOnce hands it to show(), and that calls back into updateAllPopupDepths.
 */
#include "game/ui/PopupZManager.h"

#include "engine/base/Log.h"
#include "engine/input/Input.h"
#include "game/ui/DialogPopup.h"
#include "game/ui/LayerController.h"
#include "game/ui/UIRoot.h"
#include "game/ui/WidgetHelper.h"

PopupZManager::PopupZManager() {
    World& world = World::current();
    world.at(World::Stage::Frame).add([&world] {
        if (!world.service<Input>().wentDown(Key::Back)) return;
        if (PopupQueueController::GetInstance().getCurrentPopup()) return; // a story dialog goes on instead
        if (auto* popup = getLatestPopup())
            popup->onBackBtnClick();
        else if (auto& layer = LayerController::GetInstance().currentLayer)
            layer->onBackKey();
    });
    UIRoot::GetInstance().cameBack.add([this] {
        for (auto& popup : std::vector(popupControllers))
            if (popup) popup->followCanvas();
    });
}

void PopupZManager::prepare(PopupBaseControllerV2& popup) {
    popup.init();
    popup.object().setActive(false);
}

void PopupZManager::ShowPopUp(PopupBaseControllerV2* popup, bool animated) {
    if (!popup || !GetInstance().ENABLE_POPUP) return;
    if (popup->object().active()) return logWarning("The same popup is already showing.");
    popup->show(animated);
}

PopupAnswer PopupZManager::ShowOnce(PopupBaseControllerV2& popup) {
    popup.onPopupDidClose = [&popup] { give(&popup); };
    ShowPopUp(&popup, true);
    if (popup.isActive()) return popup.answer();
    // Nothing was shown, as with ENABLE_POPUP off: the popup goes back here, and the caller has
    // BACK without waiting.
    give(&popup);
    return PopupAnswer::none();
}

void PopupZManager::CloseAllPopups(bool animated) {
    // A copy, since closing can disable a popup and so erase it from the list. Children are left
    // to their parent's close().
    for (auto& popup : std::vector(GetInstance().popupControllers))
        if (popup && popup->isActive() && popup->popStatus() != PopupState::CLOSING && !popup->parentPopupController())
            popup->close(animated);
}

void PopupZManager::vanishes(const PopupBaseControllerV2& popup) {
    _darkness = popup.darkness();
    _vanished = World::current().clock.unscaled();
}
float PopupZManager::darknessLeft() const {
    constexpr double moment = 0.1;
    return World::current().clock.unscaled() - _vanished < moment ? _darkness : 0;
}
float PopupZManager::closingShade() const {
    float light = 1;
    for (auto& popup : popupControllers)
        if (popup && popup->popStatus() == PopupState::CLOSING) light *= 1 - popup->shade();
    return 1 - light;
}
// Light passes both layers, so their shares multiply: for 0.65 with 0.3 hidden already, the cover
// is 1 - 0.35 / 0.7 = 0.5. If enough is hidden, it is 0.
float PopupZManager::coverFor(float darkness) const {
    float hidden = closingShade();
    return hidden < darkness ? 1 - (1 - darkness) / (1 - hidden) : 0;
}

void PopupZManager::give(PopupBaseControllerV2* popup) {
    if (popup) PoolHelper::QuickDespawn(PoolType::UI, &popup->object());
}

// A closing popup still counts, so the back key goes to it, where press() ignores it, and not to
// the layer beneath.
PopupBaseControllerV2* PopupZManager::getLatestPopup() {
    auto& all = GetInstance().popupControllers;
    auto latest = std::find_if(all.rbegin(), all.rend(), [](auto& popup) { return popup && popup->isActive(); });
    return latest == all.rend() ? nullptr : latest->get();
}

// A parent's count includes its children: with 2 panels and a child of 1, the parent starts at
// 10000, the child at 10003 and the next popup at 10004.
void PopupZManager::updateAllPopupDepths() {
    int depth = 10000, order = 10;
    auto place = [&](PopupBaseControllerV2& popup) {
        WidgetHelper::setPanelDepth(popup.basePanel(), depth);
        depth += popup.panelCount();
        popup.updateSortingOrder(order);
        order += popup.sortingOrderBuffer();
        popup.onDepthChanged();
        if (auto changed = popup.onPopupDepthChanged) changed();
    };
    for (auto& popup : std::vector(GetInstance().popupControllers)) {
        if (!popup || !popup->isActive() || popup->parentPopupController()) continue;
        place(*popup);
        for (auto& child : std::vector(popup->childPopupControllers()))
            if (child && child->isActive()) place(*child);
    }
}
