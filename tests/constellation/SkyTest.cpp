/*
 * Plays the constellation screens from the list to the reward against the test server, by tapping,
 * dragging and letting time pass. The fixture fixes the clock and opens the sky. Most tests then
 * call learn to get past the lessons, and many use gather to start an extraction. The game's view
 * of it is Extraction::running(), the server's is account.extraction, and agree compares the two.
 * Two ways of passing time must be kept apart: later moves the clock by minutes or hours,
 * world.run lets the game play on and notice it.
 */
#include "engine/text/TextStore.h"
#include "game/core/DateTimeHelper.h"
#include "game/core/UserDefaultZManager.h"
#include "game/features/constellation/ConstellationLayer.h"
#include "game/features/constellation/ExtractOptionsPopupController.h"
#include "game/features/constellation/ExtractionLayer.h"
#include "game/features/constellation/FriendExtractLayer.h"
#include "game/features/constellation/SelectConstellationLayer.h"
#include "game/features/constellation/UI_ConstellationExtractDetail.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/Tuto_Data.h"
#include "game/model/User.h"
#include "game/net/AnswerOrder.h"
#include "tests/PlayerTest.h"

#include <gtest/gtest.h>

namespace {
using namespace std::chrono_literals;
// Bits of tutor_step, added with |= so that other steps already taken stay set.
constexpr int bothLessons = Tuto_Step::Finished_STAR_EXTRACTION_SINGLE | Tuto_Step::Finished_STAR_EXTRACTION_GROUP;

struct SkyTest : PlayerTest {
    SkyTest() {                                   // the stage that opens the sky is won
        constexpr std::int64_t calm = 1999997820; // the same stars in every run, and none of them fades soon
        // The distance from now is what later needs. It comes before the restart, so that the game
        // starts at the fixed time.
        later(std::chrono::seconds(calm - DateTimeHelper::getCurrentTimeStamp()));
        change([](Account& account) { account.wins[3] = 1; });
        restart();
    }
    // A tap that fails is noted with its path and the test goes on, so the first failure in a run
    // is usually the one to look at. The wait leaves time for animations and answers.
    void press(std::string_view path, double wait = 1.5) {
        EXPECT_TRUE(world.tap(path)) << path;
        world.run(wait);
    }
    void show(const char* screen, const Dict& values = {}) {
        LobbySceneController::GetInstance().open(screen, values);
        world.run(4);
    }
    void learn() { // both lessons
        change([](Account& account) { account.tutor_step |= bothLessons; });
        restart();
    }
    // The screen has to be open, as the result of find is dereferenced at once.
    template <class Screen> Screen& screen() { return *world.find<Screen>(); }
    SelectConstellationLayer& sky() { return screen<SelectConstellationLayer>(); }
    // From parts of the view, 0 to 1, to the pixels that Input takes.
    glm::vec2 pixels(glm::vec2 viewport) {
        auto& screen = world.service<Screen>();
        return viewport * glm::vec2(screen.width, screen.height);
    }
    // The sky turns for as long as the finger is held away from its start, so both the way and the
    // seconds decide how far it gets. The finger starts at 0.5, 0.55: a way of 0, 0.45 ends at the
    // upper edge. The last two seconds let the sky coast and snap to a star.
    void drag(glm::vec2 way, double seconds) { // in parts of the view
        auto& input = world.service<Input>();
        glm::vec2 from(0.5f, 0.55f);
        input.touchDown(1, pixels(from));
        world.run(0.05);
        input.touchMove(1, pixels(from + way));
        world.run(seconds);
        input.touchUp(1, pixels(from + way));
        world.run(2);
    }
    void tapStar(const UI_ConstellationStarNode* star) {
        if (!star) throw std::runtime_error("there is no such star");
        auto& input = world.service<Input>();
        auto at = sky().inputController().viewportOf({star->starData()->x, star->starData()->y});
        // A star out of view has no place to tap. ASSERT_TRUE leaves just this helper, so the
        // calling test goes on with the failure noted.
        ASSERT_TRUE(at);
        input.touchDown(1, pixels(*at));
        world.run(0.05);
        input.touchUp(1, pixels(*at));
        world.run(1.5);
    }
    const UI_ConstellationStarNode* firstStar() { return sky().stars().front(); }
    // Goes from the list to the star at -8, 18 and starts its extraction, ending on the sky. The
    // box is ticked at first, so it is pressed to gather alone. The lessons have to be over, and
    // nothing else may be running. The star is found there because the fixture fixes the time.
    void gather(bool shared) {
        show("ConstellationLayer");
        press("UI_ConstellationNode", 5);
        tapStar(sky().FindStar({-8, 18}));
        if (!shared) press("starDetail/checkBox", 0.3);
        press("extractButton");
        press("GeneralPopup/rightButton", 3);
    }
    void agree() override { // on the running extraction, too
        PlayerTest::agree();
        change([](Account& account) {
            // 0 stands for no extraction on either side, so one that only the game or only the
            // server knows of fails as well.
            auto running = Extraction::running();
            EXPECT_EQ(running ? running->user_star_extract_id : 0, account.extraction ? account.extraction->id : 0);
        });
    }
    int count(int item) {
        int owned = 0;
        // Nothing is changed here: change is the way to the server's account, and the number is
        // copied out of it.
        change([&](Account& account) { owned = account.items[item]; });
        return owned;
    }
};
} // namespace

