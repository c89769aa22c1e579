#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/FollowTarget.h"
#include "engine/ui/Label.h"
#include "engine/ui/ProgressBar.h"
#include "game/features/constellation/Extraction.h"
#include "game/features/constellation/SeenPartners.h"
#include "game/features/constellation/SkyView.h"
#include "game/features/constellation/UI_StarChip.h"
#include "game/features/constellation/UI_StarMiner.h"
#include "game/hub/LobbyScreen.h"

// The star that the player gathers: who digs for it, how long it takes, and what may be done about that
class ExtractionLayer : public LobbyScreen {
public:
    void OnShowDone() override;

    void OnTipsButtonClick();
    void OnInviteFriend();
    void OnCompleteExtraction() { act(finish(false)); }
    void OnCompleteGroupExtraction() { act(finish(true)); }
    void OnStopExtraction() { act(giveUp()); }
    void openSky();

    // For a guide. Who listens to the latter decides where the player goes next.
    Signal<ExtractionLayer&> OnInstantExtractionCompelete, OnClickExtractCompletePopUp;

    Ref<Object> idleView, extractView;
    Ref<UI_StarMiner> idleMiner;
    Ref<Label> constellationNameLabel, starRateValueLabel, starLifeValueLabel, coordinateLabel, timeLabel,
        instantExtractCreditLabel, instantGroupExtractCreditLabel;
    Ref<UI_StarChip> chip;
    Ref<FollowTarget> chipPlace; // goes with the star
    Ref<ProgressBar> extractProgressBar;
    Ref<SkeletonAnimation> animGaChaTruck;
    std::vector<Ref<UI_StarMiner>> miners; // four places
    std::vector<Ref<Widget>> nameTags;
    std::vector<Ref<Label>> nameTagLabels;
    std::vector<Ref<Button>> inviteButtonList; // of the last three
    Ref<Button> instantExtractButton, instantGroupExtractButton, stopExtractButton;
    FIELDS(ExtractionLayer, LobbyScreen, idleView, extractView, idleMiner, constellationNameLabel, starRateValueLabel,
           starLifeValueLabel, coordinateLabel, timeLabel, instantExtractCreditLabel, instantGroupExtractCreditLabel,
           chip, chipPlace, extractProgressBar, animGaChaTruck, miners, nameTags, nameTagLabels, inviteButtonList,
           instantExtractButton, instantGroupExtractButton, stopExtractButton)
    OPERATIONS(ExtractionLayer, LobbyScreen, OnTipsButtonClick, OnInviteFriend, OnCompleteExtraction,
               OnCompleteGroupExtraction, OnStopExtraction, openSky)

protected:
    void onFrame() override;
    void onDespawned() override;
    Routine showing() override;
    Routine hiding() override;

private:
    void setupUI();
    void createSky();
    void closeSky();
    void seatEverybody();
    void seat(std::size_t place);
    void allow(); // the buttons that make sense
    void act(Routine deed);
    Routine arrive(std::size_t place, float delay);
    void showNameTag(std::size_t place);
    Routine finish(bool group);
    Routine giveUp();
    Routine awaitResult();
    void welcome(); // who has come since
    Routine completeExtraction(Routine news);
    void stopDigging(std::string_view animation);
    void abandon();
    Routine tell(Routine news);
    Routine gotoConstellationLayer();

    std::shared_ptr<const UserStarExtract> userStarExtract; // as the screen shows it; null once it is over
    std::optional<SeenPartners> _seen;
    std::vector<std::size_t> _arriving; // places
    std::optional<ExtractionNotice> _news;
    ResultWatch _result;
    Ref<SkyView> skyView;
};
