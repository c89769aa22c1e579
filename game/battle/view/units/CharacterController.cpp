/*
 * Puts the fighters on the field and plays what they do to one another as coroutines. A round's
 * attacks are sorted, given the skill answers that belong to them and a place to strike from, and
 * then handed to the attacker's PCSController; losses that nobody strikes for go through
 * damagedPeriod to the victims themselves. spawnCharacters has to run before the rest, because it
 * fills the map through which each record is turned into its unit. Attack periods start their
 * routines side by side, keep the handles and await them before they end, whereas a skill's sounds
 * run on their own.
 */
#include "game/battle/view/units/CharacterController.h"

#include "engine/scene/World.h"
#include "game/battle/flow/GameController.h"
#include "game/battle/flow/GameStates.h"
#include "game/battle/view/BattleView.h"
#include "game/ui/SoundZManager.h"

#include <charconv>

COMPONENT(CharacterController)

namespace {
constexpr double eachHeroAttackInterval = 0.2; // seconds
constexpr float cameraRide = 0.35f;            // to a hero and back, which only a battle's first skill has
constexpr double swell = 0.35;                 // so long before its blow a skill's sound begins

// The one in the middle first
int distanceFromMiddle(const InGame_Character& enemy) {
    // P_3 gives 0 and its neighbours 1. Two enemies equally far out tie, and the stable sort then
    // leaves them as the round had them.
    return std::abs(static_cast<int>(enemy.general_pos()) - static_cast<int>(InGame_Character::General_Pos::P_3));
}

// A round's attacks one by one, each with the skills that answer it, in the order in which the units act
std::vector<MakeDamageData> attacksInOrder(AttackRound& round) {
    // Heroes sort by ascending position number, enemies from the middle outwards. Damage without
    // an attacker takes its first target's place instead, so such an attack must have at least one
    // target.
    std::ranges::stable_sort(round.attacks, {}, [](const InGameAttackData& attack) {
        auto& unit = attack.attackingSide ? *attack.attackingSide : *attack.attackDetailDict.front().first;
        return unit.asHero() ? static_cast<int>(unit.general_pos()) : distanceFromMiddle(unit);
    });
    std::vector<MakeDamageData> attacks;
    for (auto& attack : round.attacks) {
        // The attack is moved out of the round here, so everything below reads it through made.
        // That reference holds for this pass only, since the next emplace_back may move the
        // vector's elements.
        auto& made = attacks.emplace_back(MakeDamageData{1, std::move(attack)});
        for (auto& [target, detail] : made.inGameAttackData.attackDetailDict) {
            auto signature = InGame_Character::getAttacker_Taget_Signature(made.inGameAttackData.attackingSide, target);
            auto move = [&](SkillAnswers& from, SkillAnswers& to) {
                // Extracting takes the answer out of the round. If the same attacker strikes the
                // same target twice, the first of the two attacks gets the answer and the second
                // finds none, so no skill answers double.
                if (auto node = from.extract(signature)) to.insert(std::move(node));
            };
            move(round.beforeAtk_skillEffectDict, made.beforeAtk_skillEffectDict);
            move(round.afterAtk_skillEffectDict, made.afterAtk_skillEffectDict);
        }
    }
    return attacks;
}
} // namespace

const StoryShape* StoryShape::find(int map_id, int enemy_id) {
    // Both numbers must match: enemy 200007 on map 93 becomes npc_001 at size 1, but keeps its
    // usual shape on map 102. The table is static, so the returned pointer stays valid.
    static constexpr StoryShape shapes[] = {
        {93, 200007, "npc_001", 1}, {102, 200052, "npc_003", 0}, {103, 200061, "enemy_6", 0}};
    for (auto& shape : shapes)
        if (shape.map_id == map_id && shape.enemy_id == enemy_id) return &shape;
    return nullptr;
}

glm::vec2 CharacterController::getSpawnPosition(bool forHero, InGame_Character::General_Pos pos) {
    int number = static_cast<int>(pos);
    // Places are 208 apart and fall with the number: 1 stands at x 416, 3 at 0, 5 at -416. Number
    // 0 is caught separately and stands in the middle too, where the formula would put it at 624.
    return {number ? static_cast<float>(3 - number) * 208 : 0, forHero ? 138.f : 442.f};
}

