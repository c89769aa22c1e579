/*
 * Shows one page of the world boss: the price and the buttons of the battle, the player's own
 * place, and a list whose content depends on the page's List value. WorldBossPage::show is called
 * first without info and again once it has come. Each call sets the buttons and labels anew, then
 * either clears the list or fills it with rank or reward rows, which draw themselves from one
 * entry each.
 */
#include "game/features/missions/WorldBossPage.h"

#include "engine/text/TextStore.h"
#include "game/core/NumberText.h"
#include "game/core/ObjectExtensions.h"
#include "game/core/Texts.h"
#include "game/features/missions/StageEntrance.h"
#include "game/hub/LobbySceneController.h"
#include "game/rewards/UI_MessageIconNode.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/widgets/GridRows.h"

#include <fmt/format.h>

namespace {
std::string pointsOf(const auto& ranked) {
    return grouped(ObjectExtensions::ToInt64(Value(ranked.progress)));
}

class UI_WorldBossRankNode : public Component {
public:
    void show(const RankProgress& entry) {
        rankLabel->setText(entry.rank);
        nameLabel->setText(entry.name);
        atkLabel->setText(pointsOf(entry));
        // Ranks are text here. "3" shows the picture medal_3 in place of the number, while "4"
        // shows the label.
        bool medal = entry.rank == "1" || entry.rank == "2" || entry.rank == "3";
        rankSprite->object().setActive(medal);
        rankLabel->object().setActive(!medal);
        if (medal) rankSprite->setSprite("medal_" + entry.rank);
    }
    Ref<Label> rankLabel, nameLabel, atkLabel;
    Ref<Sprite> rankSprite;
    FIELDS(UI_WorldBossRankNode, NoFields, rankLabel, nameLabel, atkLabel, rankSprite)
};
COMPONENT(UI_WorldBossRankNode)

class UI_WorldBossRewardNode : public Component {
public:
    void show(int tier, const RankReward& entry) {
        constexpr int grounds = 5;
        constexpr Colour gold{252 / 255.f, 199 / 255.f, 0}, silver{189 / 255.f, 237 / 255.f, 239 / 255.f},
            bronze{199 / 255.f, 161 / 255.f, 95 / 255.f}, plain{245 / 255.f, 246 / 255.f, 228 / 255.f};
        // Pictures end at 5, so tier 7 still gets prize_5.
        bgSprite->setSprite("prize_" + std::to_string(std::min(tier, grounds)));
        // A tier for a single place, where min equals max, has a wording of its own.
        auto* ranks = entry.min == entry.max ? "[[common_ranking_reward_one]]" : "[[common_ranking_reward]]";
        rankingLabel->setText(filled(localised(ranks), {entry.min, entry.max}));
        // Tiers 2 to 4 have their own colours; the first tier and those from 5 on are gold.
        rankingLabel->setColour(tier == 2 ? silver : tier == 3 ? bronze : tier == 4 ? plain : gold);
        iconNode->init(entry.reward);
        // Each kind overwrites the label, so with several the last one gives the name.
        for (auto& [kind, amount] : entry.reward.rewardDict)
            rewardNameLabel->setText(localised(fmt::format("[[common_{}]]", std::string_view(kind))));
        // The amount is taken from the icon's own label, so iconNode must be filled before this.
        rewardCountLabel->setText(iconNode->rewardLabel->text());
    }
    Ref<Sprite> bgSprite;
    Ref<Label> rankingLabel, rewardNameLabel, rewardCountLabel;
    Ref<UI_MessageIconNode> iconNode;
    FIELDS(UI_WorldBossRewardNode, NoFields, bgSprite, rankingLabel, rewardNameLabel, rewardCountLabel, iconNode)
};
COMPONENT(UI_WorldBossRewardNode)
} // namespace

COMPONENT(WorldBossPage)

void WorldBossPage::show(const MapData& map, const WorldBossInfo* info) {
    requirementValueLabel->setText(std::to_string(StageCost::firstOf(map).amount));
    // A price of 0 still allows going on; only a negative one rules it out. Exactly one of the two
    // buttons is shown.
    bool mayGoOn = map.continueReuireCredits >= 0;
    battleContinueBtn->object().setActive(mayGoOn);
    battleBtn->object().setActive(!mayGoOn);
    if (rankingLabel) rankingLabel->setText(info ? info->rank : "-");
    if (scoreLabel) scoreLabel->setText(info ? pointsOf(*info) : "0");

    // Without info, or with a limit of 0, the number of battles isn't restricted and the label
    // stays empty. With a limit of 3, "2/3" leaves the buttons touchable and "3/3" doesn't.
    bool limited = info && info->game_limit_daily > 0;
    countLabel->setText(limited ? fmt::format("{}/{}", info->game_count_daily, info->game_limit_daily) : "");
    bool left = !limited || info->game_count_daily < info->game_limit_daily;
    for (auto& button : {battleBtn, battleContinueBtn}) button->setTouchable(left);

    // The list ends empty here; what follows needs the rows.
    if (!info) return PoolHelper::DespawnChildren(PoolType::UI, bGrid->object());
    // The counter lives in the lambda, so every filling starts again with tier 1.
    if (list == List::Prizes)
        fillRows<UI_WorldBossRewardNode>(*bGrid, "UI_WorldBossRewardNode", info->rankRewardList,
                                         [tier = 0](auto& row, auto& entry) mutable { row.show(++tier, entry); });
    else
        fillRows<UI_WorldBossRankNode>(*bGrid, "UI_WorldBossRankNode",
                                       list == List::World ? info->rankProgressList : info->friendRankProgressList,
                                       [](auto& row, auto& entry) { row.show(entry); });
    constexpr std::size_t fitting = 7; // rows
    // Counted after the filling: 7 rows hide the button, 8 show it.
    topBtn->setActive(list != List::Prizes && bGrid->object().children().size() > fitting);
    scrollView->measure();
    scrollView->toStart();
}

void WorldBossPage::onTeamBtnClick() {
    LobbySceneController::GetInstance().push("TeamEditLayer");
}
