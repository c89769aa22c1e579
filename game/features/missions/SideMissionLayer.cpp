/*
 * Shows the side mission card on a panel that rolls up and down, and handles claiming its gift or
 * paying for another card. A card from the server goes through cardOf to show(), which keeps it in
 * _card and starts unroll; that closes the panel, calls fill while nothing can be seen, and opens
 * it again. SideMissionState derives from the card and the time what is possible now. Flags in the
 * user defaults remember which tasks have had their stamp, and must be cleared whenever a new card
 * takes the old one's place.
 */
#include "game/features/missions/SideMissionLayer.h"

#include "engine/anim/Tween.h"
#include "engine/text/TextStore.h"
#include "game/core/DatabaseZManager.h"
#include "game/core/DateTimeHelper.h"
#include "game/core/JsonText.h"
#include "game/core/NumberText.h"
#include "game/core/Texts.h"
#include "game/core/UserDefaultZManager.h"
#include "game/model/Entries.h"
#include "game/model/ResponseParserHelper.h"
#include "game/model/TagsConversionHelper.h"
#include "game/net/ActionName.h"
#include "game/net/ServerConnection.h"
#include "game/net/UIAtlasManager.h"
#include "game/purchases/ShopManager.h"
#include "game/ui/GeneralPopupController.h"
#include "game/ui/TweenHelper.h"

#include <fmt/format.h>

COMPONENT(SideMissionLayer)
LOBBY_SCREEN(SideMissionLayer, {.background = BGTag::StageMap})

namespace {
UserSideMissionInfo cardOf(const Dict& reply) {
    auto& sections = objectAt(reply, "i");
    // The whole reply goes into the shared model before the card is read out of it, so other data
    // sent along is brought up to date too.
    ResponseParserHelper::update(sections);
    return UserSideMissionInfo(objectAt(sections, "ux"));
}

// Tasks count from 0 in the code but from 1 in the saved keys: task 0 is kept under subTask1.
std::string stampOf(std::size_t task) {
    return fmt::format("subTask{}", task + 1);
}
void forgetStamps() {
    for (std::size_t task = 0; task < 3; ++task)
        UserDefaultZManager::GetInstance().Save(false, stampOf(task), FileType::UserDefault);
}

int creditOf(const Dict& price) {
    int credit = 0;
    readOptional(price, "credit", credit);
    return credit;
}
int priceOfNext() {
    auto rows = DatabaseZManager::getDataFromDB<GameSetting>(QueryEnum::GetGameSettingByKey,
                                                             {"side_mission_refresh_requirement"});
    return rows.empty() ? 0 : creditOf(parseJsonObject(rows.front()->value));
}
} // namespace

Request<UserSideMissionInfo> ActionGetSideMissionList() {
    return {ActionName::ACTION_GET_SIDEMISSION_LIST, {{"i", R"({"ux":[]})"}}, cardOf};
}
Request<UserSideMissionInfo> ActionGetNextSideMission(NextSideMission wish) {
    return {ActionName::ACTION_GET_NEXT_SIDEMISSTION,
            {{"c", "x"}, {"a", wish == NextSideMission::InPlaceOfThis ? "r" : "i"}, {"i", R"({"us":[],"ux":[]})"}},
            cardOf};
}
Request<Claim> ActionClaimSideMissionReward() {
    auto request = claimRequest(ActionName::ACTION_CLAIM_SIDEMISSION_REWARD, {0}, {{"c", "x"}, {"a", "g"}});
    request.fields["i"] = R"({"us":[],"ux":[]})";
    // The parser from claimRequest is moved into the new one, which runs it first and then also
    // updates the model from the reply's sections.
    request.parse = [parse = std::move(request.parse)](const Dict& reply) {
        Claim claim = parse(reply);
        ResponseParserHelper::update(objectAt(reply, "i"));
        return claim;
    };
    return request;
}

