/*
 * Draws the login bonus calendar and, after a fresh claim, plays the stamping of the day just
 * taken. showPopUp first draws the state before that claim, and showComplete then starts stamp,
 * which brings the boxes up to date one by one. Days count from 1 in the records but from 0 in
 * rewardBoxList, so the number of claimed days is also the index of the next box. While _stamping
 * is set, the popup can't be closed with the back button.
 */
#include "game/features/events/LoginBonusPopupController.h"

#include "engine/anim/Tween.h"
#include "engine/base/AtEnd.h"
#include "engine/input/Input.h"
#include "engine/text/TextStore.h"
#include "game/core/InfoController.h"
#include "game/heroes/UI_HeroIconNode.h"
#include "game/ui/FXLManager.h"
#include "game/ui/PopupZManager.h"

COMPONENT(LoginBonusPopupController)
COMPONENT(UI_LoginBonusRewardBox)

namespace {
constexpr std::size_t week = 7;
constexpr Colour dimColor{0.55f, 0.51f, 0.72f}; // darker ones hide the gifts

// 129600 seconds give 1.5 days, 5400 give 1.5 hours and 1800 give 30 minutes. Minutes are cut to
// whole ones, without a decimal.
std::string intervalText(std::int64_t seconds) {
    auto text = [](std::string number, std::string_view unit) { return number + " " + localised(unit); };
    if (seconds >= DateTimeHelper::day)
        return text(withOneDecimal(static_cast<double>(seconds) / DateTimeHelper::day), "[[common_day]]");
    if (seconds < 3600) return text(std::to_string(seconds / 60), "[[common_minute]]");
    return text(withOneDecimal(static_cast<double>(seconds) / 3600), "[[common_hour]]");
}

// Only coins and credits are shortened, and only from 10000 on: 25000 coins become 2.5 with the
// unit for ten thousand. Everything but coins gets an "x" in front.
std::string amountText(const RewardPicture& picture) {
    bool coins = picture.kind == Reward::kCoin;
    if (picture.quantity < 10000 || (!coins && picture.kind != Reward::kCredit))
        return picture.amount(coins ? "" : "x");
    return fmt::format("{}{}{}", coins ? "" : "x", withOneDecimal(picture.quantity / 10000.0),
                       localised("[[common_10k]]"));
}
} // namespace

void UI_LoginBonusRewardBox::show(const LoginBonusDay& day) {
    intervalLabel->setText(intervalText(day.interval));
    constexpr std::string_view kinds[] = {Reward::kCoin, Reward::kCredit,    Reward::kEnergy, Reward::kFriendLimit,
                                          Reward::kHero, Reward::kHeroLimit, Reward::kItem,   Reward::kPower};
    auto pictures = picturesOf(day.reward, kinds);
    // The box has room for one picture, so only the first is used; a day without any gets an empty
    // one, which hides the sprites.
    RewardPicture picture = pictures.empty() ? RewardPicture() : pictures.front();
    // For heroes the number shown is how many the reward holds.
    if (picture.hero) picture.quantity = static_cast<int>(day.reward.TryGetHero().size());
    auto set = [](Sprite& sprite, const std::string& atlas, const std::string& name) {
        sprite.object().setActive(!name.empty() && sprite.setSprite(atlas, name));
    };
    set(*rewardSprite, picture.atlas, picture.sprite);
    set(*frameSprite, "ui", picture.frame);
    set(*heroTypeSprite, "ui", picture.element);
    // The natural size has to be restored first, as the box may be shown again with another
    // picture. The smaller ratio then fits it into _room, the size the sprite had at creation,
    // without distortion: 200 x 100 in a room of 100 x 100 is scaled by 0.5 to 100 x 50.
    rewardSprite->takeNaturalSize();
    rewardSprite->setSize(rewardSprite->size() *
                          std::min(_room.x / rewardSprite->size().x, _room.y / rewardSprite->size().y));
    // A chest shows its subtype as stars and has no amount.
    bool chest = picture.item && picture.item->itemType() == Item::ItemType::Chest;
    SetStars(*starContainer, chest ? picture.item->subtype : 0, 32, 16);
    qtyLabel->setText(chest || pictures.empty() ? std::string() : amountText(picture));
}

