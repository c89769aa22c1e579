/*
 * Runs a battle by a lesson, one step at a time. The constructor swaps usual pages for ones that
 * ask the controller: beginStep() and prepareTurn() set up a turn, the start page points and
 * waits, and judgeMove() accepts the move or has the turn repeated. They share _step, which goOn()
 * changes and which board, guide and speech read through step(). However the battle ends, leave()
 * stops the routines and exit() tells the server and loads the map scene.
 */
#include "game/features/tutorial/Tuto_GameController.h"

#include "engine/input/Input.h"
#include "game/battle/flow/GameStates.h"
#include "game/features/tutorial/Tuto_BossInfoPopupController.h"
#include "game/model/MissionRequests.h"
#include "game/model/TrackingHelper.h"
#include "game/model/Tuto_Data.h"
#include "game/net/ServerConnection.h"
#include "game/ui/DialogPopup.h"
#include "game/ui/FXLManager.h"
#include "game/ui/Loading.h"
#include "game/ui/PopupZManager.h"
#include "game/ui/SoundZManager.h"
#include "game/ui/TipsPopupController.h"
#include "game/ui/UIRoot.h"
#include "game/ui/guide/Tuto_DialogHelper.h"

namespace {
using Task = LessonStep::Task;
using Skills = LessonStep::Skills;

// Speaks one tag after the other: "tip_12" opens tip 12, other words name a dialogue. What follows
// "tip_" must begin with a number, or std::stoi throws.
Routine say(std::string tags) {
    constexpr std::string_view tip = "tip_";
    for (auto& tag : LessonStep::words(tags))
        if (!tag.starts_with(tip))
            co_await Tuto_DialogHelper::WaitForDialogDone(tag);
        else
            co_await TipsPopupController::Show({std::stoi(tag.substr(tip.size()))});
}

// Its dice are those of the lesson, where that draws any: a whole board, or what falls onto one.
class Tuto_DiceController : public DiceController {
public:
    Tuto_DiceController(Tuto_GameController& lesson, const IntRect& zone, const DiceSettings& dice)
        : DiceController(lesson.inGameData, zone, dice),
          _lesson(lesson),
          _usualDices(dice.max_ActiveDices_Count) {}

protected:
    void generateGridInfoMap(int comboQuota) override {
        auto& step = _lesson.step();
        // An empty board takes the step's board, one that still holds dice its refill. Where that
        // isn't drawn, the base class fills up.
        auto& drawn = activeDices().empty() ? step.board : step.refill;
        if (drawn.empty()) {
            // Set anew on each such call, because an earlier step may have changed it; 0 in dices
            // means the usual number.
            _settings.max_ActiveDices_Count = step.dices ? step.dices : _usualDices;
            return DiceController::generateGridInfoMap(step.chains ? comboQuota : 0);
        }
        for (int z = 0; z < std::ssize(drawn); ++z)
            for (int x = 0; x < std::ssize(drawn[static_cast<std::size_t>(z)]); ++x) {
                // Rows are z and letters are x: the second letter of the first row is cell (1, 0).
                // Letters without an element, missing cells and cells in use are passed over.
                auto element = LessonStep::elementOf(drawn[static_cast<std::size_t>(z)][static_cast<std::size_t>(x)]);
                auto* info = cell({x, z});
                if (!element || !info || !info->isFree()) continue;
                info->Ready(DiceFaces(*element));
                if (*element == Element::Chest) _chestExist = false;
            }
    }
    std::vector<std::vector<int>> getComboList() const override {
        auto blocks = DiceController::getComboList();
        auto order = LessonStep::words(_lesson.step().order);
        // With "4t" blocks of four thunder dice come first; blocks not named land at the end in
        // their old sequence, as the sort is stable. The order is split once, outside, because the
        // iterators compared must point into the same list.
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
    int _usualDices;
};

// --- Pages that take the place of the battle's own

Tuto_GameController& lessonOf(GameController& game) {
    return static_cast<Tuto_GameController&>(game);
}

struct Tuto_StartGame_GameState : StartGame_GameState {
    // Built by moving the page it replaces, so what the controller gave that page is kept.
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
    bool hasClock() const override { return lesson().step().clock && lesson().step().shown.empty(); }

