/*
 * Plays one routine for each screen the player comes to. A newly shown layer stops the running
 * step and starts lead, which takes the first fitting entry of rules and awaits its routine. The
 * choice rests on the account's finished steps, on ownSteps and _putOff, which live only as long
 * as this component, and on the stages won. The routines talk, point and wait, and whoever doesn't
 * follow the finger ends in setFree. Once the mandatory steps are done, leadToStars takes over.
 * Whatever a step has to record must come before its wait for the next screen, since nothing after
 * that wait runs.
 */
#include "game/features/tutorial/LobbyTour.h"

#include "engine/draw/Camera.h"
#include "engine/scene/FindActive.h"
#include "game/core/DateTimeHelper.h"
#include "game/core/InfoController.h"
#include "game/core/ObjectExtensions.h"
#include "game/core/UserDefaultZManager.h"
#include "game/features/constellation/ExtractionLayer.h"
#include "game/features/constellation/SelectConstellationLayer.h"
#include "game/features/constellation/UI_ConstellationStarNode.h"
#include "game/features/growth/LevelUps.h"
#include "game/features/lobby/Tutorial.h"
#include "game/heroes/HeroDetailPopupController.h"
#include "game/heroes/HeroSelectorPopupController.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/DailyRecords.h"
#include "game/model/LocalSettingData.h"
#include "game/model/MissionRequests.h"
#include "game/model/ShopProduct.h"
#include "game/model/TrackingHelper.h"
#include "game/model/Tuto_Data.h"
#include "game/model/User.h"
#include "game/net/ServerConnection.h"
#include "game/ui/LayerController.h"
#include "game/ui/OpenScreens.h"
#include "game/ui/PopupZManager.h"
#include "game/ui/TipsPopupController.h"
#include "game/ui/guide/Guide.h"
#include "game/ui/guide/Tuto_DialogHelper.h"
#include "game/ui/widgets/WidgetEventZManager.h"

COMPONENT(LobbyTour)

