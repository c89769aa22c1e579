/*
 * Lets the player look around a constellation's sky, pick a star and have it gathered. Input goes
 * from marker to _sky, whose signals come back as star ids; onFrame() turns the view accordingly,
 * and SetTarget() opens the panel of the chosen star. starList holds the nodes and _sky.starList
 * their places, so both change together, while stars whose time hasn't come wait in
 * remainStarDataList. markExtraction() brings the marks up to date and has to follow a change of
 * target, star or running extraction. A constellationId below 1 is the lesson's sky, whose star is
 * made here and not loaded.
 */
#include "game/features/constellation/SelectConstellationLayer.h"

#include "engine/anim/Tween.h"
#include "engine/base/Random.h"
#include "engine/text/TextStore.h"
#include "game/core/DateTimeHelper.h"
#include "game/core/InfoController.h"
#include "game/core/JsonText.h"
#include "game/core/Texts.h"
#include "game/core/UserDefaultZManager.h"
#include "game/features/constellation/CoordinatePopupController.h"
#include "game/features/constellation/ExtractOptionsPopupController.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/Entries.h"
#include "game/model/LocalSettingData.h"
#include "game/model/User.h"
#include "game/net/ServerConnection.h"
#include "game/ui/FXLManager.h"
#include "game/ui/GeneralPopupController.h"
#include "game/ui/LayerController.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/PopupZManager.h"
#include "game/ui/SoundZManager.h"

#include <boost/json/serialize.hpp>
#include <fmt/format.h>

#include <cmath>

COMPONENT(SelectConstellationLayer)
LOBBY_SCREEN(SelectConstellationLayer, {.background = BGTag::None, .music = "#bgm_3"})

namespace {
constexpr std::string_view kConstellationLastPositionTag = "Constellation_Last_Position",
                           kGetSystemStarsTs = "kGetSystemStarsTs";
constexpr std::int64_t systemStarsLast = 3 * 60 * 60;
constexpr float starRadius = 6, portalRadius = 9; // degrees from their middles
constexpr float portalDistance = 6;
constexpr float startUpTime = 1.5f, startUpFade = 0.5f;

std::string nameOf(int constellation) {
    if (constellation < 1) return localised("[[constellation_0_name]]");
    auto data = LocalSettingData::current()->constellationList.find(constellation);
    return data ? localised(data->name) : "";
}
SkyPlace placeOf(const StarData& star) {
    return {star.x, star.y};
}
Dict lastPositions() {
    return parseJsonObject(
        UserDefaultZManager::GetInstance().Load<std::string>(kConstellationLastPositionTag, FileType::UserDefault));
}
} // namespace

void SelectConstellationLayer::onCreated() {
    LobbyScreen::onCreated();
    marker->OnStart.add(this, [this] { _sky.OnStart(); });
    marker->OnMove.add(this, [this](glm::vec2 way) { _sky.OnMove(way); });
    marker->OnStop.add(this, [this] { _sky.OnStop(); });
    marker->OnTap.add(this, [this](glm::vec2 at) { _sky.snapNear(at); });
    marker->OnPinch.add(this, [this](float closer) { _sky.pinch(closer); });
    _sky.focused.add(this, [this](int star) { OnFocusStar(star); });
    // nodeOf() gives null for a star that has left the sky meanwhile, which SetTarget() takes as a
    // release.
    _sky.targeted.add(this, [this](int star) { SetTarget(nodeOf(star)); });
    _sky.released.add(this, [this] {
        SetTarget(nullptr);
        // The extraction's panel can be open without a target, and then SetTarget(nullptr) returns
        // before closing it.
        if (extractDetail->isOpen()) extractDetail->Hide(), markExtraction();
    });
    // hiding() looks for this routine by its name.
    _sky.atPortal.add(this, [this] { start(visitOther(), "visit"); });
    extractState->object().component<Button>()->clicks.add(this, [this] {
        if (auto running = Extraction::running()) extractDetail->Show(*running), markExtraction();
    });
    extractDetail->more.add(this, [this] { offerOptions(); });
    extractDetail->completed.add(this, [this] { watchExtraction(); });
    starDetail->determined.add(this, [this](StarDataPtr star) { OnDetermine(star); });
    starDetail->extracting.add(
        this, [this](StarDataPtr star, bool shared) { start(extract(std::move(star), shared), "extraction"); });
}

