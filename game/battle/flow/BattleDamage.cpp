/*
 * Works out who hits whom and how hard, and takes the hit points at once, so each later blow meets
 * what the earlier ones left. Heroes' attacks, enemies' attacks, active skills and poison all end
 * in strike(), which also collects the answers of passive skills. The heroes' round rolls nothing
 * for critical hits or attacks by talent: it reads _critical and _attacksByTalent, which the two
 * init methods must have filled for the same blocks. The talent one goes first, because the count
 * of critical heroes depends on who attacks.
 */
#include "game/battle/flow/BattleDamage.h"

#include "engine/base/Log.h"
#include "game/battle/skills/DamageValueCalculator.h"

#include <cmath>
#include <ranges>

using namespace DamageValueCalculator;
using AttackDetail = InGameAttackData::AttackDetail;

namespace {
constexpr double criticalBonus = 0.2;
constexpr float angryAtkMultiplier = 1, angryDamageMultiplier = 1.2f;
constexpr float elementAgainstAtkFactor = 0.3f;
constexpr int fullStrikeBlockSize = 6;

float angryAtkFactor(const InGame_Character& attacker) {
    return attacker.isInState(State::Angry) ? angryAtkMultiplier : 0;
}
// Between elements ">" means "beats" and is no ordinary order. The result is 0.3 if the attack
// beats the target, -0.3 the other way round and 0 if neither beats the other.
float elementFactor(Element attack, Element target) {
    return attack > target ? elementAgainstAtkFactor : target > attack ? -elementAgainstAtkFactor : 0;
}

// What a target makes of an attack, with an element or without
DamageFactors factorsOf(const InGame_Character& target, std::optional<Element> attack) {
    auto& effects = target.skillEffectData;
    DamageFactors factors;
    // Defence that effects have pushed below zero counts as zero.
    factors.defense = std::max(0.0, target.realDefense_plus_skillFix());
    factors.angryDamage = target.isInState(State::Angry) ? angryDamageMultiplier : 0;
    factors.allProtectionFactor = effects.protection_all_fix();
    factors.allProtectionValue = effects.protection_all_value();
    // An attack without an element still meets defence and general protection, but no element
    // factor and no protection against a single element.
    if (!attack) return factors;
    factors.element = elementFactor(*attack, target.element);
    factors.elementProtectionFactor = effects.protection_fix(attack->type);
    factors.elementProtectionValue = effects.protection_value(attack->type);
    return factors;
}

// In single precision, halves to the even neighbour
std::int64_t times(std::int64_t damage, float factor) {
    // 5 times 0.5 is 2.5 and becomes 2, while 7 times 0.5 is 3.5 and becomes 4. Single precision
    // also costs digits: from 16777217 on, even a factor of 1 can change the number.
    auto product = static_cast<double>(static_cast<float>(damage) * factor);
    // A product from 2^63 on doesn't fit the result type, so the damage stays as it was.
    return product < 0x1p63 ? std::llrint(product) : damage;
}

// Has to be called before the hit points are taken. With 50 left, a blow of 50 is deadly; a
// further blow on the same target at 0 is marked as after the deadly one.
AttackDetail detailOf(const InGame_Character& target, std::int64_t damage) {
    auto hp = target.currentHp();
    return {.attackValue = damage, .isDeadlyAtk = hp > 0 && hp <= damage, .afterDeadlyAtk = hp <= 0 && hp <= damage};
}

ComboBlock::List ownBlocks(const InGame_Hero& hero, const ComboBlock::List& blocks) {
    return ComboBlock_Extension::filterByDiceElementType(blocks, hero.element.type);
}

// The strongest that the hit kills; else the weakest that the hero's element beats; else who stands opposite; else the
// weakest.
InGame_Enemy* chooseTarget(const InGame_Hero& hero, std::vector<std::pair<InGame_Enemy*, std::int64_t>> hits) {
    // Works on its own copy, so the caller's order stays. The sort is stable: enemies with equal
    // hit points keep their order. The list must not be empty.
    std::ranges::stable_sort(hits, {}, [](auto& hit) { return hit.first->currentHp(); });
    // Goes from the most hit points down. If a blow of 100 meets enemies with 30, 80 and 200, it
    // takes the one with 80.
    for (auto& [enemy, damage] : std::views::reverse(hits))
        if (damage >= enemy->currentHp()) return enemy;
    for (auto& [enemy, damage] : hits)
        if (hero.element > enemy->element) return enemy;
    for (auto& [enemy, damage] : hits)
        if (enemy->general_pos() == hero.general_pos()) return enemy;
    return hits.front().first;
}

// The nearest living one on each side
std::vector<InGame_Enemy*> neighboursOf(const InGameData& run, const InGame_Enemy& enemy) {
    // Gaps don't matter: with living enemies at 1, 2 and 4, the neighbours of 2 are 1 and 4. An
    // enemy at the end of the row has just one.
    InGame_Enemy *before = nullptr, *after = nullptr;
    for (auto* other : run.allAlivesInGameEnemyList()) {
        if (other->pos < enemy.pos && (!before || other->pos > before->pos)) before = other;
        if (other->pos > enemy.pos && (!after || other->pos < after->pos)) after = other;
    }
    std::vector<InGame_Enemy*> found{before, after};
    std::erase(found, nullptr);
    return found;
}

// The hero opposite the enemy or the nearest to it, the lower place first
InGame_Hero* getTargetHero(const InGameData& run, const InGame_Enemy& enemy) {
    InGame_Hero* nearest = nullptr;
    // Pairs compare by distance first and then by the signed difference. For an enemy at 2, heroes
    // at 1 and 3 give (1, -1) and (1, 1), so the hero at 1 is chosen.
    auto distance = [&](const InGame_Hero& hero) {
        int apart = static_cast<int>(hero.general_pos()) - static_cast<int>(enemy.pos);
        return std::pair(std::abs(apart), apart);
    };
    for (auto& hero : run.inGameHeroList)
        if (!nearest || distance(*hero) < distance(*nearest)) nearest = hero.get();
    return nearest;
}
} // namespace

