#pragma once
#include "engine/ui/ScrollView.h"
#include "game/rewards/Claim.h"
#include "game/rewards/UI_ClaimNode.h"
#include "game/ui/widgets/UIBetterGrid.h"

// What sets one list to claim from apart from the others
struct ClaimRules {
    std::string row = "ClaimRow"; // its template, with a UI_ClaimNode
    std::function<Request<Claim>(const ClaimEntry&)> claim;
    std::function<void(const ClaimEntry&)> go;
    bool followed = false; // what comes next takes the place of a claimed line
    std::function<void(ClaimEntry&)> settle = [](ClaimEntry& entry) { entry.claimed = true; };
    std::function<void()> claimed;
};

// A list to claim from. Each claim is on its own: meanwhile the player takes the next one, or leaves.
//
//     tasks->show(entries, {.claim = [](auto& entry) { return ActionClaimDailyMissionReward(entry.id); }});
class TaskListController : public Component {
public:
    void show(std::vector<ClaimEntry> entries, ClaimRules rules); // in the order for claiming
    void addSample(const ClaimEntry& entry, std::string amount);  // a line on top with which nothing happens
    void refresh();                                               // after the player got or spent something
    UI_ClaimNode* rowOf(int id) const;
    void clear();

    Ref<ScrollView> scrollView;
    Ref<UIBetterGrid> bGrid;
    FIELDS(TaskListController, NoFields, scrollView, bGrid)

private:
    UI_ClaimNode* add(const ClaimEntry& entry);
    Routine addOthers(std::vector<ClaimEntry> entries);
    Routine claim(Ref<UI_ClaimNode> row);
    Routine replace(Ref<UI_ClaimNode> row, ClaimEntry next);
    ClaimRules _rules;
};
