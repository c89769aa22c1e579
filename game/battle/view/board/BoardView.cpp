/*
 * Turns a battle field's layout into tiles, signs and props, and keeps one DieView per die id in
 * _dice. build has to run first, since it stores the rules' objects and places the camera whose
 * rotation effects and props copy. After that each frame refits the camera, hands touches to the
 * input controller, whose diceRolled signal comes back as rolls of the views, and reads marks and
 * match from the rules. The routines play longer changes beside this loop, and look dice up by id
 * because views come and go while they wait.
 */
#include "game/battle/view/board/BoardView.h"

#include "engine/anim/ParticleSystem.h"
#include "engine/anim/Tween.h"
#include "engine/assets/Atlases.h"
#include "engine/input/Input.h"
#include "engine/scene/World.h"
#include "engine/ui/Sprite.h"
#include "game/battle/view/display/GUI_DiceSpeed.h"
#include "game/net/UIAtlasManager.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/SoundZManager.h"
#include "game/ui/UIRoot.h"

#include <cmath>
#include <numbers>

COMPONENT(BoardView)

namespace {
// Where the board lies on the canvas: its centre, and how wide one of its cells is there.
constexpr glm::vec2 boardOnCanvas(0, -481);
constexpr float unitsPerCell = 132.5f;
constexpr float fieldOfView = 26, slope = 55; // degrees, over the canvas' height; the slope is seen from the centre

// The clearing effects of a block by its element and size
int clearingEffect(Element::Type top, int size) {
    // Tested from the largest down, so that a block of 7 misses 10, meets 6 and gets grade 2: for
    // water that is effect 118. Below 4, also with destroy's default of 0, it is grade 0.
    int grade = size >= 10 ? 3 : size >= 6 ? 2 : size >= 4 ? 1 : 0;
    constexpr int none = -1;
    switch (top) {
    case Element::Fire: return std::array{0, 112, 117, 122}[grade];
    case Element::Water: return std::array{1, 113, 118, 123}[grade];
    case Element::Wood: return std::array{2, 114, 119, 124}[grade];
    case Element::Thunder: return std::array{3, 115, 120, 125}[grade];
    case Element::Heart: return std::array{28, 116, 121, 126}[grade];
    default: return none;
    }
}

// Effect numbers of a trap: lies is played when the field is built, strikes when it hits, leaves
// when a strike has relieve set. The offset is added by strike alone, not to the sign of the lying
// trap.
struct TrapEffects {
    int lies, strikes, leaves;
    glm::vec3 at;
    const char* ground = nullptr; // the colour of its cell
};
// Indexed with the number of the trap type, so the entries must stay in that order, and a type
// above 5 would read past the end. Entry 0 has no ground colour, which leaves its cell unmarked.
constexpr TrapEffects trapEffects[] = {{},
                                       {251, 252, 253, {-0.106f, 0, 0}, "#e0604a"},
                                       {254, 255, 256, {-0.059f, 0, 0}, "#7cc6ea"},
                                       {257, 258, 258, {0, 0, 0}, "#f08abb"},
                                       {260, 261, 261, {0, 0, 0}, "#5d5680"},
                                       {262, 263, 263, {-0.058f, 0, 0}, "#9450d8"}};
} // namespace

Object& BoardView::child(const char* name, int layer) {
    Object& made = object().addChild(name);
    made.layer = layer;
    return made;
}

