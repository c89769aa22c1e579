// Players who only tap, from home. They reach whatever the game has to show, and find home again.
#include "engine/scene/Scenes.h"
#include "engine/template/Templates.h"
#include "engine/ui/TouchArea.h"
#include "game/battle/flow/GameController.h"
#include "game/features/growth/LevelUps.h"
#include "game/features/shop/AdHelper.h"
#include "game/features/shop/PlayVideo.h"
#include "game/hub/LobbySceneController.h"
#include "game/hub/LobbyScreen.h"
#include "game/model/Tuto_Data.h"
#include "game/net/AnswerOrder.h"
#include "game/purchases/SpecialOfferZManager.h"
#include "game/ui/DialogPopup.h"
#include "game/ui/Loading.h"
#include "game/ui/UIRoot.h"
#include "server/RichPlayer.h"
#include "tests/MissionTest.h"
#include "tests/screens/AllScreens.h"

#include <fmt/ranges.h>

#include <random>

namespace {
// What no tap from home leads to, and why. This list may only get shorter.
const std::map<std::string_view, std::string_view> withoutDoor = {
    {"SelectMapLayer", "an older list of stages; the lands lead to theirs"},
    {"DailyMissionLayer", "an older page of tasks; the task screen has them"},
    {"InviteSingleFriendLayer", "an older invitation; whoever gathers a star invites several at once"},
    {"BuyZephraCardLayer", "for stores that take cards; this one doesn't"},
    {"MissionBonusPopup", "the page before a mission shows its goals itself"},
    {"BindAccountPopup", "for networks that this device doesn't have"},
    {"AndroidPermissionPopup", "for phones that ask before a file is written"},
    {"LoginOptionPopup", "the title's, as are the two forms; its own tests open them"},
    {"AccountLoginPopup", "the title's"},
    {"CreateAccountPopup", "the title's; the settings have it too, for who has no login yet"},
    {"DownloadPopup", "the launch's"},
    {"FindNetworkPopup", "comes when the connection is lost"},
    {"TutoBossInfoPopup", "the story's"},
    {"FilterPanel", "what all filters begin as"},
    // These have doors, so many steps away that chance hardly finds them; tests of their own walk there.
    {"AddFriendPopup", "after a won mission with somebody else's hero"},
    {"BuyZephraAndroidPopup", "when a lost battle could go on for crystals that he lacks"},
    {"ExtractOptionsPopup", "in the sky, from the star that he gathers"},
    {"GeneralCheckBoxPopup", "when a better chance for a talent's place is bought"},
    {"MissionCompleteLayer", "from the results, for who looks at them closely"},
};

// Prefers what he hasn't tried yet.
struct DoorsTest : MissionTest {
    // Both outlive a restart: met gathers the names of layers and popups over the whole test and
    // also tells fight() when to win. As faults is a set, the same sentence found twice is
    // reported once.
    std::set<std::string> met, faults;
    std::size_t who = 0; // plays
    // Counts taps by player and path. The same player coming again in a later round goes on from
    // his old counts and turns to what he left untouched.
    std::map<std::pair<std::size_t, std::string>, int> tries;
    // A fixed seed, so that two runs draw the same numbers. Taps, troubles and delays draw from
    // this one sequence, and an extra draw anywhere shifts all that follow.
    std::mt19937 chance{1};
    // Counts only the fights begun after EndGameOptionPopup was met. Below 2, play() goes straight
    // into the next battle.
    int battles = 0;
    // While this is empty, play() never calls meetTrouble(), which takes a remainder by its size.
    std::vector<GameServer::Trouble> troubles; // which he meets from time to time

    // Joins the names from below UIRoot down to the object, as in "BotBar/lobbyBtn/". Siblings of
    // the same name give the same path and so share one count in tries.
    static std::string pathOf(const Object& object) { // rows of a list count as one
        std::string path;
        for (auto* at = &object; at && at != &UIRoot::GetInstance().object(); at = at->parent())
            path = at->name + "/" + path;
        return path;
    }
    // A lobby that is still moving in or out doesn't count, nor does one with a popup over it.
    bool isHome() {
        auto* layer = LayerController::GetInstance().getCurrentLayer();
        return layer && layer->object().name == "LobbyLayer" && layer->getLayerState() == Layer::LayerState::STATIC &&
               !PopupZManager::getLatestPopup();
    }
    bool isInScene(std::string_view scene) { return world.service<Scenes>().current() == scene; }

