#pragma once
#include "engine/ui/Toggle.h"
#include "game/features/social/MessageBoxController.h"
#include "game/hub/LobbyScreen.h"

// Letters, and what the stars say today
class NotificationLayer : public LobbyScreen {
public:
    void init(const LayerInfo&) override;

    std::vector<Ref<Toggle>> tabs;
    Ref<MessageBoxController> messageBoxController;
    FIELDS(NotificationLayer, LobbyScreen, tabs, messageBoxController)

protected:
    void onCreated() override;
    Routine showing() override;

private:
    bool _welcome = false; // has been said
};
