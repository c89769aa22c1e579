/*
 * Shows the login bonus as a chest in the lobby, counts down to the next one and hands it out.
 * Being enabled starts the countdown, which lights the chest once the time has come. A tap then
 * runs claim: it checks that there is room for the gift, asks the server, starts the next
 * countdown, plays the opening and shows a popup. The times and the next claim id come from the
 * shared UserLoginBonusInfo, which is read afresh where it may have changed.
 */
#include "game/features/events/UI_LoginBonus.h"

#include "engine/anim/Tween.h"
#include "engine/input/Input.h"
#include "engine/text/TextStore.h"
#include "game/core/InfoController.h"
#include "game/core/Texts.h"
#include "game/features/events/LoginBonusPopupController.h"
#include "game/heroes/HeroLimitPopupController.h"
#include "game/hub/LobbyPlace.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/NotificationZManager.h"
#include "game/model/User.h"
#include "game/net/ServerConnection.h"
#include "game/purchases/ShopManager.h"
#include "game/rewards/Claim.h"
#include "game/ui/FXLManager.h"
#include "game/ui/GeneralImagePopupController.h"
#include "game/ui/PopupZManager.h"

COMPONENT(UI_LoginBonus)
LOBBY_WIDGET(loginBonus, UI_LoginBonus)

namespace {
std::shared_ptr<const UserLoginBonusInfo> bonusInfo() {
    return InfoController::GetInstance().getInstanceInfo<UserLoginBonusInfo>();
}

// Seconds as days, hours or a clock. 5400 give 1.5 with the word for hours in the plural, while
// exactly 3600 stay singular; days take the plural only from two full days on, so a day and a half
// has the singular.
std::string waitText(std::int64_t left) {
    auto text = [](double number, std::string_view unit, bool several) {
        std::string word = localised(unit);
        return fmt::format("{} {}{}", withOneDecimal(number), word, several && takesPluralS(word) ? "s" : "");
    };
    constexpr std::int64_t day = DateTimeHelper::day;
    if (left >= day) return text(static_cast<double>(left) / day, "[[common_day]]", left >= 2 * day);
    if (left >= 3600) return text(static_cast<double>(left) / 3600, "[[common_hour]]", left > 3600);
    return DateTimeHelper::textFromTimeStamp(left, "mm:ss");
}

bool isHeroChest(const Reward& reward) { // only the first item counts
    auto items = reward.TryGetItem();
    return !items.empty() && items.front().first->itemType() == Item::ItemType::Chest;
}
// How many places for heroes the gift needs: the heroes it names, or else one for each chest, so 3
// chests need 3.
int heroesIn(const Reward& reward) {
    if (reward.rewardDict.contains(Reward::kHero)) return static_cast<int>(reward.TryGetHero().size());
    return isHeroChest(reward) ? reward.TryGetItem().front().second : 0;
}

// Only makes room. The claim ends afterwards, and the player has to tap the chest again.
Routine offerHeroPlaces() {
    if (!ShopManager::productOf(ShopUserItem::HeroLimit))
        co_await GeneralPopupController::Tell("[[popup_reach_hero_limit]]");
    else if (co_await GeneralPopupController::Ask(HeroLimitPopupController::question()) == PopupButton::RIGHT)
        co_await ShopManager::GetInstance().buy(ShopUserItem::HeroLimit);
}

PopupAnswer showHeroes(const std::vector<UserHeroPtr>& heroes) {
    auto& popup = PopupZManager::Create<GeneralImagePopupController>("GeneralImagePopup");
    popup.popupName = PopupName::POPUP_GENERAL_OK;
    popup.userHeroList = heroes;
    popup.setTitle("[[popup_title]]");
    if (!heroes.empty() && heroes.front()->heroData)
        popup.setDescription(
            filled(localised("[[popup_login_reward_hero_content]]"),
                   {std::to_string(heroes.front()->heroData->rarity), localised(heroes.front()->heroData->name)}));
    return PopupZManager::ShowOnce(popup);
}
} // namespace

void UI_LoginBonus::onCreated() {
    // The name keeps a second tap from starting another claim while the first still waits for a
    // popup or the server.
    claimBtn->clicks.add([this] {
        if (!runsRoutine("claim")) start(claim(), "claim");
    });
    rewardInfoShowBtn->clicks.add([] { LoginBonusPopupController::Show(false); });
}

void UI_LoginBonus::onEnabled() {
    auto bonus = bonusInfo();
    bool known = bonus && loginBonusDay(bonus->nextClaimId());
    if (!known) logError("there is no next login bonus");
    for (auto& child : object().children()) child->setActive(known);
    // After the loop, which has just switched this icon on with the other children.
    rewardIcon->object().setActive(false);
    if (!known) return;
    // The chest starts out grey; if the bonus is already due, countDown skips its loop and lights
    // it.
    showWaiting(false);
    start(countDown(), "count");
}

void UI_LoginBonus::showWaiting(bool due) {
    glow->setActive(due);
    chest->resetPose();
    chest->setColour(due ? Colour() : Colour{0.5f, 0.5f, 0.5f});
    chest->setAnimation(due ? "idle" : "box", true);
}

