/*
 * Hides the lobby's bars, makes the friendship offer once the layer has been shown, and then loads
 * DownloadScene.
 */
#include "game/features/social/AddFriendLayer.h"

#include "game/features/social/AddFriendPopupController.h"
#include "game/hub/LobbySceneController.h"
#include "game/ui/Loading.h"

COMPONENT(AddFriendLayer)

void AddFriendLayer::Show() {
    auto& bars = LobbySceneController::GetInstance().bars();
    bars.show(false, false);
    bars.setTopBarBackBtnEnabled(false);
    Layer::Show();
}

void AddFriendLayer::OnShowDone() {
    Layer::OnShowDone();
    start(offer());
}

Routine AddFriendLayer::offer() {
    // The result is dropped on purpose: yes, no and nothing to offer all lead on.
    co_await offerFriendship(_helper);
    Loading::LoadScene("DownloadScene");
}
