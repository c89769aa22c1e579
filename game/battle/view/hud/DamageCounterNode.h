#pragma once
#include "engine/ui/Grid.h"
#include "engine/ui/Label.h"

// A place of a large number. A new digit fades in while the old one grows and fades out.
class UI_CounterDigitNode : public Component {
public:
    void setDigit(char digit);

    Ref<Label> shown, leaving;
    FIELDS(UI_CounterDigitNode, NoFields, shown, leaving)

protected:
    void onDespawned() override;
};

// A large number in a row of places, from the right; those that it doesn't need are hidden.
class DamageCounterNode : public Component {
public:
    void init(int length);
    void updateText(std::int64_t damageValue); // 0 or more

    Ref<Grid> uiGrid;
    FIELDS(DamageCounterNode, NoFields, uiGrid)

private:
    std::vector<Ref<UI_CounterDigitNode>> _digitNodeList;
};
