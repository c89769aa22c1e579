#include "game/features/tutorial/Tuto_GameController.h"

#include "engine/input/Input.h"
#include "game/battle/flow/GameStates.h"
#include "game/features/tutorial/Tuto_BossInfoPopupController.h"
#include "game/features/tutorial/TutorialStory.h"
#include "game/model/MissionRequests.h"
#include "game/model/TrackingHelper.h"
#include "game/model/Tuto_Data.h"
#include "game/net/ServerConnection.h"
#include "game/ui/DialogPopup.h"
#include "game/ui/FXLManager.h"
#include "game/ui/Loading.h"
#include "game/ui/PopupZManager.h"
#include "game/ui/UIRoot.h"
#include "game/ui/guide/Tuto_DialogHelper.h"

namespace {
using Task = LessonStep::Task;
using Skills = LessonStep::Skills;

Routine say(std::string tags) {
    for (auto& tag : LessonStep::words(tags)) co_await Tuto_DialogHelper::WaitForDialogDone(tag);
}

// Its dice are those of the lesson, where that draws any: a whole board, or what falls onto one.
class Tuto_DiceController : public DiceController {
public:
    Tuto_DiceController(Tuto_GameController& lesson, const IntRect& zone, const DiceSettings& dice)
        : DiceController(lesson.inGameData, zone, dice),
          _lesson(lesson) {}

protected:
    void generateGridInfoMap(int comboQuota) override {
        auto& step = _lesson.step();
        auto& drawn = activeDices().empty() ? step.board : step.refill;
        if (drawn.empty()) return DiceController::generateGridInfoMap(comboQuota);
        for (int z = 0; z < std::ssize(drawn); ++z)
            for (int x = 0; x < std::ssize(drawn[static_cast<std::size_t>(z)]); ++x) {
                auto element = LessonStep::elementOf(drawn[static_cast<std::size_t>(z)][static_cast<std::size_t>(x)]);
                auto* info = cell({x, z});
                if (element && info && info->isFree()) info->Ready(DiceFaces(*element));
            }
    }
    std::vector<std::vector<int>> getComboList() const override {
        auto blocks = DiceController::getComboList();
        auto order = LessonStep::words(_lesson.step().order);
        std::ranges::stable_sort(blocks, {}, [&](auto& block) { // "4t": four of thunder
            return std::ranges::find_if(order, [&](auto& next) {
                return next.front() - '0' == std::ssize(block) &&
                       find(block.front())->diceTopFaceElementType() == LessonStep::elementOf(next.back());
            });
        });
        return blocks;
    }

private:
    Tuto_GameController& _lesson;
};

// --- Pages that take the place of the battle's own

Tuto_GameController& lessonOf(GameController& game) {
    return static_cast<Tuto_GameController&>(game);
}

struct Tuto_StartGame_GameState : StartGame_GameState {
    explicit Tuto_StartGame_GameState(StartGame_GameState&& page) : StartGame_GameState(std::move(page)) {}
    Routine afterInitialDices() override { return lessonOf(game).firstWords(); }
};

struct Tuto_TurnStart_GameState : TurnStart_GameState {
    explicit Tuto_TurnStart_GameState(TurnStart_GameState&& page) : TurnStart_GameState(std::move(page)) {}

    void inputStart() override {
        _guide.reset();
        TurnStart_GameState::inputStart();
    }

protected:
    Tuto_GameController& lesson() const { return lessonOf(game); }
    bool hasClock() const override { return lesson().step().clock; }

    Routine afterTurnStart() override {
        auto& step = lesson().beginStep();
        game.enableInput(false, false);
        game.input().fence.reset();
        if (!step.from.empty()) game.input().fence = {LessonStep::cells(step.from), LessonStep::cells(step.over)};
        co_await lesson().prepareTurn();
        game.enableInput(step.task != Task::UseSkill, true, this);
        if (step.task == Task::Watch) co_await lesson().showMove();
        if (step.task == Task::MeetBoss) co_await lesson().meetBoss();
        if (step.task == Task::ChooseEnemy) co_await chooseEnemy();
        if (step.task == Task::UseSkill) co_await useSkill();
        if (!step.way.empty())
            _guide.emplace(lesson().view.markOn(LessonStep::cells(step.way), LessonStep::cells(step.over)));
    }

