/*
 * Shows the player's own referral code with the number of friends it has brought, and sends the
 * codes he types in: a friend's or a redeem code. The labels follow the User model through a watch
 * set up in onStart(). Both submit buttons go through submit(), which lets one request run at a
 * time and picks what to say from its arguments.
 */
#include "game/features/social/InviteFriendLayer.h"

#include "engine/text/TextStore.h"
#include "game/core/InfoWatch.h"
#include "game/core/Texts.h"
#include "game/model/Entries.h"
#include "game/model/ResponseParserHelper.h"
#include "game/model/User.h"
#include "game/net/ActionName.h"
#include "game/net/ServerConnection.h"
#include "game/ui/GeneralPopupController.h"

#include <fmt/format.h>

COMPONENT(InviteFriendLayer)
LOBBY_SCREEN(InviteFriendLayer, {.backKey = BackKey::Home, .background = BGTag::StageMap, .backButton = false})

Request<void> ActionUserReferral(const std::string& referral_code) {
    return {ActionName::ACTION_USER_REFERRAL,
            {{"c", "u"}, {"a", "f"}, {"r", referral_code}, {"i", R"({"us":[]})"}},
            [](const Dict& reply) { ResponseParserHelper::update(objectAt(reply, "i")); }};
}

Request<void> ActionClaimRedemption(const std::string& redeem_code) {
    return {ActionName::ACTION_CLAIM_REDEMPTION_REWARD,
            {{"c", "r"}, {"a", "g"}, {"v", redeem_code}},
            [](const Dict& reply) { ResponseParserHelper::updateReward(reply); }};
}

void InviteFriendLayer::onStart() {
    InfoController::GetInstance().watch<User>(this, [this](const User& user) { show(user); });
}

void InviteFriendLayer::show(const User& user) {
    referralCountLabel->setText(
        filled(localised("[[common_referral_success_count]]"), {fmt::to_string(user.referral_count)}));
    ownReferralCodeLabel->setText(user.referral_code);
    // The test for an active second tab lets the change below happen once. Later updates of the
    // user then refresh the labels but don't throw the player back to the first tab.
    if (user.referred != 1 || !tabs[1]->object().activeSelf()) return;
    tabs[0]->set(true); // a code of a friend counts once
    tabs[1]->object().setActive(false);
    // The third tab moves into the place of the hidden one, so no gap stays in the row.
    tabs[2]->object().setPosition(tabs[1]->object().position());
}

void InviteFriendLayer::onReferralSubmitClick() {
    submit(*referralCode, ActionUserReferral, "[[popup_fill_referral_code]]", "[[popup_referral_success]]");
}
void InviteFriendLayer::onRedeemSubmitClick() {
    submit(*redeemCode, ActionClaimRedemption, "[[popup_fill_redeem_code]]", "[[popup_referral_code_success]]");
}

void InviteFriendLayer::submit(InputField& field, Request<void> (*request)(const std::string&),
                               std::string_view ifEmpty, std::string_view thanks) {
    // Both kinds of code share _sending: while one is under way, a click on either button does
    // nothing, not even show the hint for an empty field.
    if (_sending.running()) return;
    if (field.text().empty())
        GeneralPopupController::Tell(ifEmpty);
    else
        _sending = start(send(request(field.text()), thanks));
}

Routine InviteFriendLayer::send(Request<void> request, std::string_view thanks) {
    // The thanks depend on the result of ask(); nothing is said here when it fails.
    if (co_await ServerConnection::GetInstance().ask(std::move(request))) GeneralPopupController::Tell(thanks);
}
