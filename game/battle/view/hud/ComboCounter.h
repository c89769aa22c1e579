#pragma once
#include "engine/ui/Label.h"
#include "engine/ui/Panel.h"

// How many blocks the turn has cleared: silver, from 6 on gold, from 10 on in all colours.
class ComboCounter : public Component {
public:
    void comboUp();
    void resetCounter();

    Ref<Label> number;
    FIELDS(ComboCounter, NoFields, number)

private:
    int _count = 0;
};

// The number of dice in a block, where it was cleared
class BlockSize : public Component {
public:
    static void show(Object& parent, glm::vec3 place, int size);

    Ref<Label> number;
    FIELDS(BlockSize, NoFields, number)

private:
    Routine fly();
};
