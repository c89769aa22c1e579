/*
 * Shows the cached friend list split over three tabs and lets the player end friendships, take
 * back invitations, open requests and buy places. Changes don't touch the rows directly: they
 * replace the cached UserFriendList, and the watch set up in onStart calls fill, which draws the
 * current tab. Partings are removed from the cache first and sent to the server in the background;
 * their handles are kept so that hiding and buying places can wait for them.
 */
#include "game/features/social/FriendListLayer.h"

#include "engine/text/TextStore.h"
#include "game/core/InfoWatch.h"
#include "game/features/social/FriendRequests.h"
#include "game/features/social/PlayerOrder.h"
#include "game/features/social/RowEntrance.h"
#include "game/heroes/FilterViewController.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/User.h"
#include "game/net/ServerConnection.h"
#include "game/purchases/ShopManager.h"
#include "game/ui/GeneralPopupController.h"
#include "game/ui/Loading.h"

COMPONENT(FriendListLayer)
LOBBY_SCREEN(FriendListLayer, {.backKey = BackKey::Home,
                               .whenBelow = WhenBelow::Refill,
                               .background = BGTag::StageMap,
                               .backButton = false})

namespace {
using Action = UI_FriendListNode::Action;
struct Tab {
    FriendStatus players;
    Action action;
    std::string_view caption;
    SortMode order; // until the player chooses one
    std::string_view ifNone;
};
// The index ties this table to tabs, pages and _entered, so the order must match the toggles and
// pages in the layout. A fourth tab needs a larger _entered as well.
constexpr Tab tabsShown[] = {
    {FriendStatus::Friend, Action::Leave, "[[common_remove]]", SortMode::User_LastPlay, "[[message_no_friends]]"},
    {FriendStatus::Being_invited, Action::Do, "[[common_view]]", SortMode::Order, "[[message_no_requests]]"},
    {FriendStatus::Invited, Action::Leave, "[[common_cancel]]", SortMode::Order, "[[message_no_invitations]]"},
};
constexpr auto filterGroup = FilterHelper::FilterGroup::FriendList;

// A name for a text whose marks count. An idle mark behind each bracket keeps others from beginning there.
std::string asTyped(std::string_view name) {
    std::string safe;
    for (char letter : name) safe += letter == '[' ? "[[/b]" : std::string(1, letter);
    return safe;
}
} // namespace

void FriendListLayer::onCreated() {
    LobbyScreen::onCreated();
    for (auto& tab : tabs)
        tab->changed.add(this, [this] {
            // Changing tabs can alter two toggles, the old one going off and the new one going on.
            // Only the one that is on fills the page, so it is drawn once and for the right tab.
            if (Toggle::changing() && Toggle::changing()->value()) fill();
        });
}

void FriendListLayer::onStart() {
    addButton->setTouchable(ShopManager::productOf(ShopUserItem::FriendLimit) != nullptr);
    auto& info = InfoController::GetInstance();
    // Whoever stores a new list in InfoController relies on this to redraw the screen. Without it
    // a removed friend would keep his row.
    info.watch<UserFriendList>(this, [this](auto&) { fill(); });
    info.watch<User>(this, [this](auto&) { showAmount(); });
}

void FriendListLayer::init(const LayerInfo& info) {
    _loaded = false;
    // A negative index counts as 0, while one past the end, such as 7, leaves the toggles as they
    // are.
    auto tab = static_cast<std::size_t>(std::max(0, valuesOf<FriendListLayerInfo>(info).tabIdx));
    if (tab < tabs.size()) tabs[tab]->set(true);
}

std::size_t FriendListLayer::currentTab() const {
    auto on = std::ranges::find_if(tabs, [](auto& tab) { return tab->value(); });
    // With no toggle on, the first tab counts, so the result can index tabsShown.
    return on == tabs.end() ? 0 : static_cast<std::size_t>(on - tabs.begin());
}

Routine FriendListLayer::showing() {
    co_await LobbyScreen::showing();
    // Coming back to the screen draws from the cache without a new request; only init makes it
    // load again.
    if (std::exchange(_loaded, true)) {
        fill();
        co_return;
    }
    auto players =
        co_await ServerConnection::GetInstance().ask(ActionFriendList({.randomUser = true}), IfRefused::AskAgain);
    if (players)
        InfoController::GetInstance().setInstanceInfo(*players);
    else
        fill();
}

// Whoever has left may come back if the server refuses; that has to be told before the player goes on.
Routine FriendListLayer::hiding() {
    if (std::ranges::any_of(_partings, &RoutineHandle::running)) {
        LoadingCover cover;
        // The handles are taken out first, so the loop runs over a list of its own while it is
        // suspended. The cover stays until the last parting is done.
        for (auto& parting : std::exchange(_partings, {})) co_await parting;
    }
    co_await LobbyScreen::hiding();
}

