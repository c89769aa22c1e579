// Effects on the dice and on the charge of active skills
#include "game/battle/skills/SkillEffects.h"
#include "game/battle/skills/effects/LastingRecords.h"

#include <cmath>

namespace {
// Keeps the order and any repeats of the listed codes.
std::vector<Element::Type> elements(const SkillArguments& args, std::string_view name) {
    std::vector<Element::Type> types;
    for (int code : args.integers(name)) types.push_back(Element::intCodeToElementType(code));
    return types;
}
} // namespace

void DiceFreeMove_Effect(SkillFiring& firing) {
    firing.battle.enableDicesFreeMove(firing.args.single("duration"));
    // Nothing is left to show, but the empty routine puts the skill into the output, so it doesn't
    // look as if nothing had fired.
    firing.show({});
}

void DiceChange_Effect(SkillFiring& firing) {
    auto& args = firing.args;
    // The battle looks for the dice itself from this description; the rule's targets play no part.
    firing.show(firing.battle.activeSkill_changeDices({
        .fromNumOfElementType = args.integer("fromNumOfElementType"),
        .fromElementList = elements(args, "fromElementList"),
        .fromTwoOfElementType = args.flag("fromTwoOfElementType"),
        .fromThreeOfElementType = args.flag("fromThreeOfElementType"),
        .fromCount = args.integer("fromCount"),
        .toNumOfElementType = args.integer("toNumOfElementType"),
        .toElementList = elements(args, "toElementList"),
        .toTwoOfElementType = args.flag("toTwoOfElementType"),
        .toThreeOfElementType = args.flag("toThreeOfElementType"),
    }));
}

void DiceDestroy_Effect(SkillFiring& firing) {
    auto& args = firing.args;
    auto& random = firing.inGameData.random;
    int element = args.integer("element");
    DiceDestroy dice{args.flag("elementOrNumOfElement"), args.integer("numOfElementType"), {}, args.integer("count")};
    // Only when the rule leaves all three settings open. Two separate draws then decide
    // elementOrNumOfElement and whether numOfElementType is 2 or 3.
    if (!dice.elementOrNumOfElement && dice.numOfElementType == 0 && element == -1) { // the kind is drawn as well
        dice.elementOrNumOfElement = random.unit() > 0.5f;
        dice.numOfElementType = random.unit() > 0.5f ? 2 : 3;
    }
    // An element is filled in whichever way elementOrNumOfElement points, and -1 draws one at
    // random. It is drawn once and kept in dice, so the count for the damage and the destruction
    // below are given the same element.
    dice.elementToDestroy =
        element == -1 ? Element::getRandomElement(random).type : Element::intCodeToElementType(element);

    if (args.flag("makeDamage")) {
        // Asked before the destruction is requested, because the damage depends on the dice that
        // are about to go.
        int count = firing.battle.activeSkill_getDestroyDicesCount(dice, args.flag("twoOfElementType"),
                                                                   args.flag("threeOfElementType"));
        // Rounded up once, after multiplying: 3 dice at percentage 0.5 and attack 101 make 151.5,
        // so 152, where rounding per die would give 153. Each target is given the full amount; it
        // is not shared out.
        auto each = std::ceil(count * (args.single("percentage") * firing.owner.realAtk()));
        SkillDamage damage{firing.owner, &firing.owner};
        for (auto* target : firing.targets) damage.targets.emplace_back(target, static_cast<std::int64_t>(each));
        damage.ignoreDefense = true;
        firing.deal(damage);
    }
    firing.show(firing.battle.activeSkill_destroyDices(dice));
}

void DiceReset_Effect(SkillFiring& firing) {
    firing.show(firing.battle.activeSkill_resetAllDices());
}

void DiceComboSeal_Effect(SkillFiring& firing) {
    auto& args = firing.args;
    auto& seals = firing.inGameData.globalSkillEffectData.diceComboSealList;
    // An active skill replaces all seals in force, including those from passive skills, while a
    // passive one adds its own to them.
    if (!firing.isPassiveSkill) seals.clear();
    seals.push_back({args.flag("elementOrNumOfElement"), args.integer("element"), args.integer("numOfElementType"),
                     args.integer("duration")});
    firing.show(firing.display.updateGlobalEffectInfo());
}

void ActiveSkillCDChange_Effect(SkillFiring& firing) {
    // For any other side nothing is changed or shown, yet checkIfSkillTrigger still counts the
    // rule as fired.
    if (firing.rule.target != Target::HeroTeam) return;
    // Without add the turns are taken off. A fixPoint of 3 gives -3, which a multiplier of 1.5
    // turns into -4.5 and the floor into -5; with add, 4.5 becomes 4.
    int turns = firing.args.integer("fixPoint") * (firing.args.flag("add") ? 1 : -1);
    auto multipliers = firing.multipliers();
    std::vector<Routine> displays;
    for (auto* target : firing.targets) {
        auto* hero = target->asHero();
        if (!hero) continue;
        // Rounded in favour of a shorter count-down
        hero->updateActiveSkillCD(static_cast<int>(std::floor(static_cast<float>(turns) * multipliers.of(hero))));
        // Reads the count-down after the update, so the display gets the resulting value and not
        // the change.
        displays.push_back(firing.display.updateHeroActiveSkillCD(*hero, hero->activeSkill_Current_CD));
    }
    // Queued before the count-downs, as routines of one skill keep the order in which they were
    // added.
    firing.flashIcon();
    firing.showTogether(std::move(displays));
}

void ActiveSkillSeal_Effect(SkillFiring& firing) {
    if (firing.rule.target != Target::HeroTeam) return;
    std::vector<Routine> displays;
    for (auto* target : firing.targets) {
        auto* hero = target->asHero();
        // The immunity check is handed the battle's random source, so moving it behind the
        // availability check could change later draws.
        if (!hero || InGameTalentData::checkIf_SkillSeal_Immune(hero->talentDataList, firing.inGameData.random) ||
            !hero->isActiveSkillAvailible)
            continue;
        // A new seal from an active skill replaces the hero's earlier active-skill seals, and
        // entries without that flag stay. One from a passive skill is added beside them.
        if (!firing.isPassiveSkill) std::erase_if(hero->skillSealList, &SkillSeal::activeSkillSeal);
        hero->skillSealList.push_back({.activeSkillSeal = true, .remainTurn = firing.args.integer("duration")});
        displays.push_back(firing.display.updateHeroActiveSkillSealCD(*hero, hero->maxSkillSealTurn_ActiveSkill()));
    }
    // Reached even if every hero was skipped; the group is then empty, but the skill still appears
    // in the output.
    firing.showTogether(std::move(displays));
}
