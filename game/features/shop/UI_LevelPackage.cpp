/*
 * Shows or hides the package sign in the lobby and its countdown. It is drawn once when created,
 * then again when the product list changes or the countdown ends; a click opens the packages'
 * popup.
 */
#include "engine/ui/TouchArea.h"
#include "game/features/shop/LevelUpPackageZManager.h"
#include "game/hub/LobbyPlace.h"
#include "game/ui/widgets/CountDown.h"

// The home's sign that a level has opened a package, and until when
class UI_LevelPackage : public Component {
public:
    Ref<Object> packageContainer;
    Ref<CountDown> timeContainer;
    Ref<TouchArea> button;
    FIELDS(UI_LevelPackage, NoFields, packageContainer, timeContainer, button)

protected:
    void onCreated() override {
        auto& packages = LevelUpPackageZManager::GetInstance();
        button->clicks.add([&packages] { packages.openPopup(); });
        packages.productListDidUpdated.add(this, [this] { show(); });
        timeContainer->over.add(this, [this] { show(); }); // the next one may stay longer
        show();
    }

private:
    void show() {
        // Both the visibility and the end are asked for anew, so one call serves for a package
        // that appears, one that runs out and the next in line.
        auto& packages = LevelUpPackageZManager::GetInstance();
        packageContainer->setActive(packages.isPackageAvailable());
        timeContainer->through(packages.getEarliestExpireTime());
    }
};
COMPONENT(UI_LevelPackage)
LOBBY_WIDGET(levelUpPackage, UI_LevelPackage)