// The size test matters because all_of is true for an empty list, which would make a card without
// tasks look done. Progress of 3/3, 1/1 and 0/2 gives begun but not done. mayBeReplaced reads
// done, so done must stay declared before it. At exactly assign_ts the card no longer waits.
SideMissionState::SideMissionState(const UserSideMissionInfo& card, std::int64_t now)
    : waits(now < card.assign_ts),
      done(card.task_list.size() >= 3 &&
           std::ranges::all_of(card.task_list, [](auto& task) { return task.progress == task.step; })),
      begun(std::ranges::any_of(card.task_list, [](auto& task) { return task.progress > 0; })),
      mayBeReplaced(card.refresh && !done) {}

void SideMissionLayer::Show() {
    LobbyScreen::Show();
    setHeight(0);
    start(fetch(), "fetch");
}

Routine SideMissionLayer::fetch() {
    if (auto card = co_await ServerConnection::GetInstance().ask(ActionGetSideMissionList(), IfRefused::AskAgain))
        show(*card);
}

// Stopping the running unroll keeps two of them from moving the panel at once. From here on _card
// is the new card, although the widgets show the old one until fill runs.
void SideMissionLayer::show(const UserSideMissionInfo& card) {
    _card = card;
    _showing.stop();
    _showing = start(unroll(), "unroll");
}

// The panel rolls up over the old card, and down again with the new one.
Routine SideMissionLayer::unroll() {
    popUpPanel->setAnswers(false); // a second tap was meant for the old card
    co_await rollTo(0);
    // This is worked out after the roll-up, so a card that falls due in the meantime is shown at
    // once. The containers and texts change while the height is 0, out of sight.
    bool waits = SideMissionState(_card, DateTimeHelper::getCurrentTimeStamp()).waits;
    sideMissionContainer->setActive(!waits);
    gachaContainer->setActive(waits);
    fill();
    popUpPanel->setAnswers(true);
    constexpr float cardHeight = 1190, waitingHeight = 620;
    co_await rollTo(waits ? waitingHeight : cardHeight);
}

Routine SideMissionLayer::rollTo(float height) {
    constexpr float speed = 2300; // units a second
    while (_height != height) {
        float step = speed * static_cast<float>(world().clock.unscaledFrameTime());
        // The clamp keeps the last step from overshooting, which lets the loop end on the exact
        // height. At 60 frames a second a step is about 38 units, and the full card opens in
        // roughly half a second.
        setHeight(_height + std::clamp(height - _height, -step, step));
        co_await nextFrame();
    }
}

void SideMissionLayer::setHeight(float height) {
    _height = height;
    // The clip area keeps a height of at least 1, even when the panel is closed. Both rolls sit
    // half the height from the middle: at 1190 they are at 595 and -595.
    popUpPanel->setClipArea({}, {1080, std::max(1.f, height)});
    topRoll->setPosition({0, height / 2, 0});
    botRoll->setPosition({0, -height / 2, 0});
}

void SideMissionLayer::fill() {
    auto& card = _card;
    SideMissionState state(card, DateTimeHelper::getCurrentTimeStamp());
    // When the countdown ends, the same card is shown again; by then it no longer waits, so the
    // panel reopens with the tasks.
    timeContainer->over.set([this] { show(_card); });
    timeContainer->until(state.waits ? card.assign_ts : 0, true);
    subMissionTitle->setText(fmt::format("{} {}", localised("[[common_side_mission]]"), card.count));
    for (std::size_t i = 0; i < stars.size(); ++i)
        stars[i]->setSprite(static_cast<int>(i) < card.difficulty ? "icon_star" : "icon_star_off");
    for (std::size_t i = 0; i < subMIssionContent.size(); ++i) {
        // A card with fewer tasks than there are rows fills the rest from a default Task.
        auto task = i < card.task_list.size() ? card.task_list[i] : UserSideMissionInfo::Task();
        subMIssionContent[i]->setText(
            TagsConversionHelper::replaceG11NText(task.description, task.description_replace));
        subMissionCount[i]->setText(fmt::format("{}/{}", task.progress, task.step));
        if (task.icon.find("hero") != std::string::npos)
            UIAtlasManager::SetSprite("#" + task.icon + "-atlasicon", *subMissionIcon[i]);
        else if (!task.icon.empty())
            subMissionIcon[i]->setSprite("ui", task.icon);
        // Without the test for step, a task with no goal would count as complete at 0/0.
        bool complete = task.step > 0 && task.progress >= task.step;
        subMissionCount[i]->setColour(complete ? Colour() : TweenHelper::shortOf);
        completeSprite[i]->object().setActive(complete);
        if (complete && !state.waits) stamp(i);
    }
    constexpr std::string_view coins[] = {Reward::kCoin}, exp[] = {Reward::kExp},
                               gift[] = {Reward::kCredit, Reward::kItem, Reward::kHero};
    std::size_t place = 0;
    // Each of the three places shows only the first picture of its group, and is hidden if the
    // reward has none. claim() relies on this when it picks the active nodes as icons.
    for (std::span<const std::string_view> kinds : {std::span<const std::string_view>(coins), {exp}, {gift}}) {
        auto& node = *rewardNodes.at(place++);
        auto pictures = picturesOf(card.reward, kinds);
        node.object().setActive(!pictures.empty());
        if (!pictures.empty()) node.init(pictures.front());
    }
    claimBtn->object().setActive(state.done);
    payBtn->object().setActive(state.mayBeReplaced);
    payRequirment->setText(grouped(priceOfNext()));
    refreshNowRequirement->setText(grouped(creditOf(card.immediate_assign_requirement)));
}