namespace {
using namespace Tuto_Step;
using TrackingHelper::checkUserPlayProgress;

Routine say(std::string tag) {
    return Tuto_DialogHelper::WaitForDialogDone(std::move(tag));
}
Routine explain(int tip) {
    co_await TipsPopupController::Show({tip}, "Locked Mission Tips");
}

// Being false forever, it gives a wait no end of its own: the routine stays there until
// onLayerShow stops it.
const auto nextScreen = [] { return false; }; // which ends the step
// Looks the path up anew at every call, so the condition can be made before the widget exists and
// turns false again when it goes.
std::function<bool()> shown(std::string path) {
    return [path = std::move(path)] { return findActive(UIRoot::GetInstance().object(), path) != nullptr; };
}
// Only the latest popup counts, and only in its NORMAL state: one that lies under another, or is
// in some other state, is not yet opened.
std::function<bool()> opened(std::string popup) {
    return [popup = std::move(popup)] {
        auto* latest = PopupZManager::getLatestPopup();
        return latest && latest->object().name == popup && latest->popStatus() == PopupState::NORMAL;
    };
}

int finishedSteps() {
    return Tuto_Data::current()->tutor_step;
}
// Steps are bits, and several can be marked at once. With 01 finished, finish(11) still sends 11,
// while finish(01) and finish(0) send nothing, so repeated calls cost no request.
void finish(int steps) {
    if ((finishedSteps() & steps) != steps)
        ServerConnection::GetInstance().sendQuietly(ActionUpdateTutorialStep(steps));
}

// A stage without an entry in the dictionary counts as not won, so a rule that names it stays
// open.
bool isWon(std::string_view stage) {
    auto* id = LocalSettingData::current()->tutorialIDInfoDict.if_contains(stage);
    return id && UserDefaultZManager::GetInstance().Load<bool>(ObjectExtensions::ToText(*id), FileType::MapCompletion);
}
// Without a product list the gift counts as for sale. Otherwise stepsDone would take a list that
// hasn't come for a purchase and mark the step wrongly.
bool giftIsForSale() {
    auto id = LocalSettingData::current()->tuto_gift_pack_id;
    auto products = InfoController::GetInstance().getInstanceInfo<ShopProductList>();
    return !products || std::ranges::any_of(*products, [&](auto& product) {
        return product->product_ID == id && product->isVisible();
    });
}
// Compares hero ids, not levels: if the first heroes were 1, 2 and 3 and the list now holds 1, 2
// and 7, then 3 has become somebody else.
bool hasEvolved() { // one of his first heroes is somebody else now
    auto heroes = UserHeroList::current();
    return std::ranges::any_of(LocalSettingData::current()->newbieHeroDict, [&](auto& first) {
        int id = ObjectExtensions::ToInt(first.value());
        return std::ranges::none_of(*heroes, [id](auto& hero) { return hero->heroId == id; });
    });
}
bool hasTrained() { // for good
    return std::ranges::any_of(*UserHeroList::current(), &UserHero::reachedMaxLevel);
}
// No bonus info means that nothing is due, and claimBonus then goes on without the finger.
bool bonusIsDue() {
    auto bonus = InfoController::GetInstance().getInstanceInfo<UserLoginBonusInfo>();
    return bonus && bonus->nextClaimTime() <= DateTimeHelper::getCurrentTimeStamp();
}

// Some deeds can't be done twice. If the program ended between one and its mark, the mark is made up for.
int stepsDone() {
    // An evolved hero also proves the training, because hasTrained looks only at the present
    // levels and the hero that was trained is no longer in the list.
    return (isWon("stage_1") ? Finished_STAGE_BATTLE : 0) | (giftIsForSale() ? 0 : Finished_SHOP_PURCHASE) |
           (hasTrained() ? Finished_LEVEL_UP : 0) | (hasEvolved() ? Finished_LEVEL_UP | Finished_HERO_EVOLVE : 0) |
           (User::current()->hero_summon_free_ts ? Finished_FIRST_DRAW : 0);
}

// --- Heroes

Routine toFirstHero(LobbyTour& tour) {
    checkUserPlayProgress(UserStep::Enter_Lobby);
    co_await tour.point("h_Botbar_Hero", nextScreen);
}

Routine openHero(LobbyTour& tour) {
    co_await tour.point("hu_Select_FirstHero", opened("HeroOptionPopup"));
}
// Also serves when no popup is open, after the evolution: the first condition then holds already,
// and only the way to the lobby is left.
Routine leaveHero(LobbyTour& tour) {
    co_await tour.point("h_HeroDetailPopup_BackBtn", [] { return !PopupZManager::getLatestPopup(); });
    // Has to be set before the last point, which doesn't return. Without it the first lobby rule
    // would send him to his heroes again instead of to the first stage.
    tour.ownSteps |= LobbyTour::heroSeen;
    co_await tour.point("s_Botbar_Lobby", nextScreen);
}

Routine lookAtHero(LobbyTour& tour) {
    checkUserPlayProgress(UserStep::BotBar_Train);
    co_await openHero(tour);
    co_await say("tour_hero");
    co_await leaveHero(tour);
}

Routine toTraining(LobbyTour& tour) {
    co_await say("tour_train");
    co_await tour.point("h_Botbar_Hero", nextScreen);
}

// Null when the latest popup is not a hero's or has no hero yet. Both isGrown and canGrow turn
// that into false.
UserHeroPtr heroInPopup() { // as he is shown
    auto* popup = dynamic_cast<HeroDetailPopupController*>(PopupZManager::getLatestPopup());
    return popup && popup->userHero() ? LevelUps::GetInstance().shown(popup->userHero()) : nullptr;
}
bool isGrown() {
    auto hero = heroInPopup();
    return hero && hero->reachedMaxLevel();
}
bool canGrow() {
    auto hero = heroInPopup();
    auto& levelUps = LevelUps::GetInstance();
    return hero && !hero->reachedMaxLevel() && levelUps.coinsToNextLevel(*hero) <= levelUps.coins();
}

Routine train(LobbyTour& tour) {
    co_await say("tour_training");
    constexpr int manyTaps = 1000;
    // Each level may take taps of its own, so the usual three would end the finger too early. The
    // wait ends at the highest level, when the coins don't reach for the next one, or when the
    // popup is closed.
    co_await tour.point("hu_Hero_Upgrade_Btn", [] { return !canGrow(); }, manyTaps);
    if (isGrown()) co_return;
    co_await say("tour_later"); // he has to earn more
    co_await tour.point("h_HeroDetailPopup_BackBtn", [] { return !PopupZManager::getLatestPopup(); });
    // Puts the asked step off, so that the lobby offers something else meanwhile, and goes on here
    // if he brings a hero to the highest level on this screen after all.
    co_await tour.setFree(isGrown);
}
Routine trainHero(LobbyTour& tour) {
    checkUserPlayProgress(UserStep::BotBar_Train_2);
    co_await openHero(tour);
    checkUserPlayProgress(UserStep::Show_Level_Up_Tips);
    co_await explain(18);
    co_await train(tour);
    // train goes by the levels as LevelUps shows them, hasTrained by the hero list itself. The
    // step is marked only once that list has the highest level too.
    co_await HeroChanges::GetInstance().settleHeroes();
    co_await until(hasTrained); // whether he still looks at him or not; if the server refused, the game begins anew
    finish(Finished_LEVEL_UP);
    checkUserPlayProgress(UserStep::HeroUpgrade);
    co_await leaveHero(tour);
}

Routine toEvolution(LobbyTour& tour) {
    co_await say("tour_evolve");
    co_await tour.point("h_Botbar_Hero", nextScreen);
}

// Starts with the first hero, who needn't be the one that was trained, hence the second call of
// train. It returns only with a grown hero in the popup.
Routine chooseToEvolve(LobbyTour& tour) {
    co_await openHero(tour);
    if (!isGrown()) co_await train(tour); // it was another one
    co_await say("tour_grown");
    checkUserPlayProgress(UserStep::Show_Evolve_Tips);
    co_await explain(9);
    co_await tour.point("hu_Hero_Evolve", nextScreen);
}

Routine evolve(LobbyTour& tour) {
    auto* button = findActive(UIRoot::GetInstance().object(), "HeroUpgradeLayer/evolveButton");
    if (button && button->component<TouchArea>()->touchable()) co_await say("tour_evolving"); // else it says what lacks
    co_await tour.point("hu_Hero_Evolve_ConfirmBtn");
    // Reached only if he followed the finger, since point with a tag alone doesn't return
    // otherwise. The mark and the own step come before the last wait because the next screen ends
    // the routine there.
    finish(Finished_HERO_EVOLVE);
    checkUserPlayProgress(UserStep::EvolveHero);
    // Makes leaveHero the first fitting rule when the hero list shows again. lead clears the bit
    // in the lobby.
    tour.ownSteps |= LobbyTour::onTheWayHome;
    co_await tour.point("hu_Hero_Evolve_ConfirmBtn", nextScreen); // once more, if the server refused
}

// --- Missions

Routine toFirstStage(LobbyTour& tour) {
    checkUserPlayProgress(UserStep::Train_BackTo_Lobby);
    co_await say("tour_stage_1");
    co_await tour.point("s_Lobby_Battle", nextScreen);
}
Routine toSecondStage(LobbyTour& tour) {
    {
        // The block takes this arrow away before the finger at the battle button appears.
        Guide wish("arrow_Side_Mission");
        co_await say("tour_stage_2");
    }
    checkUserPlayProgress(UserStep::Upgrade_BackTo_Lobby);
    co_await tour.point("s_Lobby_Battle", nextScreen);
}
Routine toThirdStage(LobbyTour& tour) {
    checkUserPlayProgress(UserStep::Evolve_BackTo_Lobby);
    co_await say("tour_stage_3");
    co_await tour.point("s_Lobby_Battle", nextScreen);
}

Routine chooseLand(LobbyTour& tour) {
    checkUserPlayProgress(UserStep::Enter_Main_Mission);
    co_await tour.point("s_Theme_1_Node", nextScreen);
}
Routine chooseFirstStage(LobbyTour& tour) {
    return tour.point("s_Stage_1_Node", nextScreen);
}
Routine chooseSecondStage(LobbyTour& tour) {
    return tour.point("s_Stage_2_Node", nextScreen);
}
Routine chooseThirdStage(LobbyTour& tour) {
    return tour.point("s_Stage_3_Node", nextScreen);
}
Routine chooseHelper(LobbyTour& tour) {
    checkUserPlayProgress(UserStep::Select_Friend);
    co_await tour.point("s_Select_Battle_Friend", nextScreen);
}
Routine chooseFirstHelper(LobbyTour& tour) {
    co_await say("tour_helper");
    co_await chooseHelper(tour);
}
Routine setOut(LobbyTour& tour) {
    return tour.point("s_Go_Battle_Btn", nextScreen);
}

Routine leaveResults(LobbyTour& tour) {
    co_await until(shown("MissionCompleteLayerV2/lobbyButton"));
    // Said only while the training is still ahead. After later stages the finger alone shows the
    // way.
    if (!(finishedSteps() & Finished_LEVEL_UP)) co_await say("tour_won");
    co_await tour.point("s_MissionComplete_LobbyBtn", nextScreen);
}

// --- Gifts

Routine toShop(LobbyTour& tour) {
    co_await say("tour_gift");
    co_await tour.point("g_Shop_Btn", nextScreen);
}

// The step is never marked here: bought reads the account's steps, and failing that the next lobby
// infers the purchase from the gift being gone from sale.
Routine buyGift(LobbyTour& tour) {
    checkUserPlayProgress(UserStep::Enter_Shop);
    auto bought = [] { return (finishedSteps() & Finished_SHOP_PURCHASE) != 0; };
    co_await until(nothingOpen); // what is for sale has come
    {
        Guide gift("g_Newbie_Gift");
        co_await say("tour_shop");
    }
    co_await say("tour_shelf");
    co_await tour.point("g_Gift_Tab");
    constexpr int tries = 3;
    // A try that ends with everything closed but nothing bought, as after a refusal or a cancelled
    // payment, starts again with the gift. After three of them setFree puts the purchase off.
    for (int i = 0; i < tries && !bought(); ++i) {
        co_await tour.point("g_Gift_Coin_Item", opened("ProductInfoPopup"));
        co_await tour.point("ConfirmPanel");
        // Leaves time for whatever the confirmation opens. Without the pause nothingOpen could
        // hold between two popups and start another try.
        co_await seconds(1);
        co_await until([&] { return bought() || nothingOpen(); });
    }
    if (!bought()) co_await tour.setFree(bought);
    checkUserPlayProgress(UserStep::Buy_Pack);
    PopupZManager::CloseAllPopups(true);
    co_await say("tour_bought");
    co_await tour.point("h_Botbar_Hero", nextScreen);
}

Routine toGoddess(LobbyTour& tour) {
    co_await say("tour_wish");
    co_await tour.point("g_Lobby_Goddess", nextScreen);
}
Routine claimWish(LobbyTour& tour) {
    co_await tour.point("g_Lobby_Claim_Btn", shown("GoddessMissionLayer/receivedStamp"));
    // The mark waits for the counters and popups, so if he is interrupted before that, the step
    // stays open and the lobby leads him here again.
    co_await until([] { return !LobbySceneController::GetInstance().countersHeld() && nothingOpen(); }); // all is seen
    checkUserPlayProgress(UserStep::Goddess_Mission);
    finish(Finished_SIDE_MISSION);
    co_await tour.point("s_Botbar_Lobby", nextScreen);
}

// If no bonus is due, the whole block is skipped and the step still counts as finished; the tour
// can't be held up by a reward that was claimed already.
Routine claimBonus(LobbyTour& tour) {
    if (bonusIsDue()) {
        co_await say("tour_bonus");
        co_await tour.point("l_Login_Bonus");
        // Sent right after the tap, before the waits that another screen could cut short. The same
        // call below then sends nothing if the mark has arrived.
        finish(Finished_DAILY_REWARD);
        co_await tour.point("l_Login_Bonus", [] { return !bonusIsDue(); }); // once more, if the server refused
        co_await until(opened("LoginBonusPopup"));
    }
    finish(Finished_DAILY_REWARD);
    checkUserPlayProgress(UserStep::Login_Bonus);
    checkUserPlayProgress(UserStep::Lobby_Dialog);
    co_await say("tour_farewell");
    Tutorial::GetInstance().onTutorialCompleted();
    // The condition is made and asked at once. The finger has no cover here, so he may look at the
    // gifts as long as he likes.
    if (opened("LoginBonusPopup")()) {
        Guide close(
            GuideMark{.tag = "all gifts", .finger = {{0, 0}}, .widget = "LoginBonusPopup/closeBtn", .cover = false});
        co_await until([] { return !PopupZManager::getLatestPopup(); });
    }
    co_await until(nothingOpen);
    auto& hub = LobbySceneController::GetInstance();
    hub.queueUnlockDialogs();              // once the sky has opened, all that opened with it counts as told
    co_await hub.startPendingCoroutines(); // the sky opens
    // Called directly because no layer is shown anew at this point, and lead wouldn't run by
    // itself.
    co_await tour.leadToStars("LobbyLayer");
}

// --- New heroes, and a place for them

Routine toSummon(LobbyTour& tour) {
    co_await say("tour_summon");
    co_await tour.point("hs_Botbar_HeroSummon", nextScreen);
}
Routine summon(LobbyTour& tour) {
    co_await explain(10);
    // Set before the tap, which leads to another screen. Back on the summon screen the table asks
    // first whether the first draw is still open, and only then does this bit choose leaveSummon.
    tour.ownSteps |= LobbyTour::onTheWayHome;
    co_await tour.point("hs_FirstDraw_Btn", nextScreen);
}
Routine touchDoor(LobbyTour& tour) {
    checkUserPlayProgress(UserStep::SummonHero_Btn);
    // Held as a Ref and tested again after the dialog, because the screen may have changed while
    // he was reading.
    Ref keeper(findActive(UIRoot::GetInstance().object(), "GachaLayer/goddessAnim"));
    if (keeper) keeper->setActive(false); // she can't stand behind her own words
    co_await say("tour_door");
    if (keeper) keeper->setActive(true);
    co_await until(opened("HeroDetailPopup"));
    // A copy of the usual mark with another path, since the popup opens over a different screen
    // here. The mark that find returns stays as it is.
    GuideMark close = *GuideMark::find("h_HeroDetailPopup_BackBtn");
    close.widget = "HeroDetailPopup/backBtn";
    co_await tour.point(std::move(close));
}
Routine leaveSummon(LobbyTour& tour) {
    checkUserPlayProgress(UserStep::SummonHero);
    co_await tour.goHome();
}

Routine toTeams(LobbyTour& tour) {
    checkUserPlayProgress(UserStep::Summon_BackTo_Lobby);
    co_await say("tour_teams");
    auto menuOpens = shown("BotBar/heroTeamBtn");
    constexpr int tries = 3; // a tap beside it folds the menu up again
    // Each turn opens the menu, if it isn't open, and points at the team entry until that is
    // tapped or the menu folds up. Only a turn that brought no new screen reaches the next one;
    // after three he is left free.
    for (int i = 0; i < tries; ++i) {
        co_await tour.point("h_Botbar_Base", menuOpens);
        checkUserPlayProgress(UserStep::BotBar_Base);
        Guide team("t_BotBar_HeroTeam");
        co_await until([&] { return team.over() || !menuOpens(); });
        co_await seconds(1); // the next screen ends this
    }
    co_await tour.setFree(nextScreen);
}
// Who came last of those that master thunder, as the one whose place he takes; else the usual place
GuideMark newcomerInPicker() {
    GuideMark mark = *GuideMark::find("t_SelectMember4");
    auto* picker = dynamic_cast<HeroSelectorPopupController*>(PopupZManager::getLatestPopup());
    int newest = 0;
    auto members = UserHeroTeam::GetUserHeroIdsFromTeam();
    // The highest userHeroId counts as the latest. With thunder heroes 12, 31 and 40, of whom 40
    // is in the team, 31 is chosen. If there is none, newest stays 0.
    for (auto& hero : *UserHeroList::current())
        if (hero->heroData && hero->heroData->real_element.type == Element::Thunder &&
            std::ranges::find(members, hero->userHeroId) == members.end())
            newest = std::max(newest, hero->userHeroId);
    if (auto* icon = picker ? picker->heroes->iconOf(newest) : nullptr)
        mark.finger = {GuideMark::placeOf(icon->object())};
    return mark;
}
Routine changeTeam(LobbyTour& tour) {
    co_await say("tour_place");
    co_await tour.point("t_TeamNode_Member4", opened("HeroSelectorPopup"));
    // The place is worked out only now, because the picker has to be the latest popup for its
    // icons to be found.
    co_await tour.point(newcomerInPicker());
    checkUserPlayProgress(UserStep::Change_Leader);
    finish(Finished_SET_THUNDER_HERO);
    co_await tour.goHome();
}

// --- What is played where

struct Rule {
    // Compared with the name of the layer's object, so both have to change together.
    std::string_view screen;
    // The bits of ownSteps share this number with those of the account, which is why heroSeen and
    // onTheWayHome can stand in the table and must not collide with an account step.
    int finished, open;     // steps: all of these, and none of those
    // Empty means that no stage matters. For the rules of one screen the order decides: stage_1
    // stands before stage_2, so the earliest stage not yet won is shown.
    std::string_view stage; // to be won yet
    Routine (*play)(LobbyTour&);
};
// The first one that fits
constexpr Rule rules[] = {
    {"LobbyLayer", 0, Finished_STAGE_BATTLE | LobbyTour::heroSeen, "", toFirstHero},
    {"LobbyLayer", 0, Finished_STAGE_BATTLE, "", toFirstStage},
    {"LobbyLayer", 0, Finished_SHOP_PURCHASE, "", toShop},
    {"LobbyLayer", 0, Finished_LEVEL_UP, "", toTraining},
    {"LobbyLayer", 0, Finished_SIDE_MISSION, "stage_2", toSecondStage},
    {"LobbyLayer", 0, Finished_SIDE_MISSION, "", toGoddess},
    {"LobbyLayer", 0, Finished_HERO_EVOLVE, "", toEvolution},
    {"LobbyLayer", 0, 0, "stage_3", toThirdStage},
    {"LobbyLayer", 0, Finished_FIRST_DRAW, "", toSummon},
    {"LobbyLayer", 0, Finished_SET_THUNDER_HERO, "", toTeams},
    {"LobbyLayer", mandatory & ~Finished_DAILY_REWARD, 0, "", claimBonus},

    {"MainMissionLayerV2", 0, 0, "stage_3", chooseLand},
    {"StageLayer", 0, 0, "stage_1", chooseFirstStage},
    {"StageLayer", 0, 0, "stage_2", chooseSecondStage},
    {"StageLayer", 0, 0, "stage_3", chooseThirdStage},
    {"FriendDetailLayer", 0, Finished_STAGE_BATTLE, "", chooseFirstHelper},
    {"FriendDetailLayer", 0, 0, "stage_3", chooseHelper},
    {"MissionDetailLayer", 0, 0, "stage_3", setOut},
    {"MissionCompleteLayerV2", 0, Finished_SET_THUNDER_HERO, "", leaveResults},

    {"HeroInventoryLayer", LobbyTour::onTheWayHome, 0, "", leaveHero},
    {"HeroInventoryLayer", 0, Finished_STAGE_BATTLE, "", lookAtHero},
    {"HeroInventoryLayer", 0, Finished_LEVEL_UP, "", trainHero},
    {"HeroInventoryLayer", Finished_SIDE_MISSION, Finished_HERO_EVOLVE, "", chooseToEvolve},
    {"HeroUpgradeLayer", Finished_SIDE_MISSION, Finished_HERO_EVOLVE, "", evolve},

    {"Shop2Layer", Finished_STAGE_BATTLE, Finished_SHOP_PURCHASE, "", buyGift},
    {"GoddessMissionLayer", 0, Finished_SIDE_MISSION, "", claimWish},
    {"HeroSummonLayer", Finished_STAGE_BATTLE, Finished_FIRST_DRAW, "", summon},
    {"GachaLayer", 0, Finished_SET_THUNDER_HERO, "", touchDoor},
    {"HeroSummonLayer", LobbyTour::onTheWayHome, 0, "", leaveSummon},
    {"TeamEditLayer", Finished_FIRST_DRAW, Finished_SET_THUNDER_HERO, "", changeTeam},
};
} // namespace

