#pragma once
#include "game/core/TimeWindow.h"
#include "game/model/Theme.h"

// A bonus on a theme for some time
struct ThemeBonus : DataModelBase {
    static constexpr int energyCostKind = 3; // the kind that multiplies what a stage costs

    int themeBonusId = 0, themeId = 0, type = 0;
    std::string bonus; // {"rate": 0.8}
    std::optional<std::string> validFrom, validTo;
    // The last entry of `bonus`: where its announcement, [[theme_bonus_type_…_text]], names it in double braces, the
    // percentage saved is shown.
    std::string placeholder;
    float eventValue = 0;
    int percentage = 0;
    FIELDS(ThemeBonus, DataModelBase, themeBonusId, themeId, type, bonus, validFrom, validTo, placeholder, eventValue,
           percentage)

    ThemeBonus() = default;
    explicit ThemeBonus(const Dict& source);
    bool eventValid() const { return TimeWindow(validFrom, validTo).isOpenNow(); }
    std::string textKey() const { return "[[theme_bonus_type_" + std::to_string(type) + "_text]]"; }
    std::string eventText(std::string announcement) const; // with the percentage filled in
};
using ThemeBonusList = std::vector<std::shared_ptr<const ThemeBonus>>;

// Which special themes there are today, and when they open
struct SpecialMission : DataModelBase {
    std::vector<int> theme_id_list;
    std::vector<DaySpan> period_list;

    SpecialMission() = default;
    explicit SpecialMission(const Dict& source);
    std::size_t themeListCount() const { return theme_id_list.size(); }
    ThemePtr GetTheme(std::size_t index) const; // with today's periods; null if there is none
};
