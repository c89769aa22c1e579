/*
 * Checks when a theme opens and how its exploration is counted, using four stages in three themes.
 * Progress is saved through UserDefaultZManager under the stage's id as text, and ThemeHelper
 * reads it back together with the settings built from the table.
 */
#include "game/model/StageAvailability.h"

#include "ModelFixture.h"
#include "game/core/UserDefaultZManager.h"

TEST_F(ModelTest, StagesOpenAndFillUp) {
    table("tbl_map", "(map_id, theme_id, difficulty, requirement)",
          R"((1, 5, 1, NULL), (2, 6, 1, '{"map": [1, "3"], "energy": 5}'), (3, 6, 2, NULL), (4, 7, 2, NULL))");
    // The settings must be built after the table is filled, as the themes are judged by them.
    buildSettings();
    auto& progress = UserDefaultZManager::GetInstance();
    progress.Save(true, "1", FileType::MapCompletion);
    EXPECT_TRUE(ThemeHelper::checkThemeAvailable(5));
    EXPECT_FALSE(ThemeHelper::checkThemeAvailable(6)) << "stage 3 is missing, and difficulty 2 opens nothing";
    EXPECT_FALSE(ThemeHelper::checkThemeAvailable(7));
    progress.Save(true, "3", FileType::MapCompletion);
    EXPECT_TRUE(ThemeHelper::checkThemeAvailable(6));

    // A copy, because a stage is taken off the list below.
    std::vector<MapDataPtr> maps(LocalSettingData::current()->mapList.begin(),
                                 LocalSettingData::current()->mapList.end());
    progress.Save(100, "1", FileType::MapExploration);
    progress.Save(99, "2", FileType::MapExploration);
    progress.Save(1, "3", FileType::MapExploration);
    // Only stages at 100 count towards the percentage, so one of four gives 25 and one of three
    // gives 33. Being explored needs no more than a start: 99 and 1 are enough.
    EXPECT_EQ(ThemeHelper::calculateThemeExploration(maps), 25);
    EXPECT_FALSE(ThemeHelper::checkAllMapisExplored(maps));
    maps.pop_back();
    EXPECT_EQ(ThemeHelper::calculateThemeExploration(maps), 33);
    EXPECT_TRUE(ThemeHelper::checkAllMapisExplored(maps));
    EXPECT_EQ(ThemeHelper::calculateThemeExploration({}), 0);
}
