#pragma once
#include "engine/anim/Tween.h"
#include "engine/data/Vectors.h"
#include "engine/scene/ComponentType.h"

// Movements that a template describes and code plays by the number of their group, forward or back:
//
//     "tweenGroups": { "tweens": [
//         { "group": 0, "node": "body", "change": "Scale", "from": [0.5, 0.5, 1], "duration": 0.3, "ease": "OutBack" },
//         { "group": 0, "node": "body", "change": "Fade", "from": [0, 0, 0], "to": [1, 1, 1], "duration": 0.2 } ] }
class TweenGroups : public Component {
public:
    enum class Change { Move, Scale, Turn, Fade }; // to a place, a scale, degrees, or an alpha (the first number)
    struct Entry {
        int group = 0;
        std::string node; // a path below; none: the object itself
        Change change = Change::Move;
        glm::vec3 from{0}, to{1};
        float duration = 0.3f, delay = 0;
        Ease ease = Ease::Linear;
        FIELDS(Entry, NoFields, group, node, change, from, to, duration, delay, ease)
    };
    Tween play(int group, bool forward = true); // starts from its beginning, whatever ran

    FIELDS(TweenGroups, NoFields, _tweens)

private:
    std::vector<Entry> _tweens;
};
ENUMERATORS(TweenGroups::Change, Move, Scale, Turn, Fade)
