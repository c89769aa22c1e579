#include "game/battle/view/BattleView.h"

#include "engine/anim/Tween.h"
#include "engine/scene/World.h"
#include "engine/template/Templates.h"
#include "game/battle/flow/GameController.h"
#include "game/battle/view/BattleScene.h"
#include "game/ui/Loading.h"
#include "game/ui/SoundZManager.h"
#include "game/ui/UIRoot.h"

#include <fmt/format.h>

COMPONENT(BattleView)

Routine BattleView::openBattle(Opening opening) {
    auto& game = *object().component<GameController>();
    Object& backdrop = object().addChild("Backdrop");
    backdrop.setLayer(static_cast<int>(RenderLayer::Default));
    backdrop.add<Panel>();
    auto& camera = backdrop.addChild("Camera").add<Camera>();
    camera.depth = -10;
    camera.layers = 1u << static_cast<int>(RenderLayer::Default);
    auto& sky = backdrop.addChild("Sky").add<Sprite>();
    sky.setSprite("scenes", opening.field->zone.real_type() == Zone::ZoneType::Dungeon ? "cave" : "meadow");
    sky.setSize(canvasSize * 1.4f);

    _board = &object().addChild("Board").add<BoardView>();
    _board->build(opening.field, game.board(), game.input(), opening.keyCoor);

    _stage = &UIRoot::GetInstance().scene().addChild("Battle");
    _stage->add<Panel>().setDepth(1);
    for (auto& enemy : game.inGameData.inGameEnemyList)
        addUnit(*enemy, enemy->asset_key, {(static_cast<int>(enemy->pos) - 3) * 205, 190},
                enemy->display_size == 3 ? 1 : 0.75f);
    for (auto& hero : game.inGameData.inGameHeroList)
        addUnit(*hero, hero->asset_key, {(static_cast<int>(hero->pos) - 3) * 205, -150}, 0.62f);
    _timer = &_stage->addChild("Timer").add<Label>();
    _timer->setFont("title");
    _timer->setFontSize(70);
    _timer->setOutline(Colour{0.16f, 0.12f, 0.29f, 1});
    _timer->object().setPosition({0, 860, 0});
    _timer->setSize({400, 90});
    SoundZManager::PlayBGM(opening.music);
    callEachFrame();
    Loading::Hide();
    co_await nextFrame();
}

void BattleView::addUnit(InGame_Character& character, const std::string& assetKey, glm::vec2 at, float scale) {
    Object& unit = _stage->addChild(character.getDebugName());
    unit.setPosition({at, 0});
    auto& figure = unit.addChild("Figure").add<SkeletonAnimation>();
    auto& skeletons = world().service<Skeletons>();
    auto skeleton = skeletons.find(assetKey + "-spine");
    figure.setSkeleton(skeleton ? skeleton : skeletons.find("hero_9999-spine"));
    figure.setDepth(2);
    figure.object().setScale(scale);
    Object& bar = world().service<Templates>().create("Bar", unit);
    bar.setScale(0.28f);
    bar.setPosition({0, -24, 0});
    _units.push_back({&character, &figure, bar.component<ProgressBar>()});
    showHitPoints();
}

BattleView::Unit* BattleView::unitOf(const InGame_Character& character) {
    auto found = std::ranges::find(_units, &character, &Unit::character);
    return found == _units.end() ? nullptr : &*found;
}

void BattleView::showHitPoints() {
    for (auto& unit : _units)
        unit.hp->setValue(static_cast<float>(unit.character->currentHp()) /
                          static_cast<float>(std::max<std::int64_t>(1, unit.character->maxHp())));
}

void BattleView::onFrame() {
    if (_time > 0) _timeLeft = std::max(0.f, _timeLeft - static_cast<float>(world().clock.frameTime()));
    if (_timer) _timer->setText(_time > 0 ? fmt::format("{:.0f}", std::ceil(_timeLeft)) : "");
}

Routine BattleView::attack(AttackRound round) {
    for (auto& attack : round.attacks) {
        auto* attacker = attack.attackingSide ? unitOf(*attack.attackingSide) : nullptr;
        if (attacker) attacker->figure->setAnimation("attack00", false);
        co_await seconds(0.35);
        SoundZManager::Play("#sfx_031");
        for (auto& [target, detail] : attack.attackDetailDict) {
            auto* unit = unitOf(*target);
            if (!unit) continue;
            unit->figure->setAnimation(detail.isDeadlyAtk ? "die00" : "damage00", false);
            auto& number = _stage->addChild("Number").add<Label>();
            number.setText(std::to_string(detail.attackValue));
            number.setFont("title");
            number.setFontSize(detail.isCritical ? 90 : 64);
            number.setOutline(Colour{0.16f, 0.12f, 0.29f, 1});
            number.setDepth(20);
            number.object().setPosition(unit->figure->object().parent()->position() + glm::vec3(0, 160, 0));
            Ref<Object> label = &number.object();
            moveBy(number.object(), {0, 90, 0}, 0.7f).ease(Ease::OutCubic).onEnd([label] { label->destroy(); });
        }
        showHitPoints();
        co_await seconds(0.25);
        if (attacker && attacker->character->alive()) attacker->figure->setAnimation("idle00", true);
    }
}

Routine BattleView::turnReset() {
    showHitPoints();
    co_return;
}

void BattleView::leaveBattle(Next next) {
    auto& scene = BattleScene::GetInstance();
    if (next == Next::Battle)
        scene.nextBattle();
    else
        scene.leave();
}