// The order counts: the camera needs _board for the centre, and buildField and buildDecorations
// need the camera and _effects, since signs and props take over its rotation. Dice already on the
// board appear at once, without falling.
void BoardView::build(std::shared_ptr<const BattleField> field, DiceController& board, const TrapController& traps,
                      InputController& input, IntVector2 keyCoor) {
    _field = std::move(field);
    _board = &board;
    _traps = &traps;
    _input = &input;
    _keyCoor = keyCoor;
    int layer = static_cast<int>(RenderLayer::Dice);
    _tileRoot = &child("Grids", layer);
    _diceRoot = &child("Dice", layer);
    _effects = &child("Effects", layer);
    _effects->add<Panel>().setDepth(10);
    _camera = &object().addChild("Board Camera").add<Camera>();
    placeCamera();
    buildField();
    buildDecorations();

    _mark = &PoolHelper::Spawn<DragMark>(PoolType::InGame, "Indicator", _effects);
    _match = PoolHelper::QuickSpawn(PoolType::FX, "Template_GFX_0196", _effects);
    if (_match) _match->setActive(false);

    input.diceRolled.add(this, [this](const Dice& dice, Direction direction) {
        if (auto found = _dice.find(dice.id); found != _dice.end()) found->second->roll(direction);
        SoundZManager::PlayWithVaryPitch("#sfx_041");
    });
    for (auto& dice : board.activeDices()) spawn(dice);
    callEachFrame();
}

void BoardView::onDestroyed() {
    for (auto& [id, die] : _dice)
        if (die) die->object().destroy();
}

// Cells have their middle on whole numbers, hence the width less one: xMin 0 and width 6 give 2.5,
// the edge between cells 2 and 3.
glm::vec3 BoardView::centre() const {
    auto& zone = _board->activeZone();
    return {static_cast<float>(zone.xMin) + static_cast<float>(zone.width - 1) / 2, 0,
            static_cast<float>(zone.zMin) + static_cast<float>(zone.height - 1) / 2};
}

// The camera looks so far above the board that the board's centre comes to lie where the canvas has room for it.
void BoardView::placeCamera() {
    _camera->orthographic = _camera->fitsCanvas = false;
    _camera->nearPlane = 1;
    _camera->farPlane = 200;
    _camera->depth = -5;
    _camera->layers = 1u << static_cast<int>(RenderLayer::Dice) | 1u << static_cast<int>(RenderLayer::Indicator);
    fitCamera();
    float halfView = std::tan(glm::radians(fieldOfView / 2));
    // The angle between the view's axis and the board's centre, which lies 481 units below the
    // canvas' middle. The camera is pitched less steeply by this much, so that the ray to the
    // centre itself keeps the slope of 55 degrees.
    float below = std::atan(-boardOnCanvas.y / (canvasSize.y / 2) * halfView);
    // At this depth the view is canvasSize.y / unitsPerCell cells high, so that one cell fills
    // 132.5 canvas units. The constant angle counts here, not the one fitCamera has set, or the
    // camera would stand elsewhere on each shape of screen.
    float distance = canvasSize.y / 2 / halfView / unitsPerCell; // along the view's axis
    float look = glm::radians(slope);
    glm::vec3 ray(0, -std::sin(look), std::cos(look)); // from the camera to the board's centre
    // The distance is measured along the axis; the slanted way to the centre is longer by 1 /
    // cos(below).
    _camera->object().setPosition(centre() - ray * distance / std::cos(below));
    _camera->object().setRotation(glm::angleAxis(look - below, glm::vec3(1, 0, 0)));
}

// Where more than the canvas shows, the board keeps its size on it.
void BoardView::fitCamera() {
    float seen = visibleCanvas(world().service<Screen>()).size().y / canvasSize.y;
    // The tangent of half the angle grows with the height shown, not the angle itself: if 1.2
    // times the canvas' height is seen, 26 degrees become about 31.
    _camera->fieldOfView = 2 * glm::degrees(std::atan(std::tan(glm::radians(fieldOfView / 2)) * seen));
}

