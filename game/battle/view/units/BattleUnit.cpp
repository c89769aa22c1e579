/*
 * Shows one fighter on the field: its figure, its reaction to hits, the numbers above it and the
 * effects of its states. init has to run first, as the other methods rely on the character, panel
 * and figure it sets. The object carries the position and the effects, its child Body the size,
 * and the Figure below that the mirroring and animation. A hit runs through damaged, which starts
 * the number, the recoil and the bar. The methods that play a state or skill effect return seconds
 * for the caller to wait, 0 if nothing was played.
 */
#include "game/battle/view/units/BattleUnit.h"

#include "engine/anim/Tween.h"
#include "engine/scene/World.h"
#include "game/battle/data/InGame_Enemy.h"
#include "game/battle/data/InGame_Hero.h"
#include "game/battle/view/BattleView.h"
#include "game/battle/view/hud/DamageHudText.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/SoundZManager.h"

COMPONENT(BattleUnit)

namespace {
struct StateLook {
    const char *effect, *sound;
    bool stays;
};
// Indexed by the number of the StateType, so the rows must keep the order of that enum.
constexpr StateLook stateLooks[] = {{"GFX0233", "#sfx_045", true},  // angry
                                    {"GFX0040", "#sfx_043", false}, // poisoned
                                    {"GFX0042", "#sfx_044", false}, // exhausted
                                    {"GFX0232", "#sfx_042", true}}; // stunned

struct ChangeLook {
    Effect::EffectType type;
    const char *raised, *lowered;
};
// Searched by type, so the order is free. ProtectChange uses the two effects of DefenseChange the
// other way round.
constexpr ChangeLook changeLooks[] = {{Effect::EffectType::AtkChange, "GFX0046", "GFX0047"},
                                      {Effect::EffectType::CriticalChange, "GFX0050", "GFX0051"},
                                      {Effect::EffectType::CriticalChanceChange, "GFX0048", "GFX0049"},
                                      {Effect::EffectType::DefenseChange, "GFX0044", "GFX0045"},
                                      {Effect::EffectType::ProtectChange, "GFX0045", "GFX0044"}};

constexpr float sizeFactors[] = {1, 1, 1.5f, 2}; // by display size
} // namespace

// The order matters: resetDepth needs the character and the panel, and setupSpineObj measures the
// room above the home position.
void BattleUnit::init(BattleView& view, InGame_Character& character, glm::vec2 home, int displaySize) {
    battle = &view;
    _character = &character;
    setHome(home);
    _panel = &object().add<Panel>();
    resetDepth();
    setupSpineObj(character.asset_key, displaySize);
}

void BattleUnit::setHome(glm::vec2 home) {
    _home = home;
    object().setPosition({home, 0});
}

// May be called again to change the figure. The old body goes, and the kept state effects are
// forgotten, so the next state plays a new one.
void BattleUnit::setupSpineObj(const std::string& assetKey, int displaySize) {
    if (_2dTrans) _2dTrans->destroy();
    _stateInFxDict.clear();
    _2dTrans = &object().addChild("Body");
    _2dTrans->setScale(figureScale * sizeFactors[displaySize >= 1 && displaySize <= 3 ? displaySize : 0]);
    auto& skeletons = world().service<Skeletons>();
    auto figure = skeletons.find(assetKey + "-spine");
    if (!figure) logWarning("no figure {}", assetKey);
    _spineObj = &_2dTrans->addChild("Figure").add<SkeletonAnimation>();
    _spineObj->setSkeleton(figure ? figure : skeletons.find("hero_9999-spine"));
    _spineObj->setAnimation("idle00", true);
    constexpr float highest = 815; // a boss's hit points lie above
    // With a home at y 400 there is room for 415, so a figure 500 high is scaled by 0.83, in width
    // as well.
    if (float room = highest - _home.y; size().y > room) _2dTrans->setScale(_2dTrans->scale() * (room / size().y));
}

glm::vec2 BattleUnit::size() const {
    auto* data = _spineObj->data();
    return data ? glm::vec2(data->width, data->height) * data->scale * std::abs(_2dTrans->scale().x) : glm::vec2(200);
}

// Both bones are measured in the unit's own space, so the result can be passed to playGFX as its
// place.
glm::vec2 BattleUnit::boneOffset(std::string_view bone) const {
    return _spineObj->bonePosition(bone, object()) - _spineObj->bonePosition("Ground", object());
}

