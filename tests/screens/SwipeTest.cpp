/*
 * Drags three lists by 200 units and checks that each goes as far as the finger, with the same
 * momentum however often the movement is told. The drag takes ten frames each time, with 1, 2, 8
 * or 24 messages a frame. Between drags the list is stopped and set back to its start, so that the
 * drags can be compared.
 */
#include "engine/ui/ScrollView.h"
#include "game/core/UserDefaultZManager.h"
#include "game/features/social/FriendRequests.h"
#include "game/hub/LobbySceneController.h"
#include "server/RichPlayer.h"
#include "tests/PlayerTest.h"

// Phones tell the finger's way once a frame or twice, a mouse up to 24 times.
TEST_F(PlayerTest, IslandsFriendsAndLettersGoAsFarAsTheFinger) {
    change([](Account& account) {
        makeRich(account);
        for (int letter = 0; letter < 20; ++letter) account.mails.push_back(account.mails.back());
        // The copies share the id of the letter they were made from, so all get new ones.
        for (auto& letter : account.mails) letter.id = account.newId();
    });
    restart();
    auto& hub = LobbySceneController::GetInstance();
    auto& input = world.service<Input>();
    for (auto [screen, way] : {std::pair("MainMissionLayer", glm::vec2(-200, 0)),
                               {"FriendListLayer", {0, 200}},
                               {"NotificationLayer", {0, 200}}}) {
        hub.open(screen);
        world.run(3);
        ScrollView* view = nullptr; // the largest
        for (auto* each : world.at(screen).componentsBelow<ScrollView>())
            if (each->active() && (!view || each->box().size().y > view->box().size().y)) view = each;
        ASSERT_TRUE(view) << screen;
        view->restrictsToPanel = false; // two islands hardly fill the screen, and beyond the last all goes slower
        auto& list = view->panel().object();
        auto* camera = world.service<Cameras>().drawing(list.layer);
        glm::vec3 middle = view->object().toWorld(glm::vec3(view->box().centre(), 0)), start = list.position();
        std::vector<float> speeds;
        for (int times : {1, 2, 8, 24}) {
            auto finger = [&](float share) {
                return glm::vec2(camera->worldToScreen(middle + glm::vec3(way * share, 0)));
            };
            input.touchDown(0, finger(0));
            world.step();
            constexpr int frames = 10;
            // With 24 messages a frame there are 240 small moves, and the world steps after each
            // 24th. The last message lies at the full distance.
            for (int told = 1; told <= frames * times; ++told) {
                input.touchMove(0, finger(static_cast<float>(told) / static_cast<float>(frames * times)));
                if (told % times == 0) world.step();
            }
            glm::vec2 moved = list.position() - start;
            EXPECT_LT(glm::distance(moved, way), 1) << screen << " moved by " << moved.x << ", " << moved.y;
            // Read before the finger lifts, while the list still follows it.
            speeds.push_back(glm::length(view->momentum()));
            input.touchUp(0, finger(1));
            world.step();
            world.run(3);
            // Stopped before it is moved back, or the remaining glide would carry it off its
            // start.
            view->stopMoving();
            view->moveBy(glm::vec2(start - list.position()));
            world.run(0.2);
        }
        // If all speeds were 0, the comparison below would pass.
        EXPECT_GT(speeds[0], 0) << screen;
        for (float speed : speeds) EXPECT_NEAR(speed, speeds[0], speeds[0] / 100) << screen;
    }
}
