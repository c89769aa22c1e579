#pragma once
#include "engine/data/Value.h"
#include "engine/scene/ComponentType.h"

// A button that leads to a screen, as data. It is grey as long as there is no such screen.
//
//     { "use": "HomeButton", "screenLink": { "screen": "Shop2Layer", "keepsPlace": true } }
class ScreenLink : public Component {
public:
    std::string screen;
    Dict values;             // of the screen's LayerInfo
    std::string feature;     // locked until this one is unlocked; screens know their own
    bool keepsPlace = false; // Back then leads here again
    std::string report;      // what the click is called where somebody counts clicks
    FIELDS(ScreenLink, NoFields, screen, values, feature, keepsPlace, report)

protected:
    void onCreated() override;
};