// Takes the hit points. What skills answer before and after goes to `shown`, for the hit of that signature.
template <class Shown>
void BattleDamage::strike(InGame_Character& target, std::int64_t damage, const InGameAttackData& attack,
                          InGame_Character* skillTriggeringCharacter, const std::string& signature, Shown& shown) {
    // Empty answers are dropped before the lookup, which would otherwise leave an empty entry
    // under the signature.
    auto answer = [&](SkillAnswers& answers, const SkillEvent& event) {
        auto routines = _skills.checkIfPassiveSkillTrigger(event);
        if (!routines.empty()) std::ranges::move(routines, std::back_inserter(answers[signature]));
    };
    // Asked while the target still has its old hit points; the events after the blow are asked
    // with the new ones. Only heroes have an event before it.
    if (target.asHero())
        answer(shown.beforeAtk_skillEffectDict,
               {TriggerEvent::OnHeroDamaged_Before, &attack, nullptr, skillTriggeringCharacter});
    target.updateCurrentHp(-damage);
    if (target.asHero()) {
        answer(shown.afterAtk_skillEffectDict,
               {TriggerEvent::OnHeroDamaged_After, &attack, nullptr, skillTriggeringCharacter});
        answer(shown.afterAtk_skillEffectDict, {TriggerEvent::OnHeroTeamHpChanged});
    } else if (!target.alive()) {
        answer(shown.afterAtk_skillEffectDict, {TriggerEvent::OnEnemyDeath});
    }
}

// One block of six dice is enough, or an effect that makes every attack a full strike. Even that
// effect needs a block, so a hero who attacks by talent alone, without own blocks, gets none.
bool BattleDamage::checkIfFullStrike(const ComboBlock::List& comboBlockList) const {
    return !comboBlockList.empty() &&
           (_run.globalSkillEffectData.fullStrikeTrigger() ||
            std::ranges::any_of(comboBlockList, [](auto& block) { return block.blockSize >= fullStrikeBlockSize; }));
}

// A stun stops the attack with own blocks but not one granted by talent.
bool BattleDamage::attacks(const InGame_Hero& hero, const ComboBlock::List& ownBlocks) const {
    return (!ownBlocks.empty() && !hero.isInState(State::Stun)) || _attacksByTalent.contains(&hero);
}

