/*
 * Keeps two views of the board in step: cells that hold the index of the die standing on them, and
 * a list of dice that each hold their coordinate. A move or removal updates both first and only
 * then looks at blocks, since checkBlock finds neighbours through the cells. What lasts of a block
 * is its number: marking hands out the next higher one, repairBlocks takes it from dice whose
 * block has become too small, and getComboList orders the clearing by it.
 */
#include "game/battle/board/DiceController.h"

#include <algorithm>

// The cells are counted from the member _activeZone, since the parameter has been moved from by
// then; _activeZone must stay declared before _cells.
DiceController::DiceController(InGameData& inGameData, IntRect activeZone, const DiceSettings& settings)
    : _inGameData(inGameData),
      _settings(settings),
      _activeZone(std::move(activeZone)),
      _cells(static_cast<std::size_t>(_activeZone.width) * _activeZone.height) {
    for (auto disabled : _activeZone.disabledArea)
        if (auto* info = cell(disabled)) info->active = false;
}

// --- Cells and dice

GridInfo* DiceController::cell(IntVector2 coor) {
    int x = coor.x - _activeZone.xMin, z = coor.z - _activeZone.zMin;
    if (x < 0 || z < 0 || x >= _activeZone.width || z >= _activeZone.height) return nullptr;
    // Column after column, as forEachCell walks: with a height of 7, the cell at offsets x 2 and z
    // 3 has index 17.
    auto& info = _cells[static_cast<std::size_t>(x) * _activeZone.height + z];
    return info.active ? &info : nullptr;
}

const Dice* DiceController::find(int id) const {
    // The binary search needs ascending ids. New dice are appended with rising ids and removal
    // keeps the order, so the list must not be sorted otherwise.
    auto found = std::ranges::lower_bound(_activeDices, id, {}, &Dice::id);
    return found != _activeDices.end() && found->id == id ? &*found : nullptr;
}

const Dice* DiceController::getTakenDice(IntVector2 coor) const {
    auto* info = cell(coor);
    return info && info->isTaken() ? &_activeDices[info->dice] : nullptr;
}

bool DiceController::checkIfGridFree(IntVector2 coor) const {
    auto* info = cell(coor);
    return info && info->isFree();
}

bool DiceController::canAnyDiceRoll() const {
    return std::ranges::any_of(_activeDices, [&](const Dice& dice) {
        return !dice.isInSeal() && std::ranges::any_of(Direction::sides, [&](Direction side) {
            return checkIfGridFree(dice.coordinate + side.vector());
        });
    });
}

std::optional<Element::Type> DiceController::topElement(IntVector2 coor) const {
    auto* info = cell(coor);
    if (!info || info->isFree()) return {};
    if (info->isTaken()) return _activeDices[info->dice].diceTopFaceElementType();
    return info->faceElementDict[info->orientation.up].type;
}

std::vector<Dice> DiceController::removeDices(std::span<const int> ids) {
    std::vector<Dice> removed;
    for (int id : ids)
        if (auto* dice = find(id)) {
            removed.push_back(*dice);
            cell(dice->coordinate)->Free();
        }
    std::erase_if(_activeDices, [&](const Dice& dice) { return std::ranges::find(ids, dice.id) != ids.end(); });
    // Erasing moves later dice forward: if index 1 of four goes, 2 and 3 become 1 and 2. Their
    // cells must learn this before repairBlocks, which follows these indices.
    for (int i = 0; i < std::ssize(_activeDices); ++i) cell(_activeDices[i].coordinate)->dice = i;
    repairBlocks();
    return removed;
}

// --- Moves and blocks

bool DiceController::moveDice(int id, Direction direction) {
    auto* dice = const_cast<Dice*>(find(id));
    if (!dice || dice->isInSeal() || !checkIfGridFree(dice->coordinate + direction.vector())) return false;
    auto* from = cell(dice->coordinate);
    // Read before Free(), which resets the cell's index to -1.
    int index = from->dice;
    from->Free();
    dice->coordinate = dice->coordinate + direction.vector();
    dice->orientation = dice->orientation.rolled(direction);
    cell(dice->coordinate)->Taken(index);
    remark(id);
    return true;
}

bool DiceController::canJoinBlock(const Dice& dice) const {
    auto top = dice.diceTopFaceElementType();
    return !dice.isInSeal() && top != Element::Chest &&
           !_inGameData.globalSkillEffectData.isDiceComboSealed(top, dice.getNumOfElementOfDice());
}