    // Runs the world in steps of 0.2 and notes names before each step, so what appears in the last
    // step is noted by the next look. Time is unscaled, so a change of the game's speed doesn't
    // alter the wait.
    void look(double time) { // and note what there is
        std::string opened;  // with SHOTS=DIR there is a picture of each popup as he found it first
        for (double end = world.clock.unscaled() + time; world.clock.unscaled() < end; world.run(0.2)) {
            if (auto* layer = LayerController::GetInstance().getCurrentLayer()) met.insert(layer->object().name);
            for (auto& popup : PopupZManager::GetInstance().popupControllers)
                if (popup && met.insert(popup->object().name).second) opened = popup->object().name;
        }
        // Taken after the wait, when the popup has had time to open. If several new ones came
        // during one look, only the last gets its picture.
        if (!opened.empty()) shot(opened);
    }

    struct Choice {
        std::string path;
        glm::vec2 pixel{0};
    };
    // Asks the input itself who would get a touch at the centre of each area. Whatever is covered
    // there by a popup or another area drops out, as does anything whose centre lies off the
    // screen.
    std::vector<Choice> choices() { // what lies open to his finger
        std::vector<Choice> found;
        auto& input = world.service<Input>();
        auto& screen = world.service<Screen>();
        for (auto* area : world.root().componentsBelow<TouchArea>()) {
            if (!area->active() || !area->touchable()) continue;
            auto* camera = world.service<Cameras>().drawing(area->object().layer);
            if (!camera) continue;
            glm::vec2 pixel(camera->worldToScreen(area->object().toWorld(glm::vec3(area->box().centre(), 0))));
            if (pixel.x < 0 || pixel.y < 0 || pixel.x >= screen.width || pixel.y >= screen.height) continue;
            if (input.areaAt(pixel) == area) found.push_back({pathOf(area->object()), pixel});
        }
        return found;
    }
    // Steps the world after each event, so that press, moves and release fall into different
    // frames. With from equal to to there are no moves and it is a plain tap; a drag of 400 goes
    // in six moves of about 67 pixels.
    void touch(glm::vec2 from, glm::vec2 to) {
        auto& input = world.service<Input>();
        input.touchDown(0, from);
        world.step();
        for (int i = 1; i <= 6 && from != to; ++i) {
            input.touchMove(0, glm::mix(from, to, static_cast<float>(i) / 6));
            world.step();
        }
        input.touchUp(0, to);
        world.step();
    }
    void tapSomething() {
        auto open = choices();
        // With nothing to touch, the back key is the only way on.
        if (open.empty()) return world.press(Key::Back);
        // min_element returns the first of the least, so shuffling beforehand makes the choice
        // among equals random: with counts 2, 0, 0 either of the last two may come first.
        std::ranges::shuffle(open, chance);
        auto& choice = *std::ranges::min_element(open, {}, [this](auto& choice) { return tries[{who, choice.path}]; });
        ++tries[{who, choice.path}];
        if (std::getenv("TELL")) fmt::print("{}\n", choice.path);
        // About one touch in twelve becomes a drag. It starts on the chosen area and counts as a
        // try of it all the same.
        bool scrolls = chance() % 12 == 0; // to what lies further down
        touch(choice.pixel, choice.pixel + glm::vec2(0, scrolls ? 400 : 0));
    }

