/*
 * Builds a mission by chance from one seed, plays it turn by turn and keeps the first broken rule
 * in `fault`, together with seed and turn. Heroes and enemies get their rules from a SkillCatalog
 * that several players may share, so a seed repeats a mission only with a catalog in the same
 * state. A turn tries up to two skills, walks some dice, ends the move and is then checked. In
 * missions with snapshots some turns are played again from each remembered save and must come out
 * the same. At the end the catalog learns which rules fired.
 */
#pragma once
#include "SkillCatalog.h"
#include "TestMission.h"

// Plays missions that nobody would think of, by chance: heroes and enemies with skills of all kinds, traps, chests and
// bosses, restarts, lost connections and defeats. After each turn it looks at what must always hold.
class RandomPlayer {
public:
    // The catalog is held by reference and has to outlive the player.
    explicit RandomPlayer(std::uint64_t seed, SkillCatalog& skills) : _seed(seed), _random(seed), _skills(skills) {}
    // When off, the catalog isn't told what fired either.
    bool checking = true;
    bool restarts = true;
    bool automatic = false;                    // he leans back, and looks after each turn
    std::function<void()> built;               // the mission stands and may still be changed
    std::function<std::string()> lookAtScreen; // after each turn; hands back what is wrong there

    void playMission() {
        build();
        if (built) built();
        // The 60 turns are for the whole mission, not for one battle. If they run out in the
        // middle of a battle, `left` is still empty, which also differs from Battle and ends the
        // loop.
        while (_turns < 60 && fault.empty()) {
            _mission.startBattle();
            playBattle();
            if (_mission.display.left != BattleDisplay::Next::Battle) break;
        }
        if (checking) countFired();
    }
    TestMission& mission() { return _mission; }
    int battles = 0;
    std::string fault; // the first thing that didn't hold

private:
    void build() {
        auto& [world, run, services, display, game, shownBy] = _mission;
        // The battle gets a generator of its own, so its draws don't shift the choices of the
        // player, though both start from the same seed.
        run->random = Random(_seed);
        // Gives -1, 0 or 1, against the 3 credits the services hold.
        run->continueRequireCredits = _random.below(3) - 1;
        // With `restarts` off nothing is drawn here, so the same seed then builds a different
        // mission.
        services.keepSnapshots = restarts && _random.below(3) == 0;
        services.credits = 3;
        services.lostReplies = _random.below(3);
        display.continues = _random.below(3);
        for (auto& hero : run->inGameHeroList) {
            auto leader = _skills.passive(_random), active = _skills.active(_random);
            hero->leaderSkillDataList = leader.rules;
            for (auto& rule : hero->leaderSkillDataList) rule.ownner_id = std::to_string(hero->userHeroId) + "_ls";
            hero->activeSkillDataList = active.rules;
            hero->activeSkill_Max_CD = 5 + _random.below(20);
            hero->criticalChance = 0.3;
            // Leader rule first, active rule second, under the id that countFired gets later.
            // Enemies have no active one.
            _made[hero->userHeroId] = {leader, active};
        }
        // One to four battles; this local hides the member that counts the battles played.
        for (int battles = 1 + _random.below(4); battles > 0; --battles) {
            auto type = _random.below(3) ? District::DistrictType::battle_1 : District::DistrictType::chest;
            auto& district = _mission.battle({}, type);
            services.fields[district.zone_id] = field();
            // Braces evaluate their elements from left to right, so the three draws keep their
            // order.
            district.diceLimits = {0.3f + 0.7f * _random.unit(), _random.below(8), _random.below(4)};
            // Starts at 1 to 3 and goes on by 1 to 3, so there is at least one enemy and no place
            // is taken twice. Starting at 2 with a step of 3 fills places 2 and 5.
            for (int place = 1 + _random.below(3); place <= 5; place += 1 + _random.below(3)) {
                int id = district.districtId * 10 + place;
                auto enemy = TestMission::enemy(id, place, 100 + _random.below(1500));
                auto passive = _skills.passive(_random);
                enemy->passiveSkillDataList = passive.rules;
                enemy->attack = 20 + _random.below(600);
                enemy->max_CD = enemy->current_CD = 1 + _random.below(3);
                enemy->place(enemy->pos);
                _made[id] = {passive, {}};
                district.inGameEnemyList.push_back(enemy);
            }
        }
        _mission.end();
    }