void SelectConstellationLayer::init(const LayerInfo& info) {
    _info = valuesOf<SelectConstellationLayerInfo>(info);
    // No input until OnShowDone(), when the stars are there and the cover is gone.
    marker->setEnabled(false);
    starDetail->object().setActive(false);
    extractMarker->object().setActive(false);
    coordinateBtn->setTouchable(_info.constellationId > 0);
    starPower->setActive(_info.constellationId > 0); // the lesson costs none
}

// --- Opening

// The name of the constellation covers the sky until everything is there.
Routine SelectConstellationLayer::showing() {
    startUpPanel->object().setActive(true);
    startUpPanel->setAlpha(1);
    startUpConstellationLabel->setText(nameOf(_info.constellationId));
    // Taken before loading, so that the time spent on it counts towards startUpTime.
    double begin = world().clock.game();
    auto running = Extraction::running();
    if (_info.constellationId < 1 && running && running->star.constellationId > 0) // the lesson has one of its own;
        InfoController::GetInstance().resetInstanceInfo<UserStarExtract>(); // the server tells of this one afterwards
    openSky();
    co_await LobbyScreen::showing();
    // The nodes must exist before the next step, which looks among them for the star to target.
    GenerateConstellationStars(co_await loadStars());
    if (_info.moveToExtractStar)
        moveToExtractingStar();
    else
        LoadLastPosition();
    // If everything took 0.4 seconds, the name stays for another 1.1. After 2 seconds the value is
    // -0.5, and there is nothing left to wait for.
    co_await seconds(begin + startUpTime - world().clock.game());
    co_await fadeTo(*startUpPanel, 0, startUpFade);
}

void SelectConstellationLayer::OnShowDone() {
    LobbyScreen::OnShowDone();
    startUpPanel->object().setActive(false);
    marker->setEnabled(true);
    _result.reset();
    callEachFrame();
    // No frames ran while the screen was away, so an extraction that ended meanwhile may still
    // have its panel open.
    if (auto running = Extraction::running(); !running)
        extractDetail->Hide();
    else if (extractDetail->isOpen()) // its clock stood still meanwhile
        extractDetail->Show(*running);
    markExtraction();
}

Routine SelectConstellationLayer::hiding() {
    if (!runsRoutine("visit")) SaveLastPosition(); // else that has, and has no new place yet
    marker->setEnabled(false);
    co_await LobbyScreen::hiding();
    callEachFrame(false);
    clearSky();
}

void SelectConstellationLayer::onDespawned() {
    clearSky();
    LobbyScreen::onDespawned();
}

void SelectConstellationLayer::openSky() {
    _view = SkyView::open(_info.constellationId);
    constellationNameLabel->setText(nameOf(_info.constellationId));
    // Zoom, position and portals belong to the sky before, so they are reset even if no new view
    // can be opened.
    _sky.fieldOfView = 60;
    _sky.MoveTo({0, 0}, false);
    _sky.portalList.clear();
    if (!_view) return;
    // The portals stand at the two poles. _sky knows them even if their objects can't be put into
    // the view.
    for (auto [id, elevation, effect] : {std::tuple(-1, 90.0f, "GFX0178"), {-2, -90.0f, "GFX0177"}}) {
        _sky.portalList.push_back({id, {0, elevation}, portalRadius});
        if (auto* portal = _view->put("SkyPortal", {0, elevation}, portalDistance)) FXLManager::playGFX(effect, portal);
    }
}

// System stars last for hours; the manual ones of this sky are always new. What can't be had is missing, no more.
Returning<StarDataList> SelectConstellationLayer::loadStars() {
    StarDataList stars;
    using enum StarData::StarType;
    if (_info.constellationId < 1) {
        // Once the first lesson is done, this sky has no star.
        if (Extraction::lesson() == Extraction::Lesson::Alone)
            stars.push_back(std::make_shared<const StarData>(StarData::createStarDataForTutorial()));
        co_return stars;
    }
    auto& connection = ServerConnection::GetInstance();
    auto& files = UserDefaultZManager::GetInstance();
    std::int64_t now = DateTimeHelper::getCurrentTimeStamp();
    bool connected = true;
    // Stars loaded at 10:00 serve until 12:59 and are asked for again from 13:00 on. The absolute
    // difference also asks anew if the clock was set back by three hours or more, which would
    // otherwise keep old stars for long.
    if (std::abs(now - files.Load<std::int64_t>(kGetSystemStarsTs, FileType::UserDefault)) >= systemStarsLast ||
        Stars::system().empty()) {
        // Only success matters here; the stars themselves are read from Stars::system() below. A
        // failure leaves the old time stamp, so the next opening doesn't take these stars for
        // fresh.
        connected = bool(co_await connection.ask(ActionGetStarInfo(SYSTEM)));
        if (connected) files.Save(now, kGetSystemStarsTs, FileType::UserDefault);
    }
    auto take = [&](const StarDataList& all) {
        for (auto& star : all)
            if (star->constellationId == _info.constellationId) stars.push_back(star);
    };
    if (connected) // else the player has been told already
        if (auto manual = co_await connection.ask(ActionGetStarInfo(MANUAL, _info.constellationId))) take(*manual);
    take(Stars::system());
    // The star being gathered may be in neither list. It is added because the marker and the jump
    // to it both need its node.
    auto running = Extraction::running();
    if (running && running->star.constellationId == _info.constellationId &&
        std::ranges::none_of(stars, [&](auto& star) { return running->isExtractingStar(*star); }))
        stars.push_back(std::make_shared<const StarData>(running->star));
    co_return stars;
}

