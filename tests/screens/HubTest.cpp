/*
 * Walks through the hub as a player would and looks at what stands on the screen: screens, help
 * pages, skill boxes, task links, guide marks and random taps. The tests share one fixture, whose
 * world is made anew for each test. A typical round sets the language, opens something, lets the
 * world run until it has settled, checks it, and calls closeAll so that the next round does not
 * start on top of the last. Faults of the reading and covering checks are gathered in a set and
 * reported at the end, so one run lists them together and a repeated fault appears once.
 */
#include "engine/template/Templates.h"
#include "game/battle/view/hud/HUD.h"
#include "game/features/missions/UI_SpecialMissionTimer.h"
#include "game/features/summon/HeroSummonBaseController.h"
#include "game/heroes/HeroDetail.h"
#include "game/heroes/UI_HeroIconNode.h"
#include "game/hub/MissionRoad.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/PopupZManager.h"
#include "game/ui/UIRoot.h"
#include "game/ui/guide/Guide.h"
#include "game/ui/widgets/CountDown.h"
#include "tests/screens/AllScreens.h"
#include "tests/screens/ScreenCheck.h"

#include <boost/json/serialize.hpp>

#include <random>

namespace {
// GoogleTest constructs this afresh for each test, so nothing a test opens or buys carries over to
// the next one.
struct HubScreens : AllScreens {
    HubScreens() {
        ownEverything();
        // shots is the folder for pictures and may be null. The system fonts are added here just
        // for runs without pictures.
        if (!shots) addSystemFonts(world.service<Fonts>());
    }
    // Reads content/texts/<language> and hands it over as the texts of that language. The tests
    // call it before they open anything, so that what they open is made with the new words.
    static void speak(const std::string& language) {
        LocalizationHelper::updateLocalizationByDataDict(
            {{language, LocalizationHelper::readSources("content/texts/" + language)}});
    }
    // Searches the sources for the macro that declares the screen. The comma after the name keeps
    // a screen from matching a longer name that begins alike. A match in
    // game/features/missions/X.cpp gives "missions"; a screen found nowhere counts as "hub". The
    // path is relative, so the tests must run from the folder that holds game.
    static std::string featureOf(std::string_view screen) { // the folder that declares it
        for (auto& file : std::filesystem::recursive_directory_iterator("game"))
            if (file.path().extension() == ".cpp" &&
                readWholeFile(file)->find(fmt::format("LOBBY_SCREEN({},", screen)) != std::string::npos)
                return file.path().parent_path().filename();
        return "hub";
    }
    // Needs at least one picture and a shots folder, since both are used unchecked. The first
    // picture sets the height and the number of columns, so the pictures must be of one size.
    void saveBeside(const std::vector<Picture>& pictures, const std::string& name) {
        Picture all(pictures[0].width * static_cast<int>(pictures.size()), pictures[0].height);
        for (int i = 0; auto& picture : pictures) {
            // Copies row by row, because a row of the wide picture holds pieces of several
            // pictures. With pictures 1080 wide, the third one starts at column 2160. Each pixel
            // takes four values.
            for (int y = 0; y < all.height; ++y)
                std::copy_n(picture.at(0, y), picture.width * 4, all.at(i * picture.width, y));
            // The column number is counted by hand, as the range loop gives just the picture.
            ++i;
        }
        all.save(std::filesystem::path(shots) / (name + ".png"));
    }
};
} // namespace