TEST_F(SkyTest, ANewcomerGetsThroughBothLessons) {
    show("ConstellationLayer");
    shot("lesson_1_list");
    EXPECT_EQ(world.text("nextStepLabel"), localised("[[star_step_open]]"));
    press("UI_ConstellationNode", 5);
    shot("lesson_2_sky");
    EXPECT_EQ(world.text("nextStepLabel"), localised("[[star_step_find]]"));
    EXPECT_TRUE(world.shows("UI_ConstellationStarTracer"));
    drag({0.4f, 0.22f}, 1.7); // up to the right, where the pointer shows
    shot("lesson_3_turned");
    // The drag may already have snapped to a star. A tap is needed just when it hasn't.
    if (!sky().TargetStar()) tapStar(firstStar());
    ASSERT_TRUE(sky().TargetStar());
    shot("lesson_4_star");
    press("determineButton");
    press("GeneralPopup/rightButton", 3);
    EXPECT_EQ(world.text("nextStepLabel"), localised("[[star_step_gather]]"));
    press("extractButton");
    press("GeneralPopup/rightButton", 3);
    shot("lesson_5_gathering");
    press("progressButton", 4);
    shot("lesson_6_extraction");
    EXPECT_FALSE(world.tap("stopExtractButton")) << "there is nothing to give up";
    press("instantExtractButton");
    press("GeneralPopup/rightButton", 4);
    shot("lesson_7_reward");
    press("GeneralImagePopup/okButton", 5);
    EXPECT_EQ(Extraction::lesson(), Extraction::Lesson::Together);

    shot("lesson_8_list");
    press("UI_ConstellationNode", 4);
    shot("lesson_9_friends");
    press("requestButton", 4);
    shot("lesson_10_together");
    press("instantExtractButton"); // or the other: both cost nothing
    press("GeneralPopup/rightButton", 4);
    press("GeneralImagePopup/okButton", 5);
    shot("lesson_11_list");
    EXPECT_EQ(Extraction::lesson(), Extraction::Lesson::Done);
    EXPECT_EQ(screen<ConstellationLayer>().ConstellationNodeList().size(), 2);
    // The finished lessons must also come back from the server, not just live on in the running
    // game.
    restart();
    EXPECT_EQ(Extraction::lesson(), Extraction::Lesson::Done);
    EXPECT_EQ(count(200001), 5);
    EXPECT_EQ(count(200006), 5);
}

