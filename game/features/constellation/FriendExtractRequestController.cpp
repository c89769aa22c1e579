/*
 * Fills one tab with friends' extractions and lets the player join one. onEnabled() empties the
 * list and load() appends a page at a time, starting from next_offset; a drag near the end asks
 * for the next. During the lesson with a friend a single made-up row takes the place of the
 * server's pages, and joining it needs no request either.
 */
#include "game/features/constellation/FriendExtractRequestController.h"

#include "engine/text/TextStore.h"
#include "game/core/DateTimeHelper.h"
#include "game/core/InfoController.h"
#include "game/features/constellation/Extraction.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/Tuto_Data.h"
#include "game/model/User.h"
#include "game/net/ServerConnection.h"
#include "game/ui/GeneralPopupController.h"

#include <fmt/format.h>

COMPONENT(FriendExtractRequestController)

void FriendExtractRequestController::onCreated() {
    list->view->dragFinished.add(this, [this] { OnChangeAfterScroll(); });
}

void FriendExtractRequestController::onEnabled() {
    _rows.clear();
    next_offset = totalCount = 0;
    bNoMoreRequests = false;
    list->view->toStart();
    if (Extraction::lesson() == Extraction::Lesson::Together) return showLesson();
    show();
    GetExtractRequest();
}

// The guide has a star to share, and helping costs nothing.
void FriendExtractRequestController::showLesson() {
    // The row promises that help halves the time: if the star takes 600 seconds, new_end_ts lies
    // 300 after the start.
    auto star = UserStarExtract::createStarExtractForTutorial(*User::current(), 1, {}, nullptr);
    auto guide = std::make_shared<UserFriendExtractData>();
    guide->name = localised("[[common_gacha]]");
    guide->user_count = guide->reward_chip_rate = 1;
    guide->end_ts = star.end_ts;
    guide->new_end_ts = star.start_ts + (star.end_ts - star.start_ts) / 2;
    _rows = {guide};
    totalCount = 1;
    bNoMoreRequests = true;
    show();
}

void FriendExtractRequestController::GetExtractRequest() {
    // One page at a time: a second request with the same offset would append the same rows twice.
    if (!runsRoutine("load") && !bNoMoreRequests) start(load(), "load");
}

Routine FriendExtractRequestController::load() {
    auto page = co_await ServerConnection::GetInstance().ask(
        bShowInvitation ? ActionGetFriendInviteExtractList(next_offset) : ActionGetFriendExtractList(next_offset),
        IfRefused::AskAgain);
    if (!page) co_return; // the next drag asks again
    _rows.insert(_rows.end(), page->friendList.begin(), page->friendList.end());
    next_offset = page->next_offset;
    // Either sign ends the list, an offset of 0 or an empty page. Only then may show() put up the
    // label for an empty list.
    bNoMoreRequests = next_offset == 0 || page->friendList.empty();
    // An empty page leaves the total as it was.
    if (!page->friendList.empty()) totalCount = page->total_count;
    show();
}

void FriendExtractRequestController::show() {
    list->show<UI_FriendExtractRequestNode>(_rows, [this](auto& row, auto& data) {
        row.setInvited(bShowInvitation);
        row.requestButton->clicks.set([this, data] { OnSendHelpRequest(*data); });
    });
    requestCountlabel->setText(fmt::format("{}/999", totalCount));
    list->emptyLabel->object().setActive(_rows.empty() && bNoMoreRequests);
}

void FriendExtractRequestController::OnChangeAfterScroll() {
    constexpr float near = 100; // canvas units
    auto& panel = list->view->panel();
    // The lower edge of what is visible, plus the margin. With a panel 600 high and a clipOffset y
    // of -300 this is 1000: nine rows of 100 ask for more, ten don't yet.
    float seen = panel.size().y - panel.clipOffset().y + near;
    if (seen > static_cast<float>(_rows.size()) * list->rowHeight) GetExtractRequest();
}

void FriendExtractRequestController::OnSendHelpRequest(const UserFriendExtractData& data) {
    if (Extraction::lesson() == Extraction::Lesson::Together) {
        Tuto_Data::setPhase(Tuto_Phase::FriendJoined);
        // The extraction is stored before the screen opens, since that screen reads the running
        // one when it shows.
        InfoController::GetInstance().setInstanceInfo(
            UserStarExtract::createStarExtractForTutorial(*User::current(), 1, {}, &data.name));
        return LobbySceneController::GetInstance().open("ExtractionLayer");
    }
    // Four are taking part already, so the server isn't asked.
    if (data.user_count > 3) {
        GeneralPopupController::Tell("[[popup_constell_ppl_full]]");
        return;
    }
    if (!runsRoutine("join")) start(join(data.account_id, data.user_star_extract_id), "join");
}

Routine FriendExtractRequestController::join(int accountId, int extraction) {
    if (co_await ServerConnection::GetInstance().ask(ActionStarJoinExtract(accountId, extraction)))
        LobbySceneController::GetInstance().open("ExtractionLayer");
}