// --- Stars

void SelectConstellationLayer::GenerateConstellationStars(const StarDataList& stars) {
    auto running = Extraction::running();
    // The lesson's star and the one being gathered show whatever their time. Of the others, valid
    // ones show now, future ones wait for passTime(), and expired ones are dropped.
    for (auto& star : stars)
        if (star->isTimeValid() || _info.constellationId < 1 || (running && running->isExtractingStar(*star)))
            GeneratelStar(star);
        else if (!star->isExpired())
            remainStarDataList.push_back(star);
    markExtraction();
}

// Null if there is no view or no node could be put into it; the star is then entered in neither
// list.
UI_ConstellationStarNode* SelectConstellationLayer::GeneratelStar(StarDataPtr star) {
    auto* object = _view ? _view->put("UI_ConstellationStarNode", placeOf(*star)) : nullptr;
    auto* node = object ? object->component<UI_ConstellationStarNode>() : nullptr;
    if (!node) return nullptr;
    node->init(star);
    starList.emplace_back(node);
    _sky.starList.push_back({star->starId, placeOf(*star), starRadius});
    if (star->isDetermined()) CreateMarkerOnDeterminedStar(*node);
    return node;
}

void SelectConstellationLayer::onFrame() {
    // _sky needs the current aspect before it moves, and the view and the coordinates are taken
    // from it after that.
    _sky.aspect = world().service<Screen>().aspect();
    _sky.frame(world().clock.frameTime());
    if (_view) _view->look(_sky.rotation(), _sky.fieldOfView);
    SkyPlace place = _sky.GetPosition();
    coordinateLabel->setText(filled(localised("[[common_star_coordinate]]"),
                                    {fmt::to_string(std::lrint(place.x)), fmt::to_string(std::lrint(place.y))}));
    // The lesson's star doesn't expire and has no result to wait for from here.
    if (_info.constellationId < 1) return;
    // Time stamps are whole seconds, so the exchange lets passTime() run once a second and not in
    // every frame.
    if (std::int64_t now = DateTimeHelper::getCurrentTimeStamp(); std::exchange(_second, now) != now) passTime();
    watchExtraction();
}

void SelectConstellationLayer::watchExtraction() {
    // While a question is under way the watch may still be due; a second one must not start beside
    // it.
    if (_result.isDue() && !runsRoutine("result")) start(awaitResult(), "result");
}

void SelectConstellationLayer::passTime() {
    auto running = Extraction::running();
    // Goes through a copy, since OnStarExpired() erases from starList. A star that is being
    // gathered stays even when its time is over.
    for (auto& node : std::vector(starList))
        if (node->starData()->isExpired() && !(running && running->isExtractingStar(*node->starData())))
            OnStarExpired(*node);
    // The list is emptied before the loop, so stars that still have to wait can be put back while
    // it runs.
    for (auto& star : std::exchange(remainStarDataList, {}))
        if (star->isTimeValid())
            GeneratelStar(star);
        else if (!star->isExpired())
            remainStarDataList.push_back(star);
}