TEST_F(SkyTest, WhoHelpsAFriendFirstStillLearns) {
    show("FriendExtractLayer", {{"tabIdx", 1}});
    press("requestButton", 4);
    // Remembered because the first lesson is played while this extraction goes on. At the end the
    // same id must be the running one again.
    int friends = Extraction::running()->user_star_extract_id;
    show("ConstellationLayer");
    press("UI_ConstellationNode", 5);
    sky().inputController().SnapTo(firstStar()->starData()->starId);
    // Turning to a star takes half a second, so after 0.3 the sky is still on its way and the
    // button mustn't react yet.
    world.run(0.3);
    EXPECT_FALSE(world.tap("extractButton")) << "a quick second tap was meant for the star";
    world.run(2);
    press("extractButton");
    press("GeneralPopup/rightButton", 3);
    press("progressButton", 4);
    press("instantExtractButton");
    press("GeneralPopup/rightButton", 4);
    press("GeneralImagePopup/okButton", 5);
    EXPECT_EQ(Extraction::lesson(), Extraction::Lesson::Together);
    press("UI_ConstellationNode", 4);
    press("requestButton", 4);
    press("instantExtractButton");
    press("GeneralPopup/rightButton", 4);
    press("GeneralImagePopup/okButton", 5);
    ASSERT_TRUE(Extraction::running());
    EXPECT_EQ(Extraction::running()->user_star_extract_id, friends) << "which went on meanwhile";
}

TEST_F(SkyTest, AStarIsFoundLookedAtAndGatheredWithAFriend) {
    learn();
    show("ConstellationLayer");
    shot("list");
    press("UI_ConstellationNode", 5);
    shot("sky");
    press("coordinateBtn");
    // With x alone the popup has to stay open. It closes when y is given, too.
    world.type("CoordinatePopup/xInput", "-8");
    press("CoordinatePopup/rightButton");
    EXPECT_TRUE(world.shows("CoordinatePopup")) << "half a place is none";
    world.type("CoordinatePopup/yInput", "18");
    press("CoordinatePopup/rightButton");
    EXPECT_EQ(sky().TargetStar(), sky().FindStar({-8, 18}));
    shot("sky_star");
    int credit = User::current()->credit;
    press("determineButton");
    press("GeneralPopup/rightButton", 3);
    shot("sky_known");
    EXPECT_LT(User::current()->credit, credit);
    EXPECT_TRUE(sky().TargetStar()->starData()->isDetermined());
    press("extractButton");
    press("GeneralPopup/rightButton", 3);
    shot("sky_gathering");
    ASSERT_TRUE(Extraction::running());

    press("progressButton", 4);
    EXPECT_TRUE(world.shows("miners[0]"));
    EXPECT_FALSE(world.shows("miners[1]"));
    shot("extraction");
    press("inviteButtonList[0]", 3);
    shot("invitation");
    // One press uses up both refusals, for the request and for its repeat. calmDown returns how
    // many are left, hence the 0.
    server->next({.errorCode = "2000"}), server->next({.errorCode = "2000"});
    press("inviteBtn", 4);
    EXPECT_EQ(server->calmDown(), 0) << "refused, and refused again";
    answerPopups();
    press("inviteButtonList[0]", 3);
    press("inviteBtn", 2);
    EXPECT_FALSE(world.tap("inviteBtn")) << "everybody is asked";
    // Back closes the invitation, so that it is built anew with the friends who can still be
    // asked.
    world.press(Key::Back);
    world.run(1);
    press("inviteButtonList[0]", 3);
    EXPECT_FALSE(world.shows("UI_FriendListNode")) << "nobody is asked twice";
    world.press(Key::Back);
    world.run(1);

    // Kept for comparison: a friend who joins brings the end nearer. The player himself stays
    // first in the list.
    auto end = Extraction::running()->end_ts;
    later(2min);
    world.run(4);
    EXPECT_TRUE(world.shows("miners[1]")) << "somebody has come";
    EXPECT_LT(Extraction::running()->end_ts, end);
    EXPECT_EQ(Extraction::running()->user_list.front().accountId, User::current()->account_id);
    world.run(1);
    shot("extraction_friends");

    // The game is closed; the player comes back when it is over.
    auto reward = Extraction::running()->star.starReward;
    // Longer than the extraction takes, so it ends while the game isn't running.
    later(4h);
    restart();
    show("ConstellationLayer");
    shot("result");
    ASSERT_TRUE(world.shows("GeneralImagePopup"));
    press("GeneralImagePopup/okButton");
    // Having been confirmed once, the result must not come again on either screen, nor after the
    // next restart.
    for (auto* screen : {"ExtractionLayer", "ConstellationLayer"}) {
        show(screen);
        EXPECT_FALSE(world.shows("GeneralImagePopup")) << "he has heard of it";
    }
    restart();
    show("ConstellationLayer");
    EXPECT_FALSE(world.shows("GeneralImagePopup"));
}

