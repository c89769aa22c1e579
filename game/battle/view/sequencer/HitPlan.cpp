/*
 * Matches what skills have done with the steps of a sequence, by skill id. Both functions first
 * group the steps by skill; where a skill has none, shareOut gives it one that can be spared.
 * splitDamage then divides each damage among its steps, while matchSkillEffects gives a skill's
 * effects as a whole to one step. What still finds no step is missing from the result, and the
 * caller has to allow for that.
 */
#include "game/battle/view/sequencer/HitPlan.h"

#include "engine/base/Log.h"

#include <cmath>

namespace {
using Groups = std::vector<std::pair<int, std::vector<int>>>; // skill id → its steps

// The groups stand in the order in which their skills first appear among the steps; shareOut looks
// for a donor in that order, and matchSkillEffects relies on which group is last.
template <class Step> Groups stepsBySkill(const PCSTree& tree) {
    Groups groups;
    for (int node : tree.nodesWith<Step>()) {
        int id = std::get<Step>(tree.treeList[node].step).skill_id;
        auto known = std::ranges::find(groups, id, &Groups::value_type::first);
        if (known == groups.end()) known = groups.insert(groups.end(), {id, {}});
        known->second.push_back(node);
    }
    return groups;
}

bool lacks(const Groups& groups, int id) {
    return std::ranges::none_of(groups, [id](auto& group) { return group.first == id; });
}

// A skill without a step gets one that another can spare.
void shareOut(Groups& groups, const std::vector<int>& skillIds) {
    for (int id : skillIds) {
        if (!lacks(groups, id)) continue;
        // A donor has more than one step or belongs to a skill that isn't asked for. If skill 1
        // has steps 4 and 6 and skill 2 has none, skill 2 gets step 6. Without a donor the skill
        // is left out.
        auto donor = std::ranges::find_if(groups, [&](auto& group) {
            return group.second.size() > 1 || std::ranges::count(skillIds, group.first) == 0;
        });
        if (donor == groups.end()) continue;
        int node = donor->second.back();
        donor->second.pop_back();
        // An emptied group must not remain, since the callers take the first step of each group.
        if (donor->second.empty())
            *donor = {id, {node}};
        else
            groups.push_back({id, {node}});
    }
}

// Two damages of one skill stay apart: the second counts as a skill without a step.
std::vector<int> idsOf(const std::vector<MakeDamageData>& damages) {
    std::vector<int> ids;
    for (auto& damage : damages) {
        bool known = std::ranges::count(ids, damage.skill_id) > 0;
        // The number comes from the place in the list, so no two are alike: skills 7, 7, 7 become
        // 7, -2, -3. This relies on skill ids not being negative.
        ids.push_back(known ? -1 - static_cast<int>(ids.size()) : damage.skill_id);
    }
    return ids;
}
} // namespace

std::map<int, Hit> splitDamage(const PCSTree& tree, const std::vector<MakeDamageData>& damages) {
    std::map<int, Hit> hits;
    if (damages.empty()) return hits;
    auto groups = stepsBySkill<PCSShowDamage>(tree);
    auto step = [&](int node) -> const PCSShowDamage& { return std::get<PCSShowDamage>(tree.treeList[node].step); };
    for (auto& [id, nodes] : groups) {
        std::erase_if(nodes, [&](int node) { return step(node).weight == 0; }); // they show nothing
        std::ranges::stable_sort(nodes, {}, [&](int node) { return step(node).order; });
    }
    // A skill whose steps all weigh nothing counts from here on as one without a step.
    std::erase_if(groups, [](auto& group) { return group.second.empty(); });
    auto ids = idsOf(damages);
    if (std::ranges::any_of(ids, [&](int id) { return lacks(groups, id); })) {
        logWarning("makeDamageDataList and PCSShowDamage do not match with each other in PCSTree:{}", tree.name);
        shareOut(groups, ids);
    }
    for (auto& [id, nodes] : groups) {
        auto record = static_cast<std::size_t>(std::ranges::find(ids, id) - ids.begin());
        // Steps of a skill that has no damage here get no hit.
        if (record == ids.size()) continue;
        for (int node : nodes) hits[node] = {record, node == nodes.front(), node == nodes.back(), {}};
        for (auto& [target, detail] : damages[record].inGameAttackData.attackDetailDict) {
            std::int64_t left = detail.attackValue;
            for (int node : nodes) {
                float share = static_cast<float>(detail.attackValue) * step(node).weight;
                // Earlier hits are rounded and the last takes what is left, whatever the weights
                // add up to. A damage of 10 with weights 0.25, 0.25 and 0.5 gives 2, 2 and 6.
                auto value = node == nodes.back() ? left : std::llrint(static_cast<double>(share)); // halves to even
                left -= value;
                hits[node].damageValueDict.emplace_back(target, value);
            }
        }
    }
    return hits;
}

std::map<int, std::vector<int>> matchSkillEffects(const PCSTree& tree, const std::vector<int>& skillIds) {
    auto groups = stepsBySkill<PCSSkillEffectTrigger>(tree);
    std::map<int, std::vector<int>> matched;
    std::vector<int> homeless;
    if (std::ranges::any_of(skillIds, [&](int id) { return lacks(groups, id); })) {
        if (groups.size() > 1) // a single step runs them all
            logWarning("the effects of skills and the steps that run them do not match in PCSTree:{}", tree.name);
        // With enough groups, shareOut finds a step for each skill. With fewer, the skills left
        // over go to the first step of the last group: if step 3 of skill 1 is the only one, it
        // runs skills 1, 2 and 5 in turn.
        if (groups.size() >= skillIds.size())
            shareOut(groups, skillIds);
        else
            std::ranges::copy_if(skillIds, std::back_inserter(homeless), [&](int id) { return lacks(groups, id); });
    }
    // Further steps of the same skill get nothing, as its effects are not divided.
    for (auto& [id, nodes] : groups)
        if (std::ranges::count(skillIds, id) > 0) matched[nodes.front()].push_back(id);
    if (!groups.empty() && !homeless.empty()) {
        auto& last = matched[groups.back().second.front()];
        last.insert(last.end(), homeless.begin(), homeless.end());
    }
    return matched;
}