// Decides for the coming round which heroes attack because of a block of another element. The
// talent is asked before the blocks are counted; the other order could change which random numbers
// later rolls get.
void BattleDamage::initEachHeroAttackByTalentResult(const ComboBlock::List& comboBlockList) {
    _attacksByTalent.clear();
    for (auto& hero : _run.inGameHeroList)
        for (auto type : Element::getNormalElementTypeList())
            if (InGameTalentData::checkIf_Attack_When_OtherElementBlock(hero->talentDataList, type, _run.random) &&
                std::ranges::count(comboBlockList, type, &ComboBlock::type)) {
                _attacksByTalent.insert(hero.get());
                // One success is enough, so the remaining elements aren't tried for this hero.
                break;
            }
}

// Stores the result for criticalFactor() and replaces the attacker's earlier one. A chance of 0 or
// less, or of 1 or more, draws no random number; with 0.25, a draw of 0.1 is critical and one of
// 0.6 isn't.
bool BattleDamage::rollCritical(const InGame_Character& attacker) {
    double chance = attacker.realCriticalChance_plus_skillFix();
    bool critical = chance >= 1 || (chance > 0 && _run.random.unit() <= chance);
    // The casts give both branches the same type, as insert() and erase() return different ones.
    critical ? void(_critical.insert(&attacker)) : void(_critical.erase(&attacker));
    return critical;
}
double BattleDamage::criticalFactor(const InGame_Character& attacker) const {
    return _critical.contains(&attacker) ? criticalBonus : 0;
}

// Each hero rolls, but only those who attack are counted: if two roll a critical hit and one of
// them has no block and no talent attack, the result is 1. The roll stands first in the condition
// so that it can't be skipped. Clearing also forgets the results of enemies, who roll anew with
// each attack.
int BattleDamage::initEachHeroCriticalResult(const ComboBlock::List& comboBlockList) {
    _critical.clear();
    int count = 0;
    for (auto& hero : _run.inGameHeroList)
        if (rollCritical(*hero) && attacks(*hero, ownBlocks(*hero, comboBlockList))) ++count;
    return _run.lastTimeCriticalHeroCount = count;
}

// What each attacking hero brings along before a target is known, so enemy defence, elements and
// critical hits aren't in it.
AttackValues BattleDamage::attackValues(const ComboBlock::List& comboBlockList) const {
    AttackValues values;
    for (auto& hero : _run.inGameHeroList) {
        auto own = ownBlocks(*hero, comboBlockList);
        if (attacks(*hero, own))
            values.emplace_back(hero.get(), getDamageValue_Not_include_target(hero->realAtk_plus_skillFix(), &own,
                                                                              angryAtkFactor(*hero)));
    }
    return values;
}

// Keeps the heroes whose element is that of the last block. Their values still cover all their
// blocks: after blocks of A, B and A, the heroes of A are listed with both A blocks.
AttackValues BattleDamage::attackValuesOfLastBlock(const ComboBlock::List& comboBlockList) const {
    if (comboBlockList.empty()) return {};
    auto values = attackValues(comboBlockList);
    // Stunned heroes are dropped here even if their talent lets them attack.
    std::erase_if(values, [&](auto& entry) {
        auto& hero = *entry.first;
        return hero.element != comboBlockList.back().type || hero.isInState(State::Stun);
    });
    return values;
}

// Only calculates and rolls nothing, so it can be tried on several enemies before one is chosen.
// The hero's own blocks make the damage, but the shields that count dice or blocks look at all
// blocks of the round.
std::int64_t BattleDamage::damageOn(const InGame_Enemy& enemy, const InGame_Hero& hero,
                                    const ComboBlock::List& ownBlocks, const ComboBlock::List& allBlocks) const {
    auto factors = factorsOf(enemy, hero.element);
    factors.basicAtk = hero.realAtk_plus_skillFix();
    // A hero who attacks by talent may have no own block; the calculator then gets none at all.
    factors.blocks = ownBlocks.empty() ? nullptr : &ownBlocks;
    factors.angryAtk = angryAtkFactor(hero);
    factors.critical = criticalFactor(hero);
    auto damage = getDamageValue_include_target(factors);
    DiceCountDamageShield::checkIfPassShield(enemy.diceCountDamageShieldList, allBlocks, damage);
    BlockCountDamageShield::checkIfPassShield(enemy.blockCountDamageShieldList, allBlocks, damage);
    CriticalDamageShield::checkIfPassShield(enemy.criticalDamageShieldList, _critical.contains(&hero), damage);
    return damage;
}