TEST_F(SkyTest, AResultIsToldWhereThePlayerIs) {
    learn();
    gather(false);
    shot("waiting");
    later(4h);
    world.run(6);
    EXPECT_TRUE(world.shows("GeneralImagePopup")) << "on the sky";
    press("GeneralImagePopup/okButton", 3);
    EXPECT_FALSE(Extraction::running());
    EXPECT_FALSE(world.shows("extractMarker"));

    // The second gathering needs power, too. The restart brings the changed account into the game.
    change([](Account& account) { account.power = 10; });
    restart();
    gather(false);
    show("ExtractionLayer");
    // The server carries out the request but its answer doesn't arrive. The game can't show a
    // result it hasn't got, and the server mustn't take it for told: after the restart it has to
    // appear.
    server->next({.loseReply = true}), server->next({.loseReply = true}); // which the server has told then
    later(4h);
    world.run(14);
    server->calmDown();
    EXPECT_FALSE(world.shows("GeneralImagePopup"));
    restart();
    show("ExtractionLayer");
    press("GeneralImagePopup/okButton", 5);
    EXPECT_TRUE(world.shows("ConstellationLayer")) << "where the next star is";
}

TEST_F(SkyTest, OnlyTheGatheredStarCanBeFinishedOrGivenUp) {
    learn();
    gather(false);
    EXPECT_TRUE(world.shows("starDetail/stopExtractButton"));
    const UI_ConstellationStarNode* other = nullptr;
    // Takes the last star in view that isn't the gathered one. If there is none, other stays null
    // and tapStar throws.
    for (auto& star : sky().stars())
        if (star != sky().TargetStar() &&
            sky().inputController().viewportOf({star->starData()->x, star->starData()->y}))
            other = star;
    tapStar(other);
    shot("otherStar");
    EXPECT_EQ(sky().TargetStar(), other);
    EXPECT_TRUE(world.shows("starDetail/progressButton"));
    EXPECT_TRUE(world.shows("starDetail/otherGathered"));
    EXPECT_FALSE(world.shows("starDetail/stopExtractButton"));
}

TEST_F(SkyTest, AStarThatEndsWhileThePlayerHesitatesIsHis) {
    learn();
    gather(false);
    // Both questions are left open until the extraction is over and are then answered with yes.
    // The star must neither be given up nor paid for: the reward comes and the credit stays as it
    // was.
    for (auto* button : {"stopExtractButton", "instantExtractButton"}) {
        show("ExtractionLayer");
        int credit = User::current()->credit;
        press(button);
        later(4h);
        world.run(3);
        press("GeneralPopup/rightButton", 4); // nothing has come above it
        shot("hesitated");
        EXPECT_FALSE(world.shows("GeneralPopup"));
        press("GeneralImagePopup/okButton", 5);
        EXPECT_EQ(User::current()->credit, credit);
        // Sets up the next round with a new star, as the one before has been collected.
        change([](Account& account) { account.power = 10; });
        restart();
        gather(false);
    }
}

TEST_F(SkyTest, RestsWhileTheServerIsAsked) {
    learn();
    show("ConstellationLayer");
    press("UI_ConstellationNode", 5);
    auto place = [this] { return sky().inputController().GetPosition(); };
    auto before = place();
    {
        // Lives until the closing brace. While it does, a drag must not move the sky; afterwards
        // the same drag must.
        LoadingCover cover;
        world.run(1);
        drag({0.3f, 0}, 0.5);
        EXPECT_EQ(place(), before);
    }
    world.run(1);
    drag({0.3f, 0}, 0.5);
    EXPECT_NE(place(), before);
}

TEST_F(SkyTest, APortalLeadsToAnotherConstellation) {
    learn();
    show("ConstellationLayer");
    press("UI_ConstellationNode", 5);
    // 2.6 seconds of dragging up reach the portal at the zenith, which asks whether to go through.
    drag({0, 0.45f}, 2.6);
    shot("portal");
    ASSERT_TRUE(world.shows("GeneralPopup"));
    press("GeneralPopup/rightButton", 5);
    shot("visit");
    EXPECT_EQ(sky().constellationId(), 2);
    EXPECT_TRUE(sky().FindStar({-1, 21}));
    EXPECT_FALSE(world.shows("startUpPanel"));
    world.press(Key::Back);
    world.run(3);
    // Back has led from the other sky to the list. Entering the first one again must show it near
    // the zenith, where the portal was, and not at its start.
    press("UI_ConstellationNode", 5);
    EXPECT_GT(sky().inputController().GetPosition().y, 80) << "he sees the first sky as he left it";
}

