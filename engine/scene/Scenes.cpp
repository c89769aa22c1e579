/*
 * Loads scenes in a routine of the world: some frames of progress, a wait for permission, then the
 * build in one go. The caller gets a shared Load to watch or hold back, while _loading keeps the
 * newest replacing one so that a later one can cancel it.
 */
#include "engine/scene/Scenes.h"

#include "engine/base/Log.h"
#include "engine/scene/World.h"
#include "engine/template/Templates.h"

std::shared_ptr<Scenes::Load> Scenes::load(std::string name, bool additive) {
    auto load = std::make_shared<Load>();
    load->name = std::move(name);
    load->additive = additive;
    if (!additive) {
        if (_loading) {
            // The older routine isn't stopped: it sees the flag after its wait and ends without
            // building.
            _loading->canceled = true;
            _loading->waiters.wakeAll();
        }
        _loading = load;
    }
    World::current().start(run(load), "scene " + load->name);
    return load;
}

Routine Scenes::run(std::shared_ptr<Load> load) {
    for (float progress : {0.3f, 0.6f, 0.9f}) {
        co_await nextFrame();
        load->progress = progress;
    }
    co_await until([load] { return load->allowActivation || load->canceled; });
    if (load->canceled) co_return;
    if (!load->additive) {
        _loading = nullptr;
        if (_root) unloading(_current);
        for (auto& scene : std::exchange(_all, {}))
            if (scene) scene->destroy();
        // Set before the build, so that builders already see the new current() and root(), and
        // build() fills this object instead of adding another.
        _current = load->name;
        _root = &World::current().root().addChild(load->name);
        _all.push_back(_root);
        build(load->name);
    } else {
        _all.emplace_back(&build(load->name));
    }
    load->progress = 1;
    load->done = true;
    loaded(load->name);
    load->waiters.wakeAll();
}

Object& Scenes::build(const std::string& name) {
    World& world = World::current();
    Object& scene = name == _current && _root ? *_root : world.root().addChild(name);
    try {
        if (auto builder = _builders.find(name); builder != _builders.end())
            builder->second(scene);
        else
            world.service<Templates>().create(name, scene);
    } catch (const std::exception& error) {
        // What was built before the error stays, and the load still ends as done.
        logError("scene {}: {}", name, error.what());
    }
    return scene;
}
