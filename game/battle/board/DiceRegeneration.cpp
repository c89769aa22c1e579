#include "game/battle/board/DiceController.h"
#include "game/core/WeightPicker.h"

#include <algorithm>
#include <bit>

// How dice come onto the board. A new die is first planned on its cell, then spawned. The combo quota is what makes
// the chains of a turn: as long as it lasts, new dice may touch their like; afterwards they never do.
namespace {
using Type = Element::Type;

// Elements as a set of bits
constexpr unsigned bit(Type type) {
    return 1u << static_cast<int>(type);
}
constexpr unsigned normal = bit(Element::Fire) | bit(Element::Water) | bit(Element::Wood) | bit(Element::Thunder);

Type pickFrom(unsigned elements, Random& random) {
    for (int skip = random.below(std::popcount(elements)); skip > 0; --skip) elements &= elements - 1;
    return static_cast<Type>(std::countr_zero(elements));
}

// What a die of two elements never carries beside its top
constexpr Type partner(Type top) {
    switch (top) {
    case Element::Fire: return Element::Thunder;
    case Element::Thunder: return Element::Fire;
    case Element::Water: return Element::Wood;
    default: return Element::Water;
    }
}

// Draws the elements of new dice, by weights that skills may move. If nothing is left of them, hearts come.
WeightPicker<Type> elementDraw(const InGameGlobalSkillEffectData& effects) {
    constexpr std::pair<Type, int> weights[]{
        {Element::Fire, 9}, {Element::Wood, 9}, {Element::Water, 9}, {Element::Thunder, 9}, {Element::Heart, 4}};
    WeightPicker<Type> draw;
    for (auto& [type, weight] : weights) draw.Add(std::max(0, weight + effects.getElementRegenPoolFix(type)), type);
    return draw;
}

// Free cells with the elements that touch no like there
struct Candidate {
    IntVector2 cell;
    unsigned elements;
};

// One of the cells that take any of the elements, all equally likely; none if there is none
const Candidate* pickCell(const std::vector<Candidate>& candidates, unsigned elements, Random& random) {
    auto fits = [&](const Candidate& candidate) { return (candidate.elements & elements) != 0; };
    auto count = static_cast<int>(std::ranges::count_if(candidates, fits));
    if (count == 0) return nullptr;
    int skip = random.below(count);
    return &*std::ranges::find_if(candidates, [&](auto& candidate) { return fits(candidate) && skip-- == 0; });
}

// How many dice with two and with three elements may still come
struct MultiElementLimits {
    int two, three;

    void count(int elements) {
        two -= elements == 2;
        three -= elements == 3;
    }
    DiceFaces facesFor(Type top, Random& random) {
        if (!(bit(top) & normal)) return DiceFaces(top);
        if (three > 0) {
            --three;
            Type front = pickFrom(normal & ~bit(top), random);
            return {top, front, pickFrom(normal & ~bit(top) & ~bit(front), random)};
        }
        if (two > 0) {
            --two;
            Type side = pickFrom(normal & ~bit(top) & ~bit(partner(top)), random);
            return {top, side, side};
        }
        return DiceFaces(top);
    }
};
} // namespace

void DiceController::generateGridInfoMap(int comboQuota) {
    auto& random = _inGameData.random;
    int needed = _settings.max_ActiveDices_Count - static_cast<int>(_activeDices.size());
    MultiElementLimits limits{_settings.two_ElementDice_limit, _settings.three_ElementDice_limit};
    for (auto& dice : _activeDices) limits.count(dice.getNumOfElementOfDice());
    std::vector<Candidate> candidates;
    candidates.reserve(_cells.size());
    forEachCell([&](IntVector2 coor, GridInfo& info) {
        if (info.isReady()) {
            --needed;
            limits.count(info.elementCount);
        }
        if (!info.isFree()) return;
        unsigned elements = normal | bit(Element::Heart);
        if (_chestExist && coor != _keyCoor) elements |= bit(Element::Chest);
        for (Direction side : Direction::sides)
            if (auto top = topElement(coor + side.vector())) elements &= ~bit(*top);
        if (elements) candidates.push_back({coor, elements});
    });

    auto elements = elementDraw(_inGameData.globalSkillEffectData);
    for (int placements = std::min(needed, static_cast<int>(candidates.size())); placements > 0; --placements) {
        Type top = Element::Chest; // an owed one comes first and waits for the next time if it fits nowhere
        const Candidate* place = _chestExist ? pickCell(candidates, bit(top), random) : nullptr;
        if (place) {
            _chestExist = false;
        } else {
            top = elements.GetRandomElement(random);
            place = pickCell(candidates, comboQuota > 0 ? ~0u : bit(top), random);
            if (!place) continue;
            if (comboQuota <= 0 && top != Element::Heart) top = pickFrom(place->elements & normal, random);
        }
        --comboQuota;
        IntVector2 coor = place->cell;
        DiceFaces faces = limits.facesFor(top, random);
        auto seal = std::ranges::find_if(_inGameData.trapTriggeredEffectList, [&](auto& effect) {
            return effect.type == TrapType::DiceSeal && effect.diceCoor == coor;
        });
        int elementCount = faces.getNumOfElementOfDice();
        // A seal outlasts its die: the next one on the cell is frozen as well.
        if (seal != _inGameData.trapTriggeredEffectList.end() && top != Element::Chest)
            seal->originalElement = std::exchange(faces, DiceFaces(Element::Ice));
        cell(coor)->Ready(faces, DiceOrientation().turned(random.below(4)));
        cell(coor)->elementCount = elementCount;
        for (auto& candidate : candidates) {
            if (candidate.cell == coor) candidate.elements = 0;
            if (Direction::between(coor, candidate.cell) != Direction()) candidate.elements &= ~bit(top);
        }
        std::erase_if(candidates, [](auto& candidate) { return candidate.elements == 0; });
    }
}

