/*
 * Fills a scrolling grid with pooled rows and runs a routine for each claim. `show` sorts the
 * entries, adds the first ones at once and leaves the rest to `addOthers`; a row's signals lead to
 * `claim`, which waits for the request, settles the entry and may bring in its successor. All of
 * them read `_rules`, so `show` clears the list before it replaces them.
 */
#include "game/rewards/TaskListController.h"

#include "engine/anim/Tween.h"
#include "game/ui/PoolHelper.h"

COMPONENT(TaskListController)

namespace {
constexpr std::size_t rowsInView = 7;
}

void TaskListController::clear() {
    // Comes before the rows go, or a routine still adding rows would put old entries into the
    // emptied grid.
    stopRoutines();
    PoolHelper::DespawnChildren(PoolType::UI, bGrid->object());
}

void TaskListController::show(std::vector<ClaimEntry> entries, ClaimRules rules) {
    clear();
    _rules = std::move(rules);
    sortForClaiming(entries);
    // Of 20 entries 7 are there at once, and the other 13 follow over five frames.
    std::size_t seen = std::min(entries.size(), rowsInView);
    for (std::size_t i = 0; i < seen; ++i) add(entries[i]);
    bGrid->Reposition();
    scrollView->toStart();
    entries.erase(entries.begin(), entries.begin() + static_cast<std::ptrdiff_t>(seen));
    if (!entries.empty()) start(addOthers(std::move(entries)));
}

// Those below the window come a few in each frame, so that a long list opens at once.
Routine TaskListController::addOthers(std::vector<ClaimEntry> entries) {
    for (std::size_t i = 0; i < entries.size(); ++i) {
        if (i % 3 == 0) co_await nextFrame();
        add(entries[i]);
        bGrid->RepositionNextFrame();
    }
}

UI_ClaimNode* TaskListController::add(const ClaimEntry& entry) {
    auto& row = PoolHelper::Spawn<UI_ClaimNode>(PoolType::UI, _rules.row, &bGrid->object());
    row.show(entry);
    row.OnReceiveItem.add([this](UI_ClaimNode& claimed) { start(claim(&claimed)); });
    row.OnGo.add([this](UI_ClaimNode& unfinished) {
        if (_rules.go) _rules.go(unfinished.entry());
    });
    return &row;
}

// No handlers are added to this row, and a row without a listener for claims ignores taps.
void TaskListController::addSample(const ClaimEntry& entry, std::string amount) {
    auto& row = PoolHelper::Spawn<UI_ClaimNode>(PoolType::UI, _rules.row, &bGrid->object());
    row.show(entry);
    row.iconNode->rewardLabel->setText(std::move(amount));
    row.object().setIndex(0);
    bGrid->Reposition();
}

// Null also while `addOthers` hasn't reached the entry yet.
UI_ClaimNode* TaskListController::rowOf(int id) const {
    for (auto& child : bGrid->object().children())
        if (auto* row = child->component<UI_ClaimNode>(); row && row->entry().id == id) return row;
    return nullptr;
}

void TaskListController::refresh() {
    for (auto& child : bGrid->object().children())
        if (auto* row = child->component<UI_ClaimNode>()) row->refresh();
}

// The row may vanish during a wait, so the `Ref` is tested after each one before it is used.
Routine TaskListController::claim(Ref<UI_ClaimNode> row) {
    auto got = co_await claimAndFly(_rules.claim(row->entry()), {{row->entry().id, row->icons()}});
    if (!row) co_return;
    if (!got) {
        row->setBusy(false);
        co_return;
    }
    if (_rules.followed) co_await seconds(flightTime(got->reward));
    if (!row) co_return;
    // The rules change a copy; the row takes it over in `update`, which also puts the button right
    // again.
    ClaimEntry settled = row->entry();
    _rules.settle(settled);
    row->update(settled);
    if (_rules.claimed) _rules.claimed();
    if (!got->next.empty()) co_await replace(row, ClaimEntry(got->next, "achievement_id", "unlocked"));
}

// The line leaves to the left, and what comes next takes its place from the right.
Routine TaskListController::replace(Ref<UI_ClaimNode> row, ClaimEntry next) {
    float way = row->object().component<TouchArea>()->box().size().x + 100;
    // The leaving line is a copy under the scroll view, so the grid doesn't lay it out. The real
    // row keeps its place in the grid and gets the next entry; only its `body` moves.
    auto& leaving = PoolHelper::Spawn<UI_ClaimNode>(PoolType::UI, _rules.row, &scrollView->object());
    leaving.show(row->entry());
    leaving.object().setWorldPosition(row->object().worldPosition());
    moveAxis(*leaving.body, 0, -way, 0.5f).onEnd([gone = Ref(&leaving.object())] {
        if (gone) gone->destroy();
    });
    row->show(next);
    row->body->setPosition({way, 0, 0});
    // The new line sets off while the old one, which takes 0.5 s, is still leaving.
    co_await seconds(0.2f);
    if (row) moveAxis(*row->body, 0, 0, 0.5f);
}
