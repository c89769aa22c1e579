// What each hero and each enemy does, to be looked at: FILMS=DIR saves pictures, a folder for each act. ONLY=hero_61
// takes one of them, EVERY=0.1 is the time between two pictures, HP=100 lets the enemies fall, and HARD=1 shows the
// largest numbers.
#include "GameTables.h"
#include "WatchedBattle.h"
#include "engine/device/Window.h"
#include "engine/draw/Renderer.h"
#include "engine/text/SystemFonts.h"

#include <gtest/gtest.h>

#include <cstdlib>

namespace {
// A variable set to nothing gives an empty text, not the fallback. HP and EVERY have to start with
// a number, or their conversion throws.
std::string given(const char* name, const char* otherwise = "") {
    const char* value = std::getenv(name);
    return value ? value : otherwise;
}
// Names are compared as a whole: ONLY=hero_6 doesn't take hero_61.
bool wanted(const std::string& name) {
    return given("ONLY").empty() || given("ONLY") == name;
}

// A battle of five against three, with the one who is filmed in the middle of his side
struct Film : TestMission {
    // Built on the world of the base class, and gone before it: members are destroyed first, the
    // renderer before the window.
    std::unique_ptr<Window> window;
    std::unique_ptr<Renderer> renderer;

    // Both sides get their figures, skills and places before startBattle, so that the battle opens
    // with them; the wound and the first half second come after it.
    explicit Film(int hero_id, const std::string& heroFigure = "hero_1", const std::string& enemyFigure = "enemy_3",
                  int enemySize = 2) {
        readTables();
        int hp = std::stoi(given("HP", "100000"));
        battle({hp, hp, hp});
        end();
        watch(*this);
        int place = 0;
        // The empty name belongs to the middle hero, who is replaced as a whole below.
        for (auto* figure : {"hero_1", "hero_7", "", "hero_12", "hero_17"})
            run->inGameHeroList[place++]->asset_key = figure;
        auto record = UserHero::CreateDummyHero(hero_id, 5, 0);
        if (auto skill = LocalSettingData::current()->skillDataList.find(record->heroData->active_skill_id))
            record->activeSkillDataList = parseActiveSkill(skill->extra);
        run->inGameHeroList[2] = InGame_Hero::createFrom(*record, InGame_Hero::Hero_Pos::Member_2);
        // The look may differ from the record: hero_156 performs with the skill of hero 2.
        run->inGameHeroList[2]->asset_key = heroFigure;
        // Any text turns this on, even HARD=0. With a critical chance of 1 every one of his blows
        // can be critical.
        if (!given("HARD").empty()) hero().attack = 300000, hero().criticalChance = 1;
        // Has to follow the exchange of the middle hero, or the team would be set up with the one
        // he replaces.
        InGame_Team::setupInGameTeam(run->inGameHeroList);
        auto& enemies = run->map->districtDict[2].inGameEnemyList;
        auto known = DatabaseZManager::getDataFromDB<EnemyData>(QueryEnum::GetEnemyList);
        place = 0;
        for (const std::string& figure : {std::string("enemy_1"), enemyFigure, std::string("enemy_4")}) {
            enemies[place]->asset_key = figure;
            // The new figure brings its element from the table. It has to be listed there, since
            // the row found is used at once.
            enemies[place]->element = Element((*std::ranges::find(known, figure, &EnemyData::asset_key))->element);
            // Only the enemy in the middle takes the given size; at 3 he counts as a boss.
            enemies[place]->display_size = place == 1 ? enemySize : 1;
            enemies[place]->isBoss = enemies[place]->display_size == 3;
            // Positions 1, 3 and 5, which leaves room beside a large one.
            enemies[place]->place(static_cast<InGame_Enemy::Enemy_Pos>(1 + 2 * place));
            ++place;
        }
        window = std::make_unique<Window>(world, Window::Options{"film", 540, 960, true});
        renderer = std::make_unique<Renderer>(world);
        addSystemFonts(world.service<Fonts>());
        startBattle();
        run->leaderHero()->updateCurrentHp(-run->leaderHero()->maxHp() / 2); // somebody may heal
        // The line above changed the rules alone; this brings the leader's bar in line with them.
        view().start(view().updateCharacterHpBarMaxAndCurrent(*run->leaderHero(), run->leaderHero()->maxHp(),
                                                              run->leaderHero()->currentHp()));
        world.run(0.5);
    }
    BattleView& view() { return *game->object().component<BattleView>(); }
    InGame_Hero& hero() { return *run->inGameHeroList[2]; }
    InGame_Enemy& enemy() { return *run->inGameEnemyList[1]; }

