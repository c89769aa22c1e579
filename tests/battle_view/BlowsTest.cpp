/*
 * Plays damage and healing on a running battle view and checks what the player sees and hears of
 * it. Series of numbers are thrown at the units while the boxes of their labels are measured; the
 * trees of steps that show skills are compared with the rules that deal their damage; and single
 * skills run through the view, to find their numbers and effects and the loudest moment of their
 * sound. Where a battle is fought, it is set up, then watched, then started.
 */
#include "GameTables.h"
#include "WatchedBattle.h"
#include "engine/sound/Sounds.h"
#include "engine/text/SystemFonts.h"
#include "engine/ui/Panel.h"
#include "game/battle/view/hud/DamageHudText.h"
#include "game/battle/view/sequencer/PCSTree.h"

#include <gtest/gtest.h>

namespace {
// One entry of a round. With a wait of 0 it lands together with the entry before it, as in a full
// strike.
struct Blow {
    double after; // seconds since the one before
    std::int64_t damage;
    bool isCritical = false, isBreak = false, heals = false;
};

// As it is seen on the field: left, bottom, right, top
glm::vec4 boxOf(const DamageHudText& number) {
    auto& label = *number.damageLabel;
    // The width is that of the text, the height is fixed, and the scale's x serves for both. A
    // text 100 wide at scale 0.5 reaches 25 to each side of the middle and 10.25 up and down.
    glm::vec2 middle = label.object().worldPosition(),
              half = glm::vec2(label.textSize().x, 41) / 2.f * number.object().scale().x; // a digit with its outline
    return {middle - half, middle + half};
}
// Boxes that only touch don't overlap: one may end at x = 10 where the next begins.
bool overlap(const glm::vec4& a, const glm::vec4& b) {
    return a.x < b.z && b.x < a.z && a.y < b.w && b.y < a.w;
}

// Each number can be read: no other lies on it, it stays on the screen, and covers neither the heroes' signs nor the
// board.
void expectClearNumbers(int placesApart) {
    TestMission mission;
    mission.battle({1000, 1000, 1000});
    mission.end();
    // std::exchange hands out the old place and moves on: steps of 2 put the three enemies at 1, 3
    // and 5, steps of 1 at 1, 2 and 3.
    int place = 1;
    for (auto& enemy : mission.run->map->districtDict[2].inGameEnemyList)
        enemy->place(static_cast<InGame_Enemy::Enemy_Pos>(std::exchange(place, place + placesApart)));
    watch(mission);
    addSystemFonts(mission.world.service<Fonts>());
    mission.startBattle();
    auto& view = *mission.game->object().component<BattleView>();
    const std::vector<std::vector<Blow>> rounds = {
        {{0, 266}, {0.2, 266}, {0.2, 356}},                                                     // a skill
        {{0, 123456, true}, {0.2, 123456, true}, {0.2, 164608, true}, {0.8, 4321}},             // poison after it
        {{0, 888888, true, true}, {0.2, 888888, true, true}, {0.2, 888888, true, true}},        // the largest
        {{0, 888888}, {0.2, 888888, false, false, true}},                                       // who heals after it
        {{0, 50}, {0, 60000, true}, {0, 7000}, {0, 888888, true, true}, {0, 999, false, true}}, // a full strike
        {{0, 50}, {0.9, 60000, true}, {0.3, 7000}, {0.3, 888888, true, true}, {0.3, 99}, {0.3, 1234, true}},
    };
    std::vector<BattleUnit*> enemies, hero{view.characters().heroes()[0]};
    std::ranges::copy(view.characters().enemies(), std::back_inserter(enemies));
    // Each round is played twice, first on all enemies, then on the first hero alone. So i = 5 is
    // the third round, on the hero.
    for (std::size_t i = 0; i < 2 * rounds.size(); ++i) {
        auto watchFor = [&](double time) {
            // Looks again every 0.05 s, so that numbers which meet only in passing are caught too.
            // A wait of 0 looks at nothing and lets no time pass.
            for (; time > 0; time -= 0.05) {
                mission.world.run(0.05);
                auto numbers = view.ui().field().componentsBelow<DamageHudText>();
                // A number that has nearly faded may be covered by the next one.
                std::erase_if(numbers,
                              [](auto* each) { return each->object().template component<Panel>()->alpha() < 0.2f; });
                for (auto* one : numbers) {
                    auto box = boxOf(*one);
                    // A text without a width would make the box too narrow for the checks below to
                    // mean anything. A failure here leaves this lambda only; the rounds go on.
                    ASSERT_GT(one->damageLabel->textSize().x, 40);
                    EXPECT_TRUE(box.x > -540 && box.z < 540 && box.y > 100) << i << ": " << one->damageLabel->text();
                    // Comparing just where other < one takes each pair once, and no number with
                    // itself.
                    for (auto* other : numbers)
                        if (other < one && overlap(box, boxOf(*other)))
                            ADD_FAILURE()
                                << i << ": " << one->damageLabel->text() << " lies on " << other->damageLabel->text();
                }
            }
        };
        for (auto& blow : rounds[i / 2]) {
            // The wait comes before the blow: numbers already there are watched until the new ones
            // join them, and those are first looked at in the next wait.
            watchFor(blow.after);
            for (auto* victim : i % 2 ? hero : enemies)
                if (blow.heals)
                    victim->showHealing(blow.damage);
                else
                    victim->showLoss(blow.damage, Element(Element::Fire), blow.isCritical, blow.isBreak);
        }
        // Time for the last numbers to go; one that stayed would get in the way of the next pass.
        watchFor(2);
        EXPECT_TRUE(view.ui().field().componentsBelow<DamageHudText>().empty());
    }
}
} // namespace

