/*
 * Opens on the first tab and, on each showing, asks the server whether the last one, for
 * newcomers, is still needed.
 */
#include "game/features/events/MissionLayer.h"

#include "game/features/events/TaskLists.h"
#include "game/net/ServerConnection.h"

COMPONENT(MissionLayer)
LOBBY_SCREEN(MissionLayer, {.background = BGTag::StageMap})
COMPONENT(DailyMissionLayer)
LOBBY_SCREEN(DailyMissionLayer, {.background = BGTag::StageMap})

void MissionLayer::init(const LayerInfo&) {
    tabs.front()->set(true);
}

void MissionLayer::Show() {
    LobbyScreen::Show();
    start(askForNewcomer());
}

// His tab is there as long as he hasn't claimed all of it.
Routine MissionLayer::askForNewcomer() {
    auto request = ActionGetTaskList(TaskList::find("newbie"));
    request.showLoading = false;
    // On failure the tabs stay as they are.
    auto tasks = co_await ServerConnection::GetInstance().send(std::move(request));
    if (!tasks) co_return;
    bool over = std::ranges::all_of(*tasks, &ClaimEntry::claimed);
    // Done before the last tab is hidden, or its page would stay selected without a tab. An empty
    // list counts as over too.
    if (over && tabs.back()->value()) tabs.front()->set(true);
    tabs.back()->object().setActive(!over);
    tabGrid->reposition();
}
