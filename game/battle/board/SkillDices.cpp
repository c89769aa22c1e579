/*
 * Skills work in two stages: idsOf gathers the ids of matching dice in cell order, and keepSome
 * draws the wanted number from them. The chosen dice then either get new faces through setFaces or
 * leave through removeDices. setFaces takes a die out of its block, so the callers that change
 * dice for good bring the blocks up to date afterwards. Traps use the same setFaces for one die at
 * a time. All chance comes from the game's own random source, so the number and order of draws
 * affect later results.
 */
#include "game/battle/board/DiceController.h"

#include <algorithm>

// What skills and traps do to dice that stand on the board.
namespace {
bool isSpecial(Element::Type top) {
    return top == Element::Ice || top == Element::BlackBlock;
}

// The flags matter only for dice of two or three elements; a die of one element always passes.
bool countAllowed(const Dice& dice, bool two, bool three) {
    int elements = dice.getNumOfElementOfDice();
    return (elements != 2 || two) && (elements != 3 || three);
}

// Without an element to look for, the number of elements must match exactly. With one, only dice
// made wholly of that element match, not those that merely show it on top.
bool matches(const Dice& dice, const DiceDestroy& destroy) {
    int elements = dice.getNumOfElementOfDice();
    if (!destroy.elementOrNumOfElement) return elements == destroy.numOfElementType;
    return elements == 1 && dice.diceTopFaceElementType() == destroy.elementToDestroy;
}

// So many of them by chance, in the order drawn; all for -1
void keepSome(std::vector<int>& ids, int count, Random& random) {
    if (count < 0 || count >= std::ssize(ids)) return;
    // A partial shuffle: to keep 2 of 5, place 0 swaps with one of places 0 to 4, then place 1
    // with one of 1 to 4, so no id is drawn twice.
    for (int i = 0; i < count; ++i) std::swap(ids[i], ids[i + random.below(static_cast<int>(ids.size()) - i)]);
    ids.resize(count);
}

DiceFaces randomFaces(int elementCount, Random& random) {
    Element first = Element::getRandomElement(random);
    const Element::Type taken[]{first.type, Element::getRandomElementExcepts(random, {&first.type, 1}).type};
    if (elementCount == 3) return {first, taken[1], Element::getRandomElementExcepts(random, taken)};
    // For two elements the die starts out wholly of the second, and the first replaces one of the
    // three faces by chance.
    DiceFaces faces{Element(taken[1])};
    Element* const places[]{&faces.up, &faces.front, &faces.right};
    *random.pick(places) = first;
    return faces;
}
} // namespace

template <class Matches> std::vector<int> DiceController::idsOf(Matches&& matching) const { // in the order of cells
    std::vector<int> ids;
    for (auto& info : _cells)
        if (info.isTaken() && matching(_activeDices[info.dice])) ids.push_back(_activeDices[info.dice].id);
    return ids;
}

std::vector<int> DiceController::activeSkill_changeDices(const DiceChange& change) {
    auto& random = _inGameData.random;
    auto allowed = [&](const Dice& dice) {
        return countAllowed(dice, change.fromTwoOfElementType, change.fromThreeOfElementType);
    };
    std::vector<int> ids;
    // Here the top face decides, so a die of several elements is found by what it shows, provided
    // its count is allowed.
    if (change.fromNumOfElementType == 1) {
        for (auto element : change.fromElementList) {
            auto found =
                idsOf([&](const Dice& dice) { return dice.diceTopFaceElementType() == element && allowed(dice); });
            ids.insert(ids.end(), found.begin(), found.end());
        }
    } else {
        // With no count given, any die but a chest will do. Otherwise the count must match and be
        // allowed too: asking for 2 while fromTwoOfElementType is off finds nothing.
        ids = idsOf([&](const Dice& dice) {
            bool any = change.fromNumOfElementType <= 0 && dice.diceTopFaceElementType() != Element::Chest;
            bool counted =
                change.fromNumOfElementType > 0 && dice.getNumOfElementOfDice() == change.fromNumOfElementType;
            return (any || counted) && allowed(dice);
        });
    }
    keepSome(ids, change.fromCount, random);
    // This follows the draw, so ice and black blocks use up places: if fromCount is 3 and one
    // drawn die is ice, two dice change.
    std::erase_if(ids, [&](int id) { return isSpecial(find(id)->diceTopFaceElementType()); });

    std::vector<int> counts{1};
    if (change.toTwoOfElementType) counts.push_back(2);
    if (change.toThreeOfElementType) counts.push_back(3);
    for (int id : ids) {
        // A target of 2 or more is fixed. Below that, chance picks among the allowed counts, so a
        // target of 1 with toTwoOfElementType on may still give two elements, and those ignore
        // toElementList.
        int count = change.toNumOfElementType >= 2 ? change.toNumOfElementType : random.pick(counts);
        if (count > 1)
            setFaces(id, randomFaces(count, random));
        else if (change.toNumOfElementType == 1)
            setFaces(id, DiceFaces(Element::getRandomElementContains(random, change.toElementList)));
        else
            setFaces(id, DiceFaces(Element::getRandomElement(random)));
    }
    repairBlocks();
    return ids;
}

// A negative count stands for no limit: with 5 dice found, -1 gives 5 and 3 gives 3.
int DiceController::activeSkill_getDestroyDicesCount(const DiceDestroy& destroy, bool two, bool three) const {
    auto found = idsOf([&](const Dice& dice) { return matches(dice, destroy) && countAllowed(dice, two, three); });
    int count = static_cast<int>(found.size());
    return destroy.count < 0 ? count : std::min(count, destroy.count);
}

std::vector<Dice> DiceController::activeSkill_destroyDices(const DiceDestroy& destroy) {
    auto ids = idsOf([&](const Dice& dice) { return matches(dice, destroy); });
    keepSome(ids, destroy.count, _inGameData.random);
    // One die always stays on the board.
    if (!ids.empty() && ids.size() == _activeDices.size())
        ids.erase(ids.begin() + _inGameData.random.below(std::max(1, static_cast<int>(ids.size()) - 1)));
    return removeDices(ids);
}

std::vector<Dice> DiceController::activeSkill_resetAllDices() {
    return removeDices(idsOf([](const Dice& dice) { return dice.diceTopFaceElementType() != Element::Chest; }));
}

bool DiceController::activSkillReady_checkDiceCount(std::span<const Element::Type> elementList, int count, bool two,
                                                    bool three) const {
    // One element must reach the count alone: two dice each of two listed elements don't satisfy a
    // count of 3.
    return std::ranges::any_of(elementList, [&](Element::Type element) {
        auto found = idsOf([&](const Dice& dice) {
            return dice.diceTopFaceElementType() == element && countAllowed(dice, two, three);
        });
        return std::ssize(found) >= count;
    });
}

void DiceController::setFaces(int id, const DiceFaces& faces) {
    auto* found = find(id);
    if (!found) return;
    auto& dice = _activeDices[cell(found->coordinate)->dice];
    dice.setFaces(faces);
    // Block 0 means that the die belongs to no block until the blocks are marked again.
    dice.blockId = 0;
}

void DiceController::trap_ChangeDiceElement(int id, Element::Type toElementType) {
    setFaces(id, DiceFaces(toElementType));
    remark(id);
}

// The old faces aren't kept here; the trap's effect remembers them and hands them to
// trap_releaseDice.
void DiceController::trap_DiceSeal(int id) {
    trap_ChangeDiceElement(id, Element::Ice);
}

void DiceController::trap_releaseDice(int id, const DiceFaces& originalElement) {
    setFaces(id, originalElement);
}