    // Expects a freshly started world and leaves it in the lobby with loading over. The assertion
    // at the end leaves only this function, so callers that must not go on have to ask
    // HasFatalFailure().
    void enterLobby() {
        world.provide<RewardedVideo>(std::make_unique<PlayVideo>());
        RewardedVideo::GetInstance().initialise({.userId = "1"});
        world.start(AdHelper::GetInstance().requestNewTransaction(std::string(AdHelper::AD_ID_REWARD),
                                                                  std::string(AdHelper::AD_CHANNEL_LOBBY)));
        SpecialOfferZManager::GetInstance().updateSpecialOffers(); // as the title does
        // Leads from the end of a battle back to the lobby, where the taps of play() go on.
        BattleScene::GetInstance().missionOver = [] { Loading::LoadScene("LobbyScene"); };
        Loading::LoadScene("LobbyScene");
        ASSERT_TRUE(world.runUntil([&] { return isInScene("LobbyScene") && !Loading::IsActive(); }, 60));
    }
    // Plays by hand for a while, then brings one side down to its last point and lets auto mode
    // finish. The game is asked for again after each stretch, since a tap may have ended the
    // battle meanwhile.
    void fight() { // loses until he knows what comes then, and from there on every other one
        Ref<GameController> game(world.root().componentBelow<GameController>());
        if (!game) return;
        // battles goes up only once the popup is known, because && stops before it otherwise. From
        // then on 0 wins, 1 loses, 2 wins and so on.
        bool wins = met.contains("EndGameOptionPopup") && battles++ % 2 == 0;
        for (int i = 0; i < 30; ++i) look(0.5), tapSomething();
        if (!game) return;
        // What is passed is a difference: somebody with 250 points gets -249 and keeps 1, so the
        // next hit decides and the game comes to its end by its own rules.
        auto& run = game->inGameData;
        if (wins)
            for (auto* enemy : run.allAlivesInGameEnemyList()) enemy->updateCurrentHp(1 - enemy->currentHp());
        else
            run.leaderHero()->updateCurrentHp(1 - run.leaderHero()->currentHp());
        game->setAutoMode(true);
        // At most 200 looks of 2, so a battle that never ends can't hold the test. Taps are made
        // only when a popup waits for an answer; otherwise the fight runs by itself.
        for (int i = 0; i < 200 && game; ++i) {
            look(2);
            if (!wins && world.shows("GameQuitPopup/leftButton")) world.tap("GameQuitPopup/leftButton"); // he gives up
            if (PopupZManager::getLatestPopup() || PopupQueueController::GetInstance().getCurrentPopup())
                tapSomething();
        }
    }

    // Each turn makes at most one tap, lets time pass and then deals with wherever it led: a
    // battle is fought to its end, and a fall back to the start or download scene begins anew.
    void play(int taps) {
        enterLobby();
        ASSERT_FALSE(HasFatalFailure());
        for (int tap = 0; tap < taps; ++tap) {
            // Before about every fifth turn. Without troubles nothing is drawn, so the sequence of
            // chance is left as it was.
            if (!troubles.empty() && chance() % 5 == 0) meetTrouble();
            // While the game takes no touches the turn passes with waiting alone, but it still
            // counts towards taps.
            if (world.service<Input>().takesTouches()) {
                if (battles < 2 && world.shows("MissionDetailLayer/confirmBtn_allowContinue"))
                    world.tap("MissionDetailLayer/confirmBtn_allowContinue"); // whoever stands before a battle sets out
                else
                    tapSomething();
            }
            look(0.6);
            if (isInScene("GameScene")) fight();
            if (isInScene("StartupScene") || isInScene("DownloadScene")) startAnew();
            // At turns 39, 79, 119 and so on, which makes 12 times in 500 taps. It proves that
            // there is a way back from wherever he has got to.
            if (tap % 40 == 39) goHome();
        }
    }
    // Tries for up to 80 rounds of one second each. Leaving the lobby's scene ends the search
    // without a fault; being stuck inside it is noted, and the game is started anew so that the
    // walk can go on.
    void goHome() {
        std::string from;
        if (auto* layer = LayerController::GetInstance().getCurrentLayer()) from = layer->object().name;
        // Troubles still waiting would hit the requests made on the way and look like a screen
        // without a way out.
        server->calmDown();
        for (int key = 0; key < 80 && !isHome() && isInScene("LobbyScene"); ++key) {
            // The current popup of the queue is closed by a call of its own, before the back key
            // or a button is tried in the same round.
            if (PopupQueueController::GetInstance().getCurrentPopup()) DialogPopup::CloseDialog();
            if (world.shows("FindNetworkPopup/centerBtn")) // only trying again leads on
                world.tap("FindNetworkPopup/centerBtn");
            else if (key > 3 && !PopupZManager::getLatestPopup()) // from some screens only a button leads on
                world.shows("BotBar/lobbyBtn") ? (void)world.tap("BotBar/lobbyBtn") : tapSomething();
            else
                world.press(Key::Back);
            look(1);
        }
        if (isHome() || !isInScene("LobbyScene")) return;
        auto* layer = LayerController::GetInstance().getCurrentLayer();
        auto* popup = PopupZManager::getLatestPopup();
        // Names where he set out as well as where he is stuck, along with the states that could
        // explain it, such as a layer still moving or input that is locked.
        faults.insert(fmt::format("no way home from {}: {} {} {}, touches {}, back key {}, loading {}", from,
                                  layer ? layer->object().name : "",
                                  layer ? static_cast<int>(layer->getLayerState()) : 0,
                                  popup ? popup->object().name : "", world.service<Input>().takesTouches(),
                                  world.service<Input>().takesBackKey(), Loading::IsActive()));
        startAnew();
    }
    // The server is calmed first, so that no trouble left from before meets the new start.
    void startAnew() {
        server->calmDown();
        restart();
        enterLobby();
    }
    // Readies one kind of trouble one to three times in a row, so that a repeated attempt may fail
    // too. Needs troubles to hold something.
    void meetTrouble() {
        auto& trouble = troubles[chance() % troubles.size()];
        server->calmDown(); // or they would pile up
        for (auto tries = chance() % 3 + 1; tries; --tries) server->next(trouble);
    }

