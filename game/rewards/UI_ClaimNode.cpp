/*
 * Shows one entry as a line with texts, pictures and a button, and turns taps into signals. `show`
 * builds everything and ends in `refresh`, which sets whatever depends on the entry's state;
 * `update` swaps the entry and only refreshes. A claim on its way is remembered solely by the
 * button being off, which `showDetails` reads. Whoever listens to `OnReceiveItem` has to end that
 * with `setBusy(false)` or `update`.
 */
#include "game/rewards/UI_ClaimNode.h"

#include "engine/text/TextStore.h"
#include "engine/text/Utf8.h"
#include "game/model/LocalSettingData.h"
#include "game/rewards/MailBoxPopupController.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/SoundZManager.h"

#include <fmt/core.h>

COMPONENT(UI_ClaimNode)

namespace {
constexpr float iconWidth = 118, arrowWidth = 82;
}

// `rest` is how many characters the first line can't hold, `over` the same for the second. Of 50
// characters with 30 left over, the second line starts after 20; if 10 of those 30 don't fit, 12
// are cut, two more to make room for the dots, and 38 remain. The cut is never more than `rest`,
// so the first line stays whole at this step.
std::string fittedInTwoLines(const Label& label, const std::string& text) {
    auto all = characterCount(text), shown = all;
    auto rest = static_cast<std::size_t>(label.offsetToFit(text));
    if (rest == 0) return text;
    // `substr` counts bytes, so the characters are turned into their length in bytes first: in
    // UTF-8, 20 Cyrillic letters take 40.
    auto second = text.substr(firstCharacters(text, all - rest).size());
    if (auto over = static_cast<std::size_t>(label.offsetToFit(second))) shown -= std::min(over + 2, rest);
    std::string fitted = shown == all ? text : fmt::format("{}...", firstCharacters(text, shown));
    // Also shortens a text that passed the measuring above uncut. The test of `shown` ends the
    // loop if even the dots alone take more than two lines.
    while (label.lineCount(fitted) > 2 && shown > 0) // lines break at words, so they hold less than their width
        fitted = fmt::format("{}...", firstCharacters(text, --shown));
    return fitted;
}

void UI_ClaimNode::onCreated() {
    receiveButton->clicks.add([this] { onClickReceive(); });
    object().component<TouchArea>()->clicks.add([this] { start(showDetails(), "details"); });
}

void UI_ClaimNode::show(const ClaimEntry& entry) {
    _entry = entry;
    titleLabel->setText(localised(entry.name));
    if (msgLabel) msgLabel->setText(fittedInTwoLines(*msgLabel, localised(entry.description)));
    if (iconNode) iconNode->init(entry.reward);
    showGifts();
    showNeeded();
    // Stays last: it dims or undims the icons that `showGifts` has just spawned.
    refresh();
}

// Each thing has its place; what no bag holds at once takes several.
void UI_ClaimNode::showGifts() {
    if (rewardIconContainerList.empty()) return;
    constexpr std::string_view kinds[] = {Reward::kCredit, Reward::kCoin,      Reward::kEnergy,
                                          Reward::kPower,  Reward::kHeroLimit, Reward::kFriendLimit,
                                          Reward::kItem,   Reward::kHero,      Reward::kMergeHero};
    int limit = LocalSettingData::current()->maxInventoryLimit;
    std::vector<RewardPicture> pictures;
    for (auto& picture : picturesOf(_entry.reward, kinds)) {
        // With a limit of 99, 250 pieces become 99, 99 and 52, and 198 become 99 and 99. A limit
        // of zero or less must not get in, as the quantity would never shrink. Only items are
        // split.
        for (; picture.item && limit > 0 && picture.quantity > limit; picture.quantity -= limit) {
            pictures.push_back(picture);
            pictures.back().quantity = limit;
        }
        pictures.push_back(picture);
    }
    for (std::size_t i = 0; i < rewardIconContainerList.size(); ++i) {
        // Places without a picture are emptied too, since the row may have shown another entry
        // before. Pictures beyond the last place are left out.
        PoolHelper::DespawnChildren(PoolType::UI, *rewardIconContainerList[i]);
        if (i < pictures.size()) addIcon(*rewardIconContainerList[i], pictures[i]);
    }
}

