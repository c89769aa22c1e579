#pragma once
#include "engine/ui/Toggle.h"
#include "game/features/social/UI_FriendListNode.h"
#include "game/hub/LobbyScreen.h"
#include "game/net/Request.h"
#include "game/ui/widgets/RecordList.h"

// The player's friends, those who ask to be, and those whom he has asked
class FriendListLayer : public LobbyScreen {
public:
    struct FriendListLayerInfo : LayerInfo {
        int tabIdx = 0;
        FIELDS(FriendListLayerInfo, NoFields, tabIdx)
    };
    void init(const LayerInfo& info) override;
    void onAddClick(); // buys places for friends
    void openFilter();
    void findPlayer();
    void onAcceptFriendRequest(int accountId); // at once, without a look at him

    std::vector<Ref<Toggle>> tabs;
    std::vector<Ref<RecordList>> pages;
    Ref<Label> friendAmountLabel, orderLabel;
    Ref<Button> addButton;
    FIELDS(FriendListLayer, LobbyScreen, tabs, pages, friendAmountLabel, orderLabel, addButton)
    OPERATIONS(FriendListLayer, LobbyScreen, onAddClick, openFilter, findPlayer)

protected:
    void onCreated() override;
    void onStart() override;
    Routine showing() override;
    Routine hiding() override;

private:
    std::size_t currentTab() const;
    void fill(); // the tab that shows
    void showAmount();
    void press(std::shared_ptr<const UserFriend> player);
    Routine buyPlaces();
    Routine askToPart(std::shared_ptr<const UserFriend> player);
    static Routine part(Request<void> request);

    bool _loaded = false;
    std::array<bool, 3> _entered{};       // tabs whose rows have slid in
    std::vector<RoutineHandle> _partings; // on their way to the server
};
