/*
 * Plays a tree of steps for a unit's act and sees to it that its damage and effects are shown by
 * the end. runPCS makes a Sequence, which plans hits and effects for the steps, and starts a
 * branch at the root. A branch waits, presents its step and starts the step's children as branches
 * of their own. They share the Sequence and take out of its plan what they have shown. When no
 * branch is left, or the end step was reached and the plan is empty, showRest shows the remainder
 * and stops the loops.
 */
#include "game/battle/view/sequencer/PCSController.h"

#include "engine/anim/Tween.h"
#include "engine/scene/World.h"
#include "game/battle/view/BattleView.h"
#include "game/battle/view/sequencer/HitPlan.h"
#include "game/ui/PoolHelper.h"

#include <glm/trigonometric.hpp>

COMPONENT(PCSController)

// One run of a tree. Its branches are routines that share it.
struct PCSController::Sequence : std::enable_shared_from_this<Sequence> {
    // The owner, its battle and its unit are only referred to, so they must outlive the run.
    PCSController& owner;
    BattleView& battle;
    BattleUnit& unit;
    // May be null: then nothing is planned, and showRest shows it all.
    std::shared_ptr<const PCSTree> tree;
    Act act;

    std::map<int, Hit> hits;                 // still to be shown, by their steps
    std::map<int, std::vector<int>> effects; // the same of the skills' effects
    struct Record {
        std::size_t index; // in the list of damages
        // What each target still has to be shown; strike counts it down.
        std::map<InGame_Character*, std::int64_t> left;
        bool begun = false, done = false;
    };
    std::vector<Record> records; // by their skills' ids; steps mean the targets of the current one
    // A place in records, not in the list of damages. It goes up with a record's last hit.
    std::size_t current = 0;
    std::multimap<int, Ref<FXLManager>> loops; // by the ids of their steps
    int branches = 0;
    bool ended = false;

    using Ptr = std::shared_ptr<Sequence>;
    Sequence(PCSController& owner, std::shared_ptr<const PCSTree> tree, Act act);
    // Static and with a pointer of its own, so that each branch keeps the run alive, even after
    // runPCS has gone on.
    static Routine branch(Ptr self, int node);
    Routine showRest();

    std::vector<BattleUnit*> targets() const;
    // Any place other than Self means the targets, so a step with a fixed place has to handle that
    // before it asks here.
    std::vector<BattleUnit*> unitsAt(SpawnOn place) const {
        return place == SpawnOn::Self ? std::vector{&unit} : targets();
    }
    glm::vec2 placeOf(FixPosition place) const;

    // --- What the steps do
    Routine present(int, const PCSStart&) { return {}; }
    // Does nothing itself: the animation above it in the tree starts this branch when its event
    // comes.
    Routine present(int, const PCSAnimationEvent&) { return {}; }
    Routine present(int, const PCSSkillMovie&) { return {}; }
    // Branches that already run go on; the flag only lets runPCS stop waiting for them.
    Routine present(int, const PCSEnd&) {
        ended = true;
        return {};
    }
    Routine present(int, const PCSMove& step);
    Routine present(int, const PCSFlip& step);
    Routine present(int, const PCSShoot& step);
    Routine present(int node, const PCSPlayFX& step);
    Routine present(int, const PCSStopFX& step);
    Routine present(int, const PCSCameraColor& step);
    Routine present(int, const PCSCameraShake&) { co_await battle.ui().shakeCamera(); }
    Routine present(int, const PCSCameraState& step);
    Routine present(int node, const PCSShowDamage&);
    Routine present(int node, const PCSSpineAnimation& step);
    Routine present(int node, const PCSSkillEffectTrigger&);

    Routine strike(Record& record, std::vector<std::pair<InGame_Character*, std::int64_t>> damage, bool isLastHit);
    Routine strikeOne(BattleUnit& target, UnitHit hit);
    Routine runEffects(int skill_id);
    bool over = false; // late events of an animation start nothing any more
};

PCSController::Sequence::Sequence(PCSController& owner, std::shared_ptr<const PCSTree> tree, Act act)
    : owner(owner),
      battle(*owner._battle),
      unit(*owner._unit),
      tree(std::move(tree)),
      act(std::move(act)) {
    std::vector<int> skillIds;
    // The parameters have been moved from and hide the members of the same name, hence this->
    // throughout.
    for (auto& [id, routines] : this->act.effects) skillIds.push_back(id);
    if (this->tree) {
        hits = splitDamage(*this->tree, this->act.damages);
        effects = matchSkillEffects(*this->tree, skillIds);
    }
    for (std::size_t i = 0; i < this->act.damages.size(); ++i) {
        auto& record = records.emplace_back(Record{i, {}});
        for (auto& [target, detail] : this->act.damages[i].inGameAttackData.attackDetailDict)
            record.left[target] = detail.attackValue;
    }
    // After sorting, a record's place no longer tells its damage, which is why it keeps an index.
    // The vector doesn't grow after this, so strike may hold a reference to a record while it
    // waits.
    std::ranges::stable_sort(records, {}, [this](auto& record) { return this->act.damages[record.index].skill_id; });
}

