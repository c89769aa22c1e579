/*
 * Puts a lesson's needs onto the ordinary battle screen. openBattle() runs the base opening, then
 * takes away controls and adds the skip button, and in the first battle bare() hides most of what
 * is left. The controller calls the rest as its lesson proceeds: the markOn() overloads turn
 * cells, enemies and heroes into canvas places for a Guide. Skipping and leaving are handed back
 * to the controller.
 */
#include "game/features/tutorial/Tuto_BattleView.h"

#include "game/features/tutorial/Tuto_GameController.h"
#include "game/ui/FXLManager.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/SoundZManager.h"
#include "game/ui/SpineLoader.h"
#include "game/ui/UIRoot.h"
#include "game/ui/guide/Tuto_DialogHelper.h"

// The cast holds as long as a Tuto_GameController drives this view.
Tuto_GameController& Tuto_BattleView::lesson() const {
    return static_cast<Tuto_GameController&>(game());
}

Routine Tuto_BattleView::openBattle(Opening opening) {
    co_await BattleView::openBattle(std::move(opening));
    for (auto& button : {hud().menuButton, hud().remainEnemyBtn}) button->object().setActive(false);
    for (auto& toggle : {hud().speedToggle, hud().autoMoveToggle}) toggle->object().setActive(false);
    if (lesson().isFirst()) bare();
    _wayOut = PoolHelper::QuickSpawn(PoolType::UI, "TutoSkip", &UIRoot::GetInstance().scene());
    if (auto* button = _wayOut ? _wayOut->componentBelow<Button>() : nullptr)
        button->clicks.add(this, [this] { lesson().skip(); });
}

// Things are hidden by scale and stay active, so showTeam() brings the team back with a scale of
// 1.
void Tuto_BattleView::bare() {
    PoolHelper::QuickSpawn(PoolType::UI, "Tuto_9_3_TopBotBar", &UIRoot::GetInstance().scene());
    leaderToMiddle();
    for (auto& child : hud().object().children()) // a beginner has no use for most of what lies over a battle
        if (child->name != "diceTimer" && child->name != "comboContainer" && child->name != "heroActiveSkillTrigger")
            child->setScale(0);
    for (auto* enemy : characters().enemies()) enemy->info().object().setScale(0);
}

void Tuto_BattleView::leaveBattle(Next) {
    lesson().leave();
}

// Some rewards only show what there is to win.
Routine Tuto_BattleView::chestOpened(Dice chest, std::vector<ShownReward> rewards) {
    // Zero means the step names no place, and the rewards count as usual. Otherwise the tallies
    // are cleared before the base shows the chest, and rewardAnchor() gives the step's place.
    if (lesson().step().rewardsTo != glm::vec2(0)) {
        run().heroRewardCount = 0;
        run().allChestGainedReward.reset();
    }
    return BattleView::chestOpened(std::move(chest), std::move(rewards));
}

glm::vec3 Tuto_BattleView::rewardAnchor() const {
    glm::vec2 place = lesson().step().rewardsTo;
    auto& root = UIRoot::GetInstance();
    return place == glm::vec2(0) ? BattleView::rewardAnchor()
                                 : root.object().toWorld(glm::vec3(place, 0) + root.canvas());
}

void Tuto_BattleView::lookAtEnemies(bool look) {
    panToEnemies(look);
    ui().setColorLayerEnabled(false, 0); // the guide's cover is dark enough
}

