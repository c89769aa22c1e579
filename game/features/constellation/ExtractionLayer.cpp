/*
 * Shows the running star extraction with its miners and clock, and lets the player end it, give it
 * up or invite friends. showing() builds the screen, OnShowDone() starts the digging and the frame
 * calls, and onFrame() moves the clock and asks the server when _result is due. The screen works
 * on its own userStarExtract, which welcome() renews when friends join and stopDigging() clears.
 * An ending runs through stopDigging(): completeExtraction() adds a message and leads on, while
 * abandon() leaves the player here.
 */
#include "game/features/constellation/ExtractionLayer.h"

#include "engine/anim/Tween.h"
#include "engine/device/Reporting.h"
#include "engine/input/Input.h"
#include "engine/text/TextStore.h"
#include "game/core/DateTimeHelper.h"
#include "game/core/Texts.h"
#include "game/features/constellation/ExtractInvitationPopupController.h"
#include "game/features/constellation/UI_ConstellationStarNode.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/Entries.h"
#include "game/model/LocalSettingData.h"
#include "game/model/User.h"
#include "game/net/ServerConnection.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/PopupZManager.h"
#include "game/ui/TipsPopupController.h"

#include <fmt/format.h>

#include <cmath>

COMPONENT(ExtractionLayer)
LOBBY_SCREEN(ExtractionLayer, {.feature = "constellation",
                               .backKey = BackKey::Home,
                               .background = BGTag::None,
                               .backButton = false,
                               .music = "#bgm_3"})

namespace {
constexpr float aboveTheGround = 10.8f; // degrees that the camera looks below the star
constexpr int tipOfStars = 12;

// The difference of the timestamps is the default; a time listed under the star's reward_chip_rate
// takes its place.
float timeOf(const UserStarExtract& extraction) { // seconds that it takes, or took from its start
    auto time = static_cast<int>(extraction.end_ts - extraction.start_ts);
    readOptional(LocalSettingData::current()->starExtractTimeDict, fmt::to_string(extraction.star.reward_chip_rate),
                 time);
    // onFrame() divides by this, so equal timestamps must not give 0.
    return static_cast<float>(std::max(1, time));
}
} // namespace

// --- Opening

Routine ExtractionLayer::showing() {
    // Both views stay hidden while the server is asked, as setupUI() decides only afterwards which
    // of them fits.
    idleView->setActive(false);
    extractView->setActive(false);
    _result.reset();
    _news.reset();
    if (Extraction::lesson() == Extraction::Lesson::Done)
        if (auto info = co_await ServerConnection::GetInstance().ask(ActionGetConstellationInfo()))
            _news = info->reward_notice;
    setupUI();
    co_await LobbyScreen::showing();
}

// userStarExtract has to be set first: createSky(), seatEverybody() and the choice of the view
// read it.
void ExtractionLayer::setupUI() {
    userStarExtract = Extraction::running();
    createSky();
    idleView->setActive(!userStarExtract);
    extractView->setActive(userStarExtract != nullptr);
    constellationNameLabel->setText(localised("[[common_star_extract]]"));
    if (!userStarExtract) {
        idleMiner->show(User::current()->account_id);
        return idleMiner->play("idle02");
    }
    auto& star = userStarExtract->star;
    animGaChaTruck->setAnimation("mining01", true);
    constellationNameLabel->setText(localised(fmt::format("[[constellation_{}_name]]", star.constellationId)));
    starRateValueLabel->setText(localised(fmt::format("[[star_rate_{}_name]]", star.rate)));
    coordinateLabel->setText(
        filled(localised("[[common_star_coordinate]]"), {fmt::to_string(star.x), fmt::to_string(star.y)}));
    chip->show(star.reward_chip_rate, star.starReward);
    allow();
    seatEverybody();
}

void ExtractionLayer::createSky() {
    closeSky();
    skyView = SkyView::open(userStarExtract ? userStarExtract->star.constellationId : 0);
    if (!skyView || !userStarExtract) return;
    SkyPlace place(userStarExtract->star.x, userStarExtract->star.y);
    // Multiplied on the right, the tilt turns about the camera's own x axis, wherever in the sky
    // the star lies.
    skyView->look(turnTowards(place) * glm::angleAxis(glm::radians(aboveTheGround), glm::vec3(1, 0, 0)));
    auto* star = skyView->put("UI_ConstellationStarNode", place);
    if (!star) return;
    star->component<UI_ConstellationStarNode>()->init(std::make_shared<const StarData>(userStarExtract->star));
    constexpr float sizes[] = {4.4f, 3.4f, 2.5f}; // around what it holds, whatever its grade
    // The clamp keeps a grade outside 1 to 3 within the table: 5 counts as 3 and gets 2.5.
    star->setScale(star->scale() * sizes[std::clamp(userStarExtract->star.rate, 1, 3) - 1]);
    chipPlace->target = star;
}