TEST_F(HubScreens, EachOpensCanBeReadAndTouchedAndLeft) {
    std::set<std::string> faults;
    for (std::string language : {"en", "zh-Hant"}) {
        speak(language);
        std::map<std::string, std::vector<Picture>> features;
        for (auto* type : ScreenType::all()) {
            std::string name(type->name);
            SCOPED_TRACE(name);
            hub().push(name, examples(name));
            auto& layers = LayerController::GetInstance();
            // A layer that is still sliding in would be measured in the wrong place, so the check
            // waits until the layers rest, and fails if they don't within the limit.
            EXPECT_TRUE(world.runUntil([&] { return layers.isAllLayerStaticOrHidden(); }, 10));
            EXPECT_TRUE(isThere(name) || name == "DrawDailyRewardLayer") << "which goes when there is nothing to draw";
            world.run(1);
            shot(name + "-" + language);
            // featureOf reads through the source tree, so it is called just when pictures are
            // wanted. Without them the map stays empty and the loop that saves has nothing to do.
            if (shots) features[featureOf(name)].push_back(world.service<Screen>().copy());
            // The current layer may be null, since a screen can go away by itself when it has
            // nothing to show.
            if (auto* layer = LayerController::GetInstance().getCurrentLayer())
                for (auto& fault : ScreenCheck(layer->object()).faults) faults.insert(language + " " + fault);
            closeAll(world);
        }
        for (auto& [feature, pictures] : features) saveBeside(pictures, feature + "-" + language);
    }
    for (auto& fault : faults) ADD_FAILURE() << fault;
}

TEST_F(HubScreens, EachPageCanBeReadInBothLanguagesAndLeadsWhereItSays) {
    for (std::string language : {"en", "zh-Hant"}) {
        speak(language);
        for (auto& file : std::filesystem::directory_iterator("content/pages")) {
            SCOPED_TRACE(language + " " + file.path().filename().string());
            // Puts TipsLayer beneath the page, so that a link which leads somewhere can be told by
            // TipsLayer being gone. The labels it returns belong to the open page and must not be
            // used after closeAll.
            auto open = [&] {
                hub().open("TipsLayer");
                world.run(1);
                // A file address needs the absolute path, while the iterator gives a relative one.
                hub().showWebView("file://" + std::filesystem::absolute(file).string(), PageLinks::Lead);
                world.run(1);
                return world.at("WebviewPopup/rows").componentsBelow<Label>();
            };
            auto words = open();
            shot(file.path().stem().string() + "-" + language);
            EXPECT_GT(words.size(), 2u);
            auto& sheet = *world.at("WebviewPopup/sheet").component<Widget>();
            auto text = areaBelow(world.at("WebviewPopup/rows"), sheet.object(), false);
            // Heights are counted from the middle of the sheet, so its top edge is at half its
            // height. With a sheet 1600 high the edge is at 800, and text reaching up to 720
            // leaves 80, which is close enough.
            EXPECT_LT(sheet.size().y / 2 - text->max.y, 100) << "it fills its sheet";
            // The bottom edge is at minus half the height. The absolute value also catches text
            // that runs more than 100 past it.
            EXPECT_LT(std::abs(text->min.y + sheet.size().y / 2), 100);
            for (auto* label : words) { // Chinese characters begin at U+3000
                // U+3000 is E3 80 80 in UTF-8, and later characters start with a byte at least as
                // high. An accented letter starts with C3 to C5 and a long dash with E2, so
                // neither counts as Chinese; continuation bytes end at BF. The cast matters
                // because char may be signed, which would make E3 negative.
                bool chinese = std::ranges::any_of(
                    label->text(), [](char letter) { return static_cast<unsigned char>(letter) >= 0xe3; });
                // Works both ways: an English page may hold no Chinese, and each label of a
                // Chinese page must hold at least one such character, so a label of bare digits
                // would fail there.
                EXPECT_EQ(chinese, language != "en") << label->text();
            }
            // Pages without a link have nothing to follow and end here.
            if (world.shows("PageLink")) {
                EXPECT_TRUE(world.tap("PageLink"));
                world.run(2);
                EXPECT_FALSE(isThere("TipsLayer"));
            }
            closeAll(world);
        }
    }
}

