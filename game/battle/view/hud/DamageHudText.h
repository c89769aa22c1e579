#pragma once
#include "engine/ui/Label.h"
#include "game/model/Element.h"

// A number that pops out of somebody who is struck or healed, and floats away.
class DamageHudText : public Component {
public:
    struct Kind {
        bool isForEnemy = false;
        bool isCritical = false, isBreak = false; // shown larger
        bool isResisted = false;                  // shown smaller
        bool isBesideOthers = false;              // narrow enough not to reach theirs
    };
    static DamageHudText& show(Object& parent, glm::vec2 at, std::int64_t damage, std::optional<Element> element,
                               Kind kind);
    static DamageHudText& showHealing(Object& parent, std::int64_t value, Kind kind);

    glm::vec2 size() const { return _size; } // with the room that it floats in

    // Colours a number by the element that it belongs to.
    static void setLabelColor(Label& label, std::optional<Element> element);

    Ref<Label> damageLabel;
    FIELDS(DamageHudText, NoFields, damageLabel)

private:
    static DamageHudText& spawn(Object& parent, glm::vec2 at, std::string text, std::optional<Element> element,
                                float scale, Kind kind);
    Routine fly(float scale, Kind kind);
    glm::vec2 _size{0};
};
