#pragma once
#include "engine/data/Value.h"
#include "game/ui/Layer.h"

class StartupSceneController;

// The first layer of every launch: brings the content up to date, installs it and hands over to the title.
class StartupLayer : public Layer {
public:
    struct StartupLayerInfo : LayerInfo {
        Ref<StartupSceneController> scene;
        explicit StartupLayerInfo(StartupSceneController* scene = nullptr) : scene(scene) {}
    };
    void init(const LayerInfo& info) override { _scene = valuesOf<StartupLayerInfo>(info).scene; }
    FIELDS(StartupLayer, Layer)

    void OnShowDone() override;

private:
    Routine launch();
    Routine updateContent(Dict reply, std::string& problem); // which the player is told, and then tries again

    Ref<StartupSceneController> _scene;
};