    std::shared_ptr<BattleField> field() {
        auto field = TestServices::plainField(4 + _random.below(4));
        for (int type = 1; type <= 5; ++type) {
            ZoneTrap trap;
            // Id and type are the same number, so the ids 1 to 5 strewn over the tiles below each
            // find a trap. Doubled braces in the format text come out as single ones: {"turn": 2,
            // "hp_reduce": 0.05}.
            trap.zone_trap_id = trap.type = type;
            trap.extra = fmt::format(R"({{"turn": {}, "hp_reduce": 0.05}})", _random.below(4));
            trap.init();
            field->zoneTrapList.push_back(trap);
        }
        for (auto& tile : field->layout.zoneData) {
            if (_random.below(12) == 0) tile.trapIDList = {1 + _random.below(5)};
            if (_random.below(15) != 0) continue;
            // A tile that is switched off has to be entered in three places: its own flag, the
            // disabled area and the count of active tiles. check() later compares the free cells
            // with what the zone contains.
            tile.active = 0;
            field->layout.activeZone.disabledArea.push_back({tile.x, tile.z});
            --field->layout.activeZoneCount;
        }
        return field;
    }

    void playBattle() {
        ++battles;
        while (!_mission.display.left && _turns < 60 && fault.empty()) {
            ++_turns;
            if (_mission.services.keepSnapshots && _random.below(4) == 0)
                playTurnAgain();
            else
                playTurn();
        }
    }

    void watchTurn() {
        auto& game = *_mission.game;
        auto& run = *_mission.run;
        int turn = run.currentTurn;
        game.setPaused(false);
        if (!run.autoMode) game.setAutoMode(true);
        // Waits for a new turn number as well as for a moment that allows a pause, as the old turn
        // may allow one too.
        _mission.world.runUntil([&] { return _mission.display.left || (run.currentTurn != turn && game.canPause()); },
                                600);
        // Holds the automatic play between turns, so that the check and the next call find it
        // standing still.
        if (!_mission.display.left) game.setPaused(true);
        if (checking) check();
    }

    void playTurn() {
        _skillsToTry = _random.below(3);
        _moved = false;
        goOn();
    }
    // Goes on from wherever _skillsToTry and _moved say the turn is, so a replay can enter in the
    // middle.
    void goOn() {
        if (automatic) return watchTurn();
        while (_skillsToTry > 0 && !_mission.display.left) {
            // Counted before the skill is used: a save made during it then remembers it as used,
            // and the replay doesn't use it twice. _moved is set ahead of the move for the same
            // reason.
            --_skillsToTry;
            useSkill();
        }
        if (!_mission.display.left && !std::exchange(_moved, true)) moveAndEnd();
        if (checking) check();
    }
    void moveAndEnd() {
        moveDice();
        // The ids are noted before the move ends, since ending it clears the blocks.
        auto glowing = _mission.game->traps().shakingDice();
        int changed = _mission.display.changedDice;
        _mission.endMove();
        // A skill may have broken a block in between.
        bool sealed = !_mission.run->globalSkillEffectData.diceComboSealList.empty();
        // Glowing dice needn't vanish if the battle is over, a seal holds blocks back or a skill
        // changed dice meanwhile. With a screen attached this isn't checked.
        bool mayStay = _mission.display.left || lookAtScreen || sealed || changed != _mission.display.changedDice;
        if (!checking || mayStay) return;
        for (int id : glowing)
            require(!_mission.game->board().find(id), "a die glowed when the move ended, and stayed");
    }

    // The app is killed at each save of the turn, and what follows is played again from there.
    void playTurnAgain() {
        // What a restart needs besides the run, which isn't copied here: the services with their
        // saves, the display, and how far the player had got with his turn and his chance.
        struct Moment {
            TestServices services;
            TestDisplay display;
            Random random;
            int skillsToTry;
            bool moved;
        };
        std::vector<Moment> moments;
        auto remember = [&] {
            // The first moment, before the turn begins, is taken in any case. Later ones are left
            // out in automatic play and once the battle is won.
            if (!moments.empty() && (automatic || _mission.game->isInGameState<GameWin_GameState>())) return;
            moments.push_back({_mission.services, _mission.display, _random, _skillsToTry, _moved});
            // The copy must not call back, or a replay would add to `moments` while the loop below
            // walks through it.
            moments.back().services.saved = nullptr;
        };
        _skillsToTry = _random.below(3);
        _moved = false;
        remember();
        _mission.services.saved = remember;
        goOn();
        // The callback refers to locals of this method, so it has to go before they do.
        _mission.services.saved = nullptr;
        // Sets the times to zero in the run itself, not in a copy, because a replay takes a
        // different time.
        auto state = [this] { // but for the time that passed
            auto& statistics = _mission.run->statistics;
            statistics.play_time = 0;
            statistics.end_time = 0;
            return _mission.run->toValue();
        };
        auto unbroken = state();
        for (auto& moment : moments) {
            _mission.services = moment.services;
            _mission.display = moment.display;
            _random = moment.random;
            _skillsToTry = moment.skillsToTry;
            _moved = moment.moved;
            _mission.restart();
            goOn();
            auto different = difference(unbroken, state());
            // The number of the save counts from 0, which is the start of the turn. The mission
            // goes on from the last replay.
            if (fault.empty() && !different.empty())
                fault = fmt::format("seed {}, turn {}, after a restart at save {} of {}{}", _seed, _turns,
                                    &moment - moments.data(), moments.size(), different);
        }
    }

