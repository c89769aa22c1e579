/*
 * Lets the player edit a copy of a filter and hands it back only when confirmed. open() shows the
 * panel and starts a routine that waits for the answer, while the toggles write each change into
 * the shared copy.
 */
#include "game/heroes/FilterViewController.h"

#include "game/ui/PopupZManager.h"

COMPONENT(FilterViewController)

void FilterViewController::open(std::string_view templateName, const FilterSetting& setting,
                                std::function<void(const FilterSetting&)> confirmed) {
    auto& panel = PopupZManager::Create<FilterViewController>(templateName);
    panel.show(setting);
    // Captures nothing and takes all by value: the lambda is gone when open() returns, but the
    // routine's parameters live on.
    auto wait = [](auto chosen, PopupAnswer answer, auto confirmed) -> Routine {
        if (co_await answer == PopupButton::RIGHT) confirmed(*chosen);
    };
    auto chosen = panel._setting;
    World::current().start(wait(chosen, PopupZManager::ShowOnce(panel), std::move(confirmed)));
}

void FilterViewController::show(const FilterSetting& setting) {
    _setting = std::make_shared<FilterSetting>(setting);
    for (std::size_t i = 0; i < elementCheckBoxes.size(); ++i) {
        // Bit i stands for box i: 5 is binary 0101 and checks the first and third.
        elementCheckBoxes[i]->set((setting.elementType >> i & 1) != 0, false);
        elementCheckBoxes[i]->changed.add([this] { OnElementPressed(); });
    }
    for (std::size_t i = 0; i < sortOptions.size(); ++i) {
        sortOptions[i]->set(i < sortModes.size() && sortModes[i] == setting.sortMode, false);
        sortOptions[i]->changed.add([this] { OnFilterChange(); });
    }
}

void FilterViewController::OnElementPressed() {
    int elements = 0;
    for (std::size_t i = 0; i < elementCheckBoxes.size(); ++i)
        if (elementCheckBoxes[i]->value()) elements |= 1 << i;
    if (elements != 0)
        _setting->elementType = elements;
    else
        Toggle::changing()->set(true, false);
}

void FilterViewController::OnFilterChange() {
    for (std::size_t i = 0; i < sortOptions.size() && i < sortModes.size(); ++i)
        if (sortOptions[i]->value()) _setting->sortMode = sortModes[i];
}