// The two star steps are not mandatory but count here, so somebody who has finished the main tour
// still gets the component for leadToStars.
void LobbyTour::join() {
    constexpr int all = mandatory | Finished_STAR_EXTRACTION_SINGLE | Finished_STAR_EXTRACTION_GROUP;
    if ((finishedSteps() & all) != all) UIRoot::GetInstance().scene().addChild("LobbyTour").add<LobbyTour>();
}

void LobbyTour::onCreated() {
    // The callback holds this and is assigned, not added, so it replaces any earlier one, and
    // onDestroyed has to empty it again.
    LayerController::GetInstance().onLayerShow = [this](Layer& layer) {
        // Must come before start, so that two steps never point at different things at once.
        stopRoutine("step");
        start(lead(layer.object().name), "step");
    };
    // showWayToSky compares this count with an earlier one to notice a tap anywhere.
    WidgetEventZManager::GetInstance().onClick.add(this, [this](Object&) { ++_taps; });
}
void LobbyTour::onDestroyed() {
    LayerController::GetInstance().onLayerShow = nullptr;
}

Routine LobbyTour::lead(std::string screen) {
    // Lets the call from onLayerShow return before any rule is chosen or played.
    co_await nextFrame();
    co_await until(screenStands);
    if (screen == "LobbyLayer") {
        co_await until(nothingOpen);
        // Comes before the steps are read, so that marks lost earlier are sent again before the
        // table is asked.
        finish(stepsDone());
        ownSteps &= ~onTheWayHome;
    }
    int steps = finishedSteps() | ownSteps;
    if ((steps & mandatory) == mandatory) co_return co_await leadToStars(std::move(screen));
    // A step put off counts against open but not towards finished. With the training put off,
    // toTraining no longer fits and stage_2 comes next if it isn't won; claimBonus still has to
    // wait until the training is really done.
    auto fitting = [&] {
        return std::ranges::find_if(rules, [&](auto& rule) {
            return rule.screen == screen && (steps & rule.finished) == rule.finished &&
                   !((steps | _putOff) & rule.open) && (rule.stage.empty() || !isWon(rule.stage));
        });
    };
    auto rule = fitting();
    if (screen == "LobbyLayer" && rule == std::end(rules)) { // nothing else is left to do
        // The second search meets the costly steps again. If only the training is left and was put
        // off, the first search finds nothing and this one finds toTraining.
        _putOff = 0;
        rule = fitting();
    }
    // Kept for setFree, which may have to put these steps off. Zero means that no rule fits or
    // that the rule has no open steps.
    _asked = rule == std::end(rules) ? 0 : rule->open;
    co_await (rule == std::end(rules) ? setFree(nextScreen) : rule->play(*this)); // he may have strayed
}

