/*
 * Unlocks a land for a key in three steps, each of which may end it with false: the player's stock
 * is checked, he is asked, and the server is told.
 */
#include "game/features/missions/ThemeUnlock.h"

#include "engine/text/TextStore.h"
#include "game/core/Texts.h"
#include "game/model/LocalSettingData.h"
#include "game/model/MissionRequests.h"
#include "game/model/ThemeAccess.h"
#include "game/net/ServerConnection.h"
#include "game/purchases/ShopManager.h"
#include "game/ui/GeneralPopupController.h"

#include <fmt/format.h>

namespace {
// 5400 seconds give 1 hour and 30 minutes. Left-over seconds are dropped, so less than a minute
// gives an empty text.
std::string durationText(int seconds) {
    int hours = seconds / 3600, minutes = seconds % 3600 / 60;
    std::string text;
    if (hours > 0) text += fmt::format("{}{}", hours, localised("[[common_hour]]"));
    if (minutes > 0) text += fmt::format("{}{}", minutes, localised("[[common_minute]]"));
    return text;
}
} // namespace

Returning<bool> unlockTheme(ThemePtr theme) {
    auto key = ThemeKey::of(*theme);
    auto item = LocalSettingData::current()->itemList.find(key.item_id);
    std::string name = item ? localised(item->name) : "Key", needed = std::to_string(key.needed);
    if (!ShopManager::GetInstance().checkUserItem(key.item_id, key.needed)) co_return false;
    auto question = filled(localised("[[popup_can_unlock]]"), {needed, name, durationText(theme->unlock_duration)});
    if (co_await GeneralPopupController::Ask(question) != PopupButton::RIGHT) co_return false;
    // ThemeAccess is built only after the server's answer, so that it reads the unlock record as
    // it then stands.
    co_return co_await ServerConnection::GetInstance().ask(ActionUnlockTheme(theme->theme_id)) &&
        ThemeAccess(*theme).isOpen();
}