void FriendListLayer::fill() {
    auto& tab = tabsShown[currentTab()];
    // The tab's own order is just the default: once a filter is stored for the group, it applies
    // to all three tabs.
    auto filter = FilterHelper::GetFilterSettingByGroupId(filterGroup, {ElementMask::ALL_ELEMENTS, tab.order});
    orderLabel->setText(HeroOrder::GetFilterText(filter.sortMode));
    showAmount();
    if (!_loaded) return; // rows that are known already would slide in twice
    auto& page = *pages[currentTab()];
    auto friends = Friends::all();
    page.show<UI_FriendListNode>(playersOf(*friends, tab.players, filter),
                                 [this, &tab, mode = filter.sortMode](auto& row, auto& player) {
                                     row.show(player, tab.action, tab.caption);
                                     row.infoLabel->setText(infoOf(*player, mode));
                                     row.pressed.add([this, player] { press(player); });
                                 });
    bool any = std::ranges::count(*friends, tab.players, [](auto& player) { return player->friendStatus; }) > 0;
    page.emptyLabel->setText(localised(any ? "[[hero_no_match]]" : tab.ifNone)); // the filter may hide them all
    // The order of the conditions matters: _entered is set only when the screen is active and
    // there are rows. A tab that is empty at first therefore still slides in its first rows later.
    if (active() && !page.rows->object().children().empty() && !std::exchange(_entered[currentTab()], true))
        slideRowsIn<UI_FriendListNode>(page, 0.2f, 0.1f);
}

void FriendListLayer::showAmount() {
    friendAmountLabel->setText(Friends::countOfPlaces("/"));
}

void FriendListLayer::press(std::shared_ptr<const UserFriend> player) {
    // A request from another player is answered on a screen of its own. For friends and invited
    // players the button means parting.
    if (player->friendStatus == FriendStatus::Being_invited)
        LobbySceneController::GetInstance().push("FriendRequestConfirmLayer",
                                                 {{"userFriend", toValue(*player)}, {"invited", true}});
    else
        start(askToPart(std::move(player)));
}

Routine FriendListLayer::askToPart(std::shared_ptr<const UserFriend> player) {
    bool isFriend = player->friendStatus == FriendStatus::Friend;
    std::string question = localised(isFriend ? "[[popup_remove_friend]]" : "[[popup_cancel_invited_friend]]");
    if (isFriend) question += asTyped(player->userName) + "?";
    if (co_await GeneralPopupController::Ask(question) != PopupButton::RIGHT) co_return;
    int id = player->accountId;
    // The row goes at once, before the server knows. The reply later finds no entry to change,
    // which does no harm. The status had to be read above, since it picks both the question and
    // the request.
    Friends::setStatus(id, FriendStatus::NotFriend);
    pages[currentTab()]->view->toStart();
    std::erase_if(_partings, [](auto& parting) { return !parting.running(); });
    // Runs on World, so leaving the layer doesn't stop the request. Finished handles were cleared
    // just before to keep the list short.
    _partings.push_back(World::current().start(part(isFriend ? ActionDeleteFriend(id) : ActionCancelInviteFriend(id))));
}

// Goes on without the screen. After a refusal the lists here are wrong, so the game reads everything anew.
Routine FriendListLayer::part(Request<void> request) {
    auto& connection = ServerConnection::GetInstance();
    if (!co_await connection.ask(std::move(request))) connection.screen->reloadGame();
}

void FriendListLayer::openFilter() {
    auto& tab = tabsShown[currentTab()];
    auto filter = FilterHelper::GetFilterSettingByGroupId(filterGroup, {ElementMask::ALL_ELEMENTS, tab.order});
    FilterViewController::open("PlayerFilter", filter,
                               [screen = Ref<FriendListLayer>(this)](const FilterSetting& chosen) {
                                   // The choice is stored before the screen is checked, so it
                                   // holds even if the layer has gone in the meantime.
                                   FilterHelper::SetFilterSettingByGroupId(filterGroup, chosen);
                                   if (!screen) return;
                                   screen->pages[screen->currentTab()]->view->toStart();
                                   screen->fill();
                               });
}

void FriendListLayer::onAddClick() {
    // The name marks the running purchase, so pressing again before it ends starts no second one.
    if (!runsRoutine("places")) start(buyPlaces(), "places");
}

// Whoever was invited and had no place comes at once.
Routine FriendListLayer::buyPlaces() {
    if (!co_await ShopManager::GetInstance().buy(ShopUserItem::FriendLimit)) co_return;
    // The list fetched next could still contain someone whose removal hasn't reached the server,
    // and he would reappear. The loop walks a copy because _partings may change while it waits,
    // and the original stays for hiding.
    for (auto& parting : std::vector(_partings)) co_await parting; // hiding awaits them as well
    if (auto players = co_await ServerConnection::GetInstance().ask(ActionFriendList({.randomUser = true})))
        InfoController::GetInstance().setInstanceInfo(*players);
}

void FriendListLayer::findPlayer() {
    LobbySceneController::GetInstance().open("SearchFriendLayer");
}

void FriendListLayer::onAcceptFriendRequest(int accountId) {
    ServerConnection::GetInstance().ask(ActionAcceptInvite(accountId));
}
