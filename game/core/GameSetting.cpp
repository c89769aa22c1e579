/*
 * Completes a setting by parsing its JSON text, and picks the first setting of a list whose time
 * window is open.
 */
#include "game/core/GameSetting.h"

#include "game/core/JsonText.h"

#include <algorithm>

void GameSetting::parse() {
    valueDict = parseJsonObject(value);
}

GameSettingPtr TryGetValidGameSetting(const std::vector<GameSettingPtr>& settings) {
    auto found = std::ranges::find_if(settings, [](auto& setting) { return setting->valid(); });
    return found == settings.end() ? nullptr : *found;
}