// A template with `neededPlace` must have `gifts` as well, which is moved without a test.
void UI_ClaimNode::showNeeded() {
    if (!neededPlace) return;
    PoolHelper::DespawnChildren(PoolType::UI, *neededPlace);
    float right = 0;
    for (auto& [item, quantity] : _entry.needed) {
        // A needed thing without an item is shown as a question mark.
        auto& icon = addIcon(*neededPlace, item ? pictureOf(item, quantity) : RewardPicture{.sprite = "icon_question"});
        icon.object().setPosition({right, 0, 0});
        right += iconWidth;
    }
    // Two needed things take 236, and with the arrow the gifts start 318 to the right of
    // `neededPlace`.
    auto start = neededPlace->position() + glm::vec3(right + arrowWidth, 0, 0);
    gifts->setPosition(start);
    // Gifts that would lie under the button are only in the details.
    float room = receiveButton->object().position().x - receiveButton->box().size().x / 2 - start.x - iconWidth / 2;
    // `room` is the furthest centre at which an icon still ends before the button. With the
    // button's left edge at 300 and the gifts starting at 200, it is 300 - 200 - 59 = 41: a place
    // at 0 stays, one at 118 is hidden.
    for (auto& place : rewardIconContainerList) place->setActive(place->position().x <= room);
}

UI_MessageIconNode& UI_ClaimNode::addIcon(Object& place, const RewardPicture& picture) {
    auto& icon = PoolHelper::Spawn<UI_MessageIconNode>(PoolType::UI, "UI_MessageIconNode", &place);
    icon.init(picture);
    icon.object().setScale(0.85f);
    icon.touchArea().clicks.add([this] { start(showDetails(), "details"); });
    if (picture.item || picture.hero) icon.touchArea().longPresses.add([] {}); // he has read its bubble, and that's all
    return icon;
}

// Takes the first child of each place, which is enough because `showGifts` puts at most one there.
// Icons in hidden places are included.
std::vector<Ref<UI_MessageIconNode>> UI_ClaimNode::icons() const {
    std::vector<Ref<UI_MessageIconNode>> all;
    if (iconNode) all.emplace_back(iconNode);
    for (auto& place : rewardIconContainerList)
        if (!place->children().empty()) all.emplace_back(place->child(0).component<UI_MessageIconNode>());
    return all;
}

void UI_ClaimNode::update(const ClaimEntry& entry) {
    _entry = entry;
    refresh();
}

void UI_ClaimNode::refresh() {
    using enum ClaimEntry::State;
    auto state = _entry.state();
    // A step of zero means there is nothing to count, and it also keeps the division for the bar
    // below from being by zero.
    bool taken = state == Claimed, counts = _entry.step > 0 && !taken;
    remainderLabel->object().setActive(counts);
    // 12 of 10 reads "10 / 10", or "12 / 10" with `countsOn`.
    remainderLabel->setText(
        fmt::format("{} / {}", countsOn ? _entry.progress : std::min(_entry.progress, _entry.step), _entry.step));
    if (progress) {
        progress->object().setActive(counts);
        progress->setValue(counts ? static_cast<float>(_entry.progress) / static_cast<float>(_entry.step) : 0);
    }
    receivedStamp->setActive(taken);
    receiveButton->object().setActive(!taken);
    receiveButton->setTouchable(state == Claimable || state == Go);
    auto& button = *receiveButton->object().component<Sprite>();
    button.setSprite(state == Claimable ? "button_gold" : state == Go ? "button_blue" : "button_grey");
    button.setTint({}); // the grey one is grey enough
    receiveButtonLabel->setText(localised(state == Go           ? "[[common_go_button]]"
                                          : state == Unfinished ? unfinishedWord
                                                                : claimWord));

    Colour tint = taken ? UI_MessageIconNode::takenTint : Colour();
    bg->setTint(tint);
    titleLabel->setTint(tint);
    if (msgLabel) msgLabel->setTint(tint);
    if (hrLine) hrLine->setActive(!taken);
    for (auto& icon : icons()) taken ? icon->dim() : icon->undim();
}

void UI_ClaimNode::setBusy(bool busy) {
    if (busy)
        receiveButton->setTouchable(false);
    else
        refresh();
}

void UI_ClaimNode::onClickReceive() {
    if (OnReceiveItem.empty()) return; // the tour's sample
    if (_entry.state() == ClaimEntry::State::Claimable) {
        // Set before the signal, so a listener that fails at once can still undo it, and a second
        // tap finds the button off.
        setBusy(true);
        SoundZManager::Play("#sfx_1005");
        OnReceiveItem(*this);
    } else {
        // `refresh` leaves the button on only for `Claimable` and `Go`, so a tap that gets here is
        // a `Go`.
        OnGo(*this);
    }
}

Routine UI_ClaimNode::showDetails() {
    bool claimable = _entry.state() == ClaimEntry::State::Claimable;
    bool busy = claimable && !receiveButton->touchable(); // then it was a second tap on "Take"
    if (OnReceiveItem.empty() || busy) co_return;
    auto answer = MailBoxPopupController::Show(_entry.reward, _entry.name, _entry.description,
                                               claimable ? claimWord : "[[common_confirm]]");
    // The popup may stay open for long, so the button is asked again: the gift may have been taken
    // meanwhile. `claimable` is from the time of opening, when the popup's button got its word.
    if (co_await answer == PopupButton::CENTER && claimable && receiveButton->touchable()) onClickReceive();
}
