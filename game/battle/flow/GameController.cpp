/*
 * Runs a battle as a loop over pages: a page's routine names its successor through setNextState,
 * and the loop ends when a page names none. The controller holds what outlasts a page, such as
 * board, traps, input and speed. Skills reach the board through it: the dice change at once, and
 * the returned routine only shows it. layBoard has to run before board() or traps() are used, as
 * both pointers are empty until then. Reports to the server go out while something is shown and
 * are repeated until one is taken.
 */
#include "game/battle/flow/GameController.h"

#include "engine/base/Log.h"
#include "engine/scene/World.h"
#include "game/battle/flow/BattleRoute.h"
#include "game/battle/flow/GameStates.h"
#include "game/core/UserDefaultZManager.h"

// Members are built in the order of their declaration in the class, and damage takes skills, so
// skills must stay declared before it.
GameController::GameController(InGameData& inGameData, BattleServices& services, BattleDisplay& display)
    : inGameData(inGameData),
      services(services),
      battleDisplay(display),
      settings(services.settings()),
      skills(inGameData, *this),
      damage(inGameData, skills),
      playClock(World::current(), inGameData.statistics, services) {
    inGameData.isInGameScene = true;
}

GameController::~GameController() = default;

void GameController::startBattle() {
    // A page named beforehand is kept, so a battle may begin elsewhere than at StartGame.
    if (!_nextState) setNextState<StartGame_GameState>();
    start(playStates(), "battle");
}

Routine GameController::playStates() {
    // A handler can't contain co_await, so this flag carries the failure out to where the message
    // is shown.
    bool failed = false;
    try {
        while (_nextState) {
            // The page before is destroyed here, after its routine has ended, and not in
            // setNextState, which that routine calls while it still runs. The move also leaves
            // _nextState empty, so a page that names no successor ends the loop.
            _gameState = std::move(_nextState);
            co_await _gameState->play();
        }
    } catch (const std::exception& error) {
        logError("the battle can't go on: {}", error.what());
        failed = true;
    }
    if (!failed) co_return;
    enableInput(false, true);
    co_await battleDisplay.showError("[[popup_error]]", false);
    world().clock.scale = 1;
    battleDisplay.leaveBattle(BattleDisplay::Next::Lobby);
}

void GameController::setNextState(std::unique_ptr<GameState> state) {
    GameState& next = *state;
    // Looks up the page's dynamic type, and only that exact type: a page derived from a replaced
    // one is not replaced.
    auto replacement = _replacements.find(typeid(next));
    // A replacement is made out of the page it stands in for; that one stays owned by the
    // parameter until this function returns.
    _nextState = replacement == _replacements.end() ? std::move(state) : replacement->second(std::move(next));
}

void GameController::layBoard(const BattleField& field) {
    auto* zone = inGameData.currentBossZone();
    const DiceLimits& limits = !zone                    ? inGameData.getCurrentDistrict()->diceLimits
                               : zone->fightingWithBoss ? zone->bossDiceLimits
                                                        : zone->minionDiceLimits;
    // The cast cuts off the fraction: 30 active places at 0.55 make 16.5, so at most 16 dice.
    DiceController::DiceSettings dice{static_cast<int>(field.layout.activeZoneCount * limits.maxDicePercentage),
                                      limits.two_ElementDice_limit, limits.three_ElementDice_limit};
    // The traps are made from the board and the input gets both, hence this order. The input
    // itself comes from onCreated, which must have run before.
    _board = makeBoard(field.layout.activeZone, dice);
    _traps = std::make_unique<TrapController>(inGameData, *_board);
    _input->init(*_board, *_traps);
    _input->dicePoisoned.set([this](const Dice&) { battleDisplay.trapStatesChanged(); });
}

std::unique_ptr<DiceController> GameController::makeBoard(const IntRect& zone,
                                                          const DiceController::DiceSettings& dice) {
    return std::make_unique<DiceController>(inGameData, zone, dice);
}

void GameController::onCreated() {
    _input = &object().addChild("Input").add<InputController>();
}

// --- What the pages do

Routine GameController::trigger(SkillEvent event) {
    return play(skills.checkIfPassiveSkillTrigger(event));
}

Routine GameController::play(std::vector<Routine> routines) {
    for (auto& routine : routines) co_await std::move(routine);
}

void GameController::enableInput(bool board, bool widgets, IGameStateInput* movePhase) {
    _input->enableInput(board, movePhase);
    battleDisplay.enableInput(board, widgets);
}

void GameController::save() {
    // The services see only the run, so the dice must be written into it before it is saved.
    inGameData.serializableGridInfoDict = _board->getCurrentGridInfoDict(false);
    services.saveSnapshot(inGameData, false);
}