Routine LobbyTour::point(std::string tag) {
    return point(*GuideMark::find(tag));
}
// Returns only if he followed the mark; otherwise it ends in a wait for the next screen. Callers
// may therefore record the deed right after it.
Routine LobbyTour::point(GuideMark mark) {
    // Optional, so that the guide can be removed before setFree puts up its own finger.
    std::optional<Guide> guide(mark);
    co_await guide->ended();
    bool followed = guide->followed();
    guide.reset();
    if (!followed) co_await setFree(nextScreen);
}

// When this returns, done has held, whether the finger or he himself brought it about. If the
// guide is over first, he is free until then.
Routine LobbyTour::point(std::string tag, std::function<bool()> done, int taps) {
    {
        Guide guide(tag, taps);
        co_await until([&] { return done() || guide.over(); });
    }
    if (!done()) co_await setFree(std::move(done));
}

Routine LobbyTour::setFree(std::function<bool()> done) {
    constexpr int costly = Finished_SHOP_PURCHASE | Finished_LEVEL_UP | Finished_HERO_EVOLVE;
    // Only the steps that need coins can be put off. If toTeams gives up, its step is not among
    // them and the next lobby asks for it again at once.
    _putOff |= _asked & costly; // the missions ahead bring coins
    // In the shop the finger home waits until his energy reaches this: with 3 it stays away until
    // he has 5 or more, with 7 it comes at once.
    constexpr int forAStage = 5;
    // Whoever came to the shop for energy may buy it first.
    if (!_asked && !isWon("stage_3") && LobbySceneController::GetInstance().isOpen("Shop2Layer"))
        co_await until([&] { return done() || User::current()->energy >= forAStage; });
    // Declared outside the condition so that the finger lasts through the wait below. In the lobby
    // it stays empty.
    std::optional<Guide> wayHome;
    if (!LobbySceneController::GetInstance().isOpen("LobbyLayer")) {
        GuideMark mark = *GuideMark::find("s_Botbar_Lobby");
        mark.cover = false;
        wayHome.emplace(mark);
    }
    co_await until(std::move(done));
}

