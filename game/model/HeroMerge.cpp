/*
 * Works out the level, talent slots and talents of a merged hero from those that go into it. Each
 * material's level is turned back into experience, a share of it is pooled, and the pool is spent
 * on the level table of the result. Talents compete within their group, and the best fill the
 * averaged slots.
 */
#include "game/model/HeroMerge.h"

#include "game/model/LocalSettingData.h"

#include <algorithm>
#include <cmath>

namespace {
// The rarer a hero is, the more of what he has learned goes on.
float share(int rarity) {
    // Rarity 1 passes on 0.2 and rarity 3 passes on 0.4; the share stays between 0.1 and 0.7.
    return std::min(0.7f, std::max(0.1f, static_cast<float>(rarity + 1) * 0.1f));
}

// With rows of 100 and 150 for levels 1 and 2, a hero at level 3 with 20 exp has learned 270.
int learned(const MergeMaterial& hero) {
    int exp = hero.exp;
    for (auto& row : LocalSettingData::current()->heroLevelDataList)
        if (row->exp_type == hero.heroData->exp_type && row->level < hero.level) exp += row->exp;
    return exp;
}

int levelFor(const HeroData& hero, float exp) {
    auto& rows = LocalSettingData::current()->heroLevelDataList;
    int level = 1;
    float left = exp;
    // With rows of 100 and 150, 250 exp reaches level 3. A missing row ends the climb, as does
    // max_level.
    while (level < hero.max_level) {
        auto row = rows.find(hero.exp_type, level);
        // Exactly what the first level asks for isn't enough.
        if (!row || static_cast<float>(row->exp) >= exp || left < static_cast<float>(row->exp)) break;
        left -= static_cast<float>(row->exp);
        ++level;
    }
    return level;
}
} // namespace

MergeMaterial MergeMaterial::of(const UserHero& hero) {
    // The definition is borrowed, so something else must keep it alive while the material is used.
    MergeMaterial material{hero.heroData.get(), hero.level, hero.exp, hero.talentSlot};
    for (auto& [slot, talent] : hero.talentDict) material.talents.emplace_back(talent.talent_id, talent.talent_lv);
    return material;
}

MergedHero MergedHero::of(const HeroData& result, std::span<const MergeMaterial> materials) {
    MergedHero merged;
    // Also keeps the average below from dividing by zero.
    if (materials.empty()) return merged;
    auto& table = LocalSettingData::current()->heroTalentDataList;
    float exp = 0;
    int slots = 0;
    struct Talent {
        int group, rate;
        std::pair<int, int> entry;
        auto worth() const { return std::pair(rate, entry.second); } // of equal ones the one that was raised further
    };
    std::vector<Talent> best;
    for (auto& hero : materials) {
        exp += static_cast<float>(learned(hero)) * share(hero.heroData->rarity);
        slots += hero.talentSlots;
        for (auto& entry : hero.talents) {
            auto talent = table.find(entry.first);
            // Talents that the table doesn't know are dropped.
            if (!talent) continue;
            Talent offered{talent->group, talent->rate, entry};
            auto same = std::ranges::find(best, talent->group, &Talent::group);
            if (same == best.end())
                best.push_back(offered);
            else if (offered.worth() > same->worth())
                *same = offered;
        }
    }
    merged.level = levelFor(result, std::floor(exp));
    // The average is rounded down: 2, 2 and 1 slots give 5 / 3 = 1.
    merged.talentSlots = std::max(1, slots / static_cast<int>(materials.size()));
    // Higher rate first, then higher level; equals keep the order in which their groups were first
    // met.
    std::ranges::stable_sort(best, std::greater(), &Talent::worth);
    for (auto& talent : best)
        if (std::ssize(merged.talents) < merged.talentSlots) merged.talents.push_back(talent.entry);
    return merged;
}