// With all that may stand there at once
TEST_F(HubScreens, NothingAtHomeCoversAnotherThing) {
    std::set<std::string> faults;
    for (std::string language : {"en", "zh-Hant"}) {
        speak(language);
        hub().push("LobbyLayer");
        for (int saying = 0; saying < 4; ++saying) world.run(3), closeAll(world); // what the home tells first
        auto& home = LayerController::GetInstance().getCurrentLayer()->object();
        auto find = [&](const char* name) -> Object& { return *home.find(name); };
        // These depend on the state of the player or the day, so they are switched on by hand to
        // stand there together.
        for (auto* name : {"newbieRewardContainer", "specialEventLabelContainer", "boardBtn", "shopBanner",
                           "packageContainer", "gachaGO", "specialMission/button", "goddessDialogContainer"})
            find(name).setActive(true);
        find("videoBubble").setScale(1);
        home.componentBelow<UI_SpecialMissionTimer>()->OnShow();
        find("specialMission/nameLabel").component<Label>()->setText(localised("[[theme_4_short]]"));
        find("specialMission/timerLabel").component<Label>()->setText("3:59:59");
        find("packageContainer/timeContainer")
            .component<CountDown>()
            ->until(DateTimeHelper::getCurrentTimeStamp() + 99999);
        // Gives the new texts and the switched-on parts a moment to take their places before
        // anything is measured.
        world.run(0.1);
        shot("everything-" + language);

        // Whoever taps a button's sign, word or count-down, in its middle or near a corner, means this button.
        for (auto* button : home.componentsBelow<Button>())
            for (auto* widget : button->object().componentsBelow<Widget>()) {
                // Signs are sprites and words are labels; other widgets have nothing to see and
                // are passed over. Glow and shine are left out too, as light may spread beyond the
                // button it belongs to.
                auto* label = dynamic_cast<Label*>(widget);
                bool light = widget->object().name == "glow" || widget->object().name == "shine";
                if (!widget->active() || light || (!label && !dynamic_cast<Sprite*>(widget))) continue;
                // Finds the widget's middle in its own coordinates, whose origin is the pivot. For
                // a size of 200 by 100, a pivot of (0, 0) gives (100, 50) and a pivot of (0.5,
                // 0.5) gives (0, 0).
                glm::vec2 middle = (glm::vec2(0.5f) - widget->pivot()) * widget->size();
                // A label is measured by its text, as its box may be much wider than the words.
                // The factor 0.4 goes four fifths of the way from the middle to the edge: 200 by
                // 100 gives 80 by 40, so the points lie 20 and 10 inside.
                glm::vec2 reach = (label ? label->textSize() : widget->size()) * 0.4f;
                for (glm::vec2 corner : {glm::vec2(0), {-1, -1}, {-1, 1}, {1, -1}, {1, 1}}) {
                    glm::vec3 point = widget->object().toWorld(glm::vec3(middle + corner * reach, 0));
                    auto* hit =
                        world.service<Input>().areaAt(glm::vec2(UIRoot::GetInstance().camera().worldToScreen(point)));
                    // A point where nothing takes the touch is no fault here, nor is a hit on
                    // something inside the button itself. Just a foreign area that takes the touch
                    // counts.
                    if (hit && hit != button && !hit->object().isBelow(button->object()))
                        faults.insert(fmt::format("{}: {} covers {}/{}", language, hit->object().name,
                                                  button->object().name, widget->object().name));
                }
            }
    }
    for (auto& fault : faults) ADD_FAILURE() << fault;
}

TEST_F(HubScreens, EachSkillCanBeReadInABattle) {
    std::set<std::string> faults;
    for (auto* language : {"en", "zh-Hant"}) {
        speak(language);
        // Each language gets a HUD of its own, destroyed at the end of the round, so that the
        // second one does not stand over the first. No battle is started for it.
        auto& hud = PoolHelper::Spawn<HUD>(PoolType::UI, "BattleHUD", &UIRoot::GetInstance().scene());
        auto& box = *hud.heroActiveSkillTrigger;
        for (auto& data : LocalSettingData::current()->heroDataList) {
            auto record = UserHero::CreateDummyHero(data->hero_id, 60, 0);
            auto skill = LocalSettingData::current()->skillDataList.find(data->active_skill_id);
            // The row is used right below, so a hero without a skill must end the test here.
            ASSERT_TRUE(skill) << data->asset_key;
            // The words and data come from the skill's row in the tables and must be in the record
            // before the battle hero is made from it.
            record->activeSkillName = skill->name;
            record->activeSkillDesc = skill->description;
            record->activeSkillDataList = parseActiveSkill(skill->extra);
            auto hero = InGame_Hero::createFrom(*record, InGame_Hero::Hero_Pos::Leader);
            box.show(*hero, true);
            world.run(0.5);
            for (auto& fault : ScreenCheck(box.object()).faults)
                faults.insert(fmt::format("{} {} {}", language, data->asset_key, fault));
            shot(fmt::format("skill-{}-{}", data->asset_key, language));
        }
        // Asks on the box as the last hero left it, so this question is checked once for each
        // language.
        box.askForEnemy();
        world.step();
        for (auto& fault : ScreenCheck(box.object()).faults)
            faults.insert(fmt::format("{} whom it strikes: {}", language, fault));
        shot(fmt::format("skill-whom-{}", language));
        hud.object().destroy();
    }
    for (auto& fault : faults) ADD_FAILURE() << fault;
}

