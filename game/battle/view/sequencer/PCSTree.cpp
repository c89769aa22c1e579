/*
 * Turns the parsed sequence files into trees stored as flat lists, where a node names its children
 * by index. Sequences does this in its constructor: one pass collects the raw steps by name, so
 * that a variant may name a sequence from any file, and the next builds a PCSTree from each.
 * PCSTree::find then only looks up these shared trees. A malformed sequence is logged and skipped,
 * and the rest are still built.
 */
#include "game/battle/view/sequencer/PCSTree.h"

#include "engine/assets/AssetLoader.h"
#include "engine/base/Log.h"
#include "engine/scene/World.h"

#include <fmt/format.h>

namespace {
template <class Step> PCSStep readStep(const Value& source) {
    Step step;
    fromValue(source, step);
    return step;
}
// PCSStart and PCSAnimationEvent have no entry because the tree makes them itself, as its root and
// for the events under "on". Written as a "do" they count as unknown.
constexpr std::pair<std::string_view, PCSStep (*)(const Value&)> kinds[] = {
    {"End", readStep<PCSEnd>},
    {"Move", readStep<PCSMove>},
    {"Flip", readStep<PCSFlip>},
    {"Shoot", readStep<PCSShoot>},
    {"PlayFX", readStep<PCSPlayFX>},
    {"StopFX", readStep<PCSStopFX>},
    {"CameraColor", readStep<PCSCameraColor>},
    {"CameraShake", readStep<PCSCameraShake>},
    {"CameraState", readStep<PCSCameraState>},
    {"ShowDamage", readStep<PCSShowDamage>},
    {"SkillMovie", readStep<PCSSkillMovie>},
    {"SpineAnimation", readStep<PCSSpineAnimation>},
    {"SkillEffectTrigger", readStep<PCSSkillEffectTrigger>},
};

// The steps with their $names replaced
Value withValues(const Value& steps, const Dict& values) {
    // Only a whole string is replaced, by a value of whatever type: given "spark": "GFX0001",
    // "$spark" becomes "GFX0001". The value put in is not searched for more $names.
    if (auto* text = steps.if_string(); text && text->starts_with('$')) {
        auto* value = values.if_contains(std::string_view(*text).substr(1));
        if (!value) throw std::runtime_error(fmt::format("{} is missing", std::string_view(*text)));
        return *value;
    }
    Value result = steps;
    if (auto* list = result.if_array())
        for (auto& each : *list) each = withValues(each, values);
    if (auto* object = result.if_object())
        for (auto& [key, each] : *object) each = withValues(each, values);
    return result;
}

struct Sequences {
    std::map<std::string, std::shared_ptr<const PCSTree>, std::less<>> all;
    Sequences() {
        auto& files = World::current().service<DataFiles>().byKind["sequence"];
        std::map<std::string_view, const Value*> known;
        for (auto& [file, content] : files)
            for (auto& [name, steps] : content.as_object()) known[name] = &steps;
        for (auto& [file, content] : files)
            for (auto& [name, steps] : content.as_object()) try {
                    // "like" has to name a list of steps. Naming another variant would hand an
                    // object to PCSTree, whose as_array throws.
                    auto* variant = steps.if_object();
                    // The right side is evaluated first, so a tree that throws leaves no null
                    // entry behind.
                    all[std::string(name)] = std::make_shared<PCSTree>(
                        std::string(name),
                        variant ? withValues(*known.at(variant->at("like").as_string()), *variant) : steps);
                } catch (const std::exception& error) {
                    logError("{}: {}: {}", file, std::string_view(name), error.what());
                }
    }
};
} // namespace

PCSTree::PCSTree(std::string name, const Value& steps) : name(std::move(name)) {
    treeList.emplace_back();
    auto first = addAll(steps);
    treeList[0].children = std::move(first);
}

std::vector<int> PCSTree::addAll(const Value& steps) {
    std::vector<int> added;
    for (auto& step : steps.as_array()) added.push_back(add(step));
    return added;
}

// A node takes its index before its descendants are added. In the header's hero_attack the root is
// 0, Move 1, SpineAnimation 2, the steps under "then" 3 and 4, the "hit" listener 5 and ShowDamage
// 6, so node 2 gets the children 3 and 5. The recursion grows treeList and may move its nodes:
// node must not be used after it, hence the access by index at the end.
int PCSTree::add(const Value& source) {
    auto& entries = source.as_object();
    std::string_view kind = entries.at("do").as_string();
    auto known = std::ranges::find(kinds, kind, [](auto& entry) { return entry.first; });
    if (known == std::end(kinds)) throw std::runtime_error(fmt::format("{} has an unknown step {}", name, kind));
    int index = static_cast<int>(treeList.size());
    auto& node = treeList.emplace_back();
    node.step = known->second(source);
    if (auto* id = entries.if_contains("id")) node.psc_id = id->to_number<int>();
    if (auto* delay = entries.if_contains("delay")) node.delay = delay->to_number<float>();
    std::vector<int> children;
    if (auto* next = entries.if_contains("then")) children = addAll(*next);
    if (auto* events = entries.if_contains("on"))
        for (auto& [event, steps] : events->as_object()) {
            int listener = static_cast<int>(treeList.size());
            treeList.emplace_back().step = PCSAnimationEvent{event};
            auto started = addAll(steps);
            treeList[listener].children = std::move(started);
            children.push_back(listener);
        }
    treeList[index].children = std::move(children);
    return index;
}

std::shared_ptr<const PCSTree> PCSTree::find(const std::vector<std::string>& names) {
    auto& all = World::current().service<Sequences>().all;
    for (auto& name : names)
        if (auto found = all.find(name); found != all.end()) return found->second;
    return nullptr;
}