TEST(Blows, NumbersKeepClearOfOneAnother) {
    expectClearNumbers(2);
}
TEST(Blows, NumbersOfCloseEnemiesDoSoToo) {
    expectClearNumbers(1);
}

// Whatever a skill's damage is, the steps that show it are those of its rule, and something has struck before.
TEST(Blows, EverySkillStrikesBeforeItsOwnNumber) {
    TestMission mission;
    watch(mission);
    readTables();
    int checked = 0;
    // Compares the ids of the rules that deal damage with the ids of the steps that show it. Both
    // are sets, so an id may be shown several times.
    auto check = [&](const std::string& name, const PCSTree& tree, const SkillRuleList& rules) {
        std::set<std::string> dealing, shown;
        for (auto& rule : rules)
            if (rule.effect.type == Effect::EffectType::MakeDamage ||
                rule.effect.type == Effect::EffectType::DiceDestroy)
                dealing.insert(rule.id);
        // A skill that only heals or strengthens has no number to check and isn't counted.
        if (dealing.empty()) return;
        // Goes through the parents to see both ends of a link: the child shows the number, and the
        // step right before it has to play an effect. A number without a parent would be missing
        // from the shown ones.
        for (auto& node : tree.treeList)
            for (int child : node.children) {
                auto* damage = std::get_if<PCSShowDamage>(&tree.treeList[child].step);
                if (!damage) continue;
                // The step keeps its id as a number, the rule as text.
                shown.insert(std::to_string(damage->skill_id));
                EXPECT_TRUE(std::holds_alternative<PCSPlayFX>(node.step)) << name;
            }
        EXPECT_EQ(shown, dealing) << name;
        ++checked;
    };
    auto settings = LocalSettingData::current();
    for (auto& hero : settings->heroDataList)
        if (auto skill = settings->skillDataList.find(hero->active_skill_id))
            check(hero->asset_key, *PCSTree::find({hero->asset_key + "_skill", "hero_skill"}),
                  loadSkillRules(parseActiveSkill(skill->extra)));
    for (auto& skill : DatabaseZManager::getDataFromDB<EnemySkillData>(QueryEnum::GetEnemySkillList))
        if (auto tree = PCSTree::find({fmt::format("skill_{}", skill->enemy_skill_id)}))
            check(skill->name, *tree, loadSkillRules(skill->extra));
    // Without this the test would pass with empty tables, having compared nothing.
    EXPECT_GT(checked, 15);
}

