/*
 * Resolves the board once the player's move is over: blocks are cleared one by one, the board is
 * refilled, and this repeats until no block is left. The cleared blocks gather in _comboBlockList,
 * which numbers them, limits later refills and is handed to the next state. The state after a
 * fever uses the same clearing and refilling, but draws its chain limit at random and heals on a
 * steeper curve.
 */
#include "game/battle/flow/GameStates.h"
#include "game/battle/flow/RewardIcons.h"

Routine TurnEnd_GameState::play() {
    game.enableInput(false, true);
    co_await display.diceRest();
    // An invalid move stops here, before traps, skills and clearing, and without choosing a next
    // state.
    if (!checkMoveValid()) co_return;
    for (auto& strike : game.traps().checkIfTrapEffectTriggerAfterInput())
        co_await display.trapStrike(std::move(strike));
    co_await game.trigger({TriggerEvent::OnInputDone});

    // Every refill may bring new blocks. The more a turn has cleared, the fewer dice may do so.
    constexpr int maxAllowChain = 21;
    auto& board = game.board();
    // The list is read anew after each refill, since the fallen dice may have formed other blocks.
    for (auto blocks = board.getComboList(); !blocks.empty(); blocks = board.getComboList()) {
        for (auto& block : blocks) co_await clear(std::move(block));
        co_await display.blocksCleared();
        // After 5 cleared blocks the quota is 16; past 21 blocks it is negative.
        co_await refill(maxAllowChain - static_cast<int>(_comboBlockList.size()));
    }
    co_await refill(maxAllowChain); // what forms now clears next turn
    auto damageTraps = std::ranges::count(run.trapTriggeredEffectList, TrapType::HPDamage, &TrapTriggeredEffect::type);
    // Triggered damage traps lower the quota as cleared blocks do: three of them leave 18.
    if (damageTraps > 0) co_await refill(maxAllowChain - static_cast<int>(damageTraps));
    if (board.activeDices().size() <= 1) co_await refill(0);
    if (run.feverMode)
        goTo<TurnFeverStart_GameState>(std::move(_comboBlockList));
    else
        goTo<ChainReactionDone_GameState>(std::move(_comboBlockList));
}

// Not a coroutine: the dice are spawned at the call itself, and only the falling is left to await.
Routine TurnEnd_GameState::refill(int comboQuota) {
    return display.diceFall(game.board().spawnDices(comboQuota), false);
}

// Takes the ids by value, because the coroutine needs them across its waits. The list must not be
// empty, as the first die decides the element of the whole block.
Routine TurnEnd_GameState::clear(std::vector<int> ids) {
    auto& board = game.board();
    auto stillMarked = [&](int id) { return board.find(id) && board.isShaking(*board.find(id)); };
    if (!std::ranges::all_of(ids, stillMarked)) co_return; // a skill that answered the last block has changed this one
    auto dice = board.removeDices(ids);
    auto element = dice.front().diceTopFaceElementType();
    // A chest leaves before the combo list grows, so it neither uses up quota nor heals nor
    // charges skills.
    if (element == Element::Chest) co_return co_await openChest(dice.front());

    std::vector<int> elementCounts;
    for (auto& die : dice) elementCounts.push_back(die.getNumOfElementOfDice());
    // The size is read before the block is added, so numbering starts at 1. The reference holds
    // only until the list grows again.
    auto& block = _comboBlockList.emplace_back(static_cast<int>(_comboBlockList.size()) + 1, element, elementCounts);
    BattleDisplay::ClearedBlock cleared{std::move(dice), block, inFever()};
    if (element == Element::Heart) {
        // Healing comes before the trigger, so that the passive skills answer to the new hit
        // points.
        cleared.heal = heal(block);
        cleared.answers = game.skills.checkIfPassiveSkillTrigger({TriggerEvent::OnHeroTeamHpChanged});
    }
    for (auto& hero : run.inGameHeroList) hero->updateActiveSkillCD(-chargeOf(block));
    // Needs the new block in the list already, as the values are those of its last entry.
    cleared.attackValues = game.damage.attackValuesOfLastBlock(_comboBlockList);
    co_await display.blockCleared(std::move(cleared));
}

