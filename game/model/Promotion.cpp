/*
 * Reads an announcement and tells whether it is valid now. Its "extra" field is JSON text: once
 * parsed into extraDict, it yields the kind of link, the further windows, the url and the target.
 */
#include "game/model/Promotion.h"

#include "game/core/JsonText.h"
#include "game/model/Entries.h"
#include "game/model/Theme.h"

#include <algorithm>

namespace {
Promotion::LinkedType linkedTypeOf(const Dict& extra) {
    using enum Promotion::LinkedType;
    // The order decides when several keys are there: themeId beside url makes a Banner.
    for (auto& [key, type] : {std::pair("themeId", Banner), std::pair("payment", Payment), std::pair("shop", Shop),
                              std::pair("url", URL), std::pair("hero_summon_type", HERO_SUMMON)})
        if (extra.contains(key)) return type;
    return None;
}
} // namespace

Promotion::Promotion(const Dict& source)
    : validFrom(textAt(source, "valid_from")),
      validTo(textAt(source, "valid_to")) {
    std::string extra;
    readEntries(source, "promotion_id", promotionId, "title", title, "type", type);
    readOptional(source, "description", description, "order", order, "valid_weekday", weekDay, "extra", extra);
    // Has to come before the link type and the windows, which are read from it.
    extraDict = parseJsonObject(extra);
    linkedType = linkedTypeOf(extraDict);
    for (auto& window : listAt(extraDict, "multi_valid_from_to"))
        if (window.is_object())
            validList.emplace_back(textAt(window.get_object(), "valid_from"), textAt(window.get_object(), "valid_to"));
}

std::string Promotion::url() const {
    return textAt(extraDict, "url").value_or("");
}

int Promotion::target() const {
    int target = 0;
    readOptional(extraDict, "target", target);
    return target;
}

bool Promotion::eventValid() const {
    auto now = DateTimeHelper::getCurrentTimeStamp();
    // A weekday settles it here, before the windows are looked at.
    if (weekDay >= 1) return dayOfWeekInGame(now) == weekDay;
    // One open window is enough, be it a further one or the announcement's own.
    return std::ranges::any_of(validList, [now](auto& window) { return window.contains(now); }) ||
           TimeWindow(validFrom, validTo).contains(now);
}
