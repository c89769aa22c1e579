/*
 * Runs the daily throw of the gift die, and the lobby drawer that shows the streak it builds. The
 * layer shuffles the gifts over the faces, asks the server for a draw, rolls the die to the face
 * with the drawn gift, and then shows that gift. Both classes read the shared UserLuckyDrawInfo;
 * the reply handler replaces it before the throw is seen, so later readers find the new draw
 * counted. The first draw of a day also saves a state under eventKey, by which the drawer knows on
 * being enabled that a new mark is due.
 */
#include "game/features/events/LuckyDraw.h"

#include "engine/anim/Tween.h"
#include "engine/base/AtEnd.h"
#include "engine/device/Reporting.h"
#include "engine/draw/Camera.h"
#include "engine/input/Input.h"
#include "engine/text/TextStore.h"
#include "game/core/InfoController.h"
#include "game/core/NumberText.h"
#include "game/core/Texts.h"
#include "game/core/UserDefaultZManager.h"
#include "game/hub/LobbyPlace.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/Entries.h"
#include "game/model/ResponseParserHelper.h"
#include "game/net/ActionName.h"
#include "game/net/ServerConnection.h"
#include "game/net/UIAtlasManager.h"
#include "game/purchases/ShopManager.h"
#include "game/ui/GeneralPopupController.h"
#include "game/ui/RewardPicture.h"
#include "game/ui/SoundZManager.h"

#include <numeric>
#include <random>

COMPONENT(DrawDailyRewardLayer)
COMPONENT(UI_DailyRewardDrawer)
LOBBY_SCREEN(DrawDailyRewardLayer, {.background = BGTag::StageMap})
LOBBY_WIDGET(luckyDraw, UI_DailyRewardDrawer)

namespace {
constexpr std::string_view eventKey = "drawerShowEventState";
constexpr int noPrice = -1; // no draw can be bought
constexpr std::size_t faces = Mesh::FaceCount;

std::shared_ptr<const UserLuckyDrawInfo> drawInfo() {
    return InfoController::GetInstance().getInstanceInfo<UserLuckyDrawInfo>();
}
// Both lists have to be long enough: showDie takes six pictures from the one, and showReward looks
// up the drawn gift in the other.
bool mayThrow() { // and knows six gifts
    auto state = drawInfo();
    return state && state->canDraw() && state->rewardList.size() >= faces &&
           state->rewardSpriteNameList.size() >= faces;
}
void saveEvent(DrawerShowEventState state) {
    UserDefaultZManager::GetInstance().Save(static_cast<int>(state), eventKey, FileType::UserDefault);
}
// UIAtlasManager is tried first, and the die's atlas if that fails. A sprite whose name is in
// neither is switched off, so that it doesn't keep an earlier picture.
void showPicture(Sprite& sprite, std::string_view name) {
    sprite.object().setActive(UIAtlasManager::SetSprite(name, sprite) || sprite.setSprite(LuckyDie::atlas, name));
}
// Sends one event for each item gained, or a single "unknown" if there are none. It has to run
// after the reply is read: the day is then the new one of the streak, while the cost was kept from
// before the draw.
void report(const LuckyDraw& drawn) {
    auto tell = [&, action = fmt::format("Luck Draw Day {}", drawInfo()->consecutive_day)](const std::string& label) {
        Reporting::GetInstance().event("Luck Draw", action, label, drawn.original_require_credit);
    };
    auto items = drawn.gainedReward.TryGetItem();
    for (auto& [item, quantity] : items) tell(localised(item->name));
    if (items.empty()) tell("unknown");
}
// The callers take an empty string as no bonus for that day.
std::string bonusOf(int day, std::string_view picture) {
    auto settings = LocalSettingData::current();
    return textAt(objectAt(settings->dailyLuckyDrawRewardMultipleDict, std::to_string(day)), picture).value_or("");
}
} // namespace

