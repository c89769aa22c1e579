/*
 * Writes a die under all six face names, but reads back only Up, Front and Right.
 */
#include "game/battle/data/DiceFaces.h"

#include "engine/data/Records.h"

Value DiceFaces::toValue() const {
    Dict faces;
    for (auto& [name, face] : enumerators(FaceName())) faces[name] = ::toValue((*this)[face]);
    return faces;
}

void DiceFaces::fromValue(const Value& saved) {
    auto* faces = saved.if_object();
    if (!faces) return;
    auto read = [&](std::string_view name, Element& element) {
        // A face missing from the snapshot keeps the element it had.
        if (auto* face = faces->if_contains(name)) ::fromValue(*face, element);
    };
    read("Up", up);
    read("Front", front);
    read("Right", right);
}