void BoardView::buildField() {
    auto& layout = _field->layout;
    if (layout.zoneData.empty()) return;
    constexpr float ground = -0.5f; // on which the dice stand
    constexpr float darker = 0.93f; // every other tile, so that ways are easily counted
    Object& board = _tileRoot->addChild("Board");
    board.setPosition({0, ground, 0});
    for (auto& tile : layout.zoneData)
        if (auto* mesh = buildTile(board, tile)) {
            _tiles[{tile.x, tile.z}] = mesh;
            if ((tile.x + tile.z) % 2 == 0) mesh->tint = {darker, darker, darker, 1};
        }
    // Walls hang from the edges in front and at the right, with their third row level with the layer's origin.
    auto &first = layout.zoneData.front(), &last = layout.zoneData.back();
    // The tilt by -90 degrees acts first and turns a tile's z into its height. With z = 2 it is
    // centred at -3 + 2 = -1, and its upper edge, half a cell higher, meets the ground at -0.5.
    // The turn then swings the wall to its side.
    auto wall = [&](const char* name, const std::vector<GridData>& tiles, glm::vec3 place, float turn) {
        Object& layer = _tileRoot->addChild(name);
        layer.setPosition(place);
        layer.setRotation(glm::angleAxis(glm::radians(turn), glm::vec3(0, 1, 0)) *
                          glm::angleAxis(glm::radians(-90.f), glm::vec3(1, 0, 0)));
        for (auto& tile : tiles) buildTile(layer, tile);
    };
    wall("Grids_XY", layout.layer0XYData, {first.x, ground - 2.5f, static_cast<float>(first.z) - 0.5f}, 0);
    wall("Grids_YZ", layout.layer0YZdata, {static_cast<float>(last.x) + 0.5f, ground - 2.5f, first.z}, -90);

    for (auto& cell : layout.zoneData) {
        constexpr float beside = 0.44f; // signs lie side by side, that of the key cell first
        glm::vec3 place = placeOf({cell.x, cell.z});
        // The key's sign takes the middle of its cell, so the first trap sign there moves 0.44 to
        // the right and a second one 0.88.
        if (IntVector2(cell.x, cell.z) == _keyCoor) place.x += beside;
        for (int id : cell.trapIDList) { // all of them show, though only the last one acts
            auto trap = std::ranges::find(_field->zoneTrapList, id, &ZoneTrap::zone_trap_id);
            if (trap == _field->zoneTrapList.end()) continue;
            auto& look = trapEffects[static_cast<int>(trap->trap_type)];
            playEffect(look.lies, place);
            place.x += beside;
            if (look.ground) markTile({cell.x, cell.z}, look.ground);
        }
    }
    if (_keyCoor != IntVector2(-1, -1)) { // golden also where a trap lies
        // Kept after the traps have painted their cells, so that keyOpened brings back a trap's
        // colour where one lies under the key.
        if (auto tile = _tiles.find(_keyCoor); tile != _tiles.end()) _keyGround = tile->second->materials[0];
        markTile(_keyCoor, "#ffd14d", 0.4f);
        _keySign = showEffect(933, placeOf(_keyCoor));
    }
}

Mesh* BoardView::buildTile(Object& layer, const GridData& tile) {
    static const auto slab = Shape::tile(0.485f, 0.3f);
    auto data = std::ranges::find(_field->tiles, tile.tileId, &TileData::tile_id);
    if (data == _field->tiles.end()) return nullptr;
    Object& object = layer.addChild("Tile");
    object.setPosition({tile.x, 0, tile.z});
    object.setRotation(glm::angleAxis(glm::radians(static_cast<float>(tile.rotation)), glm::vec3(0, 1, 0)));
    auto& mesh = object.add<Mesh>();
    mesh.shape = slab;
    auto atlas = world().service<Atlases>().find("dice");
    if (!atlas) return &mesh;
    mesh.texture = atlas->texture;
    if (auto* picture = atlas->find(data->asset_key))
        for (auto& face : mesh.materials) face.uv = atlas->uvOf(*picture);
    return &mesh;
}

// A cell where something waits has a colour in place of its picture, which shows under dice too.
void BoardView::markTile(IntVector2 cell, std::string_view colour, float glow) {
    // Cells without a tile are ignored. Only the first material is replaced, which is also the one
    // keyOpened restores.
    auto tile = _tiles.find(cell);
    if (tile == _tiles.end()) return;
    auto atlas = world().service<Atlases>().find("dice");
    auto* surface = atlas ? atlas->find("tile") : nullptr;
    tile->second->materials[0] = {*Colour::fromText(colour), surface ? atlas->uvOf(*surface) : Rect()};
    tile->second->glow = glow;
}

