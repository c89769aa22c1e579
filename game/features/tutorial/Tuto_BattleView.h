#pragma once
#include "game/battle/view/BattleView.h"
#include "game/ui/guide/Guide.h"

// A battle that teaches, on the screen: with a way out, and the first one without what a beginner has no use for.
class Tuto_BattleView : public BattleView {
public:
    void showTeam() { hud().team->object().setScale(1); } // its skills and hit points
    void lookAtEnemies(bool look);
    Routine bossArrives(std::string spineName); // when everybody thinks it is over

    // Places of the battle for the finger
    GuideMark markOn(const std::vector<IntVector2>& way, const std::vector<IntVector2>& free) const;
    GuideMark markOn(const InGame_Enemy& enemy) const;
    GuideMark markOn(const InGame_Hero& hero) const; // his place in the team's row
    static GuideMark markOnSkill() { return {.tag = "skill", .finger = {{445, -90}}}; }

    Routine openBattle(Opening opening) override;
    Routine announceMission() override { return {}; }
    Returning<bool> offerContinue(int, Reward) override { return {}; } // he goes on in any case
    Routine chestOpened(Dice chest, std::vector<ShownReward> rewards) override;
    void leaveBattle(Next) override;
    void hideWayOut() { _wayOut->setActive(false); }

protected:
    glm::vec3 rewardAnchor() const override;

private:
    class Tuto_GameController& lesson() const;
    void bare();
    void leaderToMiddle();
    glm::vec2 onCanvas(glm::vec3 place) const;
    Ref<Object> _wayOut;
};
