#pragma once
#include "game/battle/board/Dice.h"
#include "game/battle/board/DicePreset.h"
#include "game/battle/board/IntRect.h"
#include "game/battle/data/DiceEffects.h"
#include "game/battle/data/InGameData.h"

#include <array>
#include <map>
#include <span>
#include <vector>

// A cell of the board. A planned die (Ready) has its look and no place in the list of dice yet.
struct GridInfo {
    Grid_State state = Grid_State::Free;
    bool active = true; // false for what isn't part of the board
    int dice = -1;      // its index in the list of dice while one stands here
    DiceFaces faceElementDict;
    DiceOrientation orientation;
    int elementCount = 0;

    bool isFree() const { return active && state == Grid_State::Free; }
    bool isTaken() const { return active && state == Grid_State::Taken; }
    bool isReady() const { return active && state == Grid_State::Ready; }
    void Ready(const DiceFaces& faces, DiceOrientation how = {}) {
        state = Grid_State::Ready, faceElementDict = faces, orientation = how;
        elementCount = faces.getNumOfElementOfDice();
    }
    void Taken(int index) { state = Grid_State::Taken, dice = index; }
    void Free() { state = Grid_State::Free, dice = -1; }
};

// The board of a battle as rules: cells, dice, blocks. Every change takes effect at once and in an order of its own;
// what is shown of it follows later and decides nothing. Dice are known by their ids, since a die that leaves moves the
// others in the list.
class DiceController {
public:
    struct DiceSettings {
        int max_ActiveDices_Count = 0; // of a full board
        int two_ElementDice_limit = 0, three_ElementDice_limit = 0;
    };
    DiceController(InGameData& inGameData, IntRect activeZone, const DiceSettings& settings);
    virtual ~DiceController() = default;
    DiceController(const DiceController&) = delete;

    // --- Cells and dice
    const IntRect& activeZone() const { return _activeZone; }
    std::span<const Dice> activeDices() const { return _activeDices; } // in the order of spawning
    const Dice* find(int id) const;
    const Dice* getTakenDice(IntVector2 coor) const; // none outside the active area too
    bool isOnBoard(IntVector2 coor) const { return cell(coor) != nullptr; }
    bool checkIfGridFree(IntVector2 coor) const;
    bool canAnyDiceRoll() const;
    IntVector2 keyCoor() const { return _keyCoor; }
    // Marked to be cleared. Traps may still break its block: see TrapController::shakingDice.
    bool isShaking(const Dice& dice) const { return dice.blockId > 0 || isOnKey(dice); }

    // --- Filling (DiceRegeneration.cpp). Both hand back the ids of the new dice in the order in which they land.
    // The battle's first dice. A resumed battle gets exactly its saved board; else the board of the battle before is
    // filled up, or in turn 1 the zone's preset takes its place.
    std::vector<int> spawnInitialDices(const SavedBoard& savedBoard, bool chestExist, IntVector2 keyCoor,
                                       bool isResumingGame, const std::map<IntVector2, DicePreset>& presets);
    // Fills the board up. So many new dice as the quota allows may form blocks with their neighbours.
    std::vector<int> spawnDices(int comboQuota);
    // Plans the fixed first board of a stage about traps, in place of what was planned; the next spawning lands it.
    void generateTrapStageGridInfoMap(int map_id, int currentBattle);
    SavedBoard getCurrentGridInfoDict(bool forNextRound) const; // the next battle starts without chests

    // --- Moves and blocks
    bool moveDice(int id, Direction direction); // one cell; false and nothing changed if it can't roll there
    virtual bool canJoinBlock(const Dice& dice) const;
    void checkIfCreatedAnyBlocks();                                     // marks every block on the board anew
    std::vector<int> stillShaking(std::span<const Dice> changed) const; // if all dice looked like this
    // What is marked, in the order of clearing: a chest on the key cell, then the newest block first.
    virtual std::vector<std::vector<int>> getComboList() const;
    std::vector<Dice> removeDices(std::span<const int> ids); // hands back what they were

    // --- What skills do (SkillDices.cpp). Blocks are marked anew when the skill is done.
    std::vector<int> activeSkill_changeDices(const DiceChange& change); // hands back who changed
    // How many dice a destroy will take, for skills whose damage depends on it. Unlike it, this leaves out dice with
    // two or three elements if asked to.
    int activeSkill_getDestroyDicesCount(const DiceDestroy& destroy, bool two, bool three) const;
    std::vector<Dice> activeSkill_destroyDices(const DiceDestroy& destroy);
    std::vector<Dice> activeSkill_resetAllDices(); // all but chests
    // Does any of the elements lie on top of so many dice?
    bool activSkillReady_checkDiceCount(std::span<const Element::Type> elementList, int count, bool two,
                                        bool three) const;

    // --- What traps do to a die
    void trap_ChangeDiceElement(int id, Element::Type toElementType);
    void trap_DiceSeal(int id);                                      // in ice, until it is released
    void trap_releaseDice(int id, const DiceFaces& originalElement); // marks no blocks

protected:
    virtual void generateGridInfoMap(int comboQuota); // plans new dice on free cells
    GridInfo* cell(IntVector2 coor);                  // none outside the active area
    const GridInfo* cell(IntVector2 coor) const { return const_cast<DiceController*>(this)->cell(coor); }

    InGameData& _inGameData;
    DiceSettings _settings;
    bool _chestExist = false; // a chest is owed to this board

private:
    bool isOnKey(const Dice& dice) const {
        return dice.coordinate == _keyCoor && dice.diceTopFaceElementType() == Element::Chest;
    }
    std::optional<Element::Type> topElement(IntVector2 coor) const; // of the die that stands or is planned there
    template <class Visit> void forEachCell(Visit&& visit) {        // by x, then z
        auto info = _cells.begin();
        for (int x = _activeZone.xMin; x < _activeZone.xMax(); ++x)
            for (int z = _activeZone.zMin; z < _activeZone.zMax(); ++z, ++info)
                if (info->active) visit(IntVector2(x, z), *info);
    }
    void generatePresetDicesInfo(const std::map<IntVector2, DicePreset>& presets, bool keepSeals = false);
    std::vector<int> spawnPlannedDices(bool markBlocks);
    int land(IntVector2 coor, GridInfo& planned); // hands back the new die's id
    template <class Matches> std::vector<int> idsOf(Matches&& matching) const;
    void setFaces(int id, const DiceFaces& faces);
    void remark(int id); // after a change of the die: its block, and what it leaves broken
    // Dice by their index, as below
    std::vector<int> checkBlock(int dice) const { return checkBlock(dice, _activeDices); }
    std::vector<int> checkBlock(int dice, std::span<const Dice> dices) const;
    void markBlock(int dice);
    void repairBlocks();

    IntRect _activeZone;
    std::vector<GridInfo> _cells; // in the order of forEachCell
    std::vector<Dice> _activeDices;
    IntVector2 _keyCoor{-1, -1};
    int _lastId = 0, _blockIdCounter = 0;
};