    // The step is settled first, since everything below reads it. Input stays off until
    // prepareTurn() has laid the board and spoken; then come a shown move, the step's task and the
    // pointers.
    Routine afterTurnStart() override {
        auto& step = lesson().beginStep();
        game.enableInput(false, false);
        game.input().fence.reset();
        // Without from there is no fence. The count is at least 1, so a step that marks no drag
        // still allows one.
        if (!step.from.empty())
            game.input().fence = {LessonStep::cells(step.from), LessonStep::cells(step.over),
                                  std::max(1, static_cast<int>(step.drags().size()))};
        co_await lesson().prepareTurn();
        lesson().view.board().setTouchable(step.shown.empty()); // nobody takes the die out of the hand that shows it
        game.enableInput(step.task != Task::UseSkill, true, this);
        if (!step.shown.empty()) co_await lesson().showMove();
        if (!step.shown.empty() && !inputStarted()) inputEnd(); // all ways were blocked
        if (step.task == Task::MeetBoss) co_await lesson().meetBoss();
        if (step.task == Task::ChooseEnemy) co_await chooseEnemy();
        if (step.task == Task::UseSkill) co_await useSkill();
        co_await showWay();
        if (step.skills != Skills::All) co_await pointAtSkills();
    }

    // A skill in a UseSkill step ends the battle after the last words, and after the boss if one
    // is named. In other steps it may move the lesson on within the same turn.
    Routine afterActiveSkill() override {
        if (lesson().step().task != Task::UseSkill) {
            co_await lesson().skillUsed();
            if (lesson().step().skills != Skills::All) co_await pointAtSkills();
            co_return;
        }
        game.enableInput(false, true);
        co_await say(lesson().step().done);
        if (!lesson().step().boss.empty()) co_await lesson().view.bossArrives(lesson().step().boss);
        if (auto* light = FXLManager::playGFX("GFX0110", &UIRoot::GetInstance().scene())) light->setSortingOrder(10000);
        lesson().leave();
    }

private:
    Routine showWay() { // one drag after the other
        auto drags = lesson().step().drags();
        auto over = LessonStep::cells(lesson().step().over);
        // With two drags the fence starts at 2. After the first mark left is 1, and the second
        // mark comes once fence->drags is down to 1. The last mark stays up. Several drags need a
        // from, which sets the fence.
        for (auto left = drags.size(); auto& drag : drags) {
            _guide.emplace(lesson().view.markOn(drag, over));
            if (--left == 0) co_return;
            auto& input = game.input();
            co_await until([&, left] { return !input.acceptsInput() || input.fence->drags <= static_cast<int>(left); });
        }
    }

    // On who may use his skill, and on the skill once it is open
    Routine pointAtSkills() {
        auto& view = lesson().view;
        auto opened = [&view] { return view.hud().heroActiveSkillTrigger->hero(); };
        auto& heroes = run.inGameHeroList;
        auto mayAct = [](auto& hero) { return hero->isActiveSkillAvailible && hero->isActiveSkillCD_Ready(); };
        // Points at the first hero who may act, or at the skill if one is open, and looks again
        // when a skill opens or closes. It ends when nobody is ready or the player's turn to act
        // is over.
        for (;;) {
            auto hero = std::ranges::find_if(heroes, mayAct);
            if (hero == heroes.end() || !waitsForPlayer()) break;
            auto* shown = opened();
            _guide.emplace(shown ? Tuto_BattleView::markOnSkill() : view.markOn(**hero));
            co_await until([=, this] { return !waitsForPlayer() || opened() != shown; });
        }
        _guide.reset();
    }

