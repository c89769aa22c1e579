#include "game/features/social/FriendDetailLayer.h"

#include "engine/anim/Tween.h"
#include "game/core/UserDefaultZManager.h"
#include "game/features/social/FriendRequests.h"
#include "game/hub/LobbySceneController.h"
#include "game/net/ServerConnection.h"
#include "game/ui/LayerController.h"
#include "game/ui/PoolHelper.h"

#include <ranges>

COMPONENT(FriendDetailLayer)
LOBBY_SCREEN(FriendDetailLayer, {.whenBelow = WhenBelow::Refill, .background = BGTag::StageMap})

namespace {
void rememberVisit(int map_id) {
    constexpr std::string_view tag = "VistedMap";
    auto& store = UserDefaultZManager::GetInstance();
    auto visited = store.Load<std::string>(tag, FileType::UserDefault), id = std::to_string(map_id);
    for (auto part : std::views::split(visited, '|'))
        if (std::string_view(part.begin(), part.end()) == id) return;
    store.Save(visited.empty() ? id : visited + "|" + id, tag, FileType::UserDefault);
}
} // namespace

void FriendDetailLayer::init(const LayerInfo& info) {
    _wanted = valuesOf<FriendDetailLayerInfo>(info);
    _filled = false;
    PoolHelper::DespawnChildren(PoolType::UI, friendGrid->object());
}

Routine FriendDetailLayer::showing() {
    co_await LobbyScreen::showing();
    if (std::exchange(_filled, true)) co_return;
    auto players = co_await ServerConnection::GetInstance().ask(
        ActionFriendList({.game_id = _wanted.map_id, .randomUser = true, .game = true}));
    if (!players) {
        LayerController::GetInstance().whenIdle([layer = Ref<Layer>(this)] {
            if (layer && layer == LayerController::GetInstance().getCurrentLayer()) layer->back();
        });
        co_return;
    }
    std::erase_if(*players, [](auto& player) { return !player->userHero; });
    show(*players);
    if (auto tell = std::exchange(tuto_onNodeShow, nullptr)) tell(friendGrid->object().componentBelow<UI_FriendNode>());
    slideIn();
    co_await seconds(0.5f);
}

void FriendDetailLayer::show(const UserFriendList& players) {
    for (auto& player : players) {
        auto* card = PoolHelper::Spawn<UI_FriendNode>(PoolType::UI, "UI_FriendNode", &friendGrid->object());
        if (!card) continue;
        card->show(player);
        card->object().component<Button>()->clicks.add([this, player] { choose(*player); });
    }
    friendGrid->Reposition();
    scrollView->toStart();
}

void FriendDetailLayer::slideIn() {
    float delay = 0.1f;
    for (auto* card : friendGrid->GetChildList()) {
        if (!friendGrid->isCellVisible(*card)) break;
        auto& body = card->component<UI_FriendNode>()->body;
        body->setPosition({1080, 0, 0});
        moveAxis(*body, 0, 0, 0.5f).ease(Ease::OutCubic).delay(delay);
        delay += 0.16f;
    }
}

void FriendDetailLayer::choose(const UserFriend& player) {
    rememberVisit(_wanted.map_id);
    Dict values = toValue(_wanted).as_object();
    values["userFriend"] = toValue(player);
    LobbySceneController::GetInstance().push("MissionDetailLayer", values);
}
