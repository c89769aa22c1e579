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
    // What has gone wrong, if anything: it is mended without a word by another try that reads every file, and only if
    // that fails too he is told.
    Returning<std::string> updateContent(Dict reply, bool readAll);

    Ref<StartupSceneController> _scene;
};
