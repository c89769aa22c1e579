#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/model/ThemeAccess.h"
#include "game/ui/widgets/CountDown.h"

#include <optional>

// A land as an island. From near only its ground shows; the stages stand on it.
class UI_ThemeNode : public Component {
public:
    void init(ThemePtr theme, bool near = false);
    const ThemePtr& theme() const { return _theme; }
    const ThemeAccess& access() const { return *_access; }
    Button& button() const { return *object().component<Button>(); }
    void setNear(bool near);                                      // names and signs make way
    void setHere(bool here);                                      // the story goes on here
    std::string whyClosed() const { return reasonLabel->text(); } // empty if a key opens it, or it is open
    void drawFor(bool near);                                      // from near its lines are finer
    static std::string pictureOf(const Theme& theme, bool near);  // of the atlas "islands", if it has none of its own
    glm::vec2 defaultPosition{0};
    Signal<> timeOver; // it shows it already

    Ref<Sprite> backSprite, nextSprite, frontSprite, bannerTexture, keyImg;
    Ref<Label> nameLabel, explorationLabel, completenessLabel, bonusLabel, keyNeededLabel, reasonLabel;
    Ref<Object> ship, bannerContainer, nameContainer, progressContainer, bonusContainer, specialEventIcon, unlockBtn,
        reasonPlate;
    Ref<CountDown> timeContainer;
    FIELDS(UI_ThemeNode, NoFields, backSprite, nextSprite, frontSprite, bannerTexture, keyImg, nameLabel,
           explorationLabel, completenessLabel, bonusLabel, keyNeededLabel, reasonLabel, ship, bannerContainer,
           nameContainer, progressContainer, bonusContainer, specialEventIcon, unlockBtn, reasonPlate, timeContainer)

private:
    void loadTheme();
    void showLock();
    Routine closeInTime();
    Routine redraw();

    ThemePtr _theme;
    std::optional<ThemeAccess> _access;
    bool _here = false, _bonus = false, _ownPicture = false, _near = false;
};

// Says on a plate which bonus runs on a land; without one the plate is hidden.
bool showBonus(int theme_id, Object& plate, Label& text);
