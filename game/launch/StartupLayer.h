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
    // A problem is mended without a word by another try that reads every file; only if that fails too he is told.
    Routine updateContent(Dict reply, bool readAll, std::string& problem);

    Ref<StartupSceneController> _scene;
};