void SelectConstellationLayer::OnStarExpired(UI_ConstellationStarNode& node) {
    if (targetStar == &node) {
        // Read before SetTarget(nullptr), which hides the panel that is asked here.
        bool asked = starDetail->asks();
        SetTarget(nullptr);
        if (asked) PopupZManager::CloseAllPopups(true), GeneralPopupController::Tell("[[error_star_gone]]");
    }
    // Markers that point at the node go before the node itself, which returns to the pool at the
    // end and could come back as another star.
    for (auto* focus : focusMarkerContainer->componentsBelow<UI_StarFocusMarker>())
        if (focus->target() == &node.object()) focus->UnFocus(true);
    for (auto* known : determinedMarkerContainer->componentsBelow<UI_StarDeterminedMarker>())
        if (known->target() == &node.object()) PoolHelper::QuickDespawn(PoolType::UI, &known->object());
    _sky.starGone(node.starData()->starId);
    std::erase(starList, &node);
    PoolHelper::QuickDespawn(PoolType::UI3D, &node.object());
}

void SelectConstellationLayer::clearSky() {
    // Comes first, while the target's node still exists.
    SetTarget(nullptr);
    // Needed even after SetTarget(nullptr): without a target that returns at once, and with one it
    // calls markExtraction(), which can show the marker again because the nodes are still listed.
    extractMarker->object().setActive(false);
    for (auto& container : {determinedMarkerContainer, focusMarkerContainer})
        PoolHelper::DespawnChildren(PoolType::UI, *container);
    if (_tracer) PoolHelper::QuickDespawn(PoolType::UI, &_tracer->object());
    if (_view) PoolHelper::QuickDespawn(PoolType::UI3D, &_view->object()); // with its stars
    starList.clear();
    _sky.starList.clear();
    remainStarDataList.clear();
}

UI_ConstellationStarNode* SelectConstellationLayer::nodeOf(int starId) const {
    auto found = std::ranges::find_if(starList, [=](auto& node) { return node->starData()->starId == starId; });
    return found == starList.end() ? nullptr : found->get();
}

// The place has to match exactly; a star close by isn't found.
UI_ConstellationStarNode* SelectConstellationLayer::FindStar(SkyPlace place) const {
    auto found = std::ranges::find_if(starList, [=](auto& node) { return placeOf(*node->starData()) == place; });
    return found == starList.end() ? nullptr : found->get();
}

// Gives the node new data in place, so target and markers that point to it stay valid. A star that
// isn't shown is passed over.
void SelectConstellationLayer::replace(const StarDataPtr& star) {
    if (auto* node = nodeOf(star->starId)) node->init(star);
}

// --- Where the player looks

void SelectConstellationLayer::SetTarget(UI_ConstellationStarNode* star) {
    // Nothing to release. A star that is the target already is not turned away: extract() and
    // showExtraction() pass it again to fill its panel anew.
    if (!star && !targetStar) return;
    targetStar = star;
    starRate->setActive(star != nullptr);
    // The panels of star and extraction exclude each other. Both depend on targetStar being set,
    // as markExtraction() reads it at the end.
    extractDetail->Hide();
    if (!star) starDetail->Hide();
    if (!star) return markExtraction();
    starRateValueLabel->setText(localised(fmt::format("[[star_rate_{}_name]]", star->starData()->rate)));
    starDetail->Show(star->starData());
    SoundZManager::Play("#sfx_046");
    markExtraction();
}

void SelectConstellationLayer::OnFocusStar(int starId) {
    auto* star = nodeOf(starId);
    if (!star) return;
    // A star gets one focus marker at most, however often _sky reports it.
    for (auto* focus : focusMarkerContainer->componentsBelow<UI_StarFocusMarker>())
        if (focus->target() == &star->object()) return;
    auto& focus = PoolHelper::Spawn<UI_StarFocusMarker>(PoolType::UI, "UI_StarFocusMarker", focusMarkerContainer);
    focus.OnUnFocus.add(this,
                        [](UI_StarFocusMarker& ended) { PoolHelper::QuickDespawn(PoolType::UI, &ended.object()); });
    focus.Focus(star->object());
}

void SelectConstellationLayer::CreateMarkerOnDeterminedStar(UI_ConstellationStarNode& star) {
    PoolHelper::Spawn<UI_StarDeterminedMarker>(PoolType::UI, "UI_StarDeterminedMarker", determinedMarkerContainer)
        .show(star);
}

