#pragma once
#include "engine/ui/Label.h"

// Writes how far the tutorial is into a corner of the screen, for whoever tests it.
class GUI_TutStep : public Component {
public:
    Ref<Label> text;
    FIELDS(GUI_TutStep, NoFields, text)

protected:
    void onStart() override;
};