Routine PCSController::runPCS(std::shared_ptr<const PCSTree> tree, Act act) {
    auto run = std::make_shared<Sequence>(*this, std::move(tree), std::move(act));
    if (run->tree) {
        start(Sequence::branch(run, 0));
        // The end step alone isn't enough: hits and effects still planned are waited for as long
        // as a branch runs that may show them.
        co_await until(
            [run] { return run->branches == 0 || (run->ended && run->hits.empty() && run->effects.empty()); });
        run->over = true;
    }
    co_await run->showRest();
}

Routine PCSController::Sequence::branch(Ptr self, int index) {
    // Counts down on every way out, the early return for a loop included. It is destroyed before
    // the parameter self, so its reference into the run stays valid.
    struct Counted {
        int& branches;
        explicit Counted(int& branches) : branches(branches) { ++branches; }
        ~Counted() { --branches; }
    } counted(self->branches);
    auto& node = self->tree->treeList[index];
    // The delay counts from the end of the parent's step: if that plays an effect for 0.8 seconds,
    // a child with a delay of 0.2 begins 1 second after it.
    co_await seconds(node.delay);
    co_await std::visit([&](auto& step) { return self->present(index, step); }, node.step);
    auto* effect = std::get_if<PCSPlayFX>(&node.step);
    if (effect && effect->playType == PCSPlayFX::PlayType::Loop) co_return; // it is never done
    // Siblings run side by side. Animation events are left to their animation, or they would start
    // without their event.
    for (int child : node.children)
        if (!std::holds_alternative<PCSAnimationEvent>(self->tree->treeList[child].step))
            self->owner.start(branch(self, child));
}

// What no step has shown
Routine PCSController::Sequence::showRest() {
    for (auto& record : records) {
        if (record.done) continue;
        // The rest falls in one blow: of 100 with 33 already shown, 67 are left. The list is a
        // copy, since strike changes record.left as it goes.
        co_await strike(record, {record.left.begin(), record.left.end()}, true);
    }
    while (!act.effects.empty()) co_await runEffects(act.effects.front().first);
    for (auto& [id, effect] : loops)
        if (effect) effect->stopAndDespawnFX();
}

std::vector<BattleUnit*> PCSController::Sequence::targets() const {
    std::vector<BattleUnit*> found;
    // Without damages, or after the last record, there are no targets.
    if (current < records.size())
        for (auto& [target, detail] : act.damages[records[current].index].inGameAttackData.attackDetailDict)
            found.push_back(&battle.characters().unitOf(*target));
    return found;
}

glm::vec2 PCSController::Sequence::placeOf(FixPosition place) const {
    int number = static_cast<int>(place);
    if (number == 0) return {0, 0};
    // Numbers 1 to 5 are places of the heroes, and higher ones those of the other side, counted
    // from 1 again: 7 is its place 2.
    bool forHero = number <= 5;
    constexpr glm::vec2 body(0, 80); // above the ground
    return CharacterController::getSpawnPosition(
               forHero, static_cast<InGame_Character::General_Pos>(forHero ? number : number - 5)) +
           body;
}

// --- Moving

Routine PCSController::Sequence::present(int, const PCSMove& step) {
    glm::vec2 goal(0, 200);
    if (step.destination == Destination::Self) {
        goal = unit.home();
    } else if (step.destination == Destination::Target) {
        auto all = targets();
        if (all.empty()) co_return;
        // Brings the unit's own bone "Target" to the other's home, not to where that one happens
        // to stand, and then shifts it by act.aside.
        goal = all.front()->home() - unit.boneOffset("Target") + glm::vec2(act.aside, 0);
    }
    if (step.destination != Destination::Self)
        if (auto* dust = FXLManager::playGFX(unit.character().asHero() ? "GFX0166" : "GFX0167", &battle.ui().field())) {
            dust->setSortingOrder(fieldBehind);
            dust->object().setPosition(unit.object().position());
        }
    // An earlier move that still runs would pull the unit towards another goal.
    unit.world().service<Tweens>().stop(&unit.object());
    co_await moveTo(unit.object(), {goal, 0}, 0.2f).id(&unit.object());
}

