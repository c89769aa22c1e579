#pragma once
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/battle/data/InGameGlobalSkillEffectData.h"
#include "game/battle/data/Traps.h"

enum class GlobalEffectDisplayType {
    InputTimeChange,
    ElementRegenPoolUp,
    ElementRegenPoolDown,
    HeartDropChange,
    HealRatioChange,
    DiceComboSeal
};

// Something that skills have changed for the whole battle. It fades in and out.
class UI_GlobalEffectNode : public Component {
public:
    void update(GlobalEffectDisplayType displayType, const InGameGlobalSkillEffectData& data);

    Ref<Widget> body;
    std::vector<Ref<Sprite>> icons; // so many elements
    Ref<Sprite> iconStatus, seal;
    Ref<Label> label;
    FIELDS(UI_GlobalEffectNode, NoFields, body, icons, iconStatus, seal, label)

private:
    struct Look {
        bool isBuff = true, sealed = false;
        std::vector<std::string_view> sprites; // none: it isn't shown
        std::string text;
    };
    static Look lookOf(GlobalEffectDisplayType displayType, const InGameGlobalSkillEffectData& data);
};

// A change of attack, protection or luck that one side carries, with its rounds
class UI_AuraEffectNode : public Component {
public:
    void update(const InGameAuraEffectData* data);

    Ref<Sprite> statusIcon, elementIcon, attributeIcon;
    Ref<Label> turnLabel;
    FIELDS(UI_AuraEffectNode, NoFields, statusIcon, elementIcon, attributeIcon, turnLabel)
};

// How many traps hold the team, and for how long
class UI_TrapStateEffectNode : public Component {
public:
    void updateStateEffectNodes(const std::vector<TrapState>& trapStateList);

    Ref<Label> trapCountLabel, stateDurationLabel;
    FIELDS(UI_TrapStateEffectNode, NoFields, trapCountLabel, stateDurationLabel)
};
