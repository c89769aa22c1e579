/*
 * Builds the settings in one pass: the rows of the settings table are sorted by key and copied
 * into typed fields, then the static tables are loaded whole, and last the summon prices are taken
 * from the loaded promotions. A local lookup class does the reading, so a missing or malformed row
 * costs only its own field. Callers get the finished object as a shared pointer to const and ask
 * it for sums and item definitions, which come from the loaded tables alone.
 */
#include "game/model/LocalSettingData.h"

#include "engine/base/Log.h"
#include "game/core/DatabaseZManager.h"
#include "game/core/InfoController.h"
#include "game/core/JsonText.h"
#include "game/model/Entries.h"

#include <ranges>
#include <unordered_map>

namespace {
// Cuts at each bar and converts the part before it: "10|20" gives 10, then the rest "20" has no
// bar and is taken whole. The part after the last bar counts too, so a text without a bar gives
// one entry.
std::vector<int> splitNumbers(std::string_view text) { // "10|20"
    std::vector<int> numbers;
    while (true) {
        auto bar = text.find('|');
        numbers.push_back(ObjectExtensions::ToInt(Value(text.substr(0, bar))));
        if (bar == text.npos) return numbers;
        text.remove_prefix(bar + 1);
    }
}

// The rows by key. The first of a key counts, even if its time has passed.
class Settings {
public:
    // The map's keys are views of the text inside the rows, so this object must not outlive them.
    // emplace leaves an existing key alone, which is what makes the first row count.
    explicit Settings(std::span<const GameSettingPtr> rows) {
        for (auto& row : rows) _rows.emplace(row->key, row);
    }
    GameSettingPtr find(std::string_view key) const {
        auto found = _rows.find(key);
        return found == _rows.end() ? nullptr : found->second;
    }
    // A value that doesn't fit is logged and leaves the default.
    template <class Read> void with(std::string_view key, Read&& read) const {
        auto row = find(key);
        if (!row) return;
        // Each row has its own try, so one malformed value doesn't keep the rows after it from
        // being read.
        try {
            read(*row);
        } catch (const std::exception& error) {
            logError("the setting {} is malformed: {}", key, error.what());
        }
    }
    // Ends the recursion of the overload below, once all pairs are used up.
    void read() const {}
    // Takes pairs of key and field, handles the first and calls itself with the rest. The type of
    // the field picks the source: a Dict gets the row's parsed object, anything else is converted
    // from its text. Keys and fields must alternate strictly, or it won't compile.
    template <class T, class... More> void read(std::string_view key, T& field, More&&... more) const {
        with(key, [&field](const GameSetting& row) {
            if constexpr (std::is_same_v<T, Dict>)
                field = row.valueDict;
            else
                convertEntry(Value(row.value), field);
        });
        read(std::forward<More>(more)...);
    }

private:
    std::unordered_map<std::string_view, GameSettingPtr> _rows;
};
} // namespace

// The object is filled while only this function knows it and becomes const on return, so other
// threads can't see it half built.
std::shared_ptr<const LocalSettingData> LocalSettingData::read() {
    auto settings = std::make_shared<LocalSettingData>();
    settings->setupLocalSettingData();
    return settings;
}

// Before any settings are registered, callers share one object with the defaults, so they can use
// the result without a null check. Whoever keeps the pointer keeps that set of settings alive.
std::shared_ptr<const LocalSettingData> LocalSettingData::current() {
    static const auto none = std::make_shared<const LocalSettingData>();
    auto settings = InfoController::GetInstance().getInstanceInfo<LocalSettingData>();
    return settings ? settings : none;
}