template <class Unit> Unit& CharacterController::spawn(InGame_Character& character, int displaySize) {
    auto& unit = _battle->ui().field().addChild(character.getDebugName()).add<Unit>();
    // The record's address is the key, so a record must stay where it is for as long as unitOf is
    // asked about it.
    _units[&character] = &unit;
    unit.init(*_battle, character, getSpawnPosition(character.asHero(), character.general_pos()), displaySize);
    unit.object().template add<PCSController>().init(*_battle, unit);
    unit.updateStateFx(character.stateList);
    return unit;
}

void CharacterController::spawnCharacters(BattleView& battle, bool isStoryMode) {
    _battle = &battle;
    auto& run = battle.run();
    for (auto& hero : run.inGameHeroList) spawn<Hero>(*hero, 1);
    _enemyList = run.inGameEnemyList;
    for (auto& enemy : _enemyList) {
        auto& unit = spawn<Enemy>(*enemy, enemy->display_size);
        // The unit already has its usual figure by now. The second setupSpineObj replaces it and
        // makes Enemy remember the new key and size, so a later revival brings back the story's
        // shape.
        if (auto* shape = isStoryMode ? StoryShape::find(run.map->map_id, enemy->enemy_id) : nullptr)
            unit.setupSpineObj(shape->asset_key, shape->displaySize ? shape->displaySize : enemy->display_size);
    }
}

std::vector<Hero*> CharacterController::heroes() const {
    std::vector<Hero*> found;
    for (auto& hero : _battle->run().inGameHeroList) found.push_back(&heroOf(*hero));
    return found;
}
std::vector<Enemy*> CharacterController::enemies() const {
    std::vector<Enemy*> found;
    for (auto& enemy : _enemyList) found.push_back(&enemyOf(*enemy));
    return found;
}

// --- Attacks

std::vector<float> CharacterController::placesBeside(const std::vector<MakeDamageData>& attacks) const {
    // Returns offsets from the first target's home, one per attack and in the same order. Three
    // strikers on a target at 416 give half = 110; the clamp pulls their middle to 340, so the
    // offsets are -186, -76 and 34, and the outermost stands exactly at 450. A lone striker gets
    // 0. The clamp needs half to be no more than edge, which holds for up to nine strikers on one
    // target.
    constexpr float apart = 110, edge = 450; // beyond it somebody stands half outside the screen
    auto target = [](const MakeDamageData& attack) { return attack.inGameAttackData.attackDetailDict.front().first; };
    std::map<InGame_Character*, int> strikers, standing;
    for (auto& attack : attacks) ++strikers[target(attack)];
    std::vector<float> places;
    for (auto& attack : attacks) {
        float half = static_cast<float>(strikers[target(attack)] - 1) / 2 * apart,
              home = unitOf(*target(attack)).home().x;
        float middle = std::clamp(home, half - edge, edge - half) - home;
        places.push_back(middle - half + static_cast<float>(standing[target(attack)]++) * apart);
    }
    return places;
}

Routine CharacterController::normalAttack(BattleUnit& attacker, PCSController::Act act) {
    auto& character = attacker.character();
    const char* side = character.asHero() ? "hero_attack" : "enemy_attack";
    attacker.moveOnTop();
    // An asset key enemy_6 offers the names enemy_6_attack and enemy_attack. The attacker stays on
    // top until its whole tree has run, and only then goes back to its depth.
    co_await attacker.object().component<PCSController>()->runPCS(
        PCSTree::find({character.asset_key + "_attack", side}), std::move(act));
    attacker.resetDepth();
}

