#pragma once
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/battle/data/State.h"
#include "game/model/Element.h"

#include <optional>

std::string_view elementSprite(Element::Type type); // in the atlas "ui"

// The sign of something that lasts, taking turns with how long it still does.
class EffectMark : public Component {
public:
    void show(std::string_view sprite, int turns, bool lastsForever);

    Ref<Sprite> sign, countBack;
    Ref<Label> count;
    FIELDS(EffectMark, NoFields, sign, countBack, count)

private:
    std::optional<int> _turns; // as shown; none for ever
};

// A row of such signs, without gaps, in the order in which they came.
class EffectMarks {
public:
    struct Mark {
        int kind;
        std::string_view sprite;
        int turns;
        bool lastsForever;
    };
    void show(const std::vector<Ref<Object>>& slots, const std::vector<Mark>& marks);

private:
    std::vector<std::pair<int, Ref<EffectMark>>> _shown;
};

// The states that a character is in, each with the longest of its kind
std::vector<EffectMarks::Mark> stateMarks(const std::vector<State>& states);
