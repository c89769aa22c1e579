#pragma once
#include "engine/scene/ComponentType.h"

// The scene "StartupScene", in which every launch begins: it finds the server, reads the account and what content is
// current, and hands over to the start-up layer.
class StartupSceneController : public Component {
public:
    FIELDS(StartupSceneController, NoFields)

    Routine enterTitle();

protected:
    void onStart() override;
    void onFrame() override;

private:
    Routine launch();
    Routine askToQuit();
};
