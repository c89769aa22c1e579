/*
 * Declares the screen of the goddess's wishes and the row it shows for each of them. The screen
 * gives a row its content once through show and later moves it on with setState. The row remembers
 * its id and state, and the screen reads both back when gifts are claimed.
 */
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "game/hub/LobbyScreen.h"
#include "game/model/GoddessMission.h"
#include "game/net/Request.h"
#include "game/rewards/UI_MessageIconNode.h"
#include "game/ui/widgets/UIBetterGrid.h"

// One of the goddess's wishes and its gift
class UI_GoddessMissionMsgNode : public Component {
public:
    // Current has a background of its own and no button, Finished offers the button, and Claimed
    // wears the stamp.
    enum class State { Current, Finished, Claimed };
    void show(const GoddessMissionData& mission, State state);
    // Changes only what depends on the state; the id, the title and the gift stay as show has set
    // them.
    void setState(State state);
    State state() const { return _state; }
    int id() const { return _id; }

    Ref<Object> bg, currentBg, receivedStamp;
    Ref<Label> titleLabel;
    Ref<Button> receiveButton;
    Ref<UI_MessageIconNode> iconNode;
    FIELDS(UI_GoddessMissionMsgNode, NoFields, bg, currentBg, receivedStamp, titleLabel, receiveButton, iconNode)

private:
    int _id = 0;
    State _state{};
};

// The chain of the goddess's wishes: the one of now, and gifts for those that are finished
class GoddessMissionLayer : public LobbyScreen {
public:
    void Show() override;
    void onBtnClickToReceiveAllRewards();
    // A refused claim doesn't call it, and it may be left empty.
    std::function<void()> tuto_callback; // after each claim

    // With gifts but no current wish, currentContainer is hidden and completedContainer moves up
    // into its place.
    Ref<Object> currentContainer, currentMsgNodeContainer, completedContainer, emptyLabel;
    Ref<Widget> bgSprite;
    Ref<Button> receiveAllBtn;
    Ref<ScrollView> scrollView;
    Ref<UIBetterGrid> bGrid;
    FIELDS(GoddessMissionLayer, LobbyScreen, currentContainer, currentMsgNodeContainer, completedContainer, emptyLabel,
           bgSprite, receiveAllBtn, scrollView, bGrid)
    OPERATIONS(GoddessMissionLayer, LobbyScreen, onBtnClickToReceiveAllRewards)

private:
    Routine fill();
    // Takes the ids by value, since the routine outlives the call that starts it.
    Routine claim(std::vector<int> ids);
    void addRow(int id, UI_GoddessMissionMsgNode::State state, Object& place);
    std::vector<UI_GoddessMissionMsgNode*> finished() const; // whose gifts wait
};

Request<UserGoddessMissionInfo> ActionGetUserGoddessMissionInfo();
