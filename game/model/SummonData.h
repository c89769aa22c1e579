#pragma once
#include "engine/data/Value.h"
#include "game/core/DataModelBase.h"
#include "game/core/TimeWindow.h"

#include <memory>
#include <string>

// Rows of tbl_hero_summon: banners, and chips that turn into a hero

struct SummonData : DataModelBase {
    int hero_summon_id = 0;
    int type = 0; // 1 the banner, 2 chips, 3 and 4 special banners
    int hero_id = 0;
    std::string requirement, reward, extra;
    std::optional<std::string> valid_from, valid_to;
    Dict requirementDict, rewardDict, extraDict;
    FIELDS(SummonData, DataModelBase, hero_summon_id, type, hero_id, requirement, reward, extra, valid_from, valid_to)

    bool eventValid() const { return TimeWindow(valid_from, valid_to).isOpenNow(); }

protected:
    void parse() override;
};

// What a summon takes of its requirement: credit, else the last of the things that there are; empty if it isn't for
// sale
Dict summonPayment(const Dict& requirement);

struct SummonPromoData : SummonData {
    std::string name;
    bool forceGold = false;
    FIELDS(SummonPromoData, SummonData, name)

    std::string bannerAssetKey() const; // empty for none
    std::string listBannerAssetKey() const;
    int credit() const;      // the price of one summon, 0 if the banner gives none
    int comboCredit() const; // and of ten
    // Seconds since 1970 as the clocks in the game's time zone show them; the earliest time without a text
    std::int64_t GetStartDate() const;
    std::int64_t GetEndDate() const;

protected:
    void parse() override;
};

struct SummonChipData : SummonData {
    int requirementItemId = 0, requirementItemCount = 0; // the chips
    int requirementCoin = 0;

protected:
    void parse() override;
};