    Routine afterActiveSkill() override {
        if (lesson().step().task != Task::UseSkill) co_return co_await lesson().skillUsed();
        game.enableInput(false, true);
        co_await say(lesson().step().done);
        if (!lesson().step().boss.empty()) co_await lesson().view.bossArrives(lesson().step().boss);
        if (auto* light = FXLManager::playGFX("GFX0110", &UIRoot::GetInstance().scene())) light->setSortingOrder(10000);
        lesson().leave();
    }

private:
    Routine chooseEnemy() {
        auto chosen = [this] { return std::ranges::any_of(run.allAlivesInGameEnemyList(), &InGame_Enemy::isTargeted); };
        auto& view = lesson().view;
        if (lesson().step().lasts() && chosen()) co_return;
        view.lookAtEnemies(true);
        co_await seconds(0.4f);
        auto alive = run.allAlivesInGameEnemyList();
        auto place = static_cast<InGame_Enemy::Enemy_Pos>(lesson().step().enemyAmong(alive.size()));
        auto wanted = std::ranges::find(alive, place, &InGame_Enemy::pos);
        _guide.emplace(view.markOn(wanted != alive.end() ? **wanted : *alive.front()));
        co_await until([=, this] { return chosen() || _guide->over(); });
        _guide.reset();
        view.lookAtEnemies(false);
        if (!chosen()) co_return;
        lesson().learnt();
        co_await say(lesson().step().done);
    }

    // The leader's skill opens by itself, and again if the player closes it.
    Routine useSkill() {
        lesson().view.showTeam();
        auto* leader = run.leaderHero();
        leader->updateActiveSkillCD(-leader->activeSkill_Current_CD);
        auto& hud = lesson().view.hud();
        co_await hud.updateHeroActiveSkillCD(*leader, 0);
        while (waitsForPlayer()) {
            if (!hud.heroActiveSkillTrigger->hero()) hud.heroActiveSkillTrigger->show(*leader, true);
            _guide.emplace(GuideMark{.tag = "skill", .finger = {{445, -90}}});
            co_await until(
                [&, this] { return !waitsForPlayer() || _guide->over() || !hud.heroActiveSkillTrigger->hero(); });
            _guide.reset();
            if (waitsForPlayer()) co_await seconds(0.5f);
        }
        lesson().learnt();
    }

    std::optional<Guide> _guide;
};

struct Tuto_TurnEnd_GameState : TurnEnd_GameState {
    explicit Tuto_TurnEnd_GameState(TurnEnd_GameState&& page) : TurnEnd_GameState(std::move(page)) {}
    bool checkMoveValid() override { return lessonOf(game).judgeMove(); }
};

struct Tuto_GameWin_GameState : GameWin_GameState {
    explicit Tuto_GameWin_GameState(GameWin_GameState&& page) : GameWin_GameState(std::move(page)) {}
    Routine play() override {
        lessonOf(game).leave();
        return {};
    }
};
} // namespace

Tuto_GameController::Tuto_GameController(InGameData& run, BattleServices& services, Tuto_BattleView& view,
                                         Lesson lesson)
    : GameController(run, services, view),
      view(view),
      _lesson(std::move(lesson)) {
    view.skip = [this] { leave(); };
    replaceState<StartGame_GameState, Tuto_StartGame_GameState>();
    replaceState<TurnStart_GameState, Tuto_TurnStart_GameState>();
    replaceState<TurnEnd_GameState, Tuto_TurnEnd_GameState>();
    replaceState<GameWin_GameState, Tuto_GameWin_GameState>();
}

std::unique_ptr<DiceController> Tuto_GameController::makeBoard(const IntRect& zone,
                                                               const DiceController::DiceSettings& dice) {
    return std::make_unique<Tuto_DiceController>(*this, zone, dice);
}

Routine Tuto_GameController::firstWords() {
    enableInput(false, true);
    co_await say(_lesson.says);
}

Routine Tuto_GameController::showMove() {
    auto shown = LessonStep::words(step().shown); // "2|4 FLB": from there forward, left and back
    auto to = [this](IntVector2 cell) { input().touchMoving({cell.x, cell.z}); };
    IntVector2 from(shown.front());
    input().startTouching({from.x, from.z});
    for (char way : shown.back()) {
        co_await seconds(0.2f);
        IntVector2 here = input().indicator().coordinate;
        to(here);
        to(here + IntVector2((way == 'R') - (way == 'L'), (way == 'F') - (way == 'B')));
    }
    co_await seconds(0.5f);
    input().stopTouching();
}

