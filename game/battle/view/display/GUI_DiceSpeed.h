#pragma once
#include "engine/ui/InputField.h"

struct DiceFall {
    float seconds = 0.2f; // that a new die takes
};

// For developers: a field for the time that dice fall.
class GUI_DiceSpeed : public Component {
public:
    Ref<InputField> input;
    FIELDS(GUI_DiceSpeed, NoFields, input)

protected:
    void onStart() override;
};
