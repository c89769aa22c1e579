#pragma once
#include "engine/scene/Component.h"
#include "game/battle/skills/SkillEffectOutput.h"
#include "game/battle/view/sequencer/PCSTree.h"

class BattleUnit;
class BattleView;

// Plays the attacks and skills of one unit. Everything that a sequence has to show is shown when it ends, whatever its
// tree forgets: the rest of the damage lands at once, and the effects that nobody ran run then.
class PCSController : public Component {
public:
    struct Act {
        std::vector<MakeDamageData> damages;
        std::vector<std::pair<int, std::vector<Routine>>> effects; // by skill id
        std::function<void(BattleUnit&)> targetDone = {};          // once for each record and target: its last hit
        float aside = 0;    // several who strike the same target stand side by side
        bool brief = false; // without the camera
    };
    void init(BattleView& battle, BattleUnit& unit) { _battle = &battle, _unit = &unit; }

    // Without a tree it only shows what has to be shown. Ends when the tree's end was reached and all damage and
    // effects were shown; ornaments may go on.
    Routine runPCS(std::shared_ptr<const PCSTree> tree, Act act);

private:
    struct Sequence;
    BattleView* _battle = nullptr;
    BattleUnit* _unit = nullptr;
};
