/*
 * Checks what traps do to dice and to the leader's hit points at the end of a turn, and how their
 * effects run out. Traps are put into run.zoneTrapList, checkIfTrapEffectTriggerAfterInput() sets
 * them off, and the two update calls in roundEnd() then count the turns down. Running effects live
 * in the run, the team and the board, not in the controller, which is why traps() can make a new
 * one for each call.
 */
#include "game/battle/board/TrapController.h"
#include "BoardFixture.h"

struct Traps : BoardTest {
    Traps() {
        auto hero = std::make_shared<InGame_Hero>();
        hero->pos = InGame_Character::Hero_Pos::Leader;
        hero->team = std::make_shared<InGame_Team>();
        // The current value is 999; being odd, it shows which way a half is rounded.
        hero->team->hitPoints = {1000, 999};
        run.inGameHeroList = {hero};
    }
    // Adds to the cell's list, so one cell can hold several traps. A turn of 0 lasts for the round
    // only, and -1 has no end.
    void trap(int x, int z, TrapType type, int turn, double hpReduce = 0) {
        ZoneTrap trap;
        trap.trap_type = type;
        trap.extraDict = {{"turn", turn}, {"hp_reduce", hpReduce}};
        run.zoneTrapList[{x, z}].push_back(trap);
    }
    TrapController traps() { return {run, *board}; }
    std::int64_t turnEndDamage() { // of a whole turn, with its round end
        auto before = run.leaderHero()->currentHp();
        traps().checkIfTrapEffectTriggerAfterInput();
        auto damage = before - run.leaderHero()->currentHp();
        roundEnd();
        return damage;
    }
    void roundEnd() {
        traps().updateTrapEffectTurn();
        traps().updateTeamTrapState();
    }
    std::size_t poisons() { return run.leaderHero()->team->trapStateList.size(); }
};

TEST_F(Traps, DamageTakesHitPointsAndDiceButNoChest) {
    trap(0, 0, TrapType::HPDamage, 0, 0.25);
    trap(1, 0, TrapType::HPDamage, 0, 0.25);
    lay("FC.");
    // Traps of one kind make one strike. 0.25 + 0.25 of 999 is 499.5, taken as 500, and the chest
    // isn't among the destroyed dice.
    auto strikes = traps().checkIfTrapEffectTriggerAfterInput();
    EXPECT_EQ(run.leaderHero()->currentHp(), 499) << "half of 999, rounded up";
    ASSERT_EQ(strikes.size(), 1u);
    EXPECT_EQ(strikes[0].destroyed.size(), 1u);
    EXPECT_EQ(at(1, 0).diceTopFaceElementType(), Element::Chest);
    roundEnd();
    EXPECT_TRUE(run.trapTriggeredEffectList.empty());
}

TEST_F(Traps, PoisonUnderADieAddsUp) {
    trap(0, 0, TrapType::Poison, 2, 0.05);
    lay("F");
    // Each turn on the trap adds a poison of 50 that lasts two turns: 50, then 50 + 50, then the
    // third takes the place of the first. Once the die has left, the last one strikes once more
    // and is gone.
    EXPECT_EQ(turnEndDamage(), 50);
    EXPECT_EQ(turnEndDamage(), 100);
    EXPECT_EQ(turnEndDamage(), 100) << "the first has ended, a third came";
    move(0, 0, {Direction::right});
    EXPECT_EQ(turnEndDamage(), 50);
    EXPECT_EQ(turnEndDamage(), 0);
    EXPECT_EQ(poisons(), 0u);
}

TEST_F(Traps, PoisonCatchesTheHeldDieAndStrikesAtTheTurnsEnd) {
    trap(1, 0, TrapType::Poison, 2, 0.05);
    trap(1, 0, TrapType::HPDamage, 1, 0.5);
    lay("F");
    EXPECT_FALSE(traps().checkIfTrapEffectTrigger(at(0, 0)));
    move(0, 0, {Direction::right});
    EXPECT_TRUE(traps().checkIfTrapEffectTrigger(at(1, 0)));
    // A trap that is crossed during the move only poisons; neither the poison nor the damage trap
    // in this cell takes hit points yet.
    EXPECT_EQ(run.leaderHero()->currentHp(), 999);
    move(1, 0, {Direction::right});
    // The poison strikes although the die has moved on. The damage trap needs a die that rests on
    // it, else it would have taken about 500 more.
    EXPECT_EQ(turnEndDamage(), 50);
}

TEST_F(Traps, PoisonWithoutATurnEndsWithItsRoundANegativeOneNever) {
    trap(0, 0, TrapType::Poison, 0, 0.1);
    trap(2, 0, TrapType::Poison, -1, 0.01);
    lay("F.F");
    traps().checkIfTrapEffectTriggerAfterInput();
    EXPECT_EQ(poisons(), 2u);
    // Without dice no new poison comes in, so the rounds show only how the two present ones end.
    board->removeDices(std::vector{at(0, 0).id, at(2, 0).id});
    for (int round = 0; round < 5; ++round) roundEnd();
    EXPECT_EQ(poisons(), 1u);
    EXPECT_EQ(turnEndDamage(), 10);
}