    // Joins the screens by their type with every template that carries a PopupBaseControllerV2.
    // The only way to know the latter is to make each template once, look and destroy it again.
    std::set<std::string> everything() { // that the game can show
        std::set<std::string> all;
        for (auto* type : ScreenType::all()) all.insert(std::string(type->name));
        auto& templates = world.service<Templates>();
        for (auto& name : templates.names()) try {
                auto& made = templates.create(name, UIRoot::GetInstance().scene());
                if (made.component<PopupBaseControllerV2>()) all.insert(name);
                made.destroy();
            } catch (const TemplateError&) { // a part that needs what uses it
            }
        return all;
    }
};
} // namespace

// Starts from all that can be shown, takes away withoutDoor and whatever the players meet, and
// fails for each name left. A new screen or popup therefore needs a door or an entry in that list.
TEST_F(DoorsTest, EveryScreenAndPopupHasOne) {
    std::set<std::string> missing = everything();
    for (auto& [name, why] : withoutDoor) std::erase_if(missing, [&](auto& wanted) { return wanted == name; });
    auto grown = [](Account& account) { // who owns everything, and heroes that can evolve and merge
        makeRich(account);
        for (auto& [id, hero] : account.heroes)
            hero.level = LocalSettingData::current()->heroDataList.find(hero.hero_id)->max_level;
    };
    // The limit is set to the number of heroes he has, so there is no room for another one; it
    // must come after makeRich, which fills the account.
    auto poor = [](Account& account) { // who has a full house and nothing else
        makeRich(account);
        account.credit = account.coin = 0;
        account.hero_limit = static_cast<int>(account.heroes.size());
    };
    auto young = [](Account& account) { account.tutor_step = Tuto_Step::mandatory; };
    // The order gives the round: who is round % 4, so the poor one plays in rounds 1, 5, 9 and so
    // on.
    const std::function<void(Account&)> players[] = {makeRich, poor, young, grown};
    Account newcomer;
    // Copies the account as it is before anybody plays. Each round starts from this copy, so
    // purchases and progress of one player don't reach the next.
    change([&](Account& account) { newcomer = account; });
    constexpr int mostRounds = 100, taps = 500;
    // Ends as soon as nothing is missing; the 100 rounds only bound a failing run, which may take
    // 50000 taps.
    for (int round = 0; round < mostRounds && !missing.empty(); ++round) {
        who = static_cast<std::size_t>(round) % std::size(players);
        change([&](Account& account) {
            account = newcomer;
            players[who](account);
        });
        // Comes after the account is replaced, so that the game starts with the new player and not
        // with what it still holds of the last.
        restart();
        play(taps);
        std::erase_if(missing, [this](auto& name) { return met.contains(name); });
        if (std::getenv("TELL"))
            fmt::print("round {}: {} missing: {}\n", round, missing.size(), fmt::join(missing, " "));
    }
    for (auto& name : missing) ADD_FAILURE() << "no tap leads to " << name;
    for (auto& fault : faults) ADD_FAILURE() << fault;
}

