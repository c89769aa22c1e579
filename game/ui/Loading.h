#pragma once
#include "engine/scene/Object.h"

#include <functional>
#include <string>

// The one overlay that covers the screen while the game waits, and the way to another scene. A scene that was loaded
// behind it hides it when it is ready.
//
//     LoadingCover cover;                  // shows the overlay; hides it at the end of the scope, however that comes
//     co_await readEverything();
namespace Loading {
struct Look {
    bool opaqueBG = false, runFadeInTweening = true, runFadeOutTweening = true, showTips = false;
    bool patient = false; // dims nothing for a wait that is over at once
};
bool Show(const Look& look = {}); // false, and nothing changes, if it is up already
void Hide();                      // not while a scene loads: the new scene does that
bool IsActive();

// Takes the overlay in place of whoever has it. `onLoadComplete` runs once when the scene is ready, before it replaces
// the current ones. A newer load takes the place of an older one.
void LoadScene(std::string levelName, const Look& look = {}, std::function<void()> onLoadComplete = {});
void transformLocalPosition(const glm::vec3& position); // until it hides
} // namespace Loading

class LoadingCover {
public:
    explicit LoadingCover(const Loading::Look& look = {.patient = true}) : _shown(Loading::Show(look)) {}
    LoadingCover(const LoadingCover&) = delete;
    ~LoadingCover() {
        if (_shown) Loading::Hide();
    }
    void handOn() { _shown = false; } // somebody else hides it

private:
    bool _shown;
};
