#pragma once
#include "game/battle/data/SkillEffectBase.h"
#include "game/model/Element.h"

#include <array>
#include <map>

// What skills have changed for the battle as a whole.
struct InGameGlobalSkillEffectData {
    struct GeneralFixData : SkillEffectBase {
        float generalFix = 0;
        FIELDS(GeneralFixData, SkillEffectBase, generalFix)
    };
    struct ElementRegenPoolFixData : SkillEffectBase {
        int fix = 0; // of the element's weight when new dice are drawn
        Element element;
        FIELDS(ElementRegenPoolFixData, SkillEffectBase, fix, element)
    };
    // Keeps dice from joining blocks: those that show an element, or those with a number of elements.
    struct DiceComboSeal {
        bool elementOrNumOfElement = false;
        int elementIntCode = -1;
        int numOfElementType = 0;
        int duration = 0; // rounds left
        FIELDS(DiceComboSeal, NoFields, elementOrNumOfElement, elementIntCode, numOfElementType, duration)

        bool sealsAll() const { return !elementOrNumOfElement && numOfElementType == 0 && elementIntCode == -1; }
        bool isDiceComboSealed(Element::Type top, int numOfElements) const;
        bool isDiceComboSealed(Element::Type element) const;
    };

    bool checkedInGame = false;  // the passes that start a battle have run
    bool dicefreeMoving = false; // moving a die doesn't start the turn
    std::vector<GeneralFixData> inputTimeFixList, healRatioFixList, heartDropFixList;
    std::vector<ElementRegenPoolFixData> elementRegenPoolFixList;
    std::vector<DiceComboSeal> diceComboSealList;
    std::vector<GeneralFixData> fullStrikeTriggerList;
    FIELDS(InGameGlobalSkillEffectData, NoFields, checkedInGame, dicefreeMoving, inputTimeFixList, healRatioFixList,
           heartDropFixList, elementRegenPoolFixList, diceComboSealList, fullStrikeTriggerList)

    // Leader skills count only while no active skill does.
    float inputTimeFix() const; // seconds
    float healRatioFix() const; // what heart blocks heal, as a factor
    float heartDropFix() const;
    int getElementRegenPoolFix(Element::Type element) const;
    bool fullStrikeTrigger() const; // every hero attack is a full strike
    int fullStrikeTriggerCount() const;
    bool isDiceComboSealed(Element::Type top, int numOfElements) const;
    bool isDiceComboSealed(Element::Type element) const;
};

// The last change by an active skill of each kind that the battle display marks, for each side.
struct InGameAuraEffectData {
    bool isBuff = false;
    Element::Type elementType = Element::Other;
    Effect::EffectType effectType = Effect::EffectType::None;
    int duration = 0; // rounds left; shown while above 0
    FIELDS(InGameAuraEffectData, NoFields, isBuff, elementType, effectType, duration)
};

struct InGameGlobalAuraEffectData {
    static constexpr std::array kinds{Effect::EffectType::AtkChange, Effect::EffectType::ProtectChange,
                                      Effect::EffectType::CriticalChanceChange}; // in the order of their marks
    using Auras = std::map<Effect::EffectType, InGameAuraEffectData>;
    Auras heroBuffEffectDict, heroNerfEffectDict, enemyBuffEffectDict, enemyNerfEffectDict;
    FIELDS(InGameGlobalAuraEffectData, NoFields, heroBuffEffectDict, heroNerfEffectDict, enemyBuffEffectDict,
           enemyNerfEffectDict)

    void setAuraDisplay(bool isBuff, Target team, const std::vector<TargetFilter>& targetFilterList,
                        Effect::EffectType effectType, int duration);
    void removeAuraDisplay();
    void removeAuraDisplay(Target team);
    void updateDuration(int delta);
};
