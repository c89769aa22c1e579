/*
 * Plays the game in a test through touches, keys and text, one deed at a time. playUntil asks act
 * again and again, and act looks for the first thing that calls for an answer: a queued dialog,
 * the guide's finger, a popup, the profile form, a summon, then a die to roll. Deeds go through
 * does, which keeps their name in `doing` and tells `before`. When there is nothing to do, the
 * world runs on a little and he looks again.
 */
#pragma once
#include "engine/draw/Camera.h"
#include "engine/input/TestWorld.h"
#include "game/battle/flow/GameController.h"
#include "game/battle/view/BattleView.h"
#include "game/ui/DialogPopup.h"
#include "game/ui/PopupZManager.h"
#include "game/ui/guide/GuideView.h"

#include <random>

// Somebody new to the game. He reads what is said, does what the finger shows, presses a popup's main button, fills in
// his profile, and rolls any die when a battle leaves him the choice. He knows nothing else.
//
//     FingerPlayer player(world);
//     EXPECT_TRUE(player.playUntil([&] { return world.shows("LobbyLayer"); })) << player.doing;
class FingerPlayer {
public:
    explicit FingerPlayer(TestWorld& world) : _world(world) {}
    std::function<void(const std::string&)> before = [](auto&) {}; // he does this: for pictures
    std::mt19937* restless = nullptr;                              // he also taps around, as this says
    // Counted down by follow, so later drags are whole again.
    int slips = 0;                                                 // so many drags he ends half-way
    std::string doing;                                             // the latest

    bool playUntil(const std::function<bool()>& holds, double longest = 300) {
        double end = _world.clock.unscaled() + longest;
        // An idle turn has to run the world, or the clock would stand still and the limit never be
        // reached.
        while (!holds() && _world.clock.unscaled() < end)
            if (!act()) {
                if (restless) tapAnywhere();
                _world.run(0.25);
            }
        return holds();
    }

private:
    using Way = std::vector<glm::vec2>; // pixels

    bool act() {
        if (!_world.service<Input>().takesTouches()) return false;
        if (PopupQueueController::GetInstance().getCurrentPopup()) return tap("DialogPopup/tapArea");
        if (Way way = shownWay(); !way.empty()) return follow(std::move(way));
        if (PopupZManager::getLatestPopup()) {
            // The first that shows wins, so the order is one of preference. If none of them shows,
            // act doesn't reach for what lies beneath the popup.
            for (auto* button : {"okButton", "rightButton", "centerBtn", "confirmButton", "HeroDetailPopup/backBtn",
                                 "returnButton", "WebviewPopup/btnClose", "SpecialOfferPopup/closeButton"})
                if (_world.shows(button)) return tap(button);
            return _world.shows("HeroFirstTimeAppearPopup") && tap("HeroFirstTimeAppearPopup/touchPanel");
        }
        if (_world.shows("CreateUserLayer/confirmBtn")) return fillInProfile();
        for (auto* button :
             {"GachaLayer/backBtn", "GachaLayer/gachaButton", "UI_RewardChallengeCell/button"}) // a summon says "tap"
            if (_world.shows(button)) return tap(button);
        return rollAnyDie();
    }

    void does(std::string deed) {
        doing = std::move(deed);
        before(doing);
        // One draw in eight sends a stray tap before the deed, which can change the screen. That
        // is why tap and fillInProfile look again after calling does.
        if (restless && (*restless)() % 8 == 0) tapAnywhere();
    }
    void tapAnywhere() {
        // Callers make sure that restless is set. With a popup open, an odd draw presses Back
        // instead of tapping.
        if (PopupZManager::getLatestPopup() && (*restless)() % 2) return _world.press(Key::Back); // a form, it may be
        auto& screen = _world.service<Screen>();
        std::uniform_real_distribution<float> part(0, 1);
        glm::vec2 place(part(*restless), part(*restless));
        auto& input = _world.service<Input>();
        input.touchDown(0, place * glm::vec2(screen.width, screen.height));
        _world.step();
        input.touchUp(0, place * glm::vec2(screen.width, screen.height));
        _world.step();
    }
    bool tap(const char* path) {
        does(path);
        if (_world.shows(path)) _world.tap(path);
        _world.run(0.4);
        return true;
    }
    void touch(const Way& way) {
        auto& input = _world.service<Input>();
        input.touchDown(0, way.front());
        _world.step();
        // One frame for each point, so a longer way makes a slower drag. The way must not be
        // empty.
        for (auto& pixel : way) {
            input.touchMove(0, pixel);
            _world.step();
        }
        input.touchUp(0, way.back());
        _world.run(0.5);
    }

