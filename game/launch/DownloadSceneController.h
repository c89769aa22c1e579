#pragma once
#include "engine/data/Value.h"
#include "engine/scene/ComponentType.h"

#include <optional>

// The scene "DownloadScene": on his way to the lobby the player gets the content that is new since he last came by.
class DownloadSceneController : public Component {
public:
    FIELDS(DownloadSceneController, NoFields)

    // There, to compare only some lists: "ah" has pictures, "th" texts, "dh" tables. Whoever loads the scene by its
    // name compares all.
    static void enter(Dict lists);

protected:
    void onStart() override { start(pass()); }

private:
    Routine pass();
    Returning<std::optional<Dict>> askServer(Dict lists); // none if the player gave up
};