// Works out all marks from the present state, so it may be called at any time and any number of
// times.
void SelectConstellationLayer::markExtraction() {
    auto running = Extraction::running();
    auto* star = running && _info.constellationId > 0 ? nodeOf(running->star.starId) : nullptr;
    extractMarker->object().setActive(star != nullptr);
    extractMarker->target = star ? &star->object() : nullptr;
    // The small display stands in for the panels and gives way to a target or to the open panel.
    bool small = running && _info.constellationId > 0 && !targetStar && !extractDetail->isOpen();
    extractState->object().setActive(small);
    if (small) extractState->init(*running);

    bool lesson = _info.constellationId < 1 && !starList.empty();
    nextStep->setActive(lesson);
    if (!lesson) return;
    constexpr std::string_view steps[] = {"[[star_step_find]]", "[[star_step_look]]", "[[star_step_gather]]",
                                          "[[star_step_finish]]"};
    // A running extraction outranks the target. A target that isn't determined gives step 1,
    // "[[star_step_look]]", shown as number 3; the numbers run from 2 to 5.
    int step = running ? 3 : !targetStar ? 0 : targetStar->starData()->isDetermined() ? 2 : 1;
    nextStepLabel->setText(localised(steps[step]));
    nextStepNumber->setText(fmt::to_string(step + 2)); // the first one led here
    // One tracer is enough while the sky stays open. Its target is the front star, the only one
    // that loadStars() makes for the lesson.
    if (_tracer || !_view) return;
    _tracer = &PoolHelper::Spawn<UI_ConstellationStarTracer>(PoolType::UI, "UI_ConstellationStarTracer", &object());
    _tracer->gameCamera = _view->starCamera;
    _tracer->target = &starList.front()->object();
}

void SelectConstellationLayer::moveToExtractingStar() {
    auto running = Extraction::running();
    if (!running) return;
    _sky.MoveTo(placeOf(running->star), false);
    if (auto* star = nodeOf(running->star.starId)) {
        // Cleared only when the star was found, so showing the screen again without a new init()
        // returns to the last position instead.
        _info.moveToExtractStar = false;
        SetTarget(star);
    }
}

void SelectConstellationLayer::LoadLastPosition() {
    auto positions = lastPositions();
    // Positions are stored by constellation, as in {"3": {"x": 120, "y": -45}}. Without a usable
    // entry the view stays at the middle, where openSky() put it.
    auto* last = positions.if_contains(fmt::to_string(_info.constellationId));
    if (!last || !last->is_object()) return;
    int x = 0, y = 0;
    readOptional(last->get_object(), "x", x, "y", y);
    _sky.MoveTo({x, y}, false);
    // If the player left while looking straight at a star, it becomes the target again.
    if (auto* star = FindStar({x, y})) SetTarget(star);
}

void SelectConstellationLayer::SaveLastPosition() {
    // The stored positions are read first and written back whole, so those of other constellations
    // survive. Places are rounded: 119.6 becomes 120.
    auto positions = lastPositions();
    SkyPlace place = _sky.GetPosition();
    positions[fmt::to_string(_info.constellationId)] = {{"x", std::lrint(place.x)}, {"y", std::lrint(place.y)}};
    UserDefaultZManager::GetInstance().Save(boost::json::serialize(positions), kConstellationLastPositionTag,
                                            FileType::UserDefault);
}

void SelectConstellationLayer::OnCoordinateClick() {
    auto& popup = PopupZManager::Create<CoordinatePopupController>("CoordinatePopup");
    popup.popupName = PopupName::POPUP_COORDINATE;
    popup.chosen.add(this, [this](SkyPlace place) { OnFindStar(place); });
    PopupZManager::ShowOnce(popup);
}

void SelectConstellationLayer::OnFindStar(SkyPlace place) {
    // Snapping to a star also leads to its target; at an empty place the view just travels there.
    if (auto* star = FindStar(place))
        _sky.SnapTo(star->starData()->starId);
    else
        _sky.MoveTo(place, true);
}

Routine SelectConstellationLayer::visitOther() {
    if (_info.constellationId < 1) co_return; // there is no other yet
    if (co_await GeneralPopupController::Ask("[[popup_visit_another_constellation]]") != PopupButton::RIGHT) co_return;
    std::vector<int> others;
    // The present constellation is left out, so the random choice always leads elsewhere; if it is
    // the only one, nothing happens.
    for (auto& data : LocalSettingData::current()->constellationList)
        if (data->constellation_id != _info.constellationId) others.push_back(data->constellation_id);
    if (others.empty()) co_return;
    // Has to come before _info changes, as the position is stored under the old constellationId.
    SaveLastPosition();
    marker->setEnabled(false);
    // This also drops moveToExtractStar, which was meant for the first sky.
    _info = {};
    _info.constellationId = Random().pick(others);
    startUpConstellationLabel->setText(nameOf(_info.constellationId));
    startUpPanel->object().setActive(true);
    startUpPanel->setAlpha(0);
    // The cover must be fully opaque before the old sky is cleared, or the player would watch the
    // stars vanish.
    co_await fadeTo(*startUpPanel, 1, startUpFade);
    clearSky();
    openSky();
    GenerateConstellationStars(co_await loadStars());
    co_await seconds(1);
    LoadLastPosition();
    co_await fadeTo(*startUpPanel, 0, startUpFade);
    startUpPanel->object().setActive(false);
    marker->setEnabled(true);
}

