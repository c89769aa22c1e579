/*
 * Checks the board of a mission, first as bare rules and then in the running scene. The rules work
 * on squares of districts built by hand: finding ways, placing districts, sharing coins and
 * lifting the fog. The scene tests put such a square, or a stage opened by the server, into
 * BattleScene, load the map and walk by clicking districts. Run and scene share one InGameData, so
 * a test changes districts before loading and reads the result from the same object afterwards.
 */
#include "engine/scene/Scenes.h"
#include "game/battle/flow/GameController.h"
#include "game/battle/view/BattleScene.h"
#include "game/features/map/MapSceneController.h"
#include "game/model/Tuto_Data.h"
#include "game/ui/UIRoot.h"
#include "tests/PlayerTest.h"

#include <ctime>

namespace {
using enum District::DistrictType;

// A square of districts, each joined with those beside it
std::shared_ptr<InGameData> square(int side) {
    // Districts are numbered from 1, row by row, with the start in the first corner and the end in
    // the last. On a side of 4, district 6 has the neighbours 5, 7, 2 and 10.
    auto run = std::make_shared<InGameData>();
    run->map = std::make_shared<Map>();
    Map& map = *run->map;
    map.map_id = 1;
    map.map_size = side;
    map.start_district_id = run->currentDistrictId = 1;
    map.end_district_id_List = {side * side};
    // Each pair is visited from both ends. Both list the other as a neighbour, but the link is
    // entered just once, with the smaller number first, as in 1|2.
    auto link = [&](District& one, int other) {
        one.neighbourDistrictId.push_back(other);
        if (one.districtId < other) map.linkDict[fmt::format("{}|{}", one.districtId, other)] = {};
    };
    for (int id = 1; id <= side * side; ++id) {
        District district;
        district.districtId = id;
        district.type = id == 1 ? start : id == side * side ? end : vacant;
        // The column is checked so that rows don't run into each other: 4 ends its row and isn't
        // joined with 5.
        if ((id - 1) % side > 0) link(district, id - 1);
        if ((id - 1) % side < side - 1) link(district, id + 1);
        if (id > side) link(district, id - side);
        if (id + side <= side * side) link(district, id + side);
        map.districtDict[id] = std::move(district);
    }
    return run;
}
void exploreAll(InGameData& run) {
    for (auto& [id, district] : run.map->districtDict)
        if (district.type != end) run.exploratedDistrictIdList.push_back(id);
}

// A test either calls enter with the square, or enterStage and then load, with room between them
// for changes. The map pointer belongs to the scene and is valid only while that is loaded.
struct MapScene : PlayerTest {
    std::shared_ptr<InGameData> run = square(4);
    MapSceneController* map = nullptr;

    void enter() {
        BattleScene::GetInstance().run = run;
        load();
    }
    void enterStage(int map_id) { // as the server opens it, past the tutorial
        Tuto_Data tutorial;
        tutorial.tutor_step = Tuto_Step::mandatory;
        InfoController::GetInstance().setInstanceInfo(tutorial);
        auto opening = world.start(BattleScene::GetInstance().startMission({.map_id = map_id}));
        ASSERT_TRUE(world.runUntil([&] { return !opening.running(); }, 20));
        run = BattleScene::GetInstance().run;
        ASSERT_EQ(run->map->map_id, map_id);
    }
    // The scene counts as ready when the camera takes touches and the loading screen is gone; an
    // earlier tap could be lost. The ASSERT leaves only this method, so callers ask
    // HasFatalFailure before they use the map.
    void load() {
        Loading::LoadScene("MapScene");
        world.runUntil(
            [&] {
                auto* root = world.service<Scenes>().root();
                map = root ? root->componentBelow<MapSceneController>() : nullptr;
                return map && map->mapCamera->takesTouches && !Loading::IsActive();
            },
            20);
        ASSERT_TRUE(map);
    }
    void tap(int districtId) { map->districtNode(districtId)->button->click(); }
    void walkTo(int districtId) {
        tap(districtId);
        EXPECT_TRUE(world.runUntil([&] { return !map->isMoving(); }, 20));
    }
};
} // namespace