std::int64_t TurnEnd_GameState::heal(const ComboBlock& block) {
    auto* leader = run.leaderHero();
    // The cast drops the fraction: 3 hearts at a healingRadio of 0.125, a ratio fix of 1 and 1001
    // maximum hit points give 375.375, hence 375.
    auto value = static_cast<std::int64_t>(healedShare(block.blockSize) * run.globalSkillEffectData.healRatioFix() *
                                           static_cast<float>(leader->maxHp()));
    leader->updateCurrentHp(value);
    return value;
}

float TurnEnd_GameState::healedShare(int hearts) const {
    return static_cast<float>(hearts) * game.settings.healingRadio;
}

int TurnEnd_GameState::chargeOf(const ComboBlock& block) const {
    auto& gains = game.settings.elementDiceCDList;
    // Each die charges by its number of elements. With gains of 1, 2 and 3, two single-element
    // dice and one two-element die give 2 * 1 + 1 * 2 = 4. With fewer than three gains, or a sum
    // of 0, the block size counts instead.
    int gain = 0;
    if (gains.size() >= 3)
        for (int elements = 1; elements <= 3; ++elements) gain += block.diceWith(elements) * gains[elements - 1];
    return gain ? gain : block.blockSize;
}

Routine TurnEnd_GameState::openChest(const Dice& chest) {
    ++run.statistics.chest_open;
    run.chestOpenedList.push_back(run.currentDistrictId);
    run.isChestOpened = true;
    std::vector<ShownReward> icons;
    if (auto& reward = run.getCurrentDistrict()->chestReward) {
        // The total exists only from the first reward on; a chest without a reward is still
        // counted and shown.
        if (!run.allChestGainedReward) run.allChestGainedReward.emplace();
        run.allChestGainedReward->addReward(*reward);
        icons = takeRewards(*reward, run);
    }
    return display.chestOpened(chest, std::move(icons));
}

// --- After a fever

Routine TurnFeverEnd_GameState::play() {
    game.enableInput(false, true);
    co_await display.diceRest();
    auto& board = game.board();
    int chains = drawChains();
    for (auto blocks = board.getComboList(); !blocks.empty(); blocks = board.getComboList()) {
        for (auto& block : blocks) co_await clear(std::move(block));
        // The drawn number sinks by one each round, and the cleared blocks come off as well: with
        // 2 drawn and one block cleared the quota is 1, and with two cleared by the next round it
        // is -1.
        co_await refill(chains-- - static_cast<int>(_comboBlockList.size()));
    }
    goTo<ChainReactionDone_GameState>(std::move(_comboBlockList));
}

int TurnFeverEnd_GameState::drawChains() {
    constexpr float chances[] = {0.48043656f, 0.3208008f, 0.19876261f};
    // Walks down the chances: 0.6 is not below the first, and the remaining 0.1196 is below the
    // second, so the result is 1. The chances add up to slightly less than 1, and a draw beyond
    // them gives 0.
    float drawn = run.random.unit();
    for (int chains = 0; chains < std::ssize(chances); ++chains) {
        if (drawn < chances[chains]) return chains;
        drawn -= chances[chains];
    }
    return 0;
}

// From two hearts, which heal as ever, to so many that they heal everything
float TurnFeverEnd_GameState::healedShare(int hearts) const {
    // The share per heart rises in a straight line from healingRadio at two hearts to 1 /
    // healingDivision at healingDivision hearts. With 0.05 and 10, six hearts heal 6 * (0.05 + 4 *
    // 0.05 / 8) = 0.45. healingDivision must be neither 0 nor 2, as both would divide by zero.
    float one = game.settings.healingRadio, all = game.settings.healingDivision;
    auto count = static_cast<float>(hearts);
    return std::min(1.f, count * (one + (count - 2) * (1 / all - one) / (all - 2)));
}
