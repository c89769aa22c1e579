/*
 * Fetches the players whose heroes can help in a stage, lists them by the stored filter and passes
 * the chosen one on to the next screen. init clears the list, the first showing asks the server,
 * and fill draws whatever is there, so it runs again after each change of list or filter. The flag
 * _asked ties these together: it stops a second request and tells an empty answer from one that
 * hasn't come yet.
 */
#include "game/features/social/FriendDetailLayer.h"

#include "engine/text/TextStore.h"
#include "engine/ui/Button.h"
#include "game/core/UserDefaultZManager.h"
#include "game/features/social/FriendRequests.h"
#include "game/features/social/PlayerOrder.h"
#include "game/features/social/RowEntrance.h"
#include "game/heroes/FilterViewController.h"
#include "game/hub/LobbySceneController.h"
#include "game/net/ServerConnection.h"
#include "game/ui/LayerController.h"

#include <ranges>

COMPONENT(FriendDetailLayer)
LOBBY_SCREEN(FriendDetailLayer, {.whenBelow = WhenBelow::Switch, .background = BGTag::StageMap})

namespace {
constexpr auto filterGroup = FilterHelper::FilterGroup::FriendDetail;
// The filter that holds until the player has chosen one. Drawing the list and opening the filter
// must use the same default, or the dialog would show something other than the list.
constexpr FilterSetting serverOrder{ElementMask::ALL_ELEMENTS, SortMode::None};

void rememberVisit(int map_id) {
    constexpr std::string_view tag = "VistedMap";
    auto& store = UserDefaultZManager::GetInstance();
    auto visited = store.Load<std::string>(tag, FileType::UserDefault), id = std::to_string(map_id);
    // Compares whole parts: with "3|12" stored, map 1 isn't found inside "12" and is added as
    // "3|12|1", while map 12 changes nothing.
    for (auto part : std::views::split(visited, '|'))
        if (std::string_view(part.begin(), part.end()) == id) return;
    store.Save(visited.empty() ? id : visited + "|" + id, tag, FileType::UserDefault);
}
} // namespace

void FriendDetailLayer::init(const LayerInfo& info) {
    _wanted = valuesOf<FriendDetailLayerInfo>(info);
    _asked = false;
    _userFriendList.clear();
    // Empties the rows of an earlier visit. As _asked is false, no message about missing helpers
    // appears yet.
    fill();
}

Routine FriendDetailLayer::showing() {
    co_await LobbyScreen::showing();
    if (std::exchange(_asked, true)) co_return;
    auto offered = co_await ServerConnection::GetInstance().ask(
        ActionFriendList({.game_id = _wanted.map_id, .randomUser = true, .game = true}));
    if (!offered) {
        LayerController::GetInstance().whenIdle([screen = Ref<Layer>(this)] {
            // By the time the controller is idle the screen may be gone or another may lie on top,
            // and then nothing must be closed.
            if (screen && screen == LayerController::GetInstance().getCurrentLayer()) screen->back();
        });
        co_return;
    }
    _userFriendList = std::move(*offered);
    // A player without a hero can't help, so he goes before anything is drawn.
    std::erase_if(_userFriendList, [](auto& player) { return !player->userHero; });
    fill();
    // The callback is taken out before it is called, so it runs once at most. It needs the rows
    // that fill has just made.
    if (auto tell = std::exchange(tuto_onNodeShow, nullptr)) tell(players->object().componentBelow<UI_FriendNode>());
    co_await seconds(0.5f);
}

void FriendDetailLayer::fill() {
    auto filter = FilterHelper::GetFilterSettingByGroupId(filterGroup, serverOrder);
    orderLabel->setText(HeroOrder::GetFilterText(filter.sortMode));
    auto listed = playersOf(_userFriendList, {}, filter);
    bool empty = _asked && listed.empty();
    players->show<UI_FriendNode>(std::move(listed), [this](auto& card, auto& player) {
        card.object().template component<Button>()->clicks.add([this, player] { choose(*player); });
    });
    players->emptyLabel->object().setActive(empty);
    // Looks at the unfiltered list: no helpers at all is one message, helpers that the filter
    // hides is another.
    players->emptyLabel->setText(localised(_userFriendList.empty() ? "[[message_no_helpers]]" : "[[hero_no_match]]"));
    slideRowsIn<UI_FriendNode>(*players, 0.16f, 0.5f);
}

void FriendDetailLayer::openFilter() {
    FilterViewController::open("PlayerFilter", FilterHelper::GetFilterSettingByGroupId(filterGroup, serverOrder),
                               [screen = Ref<FriendDetailLayer>(this)](const FilterSetting& chosen) {
                                   FilterHelper::SetFilterSettingByGroupId(filterGroup, chosen);
                                   if (!screen) return;
                                   screen->players->view->toStart();
                                   screen->fill();
                               });
}

void FriendDetailLayer::choose(const UserFriend& player) {
    rememberVisit(_wanted.map_id);
    // Starts from all the values this screen was opened with, so the next one gets the stage,
    // theme and boss unchanged.
    Dict values = toValue(_wanted).as_object();
    values["userFriend"] = toValue(player);
    LobbySceneController::GetInstance().push("MissionDetailLayer", values);
}
