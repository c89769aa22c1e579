#pragma once
#include "engine/base/Signal.h"
#include "engine/ui/Label.h"
#include "engine/ui/ProgressBar.h"

#include <memory>

// A piece of work that says how far it is.
struct LoadAction {
    float loaded = 0, totalLoaded = 0;
    int priority = 0;
    float Progress() const { return totalLoaded > 0 ? loaded / totalLoaded : 0; }
    bool Completed() const { return loaded == totalLoaded; }
};

// A bar for several of them together.
class UI_Loading : public Component {
public:
    void AddLoadAction(std::shared_ptr<LoadAction> action); // once; the lowest priority first
    void Load();                                            // watches them until all are done
    float Progress() const { return _all.Progress(); }
    bool Completed() const { return _all.Completed(); }
    const std::vector<std::shared_ptr<LoadAction>>& loadActions() const { return _loadActions; }
    Signal<> OnComplete;

    Ref<ProgressBar> loadingBar;
    OptionalRef<Label> loadingLabel;
    FIELDS(UI_Loading, NoFields, loadingBar, loadingLabel)

private:
    void sum();
    Routine watch();

    std::vector<std::shared_ptr<LoadAction>> _loadActions;
    LoadAction _all;
    RoutineHandle _loading;
};
