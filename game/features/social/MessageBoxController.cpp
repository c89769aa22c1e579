/*
 * Keeps the scrolling list of letters in step with the server, and opens, claims and deletes them
 * singly or all at once. _end marks where the next page starts, and each row in the grid carries
 * its own letter. rebuild() resets _end and marks the rows as outdated; load() swaps them when the
 * first reply arrives. _loading keeps page requests from overlapping and _acting does so for the
 * two actions on all letters, which collect their ids with findAll() instead of relying on the
 * rows.
 */
#include "game/features/social/MessageBoxController.h"

#include "engine/anim/Tween.h"
#include "engine/input/Input.h"
#include "engine/text/TextStore.h"
#include "game/core/Texts.h"
#include "game/features/social/MessagePopupController.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/LocalSettingData.h"
#include "game/model/Tuto_Data.h"
#include "game/model/User.h"
#include "game/net/ServerConnection.h"
#include "game/rewards/NewHero.h"
#include "game/ui/GeneralPopupController.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/SoundZManager.h"

#include <fmt/format.h>

COMPONENT(MessageBoxController)

using enum MessageData::MessageType;

namespace {
bool knowsFriendsStars() { // until then there are no invitations to them
    return Tuto_Data::current()->IsFinishedTutor(Tuto_Step::Finished_STAR_EXTRACTION_GROUP);
}
} // namespace

void MessageBoxController::onCreated() {
    for (auto* moved : {&scrollView->dragFinished, &scrollView->stoppedMoving})
        moved->add(this, [this] {
            glm::vec2 shown = scrollView->panel().size();
            float below = scrollView->panel().clipOffset().y; // 0 at the top, negative further down
            // Asks for the next page within 100 units of the end. With a panel 600 high, an offset
            // of -500 and rows of 100, the sum is 1200: 11 rows (1100) bring a page, 13 rows
            // (1300) don't. A positive offset, above the top, never does.
            if (below <= 0 && shown.y - below + 100 > static_cast<float>(rows().size()) * bGrid->cellHeight) loadPage();
        });
}

std::vector<UI_MessageNode*> MessageBoxController::rows() const {
    std::vector<UI_MessageNode*> rows;
    for (auto& child : bGrid->object().children()) rows.push_back(child->component<UI_MessageNode>());
    return rows;
}

// The server tells: the list hasn't brought all yet, shows one invitation a page, and drops what was just taken.
// Nothing is said if they can't be had: the player has heard of it, and it finds none.
Returning<MessageBoxController::Ids> MessageBoxController::findAll(bool (*is)(const MessageData&)) {
    constexpr int atOnce = 100;
    Ids found;
    // A place of its own, so walking through the whole mailbox leaves the _end of the visible list
    // alone.
    for (MailPlace end; end.more;) {
        auto page =
            co_await ServerConnection::GetInstance().ask(ActionGetMessageList(end, 0, atOnce), IfRefused::AskAgain);
        // What earlier pages brought is dropped too: callers act on all the matching letters or on
        // none.
        if (!page) co_return {};
        end = page->end;
        for (auto& letter : page->letters)
            if (is(letter) && (letter.type != Constellation || knowsFriendsStars())) found.push_back(letter.messageID);
    }
    co_return found;
}

void MessageBoxController::rebuild() {
    // A load still running has to stop first. Otherwise loadPage() would see it and do nothing,
    // and its page would belong to the old place.
    _loading.stop();
    _end = {};
    _outdated = true;
    showState();
    loadPage();
}

// The old rows stay until the first page is there: the list never blinks.
void MessageBoxController::clearOutdated() {
    // The exchange lets just the first reply after a rebuild clear the rows; later pages are added
    // below.
    if (!std::exchange(_outdated, false)) return;
    PoolHelper::DespawnChildren(PoolType::UI, bGrid->object());
    bGrid->Reposition();
    scrollView->restrict(true);
    showState();
}

void MessageBoxController::loadPage() {
    if (!_loading.running() && _end.more) _loading = start(load());
}

// A page on which nothing can be shown brings the next one.
Routine MessageBoxController::load() {
    for (bool any = false; _end.more && !any;) {
        auto page = co_await ServerConnection::GetInstance().ask(ActionGetMessageList(_end), IfRefused::AskAgain);
        // This comes before the check of the page: _end is back at the start already, so old rows
        // left standing would be followed by the same letters again.
        clearOutdated();
        if (!page) co_return; // the next drag asks again
        _end = page->end;
        any = add(std::move(page->letters));
    }
    showState();
}

bool MessageBoxController::add(std::vector<MessageData> page) {
    bool any = false, invites = knowsFriendsStars();
    for (auto& letter : page) { // one invitation a page is enough
        // The first invitation uses up the flag and the rest of the page's are skipped:
        // invitation, gift, invitation make two rows. Before the tutorial step is finished the
        // flag starts as false and none shows.
        if (letter.type == Constellation && !std::exchange(invites, false)) continue;
        auto& row = PoolHelper::Spawn<UI_MessageNode>(PoolType::UI, "UI_MessageNode", &bGrid->object());
        any = true;
        row.show(letter);
        row.OnReadMessage.add([this](UI_MessageNode& read) { start(this->read(&read)); });
        row.OnReceiveItem.add([this](UI_MessageNode& taken) { start(claim(&taken)); });
    }
    bGrid->Reposition();
    return any;
}

void MessageBoxController::remove(const Ids& ids) {
    // rows() hands out a list of its own, so taking rows from the grid doesn't disturb the loop.
    for (auto* row : rows())
        if (std::ranges::count(ids, row->message().messageID) > 0)
            PoolHelper::QuickDespawn(PoolType::UI, &row->object());
    bGrid->Reposition();
    scrollView->restrict(false);
    showState();
}