// Lands a die on every planned cell, one after the other. Each marks the block that it completes.
std::vector<int> DiceController::spawnPlannedDices(bool markBlocks) {
    std::vector<int> spawned;
    forEachCell([&](IntVector2 coor, GridInfo& info) {
        if (!info.isReady()) return;
        spawned.push_back(land(coor, info));
        if (markBlocks) markBlock(info.dice);
    });
    return spawned;
}

int DiceController::land(IntVector2 coor, GridInfo& planned) {
    int index = static_cast<int>(_activeDices.size());
    _activeDices.push_back({++_lastId, coor, planned.faceElementDict, planned.orientation, planned.elementCount});
    planned.Taken(index);
    return _lastId;
}

std::vector<int> DiceController::spawnDices(int comboQuota) {
    generateGridInfoMap(comboQuota);
    return spawnPlannedDices(true);
}

std::vector<int> DiceController::spawnInitialDices(const SavedBoard& savedBoard, bool chestExist, IntVector2 keyCoor,
                                                   bool isResumingGame,
                                                   const std::map<IntVector2, DicePreset>& presets) {
    _keyCoor = keyCoor;
    _chestExist = chestExist;
    std::vector<std::pair<IntVector2, GridInfo*>> planned;
    for (auto& [coor, saved] : savedBoard) {
        auto* info = cell(coor);
        if (!info || saved.state != Grid_State::Ready || !saved.faceElementDict) continue;
        auto orientation = saved.sv3 ? DiceOrientation::fromEuler(*saved.sv3) : DiceOrientation();
        info->Ready(*saved.faceElementDict, orientation);
        if (info->elementCount == 0) info->elementCount = saved.elementCount;
        planned.emplace_back(coor, info);
        if (saved.faceElementDict->up == Element::Chest) _chestExist = false;
    }

    if (isResumingGame && !planned.empty()) {
        std::vector<int> spawned;
        for (auto& [coor, info] : planned) spawned.push_back(land(coor, *info));
        return spawned;
    }
    if (_inGameData.currentTurn == 1 && !presets.empty()) {
        generatePresetDicesInfo(presets);
    } else {
        // A full board that goes on into a battle with a chest makes room for it.
        while (_chestExist && std::ssize(planned) >= std::max(1, _settings.max_ActiveDices_Count)) {
            auto dropped = planned.begin() + _inGameData.random.below(static_cast<int>(planned.size()));
            dropped->second->Free();
            planned.erase(dropped);
        }
        generateGridInfoMap(0);
    }
    return spawnPlannedDices(false);
}

void DiceController::generateTrapStageGridInfoMap(int map_id, int currentBattle) {
    constexpr int stageWithoutSeals = 3;
    generatePresetDicesInfo(trapStageDices(map_id, currentBattle), map_id != stageWithoutSeals);
}

void DiceController::generatePresetDicesInfo(const std::map<IntVector2, DicePreset>& presets, bool keepSeals) {
    forEachCell([](IntVector2, GridInfo& info) {
        if (info.isReady()) info.Free();
    });
    if (!keepSeals)
        std::erase_if(_inGameData.trapTriggeredEffectList,
                      [](auto& effect) { return effect.type == TrapType::DiceSeal; });
    for (auto& [coor, preset] : presets) {
        auto faces = presetFaces(preset);
        auto* info = cell(coor);
        bool chest = preset == DicePreset::Chest;
        if (!faces || !info || !info->isFree() || (chest && _inGameData.isChestOpened)) continue;
        info->Ready(*faces);
        if (chest) _chestExist = false;
    }
}

SavedBoard DiceController::getCurrentGridInfoDict(bool forNextRound) const {
    SavedBoard saved;
    saved.reserve(_cells.size());
    for (auto& dice : _activeDices)
        if (!forNextRound || dice.diceTopFaceElementType() != Element::Chest)
            saved[dice.coordinate] = {dice.orientation.toEuler(), dice.facesElement, Grid_State::Ready,
                                      dice.elementCount};
    const_cast<DiceController*>(this)->forEachCell([&](IntVector2 coor, const GridInfo&) { saved.emplace(coor, {}); });
    return saved;
}