Routine LobbyTour::goHome() {
    {
        // Keeps his taps from opening anything while the popups close and the lobby is on its way.
        // It ends with the block, before the finger needs a tap.
        InputLock step;
        PopupZManager::CloseAllPopups(true);
        co_await seconds(1);
        LayerController::GetInstance().whenIdle([] { LobbySceneController::GetInstance().home(); });
        // Normally the lobby appears during this wait and stops the routine. The finger below is
        // reached only if it hasn't come in that time.
        co_await seconds(Guide::patience); // home ends this step
    }
    co_await point("s_Botbar_Lobby", nextScreen); // something kept him
}

Routine LobbyTour::showWayToSky() {
    constexpr std::string_view shownOn = "Tutorial_Way_To_Sky"; // on which day
    auto& files = UserDefaultZManager::GetInstance();
    auto& hub = LobbySceneController::GetInstance();
    // The number of the day, not the time, so that equality with the saved number means that he
    // was asked today.
    auto today = DateTimeHelper::getCurrentTimeStamp() / DateTimeHelper::day;
    if (!hub.isFeatureUnlocked("constellation") || files.Load<std::int64_t>(shownOn, FileType::UserDefault) == today)
        co_return;
    co_await until([] { return nothingOpen() && !shown("BotBar/constellationLock")(); });
    hub.bars().closeMenus(); // one may show what else has opened
    // Saved before the first finger, so ignoring it counts as asked. If he leaves during the wait
    // above, the next visit tries again.
    files.Save(today, shownOn, FileType::UserDefault);
    auto menuOpens = shown("BotBar/skyBtn");
    for (auto* tag : {"11.6", "11.0"}) { // its menu, and the entry there
        Guide guide(tag);
        // The count is taken anew in each turn, and any tap ends the wait, not only one on the
        // shown button. Whether the menu is open half a second later tells if he followed.
        co_await until([this, taps = _taps] { return _taps != taps; });
        co_await seconds(0.5);
        if (!menuOpens()) co_return; // he wants something else
    }
}