Routine CharacterController::runHeroesNormalAttackPeriod(AttackRound round) {
    bool isFullStrike = round.isFullStrike;
    auto attacks = attacksInOrder(round);
    // Whoever was hit falls after the last hit that it gets.
    auto hitsLeft = std::make_shared<std::map<BattleUnit*, int>>();
    // Both the counts and this list are shared because the callback is copied into every Act and
    // used while the attacks run. All hits are counted before the first attack starts, or an early
    // hit could look like the last one.
    auto falling = std::make_shared<std::vector<RoutineHandle>>();
    for (auto& attack : attacks)
        for (auto& [target, detail] : attack.inGameAttackData.attackDetailDict) ++(*hitsLeft)[&unitOf(*target)];
    auto targetDone = [this, hitsLeft, falling](BattleUnit& target) {
        // An enemy struck by three heroes is counted down from 3 and may fall at the third call.
        // This needs exactly one call for each target of each attack.
        if (--(*hitsLeft)[&target] > 0) return;
        if (auto* enemy = dynamic_cast<Enemy*>(&target)) falling->push_back(start(enemy->tryDestroy()));
    };
    std::vector<RoutineHandle> running;
    // Must come before the loop, which moves the attacks away one after another.
    auto places = placesBeside(attacks);
    for (std::size_t i = 0; i < attacks.size(); ++i) {
        auto& hero = heroOf(*attacks[i].inGameAttackData.attackingSide->asHero());
        hero.fadeOutAttackValueLabel();
        PCSController::Act act{{}, {}, targetDone, places[i]};
        act.damages.push_back(std::move(attacks[i]));
        running.push_back(start(normalAttack(hero, std::move(act))));
        // In a full strike the heroes set out one frame apart, otherwise 0.2 seconds apart: five
        // of them then start at 0, 0.2, 0.4, 0.6 and 0.8.
        if (isFullStrike)
            co_await nextFrame();
        else
            co_await seconds(eachHeroAttackInterval);
    }
    // The attacks are awaited first because they are what fills the list of falling enemies. That
    // list is walked by index, since a push during an await could invalidate iterators.
    for (auto& attack : running) co_await attack;
    for (std::size_t i = 0; i < falling->size(); ++i) co_await (*falling)[i];
}

Routine CharacterController::runEnemiesNormalAttackPeriod(AttackRound round) {
    std::vector<RoutineHandle> running;
    auto attacks = attacksInOrder(round);
    auto places = placesBeside(attacks);
    for (std::size_t i = 0; i < attacks.size(); ++i) {
        auto& enemy = enemyOf(*attacks[i].inGameAttackData.attackingSide->asEnemy());
        std::vector<MakeDamageData> blow;
        blow.push_back(std::move(attacks[i]));
        // Asked only when its turn comes, as the attacks started before it may have brought it
        // down. Its loss is then shown without a strike, and the next attacker follows without the
        // pause.
        if (enemy.isDown()) { // it has fallen to a skill meanwhile, but its damage stays
            running.push_back(start(damagedPeriod(std::move(blow))));
            continue;
        }
        PCSController::Act act{std::move(blow), {}, {}, places[i]};
        // Captures nothing on purpose: the lambda object is gone after this pass of the loop,
        // while the coroutine goes on. What it needs is passed as parameters, which live in the
        // coroutine's own frame.
        auto strike = [](CharacterController& self, Enemy& enemy, PCSController::Act act) -> Routine {
            enemy.info().fade(false);
            co_await self.normalAttack(enemy, std::move(act));
            // It may have fallen during its own attack, and then its values must stay hidden.
            if (!enemy.isDown()) enemy.info().fade(true);
        };
        running.push_back(start(strike(*this, enemy, std::move(act))));
        co_await seconds(eachHeroAttackInterval);
    }
    for (auto& attack : running) co_await attack;
}

Routine CharacterController::runCharacterStateDamagedPeriod(AttackRound round) {
    // This is no coroutine itself: the sorting happens at the call, and the finished vector moves
    // into damagedPeriod, so nothing refers to round after the return.
    return damagedPeriod(attacksInOrder(round));
}

