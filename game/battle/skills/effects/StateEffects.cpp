// Statuses, and the shields that keep them off
#include "game/battle/skills/SkillEffects.h"
#include "game/battle/skills/effects/LastingRecords.h"

#include <cmath>

namespace {
State::StateType stateType(const SkillFiring& firing) {
    return State::intCodeToStateType(firing.args.integer("state"));
}

// The shield is asked first, so the talents, which are handed the random source, are consulted
// only for a hero whom no shield protects. Swapping the two could change the random numbers that
// the rest of the battle gets.
bool keepsOff(InGame_Character& target, State::StateType type, Random& random) {
    if (target.isInStateShield(type)) return true;
    auto* hero = target.asHero();
    return hero && InGameTalentData::checkIf_State_Immune(hero->talentDataList, type, random);
}

// Counts only what heroes do to enemies. StateIn_Effect calls it after keepsOff, so a status that
// was kept off doesn't count.
void countForStatistics(const SkillFiring& firing, const InGame_Character& target, State::StateType type) {
    if (!firing.owner.asHero() || !target.asEnemy()) return;
    auto& statistics = firing.inGameData.statistics;
    if (type == State::Exhaustion) ++statistics.enemy_exhaust;
    if (type == State::Poison) ++statistics.enemy_poison;
    if (type == State::Stun) ++statistics.enemy_stun;
}

// Lets `change` work on the statuses of each target; it tells whether it changed something.
template <class Change> void changeStates(SkillFiring& firing, bool comesOff, Change change) {
    std::vector<Routine> displays;
    bool changed = false;
    for (auto* target : firing.targets) {
        // The change stands on the right of |=, so it runs for each target. With || it would stop
        // working after the first target that changed.
        changed |= change(target->stateList);
        displays.push_back(firing.display.updateCharacterStateDisplay(*target));
    }
    if (!changed) return;
    if (firing.flashesIcon()) displays.push_back(firing.display.doIconFlash(firing.owner));
    if (comesOff) firing.show(firing.display.playCharacterStateOutFx(firing.targets));
    firing.showTogether(std::move(displays));
}

// To strike softly is all that tiredness does, so it ends with it.
void wakeUp(SkillFiring& firing) {
    for (auto* target : firing.targets)
        std::erase_if(target->skillEffectData.skillEffectDataList, [](auto& change) {
            // Goes by kind and direction, not by signature: lowered attack from other active
            // skills ends as well, while that from leader skills stays.
            return change.effectType == Effect::EffectType::AtkChange && !change.buff && !change.isLeaderSkill();
        });
    // StatsChange_Effect also reports its changes to globalAuraEffectData, so the team's entry has
    // to go along with the records.
    if (firing.rule.target == Target::HeroTeam)
        firing.inGameData.globalAuraEffectData.heroNerfEffectDict.erase(Effect::EffectType::AtkChange);
}

// Ends statuses that last; the routines show who lost some.
template <class Ends> std::vector<Routine> endLasting(const Characters& characters, SkillDisplay& display, Ends ends) {
    // Statuses that count turns are passed over here, even if `ends` would match them.
    std::vector<Routine> displays;
    for (auto* character : characters)
        if (std::erase_if(character->stateList, [&](auto& state) { return state.lastForever && ends(state); }))
            displays.push_back(display.updateCharacterStateDisplay(*character));
    return displays;
}
} // namespace

