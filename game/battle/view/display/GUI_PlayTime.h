#pragma once
#include "engine/ui/Label.h"

// For developers: the times of the mission, on a label.
class GUI_PlayTime : public Component {
public:
    Ref<Label> label;
    FIELDS(GUI_PlayTime, NoFields, label)

protected:
    void onEnabled() override { callEachFrame(); }
    void onFrame() override;
};
