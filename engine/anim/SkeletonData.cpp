/*
 * Turns the readable source of a figure into SkeletonData and answers lookups by name. Bones are
 * read first, then slots, then animations, since slots refer to bones and animations to both by
 * index. The helpers report damage by throwing; read catches it on the outside, so a caller gets a
 * whole skeleton or none.
 */
#include "engine/anim/SkeletonData.h"

#include "engine/base/Log.h"
#include "engine/data/Sources.h"
#include "engine/data/Vectors.h"

#include <stdexcept>

namespace {
// The type of the fallback decides what is read. A missing key gives the fallback, but a value
// that doesn't convert throws, so a mistyped entry isn't taken for an absent one.
template <class T> T get(const Dict& from, std::string_view key, T fallback) {
    if (auto* value = from.if_contains(key); value && !fromValue(*value, fallback))
        throw std::runtime_error("damaged \"" + std::string(key) + "\"");
    return fallback;
}

// Names become positions here, once, while loading. Of duplicate names the first counts.
template <class List> int indexOf(const List& list, std::string_view name, std::string_view kind) {
    for (std::size_t i = 0; i < list.size(); ++i)
        if (list[i].name == name) return static_cast<int>(i);
    throw std::runtime_error("no " + std::string(kind) + " " + std::string(name));
}

// [time, value] or, for vectors, [time, x, y]
template <class T> SkeletonData::Keys<T> readKeys(const Dict& from, std::string_view key) {
    SkeletonData::Keys<T> keys;
    auto* list = from.if_contains(key);
    if (!list) return keys;
    for (auto& entry : list->as_array()) {
        auto& parts = entry.as_array();
        SkeletonData::Key<T> read{};
        // A vector needs exactly three parts; for other types, parts after the second are ignored.
        bool good = parts.size() >= 2 && fromValue(parts[0], read.time);
        if constexpr (std::is_same_v<T, glm::vec2>)
            good = good && parts.size() == 3 && fromValue(parts[1], read.value.x) && fromValue(parts[2], read.value.y);
        else
            good = good && fromValue(parts[1], read.value);
        // Times may repeat but not fall: 0, 0.5, 0.5 passes, while 0.5 followed by 0.4 throws.
        if (!good || (!keys.empty() && read.time < keys.back().time))
            throw std::runtime_error("damaged keys of \"" + std::string(key) + "\"");
        keys.push_back(std::move(read));
    }
    return keys;
}

SkeletonData::Animation readAnimation(const SkeletonData& data, std::string_view name, const Dict& source) {
    SkeletonData::Animation animation;
    animation.name = name;
    animation.duration = get(source, "duration", 0.f);
    // Written as a negation so that NaN is refused along with zero and negative lengths.
    if (!(animation.duration > 0)) throw std::runtime_error("animation " + animation.name + " takes no time");
    if (auto* bones = source.if_contains("bones"))
        for (auto& [bone, keys] : bones->as_object())
            animation.bones.push_back({indexOf(data.bones, bone, "bone"), readKeys<float>(keys.as_object(), "turn"),
                                       readKeys<glm::vec2>(keys.as_object(), "at"),
                                       readKeys<glm::vec2>(keys.as_object(), "scale")});
    if (auto* slots = source.if_contains("slots"))
        for (auto& [slot, keys] : slots->as_object())
            animation.slots.push_back({indexOf(data.slots, slot, "slot"),
                                       readKeys<std::string>(keys.as_object(), "sprite"),
                                       readKeys<float>(keys.as_object(), "alpha")});
    animation.events = readKeys<std::string>(source, "events");
    return animation;
}
} // namespace

// The pointer doesn't keep the animation alive; whoever uses it must hold on to the skeleton.
const SkeletonData::Animation* SkeletonData::find(std::string_view animation) const {
    for (auto& known : animations)
        if (known->name == animation) return known.get();
    return nullptr;
}

// An unknown name is an ordinary answer here, unlike in indexOf, so check for -1 before using the
// result as an index.
int SkeletonData::boneIndex(std::string_view bone) const {
    for (std::size_t i = 0; i < bones.size(); ++i)
        if (bones[i].name == bone) return static_cast<int>(i);
    return -1;
}

std::shared_ptr<const SkeletonData> SkeletonData::read(std::string name, std::string_view json) try {
    Value parsed = parseSource(json);
    auto& source = parsed.as_object();
    auto data = std::make_shared<SkeletonData>();
    // Copied, not moved: the handler at the end still needs the name for its log line.
    data->name = name;
    data->atlas = get(source, "atlas", std::string("figures"));
    data->width = get(source, "width", 0.f);
    data->height = get(source, "height", 0.f);
    data->scale = get(source, "scale", 1.f);
    for (auto& entry : source.at("bones").as_array()) {
        auto& from = entry.as_object();
        Bone bone{get(from, "name", std::string()), -1, get(from, "at", glm::vec2(0)), get(from, "scale", glm::vec2(1)),
                  get(from, "turn", 0.f)};
        // Only bones already in the list are searched, so a parent must come earlier. This rules
        // out cycles and lets a single pass from the front meet each parent before its children.
        if (auto parent = get(from, "parent", std::string()); !parent.empty())
            bone.parent = indexOf(data->bones, parent, "bone");
        data->bones.push_back(std::move(bone));
    }
    if (data->bones.empty()) throw std::runtime_error("no bones");
    for (auto& entry : source.at("slots").as_array()) {
        auto& from = entry.as_object();
        Slot slot;
        slot.name = get(from, "name", std::string());
        // A slot that names no bone hangs on "root"; if no bone has that name, the whole skeleton
        // fails to load.
        slot.bone = indexOf(data->bones, get(from, "bone", std::string("root")), "bone");
        slot.sprite = get(from, "sprite", std::string());
        slot.at = get(from, "at", glm::vec2(0));
        slot.size = get(from, "size", glm::vec2(0));
        slot.turn = get(from, "turn", 0.f);
        slot.colour = get(from, "colour", Colour());
        data->slots.push_back(std::move(slot));
    }
    if (auto* animations = source.if_contains("animations"))
        for (auto& [animation, from] : animations->as_object())
            data->animations.push_back(std::make_shared<Animation>(readAnimation(*data, animation, from.as_object())));
    return data;
} catch (const std::exception& error) {
    logWarning("skeleton {} can't be read: {}", name, error.what());
    return nullptr;
}
