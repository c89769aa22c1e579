#pragma once
#include "engine/ui/Label.h"

// How much star power there is, of how much, and when more comes
class UI_StarPower : public Component {
public:
    Ref<Label> powerLabel, refillLabel;
    FIELDS(UI_StarPower, NoFields, powerLabel, refillLabel)

protected:
    void onEnabled() override { start(count()); }

private:
    Routine count();
};