TEST(DistrictBoard, AWayOverAnExploredBoardIsFoundWithinAFrameAndNeverCrossesTheFog) {
    auto run = square(16);
    exploreAll(*run);
    auto before = std::clock(); // of the processor: the machine may stand still meanwhile
    auto path = DistrictBoard::getShortestPath(*run, 256);
    EXPECT_LT(std::clock() - before, CLOCKS_PER_SEC); // every simple way takes for ever
    // From corner to corner it is 15 steps across and 15 down, and with the starting district that
    // makes 31.
    EXPECT_EQ(path.size(), 31u);

    // Together with 4 this clears the whole fourth column, from 20 to 244. Whatever lies behind it
    // is out of reach, but 20 itself may be a destination: 4 steps, so 5 districts.
    for (int id = 17; id < 256; id += 16) std::erase(run->exploratedDistrictIdList, id + 3); // a wall of fog
    std::erase(run->exploratedDistrictIdList, 4);
    EXPECT_TRUE(DistrictBoard::getShortestPath(*run, 256).empty());
    EXPECT_EQ(DistrictBoard::getShortestPath(*run, 20).size(), 5u); // its edge can be reached

    run->exploratedDistrictIdList.push_back(244); // with one gap, far below
    // The way leads 15 down, 15 across through the gap and 15 up again: 45 steps, 46 districts.
    // The last one isn't checked, since a destination may lie in the fog.
    path = DistrictBoard::getShortestPath(*run, 16);
    ASSERT_EQ(path.size(), 46u);
    for (std::size_t i = 0; i + 1 < path.size(); ++i)
        EXPECT_TRUE(std::ranges::count(run->exploratedDistrictIdList, path[i])) << path[i];
}

TEST(DistrictBoard, DistrictsFormADiamond) {
    auto run = square(4);
    auto place = [&](int id) { return DistrictBoard::placeOf(DistrictBoard::cellOf(*run->map, id)); };
    EXPECT_EQ(place(1), glm::vec2(0));
    EXPECT_NEAR(place(2).x, 352.9f, 0.1f);
    EXPECT_NEAR(place(2).y, -188.2f, 0.1f);
    EXPECT_NEAR(place(5).y, 188.2f, 0.1f);
    // District 1 lies at the origin, so the middle between both is half of the second place.
    auto middle = DistrictBoard::between(DistrictBoard::cellOf(*run->map, 1), DistrictBoard::cellOf(*run->map, 2));
    EXPECT_NEAR(glm::distance(DistrictBoard::placeOf(middle), place(2) * 0.5f), 0, 0.01f);
}