// original_draw_count is the count before this draw; the reply handler needs it to tell the first
// draw of the day from later ones.
Request<LuckyDraw> ActionDailyLuckyDraw(const std::string& draw_date, int original_draw_count) {
    return {ActionName::ACTION_DAILY_LUCKY_DRAW,
            {{"c", "u"}, {"a", "d"}, {"k", draw_date}, {"i", R"({"us":[]})"}},
            [original_draw_count](const Dict& reply) {
                LuckyDraw drawn;
                // If the reply names no credit for the next draw, the price stays noPrice, and
                // updateUI shows a dash and a button that can't be touched.
                int count = 0, price = noPrice;
                readEntries(reply, "today_draw_count", count, "reward_index", drawn.rewardIdx, "reward",
                            drawn.gainedReward, "reward_asset", drawn.rewardAssetKey);
                readOptional(objectAt(reply, "next_requirement"), "credit", price);
                auto known = drawInfo();
                // A copy is changed and then set in place of the old info, so draw, which still
                // holds the old one, sees no change in it.
                UserLuckyDrawInfo state = known ? *known : UserLuckyDrawInfo();
                // Kept before the price of the next draw overwrites it, since report wants what
                // this one cost.
                drawn.original_require_credit = state.require_credit;
                // A count going from 0 to 1 makes a streak of 2 days one of 3; a second draw that
                // day, from 1 to 2, leaves it at 3.
                bool firstToday = original_draw_count == 0 && count == 1;
                if (firstToday) ++state.consecutive_day;
                state.today_draw_count = count;
                state.require_credit = price;
                InfoController::GetInstance().setInstanceInfo(std::move(state));
                if (reply.contains("i")) ResponseParserHelper::update(objectAt(reply, "i"));
                if (firstToday) saveEvent(DrawerShowEventState::Ready_To_Show);
                return drawn;
            }};
}

void DrawDailyRewardLayer::onCreated() {
    LobbyScreen::onCreated();
    // The steps of the drag are summed up, since pull wants the whole way from where the finger
    // came down. Divided by half the visible height, 320 on a canvas 1280 high make a pull of 0.5.
    touchDetector->drags.add([this](glm::vec2 way) {
        _way += way;
        luckyDice->pull(_way / (visibleCanvas(world().service<Screen>()).size().y / 2));
    });
    // The flag isn't looked at: any press event starts the sum again from zero and lets the die
    // turn back.
    touchDetector->presses.add([this](bool) {
        _way = {};
        luckyDice->letGo();
    });
}

// The die is laid out before the screen has finished coming in. updateUI then finds it active and
// doesn't shuffle it again before the player's eyes.
void DrawDailyRewardLayer::Show() {
    LobbyScreen::Show();
    if (mayThrow()) showDie();
}

void DrawDailyRewardLayer::OnShowDone() {
    LobbyScreen::OnShowDone();
    updateUI();
}

// Makes the screen ready for the next throw, both on entering and after the done button. It leaves
// the screen when no throw is possible any more, so the done button also serves as the way out.
void DrawDailyRewardLayer::updateUI() {
    if (!mayThrow()) return back();
    if (!diceView->activeSelf()) showDie(); // another one after each throw
    start(moveHint(), "hint");
    int price = drawInfo()->require_credit;
    drawButton->object().setActive(true);
    drawButton->setTouchable(price != noPrice);
    doneButton->object().setActive(false);
    for (auto* shown : {&rewardSprite->object(), &rewardLabel->object(), &bonusSprite->object()})
        shown->setActive(false);
    if (_glow) _glow->despawnFX();
    priceLabel->setText(price == noPrice ? "-" : price == 0 ? localised("[[common_free]]") : grouped(price));
}