    Routine chooseEnemy() {
        auto chosen = [this] { return std::ranges::any_of(run.allAlivesInGameEnemyList(), &InGame_Enemy::isTargeted); };
        auto& view = lesson().view;
        // In a step that lasts over several turns, a target still standing is enough.
        if (lesson().step().lasts() && chosen()) co_return;
        for (auto* enemy : view.characters().enemies()) { // he may have tried it before he was asked
            enemy->enemy().isTargeted = false;
            enemy->showTargeted();
        }
        while (waitsForPlayer() && !chosen()) { // again, if a tap on the dice has brought the camera back
            _guide.reset();
            view.lookAtEnemies(true);
            co_await seconds(0.4f);
            if (!view.isPanned()) continue;
            auto alive = run.allAlivesInGameEnemyList();
            // If nobody alive holds the wanted position, the finger goes to the first one alive.
            auto place = static_cast<InGame_Enemy::Enemy_Pos>(lesson().step().enemyAmong(alive.size()));
            auto wanted = std::ranges::find(alive, place, &InGame_Enemy::pos);
            _guide.emplace(view.markOn(wanted != alive.end() ? **wanted : *alive.front()));
            co_await until([&, this] { return chosen() || _guide->over() || !view.isPanned(); });
            // A guide that is over ends the asking without a choice: the camera goes back, but
            // nothing counts as learnt.
            if (_guide->over()) break;
        }
        _guide.reset();
        view.lookAtEnemies(false);
        if (!chosen()) co_return;
        lesson().learnt();
        co_await say(lesson().step().done);
    }

