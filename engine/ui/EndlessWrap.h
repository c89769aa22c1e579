#pragma once
#include "engine/scene/ComponentType.h"

class Panel;
class ScrollView;

// Makes a ring of the equal cells on its object: what scrolls out at one end comes in at the other.
class EndlessWrap : public Component {
public:
    void resort(); // lines the cells up in the order of their places; call it when some came or went
    FIELDS(EndlessWrap, NoFields, _cellSize, _vertical)

protected:
    void onEnabled() override { resort(); }

private:
    void wrap(Panel& panel);
    void turnBack(ScrollView& view); // by whole rounds, which nobody sees: after hours, places would grow too coarse
    float _cellSize = 100;
    bool _vertical = false;
};