Routine GameController::sendReport(MissionReport report, std::shared_ptr<EndGameTempData> record, Routine meanwhile) {
    auto outcome = std::make_shared<RequestOutcome>();
    // The lambda captures nothing and gets all it needs as parameters. Those live in the
    // coroutine's frame, whereas captures would be gone with the lambda object, even if the
    // routine were still running. Record and outcome are shared for the same reason.
    auto send = [](GameController& game, MissionReport report, std::shared_ptr<EndGameTempData> record,
                   std::shared_ptr<RequestOutcome> outcome) -> Routine {
        *outcome = co_await game.services.endMission(report, *record);
        // At once: the end is shown for a while, and the game may be closed meanwhile.
        if (outcome->success && report.win) rememberProgress(game.inGameData);
    };
    auto sent = start(send(*this, report, record, outcome), "report");
    co_await std::move(meanwhile);
    for (;;) {
        // The screen is covered only if the answer is still awaited when the show is over, and
        // uncovered before an error is shown.
        auto cover = sent.running() ? battleDisplay.coverScreen() : nullptr;
        co_await sent;
        cover = nullptr;
        if (outcome->success) co_return;
        enableInput(false, true);
        co_await battleDisplay.showError(outcome->error, outcome->noNetwork);
        // The widgets were enabled just for the message; they are locked again before the same
        // report goes out once more.
        enableInput(false, false);
        sent = start(send(*this, report, record, outcome), "report");
    }
}

float GameController::inputTime() const {
    // A reduction can't take the move below one second: 7 seconds with a fix of -8 give 1, not -1.
    return std::max(1.0f, static_cast<float>(settings.inputTime) + inGameData.globalSkillEffectData.inputTimeFix());
}

// --- The player

void GameController::onActiveSkillTrigger(InGame_Hero& hero) {
    auto* turn = dynamic_cast<TurnStart_GameState*>(_gameState.get());
    if (turn && turn->waitsForPlayer() && hero.isActiveSkillCD_Ready() && !hero.isInSkillSeal_ActiveSkill())
        turn->useActiveSkill(hero);
}

bool GameController::canPause() const {
    return _gameState && _gameState->canPause();
}

void GameController::setPaused(bool paused) {
    if (paused) {
        if (_input->acceptsInput()) _input->stopTouching(); // he may hold a die
        playClock.pause();
    } else {
        playClock.resume();
    }
    if (_gameState) _gameState->setPaused(paused);
}

void GameController::setAutoMode(bool automatic) {
    automatic &= !checkIfGameLose(); // the defeat ends it
    inGameData.autoMode = automatic;
    // Stays set once automatic play has been on, even if it is switched off later.
    inGameData.usedAutoMode |= automatic;
    if (auto* turn = dynamic_cast<TurnStart_GameState*>(_gameState.get())) turn->automaticPlayChanged();
}

void GameController::setInGameSpeed(float speed) {
    _inGameSpeed = speed;
    // At real speed the choice is only remembered: picking 2 leaves the scale at 1 until
    // runAtRealSpeed(false) sets it to 2.
    if (!_atRealSpeed) world().clock.scale = speed;
    UserDefaultZManager::GetInstance().Save(speed, "InGame_Speed", FileType::GlobalDefault); // for the map scene
}

void GameController::runAtRealSpeed(bool realSpeed) {
    _atRealSpeed = realSpeed;
    world().clock.scale = realSpeed ? 1 : _inGameSpeed;
}

void GameController::quitMission() {
    // A true canPause also means that there is a page, so the pointer needs no check of its own.
    if (canPause()) _gameState->quit();
}

// --- What skills do to the board: it has changed when these return.

bool GameController::activSkillReady_checkDiceCount(const std::vector<Element::Type>& elementList, int count, bool two,
                                                    bool three) {
    return _board->activSkillReady_checkDiceCount(elementList, count, two, three);
}

int GameController::activeSkill_getDestroyDicesCount(const DiceDestroy& destroy, bool two, bool three) {
    return _board->activeSkill_getDestroyDicesCount(destroy, two, three);
}

Routine GameController::activeSkill_changeDices(const DiceChange& change) {
    return battleDisplay.diceChange(_board->activeSkill_changeDices(change));
}

Routine GameController::activeSkill_destroyDices(const DiceDestroy& destroy) {
    return refillAfter(_board->activeSkill_destroyDices(destroy));
}

Routine GameController::activeSkill_resetAllDices() {
    return refillAfter(_board->activeSkill_resetAllDices());
}

// The caller has already taken these dice off the board, so the new ones can spawn before anything
// is shown. The show then keeps the natural order: destruction first, fall second.
Routine GameController::refillAfter(std::vector<Dice> destroyed) {
    auto spawned = _board->spawnDices(0);
    std::vector<Routine> show;
    show.push_back(battleDisplay.diceDestroyed(std::move(destroyed)));
    show.push_back(battleDisplay.diceFall(std::move(spawned), false));
    return play(std::move(show));
}

void GameController::enableDicesFreeMove(float seconds) {
    // Several grants don't add up, the longest counts: 3 and 5 seconds give 5.
    freeMove = std::max(freeMove, seconds);
}
