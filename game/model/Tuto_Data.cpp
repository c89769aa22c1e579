/*
 * Reads and replaces the tutorial record held by InfoController, with a shared empty record
 * standing in when there is none.
 */
#include "game/model/Tuto_Data.h"

#include "game/core/InfoController.h"

std::shared_ptr<const Tuto_Data> Tuto_Data::current() {
    static const auto nobody = std::make_shared<const Tuto_Data>();
    auto tutorial = InfoController::GetInstance().getInstanceInfo<Tuto_Data>();
    return tutorial ? tutorial : nobody;
}

void Tuto_Data::setPhase(std::string phase) {
    // Works on a copy, since readers may still hold the current record.
    Tuto_Data tutorial = *current();
    tutorial.current_phase = std::move(phase);
    InfoController::GetInstance().setInstanceInfo(std::move(tutorial));
}
