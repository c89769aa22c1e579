#pragma once
#include "game/features/events/TaskLists.h"
#include "game/rewards/TaskListController.h"

// A tab of tasks. It asks the server each time it is shown.
class TaskPage : public Component {
public:
    std::string list; // of TaskList
    FIELDS(TaskPage, NoFields, list)

protected:
    void onCreated() override;
    void onEnabled() override;
    void onDisabled() override;

private:
    Routine ask();
    void show(std::vector<ClaimEntry> entries);
    void showSample(); // for the tour, until the page is left
    Ref<TaskListController> _rows;
    bool _sampleDue = false, _shown = false;
};
