#include "game/features/social/AddFriendLayer.h"

#include "game/features/social/AddFriendPopupController.h"
#include "game/ui/Loading.h"

COMPONENT(AddFriendLayer)
LOBBY_SCREEN(AddFriendLayer, {.backKey = BackKey::Nothing, .backButton = false, .bars = false})

void AddFriendLayer::OnShowDone() {
    LobbyScreen::OnShowDone();
    start(offer());
}

Routine AddFriendLayer::offer() {
    bool goOn = true;
    co_await offerFriendship(_helper, goOn);
    Loading::LoadScene("DownloadScene");
}
