#pragma once
#include "game/core/GameSetting.h"
#include "game/model/GoddessMission.h"
#include "game/model/HeroGrowth.h"
#include "game/model/HeroRecipes.h"
#include "game/model/MapData.h"
#include "game/model/SkillData.h"
#include "game/model/StarData.h"
#include "game/model/StaticTable.h"
#include "game/model/SummonData.h"
#include "game/model/TalentData.h"
#include "game/model/Theme.h"

#include <glm/vec2.hpp>

#include <span>

// The rules that the operators tune, from the static settings table, and the static tables that many screens walk.
// Built whole with each login and then only read, on any thread. What has no row keeps its default.
struct LocalSettingData {
    // Energy and limits
    int autoRefillAmount = 0, autoRefillTime = 0; // energy for each step, and seconds between two
    int maxEnergy = 0;
    int maxFriendLimit = 0, maxHeroLimit = 0, maxInventoryLimit = 0;
    int maxUserNameLength = 0, maxLoginNameLength = 0, maxPasswordLength = 0;

    // Features
    bool toggleReferral = false, toggleShopBanner = false, togglePrivacy = false, toggleNewsBoard = false;
    bool toggleMyacrd = false, toggleTalentUpgrade = false, toggleAds = false, enableNewbieUserTracking = false;
    GameSettingPtr toggleSpecialEvent; // null if there is no such row
    int adPacingTime = 0;              // seconds between two videos offered
    int enableAutoMode = 0;
    Dict gameFeatureUnlockedDict; // feature → the stage that unlocks it

    // Time
    int timeZone = 0;                           // what the game's time zone adds to UTC, in seconds
    std::int64_t timestampOffsetDailyReset = 0; // seconds

    // Content
    std::int64_t downloadThreshold = 0; // bytes from which a download counts as a long one
    std::vector<std::pair<std::string, std::string>> availableLanguageDict; // code → shown name

    // Battle
    std::optional<float> healingRadio, healingDivision;
    int inputTime = 0; // seconds for a move
    std::vector<int> elementDiceCDList;

    // Heroes
    Dict heroUpgradeRequirementDict;
    std::vector<int> heroMergeMaterialOrder;
    Dict heroAttributeBonusDict, heroRetireRewardChipCountDict;
    int heroSellMaxCount = 0, heroSwallowMaxCount = 0, heroSwallowCountStep = 0;
    Dict zodiacHeroDict; // sign → hero
    std::int64_t heroSummonFreeInterval = 0;
    int summon1Cost = 0, summonComboCost = 0; // credit

    // Talents
    Dict heroTalentInheritRequirementDict, heroTalentRemoveRequirementDict;
    Dict heroTalentAwakeRequirementDict, heroTalentAwakePoolDict;

    // Constellations
    Dict starExtractTimeDict; // reward tier → seconds
    std::vector<GameSettingPtr> starDetermineRequirementDictList;

    // Missions and the tutorial
    std::vector<glm::vec2> specialThemePositionList;
    Dict lockedMissionHoroscopeDict; // theme → sign
    Dict tutorialIDInfoDict, newbieHeroDict;
    std::string tuto_gift_pack_id;

    // Shop and daily rewards
    std::string specialOfferData, specialOfferList; // JSON
    Dict dailyLuckyDrawRewardMultipleDict, loginBonusRewardDict, loginBonusRewardReplaceDict;

    // Addresses; empty for the built-in one
    std::string bulletinURL, fbPageURL, csURL, csEmail, privacyURL, tncURL, mycardURL, forumGamerURL, helpShiftURL;

    StaticTable<Theme, &Theme::theme_id> themeList;
    StaticTable<MapData, &MapData::map_id> mapList;
    StaticTable<HeroData, &HeroData::hero_id> heroDataList;
    StaticTable<Item, &Item::item_id> itemList;
    StaticTable<ConstellationData, &ConstellationData::constellation_id> constellationList;
    StaticTable<SkillData, &SkillData::hero_skill_id> skillDataList;
    StaticTable<SummonPromoData, &SummonPromoData::hero_summon_id> summonPromoDataList;
    StaticTable<HeroEvolveData, &HeroEvolveData::hero_evolve_id> evolveDataList;
    StaticTable<HeroTalentData, &HeroTalentData::hero_talent_id> heroTalentDataList;
    StaticTable<HeroTalentLevelData, &HeroTalentLevelData::hero_talent_rate, &HeroTalentLevelData::level>
        heroTalentLevelDataList;
    StaticTable<HeroLevelData, &HeroLevelData::exp_type, &HeroLevelData::level> heroLevelDataList;
    StaticTable<HeroSwallowData, &HeroSwallowData::element, &HeroSwallowData::swallow_count> heroSwallowDataList;
    StaticTable<GoddessMissionData, &GoddessMissionData::goddess_mission_id> goddessMissionDataList;

    static std::shared_ptr<const LocalSettingData> current(); // never null
    static std::shared_ptr<const LocalSettingData> read();    // from the static tables, on any thread
    void setupLocalSettingData();
    void readSettings(std::span<const GameSettingPtr> rows);

    int maxSwallowCount() const { return heroSwallowMaxCount > 0 ? heroSwallowMaxCount : 10; }
    struct SwallowBonus {
        float hp = 0, attack = 0, criticalRate = 0;
    };
    SwallowBonus swallowBonus(int element, int swallowCount) const; // of all steps so far
    // {"1001": 2} as definitions; unknown ids are logged and passed over
    std::vector<std::pair<ItemPtr, int>> itemsOf(const Dict& quantities) const;

private:
    void setSummonPrices();
};