TEST_F(SkyTest, HelpsAFriend) {
    learn();
    show("FriendExtractLayer", {{"tabIdx", 1}});
    shot("friends");
    auto rows = world.root().componentsBelow<UI_FriendExtractRequestNode>();
    ASSERT_FALSE(rows.empty());
    for (auto* row : rows) EXPECT_LT(row->friendExtractData()->user_count, 4) << "has enough help";
    // Holds what was offered before the click. The extraction that starts is compared with it
    // below.
    auto data = rows.front()->friendExtractData();
    rows.front()->requestButton->click();
    world.run(5);
    shot("helping");
    auto running = Extraction::running();
    ASSERT_TRUE(running);
    EXPECT_EQ(running->user_list.front().userName, data->name);
    EXPECT_EQ(running->user_count, data->user_count + 1);
    EXPECT_EQ(running->star.reward_chip_rate, data->reward_chip_rate);
    // The new end was worked out when the list was made and the help begins a little later, hence
    // the 5 seconds.
    EXPECT_NEAR(static_cast<double>(running->end_ts), static_cast<double>(data->new_end_ts), 5);
    // Asks the server itself, so that a list the game still remembers can't hide a friend who is
    // offered twice.
    auto others = ask({{"i", {{"fe", Dict()}}}}).at("i").at("fe").at("list");
    for (auto& other : others.as_array()) EXPECT_NE(other.at("name"), Value(data->name)) << "has his help already";

    press("inviteButtonList[1]", 3);
    press("inviteBtn", 2);
    world.press(Key::Back);
    later(2min);
    world.run(4);
    running = Extraction::running();
    EXPECT_EQ(running->user_count, 4);
    // Places are given in the order of arrival. If user_count was 1 when he joined, he stands at
    // index 1, and friends who come later get 2 and 3.
    EXPECT_EQ(running->user_list[static_cast<std::size_t>(data->user_count)].accountId, User::current()->account_id)
        << "who comes later stands behind him";
    // One second past the end of the star itself, while its extraction is still running.
    later(std::chrono::seconds(running->star.validTo - DateTimeHelper::getCurrentTimeStamp() + 1));
    show("ConstellationLayer");
    ASSERT_TRUE(Extraction::running());
    EXPECT_TRUE(data->isDetermined() && Extraction::running()->isDetermined()) << "also when the star has faded";
}

TEST_F(SkyTest, LosesNothingWhateverHappens) {
    learn();
    everyMishap([this] {
        show("ConstellationLayer");
        world.tap("UI_ConstellationNode");
        world.run(5);
        tapStar(sky().FindStar({-8, 18}));
        for (auto* button : {"determineButton", "extractButton", "instantExtractButton"}) {
            // Taps directly and not through press: after a mishap a button may rightly be missing,
            // and press would count that as a failure.
            world.tap(button);
            world.run(1);
            world.tap("GeneralPopup/rightButton");
            world.run(3);
        }
    });
}

TEST_F(SkyTest, NorWithAFriend) {
    learn();
    everyMishap([this] {
        show("FriendExtractLayer", {{"tabIdx", 1}});
        // Here, too, a tap that finds nothing is no failure.
        world.tap("requestButton");
        world.run(5);
        world.tap("instantGroupExtractButton");
        world.run(1);
        world.tap("GeneralPopup/rightButton");
        world.run(3);
    });
}

