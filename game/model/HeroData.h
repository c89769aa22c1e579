/*
 * Holds one hero definition: the columns as the table gives them, then the values that parse()
 * makes of them. Several columns are JSON kept as text, and code that needs their content reads
 * the derived lists and sourceDict instead. The derived values don't follow later changes of a
 * column unless parse() runs again. The static functions need just a code, so they also serve
 * where no definition is at hand.
 */
#pragma once
#include "engine/data/Value.h"
#include "game/core/DataModelBase.h"
#include "game/model/Element.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// The definition of a hero, a row of tbl_hero
struct HeroData : DataModelBase {
    // Rarity below 3 is Normal, 3 is Silver and above 3 is Gold.
    enum class HeroRarityDisplay { Normal, Silver, Gold };
    // paper_doll is turned into one of these by its number, so their order must keep matching the
    // column: 0, 1, 2.
    enum class PaperDollType { Image, SkeletalModel, AnimatedSkeletalModel };

    int hero_id = 0;
    int display_id = 0; // the number in the catalogue; heroes that share it count together
    std::string name, asset_key;
    int rarity = 0, grade = 0, race = 0, element = 0, type = 0;
    int max_level = 0;
    int exp_type = 0; // which rows of tbl_hero_level it grows by
    // 1 to 3 choose a factor for attriibuteCurveValue.
    int attribute_curve_type = 0;
    int base_attack = 0, base_hp = 0, base_critical = 0;
    float base_critical_chance = 0;
    int max_attack = 0, max_hp = 0, max_critical = 0;
    float max_critical_chance = 0;
    int max_absorb_attack = 0, max_absorb_hp = 0, max_absorb_critical = 0;
    int leader_skill_id = 0, active_skill_id = 0, awoken_skill_id = 0;
    int swallow_group = 0;
    // A JSON array of numbers as text, such as "[1,2]"; swallowRequireGroupList holds it unpacked.
    std::string swallow_require_group;
    int swallow_cost = 0;
    int supplement_attack = 0, supplement_hp = 0, supplement_critical = 0, supplement_active_skill_exp = 0;
    int sell_price = 0;
    int paper_doll = 0;
    // merge_label and sound_asset_key_list are JSON arrays, sound_asset_bundle_info and source are
    // JSON objects, and show_ts is a time as text.
    std::string merge_label, cv, sound_asset_key_list, sound_asset_bundle_info, source, show_ts;

    // Made of the columns above
    Element real_element;
    // 0 if attribute_curve_type is outside 1 to 3.
    float attriibuteCurveValue = 0;
    std::vector<std::string> mergeLabels;
    std::vector<int> swallowRequireGroupList;
    std::vector<std::string> soundAssetKeyList;
    std::string soundAssetBundleInfo_activeSkill;
    // The entries of "active_skill_vo", empty if that is absent or no array.
    std::string soundAssetBundleInfo_activeSkill_VO_List_sep_by_space;
    std::string soundAssetBundleInfo_fullStrike_VO_List_sep_by_space;
    std::int64_t show_timestamp = -1; // from when the catalogue shows it; -1 for always
    Dict sourceDict;                  // where to get it
    FIELDS(HeroData, DataModelBase, hero_id, display_id, name, asset_key, rarity, grade, race, element, type, max_level,
           exp_type, attribute_curve_type, base_attack, base_hp, base_critical, base_critical_chance, max_attack,
           max_hp, max_critical, max_critical_chance, max_absorb_attack, max_absorb_hp, max_absorb_critical,
           leader_skill_id, active_skill_id, awoken_skill_id, swallow_group, swallow_require_group, swallow_cost,
           supplement_attack, supplement_hp, supplement_critical, supplement_active_skill_exp, sell_price, paper_doll,
           merge_label, cv, sound_asset_key_list, sound_asset_bundle_info, source, show_ts, real_element,
           attriibuteCurveValue, mergeLabels, swallowRequireGroupList, soundAssetKeyList,
           soundAssetBundleInfo_activeSkill, soundAssetBundleInfo_activeSkill_VO_List_sep_by_space,
           soundAssetBundleInfo_fullStrike_VO_List_sep_by_space, show_timestamp, sourceDict)

    PaperDollType paperDollType() const;
    HeroRarityDisplay heroRarityDisplay() const;

    // Sprites of icons and portraits
    static std::string_view getFrameName(int rarity);
    // The result points to a string literal, so it stays valid without a hero.
    static std::string_view getBgName(int rarity);
    static std::string_view getHeroTypeIconName(int element);
    static std::string_view getHeroRarityName(int rarity); // a key in double brackets or a plain text

protected:
    void parse() override;
};
ENUMERATORS(HeroData::HeroRarityDisplay, Normal, Silver, Gold)
ENUMERATORS(HeroData::PaperDollType, Image, SkeletalModel, AnimatedSkeletalModel)

using HeroDataPtr = std::shared_ptr<const HeroData>;