Routine Tuto_BattleView::bossArrives(std::string spineName) {
    co_await seconds(0.5f);
    ui().cameraZoomTo(1.5f, 0.2f); // from farther away
    start(board().sink(true));
    for (int i = 0; i < 2; ++i) co_await ui().shakeCamera(0.5f);
    co_await Tuto_DialogHelper::WaitForDialogDone("9.3.8");
    ui().shakeCamera(3);
    co_await seconds(0.5f);
    if (auto* night = FXLManager::playGFX("GFX0105", &UIRoot::GetInstance().scene())) night->setSortingOrder(100);
    SoundZManager::Play("#sfx_050");
    co_await seconds(0.5f);
    auto& boss = PoolHelper::Spawn<SpineLoader>(PoolType::UI, "MapFigure", &hud().object());
    // The move down takes 2 of the 3 seconds, so the figure stands for a second before its sound.
    // If it can't be loaded, the last dialogue follows without these waits.
    if (boss.Load(spineName)) {
        boss.object().setScale(1.5f);
        boss.object().setPosition({0, canvasSize.y, 0});
        moveTo(boss.object(), glm::vec3(0), 2);
        co_await seconds(3);
        SoundZManager::Play("#sfx_1027");
        co_await seconds(1.5f);
    }
    ui().shakeCamera(1);
    co_await Tuto_DialogHelper::WaitForDialogDone("9.3.9");
}

// He and what belongs to him change places with the third.
void Tuto_BattleView::leaderToMiddle() {
    // Homes and info boxes trade places on the screen, while pos and the order of
    // heroInfoContainerList stay. So markOn(hero), which finds the box by pos, still points at the
    // right one.
    auto& heroes = run().inGameHeroList;
    auto third = std::ranges::find(heroes, InGame_Hero::Hero_Pos::Member_2, &InGame_Hero::pos);
    if (third == heroes.end()) return;
    auto &leader = characters().heroOf(*run().leaderHero()), &other = characters().heroOf(**third);
    glm::vec2 place = leader.home();
    leader.setHome(other.home());
    other.setHome(place);
    auto &one = *hud().heroInfoContainerList[0], &two = *hud().heroInfoContainerList[2];
    glm::vec3 slot = one.position();
    one.setPosition(two.position());
    two.setPosition(slot);
}

glm::vec2 Tuto_BattleView::onCanvas(glm::vec3 place) const {
    auto& root = UIRoot::GetInstance();
    return glm::vec2(root.object().toLocal(place) - root.canvas());
}

// The way needs at least one cell: the hole starts as a point at the first and grows around the
// free cells. Without free cells there is no cover.
GuideMark Tuto_BattleView::markOn(const std::vector<IntVector2>& way, const std::vector<IntVector2>& free) const {
    auto at = [this](float x, float y, float z) { return onCanvas(ui().fromBoardToUI({x, y, z})); };
    GuideMark mark{.tag = "dice", .finger = {}, .gesture = Tuto_Arrow::ArrowType::Point, .cover = !free.empty()};
    for (auto& cell : way) mark.finger.push_back(at(static_cast<float>(cell.x), 0.5f, static_cast<float>(cell.z)));
    Rect hole{mark.finger.front(), mark.finger.front()};
    for (auto& cell : free) // whole dice: from the foot in front to the upper edge behind
        for (float x : {-0.5f, 0.5f})
            for (float up : {-0.5f, 0.5f}) {
                glm::vec2 corner = at(static_cast<float>(cell.x) + x, up, static_cast<float>(cell.z) + up);
                hole = {glm::min(hole.min, corner), glm::max(hole.max, corner)};
            }
    mark.hole = hole;
    return mark;
}

GuideMark Tuto_BattleView::markOn(const InGame_Enemy& enemy) const {
    auto& unit = characters().enemyOf(enemy);
    // The hole reaches 0.6 of the width to either side: before projection, a unit 2 wide and 3
    // high gets -1.2 to 1.2 across and 0 to 3 up.
    glm::vec3 ground = unit.object().worldPosition(), half(unit.size().x * 0.6f, 0, 0), up(0, unit.size().y, 0);
    glm::vec2 from = onCanvas(ui().fromFieldToUI(ground - half)), to = onCanvas(ui().fromFieldToUI(ground + half + up));
    return {.tag = "enemy", .finger = {glm::mix(from, to, glm::vec2(0.5f, 0.3f))}, .hole = Rect{from, to}}; // its belly
}

GuideMark Tuto_BattleView::markOn(const InGame_Hero& hero) const {
    // Positions count from 1, the boxes from 0.
    auto& place = *hud().heroInfoContainerList[static_cast<std::size_t>(hero.pos) - 1];
    return {.tag = "hero", .finger = {GuideMark::placeOf(place)}, .cover = false};
}