void BattleUnit::resetDepth() {
    _panel->setSortingOrder(fieldUnits - 5 * static_cast<int>(_character->general_pos()));
}

// Enemies are mirrored by default, so flipping one turns it back. Taking abs first lets repeated
// calls give the same result.
void BattleUnit::setFlipped(bool flipped) {
    auto scale = _spineObj->object().scale();
    bool mirrored = (_character->asEnemy() != nullptr) != flipped;
    _spineObj->object().setScale({std::abs(scale.x) * (mirrored ? -1.f : 1.f), scale.y, scale.z});
}

void BattleUnit::fadeTo(float alpha) {
    ::fadeTo(*_panel, alpha, 0.2f);
}

// --- Being struck

Routine BattleUnit::damaged(UnitHit hit) {
    // Answers due before the blow finish before anything of it is seen, and only the first hit of
    // a series waits for them.
    if (hit.isFirstHit)
        for (auto& answer : hit.before) co_await std::move(answer);
    if (hit.attack->attackType == InGameAttackData::AttackType::State)
        co_await seconds(playOnStateEffectFX(hit.attack->stateType));

    auto* detail = hit.attack->detail(_character);
    bool isCritical = detail && detail->isCritical, isBreak = detail && detail->isBreak;
    if (isCritical && hit.isFirstHit) playGFX("GFX0064", boneOffset("Hitpoint"));
    SoundZManager::PlayWithVaryPitch("#sfx_039", 0.85f, 1.15f);
    showLoss(hit.damage, hit.attack->attackingElement, isCritical, isBreak);
    // A dying figure keeps its animation. Idle is queued only if the damage animation could be
    // set.
    if (_spineObj->animationName() != "die00" && _spineObj->setAnimation("damage00", false))
        _spineObj->queueAnimation("idle00", true, 0);
    returnHome();
    // The bar runs while the later answers play. Waiting for it at the end makes the routine last
    // as long as the longer of the two.
    auto bar = start(updateHpBar(-hit.damage));
    if (hit.isLastHit)
        for (auto& answer : hit.after) co_await std::move(answer);
    co_await bar;
}

void BattleUnit::showLoss(std::int64_t damage, std::optional<Element> element, bool isCritical, bool isBreak) {
    // The number is created at the origin and moved afterwards, because freePlace needs its size.
    auto& number = DamageHudText::show(object(), {0, 0}, damage, element,
                                       {.isForEnemy = _character->asEnemy() != nullptr,
                                        .isCritical = isCritical,
                                        .isBreak = isBreak,
                                        .isResisted = element && !isBreak && *element < _character->element,
                                        .isBesideOthers = isBesideEnemies()});
    number.object().setPosition({freePlace(number), 0});
}

void BattleUnit::showHealing(std::int64_t value) {
    auto& number = DamageHudText::showHealing(object(), value, {.isBesideOthers = isBesideEnemies()});
    number.object().setPosition({freePlace(number), 0});
}

// Most enemies have a free place between them.
bool BattleUnit::isBesideEnemies() const {
    auto isClose = [this](auto* other) { return other != this && std::abs(other->home().x - _home.x) < 300; };
    return _character->asEnemy() && std::ranges::any_of(battle->characters().enemies(), isClose);
}

// Each number has a line of its own: below the others, or above them where it would hide the heroes' signs.
glm::vec2 BattleUnit::freePlace(const DamageHudText& number) const {
    // Tries lines downwards in steps of 4 and, once the number would reach below 130 on the field,
    // starts again from the first line and goes upwards. For a unit 300 high the first line is
    // 174. If a number 60 high stands there, another of that height finds its place at about 114.
    constexpr float edge = 500, signs = 130; // on the field
    auto others = object().componentsBelow<DamageHudText>();
    // The new number is already a child of the unit and would otherwise block its own place.
    std::erase(others, &number);
    constexpr float rise = 40; // of those that are there already
    auto isFree = [&](float line) {
        return std::ranges::none_of(others, [&](auto* other) {
            // More distance is needed above another number than below it, since that one still
            // rises: with heights of 60, 100 above but 60 below.
            float above = line - other->object().position().y, apart = (other->size().y + number.size().y) / 2;
            return above > -apart && above < apart + rise;
        });
    };
    float first = size().y * 0.42f + 48, line = first, step = -4;
    while (!isFree(line)) {
        line += step;
        if (step < 0 && _home.y + line - number.size().y / 2 < signs) line = first, step = 4;
    }
    // Keeps the whole number on the field. One 200 wide over a unit at x 450 is centred at 400,
    // which is -50 from the unit.
    float room = edge - number.size().x / 2;
    return {std::clamp(_home.x, -room, room) - _home.x, line};
}

