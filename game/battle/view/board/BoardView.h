#pragma once
#include "engine/draw/Camera.h"
#include "engine/ui/Panel.h"
#include "game/battle/board/InputController.h"
#include "game/battle/board/Zone.h"
#include "game/battle/view/board/DieView.h"
#include "game/battle/view/board/DragMark.h"

#include <map>

// The board on the screen: tiles, traps, dice and the mark under the finger. It looks at the board's rules and catches
// up with them; what it is asked to show has happened there already.
class BoardView : public Component {
public:
    void build(std::shared_ptr<const BattleField> field, DiceController& board, const TrapController& traps,
               InputController& input, IntVector2 keyCoor);
    void setTouchable(bool touchable) { _touchable = touchable; } // off while the camera looks elsewhere
    Signal<> touchedFromAfar;                                     // a cell, while it looks elsewhere
    void keyOpened();                                             // the key cell is an ordinary one again

    // --- What the battle asks to be shown
    Routine rest(); // all dice have caught up
    Routine fall(std::vector<int> ids, bool initial);
    Routine change(std::vector<int> ids);
    Routine destroy(std::vector<Dice> dice, int blockSize = 0); // blocks leave the more brightly, the larger they are
    Routine openChest(Dice chest);
    Routine closeChest(Dice chest); // it goes
    Routine strike(TrapStrike strike);
    Routine sink(bool down, float duration = 0.3f); // out of the way while others fight

    float timeLeft = 1; // the share of the turn's time; marked dice pulse faster as it runs out

    glm::vec3 placeOf(IntVector2 cell) const { return {cell.x, 0, cell.z}; } // in the world
    glm::vec3 centre() const;
    Camera& camera() const { return *_camera; }
    // An effect that belongs to a place of the board, seen from the front. Its length in seconds.
    float playEffect(int number, glm::vec3 place);

protected:
    void onDestroyed() override;
    void onFrame() override;

private:
    void buildField();
    Mesh* buildTile(Object& layer, const GridData& tile); // none for one without a look
    void markTile(IntVector2 cell, std::string_view colour, float glow = 0);
    void buildDecorations();
    void placeCamera();
    void fitCamera();
    void followTouches();
    void followRules();
    DieView& spawn(const Dice& dice);
    void remove(int id);
    Object* showEffect(int number, glm::vec3 place);
    Object& child(const char* name, int layer);

    std::shared_ptr<const BattleField> _field;
    DiceController* _board = nullptr;
    const TrapController* _traps = nullptr;
    Ref<InputController> _input;
    std::map<int, Ref<DieView>> _dice; // by their ids
    std::map<IntVector2, Ref<Mesh>> _tiles;
    IntVector2 _keyCoor{-1, -1};
    Mesh::Material _keyGround; // until it was marked
    Ref<Camera> _camera;
    Ref<Object> _tileRoot, _diceRoot, _effects, _match, _keySign;
    Ref<DragMark> _mark;
    int _finger = -1;
    bool _touchable = true, _touching = false;
    float _sunk = 0, _beat = 0;
};
