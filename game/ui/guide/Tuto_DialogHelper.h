#pragma once
#include "engine/scene/Routine.h"
#include "game/ui/DialogData.h"

// The dialogs that the game itself begins: lessons, newly opened features, offers. Each has a tag.
//
//     co_await Tuto_DialogHelper::WaitForDialogDone("stage_7_unlock");
namespace Tuto_DialogHelper {
constexpr std::string_view LeoSpine = "#hero_156-spine", PiscesSpine = "#hero_177-spine";

std::vector<DialogData> getDialogDataList(std::string_view tag); // empty for an unknown one
// Until the player has closed it; at once if there is nothing to say. After five minutes it closes by itself.
Routine WaitForDialogDone(std::string tag);
} // namespace Tuto_DialogHelper
