/*
 * Hands out objects made from templates and keeps returned ones, inactive, under the home object
 * for their next use. make puts a Pooled mark on each new object, and owns, despawn and spawn go
 * by that mark to tell the pool, the right list and whether its texts are still current. preload
 * fills the lists by making objects and despawning them at once.
 */
#include "engine/template/Pool.h"

#include "engine/base/Log.h"
#include "engine/scene/World.h"
#include "engine/template/Templates.h"
#include "engine/text/TextStore.h"

Object* Pool::make(std::string_view templateName) {
    try {
        Object& made = _home->world().service<Templates>().create(templateName, *_home);
        made.add<Pooled>(this, templateName, _home->world().service<TextStore>().version());
        return &made;
    } catch (const std::exception& error) {
        logError("{}", error.what());
        return nullptr;
    }
}

Object* Pool::spawn(std::string_view templateName, Object* parent) {
    if (!_home) return nullptr;
    Object* object = nullptr;
    if (auto found = _resting.find(templateName); found != _resting.end())
        while (!object && !found->second.empty()) {
            // The object given back last goes out first. Entries that are null or carry texts of
            // an older version are dropped until one fits or the list is empty; then a new one is
            // made.
            object = found->second.back();
            found->second.pop_back();
            if (object && object->component<Pooled>()->texts != _home->world().service<TextStore>().version()) {
                object->destroy();
                object = nullptr;
            }
        }
    if (!object) object = make(templateName);
    if (!object) return nullptr;
    object->component<Pooled>()->resting = false;
    if (parent) {
        object->setParent(*parent);
        object->setLayer(parent->layer);
    }
    object->setPosition({0, 0, 0});
    object->setRotation({1, 0, 0, 0});
    object->setScale(1);
    object->setActive(true);
    object->notifySpawned();
    return object;
}

bool Pool::owns(const Object& object) const {
    auto* mark = object.component<Pooled>();
    return mark && mark->pool == this;
}

void Pool::despawn(Object& object) {
    if (!owns(object) || !_home) return object.destroy();
    auto& mark = *object.component<Pooled>();
    // A second despawn ends here. Otherwise the object would be listed twice and handed to two
    // users.
    if (std::exchange(mark.resting, true)) return;
    object.setActive(true);
    object.notifyDespawned();
    object.setActive(false); // before it moves: what is inactive looks for no panel
    object.setParent(*_home);
    _resting[mark.templateName].emplace_back(&object);
}

std::size_t Pool::resting(std::string_view templateName) const {
    auto found = _resting.find(templateName);
    return found == _resting.end() ? 0 : found->second.size();
}

Routine Pool::preload(std::string templateName, int count) {
    for (int made = 0; made < count;) {
        // A count of 50 gives batches of 20, 20 and 10. A failed make counts too, so an unknown
        // name still comes to an end.
        for (int i = 0; i < 20 && made < count; ++i, ++made)
            if (auto* object = make(templateName)) despawn(*object);
        co_await nextFrame();
    }
}
