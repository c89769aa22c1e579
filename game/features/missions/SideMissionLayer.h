#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "game/hub/LobbyScreen.h"
#include "game/model/DailyRecords.h"
#include "game/rewards/Claim.h"
#include "game/ui/widgets/CountDown.h"

Request<UserSideMissionInfo> ActionGetSideMissionList();
enum class NextSideMission { InPlaceOfThis, AtOnce }; // what is paid for
Request<UserSideMissionInfo> ActionGetNextSideMission(NextSideMission wish);
Request<Claim> ActionClaimSideMissionReward();

// What the player can do about his card now
struct SideMissionState {
    bool waits = false; // the card comes later
    bool done = false, begun = false, mayBeReplaced = false;
    SideMissionState(const UserSideMissionInfo& card, std::int64_t now);
};

// A card with three tasks and a gift. The next one takes its time, or costs crystals.
class SideMissionLayer : public LobbyScreen {
public:
    struct SideMissionLayerInfo : LayerInfo {};
    void init(const LayerInfo&) override {}
    void Show() override;
    void onBtnClickToReceiveReward();
    void showPopUpPayForNext();
    void showPopUpPayToRefresh();

    Ref<Object> sideMissionContainer, gachaContainer;
    Ref<CountDown> timeContainer;
    Ref<Label> subMissionTitle, payRequirment, refreshNowRequirement;
    std::vector<Ref<Label>> subMIssionContent, subMissionCount;
    std::vector<Ref<Object>> completeSprite;
    std::vector<Ref<Sprite>> stars;
    Ref<UI_MessageIconNode> iconNode;
    Ref<Button> payBtn, claimBtn, refreshNowBtn;
    FIELDS(SideMissionLayer, LobbyScreen, sideMissionContainer, gachaContainer, timeContainer, subMissionTitle,
           payRequirment, refreshNowRequirement, subMIssionContent, subMissionCount, completeSprite, stars, iconNode,
           payBtn, claimBtn, refreshNowBtn)
    OPERATIONS(SideMissionLayer, LobbyScreen, onBtnClickToReceiveReward, showPopUpPayForNext, showPopUpPayToRefresh)

private:
    Routine fetch();
    Routine claim();
    Routine payForNext(NextSideMission wish, int price, std::string_view question);
    void show(const UserSideMissionInfo& card);
    UserSideMissionInfo _card;
};