// MINUTES=60 LUCK=7 build/thread/screens_tests --gtest_filter=*ComesAndGoes*
TEST_F(DoorsTest, AConnectionThatComesAndGoesHoldsNobody) {
    // Without MINUTES the end is already reached, and the test makes only its least number of
    // rounds. Without LUCK the seed is 1, so a plain run repeats the same draws.
    const char *luck = std::getenv("LUCK"), *minutes = std::getenv("MINUTES");
    auto end = std::chrono::steady_clock::now() + std::chrono::minutes(minutes ? std::atoi(minutes) : 0);
    chance.seed(luck ? static_cast<unsigned>(std::atoi(luck)) : 1);
    Account newcomer;
    change([&](Account& account) { newcomer = account; });
    constexpr int taps = 200;
    // Turns between refusals and lost messages. The time is looked at only after a round of lost
    // ones, so even with no minutes given both kinds have their turn, unless something fails
    // first.
    for (bool refused = true; !HasFailure(); refused = !refused) {
        change([&](Account& account) {
            account = newcomer;
            makeRich(account);
        });
        restart();
        // Nobody refuses what he has done before, so these two don't mix.
        if (refused)
            troubles = {{.errorCode = "2000"}};
        else
            troubles = {{.loseRequest = true}, {.loseReply = true}};
        play(taps);
        goHome();
        // play() and goHome() can leave requests under way. The server is calmed and time passes
        // before agree(), so that it doesn't judge a state that is still changing.
        server->calmDown();
        look(10);
        answerPopups();
        agree();
        // Empties faults while reporting them, so that none is reported again in a later round.
        for (auto& fault : std::exchange(faults, {})) ADD_FAILURE() << fault;
        if (!refused && std::chrono::steady_clock::now() >= end) break;
    }
}

// MINUTES=60 LUCK=7 build/release/screens_tests --gtest_filter=*LateAnswers*
TEST_F(DoorsTest, LateAnswersPutNothingBack) {
    const char *luck = std::getenv("LUCK"), *minutes = std::getenv("MINUTES");
    auto end = std::chrono::steady_clock::now() + std::chrono::minutes(minutes ? std::atoi(minutes) : 0);
    chance.seed(luck ? static_cast<unsigned>(std::atoi(luck)) : 1);
    change(makeRich);
    auto screens = ScreenType::all();
    constexpr std::size_t leastScreens = 12;
    constexpr int taps = 15;
    constexpr double quiet = 15; // until locks, levels and teams are saved too
    for (std::size_t i = 0; (i < leastScreens || std::chrono::steady_clock::now() < end) && !HasFailure(); ++i) {
        // A new order for each pass: every screen comes once before any comes a second time.
        if (i % screens.size() == 0) std::ranges::shuffle(screens, chance);
        std::string screen(screens[i % screens.size()]->name);
        SCOPED_TRACE(fmt::format("screen {}: {}", i, screen));
        // Needed for the first screen, and after a turn that ended in a battle and left the loop's
        // body early.
        if (!isHome()) startAnew();
        // About one answer in four is held back for up to 4 seconds and the rest come at once. One
        // held for 3 seconds can thus arrive after the answer to something asked later, which must
        // not be undone by it.
        AnswerOrder::GetInstance().delay = [this] {
            return chance() % 4 == 0 ? std::uniform_real_distribution<>(0, 4)(chance) : 0;
        };
        // He has just trained somebody. The server hears of it while he does other things.
        auto heroes = UserHeroList::current();
        LevelUps::GetInstance().buy((*heroes)[chance() % heroes->size()]);
        LobbySceneController::GetInstance().open(screen, examples(screen));
        look(1);
        for (int tap = 0; tap < taps && isInScene("LobbyScene"); ++tap) {
            if (world.service<Input>().takesTouches()) tapSomething();
            look(0.4);
        }
        if (!isInScene("LobbyScene")) continue; // a battle, say
        // First home, then quiet: what he changed on the way is still to be saved, and agree() has
        // to come after that.
        goHome();
        look(quiet);
        agree();
        for (auto& fault : std::exchange(faults, {})) ADD_FAILURE() << fault;
    }
}
