#pragma once
#include "engine/ui/Button.h"

// A button that repeats: held for half a second, it ticks in each frame from then on.
class UI_KeepPressingButton : public Button {
public:
    Signal<> OnUpgradeTick;
    bool pressed() const { return _pressedAt.has_value(); }
    void stop(); // though the finger stays

protected:
    void onPress(bool pressed) override;
    void onFrame() override;
    void onDisabled() override;

private:
    std::optional<double> _pressedAt; // unscaled time
};