Routine PCSController::Sequence::present(int, const PCSFlip& step) {
    for (auto* turned : unitsAt(step.spawnOn)) turned->setFlipped(step.state == PCSFlip::State::Flipped);
    return {};
}

// --- Effects

Routine PCSController::Sequence::present(int, const PCSShoot& step) {
    std::vector<glm::vec2> ends;
    for (auto* target : targets()) ends.push_back(target->home() + target->boneOffset(step.hitBoneName));
    if (ends.empty()) co_return; // also for a fixed place
    // A fixed place takes a single shot, however many targets there are.
    if (step.destination == SpawnOn::FixPosition) ends = {placeOf(step.fixPosition)};
    std::vector<Ref<FXLManager>> flying;
    glm::vec2 from = glm::vec2(unit.object().position()) + unit.boneOffset(step.spawnBoneName);
    for (auto& end : ends) {
        auto* effect = FXLManager::playGFX(step.FXTemplate, &battle.ui().field());
        if (!effect) continue;
        effect->setSortingOrder(fieldEffects);
        effect->object().setPosition({from, 0});
        // Turns the effect into its line of flight, with no turn for a goal to the right: one
        // straight above gives a quarter turn.
        effect->object().setRotation(glm::angleAxis(std::atan2(end.y - from.y, end.x - from.x), glm::vec3(0, 0, 1)));
        moveTo(effect->object(), {end, 0}, step.duration);
        flying.emplace_back(effect);
    }
    // The moves were started without waiting, so all shots fly together and one wait covers them.
    co_await seconds(step.duration);
    for (auto& effect : flying)
        if (effect) effect->despawnFX();
}

Routine PCSController::Sequence::present(int node, const PCSPlayFX& step) {
    float longest = 0;
    // Without a unit the effect lies on the field and at is a place there; with one, at is the
    // offset of its bone.
    auto play = [&](BattleUnit* on, glm::vec2 at) {
        auto* effect = on ? on->playGFX(step.FXTemplate, at, step.spawnBehind)
                          : FXLManager::playGFX(step.FXTemplate, &battle.ui().field());
        if (!effect) return;
        if (!on) {
            effect->setSortingOrder(fieldEffects);
            effect->object().setPosition({at, 0});
        }
        if (step.playType == PCSPlayFX::PlayType::Loop) {
            effect->playFX(FXLManager::PlayType::Loop);
            // Kept by the step's psc_id, not by its index in the tree, because PCSStopFX names it
            // so. Several targets put several effects under one id.
            loops.emplace(tree->treeList[node].psc_id, effect);
        }
        longest = std::max(longest, effect->duration());
    };
    if (step.spawnOn == SpawnOn::FixPosition)
        play(nullptr, placeOf(step.fixPosition));
    else
        for (auto* on : unitsAt(step.spawnOn)) play(on, on->boneOffset(step.spawnBoneName));
    // Waits for the longest: effects of 0.5 and 0.8 seconds hold the children back for 0.8.
    if (step.playType == PCSPlayFX::PlayType::Once) co_await seconds(longest);
}

Routine PCSController::Sequence::present(int, const PCSStopFX& step) {
    auto [first, last] = loops.equal_range(step.fxToStopPCSId);
    if (first == last) logError("{}: no effect {} to stop", tree->name, step.fxToStopPCSId);
    for (auto it = first; it != last; ++it)
        if (it->second) it->second->stopAndDespawnFX();
    // Taken out, so that showRest does not stop them a second time.
    loops.erase(first, last);
    return {};
}

// --- The camera

Routine PCSController::Sequence::present(int, const PCSCameraColor& step) {
    // A brief act skips the step's time as well, so its children follow without this wait.
    if (act.brief) co_return;
    if (step.color == PCSCameraColor::Color::White) {
        co_await battle.ui().showWhiteColorEffect();
    } else {
        battle.ui().setColorLayerEnabled(step.color == PCSCameraColor::Color::Black_On, 0.5f);
        co_await seconds(0.5);
    }
}

Routine PCSController::Sequence::present(int, const PCSCameraState& step) {
    if (act.brief) co_return;
    constexpr float duration = 0.2f;
    auto& ui = battle.ui();
    using enum PCSCameraState::State;
    if (step.state == Standard || step.state == Full_View) {
        ui.resetCamera(duration);
    } else if (step.state == Focus_Self) {
        ui.cameraZoomTo(0.5f, duration);
        ui.mainCameraFollowTarget(unit.object(), {0, unit.size().y / 2}, duration);
    } else if (auto all = targets(); !all.empty()) {
        ui.cameraZoomTo(step.state == Battle_Close_Up ? 0.6f : 0.7f, duration);
        // The offset is the way from the unit to its first target: from x -200 to x 150 it is 350,
        // which turns the view to the target.
        ui.mainCameraFollowTarget(unit.object(), all.front()->object().position() - unit.object().position(), duration);
    }
    // Waits without a target too, so that the sequence keeps its timing.
    co_await seconds(duration);
}