    void useSkill() {
        auto& game = *_mission.game;
        // Takes a hero whether or not his skill is ready, so refused attempts are tried too.
        auto& hero = *_random.pick(_mission.run->inGameHeroList);
        game.onActiveSkillTrigger(hero);
        _mission.world.runUntil(
            [&] { return _mission.display.left || game.canPause() || game.input().acceptsInput(); });
        if (_mission.display.left) return;
        // Input without a possible pause means that the skill waits for dice to be moved; settling
        // comes after that.
        if (!game.canPause() && game.input().acceptsInput()) moveDice(); // a free move
        _mission.settle();
    }

    // Takes a die for a walk, until it lies in a block
    void moveDice() {
        auto& board = _mission.game->board();
        auto& input = _mission.game->input();
        // Up to eight dice are walked in one call, as the loop doesn't stop at the first; a try on
        // an empty cell is used up.
        for (int tries = 0; tries < 8; ++tries) {
            IntVector2 at(_random.below(7), _random.below(7));
            auto* dice = board.getTakenDice(at);
            if (!dice) continue;
            // The die is looked up by its id at each step, since the pointer may not outlast a
            // move on the board.
            int id = dice->id;
            input.startTouching({at.x, at.z});
            for (int step = 0; step < 12 && !board.isShaking(*board.find(id)); ++step) {
                auto [x, z] = Direction(_random.pick(Direction::sides)).vector();
                // Steps start from where the indicator really is, so a step that was refused
                // doesn't add up.
                input.touchMoving({input.indicator().coordinate.x + x, input.indicator().coordinate.z + z});
            }
            input.stopTouching();
        }
    }

    void require(bool holds, std::string_view what) {
        // Later faults are dropped, as they often follow from the first.
        if (!holds && fault.empty()) fault = fmt::format("seed {}, turn {}: {}", _seed, _turns, what);
    }
    void check() {
        auto& run = *_mission.run;
        require(_mission.display.left || _mission.game->canPause(), "somebody waits for ever");
        // The leader stands for the team, whose hit points are shared.
        std::vector<const InGame_Character*> everybody{run.leaderHero()};
        for (auto& enemy : run.inGameEnemyList) everybody.push_back(enemy.get());
        for (auto* character : everybody)
            require(character->currentHp() >= 0 && character->currentHp() <= character->maxHp(),
                    "hit points of " + character->getDebugName());

        auto& board = _mission.game->board();
        auto& zone = board.activeZone();
        long taken = 0;
        for (int x = zone.xMin; x < zone.xMax(); ++x)
            for (int z = zone.zMin; z < zone.zMax(); ++z) {
                auto* dice = board.getTakenDice({x, z});
                taken += dice != nullptr;
                require(!dice || dice->coordinate == IntVector2(x, z), "a die stands elsewhere");
                require(board.checkIfGridFree({x, z}) == (zone.Contains({x, z}) && !dice), "a cell is neither");
            }
        // Together with the coordinates checked above, equal numbers mean that no active die lies
        // outside the cells looked at.
        require(taken == std::ssize(board.activeDices()), "a die without a cell");
        for (auto& block : board.getComboList())
            require(block.size() >= 3 || board.find(block[0])->diceTopFaceElementType() == Element::Chest,
                    "a marked block is none");

        if (lookAtScreen && !_mission.display.left) {
            auto wrong = lookAtScreen();
            require(wrong.empty(), wrong);
        }
        // The sets take an id once, however many turns see it, so a rule counts once per mission
        // and not per use.
        for (auto& hero : run.inGameHeroList) countFired(*hero, hero->userHeroId);
        for (auto& enemy : run.inGameEnemyList) countFired(*enemy, enemy->enemy_id);
    }
    // One rule each, so the counters tell which have fired.
    void countFired(const InGame_Character& character, int id) {
        auto made = _made.find(id);
        if (made == _made.end()) return;
        if (character.passiveSkillUsageCount > 0) _firedPassive.insert(id);
        if (character.activeSkillUsageCount > 0) _firedActive.insert(id);
    }
    void countFired() {
        for (int id : _firedPassive) _skills.fired(_made[id].first);
        for (int id : _firedActive) _skills.fired(_made[id].second);
    }

    std::uint64_t _seed;
    Random _random;
    SkillCatalog& _skills;
    TestMission _mission;
    std::map<int, std::pair<SkillCatalog::Made, SkillCatalog::Made>> _made;
    std::set<int> _firedPassive, _firedActive;
    int _turns = 0;
    int _skillsToTry = 0; // in this turn
    bool _moved = false;
};
