#pragma once
#include "engine/ui/Toggle.h"
#include "game/heroes/HeroOrder.h"
#include "game/ui/PopupBaseControllerV2.h"

// The panel on which the player chooses which elements a list shows and what it is sorted by. Each template says which
// modes its options stand for; lists of friends have one of their own.
class FilterViewController : public PopupBaseControllerV2 {
public:
    // Calls once the player has confirmed.
    static void open(std::string_view templateName, const FilterSetting& setting,
                     std::function<void(const FilterSetting&)> confirmed);

    void OnElementPressed(); // at least one element stays
    void OnFilterChange();

    std::vector<Ref<Toggle>> elementCheckBoxes; // fire, water, wood, thunder
    std::vector<Ref<Toggle>> sortOptions;
    std::vector<SortMode> sortModes; // of the options
    FIELDS(FilterViewController, PopupBaseControllerV2, elementCheckBoxes, sortOptions, sortModes)

private:
    void show(const FilterSetting& setting);
    std::shared_ptr<FilterSetting> _setting; // outlives the panel
};