// Clearing skyView lets hiding(), onDespawned() and createSky() call this in turn without
// despawning the same sky twice.
void ExtractionLayer::closeSky() {
    if (skyView) PoolHelper::QuickDespawn(PoolType::UI3D, &skyView->object());
    skyView = nullptr;
}

// Places beyond the first are held back in _arriving if the player has seen nobody arrive yet.
// With three users and nobody seen, place 0 shows at once, 1 and 2 wait for OnShowDone(), and
// place 3 offers its invite button. The first place has no such button, hence the index i - 1.
void ExtractionLayer::seatEverybody() {
    _seen.emplace(*userStarExtract);
    _arriving.clear();
    auto& users = userStarExtract->user_list;
    for (std::size_t i = 0; i < miners.size(); ++i) {
        bool taken = i < users.size(), here = taken && (i == 0 || _seen->knowsAnybody());
        miners[i]->object().setActive(here);
        nameTags[i]->setAlpha(0);
        if (i > 0) inviteButtonList[i - 1]->object().setActive(!taken);
        if (taken) seat(i);
        if (taken && !here) _arriving.push_back(i);
    }
}

void ExtractionLayer::seat(std::size_t place) {
    auto& user = userStarExtract->user_list[place];
    nameTagLabels[place]->setText(user.userName);
    miners[place]->show(user.accountId);
    miners[place]->play("idle00");
}

void ExtractionLayer::OnShowDone() {
    LobbyScreen::OnShowDone();
    // The exchange empties _news, so it is told once. While a star is being gathered only the
    // message appears; otherwise the screen's own tell() also leads on to the next star.
    if (auto news = std::exchange(_news, {}))
        start(userStarExtract ? Extraction::tell(*news) : tell(Extraction::tell(*news)));
    if (!userStarExtract) return;
    callEachFrame();
    for (std::size_t i = 0; i < miners.size(); ++i)
        if (miners[i]->object().activeSelf()) {
            miners[i]->play("mining00", static_cast<float>(i + 1) * 0.3f + 0.2f);
            showNameTag(i);
        }
    start(UI_StarMiner::soundOfDigging(), "digging");
    float delay = 0.2f;
    // The delays are 0.2, 0.6 and 1.0 seconds. arrive() erases from _arriving, but not before its
    // wait, so this loop is through by then.
    for (auto place : _arriving) start(arrive(place, std::exchange(delay, delay + 0.4f)), "arrival");
}

// A partner counts as seen only after the entrance has played to its end.
Routine ExtractionLayer::arrive(std::size_t place, float delay) {
    co_await seconds(delay);
    co_await miners[place]->dropIn();
    showNameTag(place);
    _seen->add(userStarExtract->user_list[place].accountId);
    std::erase(_arriving, place);
}

void ExtractionLayer::showNameTag(std::size_t place) {
    fadeTo(*nameTags[place], 1, 0.3f);
}

Routine ExtractionLayer::hiding() {
    // Saved before the first wait; the sky stays until the base class has finished hiding.
    if (_seen) _seen->save();
    co_await LobbyScreen::hiding();
    callEachFrame(false);
    closeSky();
}

void ExtractionLayer::onDespawned() {
    closeSky();
    LobbyScreen::onDespawned();
}

// --- While it runs

void ExtractionLayer::onFrame() {
    // Frame calls go on after the end, but the clock then belongs to completeExtraction() or
    // abandon().
    if (!userStarExtract) return;
    starLifeValueLabel->setText(Extraction::timeLeft(userStarExtract->star.validTo));
    timeLabel->setText(Extraction::timeLeft(userStarExtract->end_ts));
    auto left = static_cast<float>(userStarExtract->end_ts - DateTimeHelper::getCurrentTimeStamp());
    // The bar shows what is left: 1800 of 7200 seconds give 0.25, and a time that has run out
    // gives 0 instead of a negative value.
    extractProgressBar->setValue(std::clamp(left / timeOf(*userStarExtract), 0.0f, 1.0f));
    if (!_result.isDue() || runsRoutine("result")) return;
    allow();
    start(awaitResult(), "result");
}

