/*
 * Unpacks the text columns of a hero definition into typed fields and turns rarity and element
 * codes into sprite names and texts. parse() reads columns such as element and show_ts, so they
 * have to be filled before it runs. The lookups work from small fixed tables and differ in how
 * they treat codes outside them.
 */
#include "game/model/HeroData.h"

#include "game/core/JsonText.h"
#include "game/core/TimeWindow.h"
#include "game/model/Entries.h"

#include <fmt/ranges.h>

#include <algorithm>

namespace {
// Null or a value that is no array gives an empty text; ["a","b"] becomes "a b".
std::string joined(const Value* texts) {
    return texts && texts->is_array()
               ? fmt::format("{}", fmt::join(convertedList<std::string>(texts->get_array()), " "))
               : "";
}
} // namespace

void HeroData::parse() {
    real_element = Element(element);
    constexpr float curves[] = {0, 0.67f, 1, 1.5f};
    // Types 1, 2 and 3 give 0.67, 1 and 1.5. The range check also keeps other types from indexing
    // past the array; they give 0.
    attriibuteCurveValue = 1 <= attribute_curve_type && attribute_curve_type <= 3 ? curves[attribute_curve_type] : 0;
    mergeLabels = convertedList<std::string>(parseJsonArray(merge_label));
    swallowRequireGroupList = convertedList<int>(parseJsonArray(swallow_require_group));
    soundAssetKeyList = convertedList<std::string>(parseJsonArray(sound_asset_key_list));
    Dict sounds = parseJsonObject(sound_asset_bundle_info);
    readOptional(sounds, "active_skill", soundAssetBundleInfo_activeSkill);
    soundAssetBundleInfo_activeSkill_VO_List_sep_by_space = joined(sounds.if_contains("active_skill_vo"));
    soundAssetBundleInfo_fullStrike_VO_List_sep_by_space = joined(sounds.if_contains("full_strike_vo"));
    // An empty text never reaches the date parser.
    show_timestamp = show_ts.empty() ? -1 : DateTimeHelper::timeStampFromText(show_ts);
    sourceDict = parseJsonObject(source);
}

HeroData::PaperDollType HeroData::paperDollType() const {
    // A code without an enumerator is shown as an Image.
    return enumFromCode<PaperDollType>(paper_doll).value_or(PaperDollType::Image);
}

HeroData::HeroRarityDisplay HeroData::heroRarityDisplay() const {
    using enum HeroRarityDisplay;
    return rarity < 3 ? Normal : rarity == 3 ? Silver : Gold;
}

std::string_view HeroData::getFrameName(int rarity) {
    constexpr std::string_view names[] = {"CharacterFram005", "CharacterFram006", "CharacterFram007",
                                          "CharacterFram008"};
    // Clamping keeps the index within 0 to 3: rarity 0 gets the first frame, and rarity 5 shares
    // the last one with 4.
    return names[std::clamp(rarity, 1, 4) - 1];
}

std::string_view HeroData::getBgName(int rarity) {
    constexpr std::string_view names[] = {"CharacterFram005_back", "CharacterFram006_back", "CharacterFram007_back",
                                          "CharacterFram008_back"};
    return names[std::clamp(rarity, 1, 4) - 1];
}

std::string_view HeroData::getHeroTypeIconName(int element) {
    constexpr std::string_view names[] = {"Icon001", "Icon002", "Icon003", "Icon004"};
    return names[std::clamp(element, 1, 4) - 1];
}

std::string_view HeroData::getHeroRarityName(int rarity) {
    constexpr std::string_view names[] = {"[[common_rarity_1]]", "[[common_rarity_2]]", "[[common_rarity_3]]",
                                          "[[common_rarity_4]]", "[FF6DFA]SSR"};
    // Nothing is clamped here: rarity 5 has a text of its own, while 0 or 6 gives an empty one.
    return 1 <= rarity && rarity <= 5 ? names[rarity - 1] : "";
}