void StateIn_Effect(SkillFiring& firing) {
    auto type = stateType(firing);
    auto multipliers = firing.multipliers();
    auto* leader = firing.inGameData.leaderHero();
    bool changed = false, poisonedTeam = false;
    std::vector<Routine> displays;
    std::vector<DerivativeTriggerData> followUps;

    for (auto* target : firing.targets) {
        if (keepsOff(*target, type, firing.inGameData.random)) continue;
        State state;
        state.stateType = type;
        sign(state, firing);
        // This must follow sign, which takes only -1 as lasting; for statuses any negative
        // duration lasts.
        state.lastForever = state.duration < 0;
        if (type == State::Poison) {
            float share = firing.args.single("toxicPercentage") * multipliers.of(target);
            // With a share of 0.1, a multiplier of 1.5 and an attack of 200, the poison does 30
            // damage.
            state.damage = std::llrint(share * firing.owner.realAtk());
        }

        auto& states = target->stateList;
        if (firing.isPassiveSkill) {
            // A passive rule may fire again and again, so it counts as a change only for a target
            // that has no lasting status from it yet. The answer governs displays and follow-ups;
            // the status is placed either way.
            changed |= std::ranges::none_of(states, [&](auto& other) {
                return other.lastForever && other.skillSignature == firing.skillSignature;
            });
        } else { // the new status replaces old ones, but not the team's poison that this firing has just placed
            // If another hero comes before the leader in the targets, the leader's list already
            // ends with this firing's poison when his own turn comes. Stopping one short of the
            // end keeps it: of an old and a new poison, only the old one goes.
            auto placed = states.end() - (target == leader && poisonedTeam ? 1 : 0);
            states.erase(std::remove_if(states.begin(), placed,
                                        [&](auto& old) { return old.stateType == type && !old.isLeaderSkill(); }),
                         placed);
            changed = true;
        }
        countForStatistics(firing, *target, type);

        InGame_Character* bearer = target;
        if (type == State::Poison && target->asHero()) { // the leader carries the poison of all, one for each firing
            // Later heroes have lost their own old poison by now but add nothing. The poison that
            // the leader bears was therefore worked out with the multiplier of the first hero who
            // didn't keep it off.
            if (poisonedTeam) continue;
            poisonedTeam = true;
            bearer = leader;
        }
        bearer->stateList.push_back(std::move(state));
        displays.push_back(firing.display.updateCharacterStateDisplay(*bearer));
        // The event names the one who was hit, even where the leader bears the poison.
        followUps.push_back({TriggerEvent::OnHeroTeamStateIn, target});
    }
    if (!changed) return;
    if (firing.flashesIcon()) displays.push_back(firing.display.doIconFlash(firing.owner));
    firing.show(firing.display.playCharacterStateInFx(firing.targets, type));
    firing.showTogether(std::move(displays));
    // Handed over only after the check for a change, so a firing that changed nothing sets off no
    // further rules.
    firing.followUps = std::move(followUps);
}

void StateOut_Effect(SkillFiring& firing) {
    changeStates(firing, true, [type = stateType(firing)](std::vector<State>& states) {
        return std::erase_if(states, [=](auto& state) { return state.stateType == type; }) > 0;
    });
    if (stateType(firing) == State::Exhaustion) wakeUp(firing);
}

void AllStateOut_Effect(SkillFiring& firing) {
    // The exchange empties the list and hands back the old one, which tells whether there was
    // anything to end. Statuses from leader skills go too.
    changeStates(firing, true, [](std::vector<State>& states) { return !std::exchange(states, {}).empty(); });
    wakeUp(firing);
}

void StateChange_Effect(SkillFiring& firing) {
    int turns = firing.args.flag("add") ? firing.args.integer("duration") : -firing.args.integer("duration");
    changeStates(firing, false, [=, type = stateType(firing)](std::vector<State>& states) {
        bool found = false;
        // Lasting statuses are left out, since their negative duration is no count of turns and
        // would pass the test for ended ones below.
        auto counts = [=](auto& state) { return state.stateType == type && !state.lastForever; };
        for (auto& state : states)
            if (counts(state)) state.duration += turns, found = true;
        // Two turns taken from a status with 2 left give 0, and it ends; one with 3 left stays for
        // 1 more.
        std::erase_if(states, [=](auto& state) { return counts(state) && state.duration < 1; });
        return found;
    });
}

void StateShield_Effect(SkillFiring& firing) {
    auto codes = firing.args.integers("stateList");
    // A single "state" is read only when there is no "stateList".
    if (!firing.args.has("stateList") && firing.args.has("state")) codes = {firing.args.integer("state")};
    int duration = firing.args.integer("duration");
    std::vector<Routine> displays;
    for (auto* target : firing.targets) {
        // Done once for each target, before the loop over the codes: inside it, the shield for the
        // second status would remove the one just given for the first.
        if (!firing.isPassiveSkill) removeActive(target->stateShieldList);
        for (int code : codes) {
            target->stateShieldList.push_back(
                {State::intCodeToStateType(code), firing.skillSignature, duration, duration == -1});
            displays.push_back(firing.display.updatEnemyeShieldDisplay(*target));
        }
    }
    firing.showTogether(std::move(displays));
}

// Ends the rule's own lasting statuses once its condition fails. Those with a reset event are left
// for endStates.
void resetStateIn(SkillFiring& firing) {
    auto displays = endLasting(firing.targets, firing.display, [&](auto& state) {
        return state.resetEvent == TriggerEvent::Nil && state.skillSignature == firing.skillSignature;
    });
    if (!displays.empty()) firing.showTogether(std::move(displays));
}

void endStates(TriggerEvent event, InGameData& inGameData, SkillDisplay& display, SkillEffectOutput& output) {
    auto displays =
        endLasting(allStanding(inGameData), display, [=](auto& state) { return state.resetEvent == event; });
    if (!displays.empty()) output.addSkillEffectFunc(0, display.group(std::move(displays)));
}
