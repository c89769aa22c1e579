/*
 * Keeps what belongs to one hero in battle, such as its place, rules, seals, talents and skill
 * charge, and hands all work on hit points to the team it shares with the others. The two
 * createFrom functions fill it, then InGame_Team sets team. Until that is done, the hit point
 * methods must not be called, since they follow the pointer unchecked.
 */
#pragma once
#include "game/battle/data/InGameTalentData.h"
#include "game/battle/data/InGame_SkillData.h"
#include "game/battle/data/InGame_Team.h"
#include "game/model/HeroData.h"

class UserHero;
class UserHeroTeam;

// A hero in a mission, made from an owned or borrowed one.
class InGame_Hero final : public InGame_Character {
public:
    // The heroes own the team together, while the team refers back to them weakly, so no ownership
    // cycle keeps them alive.
    std::shared_ptr<InGame_Team> team;
    int userHeroId = 0, heroId = 0;
    Hero_Pos pos = Hero_Pos::Nil;
    int rarity = 0;
    std::string activeSkillName, activeSkillDesc; // texts in the player's language, empty for none
    bool isActiveSkillAvailible = false;
    int activeSkill_Max_CD = 0, activeSkill_Current_CD = 0; // what charges the active skill, and what is still missing
    // Leader rules must stay sorted by event if rulesFor is to search them.
    SkillRuleList leaderSkillDataList, activeSkillDataList;
    std::vector<SkillSeal> skillSealList;
    HeroData::PaperDollType paperDollType{};
    std::string soundAssetBundleInfo_activeSkill;
    std::string soundAssetBundleInfo_activeSkill_VO_List_sep_by_space;
    std::string soundAssetBundleInfo_fullStrike_VO_List_sep_by_space;
    InGameTalentData::List talentDataList;
    // team is not among these fields; InGame_Team::join sets it.
    FIELDS(InGame_Hero, InGame_Character, userHeroId, heroId, pos, rarity, activeSkillName, activeSkillDesc,
           isActiveSkillAvailible, activeSkill_Max_CD, activeSkill_Current_CD, leaderSkillDataList, activeSkillDataList,
           skillSealList, paperDollType, soundAssetBundleInfo_activeSkill,
           soundAssetBundleInfo_activeSkill_VO_List_sep_by_space, soundAssetBundleInfo_fullStrike_VO_List_sep_by_space,
           talentDataList)

    static std::vector<std::shared_ptr<InGame_Hero>> createFrom(const UserHeroTeam& team);
    static std::shared_ptr<InGame_Hero> createFrom(const UserHero& userHero, Hero_Pos jobRoll);

    bool isActiveSkillCD_Ready() const { return activeSkill_Current_CD < 1; }
    // A negative diff charges the skill: 2 with a diff of -3 stops at 0. Only this lower end is
    // held, not the maximum.
    void updateActiveSkillCD(int diff) { activeSkill_Current_CD = std::max(0, activeSkill_Current_CD + diff); }
    // The longest seal in force, in rounds; 0 for none
    int maxSkillSealTurn_ActiveSkill() const { return longestSeal(&SkillSeal::activeSkillSeal); }
    int maxSkillSealTurn_LeaderSkill() const { return longestSeal(&SkillSeal::leaderSkillSeal); }
    bool isInSkillSeal_ActiveSkill() const { return maxSkillSealTurn_ActiveSkill() > 0; }
    bool isInSkillSeal_LeaderSkill() const { return maxSkillSealTurn_LeaderSkill() > 0; }

    // These act on the shared pool, so calling one for each of several heroes applies the change
    // several times.
    void updateHpMaxAndCurrent(bool proportional) override { team->updateHpMaxAndCurrent(proportional); }
    void updateCurrentHp(std::int64_t diff) override { team->updateCurrentHp(diff); }
    void updateCurrentAssignedHp(std::int64_t hp) override { team->updateCurrentAssignedHp(hp); }
    // Converts by number, Leader to P_1 and Friend to P_5, so both enums must keep the same order.
    General_Pos general_pos() const override { return static_cast<General_Pos>(pos); }
    InGame_Hero* asHero() override { return this; }
    const InGame_Hero* asHero() const override { return this; }

private:
    const HitPoints& hitPoints() const override { return team->hitPoints; }
    int longestSeal(bool SkillSeal::* kind) const;
};
