/*
 * Shows one enemy with its values, its target marker and the area that takes taps, and plays its
 * fall, escape, return and skill announcement. Setting up a figure may happen repeatedly, for a
 * story's shape or a revival, and renews the values but keeps marker and touch area. A hit goes
 * through BattleUnit::damaged and then, if it may be deadly, through tryDestroy to destroy. These
 * share _down, which is set as the fall begins and cleared by revival; while it is set, marker and
 * state effects stay off.
 */
#include "game/battle/view/units/Enemy.h"

#include "engine/anim/Tween.h"
#include "engine/scene/World.h"
#include "engine/text/TextStore.h"
#include "game/battle/flow/GameController.h"
#include "game/battle/view/BattleView.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/UIRoot.h"

COMPONENT(Enemy)

void Enemy::setupSpineObj(const std::string& assetKey, int displaySize) {
    BattleUnit::setupSpineObj(assetKey, displaySize);
    _assetKey = assetKey;
    _displaySize = displaySize;
    setFlipped(false);

    constexpr glm::vec2 bossPlate(0, 812); // on the canvas
    // Their values and signs stay below the top line, or below the plate of a boss who fights beside them.
    float highest = std::ranges::any_of(battle->run().inGameEnemyList, &InGame_Enemy::isBoss) ? 640 : 716;
    // An earlier setup has left its values behind; they go back to the pool before new ones are
    // taken.
    if (_infoContainer) PoolHelper::QuickDespawn(PoolType::UI, &_infoContainer->object());
    if (enemy().isBoss) { // no close-up moves it
        _infoContainer = &PoolHelper::Spawn<InfoContainer>(PoolType::UI, "BossPlate", &battle->hud().object());
        _infoContainer->object().setPosition({bossPlate, 0});
    } else {
        _infoContainer = &PoolHelper::Spawn<InfoContainer>(PoolType::UI, "EnemyInfo", &object());
        // The limit is on the field but the position is relative to the unit. At home height 442
        // the values hang at most 274 above the ground, or 198 beside a boss.
        _infoContainer->object().setPosition({0, std::min(size().y + 10, highest - home().y), 0});
    }
    _infoContainer->init(enemy());
    _infoContainer->shields->presses.add(this, [this](bool pressed) {
        battle->hud().shieldInfo->show(pressed ? _infoContainer->shieldInfoList() : std::vector<ShieldInfo>());
    });

    if (!_touchWidget) {
        Object& touch = object().addChild("TargetMarker");
        _touchWidget = &touch.add<TouchArea>();
        _touchWidget->clicks.add(this, [this] { battle->characters().onTargetMarkerClick(*this); });
        _targetMarker = PoolHelper::QuickSpawn(PoolType::UI, "TargetMarker", &object());
        _targetMarker->setActive(false);
    }
    _touchWidget->setBox({0, size().y / 2}, size());
    _targetMarker->setPosition({0, size().y / 2, 0});
    _targetMarker->setScale(std::max(size().x, size().y) / 180); // around the figure
    // A record that is already dead gives a unit that is down from the start, without a fall being
    // played.
    if (character().alive()) return;
    _down = true;
    body().setScale(0);
    _infoContainer->object().setActive(false);
    setTouchable(false);
}

void Enemy::showTargeted() {
    _targetMarker->setActive(enemy().isTargeted && !_down);
}

Routine Enemy::damaged(UnitHit hit) {
    // Read before hit is moved away. Normal attacks are left out because several heroes may still
    // be striking; runHeroesNormalAttackPeriod calls tryDestroy after the last of them.
    bool deadly = hit.isLastHit && hit.attack->attackType != InGameAttackData::AttackType::Normal;
    co_await BattleUnit::damaged(std::move(hit));
    if (deadly) co_await tryDestroy();
}

Routine Enemy::tryDestroy() {
    // The record drops to zero before the bar does, so both are asked: the figure must not fall
    // while hit points are still shown.
    if (!character().alive() && _infoContainer->currentHp() <= 0 && !_down) co_await destroy();
}

void Enemy::updateStateFx(const std::vector<State>& states) {
    BattleUnit::updateStateFx(_down ? std::vector<State>() : states);
}

Routine Enemy::destroy() {
    // Set before the first wait, so a second tryDestroy during the dialog does nothing.
    _down = true;
    auto& run = battle->run();
    auto* zone = run.currentBossZone();
    if (enemy().isBoss && zone && run.ifBossGetkilledDialogShouldShow() && !run.autoMode)
        run.skipped_dialog = co_await battle->showDialog(zone->bossKilled_DialogDataList);
    // With three entries in bossHpDivideList a boss escapes at kill counts 0 and 1 and truly falls
    // at 2.
    bool escapes =
        zone && enemy().isBoss && zone->bossGetKilledCount + 1 < static_cast<int>(zone->bossHpDivideList.size());
    if (!escapes) skeleton().setAnimation("die00", false);
    updateStateFx({});
    showTargeted();
    setTouchable(false);
    _infoContainer->fade(false);
    co_await seconds(0.8);
    playStateOutFX();
    if (escapes)
        co_await doBossEscape();
    else
        co_await scaleTo(body(), 0, 0.2f).ease(Ease::InCubic);
    _infoContainer->object().setActive(false);
}

Routine Enemy::doBossEscape() {
    world().service<Tweens>().stop(&object());
    setFlipped(true);
    skeleton().setAnimation("walk00", true);
    playGFX("GFX0062");
    co_await seconds(0.5);
    // Carries the unit's id, so it can be stopped like the movements stopped above. The fade
    // starts 0.1 seconds before it ends.
    moveBy(object(), {0, 260, 0}, 0.5f).ease(Ease::InCubic).id(&object());
    co_await seconds(0.4);
    fadeTo(0);
}

Routine Enemy::revival() {
    playGFX("GFX0224");
    // The record must be alive again by now, or setupSpineObj would put the unit down once more.
    _down = false;
    fadeTo(1);
    object().setPosition({home(), 0});
    setupSpineObj(std::string(_assetKey), _displaySize);
    // Read after the setup, which may change the scale, and before it is set to 0 for the growing.
    auto full = body().scale();
    body().setScale(0);
    co_await scaleTo(body(), full, 0.2f).ease(Ease::InCubic);
    showTargeted();
    setTouchable(true);
}

Routine Enemy::runEnemySkillPreprocess(std::string skillName) {
    auto& ui = battle->ui();
    ui.setColorLayerEnabled(true, 0.2f);
    ui.cameraZoomTo(0.5f, 0.5f);
    ui.mainCameraFollowTarget(object(), {0, size().y / 2}, 0.5f);
    co_await seconds(0.5);
    Ref<Object> caption = PoolHelper::QuickSpawn(PoolType::UI, "EnemySkillName", &UIRoot::GetInstance().scene());
    caption->setPosition({0, std::min(-200.f, -size().y - 70), 0}); // below the figure, which stands twice as large
    auto* label = caption->componentBelow<Label>();
    label->setText(localised(skillName));
    auto* panel = caption->component<Panel>();
    panel->setAlpha(0);
    co_await ::fadeTo(*panel, 1, 0.3f);
    co_await seconds(1);
    co_await ::fadeTo(*panel, 0, 0.3f);
    PoolHelper::QuickDespawn(PoolType::UI, caption);
    co_await seconds(0.3);
}