TEST(DistrictBoard, ExploringSharesTheCoinsAndNeverLosesGround) {
    auto run = square(4); // 14 districts count
    run->map->mapCoin = 35;
    run->map->districtDict[2].type = boss;
    run->map->districtDict[3].type = bosszone;
    run->map->districtDict[5].type = chest;
    BossZone zone;
    zone.bossZoneDistrictList = {2, 3};
    zone.bossHpDivideList = {1};
    zone.currentBossDistrictId = 2;
    run->map->bossZoneList.push_back(zone);
    EXPECT_EQ(DistrictBoard::explore(*run), 0); // the start counts for nothing
    run->currentDistrictId = 5;
    // Start and end don't count, so 35 coins on 14 districts are 2.5 each. One district of 14 is 7
    // percent, and exploring it again brings nothing.
    EXPECT_EQ(DistrictBoard::explore(*run), 2); // 2.5 goes to the even neighbour
    EXPECT_EQ(DistrictBoard::explore(*run), 0);
    EXPECT_EQ(run->map->exploration, 7);
    run->currentDistrictId = 3;
    DistrictBoard::explore(*run);
    EXPECT_EQ(run->exploratedDistrictIdList, (std::vector{1, 5, 3, 2})); // the whole zone at once
    EXPECT_EQ(run->map->exploration, 7);                                 // but it counts when the boss is dead

    using enum DistrictIconType;
    auto fog = DistrictBoard::fogOf(*run);
    // An explored chest is shown open, and 4 is seen because it borders on 3. District 12 touches
    // nothing explored and stays dark.
    EXPECT_EQ(fog.icons[5], Chest_Open);
    EXPECT_EQ(fog.icons[4], Normal);
    EXPECT_EQ(fog.icons[12], Null);
    EXPECT_FALSE(fog.lit.contains(12));

    // While the boss is sought, its zone hides the ordinary neighbour 4. District 2 can be
    // explored again, but not 3, where the party looked last.
    run->map->bossZoneList[0].guessBossFailCount = 1; // it has fled, and the party looks for it
    run->map->bossZoneList[0].previousGuessDistrictId = 3;
    fog = DistrictBoard::fogOf(*run);
    EXPECT_EQ(fog.icons[2], BossZone);
    EXPECT_EQ(fog.icons[4], Null);
    EXPECT_TRUE(fog.lit.contains(2) && fog.lit.contains(3) && !fog.lit.contains(4));
    EXPECT_TRUE(DistrictBoard::explores(*run, run->map->districtDict[2]));
    EXPECT_FALSE(DistrictBoard::explores(*run, run->map->districtDict[3]));

    run->map->bossZoneList[0].bossGetKilledCount = 1;
    DistrictBoard::explore(*run);
    // With the boss dead its two districts count too: 3 of 14 are 21 percent.
    EXPECT_EQ(run->map->exploration, 21);
}

TEST_F(MapScene, ThePartyWalksThroughTheFogToTheEnd) {
    run->map->districtDict[3].ground_image = "A01_wood";
    run->map->districtDict[6].ground_image = "A01_rock";
    run->map->districtDict[6].type = chest;
    run->map->districtDict[7].type = battle_1;
    enter();
    ASSERT_FALSE(HasFatalFailure());
    shot("board-start");
    EXPECT_TRUE(map->districtNode(2)->isLit());
    EXPECT_FALSE(map->districtNode(3)->isLit());
    walkTo(2);
    EXPECT_EQ(run->currentDistrictId, 2);
    EXPECT_TRUE(map->districtNode(3)->isLit());
    tap(3);
    world.run(0.2);
    EXPECT_TRUE(map->isMoving());
    shot("board-walk");
    // A click during a walk must not change its destination, so the party still arrives at 3.
    map->onDistrictNodeBtnClick(*map->districtNode(1)); // too late
    EXPECT_TRUE(world.runUntil([&] { return !map->isMoving(); }, 20));
    EXPECT_EQ(run->currentDistrictId, 3);
    world.run(1);
    shot("board");
    // The board moves beneath the party, so the district it stands on ends up in the middle.
    EXPECT_EQ(glm::vec2(map->districtNode(3)->object().worldPosition()), glm::vec2(0));
}

TEST_F(MapScene, TheMapIsLeftOnlyWhenTheServerKnowsIt) {
    exploreAll(*run);
    enter();
    ASSERT_FALSE(HasFatalFailure());
    std::string left;
    world.service<Scenes>().unloading.add([&](auto& name) { left = name; });
    // With everything explored the party walks straight to the end, where both refusals await it.
    // The message appears, and even after a further wait no scene may have been unloaded.
    server->next({.errorCode = "2000"});
    server->next({.errorCode = "2000"});
    walkTo(16);
    EXPECT_TRUE(world.runUntil([&] { return world.shows("GeneralPopup/okButton"); }, 20));
    world.run(8);
    EXPECT_EQ(left, "");
}