    // The leader's skill opens by itself, and again if the player closes it.
    Routine useSkill() {
        auto* leader = run.leaderHero();
        auto& hud = lesson().view.hud();
        while (waitsForPlayer()) {
            if (!hud.heroActiveSkillTrigger->hero()) hud.heroActiveSkillTrigger->show(*leader, true);
            _guide.emplace(Tuto_BattleView::markOnSkill());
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

struct Tuto_EnemyAttack_GameState : EnemyAttack_GameState {
    explicit Tuto_EnemyAttack_GameState(EnemyAttack_GameState&& page) : EnemyAttack_GameState(std::move(page)) {}
    Routine afterCalculation(AttackRound& round) override { // the first blow may be meant for the leader
        auto& struck = lessonOf(game).step().struck;
        if (struck.empty()) co_return;
        if (!round.attacks.empty() && !round.attacks.front().attackDetailDict.empty())
            round.attacks.front().attackDetailDict.front().first = run.leaderHero();
        co_await say(struck);
    }
};

struct Tuto_GameWin_GameState : GameWin_GameState {
    explicit Tuto_GameWin_GameState(GameWin_GameState&& page) : GameWin_GameState(std::move(page)) {}
    // The base page's play() isn't called, so the usual ending of a won battle doesn't run.
    Routine play() override {
        co_await say(lessonOf(game).step().won);
        lessonOf(game).leave(Tuto_GameController::Ending::Won);
    }
};
} // namespace

Tuto_GameController::Tuto_GameController(InGameData& run, BattleServices& services, Tuto_BattleView& view,
                                         Lesson lesson)
    : GameController(run, services, view),
      view(view),
      _lesson(std::move(lesson)) {
    replaceState<StartGame_GameState, Tuto_StartGame_GameState>();
    replaceState<TurnStart_GameState, Tuto_TurnStart_GameState>();
    replaceState<TurnEnd_GameState, Tuto_TurnEnd_GameState>();
    replaceState<EnemyAttack_GameState, Tuto_EnemyAttack_GameState>();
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
    auto shown = LessonStep::words(step().shown); // "2|4 FL,B": from there forward, left, a rest, and back
    IntVector2 from(shown.front());
    input().startTouching({from.x, from.z});
    // From "2|4" F leads to (2, 5), L to (1, 5), the comma rests there, and B ends at (1, 4). The
    // first entry of pace is the wait before a step, the second that of a rest.
    for (char way : shown.back()) {
        co_await seconds(step().pace.at(way == ','));
        if (way == ',') continue;
        // Read afresh for each letter, so after a blocked step the next one counts from where the
        // hand really is.
        IntVector2 here = input().indicator().coordinate;
        IntVector2 next = here + IntVector2((way == 'R') - (way == 'L'), (way == 'F') - (way == 'B'));
        if (board().getTakenDice(next)) { // the hand takes that one
            input().stopTouching();
            input().startTouching({next.x, next.z});
        } else {
            input().touchMoving({here.x, here.z});
            input().touchMoving({next.x, next.z});
        }
    }
    co_await seconds(0.5f);
    input().stopTouching();
}

Routine Tuto_GameController::meetBoss() {
    if (std::ranges::none_of(inGameData.allAlivesInGameEnemyList(), &InGame_Enemy::isBoss)) co_return;
    auto& popup = PopupZManager::Create<Tuto_BossInfoPopupController>("TutoBossInfoPopup");
    popup.popupName = PopupName::POPUP_TUTO_BOSSINFO;
    popup.map = inGameData.map;
    Guide guide(
        GuideMark{.tag = "363_13", .finger = {{50, -260}}, .widget = "TutoBossInfoPopup/okButton", .cover = false});
    co_await PopupZManager::ShowOnce(popup);
    co_await layOut();
}

Routine Tuto_GameController::layOut() {
    // Tells prepareTurn() that the board is done, so one turn doesn't lay it twice.
    _laidOut = true;
    std::vector<int> chests; // which a reset would leave where they are
    for (auto& dice : board().activeDices())
        if (dice.diceTopFaceElementType() == Element::Chest && !step().board.empty()) chests.push_back(dice.id);
    if (!chests.empty()) co_await view.diceDestroyed(board().removeDices(chests));
    co_await activeSkill_resetAllDices();
}

void Tuto_GameController::goOn(const std::string& phase) {
    auto& steps = _lesson.steps;
    // An empty phase means the next row. Past the last row, or with a phase that isn't found, the
    // step stays: with rows 0 to 2, goOn() from 2 remains at 2.
    auto next = phase.empty() ? steps.begin() + _step + 1 : std::ranges::find(steps, phase, &LessonStep::phase);
    if (next != steps.end()) _step = next - steps.begin();
}

const LessonStep& Tuto_GameController::beginStep() {
    // A step can be over by the state of the battle alone. This is checked once, so a turn starts
    // at most one step further.
    if (step().isOver(inGameData)) goOn(step().next);
    return step();
}

Routine Tuto_GameController::prepareTurn() {
    Tuto_Data::setPhase(step().phase);
    if (!step().voice.empty())
        inGameData.leaderHero()->soundAssetBundleInfo_activeSkill_VO_List_sep_by_space = step().voice;
    if (step().skills != Skills::All) co_await unlockSkills();
    if (step().task == Task::UseSkill) co_await readyLeader();
    if (!step().board.empty() && !_laidOut) co_await layOut();
    // The step is noted before speaking, so a repeated turn stays silent. Coming back to a step
    // after another one says its words again.
    if (std::exchange(_told, &step()) != &step()) co_await say(step().says);
    if (step().begun) TrackingHelper::checkUserPlayProgress(static_cast<UserStep>(step().begun));
}

// Only the leader's, or only the others': these are ready at once, and the rest may have to wait longer.
Routine Tuto_GameController::unlockSkills() {
    view.showTeam();
    for (auto& hero : inGameData.inGameHeroList) {
        bool leads = hero.get() == inGameData.leaderHero();
        // skills isn't All here: with Leader the leader alone may act, otherwise everyone but him.
        // The update below takes a difference, so with 5 left, -5 makes the skill ready, while the
        // others get othersWait.
        hero->isActiveSkillAvailible = leads == (step().skills == Skills::Leader);
        hero->updateActiveSkillCD(hero->isActiveSkillAvailible ? -hero->activeSkill_Current_CD : step().othersWait);
        co_await view.hud().updateHeroActiveSkillSealCD(*hero, 0);
        co_await view.hud().updateHeroActiveSkillCD(*hero, hero->activeSkill_Current_CD);
    }
}

Routine Tuto_GameController::readyLeader() { // before somebody speaks of it
    view.showTeam();
    auto* leader = inGameData.leaderHero();
    leader->updateActiveSkillCD(-leader->activeSkill_Current_CD);
    co_await view.hud().updateHeroActiveSkillCD(*leader, 0);
}

Routine Tuto_GameController::skillUsed() {
    auto& used = step();
    // If this leads to another step, that one is prepared within the same turn; otherwise nothing
    // changes.
    if (used.skills != Skills::All) goOn(used.next);
    if (&step() == &used) co_return;
    co_await prepareTurn();
    if (step().skills != Skills::All) enableInput(false, true); // one after the other
}

void Tuto_GameController::onActiveSkillTrigger(InGame_Hero& hero) {
    if (&hero == inGameData.leaderHero())
        for (auto& sound : LessonStep::words(step().sounds)) SoundZManager::Play(sound);
    GameController::onActiveSkillTrigger(hero);
}

void Tuto_GameController::learnt() {
    if (step().learnt) TrackingHelper::checkUserPlayProgress(static_cast<UserStep>(step().learnt));
}

bool Tuto_GameController::judgeMove() {
    // Both are read before goOn() changes what step() refers to. A watched move goes on but gives
    // false and brings another turn. A refused one goes to again, or repeats the step if that is
    // empty. An accepted one goes on and gives true. A step that lasts is kept in the first and
    // last case.
    bool watched = step().task == Task::Watch, accepted = step().accepts(board());
    if (step().task == Task::Roll && accepted) learnt();
    if (!accepted && !watched) {
        if (!step().again.empty()) goOn(step().again);
    } else if (!step().lasts()) {
        goOn(step().next);
    }
    if (watched || !accepted) start(anotherTurn(watched ? "" : "move_fail"));
    // anotherTurn() waits a frame first, so its layOut() sets the flag after this line. After an
    // accepted move it stays false, and prepareTurn() lays the next board if the step has one.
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

void Tuto_GameController::skip() {
    if (step().skip == LessonStep::Skip::Battle) return leave();
    // Short of leaving the battle, a skip works while the start page is up. Its routines are
    // stopped before the step changes underneath them.
    if (step().skip == LessonStep::Skip::Nothing || !isInGameState<TurnStart_GameState>()) return;
    stopRoutines();
    enableInput(false, true);
    goOn();
    start(anotherTurn(""));
}

void Tuto_GameController::leave(Ending ending) {
    // The button, the last skill, a win and the base view can each ask to leave; the first one
    // counts, also for the ending.
    if (std::exchange(_leaving, true)) return;
    stopRoutines();
    view.hideWayOut();
    DialogPopup::CloseDialog();
    world().clock.scale = 1;
    start(exit(ending));
}

Routine Tuto_GameController::exit(Ending ending) {
    constexpr double patience = 3; // the player shouldn't wait for the server
    InputLock lock;
    // Winning a battle whose lesson goesOn keeps the phase that prepareTurn() saved; other endings
    // move on to the profile.
    if (ending == Ending::Learnt || !_lesson.goesOn) Tuto_Data::setPhase(Tuto_Phase::Profile);
    auto answered = std::make_shared<bool>(false);
    // The answer may come after this routine has given up, so the flag is shared and the world
    // runs the request. It is a parameter because a coroutine's captures die with the lambda.
    auto tell = [](std::shared_ptr<bool> answered) -> Routine {
        co_await ServerConnection::GetInstance().send(ActionUpdateTutorialStep(Tuto_Step::Finished_DEMO));
        *answered = true;
    };
    world().start(tell(answered));
    co_await unscaledSeconds(1);
    Loading::Show({.opaqueBG = true});
    // With the second before, the wait is about 4 seconds at most, and the scene is loaded even if
    // the server hasn't answered.
    double end = world().clock.unscaled() + patience;
    co_await until([=, this] { return *answered || world().clock.unscaled() > end; });
    Loading::LoadScene("Tuto_MapScene", {.opaqueBG = true});
}
