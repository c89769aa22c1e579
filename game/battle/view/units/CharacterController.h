#pragma once
#include "game/battle/flow/BattleDisplay.h"
#include "game/battle/view/sequencer/PCSController.h"
#include "game/battle/view/units/Enemy.h"
#include "game/battle/view/units/Hero.h"

// Some stories show an enemy in another shape at first.
struct StoryShape {
    int map_id, enemy_id;
    const char* asset_key;
    int displaySize; // 0: its own
    static const StoryShape* find(int map_id, int enemy_id);
};

// The fighters on the field and what they do together. Each period ends when everything that it started is over.
class CharacterController : public Component {
public:
    void spawnCharacters(BattleView& battle, bool isStoryMode);
    BattleUnit& unitOf(const InGame_Character& character) const { return *_units.at(&character); }
    Hero& heroOf(const InGame_Hero& hero) const { return static_cast<Hero&>(unitOf(hero)); }
    Enemy& enemyOf(const InGame_Enemy& enemy) const { return static_cast<Enemy&>(unitOf(enemy)); }
    std::vector<Hero*> heroes() const;
    std::vector<Enemy*> enemies() const;
    static glm::vec2 getSpawnPosition(bool forHero, InGame_Character::General_Pos pos);

    Routine runHeroesNormalAttackPeriod(AttackRound round);
    Routine runEnemiesNormalAttackPeriod(AttackRound round);
    Routine runCharacterStateDamagedPeriod(AttackRound round);
    Routine runSkillDamagedPeriod(std::vector<MakeDamageData> damages); // of passive skills
    Routine heroActiveSkillTrigger(InGame_Hero& hero, SkillEffectOutput output);
    Routine enemySkillTrigger(InGame_Enemy& enemy, SkillEffectOutput output, std::string skillName,
                              std::string asset_key, std::string soundCues);

    void onTargetMarkerClick(Enemy& enemy); // it becomes the heroes' target, or ceases to be it
    Routine playLeaderSkillFx(InGame_Hero& hero);
    void updateEnemiesCountDown();
    void updateEnemiesArrowEnabled(bool enabled);

private:
    template <class Unit>
    Unit& spawn(InGame_Character& character, int displaySize); // with everything that every unit has
    Routine damagedPeriod(std::vector<MakeDamageData> losses);
    // How far from its first target's middle each of them strikes: side by side with others who have the same one
    std::vector<float> placesBeside(const std::vector<MakeDamageData>& attacks) const;
    Routine normalAttack(BattleUnit& attacker, PCSController::Act act);
    // "0.5:sfx_031,1.2:sfx_032": seconds and sounds
    Routine playActiveSkillSFX(std::string cues, float delay);

    BattleView* _battle = nullptr;
    std::map<const InGame_Character*, Ref<BattleUnit>> _units;
    bool _cameraRode = false;    // to a hero's skill; once a battle is enough
    InGame_EnemyList _enemyList; // of this battle: once it is won, the run has those of the next one
};
