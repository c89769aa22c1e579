// Changes of hit points, directly or through poison
#include "game/battle/skills/SkillEffects.h"

#include <cmath>

namespace {
// After the hit points of the heroes or of single enemies have changed
void followHitPoints(SkillFiring& firing) {
    firing.flashIcon();
    // The event is queued for the heroes only. replaceOwn checks for this same event, so that a
    // rule which merely renews its record after it doesn't flash again.
    if (firing.rule.target == Target::HeroTeam) firing.followUps.push_back({TriggerEvent::OnHeroTeamHpChanged});
}
} // namespace

void CurrentHpChange_Effect(SkillFiring& firing) {
    // A fallen owner changes hit points only on OnGameOver.
    if (!firing.owner.alive() && firing.rule.triggerEvent != TriggerEvent::OnGameOver) return;
    int add = firing.args.integer("add"); // 1 or -1; 0 sets the hit points
    float percentage = firing.args.single("percentage");
    for (auto* character : firing.hitPointBearers()) {
        auto current = character->currentHp(), max = character->maxHp();
        if (add < 0 && current <= 0) continue; // a loss brings nobody back
        // With 0 the percentage is a plain number of points, cut to a whole one, and "baseOn"
        // isn't read. This path skips the limits that apply to gains and losses further down.
        if (add == 0) {
            auto assigned = static_cast<std::int64_t>(percentage);
            character->updateCurrentAssignedHp(assigned);
            firing.show(firing.display.updateCharacterHpBarMaxAndCurrent(*character, max, assigned));
            continue;
        }
        // The share is rounded up before the sign is applied, so gains and losses both round away
        // from zero. With 101 points, a loss of 0.25 of the current ones is 25.25, taken as 26,
        // and leaves 75.
        auto change = [&](float share) {
            return current + static_cast<std::int64_t>(add * static_cast<double>(std::ceil(share)));
        };
        std::int64_t wanted = 0;
        // 0 takes the percentage as points, 1 as a share of the current hit points, 2 as a share
        // of the maximum.
        switch (firing.args.integer("baseOn")) {
        case 0: wanted = change(percentage); break;
        case 1: wanted = change(percentage * static_cast<float>(current)); break;
        case 2: wanted = change(percentage * static_cast<float>(max)); break;
        }
        // updateCurrentHp takes a difference, so the wanted value is first brought between 1 and
        // the maximum. At 180 of 200, a gain of 50 wants 230 and passes on 20; a loss of 300 wants
        // -120 and passes on -179, which leaves 1.
        auto diff = std::max<std::int64_t>(1, std::min(max, wanted)) - current; // it never kills
        character->updateCurrentHp(diff);
        firing.show(firing.display.updateCharacterHpBarValue(*character, diff));
    }
    followHitPoints(firing);
}

void Healing_Effect(SkillFiring& firing) {
    auto* enemy = firing.owner.asEnemy(); // a fallen one heals only with its last breath
    if (enemy && !enemy->alive() && firing.rule.triggerEvent != TriggerEvent::OnGameOver && !enemy->isAttackBeforeDeath)
        return;
    double percentage = firing.args.real("percentage");
    for (auto* character : firing.hitPointBearers()) {
        double amount = 0;
        // The codes differ from those of CurrentHpChange_Effect: here 1 is a plain number of
        // points, 2 a share of the current hit points, 3 of the maximum and 4 of realHp. With
        // another code the amount stays 0 and the character is skipped.
        switch (firing.args.integer("baseOn")) {
        case 1: amount = percentage; break;
        case 2: amount = percentage * static_cast<double>(character->currentHp()); break;
        case 3: amount = percentage * static_cast<double>(character->maxHp()); break;
        case 4: amount = percentage * character->realHp(); break;
        }
        // Rounding up happens twice, before and after the receiver's own healing factor. An amount
        // of 10.2 becomes 11, and a factor of 1.5 makes it 16.5, so 17 points are healed.
        float received = static_cast<float>(std::ceil(amount)) * character->skillEffectData.skill_healing_fix();
        auto healed = static_cast<std::int64_t>(std::ceil(received));
        if (healed <= 0) continue;
        character->updateCurrentHp(healed);
        firing.show(firing.display.updateCharacterHpBarValue(*character, healed));
    }
    followHitPoints(firing);
}

