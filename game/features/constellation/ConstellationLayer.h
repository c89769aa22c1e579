/*
 * A lobby screen in two steps: showing() fills it and puts a notice aside, and OnShowDone() tells
 * that notice once the screen is there.
 */
#pragma once
#include "engine/ui/ScrollView.h"
#include "game/features/constellation/Extraction.h"
#include "game/features/constellation/UI_ConstellationNode.h"
#include "game/features/constellation/UI_StarMiner.h"
#include "game/hub/LobbyScreen.h"

// All constellations, how many of their stars are left, and the star that the player gathers
class ConstellationLayer : public LobbyScreen {
public:
    void onViewExtractingStar(); // on its sky
    void onViewExtractStatus();  // the screen of the extraction
    // Collected afresh at each call; don't keep the pointers, as the next showing() despawns these
    // nodes.
    std::vector<UI_ConstellationNode*> ConstellationNodeList() const;

    Ref<ScrollView> scrollView;
    Ref<Object> chipContainer, nextStep;
    Ref<Label> totalExtractCountLabel, friendExtractCountLabel, invitationCountLabel, nextStepLabel;
    Ref<UI_StarMiner> miner;
    FIELDS(ConstellationLayer, LobbyScreen, scrollView, chipContainer, nextStep, totalExtractCountLabel,
           friendExtractCountLabel, invitationCountLabel, nextStepLabel, miner)
    OPERATIONS(ConstellationLayer, LobbyScreen, onViewExtractingStar, onViewExtractStatus)

protected:
    Routine showing() override;
    void OnShowDone() override;

private:
    void GenerateConstellation(const ConstellationInfo& info);
    // Without a stock the node is added all the same, but SetStock() isn't called.
    void add(const ConstellationData& data, std::optional<float> stock);
    void onConstellationNodeBtnClick(const ConstellationData& data);

    // Set by showing() and emptied by OnShowDone(); no value means no news.
    std::optional<ExtractionNotice> _news;
};
