/*
 * Traps act through effects, each a record of a trap, its cell and the faces of the die that set
 * it off. Poison is recorded as soon as the held die arrives; the rest is gathered by dueEffects
 * after the move and carried out kind by kind in strike. Poison also lives on as a state of the
 * leader's team, apart from the effect that brought it. At the round's end updateTrapEffectTurn
 * and updateTeamTrapState count both lists down. They must run equally often, because an effect
 * and its poison state are matched by cell and remaining duration.
 */
#include "game/battle/board/TrapController.h"

#include <algorithm>
#include <cmath>

namespace {
// One round less; true if that was the last. A negative duration never ends.
bool countDown(int& duration) {
    // 2 becomes 1 and goes on, 1 becomes 0 and ends, and 0 ends at once without falling below.
    if (duration != 0) --duration;
    return duration == 0;
}

std::int64_t shareOf(std::int64_t hitPoints, float share) {
    // Rounds up, so a quarter of 10 points costs 3, and any share above zero costs a living team
    // at least 1.
    return static_cast<std::int64_t>(std::ceil(static_cast<float>(hitPoints) * share));
}
} // namespace

bool TrapController::checkIfDiceOnTrap(const Dice& dice, std::span<const TrapType> exceptTypeList) const {
    auto traps = _inGameData.zoneTrapList.find(dice.coordinate);
    // An excepted kind rules the cell out only if all traps there are of that kind. Poison and a
    // seal on one cell still count even when both kinds are excepted.
    return traps != _inGameData.zoneTrapList.end() && std::ranges::none_of(exceptTypeList, [&](TrapType type) {
               return std::ranges::all_of(traps->second, [&](auto& trap) { return trap.trap_type == type; });
           });
}

bool TrapController::checkIfTrapEffectTrigger(const Dice& dice) {
    auto traps = _inGameData.zoneTrapList.find(dice.coordinate);
    if (traps == _inGameData.zoneTrapList.end()) return false;
    bool poisoned = false;
    for (auto& trap : traps->second) {
        if (trap.trap_type != TrapType::Poison) continue;
        // The record lets dueEffects recognise this poison at the turn's end, and the state makes
        // sure that strike doesn't add it a second time.
        poison(_inGameData.trapTriggeredEffectList.emplace_back(trap, dice.coordinate, dice.facesElement));
        poisoned = true;
    }
    return poisoned;
}

std::vector<TrapStrike> TrapController::checkIfTrapEffectTriggerAfterInput() {
    _struck = true;
    // Everything is gathered before the first strike, so each new effect remembers the faces from
    // before any trap changed them. The stored list keeps its order; only the copy is sorted.
    Effects effects = _inGameData.trapTriggeredEffectList = dueEffects();
    std::ranges::stable_sort(effects, {}, &TrapTriggeredEffect::triggerOrder);
    std::vector<TrapStrike> strikes;
    for (auto& first : effects) {
        // A kind strikes once with all its effects together, so later effects of that kind are
        // skipped.
        if (std::ranges::any_of(strikes, [&](auto& strike) { return strike.type == first.type; })) continue;
        Effects sameKind;
        std::ranges::copy_if(effects, std::back_inserter(sameKind), [&](auto& e) { return e.type == first.type; });
        strikes.push_back(strike(first.type, sameKind));
    }
    return strikes;
}

TrapController::Effects TrapController::dueEffects() const {
    Effects recorded = _inGameData.trapTriggeredEffectList;
    for (auto& [coor, traps] : _inGameData.zoneTrapList) {
        auto* dice = _board.getTakenDice(coor);
        if (!dice) continue;
        for (auto& trap : traps) {
            TrapTriggeredEffect effect(trap, coor, dice->facesElement);
            bool known = std::ranges::any_of(recorded, [&](auto& other) {
                if (other.diceCoor != effect.diceCoor) return false;
                // A seal is known if its cell has any record, poison only if the duration agrees
                // too. Other kinds are never known, so a die that stays on such a trap adds a new
                // effect at each turn's end.
                return effect.type == TrapType::DiceSeal ||
                       (effect.type == TrapType::Poison && other.duration == effect.duration);
            });
            if (!known) recorded.push_back(effect);
        }
    }
    return recorded;
}

