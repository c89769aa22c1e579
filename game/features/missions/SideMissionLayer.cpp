#include "game/features/missions/SideMissionLayer.h"

#include "engine/text/TextStore.h"
#include "game/core/DatabaseZManager.h"
#include "game/core/DateTimeHelper.h"
#include "game/core/JsonText.h"
#include "game/core/NumberText.h"
#include "game/core/Texts.h"
#include "game/model/Entries.h"
#include "game/model/ResponseParserHelper.h"
#include "game/model/TagsConversionHelper.h"
#include "game/net/ServerConnection.h"
#include "game/purchases/ShopManager.h"
#include "game/ui/GeneralPopupController.h"

#include <fmt/format.h>

COMPONENT(SideMissionLayer)
LOBBY_SCREEN(SideMissionLayer, {.background = BGTag::StageMap})

namespace {
UserSideMissionInfo cardOf(const Dict& reply) {
    auto& sections = objectAt(reply, "i");
    ResponseParserHelper::updateUserInfo(sections);
    ResponseParserHelper::updateUserSideMissionInfo(sections);
    return UserSideMissionInfo(objectAt(sections, "ux"));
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
    request.parse = [parse = std::move(request.parse)](const Dict& reply) {
        Claim claim = parse(reply);
        ResponseParserHelper::updateUserSideMissionInfo(objectAt(reply, "i"));
        return claim;
    };
    return request;
}

SideMissionState::SideMissionState(const UserSideMissionInfo& card, std::int64_t now)
    : waits(now < card.assign_ts),
      done(card.task_list.size() >= 3 &&
           std::ranges::all_of(card.task_list, [](auto& task) { return task.progress == task.step; })),
      begun(std::ranges::any_of(card.task_list, [](auto& task) { return task.progress > 0; })),
      mayBeReplaced(card.refresh && !done) {}

void SideMissionLayer::Show() {
    LobbyScreen::Show();
    start(fetch(), "fetch");
}

Routine SideMissionLayer::fetch() {
    if (auto card = co_await ServerConnection::GetInstance().ask(ActionGetSideMissionList(), IfRefused::AskAgain))
        show(*card);
}

void SideMissionLayer::show(const UserSideMissionInfo& card) {
    _card = card;
    SideMissionState state(card, DateTimeHelper::getCurrentTimeStamp());
    sideMissionContainer->setActive(!state.waits);
    gachaContainer->setActive(state.waits);
    timeContainer->over.set([this] { show(_card); });
    timeContainer->until(state.waits ? card.assign_ts : 0);
    subMissionTitle->setText(fmt::format("{} {}", localised("[[common_side_mission]]"), card.count));
    for (std::size_t i = 0; i < stars.size(); ++i)
        stars[i]->setSprite(static_cast<int>(i) < card.difficulty ? "icon_star" : "icon_star_off");
    for (std::size_t i = 0; i < subMIssionContent.size(); ++i) {
        auto task = i < card.task_list.size() ? card.task_list[i] : UserSideMissionInfo::Task();
        subMIssionContent[i]->setText(
            TagsConversionHelper::replaceG11NText(task.description, task.description_replace));
        subMissionCount[i]->setText(fmt::format("{}/{}", task.progress, task.step));
        completeSprite[i]->setActive(task.step > 0 && task.progress >= task.step);
    }
    iconNode->init(card.reward);
    claimBtn->object().setActive(state.done);
    payBtn->object().setActive(state.mayBeReplaced);
    payRequirment->setText(grouped(priceOfNext()));
    refreshNowRequirement->setText(grouped(creditOf(card.immediate_assign_requirement)));
}

void SideMissionLayer::onBtnClickToReceiveReward() {
    if (!runsRoutine("claim")) start(claim(), "claim");
}
Routine SideMissionLayer::claim() {
    claimBtn->setTouchable(false);
    bool claimed = static_cast<bool>(co_await claimAndFly(ActionClaimSideMissionReward(), {{0, {iconNode}}}));
    claimBtn->setTouchable(true);
    if (claimed) co_await fetch();
}

void SideMissionLayer::showPopUpPayForNext() {
    bool begun = SideMissionState(_card, DateTimeHelper::getCurrentTimeStamp()).begun;
    start(payForNext(NextSideMission::InPlaceOfThis, priceOfNext(),
                     begun ? "[[popup_pay_give_up_mission]]" : "[[popup_pay_refresh_mission]]"));
}
void SideMissionLayer::showPopUpPayToRefresh() {
    start(
        payForNext(NextSideMission::AtOnce, creditOf(_card.immediate_assign_requirement), "[[popup_pay_refresh_now]]"));
}
Routine SideMissionLayer::payForNext(NextSideMission wish, int price, std::string_view question) {
    if (!ShopManager::GetInstance().checkUserCredit(price)) co_return;
    if (co_await GeneralPopupController::Ask(filled(localised(question), {grouped(price)})) != PopupButton::RIGHT)
        co_return;
    if (auto card = co_await ServerConnection::GetInstance().ask(ActionGetNextSideMission(wish))) show(*card);
}
