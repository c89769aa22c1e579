/*
 * Keeps the rules of the star being gathered: its price, whether it is still open, how it ends and
 * how its reward is told. The state is the UserStarExtract in the info cache, which is read again
 * after a wait because it may have changed. finish() and giveUp() ask the player first and then
 * the server, and a refusal makes the cached extraction count as over. ResultWatch asks the server
 * for the outcome. A constellation id below 1 marks a lesson, which ends along a path of its own.
 */
#include "game/features/constellation/Extraction.h"

#include "engine/text/TextStore.h"
#include "game/core/DateTimeHelper.h"
#include "game/core/InfoController.h"
#include "game/core/NumberText.h"
#include "game/core/Texts.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/MissionRequests.h"
#include "game/model/ProfileRequests.h"
#include "game/model/Tuto_Data.h"
#include "game/net/ServerConnection.h"
#include "game/purchases/ShopManager.h"
#include "game/ui/GeneralImagePopupController.h"
#include "game/ui/PopupZManager.h"

#include <fmt/format.h>

using namespace Extraction;

std::shared_ptr<const UserStarExtract> Extraction::running() {
    return InfoController::GetInstance().getInstanceInfo<UserStarExtract>();
}

std::string Extraction::timeLeft(std::int64_t end) {
    // An end that has passed gives 0, not a negative time.
    auto left = std::max<std::int64_t>(0, end - DateTimeHelper::getCurrentTimeStamp());
    return DateTimeHelper::textFromTimeStamp(left, "H:mm:ss");
}

Lesson Extraction::lesson() {
    auto tutorial = Tuto_Data::current();
    if (!tutorial->IsFinishedTutor(Tuto_Step::Finished_STAR_EXTRACTION_SINGLE)) return Lesson::Alone;
    return tutorial->IsFinishedTutor(Tuto_Step::Finished_STAR_EXTRACTION_GROUP) ? Lesson::Done : Lesson::Together;
}

std::optional<int> Extraction::priceToFinish(bool group) {
    auto extraction = running();
    // Once finished there is nothing left to pay for, except in a lesson, whose gift is still
    // fetched through finish().
    if (!extraction || (extraction->star.constellationId > 0 && extraction->isFinished())) return {};
    int price = extraction->GetInstactExtractCost(group);
    // A negative cost means no offer, while 0 is a real price and makes finish() ask the question
    // for a free one. For a group at least two must take part.
    return price >= 0 && (!group || extraction->user_count > 1) ? std::optional(price) : std::nullopt;
}

void Extraction::offerToFinish(Button& button, Label& price, bool group) {
    auto credit = priceToFinish(group);
    button.setTouchable(credit.has_value());
    price.setText(credit ? grouped(*credit) : "---");
}

// A lesson never counts as open, so giveUp() doesn't stop it on the server.
bool Extraction::isOpen() {
    auto extraction = running();
    return extraction && extraction->star.constellationId > 0 && !extraction->isFinished();
}

namespace {
void finishLesson() {
    // Settled once, because step and phase must belong to the same lesson and lesson() may answer
    // differently after the step is sent.
    bool alone = lesson() == Lesson::Alone;
    ServerConnection::GetInstance().sendQuietly(ActionUpdateTutorialStep(
        alone ? Tuto_Step::Finished_STAR_EXTRACTION_SINGLE : Tuto_Step::Finished_STAR_EXTRACTION_GROUP));
    Tuto_Data::setPhase(alone ? Tuto_Phase::StarTakenAlone : Tuto_Phase::StarTakenTogether);
    InfoController::GetInstance().resetInstanceInfo<UserStarExtract>();
}

// The server knows better: until it has told how things stand, it counts as over.
void distrust(const UserStarExtract& extraction) {
    UserStarExtract changed = extraction;
    // The end only moves forward in time to now: at 300, an end of 500 becomes 300 and one of 200
    // stays.
    changed.end_ts = std::min(changed.end_ts, DateTimeHelper::getCurrentTimeStamp());
    InfoController::GetInstance().setInstanceInfo(std::move(changed));
}
bool isRefused(const RequestFailure& failure) {
    return failure.kind == RequestFailure::Kind::Refused;
}

Routine show(Reward reward, std::string_view text) {
    auto items = reward.TryGetItem();
    if (items.empty()) co_return;
    // The text names the first item only; the popup gets the whole reward.
    auto& [item, count] = items.front();
    auto& popup = PopupZManager::Create<GeneralImagePopupController>("GeneralImagePopup");
    popup.popupName = PopupName::POPUP_GENERAL_OK;
    popup.setTitle("[[popup_constell_finish_title]]");
    popup.setDescription(filled(localised(text), {fmt::to_string(count), localised(item->name)}));
    popup.gainedReward = std::move(reward);
    co_await PopupZManager::ShowOnce(popup);
}
} // namespace