// _faces[i] is the face that gift i lies on. Shuffling the numbers 0 to 5 gives each face exactly
// one gift: with {3, 0, 5, 1, 4, 2}, gift 2 is painted on face 5, and a rewardIdx of 2 later rolls
// the die to face 5. The order must therefore stay as it is until roll has read it.
void DrawDailyRewardLayer::showDie() {
    auto& gifts = drawInfo()->rewardSpriteNameList;
    std::vector<std::string> pictures(faces);
    _faces.resize(faces);
    std::iota(_faces.begin(), _faces.end(), 0);
    std::shuffle(_faces.begin(), _faces.end(), std::mt19937(std::random_device()()));
    for (std::size_t i = 0; i < faces; ++i) pictures[_faces[i]] = gifts[i];
    diceView->setActive(true);
    luckyDice->show(pictures);
}

// Runs until draw stops it by its name. The guard hides the hint however the routine ends, and
// tests its own reference because the object may be gone by then.
Routine DrawDailyRewardLayer::moveHint() {
    hint->setActive(true);
    AtEnd hide([hint = hint] {
        if (hint) hint->setActive(false);
    });
    for (;;) {
        // Each round starts from the same place, so the moves don't add up.
        hint->setPosition({293, -233, 0});
        co_await moveAxis(*hint, 0, -7, 2);
    }
}

Routine DrawDailyRewardLayer::draw() {
    auto state = drawInfo();
    int price = state->require_credit;
    // A negative price is noPrice. These tests come before the question, so nobody is asked to pay
    // for a draw that can't be had.
    if (!state->canDraw() || price < 0 || !ShopManager::GetInstance().checkUserCredit(price)) co_return;
    if (price > 0) {
        auto question = filled(localised("[[popup_luckdraw_pay_credit]]"), {grouped(price)});
        if (co_await GeneralPopupController::Ask(question) != PopupButton::RIGHT) co_return;
    }
    // Stopped only after the player has agreed; if he declines, the hint goes on moving.
    stopRoutine("hint");
    auto bars = LobbySceneController::GetInstance().holdCounters(); // or they would tell what the die will show
    auto drawn =
        co_await ServerConnection::GetInstance().ask(ActionDailyLuckyDraw(state->draw_date, state->today_draw_count));
    if (!drawn) co_return back(); // perhaps a new day has begun, which the home tells
    report(*drawn);
    co_await roll(*drawn);
}

// Input stays locked until the done button is there. The draw comes by value, as a routine
// outlives the expression that started it.
Routine DrawDailyRewardLayer::roll(LuckyDraw drawn) {
    InputLock hold;
    drawButton->setTouchable(false);
    SoundZManager::Play("#sfx_021");
    SoundZManager::Play("#sfx_016");
    // Runs beside the roll: its effect comes after 4 seconds, shortly before the 4.2 of
    // LuckyDie::rollTime are over.
    start(burst());
    co_await luckyDice->roll(_faces.at(static_cast<std::size_t>(drawn.rewardIdx)));
    diceView->setActive(false);
    showReward(drawn);
    if (auto* glow = FXLManager::playGFX("GFX0185", stage.get())) {
        glow->setSortingOrder(1, true);
        // Remembered so that updateUI can take it away before the next throw.
        _glow = glow;
    }
    SoundZManager::Play("#sfx_011");
    drawButton->object().setActive(false);
    doneButton->object().setActive(true);
}

Routine DrawDailyRewardLayer::burst() {
    co_await seconds(4);
    if (auto* burst = FXLManager::playGFX("GFX0184", stage.get())) {
        burst->setSortingOrder(1, true);
        burst->playFX(FXLManager::PlayType::Once);
    }
    SoundZManager::Play("#sfx_017");
}

