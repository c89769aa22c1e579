#pragma once
#include "game/features/constellation/Extraction.h"
#include "game/features/constellation/SkyView.h"
#include "game/features/constellation/UI_ConstellationControlMarker.h"
#include "game/features/constellation/UI_ConstellationExtractDetail.h"
#include "game/features/constellation/UI_ConstellationStarDetail.h"
#include "game/features/constellation/UI_ConstellationStarTracer.h"
#include "game/features/constellation/UI_StarDeterminedMarker.h"
#include "game/features/constellation/UI_StarFocusMarker.h"
#include "game/hub/LobbyScreen.h"

// The sky of a constellation, which the player turns and on which he finds stars to look at and to gather.
// Constellation 0 is where he learns it: it has one star, and nothing there costs anything.
class SelectConstellationLayer : public LobbyScreen {
public:
    struct SelectConstellationLayerInfo : LayerInfo {
        int constellationId = 0;
        bool moveToExtractStar = false; // begins at the star that the player gathers
        FIELDS(SelectConstellationLayerInfo, NoFields, constellationId, moveToExtractStar)
    };
    void init(const LayerInfo& info) override;
    void OnShowDone() override;

    void OnCoordinateClick();
    void OnFindStar(SkyPlace place); // or the empty place
    void OnInstantCompleteExtraction() { start(finish(false), "extraction"); }
    void OnInstantCompleteGroupExtraction() { start(finish(true), "extraction"); }
    void OnStopExtraction() { start(giveUp(), "extraction"); }
    void OnCheckProgress(); // the screen of the running extraction

    int constellationId() const { return _info.constellationId; }
    UI_ConstellationStarNode* TargetStar() const { return targetStar; }
    UI_ConstellationStarNode* FindStar(SkyPlace place) const;
    ConstellationController2& inputController() { return _sky; }
    const std::vector<Ref<UI_ConstellationStarNode>>& stars() const { return starList; }

    // For a guide through the sky
    Signal<SelectConstellationLayer&> OnDetermineCallback, OnExtractionBegin, OnInstantExtractionCompelete,
        OnClickExtractCompletePopUp;

    Ref<Panel> startUpPanel;
    Ref<Label> startUpConstellationLabel, constellationNameLabel, starRateValueLabel, coordinateLabel;
    Ref<Object> determinedMarkerContainer, focusMarkerContainer, starRate, starPower, nextStep;
    Ref<Label> nextStepLabel, nextStepNumber;
    Ref<Button> coordinateBtn;
    Ref<FollowTarget> extractMarker;
    Ref<UI_ConstellationControlMarker> marker;
    Ref<UI_ConstellationStarDetail> starDetail;
    Ref<UI_ConstellationExtractDetail> extractDetail;
    Ref<UI_ExtractStateButton> extractState;
    FIELDS(SelectConstellationLayer, LobbyScreen, startUpPanel, startUpConstellationLabel, constellationNameLabel,
           starRateValueLabel, coordinateLabel, determinedMarkerContainer, focusMarkerContainer, starRate, starPower,
           nextStep, nextStepLabel, nextStepNumber, coordinateBtn, extractMarker, marker, starDetail, extractDetail,
           extractState)
    OPERATIONS(SelectConstellationLayer, LobbyScreen, OnCoordinateClick, OnInstantCompleteExtraction,
               OnInstantCompleteGroupExtraction, OnStopExtraction, OnCheckProgress)

protected:
    void onCreated() override;
    void onFrame() override;
    void onDespawned() override;
    Routine showing() override;
    Routine hiding() override;

private:
    // The sky and what is on it
    void openSky();
    Returning<StarDataList> loadStars();
    void GenerateConstellationStars(const StarDataList& stars);
    UI_ConstellationStarNode* GeneratelStar(StarDataPtr star);
    void passTime(); // stars are born and fade
    void OnStarExpired(UI_ConstellationStarNode& node);
    void clearSky();
    UI_ConstellationStarNode* nodeOf(int starId) const;
    void replace(const StarDataPtr& star);

    // Where the player looks
    void moveToExtractingStar();
    void LoadLastPosition();
    void SaveLastPosition();
    void SetTarget(UI_ConstellationStarNode* star);
    void OnFocusStar(int starId);
    void CreateMarkerOnDeterminedStar(UI_ConstellationStarNode& star);
    void markExtraction(); // and the next step in the lesson
    Routine visitOther();

    // What he does
    void OnDetermine(const StarDataPtr& star);
    Routine extract(StarDataPtr star, bool publicExtraction);
    Routine finish(bool group);
    Routine giveUp();
    void offerOptions();
    void watchExtraction();
    Routine awaitResult();
    Routine celebrate(Routine news);
    void showExtraction(); // as it is now

    SelectConstellationLayerInfo _info;
    ConstellationController2 _sky;
    Ref<SkyView> _view;
    Ref<UI_ConstellationStarNode> targetStar;
    std::vector<Ref<UI_ConstellationStarNode>> starList;
    StarDataList remainStarDataList; // not born yet
    Ref<UI_ConstellationStarTracer> _tracer;
    ResultWatch _result;
    std::int64_t _second = 0; // that the sky shows
};