Routine LobbyTour::leadToStars(std::string screen) {
    auto lesson = Extraction::lesson();
    if (lesson == Extraction::Lesson::Done) co_return;
    bool alone = lesson == Extraction::Lesson::Alone;
    if (screen == "LobbyLayer") co_return co_await showWayToSky();
    if (screen == "SelectConstellationLayer" && alone) co_return co_await findStar();
    if (auto* gathering = dynamic_cast<ExtractionLayer*>(LayerController::GetInstance().getCurrentLayer())) {
        // Set before the checks below, because the end of an extraction has to be handled even
        // where no finger is shown.
        auto& finished = gathering->OnClickExtractCompletePopUp;
        finished.clear();
        finished.add(this, [this](ExtractionLayer& over) {
            if (Extraction::lesson() != Extraction::Lesson::Done) return over.openSky();
            // The event comes from outside the step, which may still be pointing, so that one is
            // stopped before leaveSky takes its name.
            stopRoutine("step");
            start(leaveSky(), "step");
        });
        if (auto star = Extraction::running(); star && star->star.constellationId > 0) co_return; // not the lesson's
    }
    // An empty tag means that the screen is known but gets no finger: while the lesson is Alone,
    // the list of friends has none.
    const struct {
        std::string_view screen, tag;
    } marks[] = {{"ConstellationLayer", "11.1"},
                 {"FriendExtractLayer", alone ? "" : "11.6.4"},
                 {"ExtractionLayer", alone ? "11.5.4" : "11.7.2"}};
    auto mark = std::ranges::find_if(marks, [&](auto& mark) { return mark.screen == screen; });
    if (mark == std::end(marks) || mark->tag.empty()) co_return;
    Guide guide(mark->tag);
    co_await guide.ended();
}

