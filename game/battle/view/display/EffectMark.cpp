/*
 * Draws small signs for lasting things and keeps a row of them in step with a list of marks.
 * stateMarks reduces states to one mark per kind, EffectMarks matches marks to pooled widgets by
 * that kind, and EffectMark fades between the sign and its number.
 */
#include "game/battle/view/display/EffectMark.h"

#include "engine/scene/World.h"
#include "game/battle/data/State.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/TweenHelper.h"

COMPONENT(EffectMark)

std::string_view elementSprite(Element::Type type) {
    constexpr std::string_view sprites[] = {"element_fire",  "element_water", "element_wood", "element_thunder",
                                            "element_heart", "element_chest", "element_ice",  "element_block"};
    // The enum value is the index, so the names above must keep the enum's order.
    return type < Element::Other ? sprites[static_cast<int>(type)] : "icon_question";
}

void EffectMark::show(std::string_view sprite, int turns, bool lastsForever) {
    sign->setSprite("ui", sprite);
    count->setText(std::to_string(turns));
    std::optional<int> wanted = lastsForever ? std::nullopt : std::optional(turns);
    auto& tweens = world().service<Tweens>();
    // A repeated number returns before the tweens are touched, so a fade under way is not thrown
    // back to its start. A mark that lasts forever passes here each time and is reset to the plain
    // sign.
    if (wanted && wanted == _turns) return; // it takes turns already
    _turns = wanted;
    for (Widget* widget : std::initializer_list<Widget*>{sign, countBack, count}) tweens.stop(widget);
    sign->setAlpha(1);
    countBack->setAlpha(0);
    count->setAlpha(0);
    if (wanted) TweenHelper::FadeInOutWithSprites({count, countBack}, {sign}, 1.8f, 0.2f);
}

void EffectMarks::show(const std::vector<Ref<Object>>& slots, const std::vector<Mark>& marks) {
    std::erase_if(_shown, [&](auto& entry) {
        bool gone = std::ranges::count(marks, entry.first, &Mark::kind) == 0;
        if (gone && entry.second) PoolHelper::QuickDespawn(PoolType::UI, &entry.second->object());
        return gone;
    });
    for (auto& mark : marks) {
        auto known = std::ranges::find(_shown, mark.kind, [](auto& entry) { return entry.first; });
        if (known == _shown.end()) {
            // A kind without a free slot is not remembered, so a later call tries it again.
            if (_shown.size() >= slots.size()) continue;
            auto& made = PoolHelper::Spawn<EffectMark>(PoolType::UI, "EffectMark", slots[_shown.size()]);
            known = _shown.insert(_shown.end(), {mark.kind, &made});
        }
        known->second->show(mark.sprite, mark.turns, mark.lastsForever);
    }
    // Closes gaps: if the first of three has gone, the second moves from slot 1 to slot 0.
    for (std::size_t i = 0; i < _shown.size(); ++i) _shown[i].second->object().setParent(*slots[i]);
}

std::vector<EffectMarks::Mark> stateMarks(const std::vector<State>& states) {
    constexpr std::string_view signs[] = {"icon_angry", "icon_poison", "icon_exhaustion", "icon_stun"};
    std::vector<EffectMarks::Mark> marks;
    for (auto type : {State::Angry, State::Poison, State::Exhaustion, State::Stun}) {
        EffectMarks::Mark mark{static_cast<int>(type), signs[static_cast<int>(type)], 0, false};
        bool present = false;
        // Poison for 2 and for 5 turns gives one mark with 5, and one endless state makes the mark
        // endless.
        for (auto& state : states)
            if (state.stateType == type) {
                present = true;
                mark.turns = std::max(mark.turns, state.duration);
                mark.lastsForever |= state.lastForever;
            }
        if (present) marks.push_back(mark);
    }
    return marks;
}