void LocalSettingData::setupLocalSettingData() {
    using DatabaseZManager::getDataFromDB;
    readSettings(getDataFromDB<GameSetting>(QueryEnum::GetGameSettingList));
    themeList = getDataFromDB<Theme>(QueryEnum::GetThemeList);
    mapList = getDataFromDB<MapData>(QueryEnum::GetMapList);
    heroDataList = getDataFromDB<HeroData>(QueryEnum::GetHeroList);
    itemList = getDataFromDB<Item>(QueryEnum::GetItemList);
    constellationList = getDataFromDB<ConstellationData>(QueryEnum::GetConstellationList);
    skillDataList = getDataFromDB<SkillData>(QueryEnum::GetSkillList);
    summonPromoDataList = getDataFromDB<SummonPromoData>(QueryEnum::GetSummonPromoList);
    evolveDataList = getDataFromDB<HeroEvolveData>(QueryEnum::GetEvolveList);
    heroTalentDataList = getDataFromDB<HeroTalentData>(QueryEnum::GetHeroTalentList);
    heroTalentLevelDataList = getDataFromDB<HeroTalentLevelData>(QueryEnum::GetHeroTalentLevelList);
    heroLevelDataList = getDataFromDB<HeroLevelData>(QueryEnum::GetHeroLevelList);
    heroSwallowDataList = getDataFromDB<HeroSwallowData>(QueryEnum::GetHeroSwallowList);
    goddessMissionDataList = getDataFromDB<GoddessMissionData>(QueryEnum::GetGoddessMissionList);
    // Must come after summonPromoDataList is loaded, as it walks that table.
    setSummonPrices();
}

void LocalSettingData::readSettings(std::span<const GameSettingPtr> rows) {
    Settings settings(rows);
    settings.read("user_max_energy", maxEnergy, "user_max_friend_limit", maxFriendLimit, "user_max_hero_limit",
                  maxHeroLimit, "max_inventory_limit", maxInventoryLimit, "user_max_name_length", maxUserNameLength,
                  "user_max_login_name_length", maxLoginNameLength, "user_max_password_length", maxPasswordLength);
    settings.read("ui_toggle_referral", toggleReferral, "ui_toggle_shop_banner", toggleShopBanner, "ui_toggle_privacy",
                  togglePrivacy, "ui_toggle_webnews", toggleNewsBoard, "ui_toggle_mycard", toggleMyacrd,
                  "ui_toggle_talent_upgrade", toggleTalentUpgrade, "ui_toggle_ads", toggleAds, "pacing_time_in_sec",
                  adPacingTime, "enable_auto_mode", enableAutoMode, "enable_user_newbie_step_tracking",
                  enableNewbieUserTracking, "game_feature_unlocked", gameFeatureUnlockedDict);
    settings.read("user_default_timezone", timeZone, "timestamp_offset_daily_reset", timestampOffsetDailyReset,
                  "download_threshold", downloadThreshold, "input_time_in_sec", inputTime);
    settings.read("hero_upgrade_1", heroUpgradeRequirementDict, "hero_attribute_bonus", heroAttributeBonusDict,
                  "hero_retire_reward_chip_count", heroRetireRewardChipCountDict, "hero_max_sell_count",
                  heroSellMaxCount, "hero_swallow_count_max", heroSwallowMaxCount, "hero_swallow_count_step",
                  heroSwallowCountStep, "zodiac_hero_mapping", zodiacHeroDict, "hero_summon_free_interval",
                  heroSummonFreeInterval);
    settings.read("hero_talent_inherit_requirement", heroTalentInheritRequirementDict, "hero_talent_remove_requirement",
                  heroTalentRemoveRequirementDict, "hero_talent_awake_requirement", heroTalentAwakeRequirementDict,
                  "hero_talent_awake_pool", heroTalentAwakePoolDict, "star_extract_time", starExtractTimeDict);
    settings.read("locked_mission_horoscope", lockedMissionHoroscopeDict, "tutorial_theme_id", tutorialIDInfoDict,
                  "tutorial_gift_pack_id", tuto_gift_pack_id);
    settings.read("special_offer_data", specialOfferData, "special_offer_list", specialOfferList,
                  "lucky_draw_reward_multiple", dailyLuckyDrawRewardMultipleDict, "login_bonus_reward_list",
                  loginBonusRewardDict, "login_bonus_reward_replace_list", loginBonusRewardReplaceDict);
    settings.read("bulletin_url", bulletinURL, "fb_page_url", fbPageURL, "cs_url", csURL, "cs_email", csEmail,
                  "privacy_url", privacyURL, "tnc_url", tncURL, "mycard_url", mycardURL, "forum_gamer_url",
                  forumGamerURL, "helpshift_url", helpShiftURL);

    // Keeps the row itself, so that its presence can be tested and its other columns stay at hand.
    toggleSpecialEvent = settings.find("ui_toggle_special_event");
    settings.with("energy_auto_refill", [this](auto& row) {
        readOptional(row.valueDict, "refill_amount", autoRefillAmount, "refill_interval", autoRefillTime);
    });
    // Appended in the order of the row's entries, so the row decides the order of the list.
    settings.with("available_language", [this](auto& row) {
        for (auto& [code, name] : row.valueDict)
            availableLanguageDict.emplace_back(code, ObjectExtensions::ToText(name));
    });
    // The fields stay without a value when "r" or "d" is absent, so a missing entry can be told
    // from a written 0.
    settings.with("healing_vars", [this](auto& row) {
        for (auto [key, field] : {std::pair("r", &healingRadio), std::pair("d", &healingDivision)})
            if (auto* value = row.valueDict.if_contains(key)) *field = ObjectExtensions::ToFloat(*value);
    });
    // This row is a text with bars, while the next one is a JSON array; hence the two ways to read
    // a list of numbers.
    settings.with("element_dice_cd", [this](auto& row) { elementDiceCDList = splitNumbers(row.value); });
    settings.with("hero_merge_material_order",
                  [this](auto& row) { heroMergeMaterialOrder = convertedList<int>(parseJsonArray(row.value)); });
    settings.with("theme_position_order", [this](auto& row) {
        for (auto& [key, value] : row.valueDict) {
            // An entry that is no object still adds a point, at (0, 0), so that the points after
            // it keep their index.
            glm::vec2 point(0);
            if (value.is_object()) readEntries(value.get_object(), "x", point.x, "y", point.y);
            specialThemePositionList.push_back(point);
        }
    });
    // Goes over the raw rows, because the lookup keeps one row for each key and
    // "star_determine_requirement" may occur several times. The newbie heroes are picked by
    // category instead and stored under their row's key; should a key repeat there, the last row
    // wins.
    for (auto& row : rows) {
        if (row->key == "star_determine_requirement") starDetermineRequirementDictList.push_back(row);
        if (row->category == "newbie_hero")
            if (auto* hero = row->valueDict.if_contains("hero_id")) newbieHeroDict[row->key] = *hero;
    }
}