Routine LobbyTour::findStar() {
    // A Ref, since the layer can go during any of the waits below; the loop tests it after each of
    // them.
    Ref sky(dynamic_cast<SelectConstellationLayer*>(LayerController::GetInstance().getCurrentLayer()));
    if (sky->constellationId() > 0) co_return;                // where a friend's star is, with which he helps
    auto inView = [this, sky]() -> std::optional<glm::vec2> { // on the canvas
        if (sky->stars().empty()) return {};
        auto& star = *sky->stars().front()->starData();
        auto at = sky->inputController().viewportOf({star.x, star.y});
        // Shares of the view, from 0 to 1: a star at 0.75, 0.5 is in view, and on a canvas 1000
        // wide its finger stands 250 right of the middle. At a height of 0.8 it counts as hidden.
        constexpr float side = 0.1f, below = 0.15f, above = 0.74f; // not behind the words on top
        if (!at || at->x < side || at->x > 1 - side || at->y < below || at->y > above) return {};
        return (*at - 0.5f) * visibleCanvas(world().service<Screen>()).size();
    };
    // From the nearest goal to the farthest: a star already aimed at, then one in view, then the
    // push that turns the sky.
    auto next = [&]() -> GuideMark {
        if (auto* star = sky->TargetStar()) // whoever turns away from it is led back
            return *GuideMark::find(Extraction::running()              ? "11.5.3"
                                    : star->starData()->isDetermined() ? "11.5"
                                                                       : "11.4");
        if (auto place = inView()) return {.tag = "star", .finger = {*place}, .cover = false};
        GuideMark push = *GuideMark::find("11.2.3"); // how to turn the sky: up to the right, unless the arrow says else
        if (auto* arrow = sky->object().componentBelow<UI_ConstellationStarTracer>()) {
            // Turning the height over around the middle reverses the movement but keeps it in
            // place: points at 100 and 300 have their middle at 200 and become 300 and 100.
            float middle = (push.finger.front().y + push.finger.back().y) / 2;
            for (auto& point : push.finger) {
                if (arrow->object().position().x < 0) point.x = -point.x;
                if (arrow->object().position().y < 0) point.y = 2 * middle - point.y;
            }
        }
        return push;
    };
    std::string before;
    while (sky && Extraction::lesson() == Extraction::Lesson::Alone) {
        GuideMark mark = next();
        // Worked out afresh, so a finger whose star has moved on the screen no longer fits. Only
        // tag and finger are compared; the cover may be changed below.
        auto fits = [&] {
            GuideMark now = next();
            return now.tag == mark.tag && now.finger == mark.finger;
        };
        co_await seconds(0.3);
        if (!sky || !fits()) continue;                                          // it is turning
        // The same covering mark twice in a row loses its cover the second time. Marks without a
        // cover don't touch before, so a look around in between doesn't bring the cover back.
        mark.cover = mark.cover && std::exchange(before, mark.tag) != mark.tag; // he may say no, and leave
        Guide guide(mark);
        // The sky is asked first, because fits uses it.
        co_await until([&] { return !sky || guide.over() || !fits(); });
    }
}
Routine LobbyTour::leaveSky() {
    co_await say("tour_sky");
    co_await goHome();
}