void BattleUnit::returnHome() {
    auto& tweens = world().service<Tweens>();
    // Both tweens below carry the object as id, so a further hit stops whichever is running before
    // it starts its own recoil.
    tweens.stop(&object());
    punchPlace(object(), {0, 18, 0}, 0.2f).ease(Ease::OutCubic).id(&object()).onEnd([this] {
        moveTo(object(), {_home, 0}, 0.2f).delay(0.4f).id(&object());
    });
}

// --- Effects

FXLManager* BattleUnit::playGFX(std::string_view name, glm::vec2 at, bool behind) {
    auto* effect = FXLManager::playGFX(name, &object());
    if (!effect) return nullptr;
    effect->setSortingOrder(behind ? fieldBehind : fieldEffects);
    effect->object().setPosition({at, 0});
    return effect;
}

void BattleUnit::showSparks(TrackEntry& animation) {
    bool any = std::ranges::any_of(animation.animation->events,
                                   [](auto& event) { return event.value.starts_with("GfxHelper"); });
    // The receiver is spawned at the first animation that has such events and reused for later
    // ones.
    if (any && !_sparks)
        _sparks = &PoolHelper::Spawn<TarvelAnimationEventReceiver>(PoolType::InGame, "TravelSparks", &object());
    if (any) _sparks->listenTo(animation);
}

FXLManager* BattleUnit::keepStateFx(State::StateType type) {
    auto& look = stateLooks[static_cast<int>(type)];
    // A kept effect is shown again instead of being played anew. A null entry, left when the
    // effect could not be played, leads to another try.
    if (auto known = _stateInFxDict.find(type); known != _stateInFxDict.end() && known->second) {
        known->second->object().setActive(true);
        return known->second;
    }
    auto* effect = playGFX(look.effect, {0, size().y * 0.5f});
    if (look.stays) _stateInFxDict[type] = effect;
    return effect;
}

void BattleUnit::updateStateFx(const std::vector<State>& states) {
    // These are the two states whose looks stay. Their effects are only hidden when the state
    // ends, so that keepStateFx can show them again.
    for (auto type : {State::Angry, State::Stun}) {
        if (std::ranges::count(states, type, &State::stateType) > 0)
            keepStateFx(type);
        else if (auto known = _stateInFxDict.find(type); known != _stateInFxDict.end() && known->second)
            known->second->object().setActive(false);
    }
}

float BattleUnit::playStateInFx(State::StateType type) {
    SoundZManager::Play(stateLooks[static_cast<int>(type)].sound);
    auto* effect = keepStateFx(type);
    // The wait is capped at one second, as a staying effect may last longer: 1.8 seconds gives 1.
    return effect ? std::min(effect->duration(), 1.f) : 0;
}

float BattleUnit::playOnStateEffectFX(State::StateType type) {
    if (type != State::Poison) return 0;
    auto* effect = playGFX("GFX0043", {0, size().y * 0.5f});
    return effect ? effect->duration() : 0;
}

float BattleUnit::playStateOutFX() {
    // Hidden effects stay in the dictionary, and updateStateFx shows them again if their state is
    // still listed.
    for (auto& [type, effect] : _stateInFxDict)
        if (effect) effect->object().setActive(false);
    auto* effect = playGFX("GFX0038", {0, size().y * 0.5f});
    return effect ? effect->duration() : 0;
}

float BattleUnit::playActiveSkillEffectFX(Effect::EffectType type, bool add) {
    auto look = std::ranges::find(changeLooks, type, &ChangeLook::type);
    // A type without a row in changeLooks shows nothing and costs no time.
    if (look == std::end(changeLooks)) return 0;
    auto* effect = playGFX(add ? look->raised : look->lowered, {0, size().y * 0.5f});
    return effect ? effect->duration() : 0;
}
