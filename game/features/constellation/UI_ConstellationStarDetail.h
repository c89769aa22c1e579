#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Toggle.h"
#include "game/features/constellation/UI_StarChip.h"
#include "game/features/constellation/UI_StarMiner.h"
#include "game/model/StarData.h"

// What is known of the star in the middle, and what the player can do with it. Slides in from below.
class UI_ConstellationStarDetail : public Component {
public:
    void Show(StarDataPtr star);
    void Hide();
    void OnDeterminie(); // looks closer, for crystals
    void OnExtract();
    bool asks() const { return runsRoutine("ask"); } // the player, or the server after him

    Signal<StarDataPtr> determined;       // the star with what it holds
    Signal<StarDataPtr, bool> extracting; // the player wants it; whether friends may come

    Ref<UI_StarChip> chip;
    Ref<Label> determineCostLabel, energyCostLabel, extractCountLabel, lifeTimeValueLabel, extractTimeLabel,
        instantExtractCreditLabel;
    Ref<Toggle> checkBox;
    Ref<Button> determineButton, extractButton, instantExtractButton, stopExtractButton;
    Ref<Object> detailControl, extractControl, gatheredControl, otherGathered;
    Ref<UI_StarMiner> miner;
    FIELDS(UI_ConstellationStarDetail, NoFields, chip, determineCostLabel, energyCostLabel, extractCountLabel,
           lifeTimeValueLabel, extractTimeLabel, instantExtractCreditLabel, checkBox, determineButton, extractButton,
           instantExtractButton, stopExtractButton, detailControl, extractControl, gatheredControl, otherGathered,
           miner)
    OPERATIONS(UI_ConstellationStarDetail, NoOperations, OnDeterminie, OnExtract)

private:
    void fill();
    void allow(); // the buttons that make sense
    std::optional<int> GetDetermineCost() const;
    Routine slide(bool in);
    Routine count();
    Routine determine();
    Routine askToExtract();

    StarDataPtr _star;
};