// Props face the camera; those in front cover those behind.
void BoardView::buildDecorations() {
    constexpr float pictureScale = 3;
    for (auto& tile : _field->layout.zoneData) {
        auto data = std::ranges::find(_field->decorations, tile.decoId, &DecorationData::decoration_id);
        if (tile.decoId < 1 || data == _field->decorations.end()) continue;
        glm::vec3 place = placeOf({tile.x, tile.z});
        Object& foot = _effects->addChild("Decoration");
        foot.setPosition(place + glm::vec3(0, -0.5f, 0.2f)); // behind the die on the next tile
        foot.setRotation(_camera->object().rotation());
        foot.setScale(1 / unitsPerCell);
        auto& picture = foot.addChild("Picture").add<Sprite>();
        picture.object().setPosition({data->centerX, data->centerY, 0});
        picture.setPivot({0.5f, 0});
        picture.setSize(pictureScale * glm::vec2(data->width, data->height));
        picture.setMirrored(tile.scaleX == -1);
        // A place further up the view is further away and gets a lower depth: -40 at viewport
        // height 0.4, -55 at 0.55, so the nearer prop is drawn over it.
        picture.setDepth(-static_cast<int>(std::lrint(_camera->worldToViewport(place).y * 100)));
        picture.object().setActive(UIAtlasManager::SetSprite(fmt::format("#{}-props", data->asset_key), picture));
    }
}

void BoardView::keyOpened() {
    auto tile = _tiles.find(_keyCoor);
    if (tile == _tiles.end()) return;
    tile->second->materials[0] = _keyGround;
    tile->second->glow = 0;
    if (_keySign) PoolHelper::QuickDespawn(PoolType::FX, _keySign);
    // No key cell any more: a later call finds no tile at this place and leaves the sign alone.
    _keyCoor = {-1, -1};
}

DieView& BoardView::spawn(const Dice& dice) {
    auto& die = _diceRoot->addChild("Die " + std::to_string(dice.id)).add<DieView>();
    die.init(dice);
    _dice[dice.id] = &die;
    return die;
}

void BoardView::remove(int id) {
    auto found = _dice.find(id);
    if (found == _dice.end()) return;
    if (found->second) found->second->object().destroy();
    _dice.erase(found);
}

Object* BoardView::showEffect(int number, glm::vec3 place) {
    Object* effect = PoolHelper::QuickSpawn(PoolType::FX, fmt::format("Template_GFX_{:04}", number), _effects);
    if (!effect) return nullptr;
    effect->setWorldPosition(place);
    effect->setWorldRotation(_camera->object().worldRotation());
    return effect;
}

// Returns the longest duration among the particle systems, or 0 if there is no effect. An effect
// with even one looping system stays in place; the others go back to the pool when their last
// particles have died.
float BoardView::playEffect(int number, glm::vec3 place) {
    Object* effect = number < 0 ? nullptr : showEffect(number, place);
    if (!effect) return 0;
    float length = 0;
    bool loops = false;
    for (auto* particles : effect->componentsBelow<ParticleSystem>()) {
        length = std::max(length, particles->duration());
        loops |= particles->loops();
    }
    if (!loops) {
        // The effect is a parameter, not a capture: the routine outlives this lambda, and a
        // capture would die with it, while a parameter is kept in the routine's own frame.
        auto leave = [](Ref<Object> effect) -> Routine {
            co_await until([effect] {
                if (!effect) return true;
                for (auto* particles : effect->componentsBelow<ParticleSystem>())
                    if (particles->alive()) return false;
                return true;
            });
            if (effect) PoolHelper::QuickDespawn(PoolType::FX, effect);
        };
        start(leave(effect));
    }
    return length;
}

// --- The finger

void BoardView::onFrame() {
    if (!_board || !_input) return;
    fitCamera();
    followTouches();
    followRules();
}