// The gift as the die has it. On some days of a streak it comes several times, which a badge beside it says.
void DrawDailyRewardLayer::showReward(const LuckyDraw& drawn) {
    showPicture(*rewardSprite, drawn.rewardAssetKey);
    auto pictures = picturesOf(drawInfo()->rewardList.at(static_cast<std::size_t>(drawn.rewardIdx)), giftKinds);
    rewardLabel->object().setActive(!pictures.empty());
    if (!pictures.empty()) rewardLabel->setText(pictures.front().amount());
    // The streak already includes today's draw here, so the first draw of the third day looks up
    // "3".
    auto bonus = bonusOf(drawInfo()->consecutive_day, "rewardSprite");
    if (bonus.empty()) return;
    showPicture(*bonusSprite, bonus);
    // The natural size has to be taken first, because the place is worked out from it.
    bonusSprite->takeNaturalSize();
    auto reward = rewardSprite->size(), badge = bonusSprite->size();
    auto place = rewardSprite->object().position();
    // Puts the badge against the right edge of the gift with their lower edges level, both being
    // placed by their centres. A gift of 200 by 200 at (0, 0) and a badge of 60 by 40 give (130,
    // -80).
    bonusSprite->object().setPosition(
        {place.x + (reward.x + badge.x) / 2, place.y - (reward.y - badge.y) / 2, place.z});
}

void UI_DailyRewardDrawer::onCreated() {
    FXLManager::playGFX("GFX0183", sparkle.get());
}

// Brings the whole drawer up to date each time it is enabled. The panel is switched off first,
// since showInfo does nothing if the panel is already in the state asked for.
void UI_DailyRewardDrawer::onEnabled() {
    auto state = drawInfo();
    for (auto& child : object().children()) child->setActive(state != nullptr);
    infoPanel->object().setActive(false);
    if (!state) return logError("there is no lucky draw");
    if (auto bonus = bonusOf(3, "infoSprite"); !bonus.empty()) showPicture(*bonusDay3, bonus);
    if (auto bonus = bonusOf(7, "infoSprite"); !bonus.empty()) showPicture(*bonusDay7, bonus);
    // A negative number would turn into a huge one as size_t and light all the marks.
    auto days = static_cast<std::size_t>(std::max(0, state->consecutive_day));
    for (std::size_t i = 0; i < marks.size(); ++i) marks[i]->object().setActive(i < days);
    drawerButton->setTouchable(state->canDraw());
    die->show(state->rewardSpriteNameList);
    die->setLively(state->canDraw());
    sparkle->setActive(state->canDraw());
    auto event = UserDefaultZManager::GetInstance().Load<int>(eventKey, FileType::UserDefault);
    if (event != static_cast<int>(DrawerShowEventState::Ready_To_Show)) return;
    showInfo(true);
    // Days count from 1 and marks from 0, so day 3 animates marks[2]; the test keeps the index
    // within the marks.
    if (0 < days && days <= marks.size()) start(showNewMark(days - 1));
}

void UI_DailyRewardDrawer::onDrawerBtnClick() {
    Reporting::GetInstance().event("", "Click", "Daily Reward Drawer", 0);
    LobbySceneController::GetInstance().open("DrawDailyRewardLayer");
}

// A panel being closed stays active until its fade ends. While the drawer button can't be touched,
// an opened panel closes by itself after 3 seconds; the pending close is stopped first, so that an
// old one can't cut a new showing short.
void UI_DailyRewardDrawer::showInfo(bool shown) {
    if (shown == infoPanel->object().activeSelf()) return;
    stopRoutine("close");
    infoPanel->object().setActive(true);
    infoPanel->setAlpha(shown ? 0 : 1);
    fadeTo(*infoPanel, shown ? 1 : 0, 0.5f).onEnd([panel = infoPanel, shown] {
        if (panel && !shown) panel->object().setActive(false);
    });
    if (shown && !drawerButton->touchable()) start(after(3, [this] { showInfo(false); }), "close");
}

Routine UI_DailyRewardDrawer::showNewMark(std::size_t day) {
    InputLock hold;
    auto& mark = *marks[day];
    mark.setAlpha(0);
    mark.object().setScale(2);
    co_await seconds(0.5f); // the panel is there
    fadeTo(mark, 1, 0.25f).ease(Ease::InCubic);
    co_await scaleTo(mark.object(), 1, 0.5f);
    // Saved last, so a showing that was broken off is repeated the next time the drawer is
    // enabled.
    saveEvent(DrawerShowEventState::Completed_Show);
}