// Walks from the end, so of several valid promotions of type 1 the last in the table sets both
// prices. If there is none, the prices keep their value. They are set once for each build of the
// settings.
void LocalSettingData::setSummonPrices() {
    for (auto& promo : summonPromoDataList | std::views::reverse)
        if (promo->type == 1 && promo->eventValid()) {
            summon1Cost = promo->credit();
            summonComboCost = promo->comboCredit();
            return;
        }
}

// The rows hold what each step adds, not running totals, so all steps up to the count are summed.
// With ex_hp 10, 15 and 20 at the counts 1, 2 and 3, a count of 2 gives 10 + 15 = 25 hp. A count
// below the first step gives zeros.
LocalSettingData::SwallowBonus LocalSettingData::swallowBonus(int element, int swallowCount) const {
    SwallowBonus sum;
    for (auto& row : heroSwallowDataList)
        if (row->element == element && row->swallow_count <= swallowCount) {
            sum.hp += static_cast<float>(row->ex_hp);
            sum.attack += static_cast<float>(row->ex_attack);
            sum.criticalRate += row->ex_critical_rate;
        }
    return sum;
}

// The ids are the keys of a JSON object and so are texts, which have to be converted before the
// lookup. As unknown ids are left out, the result can be shorter than the input and must not be
// matched with it by position.
std::vector<std::pair<ItemPtr, int>> LocalSettingData::itemsOf(const Dict& quantities) const {
    std::vector<std::pair<ItemPtr, int>> items;
    for (auto& [id, quantity] : quantities)
        if (auto item = itemList.find(ObjectExtensions::ToInt(Value(id))))
            items.emplace_back(std::move(item), ObjectExtensions::ToInt(quantity));
        else
            logError("Item {} not found", std::string_view(id));
    return items;
}