TEST_F(SkyTest, TheExtractionInSmallFitsOtherScreens) {
    learn();
    gather(true);
    later(2min); // a friend has come
    show("ExtractionLayer");
    auto& screen = *world.find<ExtractionLayer>();
    // Spawned below another screen than the one it usually belongs to, to show that it needs
    // nothing but the extraction handed to Show.
    auto& detail = PoolHelper::Spawn<UI_ConstellationExtractDetail>(PoolType::UI, "UI_ConstellationExtractDetail",
                                                                    &screen.object());
    int over = 0;
    detail.completed.add([&] { ++over; });
    detail.Show(*Extraction::running());
    world.run(2);
    EXPECT_EQ(world.text("UI_ConstellationExtractDetail/extractCountLabel"), "2/4");
    EXPECT_TRUE(world.shows("UI_ConstellationExtractDetail/miners[1]"));
    EXPECT_FALSE(world.shows("UI_ConstellationExtractDetail/miners[2]"));
    detail.Hide();
    world.run(1);
    // Having shown the friend is enough for him to count as seen.
    EXPECT_TRUE(SeenPartners(*Extraction::running()).knowsAnybody());

    PopupZManager::ShowPopUp<ExtractOptionsPopupController>("ExtractOptionsPopup", false);
    world.run(1);
    EXPECT_EQ(world.text("ExtractOptionsPopup/instantGroupExtractCreditLabel"), "20");
    world.press(Key::Back);
    world.run(1);
    detail.Show(*Extraction::running());
    later(4h);
    world.run(0.5);
    // Once, although it was shown twice: it was hidden the first time, before the end.
    EXPECT_EQ(over, 1);
}

TEST_F(SkyTest, EachSkyHasItsOwnStarsAndTwoPortals) {
    learn();
    for (std::size_t round = 0; round < 10; ++round) {
        SCOPED_TRACE(round);
        change([](Account& account) { account.power = 10; });
        give([](Account&) {});
        show("ConstellationLayer");
        press("UI_ConstellationNode", 5);
        // Counts active objects of that name in the whole tree. An inactive object is left out
        // with all below it, so that stars and portals put away earlier don't count, but any still
        // showing from the last round would.
        auto count = [&](std::string_view name) {
            int found = 0;
            // A lambda can't call itself by name, so it is handed to itself as self.
            auto search = [&](auto& self, Object& object) -> void {
                if (!object.activeSelf()) return;
                found += object.name == name;
                for (auto& child : object.children()) self(self, *child);
            };
            search(search, world.root());
            return found;
        };
        EXPECT_EQ(count("UI_ConstellationStarNode"), sky().stars().size());
        EXPECT_EQ(count("SkyPortal"), 2);
        auto& stars = sky().stars();
        // Another star in each round, starting over when there are fewer stars than rounds.
        sky().inputController().SnapTo(stars[round % stars.size()]->starData()->starId);
        world.run(1.5);
        press("extractButton");
        press("GeneralPopup/rightButton", 3);
        press("progressButton", 4);
        // Giving up ends the extraction, so that the next round can start with none running.
        press("ExtractionLayer/stopExtractButton");
        press("GeneralPopup/rightButton", 3);
        EXPECT_FALSE(Extraction::running());
    }
}

TEST_F(SkyTest, TheSkyShowsInSmallWhoDigs) {
    learn();
    gather(true);
    world.run(1);
    // With the star out of the middle, the small display takes the place of the large one. Tapping
    // it leads back.
    drag({0, 0.3f}, 0.6); // away from the star
    shot("small");
    EXPECT_EQ(world.text("extractState/extractCountLabel"), "1/4");
    later(2min);
    world.run(3);
    EXPECT_EQ(world.text("extractState/extractCountLabel"), "2/4");

    press("extractState", 3);
    EXPECT_TRUE(world.shows("extractDetail/miners[1]"));
    EXPECT_FALSE(world.shows("extractState"));
    shot("together");
    press("moreBtn");
    shot("options");
    press("ExtractOptionsPopup/inviteButton", 2);
    EXPECT_TRUE(world.shows("ExtractInvitationPopup"));
    world.press(Key::Back);
    world.run(1);
    press("moreBtn");
    press("ExtractOptionsPopup/stopExtractButton");
    // Declined, so the extraction has to be still there for the steps that follow.
    press("GeneralPopup/leftButton");
    drag({-0.3f, 0}, 0.3);
    EXPECT_TRUE(world.shows("extractState") && !world.shows("extractDetail"));
    press("extractState", 3);
    press("moreBtn");
    press("ExtractOptionsPopup/instantGroupExtractButton");
    press("GeneralPopup/rightButton", 4);
    press("GeneralImagePopup/okButton");
    EXPECT_FALSE(Extraction::running() || world.shows("extractState") || world.shows("extractDetail"));

    for (auto [button, tab] : {std::pair{"friendsAtWork", "r2"}, {"invitations", "r1"}}) {
        // The list is opened again for the second button, as the first has led away from it.
        show("ConstellationLayer");
        press(button, 4);
        EXPECT_TRUE(world.shows(tab));
    }
}

