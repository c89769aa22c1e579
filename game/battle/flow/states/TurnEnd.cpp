#include "game/battle/flow/GameStates.h"
#include "game/battle/flow/RewardIcons.h"

Routine TurnEnd_GameState::play() {
    game.enableInput(false, true);
    co_await display.diceRest();
    if (!checkMoveValid()) co_return;
    for (auto& strike : game.traps().checkIfTrapEffectTriggerAfterInput())
        co_await display.trapStrike(std::move(strike));
    co_await game.trigger({TriggerEvent::OnInputDone});

    // Every refill may bring new blocks. The more a turn has cleared, the fewer dice may do so.
    constexpr int maxAllowChain = 21;
    auto& board = game.board();
    for (auto blocks = board.getComboList(); !blocks.empty(); blocks = board.getComboList()) {
        for (auto& block : blocks) co_await clear(std::move(block));
        co_await display.blocksCleared();
        co_await refill(maxAllowChain - static_cast<int>(_comboBlockList.size()));
    }
    co_await refill(maxAllowChain); // what forms now clears next turn
    auto damageTraps = std::ranges::count(run.trapTriggeredEffectList, TrapType::HPDamage, &TrapTriggeredEffect::type);
    if (damageTraps > 0) co_await refill(maxAllowChain - static_cast<int>(damageTraps));
    if (board.activeDices().size() <= 1) co_await refill(0);
    goTo<ChainReactionDone_GameState>(std::move(_comboBlockList));
}

Routine TurnEnd_GameState::refill(int comboQuota) {
    return display.diceFall(game.board().spawnDices(comboQuota), false);
}

Routine TurnEnd_GameState::clear(std::vector<int> ids) {
    auto& board = game.board();
    auto stillMarked = [&](int id) { return board.find(id) && board.isShaking(*board.find(id)); };
    if (!std::ranges::all_of(ids, stillMarked)) co_return; // a skill that answered the last block has changed this one
    auto dice = board.removeDices(ids);
    auto element = dice.front().diceTopFaceElementType();
    if (element == Element::Chest) co_return co_await openChest(dice.front());

    std::vector<int> elementCounts;
    for (auto& die : dice) elementCounts.push_back(die.getNumOfElementOfDice());
    auto& block = _comboBlockList.emplace_back(static_cast<int>(_comboBlockList.size()) + 1, element, elementCounts);
    BattleDisplay::ClearedBlock cleared{std::move(dice), block};
    if (element == Element::Heart) {
        cleared.heal = heal(block);
        cleared.answers = game.skills.checkIfPassiveSkillTrigger({TriggerEvent::OnHeroTeamHpChanged});
    }
    chargeActiveSkills(block);
    cleared.attackValues = game.damage.attackValuesOfLastBlock(_comboBlockList);
    co_await display.blockCleared(std::move(cleared));
}

std::int64_t TurnEnd_GameState::heal(const ComboBlock& block) {
    auto* leader = run.leaderHero();
    float share = static_cast<float>(block.blockSize) * game.settings.healingRadio;
    auto value = static_cast<std::int64_t>(share * run.globalSkillEffectData.healRatioFix() *
                                           static_cast<float>(leader->maxHp()));
    leader->updateCurrentHp(value);
    return value;
}

void TurnEnd_GameState::chargeActiveSkills(const ComboBlock& block) {
    auto& gains = game.settings.elementDiceCDList;
    int gain = 0;
    if (gains.size() >= 3)
        for (int elements = 1; elements <= 3; ++elements) gain += block.diceWith(elements) * gains[elements - 1];
    if (gain == 0) gain = block.blockSize;
    for (auto& hero : run.inGameHeroList) hero->updateActiveSkillCD(-gain);
}

Routine TurnEnd_GameState::openChest(const Dice& chest) {
    ++run.statistics.chest_open;
    run.chestOpenedList.push_back(run.currentDistrictId);
    run.isChestOpened = true;
    std::vector<ShownReward> icons;
    if (auto& reward = run.getCurrentDistrict()->chestReward) {
        if (!run.allChestGainedReward) run.allChestGainedReward.emplace();
        run.allChestGainedReward->addReward(*reward);
        icons = takeRewards(*reward, run);
    }
    return display.chestOpened(chest, std::move(icons));
}