void MessageBoxController::settle() {
    bool gifts = std::ranges::any_of(rows(), [](auto* row) { return row->message().type == Gift; });
    // With no gift left among the rows but older letters on the server, the list starts anew. A
    // load under way is left to finish instead.
    if (!gifts && _end.more && !_loading.running()) rebuild();
}

void MessageBoxController::showState() {
    bool any = !bGrid->object().children().empty();
    // No rows alone don't mean an empty mailbox: while _end.more is set, letters may still come,
    // and the label stays hidden.
    emptyLabel->setActive(!any && !_end.more);
    for (auto& button : {removeAllButton, collectAllButton}) button->setTouchable(any);
}

Routine MessageBoxController::read(Ref<UI_MessageNode> row) {
    auto reply = co_await ServerConnection::GetInstance().ask(ActionGetMessageInfo(row->message().messageID));
    // The outer value is missing if the request failed, the inner one if the letter no longer
    // exists.
    if (!reply || !*reply) co_return;
    MessageData letter = **reply;
    auto answer = co_await MessagePopupController::Show(letter);
    // The popup may stay open for long, so the row is tested again before it is used.
    if (answer == PopupButton::RIGHT && row)
        co_await claim(row);
    else if (answer == PopupButton::CENTER)
        LobbySceneController::GetInstance().open("FriendExtractLayer");
    else if (answer == PopupButton::LEFT && letter.type == Constellation) {
        // The list shows at most one invitation a page, so throwing that one away has to cover the
        // hidden ones too; else the next would take its place.
        Ids ids = co_await findAll([](auto& other) { return other.type == Constellation; });
        if (!ids.empty()) co_await askToDelete(std::move(ids), true, "[[popup_delete_star_calls]]");
    } else if (answer == PopupButton::LEFT)
        co_await askToDelete({letter.messageID}, false, "[[popup_delete_message]]");
}

Routine MessageBoxController::claim(Ref<UI_MessageNode> row) {
    auto& letter = row->message();
    int energy = letter.reward ? letter.reward->TryGetEnergy().value_or(0) : 0;
    int most = LocalSettingData::current()->maxEnergy;
    // Refused before the server is asked: with a limit of 100 and 95 in hand, a gift of 10 is too
    // much, while 5 just fits. Gifts without energy pass even at the limit.
    if (energy > 0 && energy + User::current()->energy > most) {
        GeneralPopupController::Tell(filled(localised("[[popup_energy_limit]]"), {fmt::to_string(most)}));
        co_return;
    }
    row->setBusy(true);
    // Copied before the wait, since letter refers into the row, which may be gone or hold
    // something else afterwards.
    int id = letter.messageID;
    auto got = co_await claimAndFly(ActionClaimMessageReward({id}), {{id, {row->iconNode}}});
    // The row stays until its reward has flown off, because the flight starts at its icon.
    if (got) co_await seconds(flightTime(got->reward));
    if (got)
        remove({id}), settle();
    else if (row)
        row->setBusy(false);
}

void MessageBoxController::actOnAll(Routine (MessageBoxController::*act)()) {
    // Both actions share the handle, so neither starts while the other is working or waiting for
    // an answer to its question.
    if (!_acting.running()) _acting = start((this->*act)());
}

Routine MessageBoxController::claimAll() {
    Ids ids = co_await findAll([](auto& letter) { return letter.type == Gift; });
    if (ids.empty()) co_return;
    auto got = co_await ServerConnection::GetInstance().ask(ActionClaimMessageReward(ids));
    if (!got || got->reward.rewardDict.empty()) co_return; // all were taken before: the list stays as it is
    // Who left now would never meet his new heroes.
    InputLock step;
    SoundZManager::Play("#sfx_1005");
    float delay = 0; // one after the other, like letters out of a full box
    // Just the rows in sight that are really being claimed move; the rebuild below deals with the
    // others.
    for (auto* row : rows())
        if (bGrid->isCellVisible(row->object()) && row->message().canBeTaken() &&
            std::ranges::count(ids, row->message().messageID) > 0) {
            moveAxis(*row->body, 0, bGrid->cellWidth + 100, 0.25f).ease(Ease::InCubic).delay(delay);
            delay += 0.07f;
        }
    // Waits for the last row to be out. Three rows start at 0, 0.07 and 0.14 seconds, the last
    // arrives at 0.39, and the wait is 0.46.
    co_await seconds(delay + 0.25f);
    rebuild();
    if (!got->heroes.empty()) co_await ShowNewHeroes(got->heroes);
}

Routine MessageBoxController::removeAll() {
    // Spares letters whose reward is still unclaimed, so clearing the mailbox costs the player no
    // gift.
    Ids ids = co_await findAll(
        [](auto& letter) { return !letter.ContainReward() || letter.status != MessageData::MessageStatus::UnClaim; });
    if (!ids.empty()) co_await askToDelete(std::move(ids), true, "[[popup_remove_all_msg]]");
}

// They leave at the player's yes. What the server keeps after all comes back.
Routine MessageBoxController::askToDelete(Ids ids, bool several, std::string_view question) {
    if (co_await GeneralPopupController::Ask(question) != PopupButton::RIGHT) co_return;
    remove(ids);
    // One deleted letter needs no reload, as its row is gone already. After several, or a failure,
    // the list is fetched again, because the rows may no longer match the server.
    if (co_await ServerConnection::GetInstance().ask(ActionDeleteMessage(ids, several)) && !several)
        settle();
    else
        rebuild();
}
