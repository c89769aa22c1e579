#pragma once
#include "engine/data/Value.h"
#include "engine/scene/ComponentType.h"

#include <optional>

// The scene "DownloadScene": on his way from a mission to the lobby the player gets the content that is new since then.
class DownloadSceneController : public Component {
public:
    FIELDS(DownloadSceneController, NoFields)

protected:
    void onStart() override { start(pass()); }

private:
    Routine pass();
    Routine askServer(std::optional<Dict>& reply); // none if the player gave up
};
