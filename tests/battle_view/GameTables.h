/*
 * Fills the shared InfoController from the packed content folder: table names with their file
 * hashes out of the manifest, then a prepared LocalSettingData.
 */
#pragma once
#include "game/core/DatabaseZManager.h"
#include "game/core/InfoController.h"
#include "game/core/WholeFile.h"
#include "game/model/LocalSettingData.h"

#include <boost/json/parse.hpp>

// The game's own heroes, enemies and skills
inline void readTables() {
    DBFileNames tables{std::filesystem::path(PACKED_CONTENT) / "files", {}};
    // A manifest that cannot be read throws here, at value(), before InfoController has been given
    // anything.
    auto manifest = boost::json::parse(readWholeFile(std::filesystem::path(PACKED_CONTENT) / "manifest.json").value());
    for (auto& entry : manifest.at("data").as_array())
        tables.tableNameToHash[std::string(entry.at("table_name").as_string())] = entry.at("hash").as_string();
    InfoController::GetInstance().setInstanceInfo(std::move(tables));
    auto settings = std::make_shared<LocalSettingData>();
    settings->setupLocalSettingData();
    InfoController::GetInstance().setInstanceInfo(std::shared_ptr<const LocalSettingData>(settings));
}