// What several skills of one moment do to somebody is one loss.
Routine CharacterController::runSkillDamagedPeriod(std::vector<MakeDamageData> damages) {
    // Losses are gathered per target. Two skills that take 300 and 200 from one enemy become a
    // single loss of 500, which keeps the skill number, attacker and element of the first.
    std::vector<MakeDamageData> onEnemies, onHeroes;
    for (auto& damage : damages)
        for (auto& [target, detail] : damage.inGameAttackData.attackDetailDict) {
            auto& losses = target->asEnemy() ? onEnemies : onHeroes;
            auto known = std::ranges::find_if(losses, [&](auto& loss) { return loss.inGameAttackData.detail(target); });
            if (known == losses.end()) {
                // A copy, narrowed to this one target, because the same damage may have further
                // targets that need their own entries.
                InGameAttackData attack = damage.inGameAttackData;
                attack.attackDetailDict = {{target, detail}};
                known = losses.insert(known, {damage.skill_id, std::move(attack)});
            } else {
                known->inGameAttackData.detail(target)->attackValue += detail.attackValue;
            }
            auto signature = InGame_Character::getAttacker_Taget_Signature(nullptr, target);
            auto add = [&](SkillAnswers& from, SkillAnswers& to) {
                std::ranges::move(takeAnswers(from, damage.inGameAttackData.attackingSide, *target),
                                  std::back_inserter(to[signature]));
            };
            add(damage.beforeAtk_skillEffectDict, known->beforeAtk_skillEffectDict);
            add(damage.afterAtk_skillEffectDict, known->afterAtk_skillEffectDict);
        }
    float landing = 0; // of the blows
    for (auto& loss : onEnemies) {
        constexpr const char* blows[] = {"GFX0941", "GFX0942", "GFX0947", "GFX0944"}; // wood's are acorns
        auto element = loss.inGameAttackData.attackingElement;
        // The element's number is the index into blows, so anything above Thunder is left out, and
        // so is a loss without an element. Their numbers still appear below.
        if (!element || element->type > Element::Thunder) continue;
        auto& struck = unitOf(*loss.inGameAttackData.attackDetailDict.front().first);
        if (auto* blow = struck.playGFX(blows[static_cast<int>(element->type)], struck.boneOffset("Hitpoint")))
            landing = std::max(landing, blow->duration());
    }
    // The wait is as long as the longest blow, and is skipped if none was played. Enemies then
    // show their losses to the end before the heroes show theirs.
    if (landing > 0) co_await seconds(landing);
    co_await damagedPeriod(std::move(onEnemies));
    co_await damagedPeriod(std::move(onHeroes));
}

// Losses without a blow, side by side
Routine CharacterController::damagedPeriod(std::vector<MakeDamageData> losses) {
    std::vector<RoutineHandle> running;
    for (auto& loss : losses) {
        // Each hit points to an attack inside losses, which this routine's frame owns. Awaiting
        // all of them at the end is what keeps those pointers valid while they are shown.
        auto& attack = loss.inGameAttackData;
        // Each loss counts as first and last hit at once, so the answers from before and after are
        // both handed over with it.
        for (auto& [target, detail] : attack.attackDetailDict)
            running.push_back(start(
                unitOf(*target).damaged({&attack, detail.attackValue, true, true,
                                         takeAnswers(loss.beforeAtk_skillEffectDict, attack.attackingSide, *target),
                                         takeAnswers(loss.afterAtk_skillEffectDict, attack.attackingSide, *target)})));
    }
    for (auto& shown : running) co_await shown;
}

// --- Skills

Routine CharacterController::heroActiveSkillTrigger(InGame_Hero& hero, SkillEffectOutput output) {
    auto& unit = heroOf(hero);
    auto tree = PCSTree::find({hero.asset_key + "_skill", "hero_skill"});
    // False for the battle's first hero skill, true from then on.
    bool brief = std::exchange(_cameraRode, true);
    // With a movie in the tree, no sounds are started here. Without the camera ride the cues come
    // 0.35 seconds sooner: at normal speed one at 0.5 sounds after 0.15.
    if (tree && tree->nodesWith<PCSSkillMovie>().empty())
        start(playActiveSkillSFX(hero.soundAssetBundleInfo_activeSkill, brief ? -cameraRide : 0));
    unit.moveOnTop();
    co_await unit.object().component<PCSController>()->runPCS(
        tree, {std::move(output.makeDamageDataList), output.takeSkillEffects(), {}, 0, brief});
    unit.resetDepth();
}

