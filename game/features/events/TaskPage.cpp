/*
 * Fills a tab with the tasks of the list it is named after. Being enabled starts a request, whose
 * entries go to the TaskListController on the same object together with rules for claiming and for
 * going to a task. Until the tutorial step is finished, a made-up sample row is added as well.
 */
#include "game/features/events/TaskPage.h"

#include "engine/text/TextStore.h"
#include "game/hub/LobbySceneController.h"
#include "game/hub/MissionRoad.h"
#include "game/model/Tuto_Data.h"
#include "game/net/ServerConnection.h"

COMPONENT(TaskPage)

void TaskPage::onCreated() {
    _rows = object().component<TaskListController>();
    _sampleDue = !Tuto_Data::current()->IsFinishedTutor(Tuto_Step::Finished_STAGE_BATTLE);
}

void TaskPage::onEnabled() {
    showSample();
    start(ask());
}
void TaskPage::onDisabled() {
    if (_shown) _sampleDue = false; // pages are switched off once while their screen is put together
    _rows->clear();
}

Routine TaskPage::ask() {
    co_await endOfFrame(); // pages are switched off once while their screen is put together
    auto& tasks = TaskList::find(list);
    if (auto entries = co_await ServerConnection::GetInstance().ask(ActionGetTaskList(tasks), IfRefused::AskAgain))
        show(std::move(*entries));
}

void TaskPage::show(std::vector<ClaimEntry> entries) {
    _shown = true;
    auto& tasks = TaskList::find(list);
    // Finds the section by the index that readEntriesOf stored. The rules keep this function after
    // show has returned, which works because the list is static.
    auto sectionOf = [&tasks](const ClaimEntry& entry) -> auto& { return tasks.sections.at(entry.section); };
    ClaimRules rules;
    rules.claim = [sectionOf](const ClaimEntry& entry) { return sectionOf(entry).claim(entry.id); };
    rules.go = [sectionOf](const ClaimEntry& entry) {
        auto screen = sectionOf(entry).opens;
        if (screen.empty())
            MissionRoad::OnGoInMissionLayer(*entry.go);
        else
            LobbySceneController::GetInstance().open(screen);
    };
    rules.followed = tasks.followed;
    _rows->show(std::move(entries), std::move(rules));
    // The sample was first added before the request; it is added again now that the rows have been
    // set.
    showSample();
}

void TaskPage::showSample() {
    // A list with followed set, such as the achievements, gets no sample.
    if (!_sampleDue || TaskList::find(list).followed) return;
    auto text = [this](std::string_view part) {
        // For the daily list the title becomes [[common_tuto_daily_mission_reward_title]].
        return fmt::format("[[common_tuto_{}_mission_reward_{}]]", list, part);
    };
    ClaimEntry sample;
    sample.name = text("title");
    sample.description = text("desc");
    sample.reward = Reward(Dict{{Reward::kCoin, 1}});
    sample.done = true;
    _rows->addSample(sample, localised(text("detail")));
}