// Grows the block breadth-first, with the vector as result and queue at once; it stays empty if
// the first die can't join any. Neighbours are looked up in the cells, so dices may differ from
// the list in faces but must keep its order and coordinates.
std::vector<int> DiceController::checkBlock(int first, std::span<const Dice> dices) const {
    std::vector<int> block;
    if (!canJoinBlock(dices[first])) return block;
    auto top = dices[first].diceTopFaceElementType();
    block.reserve(dices.size());
    block.push_back(first);
    for (std::size_t i = 0; i < block.size(); ++i)
        for (Direction side : Direction::sides) {
            auto* info = cell(dices[block[i]].coordinate + side.vector());
            if (!info || !info->isTaken() || std::ranges::find(block, info->dice) != block.end()) continue;
            auto& neighbour = dices[info->dice];
            if (neighbour.diceTopFaceElementType() == top && canJoinBlock(neighbour)) block.push_back(info->dice);
        }
    return block;
}

void DiceController::remark(int id) {
    if (auto* dice = find(id)) markBlock(cell(dice->coordinate)->dice);
    repairBlocks();
}

// A new number for the die's block; without one the die stands.
void DiceController::markBlock(int index) {
    _activeDices[index].blockId = 0;
    auto block = checkBlock(index);
    if (std::ssize(block) < ComboBlock::blockSizeThreshold) return;
    ++_blockIdCounter;
    for (int dice : block) _activeDices[dice].blockId = _blockIdCounter;
}

// After changes around marked dice: each is in a whole block of its own number, or stands. Like all marking, this goes
// by the order of the dice, which a saved board keeps.
void DiceController::repairBlocks() {
    // Here whole marks the dice already settled in this pass, and numbers holds the block numbers
    // given out in it. If block 5 falls into two parts that are both large enough, the first keeps
    // 5; the second finds it used and gets the counter's next number.
    std::vector<bool> whole(_activeDices.size());
    std::vector<int> numbers;
    for (int i = 0; i < std::ssize(_activeDices); ++i) {
        int& number = _activeDices[i].blockId;
        if (whole[i] || number == 0) continue;
        auto block = checkBlock(i);
        if (std::ssize(block) < ComboBlock::blockSizeThreshold) {
            number = 0;
            continue;
        }
        // Of a block that has become two, each half counts for itself: with one number two threes would be a full
        // strike.
        bool split = std::ranges::find(numbers, number) != numbers.end();
        numbers.push_back(split ? ++_blockIdCounter : number);
        for (int dice : block) {
            _activeDices[dice].blockId = numbers.back();
            whole[dice] = true;
        }
    }
}

// If three dice make a block and the counter is at 0, blocks of dice 0, 2, 5 and 1, 3, 4 use up
// the numbers 1 to 6: the first ends with 6, the second with 5.
void DiceController::checkIfCreatedAnyBlocks() {
    // Each die marks its block anew, so the block whose last die came later clears first.
    for (int i = 0; i < std::ssize(_activeDices); ++i) markBlock(i);
}

std::vector<int> DiceController::stillShaking(std::span<const Dice> changed) const {
    std::vector<int> ids;
    std::vector<bool> whole(changed.size());
    for (int i = 0; i < std::ssize(changed); ++i) {
        bool marked = changed[i].blockId > 0;
        if (marked && !whole[i])
            if (auto block = checkBlock(i, changed); std::ssize(block) >= ComboBlock::blockSizeThreshold)
                for (int dice : block) whole[dice] = true;
        // A die without a number isn't reported even if the changes would put it into a block; a
        // chest on the key cell needs no number.
        if ((marked && whole[i]) || isOnKey(changed[i])) ids.push_back(changed[i].id);
    }
    return ids;
}

std::vector<std::vector<int>> DiceController::getComboList() const {
    std::vector<std::vector<int>> groups;
    std::map<int, std::vector<int>, std::greater<>> blocks;
    for (auto& dice : _activeDices)
        if (isOnKey(dice))
            groups.push_back({dice.id});
        else if (dice.blockId > 0)
            blocks[dice.blockId].push_back(dice.id);
    for (auto& [number, block] : blocks) groups.push_back(std::move(block));
    return groups;
}