// Sets the extra damage of poison that is already there; it places none. The value is assigned and
// not added, so a second firing replaces the first instead of piling up.
void PoisonDamageChange_Effect(SkillFiring& firing) {
    double change = firing.args.real("toxicDamageChange") * (firing.args.flag("add") ? 1 : -1);
    int baseOn = firing.args.integer("baseOn");
    bool changed = false;
    for (auto* target : firing.targets)
        for (auto& state : target->stateList) {
            if (state.stateType != State::Poison) continue;
            if (baseOn == 0) state.extraDamage = std::llrint(change);
            // The share is taken from the poison's own damage, which stays as it is: with 40
            // damage and a change of 0.5 without "add", the extra damage is -20.
            if (baseOn == 1) state.extraDamage = std::llrint(change * static_cast<double>(state.damage));
            changed = true;
        }
    if (!changed) return;
    std::vector<Routine> displays;
    if (firing.flashesIcon()) displays.push_back(firing.display.doIconFlash(firing.owner));
    firing.showTogether(std::move(displays));
}

// Brings back fallen enemies with full hit points. Heroes, living enemies and bosses among the
// targets are passed over.
void Revival_Effect(SkillFiring& firing) {
    std::vector<Routine> displays;
    for (auto* target : firing.targets) {
        auto* enemy = target->asEnemy();
        if (!enemy || enemy->alive() || enemy->isBoss) continue;
        enemy->revived = true;
        // The whole maximum is passed as the difference, which counts on a fallen enemy standing
        // at 0.
        enemy->updateCurrentHp(enemy->maxHp());
        // Statuses and shields go without exception, while changes of stats that come from leader
        // skills outlast the fall.
        enemy->stateList.clear();
        enemy->stateShieldList.clear();
        std::erase_if(enemy->skillEffectData.skillEffectDataList, [](auto& entry) { return !entry.isLeaderSkill(); });
        // MakeDamage_Effect can base damage on this value, so a strike from before the fall must
        // not count afterwards.
        enemy->lastNormalAttackValue = 0;
        displays.push_back(firing.display.updateCharacterHpBarValue(*enemy, enemy->maxHp()));
        displays.push_back(firing.display.enemyRevival(*enemy));
    }
    firing.showTogether(std::move(displays));
}

void MakeDamage_Effect(SkillFiring& firing) {
    auto& args = firing.args;
    auto& owner = firing.owner;
    auto multipliers = firing.multipliers();
    auto baseDamage = [&](InGame_Character* target) -> std::int64_t {
        // -1 means that no fixed damage is given. A fixed number is returned as it is, without the
        // multiplier.
        if (auto fixed = args.integer64("fixPoint"); fixed != -1) return fixed;
        float share = args.single("percentage"), multiplier = multipliers.of(target);
        // Rounded down once, at the very end: an attack of 150 with a share of 0.5 and a
        // multiplier of 1.5 gives 112.5, so 112.
        auto ofStat = [=](double stat) { return static_cast<std::int64_t>(std::floor(multiplier * (stat * share))); };
        auto ofPoints = [=](std::int64_t points) {
            return static_cast<std::int64_t>(std::floor(multiplier * (static_cast<float>(points) * share)));
        };
        switch (args.integer("baseOn")) {
        case 0: return ofStat(owner.realAtk());
        case 1: {
            double sum = 0;
            // The heroes' shares are summed before rounding, so two shares of 10.6 give 21 and not
            // 20. The sum runs over the whole list, without asking who is alive.
            for (auto& hero : firing.inGameData.inGameHeroList) sum += hero->realAtk() * share;
            return static_cast<std::int64_t>(std::floor(multiplier * sum));
        }
        case 2: return ofPoints(target->currentHp());
        case 3: return ofStat(owner.realCriticalChance());
        case 4: return ofPoints(owner.lastNormalAttackValue);
        case 5: return ofStat(owner.realCritical());
        default: return 0;
        }
    };
    // A hero's rule aimed at the hero team, or an enemy's rule aimed at the enemy team, hits its
    // own side. The damage then names the owner only in its first field, and the second stays
    // null.
    bool ownSide = firing.rule.target == (owner.asHero() ? Target::HeroTeam : Target::EnemyTeam);
    SkillDamage damage{owner, ownSide ? nullptr : &owner};
    for (auto* target : firing.targets) damage.targets.emplace_back(target, baseDamage(target));
    // -1 names no element, so the damage keeps the one that SkillDamage starts with.
    if (int code = args.integer("element"); code != -1) damage.attackElement = Element(code);
    damage.ignoreDefense = args.flag("ignoreDef");
    if (args.has("leaves")) damage.leaves = args.integer("leaves");
    firing.deal(damage);
}