TEST_F(SkyTest, WhoIsSurprisedByHisFriendsGetsHisStarAtOnce) {
    learn();
    gather(false);
    show("ExtractionLayer");
    // Just the server's account is changed. The game still believes that time is left and offers
    // the button, so the server has to refuse and the game has to find out about the reward.
    change([](Account& account) { account.extraction->end = account.extraction->start; }); // they have finished
    press("instantExtractButton");
    press("GeneralPopup/rightButton", 3);
    press("GeneralPopup/okButton", 4); // that isn't possible now
    EXPECT_TRUE(world.shows("GeneralImagePopup"));
    press("GeneralImagePopup/okButton", 5);
    EXPECT_TRUE(world.shows("ConstellationLayer"));
}

TEST_F(SkyTest, AQuestionAboutAStarEndsWithIt) {
    learn();
    show("ConstellationLayer");
    press("UI_ConstellationNode", 5);
    tapStar(sky().FindStar({-8, 18}));
    press("extractButton");
    ASSERT_TRUE(world.shows("GeneralPopup/rightButton"));
    // By then the star has faded. The open question must give way to the message, as a yes would
    // come too late, and the star's details must close with it.
    later(2h);
    world.run(2);
    EXPECT_EQ(world.text("GeneralPopup/textDesc"), localised("[[error_star_gone]]"));
    press("GeneralPopup/okButton");
    EXPECT_FALSE(PopupZManager::getLatestPopup() || world.shows("starDetail"));
}

TEST_F(SkyTest, WhoIsNoFriendAnyMoreStaysAway) {
    learn();
    gather(true);
    std::vector<int> coming;
    change([&](Account& account) {
        // The friends on their way, in the order in which they are kept. At least three are
        // needed, else at throws.
        for (auto& arrival : account.extraction->coming) coming.push_back(arrival.friendId);
        account.friends.erase(coming.at(0));
        // The second is invited anew, and hasn't answered yet.
        account.friends[coming.at(1)] = {2, DateTimeHelper::getCurrentTimeStamp() + 1000};
    });
    // 960 seconds, so the second friend, who was given 1000, still hasn't answered. With the first
    // one gone, the third is the one left to arrive.
    later(16min);
    restart();
    change([&](Account& account) { EXPECT_EQ(account.extraction->partners, std::vector{coming.at(2)}); });
}

// With the lessons over, a star of one's own rules out helping a friend. During them both can run,
// as WhoHelpsAFriendFirstStillLearns shows.
TEST_F(SkyTest, OneStarAtATime) {
    learn();
    gather(false);
    show("FriendExtractLayer", {{"tabIdx", 1}});
    press("requestButton", 3);
    EXPECT_EQ(world.text("GeneralPopup/textDesc"), localised("[[error_one_star]]"));
}

TEST_F(SkyTest, ALateAnswerNeitherTakesTheNewStarNorBringsTheOldOneBack) {
    learn();
    auto look = [this] { return ask({{"i", {{"es", List()}, {"se", List()}}}}); };
    auto arrives = [](const Dict& reply) {
        // Has to live while the reply is parsed, as it tells by the reply how old the news is.
        AnswerOrder::Reading reading(reply);
        ActionGetConstellationInfo().parse(reply);
    };
    // Asked before there is an extraction and read after one has started: it must not remove the
    // new one.
    Dict before = look();
    gather(false);
    ASSERT_TRUE(Extraction::running());
    Dict meanwhile = look();
    arrives(before);
    agree();
    ASSERT_TRUE(Extraction::running());
    ServerConnection::GetInstance().ask(ActionStarStopExtract(Extraction::running()->user_star_extract_id));
    world.run(1);
    // Asked while the extraction ran and read after it was stopped: it must not bring it back.
    // agree would find an id in the game where the server has none.
    arrives(meanwhile);
    agree();
}