// --- What the player does

void SelectConstellationLayer::OnDetermine(const StarDataPtr& star) {
    // The node gets the new data first, because the marker and the lesson's step are worked out
    // from it.
    replace(star);
    auto* node = nodeOf(star->starId);
    if (node && star->isDetermined()) CreateMarkerOnDeterminedStar(*node);
    markExtraction();
    if (_info.constellationId < 1) OnDetermineCallback(*this);
}

// Takes the star by value: the routine goes on after the caller's signal handler has returned.
Routine SelectConstellationLayer::extract(StarDataPtr star, bool publicExtraction) {
    auto& connection = ServerConnection::GetInstance();
    if (_info.constellationId < 1) {
        InfoController::GetInstance().setInstanceInfo(UserStarExtract::createStarExtractForTutorial(
            *User::current(), star->reward_chip_rate, star->starReward, nullptr));
    } else {
        auto end = co_await connection.ask(ActionStarExtract(star, publicExtraction));
        if (end) replace(*end);
        constexpr std::string_view gone = "150006"; // others were faster
        // Somebody else's extraction has changed this star, so its present state is fetched for
        // the node before the panel opens again below. After other refusals the panel returns with
        // the data it had.
        if (!end && end.failure.code == gone)
            if (auto stars =
                    co_await connection.ask(ActionGetStarInfo(star->starType, _info.constellationId, star->starId)))
                for (auto& known : *stars) replace(known);
        if (!end) {
            if (targetStar) SetTarget(targetStar);
            co_return;
        }
    }
    showExtraction();
    OnExtractionBegin(*this);
}

// Used when an extraction has begun or ended: it closes a panel without a subject and fills the
// target's panel again.
void SelectConstellationLayer::showExtraction() {
    if (!Extraction::running()) extractDetail->Hide();
    markExtraction();
    if (targetStar) SetTarget(targetStar);
}

Routine SelectConstellationLayer::finish(bool group) {
    auto reward = co_await Extraction::finish(group);
    // Sent even if no reward came; the celebration needs one.
    OnInstantExtractionCompelete(*this);
    if (reward) co_await celebrate(Extraction::tell(*reward));
}

void SelectConstellationLayer::offerOptions() {
    auto& popup = PopupZManager::Create<ExtractOptionsPopupController>("ExtractOptionsPopup");
    popup.popupName = PopupName::POPUP_EXTRACT_OPTIONS;
    popup.finishing.add(
        this, [this](bool group) { group ? OnInstantCompleteGroupExtraction() : OnInstantCompleteExtraction(); });
    popup.givingUp.add(this, [this] { OnStopExtraction(); });
    PopupZManager::ShowOnce(popup);
}

Routine SelectConstellationLayer::giveUp() {
    if (co_await Extraction::giveUp()) showExtraction();
}

Routine SelectConstellationLayer::awaitResult() {
    // Kept for comparison, as ask() brings the running extraction up to date. The open panel is
    // filled again only if somebody joined, say from 2 users to 3.
    auto before = Extraction::running();
    if (auto notice = co_await _result.ask()) co_return co_await celebrate(Extraction::tell(*notice));
    auto running = Extraction::running();
    if (!running) co_return showExtraction(); // the player has heard of it elsewhere
    markExtraction();
    if (extractDetail->isOpen() && running->user_count > before->user_count) extractDetail->Show(*running);
}

Routine SelectConstellationLayer::celebrate(Routine news) {
    // With the target released, showExtraction() doesn't open the star's panel again behind the
    // message.
    SetTarget(nullptr);
    showExtraction();
    co_await std::move(news);
    OnClickExtractCompletePopUp(*this);
    if (_info.constellationId < 1) co_return back(); // the next step waits there
    _sky.SnapToNearestStar();
}

void SelectConstellationLayer::OnCheckProgress() {
    LobbySceneController::GetInstance().open("ExtractionLayer");
}