// It falls once; then it lies there.
void SideMissionLayer::stamp(std::size_t task) {
    auto& files = UserDefaultZManager::GetInstance();
    if (files.Load<bool>(stampOf(task), FileType::UserDefault)) return;
    // The flag is saved before the animation, so a redraw of the same card won't let the stamp
    // fall again.
    files.Save(true, stampOf(task), FileType::UserDefault);
    auto& sprite = *completeSprite[task];
    constexpr float rest = 0.7f; // until the panel is unrolled
    // The sprite is made invisible and double size now, as it would otherwise be seen at rest
    // during the delay. The delay of 0.7 seconds outlasts the unrolling, which takes about 0.52.
    sprite.setAlpha(0);
    sprite.object().setScale(2);
    fadeTo(sprite, 1, 0.15f).ease(Ease::InCubic).delay(rest);
    scaleTo(sprite.object(), glm::vec3(1), 0.3f).delay(rest);
}

void SideMissionLayer::onBtnClickToReceiveReward() {
    // A second tap while a claim is running does nothing.
    if (!runsRoutine("claim")) start(claim(), "claim");
}
Routine SideMissionLayer::claim() {
    std::vector<Ref<UI_MessageIconNode>> gifts;
    std::ranges::copy_if(rewardNodes, std::back_inserter(gifts), [](auto& node) { return node->active(); });
    // The 0 matches the single id given to claimRequest, so the icons belong to that claim. If it
    // fails, card and stamps stay as they are.
    if (!co_await claimAndFly(ActionClaimSideMissionReward(), {{0, gifts}})) co_return;
    forgetStamps();
    co_await fetch();
}

void SideMissionLayer::showPopUpPayForNext() {
    // A player who has made progress on some task is asked whether to give it up, not just whether
    // to refresh.
    bool begun = SideMissionState(_card, DateTimeHelper::getCurrentTimeStamp()).begun;
    start(payForNext(NextSideMission::InPlaceOfThis, priceOfNext(),
                     begun ? "[[popup_pay_give_up_mission]]" : "[[popup_pay_refresh_mission]]"));
}
void SideMissionLayer::showPopUpPayToRefresh() {
    start(
        payForNext(NextSideMission::AtOnce, creditOf(_card.immediate_assign_requirement), "[[popup_pay_refresh_now]]"));
}
Routine SideMissionLayer::payForNext(NextSideMission wish, int price, std::string_view question) {
    // Too little credit, a refusal in the popup or a failed request each end this before the
    // stamps are cleared, so the present card stays. The price serves only the check and the
    // question; the request carries just the wish.
    if (!ShopManager::GetInstance().checkUserCredit(price)) co_return;
    if (co_await GeneralPopupController::Ask(filled(localised(question), {grouped(price)})) != PopupButton::RIGHT)
        co_return;
    auto card = co_await ServerConnection::GetInstance().ask(ActionGetNextSideMission(wish));
    if (!card) co_return;
    forgetStamps();
    show(*card);
}
