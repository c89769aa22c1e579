#pragma once
#include "game/battle/data/EnemyData.h"
#include "game/battle/data/EnemySkillPool.h"
#include "game/battle/data/InGame_Character.h"
#include "game/model/Reward.h"

#include <memory>

class InGame_Enemy final : public InGame_Character {
public:
    int enemy_id = 0;
    int display_size = 0;
    Enemy_Pos pos = Enemy_Pos::P_Nil;
    HitPoints ownHitPoints;
    int max_CD = 0, current_CD = 0; // rounds between two of its attacks, and to the next
    bool isTargeted = false;        // marked by the player
    bool isBoss = false;
    bool revived = false;
    bool isAttackBeforeDeath = false; // fell with a skill that answers its death
    std::optional<Reward> dropReward;
    int actionCount = 0;
    std::vector<EnemySkillPool> enemySkillPoolList;
    int currentSkillPoolIdx = -1; // none yet
    SkillRuleList passiveSkillDataList;
    FIELDS(InGame_Enemy, InGame_Character, enemy_id, display_size, pos, ownHitPoints, max_CD, current_CD, isTargeted,
           isBoss, revived, isAttackBeforeDeath, dropReward, actionCount, enemySkillPoolList, currentSkillPoolIdx,
           passiveSkillDataList)

    // From an entry of the mission's data, the definitions of its enemies and all its skills. Without a definition the
    // enemy gets the default picture and a log line.
    static std::shared_ptr<InGame_Enemy> createFrom(const EnemyDataList& allEnemyData, const Dict& enemyDataDict,
                                                    Enemy_Pos pos, const Dict& allSkillDataDict);

    void place(Enemy_Pos pos); // its passive skills are signed with its place, so that equal enemies don't share them
    bool updateEnemyCD_And_ResetIfAction(); // true: it acts this round
    EnemySkillPool* currentSkillPool();

    void updateHpMaxAndCurrent(bool proportional) override;
    void updateCurrentHp(std::int64_t diff) override;
    void updateCurrentAssignedHp(std::int64_t hp) override { ownHitPoints.currentHp = hp; }
    General_Pos general_pos() const override { return pos; }
    InGame_Enemy* asEnemy() override { return this; }
    const InGame_Enemy* asEnemy() const override { return this; }

private:
    const HitPoints& hitPoints() const override { return ownHitPoints; }
};
using InGame_EnemyList = std::vector<std::shared_ptr<InGame_Enemy>>;
