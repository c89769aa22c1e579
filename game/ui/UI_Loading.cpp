/*
 * Adds up the progress of several actions for one bar. Load() starts a single routine that sums
 * them each frame and raises OnComplete once the loaded and total sums are equal.
 */
#include "game/ui/UI_Loading.h"

#include <fmt/format.h>

#include <algorithm>

COMPONENT(UI_Loading)

void UI_Loading::AddLoadAction(std::shared_ptr<LoadAction> action) {
    if (std::ranges::count(_loadActions, action) > 0) return;
    _loadActions.push_back(std::move(action));
    std::ranges::stable_sort(_loadActions, {}, [](auto& known) { return known->priority; });
    sum();
}

void UI_Loading::sum() {
    _all = {};
    for (auto& action : _loadActions) {
        _all.loaded += action->loaded;
        _all.totalLoaded += action->totalLoaded;
    }
    loadingBar->setValue(Progress());
    if (loadingLabel) loadingLabel->setText(fmt::format("{:.0f}%", Progress() * 100));
}

void UI_Loading::Load() {
    if (!_loading.running()) _loading = start(watch());
}

Routine UI_Loading::watch() {
    do {
        // Waits before the first check, so even without actions OnComplete comes no sooner than
        // the next frame.
        co_await nextFrame();
        sum();
    } while (!Completed());
    OnComplete();
}
