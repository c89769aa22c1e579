#include "game/features/roster/HeroInventoryLayer.h"
#include "game/heroes/HeroDetail.h"
#include "game/ui/PopupZManager.h"
#include "tests/PlayerTest.h"

struct Roster : PlayerTest {};

TEST_F(Roster, Pictures) {
    open("HeroInventoryLayer", HeroInventoryLayer::HeroInventoryLayerInfo());
    shot("inventory");
    world.tap("filterButton");
    world.run(1);
    shot("filter");
    world.tap("confirmBtn");
    world.run(1);
    HeroOptionPopupController::Show((*UserHeroList::current())[0]);
    world.run(2);
    shot("options");
    world.tap("tabs[2]");
    world.run(0.5);
    shot("obtain");
    world.press(Key::Back);
    world.run(1);
    EXPECT_FALSE(PopupZManager::getLatestPopup());
    ShowHeroDetail(UserHero::CreateDummyHero(21, 1, 0));
    world.run(2);
    shot("detail");
    world.press(Key::Back);
    world.run(1);
    open("TeamEditLayer");
    shot("teams");
    open("HeroDictionaryLayer");
    shot("dictionary");
    open("ItemInventoryLayer");
    shot("bag");
    world.tap("tabs[2]");
    world.run(0.5);
    shot("stones");
}