TEST_F(MapScene, TheHeroesFeelWhatLiesOnTheirWay) {
    enterStage(1);
    ASSERT_FALSE(HasFatalFailure());
    auto& here = *run->getCurrentDistrict();
    // The wound is set before the scene is loaded and lies next to the party, so a single walk
    // reaches it. Dialogs are skipped because they would interrupt that walk.
    District& wound = *run->map->GetDistrict(here.neighbourDistrictId.front());
    wound.type = hp_minus;
    wound.hpChangedPercentage = -0.5f;
    run->skipped_dialog = true;
    auto& hero = *run->leaderHero();
    auto whole = hero.currentHp();
    load();
    ASSERT_FALSE(HasFatalFailure());
    EXPECT_EQ(world.text("hud/hpValueLabel"), fmt::format("{0}/{0}", whole));
    walkTo(wound.districtId);
    world.run(2);
    EXPECT_LT(hero.currentHp(), whole);
    EXPECT_EQ(world.text("hud/hpValueLabel"), fmt::format("{}/{}", hero.currentHp(), whole));
    world.tap("hud/heroInfoContainerList[0]/HeroInfoNode/button");
    world.run(1);
    EXPECT_NE(world.text("hud/activeSkillDescLabel"), "");
    shot("board-heroes");
    world.press(Key::Back); // closes what is told of the skill
    world.run(1);

    world.press(Key::Back);
    world.run(1);
    world.tap("PausePopup/continueButton");
    world.run(1);
    EXPECT_TRUE(map->mapCamera->takesTouches);
    std::string left;
    world.service<Scenes>().unloading.add([&](auto& name) { left = name; });
    world.tap("hud/menuButton");
    world.run(1);
    world.tap("PausePopup/quitButton");
    world.run(1);
    world.tap("GameQuitPopup/rightButton");
    EXPECT_TRUE(world.runUntil([&] { return !left.empty(); }, 20));
    // Quitting must reach the server as well, or the next launch would offer to continue the
    // mission.
    change([](Account& account) { EXPECT_FALSE(account.mission.running); });
}

TEST_F(MapScene, ABattleIsThatOfItsDistrict) {
    enterStage(1);
    ASSERT_FALSE(HasFatalFailure());
    run->skipped_dialog = true;
    load();
    ASSERT_FALSE(HasFatalFailure());
    tap(2);
    ASSERT_TRUE(world.runUntil(
        [&] {
            auto* scene = world.service<Scenes>().root();
            auto* game = scene ? scene->componentBelow<GameController>() : nullptr;
            return game && game->canPause();
        },
        60));
    EXPECT_EQ(run->currentDistrictId, 2);
    EXPECT_EQ(run->currentBattle(), 1);
}

TEST_F(MapScene, ThePartyWalksByItself) {
    enterStage(1);
    ASSERT_FALSE(HasFatalFailure());
    run->skipped_dialog = true;
    // With all districts between start and end vacant, no battle or chest can stop the party, and
    // only the toggle and the pause decide.
    for (auto& [id, district] : run->map->districtDict)
        if (district.type != District::DistrictType::start && district.type != District::DistrictType::end)
            district.type = vacant;
    load();
    ASSERT_FALSE(HasFatalFailure());
    auto explored = [&] { return run->exploratedDistrictIdList.size(); };
    auto before = explored();
    world.tap("hud/autoWalkToggle");
    ASSERT_TRUE(map->isMoving());
    // Switched off during the first walk, which is still finished: exactly one district is added,
    // and no second walk follows.
    world.tap("hud/autoWalkToggle");
    world.run(10);
    EXPECT_EQ(explored(), before + 1) << "the walk that had begun was the last";

    world.tap("hud/autoWalkToggle");
    ASSERT_TRUE(map->isMoving());
    world.tap("hud/menuButton");
    world.run(10);
    EXPECT_EQ(explored(), before + 1) << "nobody arrives during a pause";
    world.tap("PausePopup/continueButton");
    std::string left;
    world.service<Scenes>().unloading.add([&](auto& name) { left = name; });
    // After the pause the party goes on without another touch until the map is left, and by then
    // it has explored everything, not just the shortest way.
    EXPECT_TRUE(world.runUntil([&] { return !left.empty(); }, 60));
    EXPECT_EQ(run->map->exploration, 100);
    EXPECT_TRUE(run->usedAutoMode);
}
