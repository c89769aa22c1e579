#pragma once
#include "engine/data/OrderedMap.h"
#include "game/model/HeroData.h"
#include "game/model/SkillData.h"
#include "game/model/TalentData.h"

enum class FriendStatus { NotFriend, Friend, Invited, Being_invited };
ENUMERATORS(FriendStatus, NotFriend, Friend, Invited, Being_invited)

class UserHero;
// Records of the account are shared and never changed: a change is a copy that takes the record's place.
using UserHeroPtr = std::shared_ptr<const UserHero>;

// A hero that the player owns; or another player's, marked as a friend's; or one only made to be shown, marked as a
// dummy.
class UserHero : public DataModelBase {
public:
    int userHeroId = 0, heroId = 0;
    int level = 0, exp = 0;
    int attack = 0, hp = 0, critical = 0; // as the server computed them, without the swallow bonus
    float criticalChance = 0;             // a fraction
    int swallowCount = 0;
    float damageRate = 0, defenseRate = 0;
    int activeSkillLevel = 0, activeSkillExp = 0, activeSkillCountdown = 0;
    int nextLevelExp = 0;
    bool locked = false, isNew = false;
    HeroDataPtr heroData;      // null for an unknown definition
    std::vector<int> teamList; // the teams that hold this hero
    int talentSlot = 0;
    OrderedMap<int, UserHeroTalentData> talentDict; // by slot, from 1, in the order in which the server lists them
    std::vector<LeaderSkillData> leaderSkillDataList;
    std::string activeSkillName, activeSkillDesc; // localisation keys
    std::vector<ActiveSkillData> activeSkillDataList;
    bool isFriendUserHero = false;
    FriendStatus friendStatus{};
    bool isDummyUserHero = false;
    FIELDS(UserHero, DataModelBase, userHeroId, heroId, level, exp, attack, hp, critical, criticalChance, swallowCount,
           damageRate, defenseRate, activeSkillLevel, activeSkillExp, activeSkillCountdown, nextLevelExp, locked, isNew,
           heroData, teamList, talentSlot, talentDict, leaderSkillDataList, activeSkillName, activeSkillDesc,
           activeSkillDataList, isFriendUserHero, friendStatus, isDummyUserHero)

    UserHero() = default;
    // From a reply; throws if something required is missing or malformed. Another player's hero says less of itself.
    explicit UserHero(const Dict& source);
    UserHero(const Dict& source, FriendStatus friendStatus);

    // With what swallowing other heroes has added
    float exHp() const;
    float exAttack() const;
    float exCriticalRate() const;
    float realHp() const { return static_cast<float>(hp) + exHp(); }
    float realAtk() const { return static_cast<float>(attack) + exAttack(); }
    float realCritical() const { return static_cast<float>(critical); }
    float realCriticalChance() const { return criticalChance; }

    std::string CriticalChancePercentage() const; // "25%"
    bool isActiveSkillAvailible() const;
    bool reachedMaxLevel() const { return heroData && level >= heroData->max_level; }
    int count() const; // owned heroes with the same number in the catalogue
    static bool checkIfSameZodiacWithUser(const UserHero& userHero);

    // A hero to show: a definition at a level, and, for previews, made out of an existing hero.
    static std::shared_ptr<UserHero> CreateDummyHero(int hero_id, int level, int swallowCount);
    static std::shared_ptr<UserHero> CreateDummyHero(int hero_id, const UserHero& userHero, int level,
                                                     int swallowCount);
    static std::shared_ptr<UserHero> atHisBest(int hero_id, int swallowCount);
    struct ActiveSkillProperties {
        int level = 0, exp = 0, countdown = 0;
    };
    static ActiveSkillProperties calculateActiveSkillProperties(const SkillData& skill, int level, int exp);

private:
    void readCommon(const Dict& source);
};