void UI_LoginBonusRewardBox::setColor(const Colour& colour) {
    for (Widget* part :
         std::initializer_list<Widget*>{bgSprite, rewardSprite, frameSprite, heroTypeSprite, intervalLabel, qtyLabel})
        part->setTint(colour);
    for (auto& star : starContainer->children()) star->component<Widget>()->setTint(colour);
}

PopupAnswer LoginBonusPopupController::Show(bool playGetAnimation) {
    auto& popup = PopupZManager::Create<LoginBonusPopupController>("LoginBonusPopup");
    // Must be set before the popup is shown, because showPopUp and showComplete both read it.
    popup._playGetAnimation = playGetAnimation;
    return PopupZManager::ShowOnce(popup);
}

void LoginBonusPopupController::showPopUp() {
    auto bonus = InfoController::GetInstance().getInstanceInfo<UserLoginBonusInfo>();
    _last_claim_id = bonus ? bonus->last_claim_id : 0;
    // If day 8 was just claimed, 7 days are drawn as taken and day 8 is marked as next, so that
    // the stamp has something to change. The clamp covers a player without any claim and an id
    // beyond the calendar.
    updateRewardList(
        std::clamp(_last_claim_id - (_playGetAnimation ? 1 : 0), 0, static_cast<int>(rewardBoxList.size())));
}

void LoginBonusPopupController::updateRewardList(int last_claim_id) {
    auto claimed = static_cast<std::size_t>(last_claim_id);
    for (std::size_t i = 0; i < rewardBoxList.size(); ++i) {
        auto day = loginBonusDay(static_cast<int>(i) + 1);
        if (!day) continue;
        auto& box = *rewardBoxList[i];
        box.show(*day);
        box.getSprite->object().setActive(i < claimed);
        box.nextSprite->setActive(i == claimed);
        // Taken days and later weeks are dimmed. With 7 days claimed, boxes 0 to 6 are dim, 7 to
        // 13 are bright and the rest are dim again.
        box.setColor(i < claimed || i / week > claimed / week ? dimColor : Colour());
    }
}

void LoginBonusPopupController::showComplete() {
    // Without any claim this wraps round to a huge number, which the size check then turns away.
    auto day = static_cast<std::size_t>(_last_claim_id - 1);
    if (_playGetAnimation && day < rewardBoxList.size()) start(stamp(day));
}

void LoginBonusPopupController::onBackBtnClick() {
    if (!_stamping) PopupBaseControllerV2::onBackBtnClick();
}

// The index must be within rewardBoxList. The stamp shrinks from double size while fading in, and
// only afterwards does the box go dim and the mark for the next day move on.
Routine LoginBonusPopupController::stamp(std::size_t day) {
    InputLock hold(InputHold::BackKey);
    _stamping = true;
    AtEnd over([this] { _stamping = false; });
    co_await seconds(0.5f);

    auto& box = *rewardBoxList[day];
    box.getSprite->object().setActive(true);
    box.getSprite->setAlpha(0);
    box.getSprite->object().setScale(2);
    fadeTo(*box.getSprite, 1, 0.25f).ease(Ease::InCubic);
    co_await scaleTo(box.getSprite->object(), 1, 0.5f);
    box.setColor(dimColor);
    box.nextSprite->setActive(false);
    if (day + 1 < rewardBoxList.size()) rewardBoxList[day + 1]->nextSprite->setActive(true);

    // Tested before the end of a week, because the last day also ends one but has no following
    // container to light up.
    if (day + 1 == rewardBoxList.size()) {
        co_await startAnew();
    } else if ((day + 1) % week == 0) {
        // After day 7, which has index 6, this is container 1, the second week.
        FXLManager::playGFX("GFX0218", weekContainerList[day / week + 1]);
        co_await seconds(1);
        brightenWeek(day / week + 1);
        co_await seconds(2);
    }
    co_await seconds(1);
}

// Weeks count from 0, and all seven boxes of the given week must exist.
void LoginBonusPopupController::brightenWeek(std::size_t number) {
    for (std::size_t i = number * week; i < (number + 1) * week; ++i) rewardBoxList[i]->setColor({});
}

// After the last day the first one waits again.
Routine LoginBonusPopupController::startAnew() {
    for (auto& row : weekContainerList) {
        FXLManager::playGFX("GFX0218", row);
        co_await seconds(0.1f);
    }
    co_await seconds(0.4f);
    // Redraws the calendar with nothing taken: no stamps, the first day marked as next and the
    // first week bright.
    updateRewardList(0);
    co_await seconds(2);
}
