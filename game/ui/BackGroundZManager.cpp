#include "game/ui/BackGroundZManager.h"

#include "engine/base/Log.h"
#include "engine/template/Templates.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/UIRoot.h"

void BackGroundZManager::heroDetailBg(BGTag tag) {
    if (!_camera) _camera = World::current().service<Cameras>().drawing(static_cast<int>(RenderLayer::Default));
    if (!_camera) return logError("Main Camera not found");
    if (tag == CurrentBGTag()) return;
    std::string name = "Background_" + std::string(enumName(tag));
    if (tag != BGTag::None && !World::current().service<Templates>().has(name)) return;
    PoolHelper::QuickDespawn(PoolType::UI3D, _background);
    _tag = tag;
    _background = tag == BGTag::None ? nullptr : PoolHelper::QuickSpawn(PoolType::UI3D, name, &_camera->object());
}
