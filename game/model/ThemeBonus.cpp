/*
 * Builds theme bonuses and the day's special themes from dictionaries. A bonus is reduced to a
 * factor and the percentage that its announcement shows, while a mission pairs theme ids with one
 * list of periods that all its themes share.
 */
#include "game/model/ThemeBonus.h"

#include "game/core/JsonText.h"
#include "game/model/Entries.h"
#include "game/model/LocalSettingData.h"

#include <cmath>

ThemeBonus::ThemeBonus(const Dict& source)
    : validFrom(textAt(source, "valid_from")),
      validTo(textAt(source, "valid_to")) {
    readEntries(source, "theme_bonus_id", themeBonusId, "theme_id", themeId, "type", type, "bonus", bonus);
    Dict entries = parseJsonObject(bonus);
    if (entries.empty()) throw std::invalid_argument("its bonus says nothing"); // else its stages would be free
    for (auto& [name, value] : entries) {
        if (!value.is_number() && !value.is_string()) throw std::invalid_argument("its bonus is no number");
        placeholder = name;
        eventValue = ObjectExtensions::ToFloat(value);
        // The distance from 1 in percent, so 0.8 and 1.2 both give 20. Rounding is needed because
        // 0.8 as a float leaves slightly less than 20, which the cast would cut to 19.
        percentage = static_cast<int>(std::nearbyint(std::abs((1 - eventValue) * 100)));
    }
}

std::string ThemeBonus::eventText(std::string announcement) const {
    std::string mark = "{{" + placeholder + "}}", number = std::to_string(percentage);
    for (std::size_t at = 0; (at = announcement.find(mark, at)) != announcement.npos; at += number.size())
        announcement.replace(at, mark.size(), number);
    return announcement;
}

SpecialMission::SpecialMission(const Dict& source)
    : theme_id_list(convertedList<int>(listAt(source, "theme_id_list"))) {
    for (auto& period : listAt(source, "period_list")) period_list.emplace_back(period);
}

ThemePtr SpecialMission::GetTheme(std::size_t index) const {
    if (index >= theme_id_list.size()) return nullptr;
    auto row = LocalSettingData::current()->themeList.find(theme_id_list[index]);
    if (!row) return nullptr;
    // Table rows are shared and constant, so the periods go on a copy, made anew on each call.
    auto theme = std::make_shared<Theme>(*row);
    theme->SetSpecialPeriod(period_list);
    return theme;
}