TEST(Blows, PassiveSkillsStrikeInTheirElementsManner) {
    TestMission mission;
    mission.battle({1000});
    mission.end();
    watch(mission);
    mission.startBattle();
    auto& view = *mission.game->object().component<BattleView>();
    auto& enemy = *mission.run->inGameEnemyList[0];
    std::vector<MakeDamageData> damages;
    damages.push_back({1, InGameAttackData::createActiveSkillAttackData(mission.run->leaderHero(), Element::Water,
                                                                        {{&enemy, {.attackValue = 1}}})});
    view.start(view.skillDamage(std::move(damages)));
    auto& field = view.ui().field();
    // Stops at the first number, so the effect has to be on the field by that moment, not some
    // time later.
    EXPECT_TRUE(mission.world.runUntil([&] { return !field.componentsBelow<DamageHudText>().empty(); }, 1));
    EXPECT_FALSE(field.componentsBelow<FXLManager>().empty());
}

TEST(Blows, ASkillIsLoudestWhenItStrikes) {
    TestMission mission;
    readTables();
    mission.battle({100000});
    mission.end();
    watch(mission);
    mission.startBattle();
    auto& view = *mission.game->object().component<BattleView>();
    auto& hero = *mission.run->inGameHeroList[2];
    auto& enemy = *mission.run->inGameEnemyList[0];
    // In game time. 0 means not found yet: each is written once for a hero and set back before the
    // next.
    double loudest = 0, strikes = 0; // when
    mission.world.at(World::Stage::Draw).add([&, now = [&] { return mission.world.clock.game(); }] {
        for (auto& sound : mission.world.service<Sounds>().effects()) {
            auto& clip = *sound->clip();
            // A strike is known by this sound or by the effect function below, whichever comes
            // first.
            if (clip.name == "sfx_039" && strikes == 0) strikes = now();
            bool read = clip.state == SoundClip::LoadState::Loaded; // a worker writes the samples until then
            if (!clip.name.starts_with("skill_") || !read || loudest != 0) continue;
            auto peak = std::ranges::max_element(clip.samples, {}, [](int sample) { return std::abs(sample); });
            // The way to the peak is counted in samples; divided by the rate it is seconds of
            // sound, times the clock's scale it is game time. A peak at sample 22050 of 44100 a
            // second lies 0.5 s ahead, which is 1 s for a battle at scale 2.
            loudest = now() + static_cast<double>(peak - clip.samples.begin()) / clip.rate * mission.world.clock.scale;
        }
    });
    // World and time come as parameters, which the coroutine keeps in its own frame; captures
    // would stay with the lambda.
    auto effect = [](World& world, double& strikes) -> Routine {
        if (strikes == 0) strikes = world.clock.game();
        co_return;
    };
    for (auto& row : LocalSettingData::current()->heroDataList) {
        // Odd ids play at scale 2, even ones at 1.
        mission.world.clock.scale = row->hero_id % 2 + 1; // a fast battle has no faster sounds
        hero.asset_key = row->asset_key;
        hero.soundAssetBundleInfo_activeSkill = row->soundAssetBundleInfo_activeSkill;
        view.characters().unitOf(hero).setupSpineObj(row->asset_key, 1);
        SkillEffectOutput output;
        auto tree = PCSTree::find({row->asset_key + "_skill"});
        // The damage takes the id of the first step that shows any. A tree without such a step
        // gets none, and its strike is told by the effect function.
        if (auto hits = tree->nodesWith<PCSShowDamage>(); !hits.empty())
            output.makeDamageDataList.push_back(
                {std::get<PCSShowDamage>(tree->treeList[hits[0]].step).skill_id,
                 InGameAttackData::createActiveSkillAttackData(&hero, {}, {{&enemy, {.attackValue = 1}}})});
        output.addSkillEffectFunc(1, effect(mission.world, strikes));
        loudest = strikes = 0;
        view.start(view.heroActiveSkillTrigger(hero, std::move(output)));
        mission.world.run(5, 1 / 60.);
        // A tenth of a real second, thus 0.2 s of game time at scale 2.
        EXPECT_NEAR(loudest, strikes, 0.1 * mission.world.clock.scale) << row->asset_key;
    }
}