std::vector<int> TrapController::shakingDice() const {
    // Works on a copy, so the strikes are only tried out and the board stays as it is.
    std::vector<Dice> dices(_board.activeDices().begin(), _board.activeDices().end());
    // Once the traps have struck, the board already shows their results, and nothing has to be
    // foreseen.
    for (auto& effect : _struck ? Effects() : dueEffects()) {
        auto dice = std::ranges::find(dices, effect.diceCoor, &Dice::coordinate);
        if (dice == dices.end()) continue;
        auto top = dice->diceTopFaceElementType();
        bool harmless = top == Element::Chest || effect.type == TrapType::Poison ||
                        (effect.type == TrapType::DiceSeal && !effect.isNew()) ||
                        (effect.type == TrapType::DiceToHeart && top == Element::Heart) ||
                        (effect.type == TrapType::DiceBlock && top == Element::BlackBlock);
        if (!harmless) dice->setFaces(DiceFaces(Element::Ice)); // whatever becomes of it, it leaves its block
    }
    return _board.stillShaking(dices);
}

TrapStrike TrapController::strike(TrapType type, const Effects& effects) {
    TrapStrike result{.type = type};
    auto* leader = _inGameData.leaderHero();
    auto forEachDice = [&](auto&& act) { // a chest is never touched
        // An effect meets whichever die is on its cell now, which needn't be the one that set it
        // off; an empty cell is passed over.
        for (auto& effect : effects) {
            auto* dice = _board.getTakenDice(effect.diceCoor);
            if (dice && dice->diceTopFaceElementType() != Element::Chest) act(effect, dice->id);
        }
    };
    auto change = [&](Element::Type element) {
        forEachDice([&](auto&, int id) {
            _board.trap_ChangeDiceElement(id, element);
            result.changed.push_back(id);
        });
    };
    float share = 0;
    switch (type) {
    case TrapType::HPDamage: {
        std::vector<int> ids;
        forEachDice([&](auto&, int id) { // several may lie on its cell
            if (std::ranges::count(ids, id) == 0) ids.push_back(id);
        });
        // Shares are added before rounding: two quarters of 10 points cost 5, not 3 and 3. Effects
        // count even if their cell is empty by now.
        for (auto& effect : effects) share += effect.hp_reduce;
        result.damage = shareOf(leader->currentHp(), share);
        result.destroyed = _board.removeDices(ids);
        break;
    }
    case TrapType::Poison:
        for (auto& effect : effects) {
            bool known = std::ranges::any_of(teamStates(), [&](auto& state) {
                return state.trapCoor == effect.diceCoor && state.duration == effect.duration;
            });
            if (!effect.isNew() || known) continue;
            poison(effect);
            result.newlyPoison.push_back(effect.diceCoor);
        }
        // All poison of the team hurts, also from cells that the dice have left, and it is
        // measured by full hit points, not by the current ones.
        for (auto& state : teamStates()) share += state.damagePercentage;
        result.damage = shareOf(leader->maxHp(), share);
        break;
    case TrapType::DiceSeal:
        forEachDice([&](auto& effect, int id) {
            // Only a new seal freezes its die; an older one merely waits to run out.
            if (!effect.isNew()) return;
            _board.trap_DiceSeal(id);
            result.changed.push_back(id);
        });
        break;
    case TrapType::DiceToHeart: change(Element::Heart); break;
    case TrapType::DiceBlock: change(Element::BlackBlock); break;
    case TrapType::None: break;
    }
    if (result.damage) leader->updateCurrentHp(-result.damage);
    return result;
}

void TrapController::poison(const TrapTriggeredEffect& effect) {
    teamStates().push_back({TrapState::TrapStateType::Poison, effect.hp_reduce, effect.duration, effect.diceCoor});
}

std::vector<TrapStrike> TrapController::updateTrapEffectTurn() {
    _struck = false;
    std::vector<TrapStrike> released;
    std::erase_if(_inGameData.trapTriggeredEffectList, [&](TrapTriggeredEffect& effect) {
        if (!countDown(effect.duration)) return false;
        // Only a die that is still sealed gets its old faces back. If the cell is empty or its die
        // no longer sealed, the effect just ends.
        auto* dice = effect.type == TrapType::DiceSeal ? _board.getTakenDice(effect.diceCoor) : nullptr;
        if (dice && dice->isInSeal()) {
            released.push_back({.type = effect.type, .changed = {dice->id}, .relieve = true});
            _board.trap_releaseDice(dice->id, effect.originalElement);
        }
        return true;
    });
    return released;
}

void TrapController::updateTeamTrapState() {
    std::erase_if(teamStates(), [](TrapState& state) { return countDown(state.duration); });
}