Routine UI_LoginBonus::countDown() {
    std::int64_t left;
    // The time is read anew each round, so a changed claim time is followed.
    while ((left = bonusInfo()->nextClaimTime() - DateTimeHelper::getCurrentTimeStamp()) > 0) {
        timerLabel->setText(waitText(left));
        // Above 3660 a wait of a minute can't skip past the last hour: 3661 becomes 3601, still
        // shown in hours. From 3660 down it ticks every second, as the clock needs. Unscaled, so a
        // slowed or halted game doesn't hold it up.
        co_await unscaledSeconds(left > 3660 ? 60 : 1);
    }
    timerLabel->setText(localised("[[common_open]]"));
    showWaiting(true);
}

Routine UI_LoginBonus::claim() {
    auto bonus = bonusInfo();
    if (DateTimeHelper::getCurrentTimeStamp() < bonus->nextClaimTime()) co_return;
    // Looked up before the request, because the claim moves the next id on and the opening still
    // has to show this day's gift.
    auto day = loginBonusDay(bonus->nextClaimId());
    if (!day) co_return;
    auto& reward = day->reward;
    // Tested before the server is asked, so a gift that has no room stays unclaimed.
    if (int heroes = heroesIn(reward); heroes > 0 && HeroLimitPopupController::isFull(heroes)) {
        co_await offerHeroPlaces();
        co_return;
    }
    auto energy = reward.TryGetEnergy(); // tested only where it is all there is
    int most = LocalSettingData::current()->maxEnergy;
    bool alone = !reward.rewardDict.contains(Reward::kHero) && reward.TryGetItem().empty();
    // With a limit of 100 and 95 in hand, a gift of 10 is refused, as 105 is over; one of 5 just
    // fits.
    if (energy && alone && *energy + User::current()->energy > most) {
        co_await GeneralPopupController::Tell(filled(localised("[[popup_energy_limit]]"), {std::to_string(most)}));
        co_return;
    }

    auto bars = holdBars();
    auto given = co_await ServerConnection::GetInstance().ask(ActionClaimLoginBonus());
    // Either the request itself failed or it brought no claim.
    if (!given || !*given) co_return;
    // Read after the reply, so this is the time of the following bonus.
    NotificationZManager::GetInstance().scheduleNewNotification(ReceiveType::Login_Bonus, bonusInfo()->nextClaimTime(),
                                                                nullptr, true);
    start(countDown(), "count");
    bool heroChest = isHeroChest(reward);
    {
        InputLock hold;
        co_await open((*given)->reward, reward, heroChest);
        // Held until the gift has flown to the bars, so that they don't show the new amounts too
        // early.
        bars.reset();
    }
    auto answer = heroChest ? showHeroes((*given)->heroes) : LoginBonusPopupController::Show(true);
    // Emptied before the call, so it runs once even if it leads back here. It is called while the
    // popup is up, before the answer is awaited.
    if (auto callback = std::exchange(tuto_callback, nullptr)) callback();
    co_await answer;
    if (heroChest) co_await LoginBonusPopupController::Show(true);
}

// The lid opens, the gift rises out of the light and flies to where it counts.
Routine UI_LoginBonus::open(Reward given, Reward shown, bool heroes) {
    chest->setColour({});
    co_await play("open");
    if (auto* light = FXLManager::playGFX("GFX0219", lightPt)) light->setSortingOrder(11);
    co_await seconds(0.5f);

    if (auto pictures = picturesOf(shown); !pictures.empty())
        rewardIcon->setSprite(pictures.front().atlas, pictures.front().sprite);
    rewardIcon->object().setPosition(lightPt->position());
    rewardIcon->object().setActive(true);
    // The last opening faded the icon to 0.
    rewardIcon->setAlpha(1);
    moveTo(rewardIcon->object(), endPt->position(), 0.5f);
    // The fade outlasts the move: when the icon arrives after 0.5 seconds, it is still two thirds
    // visible.
    fadeTo(*rewardIcon, 0, 1.5f).ease(Ease::Linear);
    co_await seconds(0.5f);

    // The lid closes while the gift flies, hence a routine of its own instead of a wait.
    start(play("close"), "close");
    auto targets = LobbySceneController::GetInstance().bars().rewardTargets();
    glm::vec3 from = endPt->worldPosition();
    if (heroes)
        TweenHelper::GFXFlyAndBurst(from, targets.heroes);
    else
        TweenHelper::claimRewardEffect(targets, given, {.coinFrom = from, .expFrom = from, .giftFrom = from});
    co_await seconds(0.8f);
    // showWaiting resets the pose and sets another animation, which would cut off a lid that is
    // still closing.
    co_await until([this] { return !runsRoutine("close"); });
    showWaiting(false);
}

// Waits for the length of the animation, or returns at once if there is no track for it.
Routine UI_LoginBonus::play(std::string_view animation) {
    if (auto track = chest->setAnimation(animation, false)) co_await seconds(track->animation->duration);
}
