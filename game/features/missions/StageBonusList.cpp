/*
 * Lists a stage's goals and claims their gifts, one by one or all together. show fills the grid
 * from StageBonuses; both the row buttons and the button for all lead to the same claim routine,
 * which works on the rows themselves. claimable reads the state from the rows in the grid, so show
 * must have filled it.
 */
#include "game/features/missions/StageBonusList.h"

#include "game/core/UserDefaultZManager.h"
#include "game/features/missions/StageBonuses.h"
#include "game/model/Entries.h"
#include "game/model/LocalSettingData.h"
#include "game/rewards/Claim.h"
#include "game/ui/widgets/GridRows.h"

COMPONENT(StageBonusList)

bool StageBonusList::show(int map_id) {
    auto bonuses = StageBonuses::of(map_id);
    // Claimed is tested first, since a claimed goal may be unlocked as well and still belongs
    // last. Within a group the order from StageBonuses stays.
    std::ranges::stable_sort(bonuses, {}, [](auto& bonus) { return bonus->claimed ? 2 : bonus->unlocked ? 0 : 1; });
    fillRows<UI_MissionBonusNode>(*bonusGrid, "UI_MissionBonusNode", bonuses, [this](auto& row, auto& bonus) {
        row.init(*bonus, true);
        row.OnReceiveItem.add(this, [this](UI_MissionBonusNode& row) { start(claim({&row})); });
    });
    bonusScrollView->measure();
    claimAllButton->object().setActive(!claimable().empty());
    return !bonuses.empty();
}

std::vector<UI_MissionBonusNode*> StageBonusList::claimable() const {
    auto rows = bonusGrid->object().componentsBelow<UI_MissionBonusNode>();
    std::erase_if(rows, [](auto* row) { return !row->achievementData().unlocked || row->achievementData().claimed; });
    return rows;
}

void StageBonusList::onClaimAllReward() {
    start(claim(claimable()));
}

Routine StageBonusList::claim(std::vector<UI_MissionBonusNode*> rows) {
    std::vector<int> ids;
    ClaimIcons icons;
    for (auto* row : rows) {
        ids.push_back(row->achievementData().id);
        // Each icon is filed under its goal's id, so that claimAndFly can match gifts to rows.
        icons[ids.back()] = {row->iconNode};
        row->receiveButton->setTouchable(false);
    }
    claimAllButton->setTouchable(false);
    auto claimed = co_await claimAndFly(StageBonuses::claim(ids), std::move(icons));
    for (auto* row : rows) {
        // The rows are marked before claimable() is asked again below. The buttons answer again
        // after a failure too, so the player can retry.
        if (claimed) row->Claimed();
        row->receiveButton->setTouchable(true);
    }
    claimAllButton->setTouchable(true);
    claimAllButton->object().setActive(!claimable().empty());

    int lesson = 0; // the tutorial waits for this one
    readOptional(LocalSettingData::current()->tutorialIDInfoDict, "achievement_id", lesson);
    if (claimed && std::ranges::count(ids, lesson))
        UserDefaultZManager::GetInstance().Save("finished", "tuto_stage_progress", FileType::UserDefault);
}