void ExtractionLayer::allow() {
    Extraction::offerToFinish(*instantExtractButton, *instantExtractCreditLabel, false);
    Extraction::offerToFinish(*instantGroupExtractButton, *instantGroupExtractCreditLabel, true);
    stopExtractButton->setTouchable(Extraction::isOpen());
    for (auto& button : inviteButtonList) button->setTouchable(Extraction::isOpen());
}

// A tap is dropped, not queued, while a partner is still arriving or another deed runs.
void ExtractionLayer::act(Routine deed) {
    if (_arriving.empty() && !runsRoutine("deed")) start(std::move(deed), "deed");
}

// The signal goes out even without a reward; in that case the screen stays as it is.
Routine ExtractionLayer::finish(bool group) {
    auto reward = co_await Extraction::finish(group, true);
    OnInstantExtractionCompelete(*this);
    if (reward) co_await completeExtraction(Extraction::tell(*reward));
}

Routine ExtractionLayer::awaitResult() {
    if (auto notice = co_await _result.ask()) co_return co_await completeExtraction(Extraction::tell(*notice));
    // A button may have ended the extraction here while the answer was on its way.
    if (!userStarExtract) co_return;
    if (!Extraction::running()) co_return abandon(); // the player has heard of it elsewhere
    welcome();
}

// Needs a running extraction on both sides, which awaitResult() has checked. The exchange yields
// the old number of users, so only newcomers are seated: from two to three, just place 2 is filled
// and invite button 1 goes.
void ExtractionLayer::welcome() {
    auto known = std::exchange(userStarExtract, Extraction::running())->user_list.size();
    auto& users = userStarExtract->user_list;
    for (std::size_t i = known; i < std::min(users.size(), miners.size()); ++i) {
        seat(i);
        inviteButtonList[i - 1]->object().setActive(false);
        _arriving.push_back(i);
        start(arrive(i, 0.2f), "arrival");
    }
    allow();
}

Routine ExtractionLayer::completeExtraction(Routine news) {
    // Taken before stopDigging(), which clears userStarExtract.
    auto length = userStarExtract ? static_cast<float>(userStarExtract->end_ts - userStarExtract->start_ts) : 0;
    stopDigging("emo_happy");
    // Bar and clock run down together within a second: at 0.25 of 7200 seconds the clock shows
    // 1800 seconds. The message doesn't wait for this.
    auto runOut = [this, length](float left) {
        extractProgressBar->setValue(left);
        timeLabel->setText(DateTimeHelper::textFromTimeStamp(std::lrint(left * length), "H:mm:ss"));
    };
    change<float>([this] { return extractProgressBar->value(); }, runOut, 0, 1).target(object()).onEnd([this] {
        animGaChaTruck->setAnimation("mining02", true);
    });
    co_await tell(std::move(news));
}

// "The star is yours!" Then the player finds the next one.
Routine ExtractionLayer::tell(Routine news) {
    // A listener on OnClickExtractCompletePopUp takes over the way on; without one the player goes
    // to the sky.
    co_await std::move(news);
    if (OnClickExtractCompletePopUp.empty())
        co_await gotoConstellationLayer();
    else
        OnClickExtractCompletePopUp(*this);
}

Routine ExtractionLayer::giveUp() {
    if (co_await Extraction::giveUp()) abandon();
}

void ExtractionLayer::stopDigging(std::string_view animation) {
    userStarExtract = nullptr;
    stopRoutine("digging");
    // Arrivals read userStarExtract after their waits, so none may run on now that it is null.
    stopRoutine("arrival");
    for (auto& miner : miners)
        if (miner->object().activeSelf()) miner->play(animation);
    for (auto& button : inviteButtonList) button->object().setActive(false);
    allow();
}

void ExtractionLayer::abandon() {
    stopDigging("idle00");
    timeLabel->setText("0:00:00");
    animGaChaTruck->setAnimation("idle00", true);
}

Routine ExtractionLayer::gotoConstellationLayer() {
    // Held until the routine ends, so no tap gets between the pause and the change of screen.
    InputLock step;
    co_await seconds(1);
    openSky();
}

void ExtractionLayer::openSky() {
    LobbySceneController::GetInstance().open("ConstellationLayer");
}

void ExtractionLayer::OnInviteFriend() {
    if (_arriving.empty()) ExtractInvitationPopupController::open();
}

void ExtractionLayer::OnTipsButtonClick() {
    Reporting::GetInstance().event("Tips", "Click", "Extraction Layer Tips", 0);
    TipsPopupController::Show({tipOfStars});
}
