#pragma once
#include "engine/assets/AssetSource.h"
#include "engine/draw/Colour.h"

#include <glm/vec2.hpp>

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

// A figure made of flat pieces on bones, as a readable source:
//
//     { "atlas": "figures", "width": 300, "height": 420, "scale": 1,
//       "bones": [ { "name": "root" }, { "name": "body", "parent": "root", "at": [0, 150], "turn": 0, "scale": [1, 1] }
//       ], "slots": [ { "name": "body", "bone": "body", "sprite": "fox/body", "at": [0, 20], "turn": 0, "size": [180,
//       200] } ], "animations": { "idle00": { "duration": 1.2,
//           "bones": { "body": { "turn": [[0, 0], [0.6, 3], [1.2, 0]], "at": [[0, 0, 0], [0.6, 0, 6], [1.2, 0, 0]] } },
//           "slots": { "eyes": { "sprite": [[0, "fox/eyes"], [0.5, "fox/blink"]], "alpha": [[0, 1]] } },
//           "events": [[0.4, "hit"]] } } }
//
// Bones stand behind their parents in the list; slots are drawn in their order. Keys are added to the setup pose
// ("scale" multiplies it) and move smoothly between each other.
struct SkeletonData {
    struct Bone {
        std::string name;
        int parent = -1;
        glm::vec2 at{0}, scale{1};
        float turn = 0; // degrees
    };
    struct Slot {
        std::string name;
        int bone = 0;
        std::string sprite; // empty: nothing shows until an animation says so
        glm::vec2 at{0}, size{0};
        float turn = 0;
        Colour colour;
    };
    template <class T> struct Key {
        float time;
        T value;
    };
    template <class T> using Keys = std::vector<Key<T>>;
    struct BoneTimeline {
        int bone;
        Keys<float> turn;
        Keys<glm::vec2> at, scale;
    };
    struct SlotTimeline {
        int slot;
        Keys<std::string> sprite;
        Keys<float> alpha;
    };
    struct Animation {
        std::string name;
        float duration = 0;
        std::vector<BoneTimeline> bones;
        std::vector<SlotTimeline> slots;
        Keys<std::string> events;
    };

    std::string name, atlas;
    float width = 0, height = 0, scale = 1;
    std::vector<Bone> bones;
    std::vector<Slot> slots;
    std::vector<std::shared_ptr<const Animation>> animations; // in the order of the source

    const Animation* find(std::string_view animation) const;
    int boneIndex(std::string_view bone) const; // -1 for none

    // None, with a log line, if the source is damaged.
    static std::shared_ptr<const SkeletonData> read(std::string name, std::string_view json);
};

// All skeletons in memory, by name.
struct Skeletons {
    std::map<std::string, std::shared_ptr<const SkeletonData>, std::less<>> all;
    std::shared_ptr<const SkeletonData> find(std::string_view name) const { return findOrBring(all, name); }
};
