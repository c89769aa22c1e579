#pragma once
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Sprite.h"

// The player's star sign, on the second tab of the mail screen. What it says comes anew each time it is opened.
class HoroscopeInfoController : public Component {
public:
    Ref<ScrollView> scrollView;
    Ref<Label> signLabel, descriptionLabel;
    Ref<Sprite> horoscopeSprite;
    FIELDS(HoroscopeInfoController, NoFields, scrollView, signLabel, descriptionLabel, horoscopeSprite)

protected:
    void onEnabled() override;

private:
    Routine load();
};