TEST_F(Traps, SealsGiveTheFacesBack) {
    trap(1, 0, TrapType::DiceSeal, 1);
    lay("FFF");
    auto faces = at(1, 0).facesElement;
    traps().checkIfTrapEffectTriggerAfterInput();
    EXPECT_EQ(at(1, 0).diceTopFaceElementType(), Element::Ice);
    EXPECT_TRUE(comboSizes().empty());
    // A turn of 1 is used up by the first count, which gives the faces back. The trap stays in its
    // cell.
    EXPECT_EQ(traps().updateTrapEffectTurn().size(), 1u);
    EXPECT_EQ(at(1, 0).facesElement, faces);
    EXPECT_FALSE(at(1, 0).isInSeal());
    traps().checkIfTrapEffectTriggerAfterInput();
    EXPECT_TRUE(at(1, 0).isInSeal()) << "it goes off again under the same die";
}

TEST_F(Traps, BlocksThatTheyWillBreakDontShake) {
    trap(1, 0, TrapType::DiceToHeart, 1);
    trap(1, 2, TrapType::DiceSeal, 2);
    trap(3, 4, TrapType::HPDamage, 2, 0.03);
    trap(0, 6, TrapType::Poison, 2, 0.02);
    // One digit for each row of dice from z 6 down to 0: how many of them shake.
    auto shaking = [&](TrapController& traps) {
        std::string rows;
        for (int z = 6; z >= 0; z -= 2)
            rows += std::to_string(
                std::ranges::count_if(traps.shakingDice(), [&](int id) { return board->find(id)->coordinate.z == z; }));
        return rows;
    };
    lay(R"(FFF....
           .......
           OOOO...
           .......
           WWW....
           .......
           HHH....)");
    auto traps = this->traps();
    // Poison leaves FFF whole. The damage trap takes the O at x 3, and the three others still
    // match. The seal splits WWW, so none of them shake, while turning a heart into a heart
    // changes nothing.
    EXPECT_EQ(shaking(traps), "3303") << "three leaves are left without the fourth";
    traps.checkIfTrapEffectTriggerAfterInput();
    EXPECT_EQ(shaking(traps), "3303") << "as it came";
    EXPECT_EQ(comboSizes(), (std::vector{3, 3, 3}));
    trap(0, 6, TrapType::DiceBlock, 1);
    EXPECT_EQ(shaking(traps), "3303") << "what falls on a trap that has struck is cleared";
    // After this count the DiceBlock trap at 0, 6 is free to strike. It would blacken one F and
    // leave two, so the row stops shaking.
    traps.updateTrapEffectTurn();
    EXPECT_EQ(shaking(traps), "0303");
    for (int x : {0, 1, 2}) board->trap_ChangeDiceElement(at(x, 6).id, Element::BlackBlock);
    EXPECT_EQ(shaking(traps), "3303") << "black dice stay what they are";
}

TEST_F(Traps, ASealOutlastsItsDie) {
    trap(1, 0, TrapType::DiceSeal, 2);
    lay("FFF", {-1, -1}, 3);
    traps().checkIfTrapEffectTriggerAfterInput();
    // The seal belongs to the cell for its two turns, whichever die lies there, so it has to
    // freeze what spawns later too.
    board->activeSkill_resetAllDices();
    board->spawnDices(9);
    EXPECT_TRUE(at(1, 0).isInSeal()) << "the new die is frozen as well";
    roundEnd();
    EXPECT_TRUE(at(1, 0).isInSeal());
    roundEnd();
    for (auto& dice : board->activeDices()) EXPECT_FALSE(dice.isInSeal());
}

TEST_F(Traps, DamageComesFirstThenPoisonThenWhatWentOffFirst) {
    // Damage and poison lie behind the other two here, so going by cells alone would give the
    // wrong order.
    trap(0, 0, TrapType::DiceBlock, 1);
    trap(1, 0, TrapType::DiceToHeart, 1);
    trap(2, 0, TrapType::Poison, 1, 0.1);
    trap(3, 0, TrapType::HPDamage, 1, 0.1);
    lay("FWFW");
    std::vector<TrapType> order;
    for (auto& strike : traps().checkIfTrapEffectTriggerAfterInput()) order.push_back(strike.type);
    EXPECT_EQ(order, (std::vector{TrapType::HPDamage, TrapType::Poison, TrapType::DiceBlock, TrapType::DiceToHeart}));
    EXPECT_EQ(at(0, 0).diceTopFaceElementType(), Element::BlackBlock);
    EXPECT_EQ(at(1, 0).diceTopFaceElementType(), Element::Heart);
}

TEST_F(Traps, ADieStandsOnTrapsUnlessAllAreOfAnExceptedKind) {
    trap(0, 0, TrapType::Poison, 1);
    trap(1, 0, TrapType::Poison, 1);
    trap(1, 0, TrapType::HPDamage, 1);
    lay("FWO");
    // The excepted kinds are passed over one by one: at 0, 0 nothing is left, while at 1, 0 the
    // damage trap still counts.
    std::array poison{TrapType::Poison};
    EXPECT_TRUE(traps().checkIfDiceOnTrap(at(0, 0)));
    EXPECT_FALSE(traps().checkIfDiceOnTrap(at(0, 0), poison));
    EXPECT_TRUE(traps().checkIfDiceOnTrap(at(1, 0), poison));
    EXPECT_FALSE(traps().checkIfDiceOnTrap(at(2, 0)));
}