// --- Animations

Routine PCSController::Sequence::present(int node, const PCSSpineAnimation& step) {
    auto& figure = unit.skeleton();
    auto entry = figure.setAnimation(step.animationName, step.looping);
    // The branch still goes on to its other children, but those that listen for an event are not
    // started.
    if (!entry) co_return;
    figure.timeScale = 1.5f;
    unit.showSparks(*entry);
    // Holds the run weakly, as the animation's entry may outlive it. An event starts the first
    // child that listens for its name, and starts it again if it comes again.
    entry->events.add(&owner, [running = weak_from_this(), node](const std::string& event) {
        auto self = running.lock();
        if (!self || self->over) return;
        auto& steps = self->tree->treeList;
        for (int child : steps[node].children) {
            auto* listener = std::get_if<PCSAnimationEvent>(&steps[child].step);
            if (!listener || listener->eventName != event) continue;
            self->owner.start(branch(self, child));
            break;
        }
    });
    if (!entry->ended) co_await entry->waiters;
    figure.timeScale = 1;
    // Another step may have set a new animation during the wait, and idling must not cut that one
    // off.
    if (figure.current() == entry) figure.setAnimation("idle00", true);
}

// --- What has to be shown

Routine PCSController::Sequence::present(int node, const PCSShowDamage&) {
    // A step without weight, or one whose skill did no damage, has no hit.
    auto found = hits.find(node);
    if (found == hits.end()) co_return;
    Hit hit = found->second;
    // hit.record is an index into act.damages, while the records are sorted by skill, so it has to
    // be looked up.
    auto& record = *std::ranges::find(records, hit.record, &Record::index);
    co_await strike(record, std::move(hit.damageValueDict), hit.isLastHit);
    // Erased only when the blow has been shown, because runPCS takes an empty plan as leave to go
    // on.
    hits.erase(node);
}

Routine PCSController::Sequence::strike(Record& record, std::vector<std::pair<InGame_Character*, std::int64_t>> damage,
                                        bool isLastHit) {
    auto& source = act.damages[record.index];
    // Goes by what has really been struck and not by the plan, so it also holds for showRest,
    // which has no Hit to ask.
    bool isFirstHit = !std::exchange(record.begun, true);
    record.done |= isLastHit;
    std::vector<RoutineHandle> shown;
    for (auto& [target, value] : damage) {
        record.left[target] -= value;
        // The answers to an attack come once for each target: those before it with the first hit,
        // those after it with the last. A damage with a single hit brings both together.
        auto answers = [&](SkillAnswers& from, bool wanted) {
            return wanted ? takeAnswers(from, &unit.character(), *target) : std::vector<Routine>();
        };
        auto& struck = battle.characters().unitOf(*target);
        // Each target's unit runs its own routine, so all are struck at once; the loop at the end
        // waits for the slowest.
        shown.push_back(struck.start(strikeOne(struck, {&source.inGameAttackData, value, isFirstHit, isLastHit,
                                                        answers(source.beforeAtk_skillEffectDict, isFirstHit),
                                                        answers(source.afterAtk_skillEffectDict, isLastHit)})));
    }
    // From here on targets() means those of the next record, even while these blows are still
    // being shown.
    if (isLastHit) ++current;
    for (auto& handle : shown) co_await handle;
}

Routine PCSController::Sequence::strikeOne(BattleUnit& target, UnitHit hit) {
    // Read now, since hit is moved from in the next step.
    bool isLastHit = hit.isLastHit;
    co_await target.damaged(std::move(hit));
    if (isLastHit && act.targetDone) act.targetDone(target);
}

Routine PCSController::Sequence::present(int node, const PCSSkillEffectTrigger&) {
    auto found = effects.find(node);
    if (found == effects.end()) co_return;
    auto skillIds = found->second;
    for (int id : skillIds) co_await runEffects(id);
    // As with a hit, the entry stays until its effects have run, so that runPCS waits for them.
    effects.erase(node);
}

Routine PCSController::Sequence::runEffects(int skill_id) {
    auto found = std::ranges::find(act.effects, skill_id, [](auto& entry) { return entry.first; });
    if (found == act.effects.end()) co_return;
    // Taken out of act before the first wait: whoever asks for this entry meanwhile no longer
    // finds it, so its effects run once. It also makes the list shorter each time, which lets the
    // loop in showRest end.
    auto routines = std::move(found->second);
    act.effects.erase(found);
    for (auto& routine : routines) co_await std::move(routine);
}
