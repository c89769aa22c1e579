#pragma once
#include "engine/ui/InputField.h"
#include "engine/ui/Toggle.h"
#include "game/hub/LobbyScreen.h"
#include "game/net/Request.h"

class User;

// Codes: the player's own for his friends, a friend's, and those of gifts
class InviteFriendLayer : public LobbyScreen {
public:
    void onReferralSubmitClick();
    void onRedeemSubmitClick();

    std::vector<Ref<Toggle>> tabs; // his own code, a friend's, a gift's
    Ref<Label> referralCountLabel, ownReferralCodeLabel;
    Ref<InputField> referralCode, redeemCode;
    FIELDS(InviteFriendLayer, LobbyScreen, tabs, referralCountLabel, ownReferralCodeLabel, referralCode, redeemCode)
    OPERATIONS(InviteFriendLayer, LobbyScreen, onReferralSubmitClick, onRedeemSubmitClick)

protected:
    void onStart() override;

private:
    void show(const User& user);
    void submit(InputField& field, Request<void> (*request)(const std::string&), std::string_view ifEmpty,
                std::string_view thanks);
    Routine send(Request<void> request, std::string_view thanks);
    RoutineHandle _sending;
};

Request<void> ActionUserReferral(const std::string& referral_code); // somebody else's
Request<void> ActionClaimRedemption(const std::string& redeem_code);
