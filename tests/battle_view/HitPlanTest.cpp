/*
 * Checks how a sequence's steps are matched with the damages and lasting effects of an attack,
 * without playing anything. The fixture turns pairs of skill and value into damage records, lets
 * splitDamage deal them out over a small tree and gathers the shown values per record.
 * matchSkillEffects is checked the same way with bare skill numbers. The last test covers the
 * reading of the trees themselves from JSON.
 */
#include "game/battle/view/sequencer/HitPlan.h"

#include "engine/scene/World.h"
#include "game/battle/data/InGame_Enemy.h"

#include <boost/json/parse.hpp>
#include <gtest/gtest.h>

namespace {
PCSTree tree(std::string_view steps) {
    return PCSTree("test", boost::json::parse(steps));
}

struct HitPlan : testing::Test {
    World world;
    InGame_Enemy first, second;

    // Each record strikes the one target first, so a hit made from it holds a single value.
    MakeDamageData damage(int skill_id, std::int64_t value) {
        return {skill_id, InGameAttackData::createActiveSkillAttackData(nullptr, {}, {{&first, {value}}})};
    }
    // What the hits of each skill's damage show, in the order of the tree's steps
    std::vector<std::vector<std::int64_t>> shown(const PCSTree& tree,
                                                 const std::vector<std::pair<int, std::int64_t>>& skills) {
        // One list per damage is made beforehand, and hit.record is the index into them. A damage
        // that finds no step therefore leaves an empty list instead of none, as the third one does
        // in EveryDamageFindsAStep.
        std::vector<MakeDamageData> damages;
        for (auto& [skill_id, value] : skills) damages.push_back(damage(skill_id, value));
        std::vector<std::vector<std::int64_t>> values(damages.size());
        for (auto& [node, hit] : splitDamage(tree, damages))
            values[hit.record].push_back(hit.damageValueDict[0].second);
        return values;
    }
};
using Values = std::vector<std::vector<std::int64_t>>;
} // namespace

TEST_F(HitPlan, EveryHitShowsItsShareAndTheLastOneTheRest) {
    // Builds the tree from values instead of text, so that the cases can list order and weight as
    // plain numbers.
    auto hits = [](std::vector<std::pair<int, double>> steps) { // order and weight
        Value list = List();
        for (auto& [order, weight] : steps)
            list.as_array().push_back(Dict{{"do", "ShowDamage"}, {"order", order}, {"weight", weight}});
        return PCSTree("test", list);
    };
    // Shares are taken by rising order but listed by place in the tree. In the first case order 1
    // shows 333 of 1000, order 2 shows 417, and order 3, which stands first, gets the remaining
    // 250. The last order takes the rest even if the weights do not add up to 1, so twice 0.6
    // gives 60 and 40. The huge value shows that a weight has float precision (0.1 becomes
    // slightly more) while the sum stays exact to the last unit.
    struct {
        std::vector<std::pair<int, double>> steps;
        std::int64_t value;
        std::vector<std::int64_t> shown;
    } cases[] = {
        {{{3, 0.25}, {1, 0.3333}, {2, 0.4167}}, 1000, {250, 333, 417}},
        {{{1, 0.5}, {2, 0.5}}, 5, {2, 3}}, // halves go to the even neighbour
        {{{1, 0.5}, {2, 0.5}}, 7, {4, 3}},
        {{{1, 0.5}, {2, 0.5}}, -5, {-2, -3}},
        {{{1, 0.6}, {2, 0.6}}, 100, {60, 40}},
        {{{1, 0.3}, {2, 0.3}}, 100, {30, 70}},
        {{{1, 0.2}}, 100, {100}},
        {{{1, 0.5}, {2, 0.5}, {3, 0}}, 100, {50, 50}}, // without a weight it shows nothing
        {{{1, 0}}, 100, {}},
        {{{1, 0.1}, {2, 0.9}}, 9007199254740993, {900719938895872, 8106479315845121}},
    };
    for (auto& each : cases) EXPECT_EQ(shown(hits(each.steps), {{1, each.value}}), Values{each.shown}) << each.value;
}

TEST_F(HitPlan, EveryDamageFindsAStep) {
    // Neither step names a skill. Skill 1 alone gets both of them and shows 5 and 5, while skill 7
    // alone takes over just one and shows its 10 whole.
    auto two =
        tree(R"([{"do": "ShowDamage", "weight": 0.5, "order": 1}, {"do": "ShowDamage", "weight": 0.5, "order": 2}])");
    EXPECT_EQ(shown(two, {{7, 10}}), (Values{{10}})) << "of another skill: it takes a step over";
    EXPECT_EQ(shown(two, {{1, 10}, {7, 20}}), (Values{{10}, {20}}));
    EXPECT_EQ(shown(two, {{1, 10}, {1, 20}}), (Values{{10}, {20}})) << "two damages of one skill stay apart";
    EXPECT_EQ(shown(two, {{1, 10}, {2, 20}, {3, 30}}), (Values{{10}, {20}, {}})) << "shown at the end";
    EXPECT_EQ(shown(tree("[]"), {{1, 10}}), Values{{}});
    EXPECT_EQ(shown(two, {{1, 10}}), (Values{{5, 5}})) << "the tree never changes";
}

TEST_F(HitPlan, EverySkillEffectFindsAStep) {
    using Matched = std::map<int, std::vector<int>>;
    // The keys of the expected maps number the steps from 1, and the lists hold the skills that
    // run there. With steps for 1, 1 and 3, skill 2 has no step of its own and takes the spare
    // second one. With a single step both skills share it.
    auto steps = [](std::vector<int> skillIds) {
        Value list = List();
        for (int id : skillIds) list.as_array().push_back(Dict{{"do", "SkillEffectTrigger"}, {"skill_id", id}});
        return PCSTree("test", list);
    };
    EXPECT_EQ(matchSkillEffects(steps({1}), {1, 2}), (Matched{{1, {1, 2}}}));
    EXPECT_EQ(matchSkillEffects(steps({1, 1, 3}), {1, 2}), (Matched{{1, {1}}, {2, {2}}}));
    EXPECT_EQ(matchSkillEffects(steps({1, 2}), {3}), (Matched{{1, {3}}}));
    EXPECT_EQ(matchSkillEffects(steps({}), {1}), Matched()) << "run at the end";
}

TEST(PCSTree, ReadsStepsWithWhatTheyStart) {
    // An "on" entry becomes a node of its own, a PCSAnimationEvent whose children are the steps
    // that wait for the event. The animation thus has two children, first the "then" step and
    // after it the listener.
    auto read = tree(R"([{"do": "SpineAnimation", "id": 4, "delay": 0.5, "animationName": "attack00",
                          "on": {"hit": [{"do": "ShowDamage"}]}, "then": [{"do": "End"}]}])");
    auto& animation = read.treeList[read.treeList[0].children.at(0)];
    EXPECT_EQ(animation.psc_id, 4);
    EXPECT_FLOAT_EQ(animation.delay, 0.5f);
    EXPECT_EQ(std::get<PCSSpineAnimation>(animation.step).animationName, "attack00");
    ASSERT_EQ(animation.children.size(), 2u);
    auto& listener = read.treeList[animation.children[1]];
    EXPECT_EQ(std::get<PCSAnimationEvent>(listener.step).eventName, "hit");
    EXPECT_EQ(read.nodesWith<PCSShowDamage>(), listener.children);
    EXPECT_ANY_THROW(tree(R"([{"do": "Dance"}])"));
}
