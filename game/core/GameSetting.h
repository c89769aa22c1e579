#pragma once
#include "engine/data/Value.h"
#include "game/core/DataModelBase.h"
#include "game/core/TimeWindow.h"

#include <memory>
#include <vector>

// A row of tbl_game_setting
struct GameSetting : DataModelBase {
    int game_setting_id = 0;
    std::string key, category, value;
    std::optional<std::string> valid_from, valid_to;
    Dict valueDict; // the value, if it is a JSON object
    FIELDS(GameSetting, DataModelBase, game_setting_id, key, category, value, valid_from, valid_to, valueDict)

    bool valid() const { return TimeWindow(valid_from, valid_to).isOpenNow(); }

protected:
    void parse() override;
};

using GameSettingPtr = std::shared_ptr<const GameSetting>;
GameSettingPtr TryGetValidGameSetting(const std::vector<GameSettingPtr>& settings); // the first, or null