Routine Tuto_GameController::meetBoss() {
    if (std::ranges::none_of(inGameData.allAlivesInGameEnemyList(), &InGame_Enemy::isBoss)) co_return;
    auto* popup = PopupZManager::Create<Tuto_BossInfoPopupController>("TutoBossInfoPopup");
    if (!popup) co_return;
    popup->popupName = PopupName::POPUP_TUTO_BOSSINFO;
    popup->map = inGameData.map;
    co_await PopupZManager::ShowOnce(*popup);
}

Routine Tuto_GameController::layOut() {
    _laidOut = true;
    co_await activeSkill_resetAllDices();
}

const LessonStep& Tuto_GameController::beginStep() {
    bool nobodyToChoose =
        step().task == Task::ChooseEnemy && step().enemyAmong(inGameData.allAlivesInGameEnemyList().size()) == 0;
    if (nobodyToChoose && _step + 1 < _lesson.steps.size()) ++_step;
    return step();
}

Routine Tuto_GameController::prepareTurn() {
    TutorialStory::setPhase(step().phase);
    if (step().skills != Skills::All) co_await unlockSkills();
    if (!step().board.empty() && !_laidOut) co_await layOut();
    co_await say(step().says);
    if (step().begun) TrackingHelper::checkUserPlayProgress(static_cast<UserStep>(step().begun));
}

// Only the leader's, or only the others': these are ready at once.
Routine Tuto_GameController::unlockSkills() {
    view.showTeam();
    for (auto& hero : inGameData.inGameHeroList) {
        bool leads = hero.get() == inGameData.leaderHero();
        hero->isActiveSkillAvailible = leads == (step().skills == Skills::Leader);
        if (hero->isActiveSkillAvailible) hero->updateActiveSkillCD(-hero->activeSkill_Current_CD);
        co_await view.hud().updateHeroActiveSkillSealCD(*hero, 0);
        co_await view.hud().updateHeroActiveSkillCD(*hero, hero->activeSkill_Current_CD);
    }
}

Routine Tuto_GameController::skillUsed() {
    bool othersFollow = step().skills != Skills::All && _step + 1 < _lesson.steps.size() &&
                        _lesson.steps[_step + 1].skills != Skills::All;
    if (!othersFollow) co_return;
    ++_step;
    co_await prepareTurn();
}

void Tuto_GameController::learnt() {
    if (step().learnt) TrackingHelper::checkUserPlayProgress(static_cast<UserStep>(step().learnt));
}

bool Tuto_GameController::judgeMove() {
    bool watched = step().task == Task::Watch, accepted = step().accepts(board());
    if (step().task == Task::Roll && accepted) learnt();
    if ((watched || accepted) && !step().lasts() && _step + 1 < _lesson.steps.size()) ++_step;
    if (watched || !accepted) start(anotherTurn(watched ? "" : "move_fail"));
    _laidOut = false;
    return accepted && !watched;
}

Routine Tuto_GameController::anotherTurn(std::string says) {
    co_await nextFrame(); // until this one's page is over
    co_await say(says);
    co_await layOut();
    setNextState<TurnStart_GameState>();
    startBattle();
}

// --- The way out

void Tuto_GameController::leave() {
    if (std::exchange(_leaving, true)) return;
    stopRoutines();
    view.hideWayOut();
    DialogPopup::CloseDialog();
    world().clock.scale = 1;
    start(exit());
}

Routine Tuto_GameController::exit() {
    constexpr double patience = 3; // the player shouldn't wait for the server
    InputLock lock;
    TutorialStory::setPhase("4.1");
    auto answered = std::make_shared<bool>(false);
    auto tell = [](std::shared_ptr<bool> answered) -> Routine {
        co_await ServerConnection::GetInstance().send(ActionUpdateTutorialStep(Tuto_Step::Finished_DEMO));
        *answered = true;
    };
    world().start(tell(answered));
    co_await unscaledSeconds(1);
    Loading::Show({.opaqueBG = true});
    double end = world().clock.unscaled() + patience;
    co_await until([=, this] { return *answered || world().clock.unscaled() > end; });
    Loading::LoadScene("Tuto_MapScene", {.opaqueBG = true});
}