void BoardView::followTouches() {
    constexpr float touchHeight = 0.2f; // the finger means the dice, not the ground under them
    for (auto& touch : world().service<Input>().touches()) {
        if (touch.pressed || (_touching && touch.id != _finger)) continue;
        auto point = _camera->ray(touch.position).onPlaneY(touchHeight);
        if (touch.phase == Touch::Phase::Began && point) {
            // Such a touch is not handed to the input. Rounding finds its cell, as 2.6 lies in
            // cell 3.
            if (!_touchable || glm::length(_camera->lensCentre) > 30) { // still on its way back, and not just shaken
                if (_board->isOnBoard(
                        {static_cast<int>(std::lround(point->x)), static_cast<int>(std::lround(point->z))}))
                    touchedFromAfar();
                break;
            }
            _touching = _input->startTouching({point->x, point->z});
            _finger = touch.id;
            if (_touching) break;
        } else if (_touching) {
            // The last position is passed on before the touch stops, so a quick lift still counts
            // its final move.
            if (point) _input->touchMoving({point->x, point->z});
            if (touch.phase == Touch::Phase::Ended || touch.phase == Touch::Phase::Canceled) {
                _input->stopTouching();
                _touching = false;
            }
            break; // only the first finger on the board counts, and none that merely holds the phone
        }
    }
    // Should the controller have ended the touch itself, the next finger would otherwise be
    // ignored as a second one.
    if (!_input->touching()) _touching = false;
    if (!_mark) return;
    if (!_input->touching()) return _mark->hide();
    _mark->object().setWorldPosition(placeOf(_input->indicator().coordinate) + glm::vec3(0, 0.55f, 0));
    _mark->object().setWorldRotation(glm::angleAxis(glm::radians(90.f), glm::vec3(1, 0, 0)));
    _mark->show(_board->find(_input->indicator().catchingDice));
}

void BoardView::followRules() {
    // A beat lasts 0.5 seconds with the whole turn left, 0.3 at half and 0.1 at the end. _beat is
    // a phase from 0 to 1 that adds up frame by frame, so the pulse doesn't jump when the tempo
    // changes.
    float beat = 0.1f + 0.4f * timeLeft; // seconds
    _beat = std::fmod(_beat + static_cast<float>(world().clock.frameTime()) / beat, 1.f);
    auto shaking = _traps->shakingDice();
    for (auto& [id, die] : _dice) {
        die->pulse = std::sin(_beat * 2 * std::numbers::pi_v<float>);
        // The list has to be sorted by id for the binary search. A die the rules no longer have
        // keeps its last mark here.
        if (_board->find(id)) die->setMarked(std::ranges::binary_search(shaking, id));
    }
    auto* match = _board->find(_input->match());
    if (!_match) return;
    _match->setActive(match);
    if (!match) return;
    _match->setWorldPosition(placeOf(match->coordinate) + glm::vec3(0, 0.55f, 0));
    _match->setWorldRotation(_camera->object().worldRotation());
}

// --- What happened

Routine BoardView::rest() {
    co_await until([this] { return std::ranges::all_of(_dice, [](auto& entry) { return entry.second->resting(); }); });
}

// The ids are copied into the routine, as a reference could dangle after the first wait. The rules
// must hold these dice already; those gone again before their turn are skipped.
Routine BoardView::fall(std::vector<int> ids, bool initial) {
    if (ids.empty()) co_return;
    constexpr float startHeight = 20;
    float fallTime = world().service<DiceFall>().seconds;
    float pause = initial ? 0.02f : 0.01f;
    // sink writes the height of every die in each step, so it must be finished before new dice
    // fall, or it would overwrite their heights.
    if (_sunk > 0) co_await sink(false);
    for (int id : ids) {
        auto* dice = _board->find(id);
        if (!dice) continue;
        auto& die = spawn(*dice);
        die.height = startHeight;
        Ref<DieView> ref = &die;
        change<float>([ref] { return ref->height; }, [ref](float height) { ref->height = height; }, 0, fallTime)
            .ease(Ease::InCubic)
            .target(die.object())
            .onEnd([ref] { // lands with a little squeeze
                SoundZManager::PlayWithVaryPitch("#sfx_041");
                change<float>([ref] { return ref->size; }, [ref](float size) { ref->size = size; }, 1.12f, 0.05f)
                    .target(ref->object())
                    .loops(2, Loop::BackAndForth);
            });
        co_await seconds(pause);
    }
    // The pauses above only stagger the starts; this covers the last die's fall and its squeeze of
    // twice 0.05 seconds.
    co_await seconds(fallTime + 0.1f);
}