AttackRound BattleDamage::calculateHeroDamage_Final(const ComboBlock::List& comboBlockList) {
    AttackRound round;
    auto alive = _run.allAlivesInGameEnemyList();
    if (alive.empty() || comboBlockList.empty()) return round;
    // Gives a full strike someone to hit even if no earlier hero has chosen a target.
    auto* lastTarget = alive.front();
    std::int64_t total = 0;

    for (auto& hero : _run.inGameHeroList) {
        auto own = ownBlocks(*hero, comboBlockList);
        if (!attacks(*hero, own)) continue;
        bool fullStrike = checkIfFullStrike(own);
        round.isFullStrike |= fullStrike;

        // Fetched anew for each hero, since the ones before may have killed some.
        auto candidates = _run.allAlivesInGameEnemyList();
        if (candidates.empty()) { // only a full strike goes on, against whom the last one struck
            if (!fullStrike) continue;
            candidates = {lastTarget};
        }
        // A marked enemy draws the attack to itself, except for a full strike, which hits all
        // candidates.
        auto marked = std::ranges::find_if(candidates, &InGame_Enemy::isTargeted);
        if (!fullStrike && marked != candidates.end()) candidates = {*marked};

        std::vector<std::pair<InGame_Enemy*, std::int64_t>> hits;
        for (auto* enemy : candidates) hits.emplace_back(enemy, damageOn(*enemy, *hero, own, comboBlockList));
        // Also done for a full strike, though it hits everyone: a later full strike needs this
        // target if no enemy is left alive.
        lastTarget = chooseTarget(*hero, hits);
        if (!fullStrike) {
            std::erase_if(hits, [=](auto& hit) { return hit.first != lastTarget; });
            // The share is taken of the damage worked out for the neighbour, with its own defence
            // and shields, not of the main hit. If that is 90 and the share is 0.5, the neighbour
            // loses 45.
            if (float share = InGameTalentData::SpreadAttack(hero->talentDataList); share > 0)
                for (auto* neighbour : neighboursOf(_run, *lastTarget))
                    hits.emplace_back(neighbour, times(damageOn(*neighbour, *hero, own, comboBlockList), share));
        }

        // The reference stays valid through the loop below, as nothing else is added to
        // round.attacks until the next hero.
        auto& attack = round.attacks.emplace_back(
            InGameAttackData{InGameAttackData::AttackType::Normal, hero.get(), hero->element});
        for (auto& [enemy, damage] : hits) {
            auto detail = detailOf(*enemy, damage);
            detail.isBreak = hero->element > enemy->element;
            detail.isCritical = _critical.contains(hero.get());
            // Entered before the skills are asked, because they get the attack with this target in
            // it. They are asked once for each target, so a full strike on three enemies asks
            // three times.
            attack.attackDetailDict.emplace_back(enemy, detail);
            auto signature = InGame_Character::getAttacker_Taget_Signature(hero.get(), enemy);
            std::ranges::move(_skills.checkIfPassiveSkillTrigger(
                                  {TriggerEvent::OnHeroNormalAttack, &attack, &comboBlockList, hero.get()}),
                              std::back_inserter(round.beforeAtk_skillEffectDict[signature]));
            strike(*enemy, damage, attack, hero.get(), signature, round);
            // Counts the full damage, even where it exceeds the hit points that were left.
            total += damage;
        }
    }
    // Recorded once, as the sum of all heroes' hits in the round.
    if (total > 0) _run.recordTotalDamage(total);
    return round;
}