Returning<std::optional<Reward>> Extraction::finish(bool group, bool refusedIsLearnt) {
    auto price = priceToFinish(group);
    if (!price || !ShopManager::GetInstance().checkUserCredit(*price)) co_return {};
    auto question = !*price ? "[[popup_constell_free]]"
                    : group ? "[[popup_constell_direct_complete_group]]"
                            : "[[popup_constell_direct_complete]]";
    if (co_await GeneralPopupController::Ask(filled(localised(question), {grouped(*price)})) != PopupButton::RIGHT)
        co_return {};
    if (!priceToFinish(group)) co_return {}; // it came to its end while he thought about it
    // Not null, since priceToFinish() has just found it with no wait in between. The pointer also
    // keeps the extraction alive during the request, though the cache may drop it.
    auto extraction = running();
    auto& connection = ServerConnection::GetInstance();
    bool lesson = extraction->star.constellationId < 1; // each has its own gift, whoever is to pay
    auto end = co_await connection.ask(lesson ? ActionCompleteConstellationTutorial(extraction->user_count > 1)
                                              : ActionStarInstantExtract(extraction->user_star_extract_id, group));
    // Only a refusal shows that the server sees things differently; after another failure the
    // cached state may still be right.
    if (!lesson && !end && isRefused(end.failure)) distrust(*extraction);
    // With refusedIsLearnt the lesson counts as done even without a gift, so the player isn't held
    // in it.
    if (lesson && (end || refusedIsLearnt)) finishLesson();
    if (lesson && !end) LobbySceneController::GetInstance().home();
    co_return end.result;
}

Returning<bool> Extraction::giveUp() {
    if (co_await GeneralPopupController::Ask("[[popup_constell_giveup]]") != PopupButton::RIGHT) co_return false;
    auto extraction = running();
    // It ended while the question was open, so nothing is left to give up and the answer is yes.
    if (!extraction) co_return true;
    if (!isOpen()) co_return false; // its reward is on the way
    auto end = co_await ServerConnection::GetInstance().ask(ActionStarStopExtract(extraction->user_star_extract_id));
    if (!end && isRefused(end.failure)) distrust(*extraction);
    co_return bool(end);
}

Routine Extraction::tell(Reward reward) {
    return show(std::move(reward), "[[popup_constell_finish]]");
}
Routine Extraction::tell(ExtractionNotice notice) {
    // Stored before the popup is built, so the same notice isn't told again if the game ends in
    // between.
    notice.told();
    return show(std::move(notice.reward), "[[popup_constell_finish_letter]]");
}

namespace {
constexpr std::int64_t untilNextLook = 60;
}

// Needed for each new extraction: _asked would otherwise keep the looks spent on the last one.
void ResultWatch::reset() {
    _asked = 0;
    _next = DateTimeHelper::getCurrentTimeStamp() + untilNextLook;
}

// After the end it is due at once, up to MAX_RETRY times. Before the end it is due only while
// others can still join, and not before _next: after a look at 1000, from 1060 on.
bool ResultWatch::isDue() const {
    auto extraction = running();
    if (!extraction || extraction->star.constellationId < 1) return false;
    if (extraction->isFinished()) return _asked < MAX_RETRY;
    return !extraction->isFull() && DateTimeHelper::getCurrentTimeStamp() >= _next;
}

Returning<std::optional<ExtractionNotice>> ResultWatch::ask() {
    while (isDue()) {
        // isDue() has made sure that an extraction runs. The wait below grows with the clock
        // difference: 3000 gives 1 + 3 = 4 seconds.
        bool over = running()->isFinished();
        // The server needs a moment; one whose clock is far behind the device's gets longer.
        if (over) co_await seconds(1 + 0.001 * static_cast<double>(DateTimeHelper::localServerTimeDiff()));
        co_await until([] { return !PopupZManager::getLatestPopup(); }); // the player answers in peace
        // During the waits the extraction may have been given up or replaced.
        if (!isDue()) break;
        auto& connection = ServerConnection::GetInstance();
        auto request = ActionGetConstellationInfo();
        request.showLoading = over;
        // Wraps the request's own parser, so a reply for an extraction that is no longer the
        // cached one changes nothing. Holding the old pointer also keeps its address from being
        // used again, which the comparison relies on.
        request.parse = [before = running(), parse = std::move(request.parse)](const Dict& reply) {
            return running() == before ? parse(reply) : ConstellationInfo(); // he has given it up meanwhile, say
        };
        auto info = over ? co_await connection.ask(request) : co_await connection.send(request);
        // Set after a failure too, so a look before the end leaves the loop and the next one needs
        // a later call.
        _next = DateTimeHelper::getCurrentTimeStamp() + untilNextLook;
        // a failure was told; the player decides when to come back
        if (over) _asked = info ? _asked + 1 : MAX_RETRY;
        // An answer without a notice goes round again if the extraction is over, until _asked
        // reaches MAX_RETRY.
        if (info && info->reward_notice) co_return info->reward_notice;
    }
    co_return {};
}