Routine BoardView::change(std::vector<int> ids) {
    float length = 0;
    for (int id : ids)
        if (auto* dice = _board->find(id)) length = playEffect(29, placeOf(dice->coordinate));
    co_await seconds(length / 2); // they change where it is brightest
    // Looked up anew, since dice may have left the board or the view during the wait.
    for (int id : ids)
        if (auto found = _dice.find(id); found != _dice.end())
            if (auto* dice = _board->find(id)) found->second->setLook(*dice);
    co_await seconds(length / 2);
}

Routine BoardView::destroy(std::vector<Dice> dice, int blockSize) {
    float length = 0;
    if (_sunk > 0) co_await sink(false); // a skill in the middle of a fight
    for (auto& gone : dice) {
        length = std::max(
            length, playEffect(clearingEffect(gone.diceTopFaceElementType(), blockSize), placeOf(gone.coordinate)));
        remove(gone.id);
    }
    co_await seconds(length);
}

Routine BoardView::openChest(Dice chest) {
    auto found = _dice.find(chest.id);
    if (found == _dice.end()) co_return;
    Ref<DieView> die = found->second;
    // followRules leaves a die alone that is no longer in the rules, so its mark would stay on the
    // open chest.
    die->setMarked(false);
    co_await ::change<float>([die] { return die->height; }, [die](float height) { die->height = height; }, 1, 0.5f)
        .ease(Ease::OutCubic)
        .target(die->object());
    SoundZManager::Play("#sfx_024");
    playEffect(70, placeOf(chest.coordinate) + glm::vec3(0, 1, 0));
    co_await die->openLid(true, 0.5f);
    keyOpened();
}

Routine BoardView::closeChest(Dice chest) {
    if (auto found = _dice.find(chest.id); found != _dice.end()) {
        Ref<DieView> die = found->second;
        co_await die->openLid(false, 0.2f);
        co_await ::change<float>([die] { return die->size; }, [die](float size) { die->size = size; }, 0, 0.3f)
            .ease(Ease::InBack)
            .target(die->object());
    }
    remove(chest.id);
}

Routine BoardView::strike(TrapStrike strike) {
    auto& effects = trapEffects[static_cast<int>(strike.type)];
    int effect = strike.relieve ? effects.leaves : effects.strikes;
    float length = 0;
    auto show = [&](IntVector2 cell) { length = std::max(length, playEffect(effect, placeOf(cell) + effects.at)); };
    for (auto& gone : strike.destroyed) show(gone.coordinate);
    for (int id : strike.changed)
        if (auto* dice = _board->find(id)) {
            show(dice->coordinate);
            if (auto found = _dice.find(id); found != _dice.end()) found->second->setLook(*dice);
        }
    for (auto cell : strike.newlyPoison) show(cell);
    co_await seconds(length);
    // The size is read before the list is moved away. destroy is started, not awaited, so this
    // routine ends while the dice burst.
    if (int size = static_cast<int>(strike.destroyed.size())) // burnt, they burst
        start(destroy(std::move(strike.destroyed), size));
}

Routine BoardView::sink(bool down, float duration) {
    float to = down ? 1 : 0;
    constexpr float depth = 0.8f;
    // _sunk alone isn't enough: a die spawned while the board is down has height 0, and sinking
    // again brings it to -0.8 too. Exact comparison works because the heights are set by the same
    // product.
    if (_sunk == to && std::ranges::all_of(_dice, [=](auto& die) { return die.second->height == -depth * to; }))
        co_return;
    co_await ::change<float>([this] { return _sunk; },
                             [this](float sunk) {
                                 _sunk = sunk;
                                 for (auto& [id, die] : _dice) {
                                     die->setDim(sunk);
                                     die->height = -depth * sunk;
                                 }
                             },
                             to, duration)
        .target(object());
}