    // Takes a picture after each interval until the act is over and about 2 s more have passed,
    // but no more than 120. At 0.1 that covers 12 s, at 0.05 only 6, so a short interval may cut a
    // long act.
    void shoot(const std::string& name, const std::function<bool()>& over) {
        auto folder = std::filesystem::path(given("FILMS")) / name;
        std::filesystem::create_directories(folder);
        double every = std::stod(given("EVERY", "0.1")), rest = 2; // until everything has gone
        for (int shot = 0; shot < 120 && rest > 0; ++shot) {
            if (over()) rest -= every;
            world.run(every);
            renderer->draw();
            world.service<Screen>().copy().save(folder / fmt::format("{:03}.png", shot));
        }
    }
    // Runs the act inside another routine, which raises a flag once the act has ended; the flag is
    // the condition the other shoot waits for. The act moves into that routine's frame and stays
    // there while it is awaited.
    void shoot(const std::string& name, Routine act) {
        bool over = false;
        auto play = [](Routine act, bool& over) -> Routine {
            co_await std::move(act);
            over = true;
        };
        view().start(play(std::move(act), over));
        shoot(name, [&] { return over; });
    }
    // A round with one attack on one target. It is created like a skill's attack and then marked
    // as a normal one, as it is played in the period of normal attacks.
    static AttackRound blow(InGame_Character& from, InGame_Character& to) {
        AttackRound round;
        round.attacks.push_back(
            InGameAttackData::createActiveSkillAttackData(&from, from.element, {{&to, {.attackValue = 321}}}));
        round.attacks.back().attackType = InGameAttackData::AttackType::Normal;
        return round;
    }
};
} // namespace

TEST(Film, EachHero) {
    // Without a folder there is nowhere to save, so ordinary test runs pass over the films.
    if (given("FILMS").empty()) GTEST_SKIP();
    std::vector<std::pair<int, std::string>> heroes;
    {
        // This world serves only to list the heroes and is gone before the first film makes its
        // own; the names are copied into the list and outlive it.
        TestWorld world;
        readTables();
        for (auto& hero : LocalSettingData::current()->heroDataList)
            heroes.emplace_back(hero->hero_id, hero->asset_key);
        heroes.emplace_back(2, "hero_156"); // who is known from the first battle only
        heroes.emplace_back(12, "hero_177");
    }
    for (auto& [id, figure] : heroes) {
        if (!wanted(figure)) continue;
        Film film(id, figure);
        film.shoot(figure + "_attack",
                   film.view().characters().runHeroesNormalAttackPeriod(Film::blow(film.hero(), film.enemy())));
        // Unlike the attack, the skill goes through the game itself, so it needs a chosen target
        // and a cooldown that has run out.
        film.enemy().isTargeted = true;
        film.hero().activeSkill_Current_CD = 0;
        film.game->onActiveSkillTrigger(film.hero());
        // There is no routine to await here: the skill counts as over as soon as the game can be
        // paused again.
        film.shoot(figure + "_skill", [&] { return film.game->canPause(); });
    }
}

TEST(Film, EachEnemy) {
    if (given("FILMS").empty()) GTEST_SKIP();
    // The size becomes the display_size of the enemy in the middle, and the skills are played in
    // the order given.
    struct Fight {
        const char* figure;
        int size;
        std::vector<int> skills;
    };
    const Fight fights[] = {{"enemy_1", 1, {802, 806}},      {"enemy_2", 1, {807, 809}},
                            {"enemy_3", 2, {808, 815}},      {"enemy_4", 1, {803, 813}},
                            {"enemy_5", 3, {801, 804, 805}}, {"enemy_6", 3, {810, 814, 816, 817}},
                            {"enemy_7", 2, {810, 812}},      {"enemy_8", 1, {803, 811}}};
    for (auto& [figure, size, skills] : fights) {
        if (!wanted(figure)) continue;
        // One film serves the attack and all skills of an enemy, so each act begins with what the
        // one before has left.
        Film film(1, "hero_1", figure, size);
        film.shoot(fmt::format("{}_attack", figure),
                   film.view().characters().runEnemiesNormalAttackPeriod(Film::blow(film.enemy(), film.hero())));
        for (int id : skills) {
            auto row = DatabaseZManager::getDataFromDB<EnemySkillData>(QueryEnum::GetEnemySkillBySkillId, {id}).at(0);
            auto rules = loadSkillRules(row->extra);
            // Without conditions the skill can start whatever the state of the battle.
            for (auto& rule : rules) rule.conditionList.clear();
            CompleteEnemySkillData skill{id, row->name, std::move(rules), 1, fmt::format("skill_{}", id)};
            // One pool with one skill, made the current one below, leaves the trigger nothing else
            // to choose.
            film.enemy().enemySkillPoolList = {{}};
            film.enemy().enemySkillPoolList[0].duration = -1;
            film.enemy().enemySkillPoolList[0].skillList = {std::move(skill)};
            film.enemy().currentSkillPoolIdx = 0;
            auto act = film.game->skills.checkIfEnemyActiveSkillTrigger(TriggerEvent::OnEnemyNormal, film.enemy());
            // A skill that didn't start has no act to film; the test ends here and names its id.
            ASSERT_TRUE(act) << id;
            film.shoot(fmt::format("{}_{}", figure, id), std::move(*act));
        }
    }
}