    // A finger that moves comes back to its beginning again and again; one that rests shows where to tap.
    Way shownWay() {
        constexpr double longEnough = 5, rest = 1;
        constexpr float jump = 30;
        Ref<GuideView> guide(_world.root().componentBelow<GuideView>());
        auto shows = [&] { return guide && guide->object().active() && guide->pointer->object().active(); };
        Way way;
        bool fromStart = false;
        double still = 0;
        for (double time = 0; time < longEnough && shows(); time += World::defaultFrame) {
            glm::vec2 now(UIRoot::GetInstance().camera().worldToScreen(guide->pointer->object().worldPosition()));
            // A leap of more than 30 pixels in one frame is the finger's return to its beginning.
            // The first one throws away the part seen so far, which may have started half-way; the
            // second completes a whole round, which is returned.
            if (!way.empty() && glm::distance(now, way.back()) > jump) {
                if (fromStart) return way;
                fromStart = true;
                way.clear();
            }
            still = !way.empty() && now == way.back() ? still + World::defaultFrame : 0;
            if (still > rest) break;
            way.push_back(now);
            _world.step();
        }
        if (!shows()) return {};
        // Reached when the finger rested for more than a second or when five seconds showed no
        // whole round: the last place seen is tapped.
        return {way.back()};
    }
    bool follow(Way way) {
        does(way.size() > 1 ? "follows the finger" : "taps where the finger is");
        if (way.size() > 1 && slips > 0) {
            --slips;
            way.resize(way.size() / 3);
        }
        constexpr std::size_t faster = 3; // than he was shown: the clock runs
        Way quick;
        // Of 12 points, numbers 0, 3, 6 and 9 are kept; the last is added after the loop so that
        // the drag reaches the end of the way.
        for (std::size_t i = 0; i < way.size(); i += faster) quick.push_back(way[i]);
        quick.push_back(way.back());
        touch(quick);
        return true;
    }

    bool fillInProfile() {
        does("fills in his profile");
        if (PopupZManager::getLatestPopup()) return true; // he was too quick
        _world.type("inputName", "Nora");
        _world.tap("Gemini");
        _world.tap("CreateUserLayer/confirmBtn");
        _world.run(1);
        return true;
    }

    bool rollAnyDie() {
        Ref<GameController> game(_world.root().componentBelow<GameController>());
        auto* view = game ? game->object().componentBelow<BattleView>() : nullptr;
        if (!view || view->isPanned() || !game->canPause() || !game->input().acceptsInput()) return false;
        auto dice = game->board().activeDices();
        for (std::size_t n = 0; n < dice.size(); ++n)
            for (std::size_t i = 0; i < Direction::sides.size(); ++i) {
                // Both indices start further on with each roll and wrap around, so a free move is
                // found if there is one. With one roll made and four dice, die 3 and side 1 come
                // first.
                Direction side = Direction::sides[(i + _rolls) % Direction::sides.size()]; // not always the same
                IntVector2 from = dice[(n + _rolls * 3) % dice.size()].coordinate, to = from + side.vector();
                if (!game->board().checkIfGridFree(to)) continue;
                auto pixel = [&](IntVector2 cell) {
                    return glm::vec2(
                        UIRoot::GetInstance().camera().worldToScreen(view->ui().fromBoardToUI({cell.x, 0.2f, cell.z})));
                };
                ++_rolls;
                does("rolls a die");
                touch({pixel(from), glm::mix(pixel(from), pixel(to), 0.5f), pixel(to)});
                return true;
            }
        return false;
    }

    TestWorld& _world;
    std::size_t _rolls = 0;
};