Routine CharacterController::enemySkillTrigger(InGame_Enemy& enemy, SkillEffectOutput output, std::string skillName,
                                               std::string asset_key, std::string soundCues) {
    auto& unit = enemyOf(enemy);
    PCSController::Act act{std::move(output.makeDamageDataList), output.takeSkillEffects()};
    if (unit.isDown()) // it has fallen since, but what it did counts
        co_return co_await unit.object().component<PCSController>()->runPCS(nullptr, std::move(act));
    // The announcement below takes about 2.4 seconds at normal speed, so a cue at 0.5 sounds about
    // 0.1 seconds after the skill's tree has begun.
    start(playActiveSkillSFX(std::move(soundCues), 2));
    co_await unit.runEnemySkillPreprocess(std::move(skillName));
    unit.moveOnTop();
    co_await unit.object().component<PCSController>()->runPCS(PCSTree::find({asset_key, "enemy_skill"}),
                                                              std::move(act));
    unit.resetDepth();
    // Takes back the dark layer and the zoom that runEnemySkillPreprocess left on.
    _battle->ui().setColorLayerEnabled(false, 0.2f);
    _battle->ui().resetCamera(0.2f);
}

Routine CharacterController::playActiveSkillSFX(std::string cues, float delay) {
    // How far the cues' own clock has already run. At scale 2 without delay it starts at 0.35, so
    // a cue at 0.5 is awaited for 0.15; with a delay of 2 at scale 1 it starts at -2, and the same
    // cue waits 2.5.
    double passed = swell * (world().clock.scale - 1) - delay; // a fast battle has no faster sounds
    for (std::size_t from = 0; from < cues.size();) {
        // For "0.5:sfx_031,1.2:sfx_032" the first pass finds the colon at 3 and the end at 11,
        // which leaves the name sfx_031; the next begins at 12. The last item has no comma, so its
        // end is the end of the text.
        std::size_t end = std::min(cues.find(',', from), cues.size()), colon = cues.find(':', from);
        double time = 0;
        auto read = std::from_chars(cues.data() + from, cues.data() + end, time);
        // A colon at or past the end belongs to a later item or to none. The sounds before the
        // malformed item have been played by then; the rest are dropped.
        if (colon >= end || read.ec != std::errc()) {
            logWarning("a skill's sounds are malformed: {}", cues);
            co_return;
        }
        // Cue times count from the start of the skill and not from one another: after 0.5 a cue at
        // 1.2 waits 0.7. One whose time has passed sounds at once.
        if (time > passed) co_await seconds(time - passed);
        passed = std::max(passed, time);
        SoundZManager::Play("#" + cues.substr(colon + 1, end - colon - 1));
        from = end + 1;
    }
}

Routine CharacterController::playLeaderSkillFx(InGame_Hero& hero) {
    auto& unit = heroOf(hero);
    unit.playGFX("GFX0231", {0, unit.size().y / 2});
    // Waits a single frame and not for the effect, so several leaders' effects can overlap.
    co_await nextFrame();
}

// --- The player's target, and what all enemies show

void CharacterController::onTargetMarkerClick(Enemy& clicked) {
    auto& game = _battle->game();
    // A target can be chosen only by a player who steers the battle, and only at the start of a
    // turn.
    if (_battle->run().autoMode || !game.isInGameState<TurnStart_GameState>()) return;
    for (auto* enemy : enemies()) {
        // Whoever was not clicked loses the mark, so at most one enemy has it. Clicking B while A
        // is marked moves the mark to B; clicking B again leaves none.
        enemy->enemy().isTargeted = enemy == &clicked && !enemy->enemy().isTargeted;
        enemy->showTargeted();
    }
    _battle->panToEnemies(false);
}

void CharacterController::updateEnemiesCountDown() {
    // Goes through this battle's own enemies, the fallen ones included.
    for (auto* enemy : enemies()) enemy->info().updateCountDownUI(enemy->enemy().current_CD);
}
void CharacterController::updateEnemiesArrowEnabled(bool enabled) {
    for (auto* enemy : enemies()) enemy->info().updateSelectedArrowEnabled(enabled);
}