// Works out one enemy's blow without taking hit points. The roll has to come before
// criticalFactor(), which reads its result.
AttackDetail BattleDamage::normalAttack(const InGame_Enemy& enemy, const InGame_Hero& hero) {
    auto& talents = hero.talentDataList;
    bool critical = rollCritical(enemy);
    bool beats = enemy.element > hero.element;
    // The talent is asked only if there is an advantage to cancel. If it succeeds, the element
    // factor becomes 0 and the hit isn't shown as a break.
    bool cancelled = beats && InGameTalentData::checkIf_Break_Ignore(talents, _run.random);
    auto factors = factorsOf(hero, enemy.element);
    factors.basicAtk = enemy.realAtk_plus_skillFix();
    factors.critical = criticalFactor(enemy);
    if (cancelled) factors.element = 0;

    auto damage = getDamageValue_include_target(factors);
    // The talents return the part of the damage that remains, not the part taken off. Each step
    // rounds to whole points: 101 halved twice gives 50 and then 25.
    damage = times(damage, InGameTalentData::Element_DamageReduce(talents, enemy.element.type));
    damage = times(damage, InGameTalentData::AttackFrom_DamageReduce(talents, enemy.race, enemy.characterType));
    if (!critical) damage = times(damage, InGameTalentData::NonCrit_DamageReduce(talents));
    // However strong the protection, a blow costs at least 1 hit point.
    auto detail = detailOf(hero, std::max<std::int64_t>(1, damage));
    detail.isBreak = beats && !cancelled;
    detail.isCritical = critical;
    return detail;
}

BattleDamage::EnemyRound BattleDamage::calculateEnemyDamage_Final() {
    EnemyRound round;
    for (auto* enemy : _run.allAlivesInGameEnemyList()) {
        // The countdown stands first, so it also runs for a stunned enemy, who loses the turn if
        // it was due.
        if (!enemy->updateEnemyCD_And_ResetIfAction() || enemy->isInState(State::Stun)) continue;
        // A skill takes the place of the normal attack. It is only handed to the caller here.
        if (auto skill = _skills.checkIfEnemyActiveSkillTrigger(TriggerEvent::OnEnemyNormal, *enemy)) {
            round.skills.push_back(std::move(*skill));
            continue;
        }
        auto* hero = getTargetHero(_run, *enemy);
        if (!hero) continue;
        auto attack = InGameAttackData::createNormalAttackData(*enemy, *hero, normalAttack(*enemy, *hero));
        // Strikes before the attack is moved into the round, since the skills are given a pointer
        // to it.
        strike(*hero, attack.attackDetailDict.front().second.attackValue, attack, enemy,
               InGame_Character::getAttacker_Taget_Signature(enemy, hero), round.attacks);
        round.attacks.attacks.push_back(std::move(attack));
    }
    return round;
}

// The first target decides for all whether the skill hits its own side, so the list must not be
// empty. All values are worked out before the first blow falls, so no target's damage depends on a
// blow to another, apart from the cap for "leaves".
MakeDamageData BattleDamage::calculateActiveSkillDamage(const SkillDamage& skill) {
    auto& owner = skill.skillOwningCharacter;
    auto targets = skill.targets;
    // The negations turn the pointers into truth values: both are heroes or both are enemies.
    bool ownSide = !targets.front().first->asHero() == !owner.asHero();
    if (ownSide && owner.asHero()) { // the team is struck once, as the owner
        auto own = std::ranges::find(targets, &owner, [](auto& entry) { return entry.first; });
        // Three heroes with 100 each would otherwise cost the shared hit points 300. The owner's
        // own value is used if it is among the targets, else that of the first.
        targets = {{&owner, own == targets.end() ? targets.front().second : own->second}};
    }

    InGameAttackData::AttackDetails details;
    for (auto [target, value] : targets) {
        // Damage to the own side is taken as given, without defence, protection or elements.
        if (!ownSide) {
            auto factors = factorsOf(*target, skill.attackElement);
            factors.basicAtk = static_cast<double>(value);
            if (skill.ignoreDefense) factors.defense = 0;
            if (skill.leaves > 0) factors.angryDamage = 0; // a share of what is left, which no rage makes larger
            value = getDamageValue_include_target(factors);
        }
        auto detail = detailOf(*target, value);
        detail.isBreak = !ownSide && skill.attackElement && *skill.attackElement > target->element;
        details.emplace_back(target, detail);
    }

    MakeDamageData made;
    // Built with all its targets before the first strike, because the skills see the whole attack
    // each time.
    made.inGameAttackData =
        InGameAttackData::createActiveSkillAttackData(skill.attackingSide, skill.attackElement, std::move(details));
    std::int64_t total = 0;
    for (auto& [target, detail] : made.inGameAttackData.attackDetailDict) {
        if (skill.leaves > 0) { // looked at before each hit, since heroes share their hit points
            // With 30 hit points and 1 to leave, a blow of 50 is cut to 29. If no more than the
            // rest is there, it becomes 0.
            auto most = std::max<std::int64_t>(0, target->currentHp() - skill.leaves);
            detail.attackValue = std::min(detail.attackValue, most);
            detail.isDeadlyAtk = false;
        }
        // A blow to the own side is signed without an attacker.
        auto signature = InGame_Character::getAttacker_Taget_Signature(ownSide ? nullptr : &owner, target);
        strike(*target, detail.attackValue, made.inGameAttackData, ownSide ? &owner : target, signature, made);
        // Only what heroes do to enemies counts towards the total, after the cap.
        if (!ownSide && owner.asHero()) total += detail.attackValue;
    }
    if (total > 0) _run.recordTotalDamage(total);
    return made;
}