TEST_F(HubScreens, EveryTaskLeadsToWhereItIsDone) {
    std::vector<Dict> links;
    // A std::function, because the lambda calls itself. It goes through lists and objects at any
    // depth and leaves other values alone.
    std::function<void(const Value&)> collect = [&](const Value& source) {
        if (source.is_array())
            for (auto& entry : source.get_array()) collect(entry);
        if (!source.is_object()) return;
        // An object under a key ending in "redirect" is taken whole and not searched further.
        // as_object throws if such a key holds something else, which fails the test.
        for (auto& [key, value] : source.get_object())
            key.ends_with("redirect") ? links.push_back(value.as_object()) : collect(value);
    };
    collect(parseSource(*readWholeFile("content/server/events.json")));
    // Without this, a file with no links would pass, as the loop below would have nothing to do.
    EXPECT_FALSE(links.empty());
    for (auto& link : links) {
        // TipsLayer is the place to leave: a link that does nothing keeps it open.
        hub().open("TipsLayer");
        world.run(1);
        MissionRoad::OnGoInMissionLayer(link);
        world.run(1);
        EXPECT_FALSE(isThere("TipsLayer")) << boost::json::serialize(link);
        closeAll(world);
    }
}

TEST_F(HubScreens, AHerosPageLeadsToTheBannerThatHasHim) {
    hub().open("TipsLayer");
    world.run(1);
    ShowHeroDetail(UserHero::atHisBest(1, 0));
    world.run(1);
    world.tap("HeroDetailPopup/tabs[2]");
    world.run(0.5);
    EXPECT_TRUE(world.tap("UI_ObtainNode/goButton"));
    world.run(2);
    auto& banner = *world.at("HeroSummonLayer").componentBelow<HeroSummonController>();
    ASSERT_TRUE(banner.active());
    // Arriving at a banner is not enough; its grid must show the hero with the id that the page
    // was opened for.
    EXPECT_TRUE(std::ranges::any_of(banner.uiGrid->componentsBelow<UI_HeroIconNode>(),
                                    [](auto* icon) { return icon->userHero()->heroId == 1; }));
}

TEST_F(HubScreens, TheGuidePointsAtWhatItMeans) {
    hub().push("LobbyLayer");
    for (int saying = 0; saying < 4; ++saying) world.run(3), closeAll(world); // what the home tells first
    for (auto& mark : GuideMark::all()) {
        // A mark names its widget by a path, and the part before the first slash is the screen.
        // Without a slash the whole text is taken.
        std::string screen = mark.widget.substr(0, mark.widget.find('/'));
        bool onBar = screen == "BotBar";
        if (!onBar && !ScreenType::find(screen)) continue;   // a popup, or not there yet
        if (screen.find("Extract") != screen.npos) continue; // empty without a star; the tour goes there with one
        // The bar is no screen that can be pushed, so for its marks the home is opened and a bar
        // is made from its template below. That bar must be destroyed by hand at the end of the
        // round.
        hub().push(onBar ? "LobbyLayer" : screen, examples(screen));
        world.run(1);
        closeAll(world);
        auto* bar = onBar ? &world.service<Templates>().create("BotBar", UIRoot::GetInstance().scene()) : nullptr;
        world.step();
        // Stops as soon as the widget shows, so a menu is tapped just for what is still hidden.
        // The constellation button stands twice because its first tap unlocks and the second one
        // opens.
        for (auto* menu : {"BotBar/backpackBtn", "BotBar/constellationBtn", "BotBar/constellationBtn"}) {
            if (!onBar || world.shows(mark.widget)) break;
            world.tap(menu); // it lies in there; the sky is unlocked first
            world.run(2);
        }
        world.run(1);
        auto* button = world.shows(mark.widget) ? world.at(mark.widget).component<TouchArea>() : nullptr;
        bool leadsNowhere = button && !button->touchable(); // its screen isn't there yet
        // Asked before the guide is made, so that the answer names what lies under the finger and
        // not a part of the guide. It serves the failure message alone.
        auto* hit = world.service<Input>().areaAt(
            glm::vec2(UIRoot::GetInstance().camera().worldToScreen({mark.finger.front(), 0})));
        Guide guide(mark);
        world.run(1);
        // A mark with a cover must show the ring, another one the pointer. A button that is shown
        // but takes no touch is excused.
        EXPECT_TRUE(world.shows(mark.cover ? "Guide/ring" : "Guide/pointer") || leadsNowhere)
            << mark.tag << ": there is " << (hit ? hit->object().name : "nothing");
        if (bar) bar->destroy();
    }
}

