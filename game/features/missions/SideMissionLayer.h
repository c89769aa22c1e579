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
    void Show() override;
    void onBtnClickToReceiveReward();
    void showPopUpPayForNext();
    void showPopUpPayToRefresh();

    Ref<Panel> popUpPanel; // unrolls between the two rolls
    Ref<Object> topRoll, botRoll, sideMissionContainer, gachaContainer;
    Ref<CountDown> timeContainer;
    Ref<Label> subMissionTitle, payRequirment, refreshNowRequirement;
    std::vector<Ref<Label>> subMIssionContent, subMissionCount;
    std::vector<Ref<Widget>> completeSprite;
    std::vector<Ref<Sprite>> subMissionIcon, stars;
    std::vector<Ref<UI_MessageIconNode>> rewardNodes; // coins, experience and a gift, side by side
    Ref<Button> payBtn, claimBtn, refreshNowBtn;
    FIELDS(SideMissionLayer, LobbyScreen, popUpPanel, topRoll, botRoll, sideMissionContainer, gachaContainer,
           timeContainer, subMissionTitle, payRequirment, refreshNowRequirement, subMIssionContent, subMissionCount,
           completeSprite, subMissionIcon, stars, rewardNodes, payBtn, claimBtn, refreshNowBtn)
    OPERATIONS(SideMissionLayer, LobbyScreen, onBtnClickToReceiveReward, showPopUpPayForNext, showPopUpPayToRefresh)

private:
    Routine fetch();
    Routine claim();
    Routine payForNext(NextSideMission wish, int price, std::string_view question);
    void show(const UserSideMissionInfo& card);
    Routine unroll();
    Routine rollTo(float height);
    void setHeight(float height);
    void fill();
    void stamp(std::size_t task);

    UserSideMissionInfo _card;
    float _height = 0; // of what shows between the rolls
    RoutineHandle _showing;
};
