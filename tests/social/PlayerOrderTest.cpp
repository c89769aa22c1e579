/*
 * Checks which players playersOf lists and in what order, and what infoOf writes beside a hero for
 * a sort mode. Five invented players serve both. A Player is one line of a table that turns itself
 * into the UserFriend which the game works with.
 */
#include "game/features/social/PlayerOrder.h"

#include "engine/scene/World.h"

#include <gtest/gtest.h>

namespace {
struct Player {
    const char* name;
    FriendStatus status;
    int level, seen;
    Element::Type element = Element::Other; // Other: he lends no hero
    int heroLevel = 0, hp = 0, userHeroId = 0;
    // Not explicit, so that the players can stand directly in the braces of a UserFriendList.
    operator std::shared_ptr<const UserFriend>() const {
        auto made = std::make_shared<UserFriend>();
        made->userName = name;
        made->friendStatus = status;
        made->userLevel = level;
        made->lastActiveTs = seen;
        // The hero stays null here, and sorting and infoOf have to manage without him.
        if (element == Element::Other) return made;
        auto data = std::make_shared<HeroData>();
        data->real_element = element;
        // One value for all three, counted from 1 where the enum counts from 0. For Wood it is 3,
        // which makes the heroId below 43, the text expected for SortMode::ID.
        data->element = data->display_id = data->type = static_cast<int>(element) + 1;
        auto hero = std::make_shared<UserHero>();
        hero->heroData = data;
        hero->heroId = 40 + data->element;
        hero->level = heroLevel;
        hero->hp = hp;
        hero->userHeroId = userHeroId;
        made->userHero = hero;
        return made;
    }
};
using enum FriendStatus;
} // namespace

TEST(PlayerOrder, WhoIsListedAndInWhichOrder) {
    World world;
    UserFriendList players{Player{"fire", Friend, 5, 100, Element::Fire, 3, 900, 7}, Player{"none", Friend, 9, 400},
                           Player{"asks", Being_invited, 5, 300, Element::Water, 3, 700, 8},
                           Player{"wood", Friend, 5, 200, Element::Wood, 8, 500, 9},
                           Player{"newer", Friend, 2, 50, Element::Fire, 3, 900, 12}};
    constexpr int all = ElementMask::ALL_ELEMENTS;
    struct {
        // Empty means that players of every status are listed.
        std::optional<FriendStatus> status;
        FilterSetting filter;
        std::string names;
    } cases[] = {{{}, {all, SortMode::None}, "fire none asks wood newer"},
                 {Friend, {all, SortMode::None}, "fire none wood newer"},
                 {Being_invited, {all, SortMode::Level}, "asks"},
                 {Invited, {all, SortMode::Level}, ""},
                 {{}, {ElementMask::Fire | ElementMask::Water, SortMode::None}, "fire none asks newer"},
                 {{}, {all, SortMode::Level}, "wood newer fire asks none"},
                 {{}, {all, SortMode::HP}, "newer fire asks wood none"},
                 {{}, {all, SortMode::Order}, "newer wood asks fire none"},
                 {{}, {all, SortMode::User_Level}, "none fire asks wood newer"},
                 {{}, {all, SortMode::User_LastPlay}, "none asks wood fire newer"}};
    for (auto& [status, filter, names] : cases) {
        std::string listed;
        for (auto& player : playersOf(players, status, filter))
            listed += (listed.empty() ? "" : " ") + player->userName;
        EXPECT_EQ(listed, names) << enumName(filter.sortMode);
    }

    // For "wood", the fourth player. The modes that sort by the player himself have nothing to say
    // about his hero and give an empty text.
    std::pair<SortMode, std::string> infos[] = {{SortMode::Level, "[[common_level]] 8"},
                                                {SortMode::HP, "500"},
                                                {SortMode::ID, "43"},
                                                {SortMode::Type, "[[common_filter_wood]]"},
                                                {SortMode::CriticalRate, "0%"},
                                                {SortMode::User_Level, ""},
                                                {SortMode::Skill, ""}};
    for (auto& [mode, text] : infos) EXPECT_EQ(infoOf(*players[3], mode), text);
    EXPECT_EQ(infoOf(*players[1], SortMode::Level), "") << "he has no hero";
}