// Taps on anything, anywhere, while requests fail now and then
TEST_F(HubScreens, ARandomFingerAlwaysFindsHome) {
    // A failure prints its seed; FIRST=7 in the environment starts the same sequence of numbers as
    // a run that printed FIRST=7. Text that is no number becomes 0.
    const char* first = std::getenv("FIRST");
    unsigned seed = first ? static_cast<unsigned>(std::atoi(first)) : 1;
    SCOPED_TRACE(fmt::format("FIRST={}", seed));
    std::mt19937 chance(seed);
    // Gives a number from 0 to count - 1. The count must not be 0, as the subtraction would wrap
    // round to the highest number.
    auto below = [&](std::size_t count) { return std::uniform_int_distribution<std::size_t>(0, count - 1)(chance); };
    auto screens = ScreenType::all();
    std::erase_if(screens, [](auto* type) { return type->name == "MissionDetailLayer"; }); // leads into a battle
    hub().open("LobbyLayer");
    for (int round = 0; round < 12; ++round) {
        std::string name(screens[below(screens.size())]->name);
        hub().open(name, examples(name));
        world.run(1);
        for (int tap = 0; tap < 12; ++tap) {
            // Happens before about one tap in eight. The error code and the lost reply are drawn
            // separately, so the four combinations are equally likely.
            if (below(8) == 0) server->next({.errorCode = below(2) ? "2000" : "", .loseReply = below(2) == 0});
            auto& input = world.service<Input>();
            glm::vec2 point(below(1080), below(1920));
            input.touchDown(1, point);
            // The step keeps press and release apart, so that the game sees the finger down before
            // it is lifted.
            world.step();
            input.touchUp(1, point);
            world.run(0.5);
        }
        // The way home is judged without mishaps, so the server is calmed first.
        server->calmDown();
        // Gives the player thirty tries. A popup is answered first, as it stands before the
        // screen; otherwise Back is pressed. On the islands the first four passes press Back, and
        // from the fifth on home is called.
        for (int key = 0; key < 30 && !isThere("LobbyLayer") && !hasLeft(); ++key) {
            if (PopupZManager::getLatestPopup())
                answerPopups();
            else if (isThere("MainMissionLayer") && key > 3)
                hub().home(); // from the sky only the bars lead on
            else
                world.press(Key::Back);
            world.run(1);
        }
        // The rest of the round would ask after a hub that is gone, so the game is started again
        // and the next round begins from the lobby.
        if (hasLeft()) { // for a battle, another language or account
            restart();
            hub().open("LobbyLayer");
            continue;
        }
        closeAll(world);
        auto* stuck = LayerController::GetInstance().getCurrentLayer();
        // Ends the test, because further rounds would start from the screen that is stuck and
        // blame the wrong one.
        ASSERT_TRUE(isThere("LobbyLayer"))
            << "from " << name << ", round " << round << ": stays at " << (stuck ? stuck->object().name : "nothing")
            << " in state " << (stuck ? static_cast<int>(stuck->getLayerState()) : -1);
        // Being home is worth little if a lock on touches or on the back key was left behind.
        EXPECT_TRUE(world.service<Input>().takesTouches() && world.service<Input>().takesBackKey());
    }
}