// Lets one poison strike one victim. Defence and elements play no part; general protection does,
// and for a hero also the talent against poison.
void BattleDamage::poison(InGame_Character& victim, const State& state, AttackRound& round) {
    auto& effects = victim.skillEffectData;
    auto damage = getDamageValue_For_State(static_cast<double>(state.stateDamage()), effects.protection_all_fix(),
                                           effects.protection_all_value());
    if (auto* hero = victim.asHero())
        damage = times(damage, InGameTalentData::Poison_DamageReduce(hero->talentDataList));
    // Protection can't bring a poison below 1.
    damage = std::max<std::int64_t>(1, damage);

    auto attack = std::ranges::find_if(round.attacks, [&](auto& attack) { return attack.detail(&victim); });
    if (attack != round.attacks.end()) { // several poisons show as one
        // Two poisons of 30 and 20 appear as one attack of 50, though each still strikes by itself
        // below.
        attack->detail(&victim)->attackValue += damage;
    } else {
        auto detail = detailOf(victim, damage);
        round.attacks.push_back(InGameAttackData::createStateAttackData(victim, State::Poison, damage,
                                                                        detail.isDeadlyAtk, detail.afterDeadlyAtk));
        // Adding to the list may have moved its elements, so the iterator is taken anew.
        attack = round.attacks.end() - 1;
    }
    // Takes only this poison's damage, not the sum that is shown.
    strike(victim, damage, *attack, victim.asHero(), InGame_Character::getAttacker_Taget_Signature(nullptr, &victim),
           round);
    if (victim.asEnemy()) _run.recordTotalDamage(damage);
}

// Runs once per round: each status loses a round and then the poisons strike, enemies first.
// Calling it twice would shorten them twice.
BattleDamage::StateRound BattleDamage::calculateStateDamage_With_UpdateStateCD() {
    StateRound round;
    std::vector<InGame_Character*> characters;
    for (auto* enemy : _run.allAlivesInGameEnemyList()) characters.push_back(enemy);
    for (auto& hero : _run.inGameHeroList) characters.push_back(hero.get());
    for (auto* character : characters) {
        // Copies, so that the blows don't walk through the character's own list while skills
        // answer them.
        std::vector<State> poisons;
        for (auto& state : character->stateList) {
            // Counts down for lasting statuses too, but isValid() keeps those whatever the number.
            // A poison with 1 round left falls to 0, strikes a last time and is removed after the
            // blows.
            --state.duration;
            if (state.stateType == State::Poison) poisons.push_back(state);
        }
        // The other heroes' statuses still count down, but their poisons deal nothing; the shared
        // hit points would suffer several times over.
        bool strikes = character->asEnemy() || character == _run.leaderHero(); // the leader carries the team's
        if (strikes)
            for (auto& state : poisons)
                poison(*character, state, character->asHero() ? round.onHeroes : round.onEnemies);
        // What runs out now has still struck.
        std::erase_if(character->stateList, [](auto& state) { return !state.isValid(); });
    }
    return round;
}
