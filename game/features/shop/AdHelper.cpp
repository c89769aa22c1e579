/*
 * Keeps one transaction for each pair of advertisement and channel, and takes it through the
 * server's steps: initialize, start, stop. requestNewTransaction() stores what the server made,
 * and showAd() needs such an entry before it can play. After a finished video showAd() waits for
 * the server's answer and then asks for the next transaction, so the pair can be offered again.
 */
#include "game/features/shop/AdHelper.h"

#include "game/model/Entries.h"
#include "game/model/ResponseParserHelper.h"
#include "game/net/ActionName.h"
#include "game/net/ServerConnection.h"
#include "game/ui/GeneralPopupController.h"
#include "game/ui/Loading.h"

namespace {
Request<AdTransaction> ActionVideoAdInitial(const std::string& advertisement_id, const std::string& channel) {
    return {ActionName::ACTION_AD_VIDEO_INITIALIZE,
            {{"c", "d"}, {"a", "i"}, {"u", advertisement_id}, {"p", channel}},
            [](const Dict& reply) {
                return AdTransaction{textAt(reply, "user_advertisement_transaction_id").value_or(""),
                                     Reward(objectAt(reply, "reward"))};
            },
            false};
}
Request<void> ActionVideoAdStart(const std::string& transaction) {
    return {ActionName::ACTION_AD_VIDEO_START, {{"c", "d"}, {"a", "s"}, {"u", transaction}}, {}, false};
}
// The reply to a finished one brings the account with what it has paid.
Request<void> ActionVideoAdStop(const std::string& transaction, bool completed) {
    Dict fields{{"c", "d"}, {"a", "e"}, {"u", transaction}, {"f", completed ? 1 : 0}};
    if (!completed) return {ActionName::ACTION_AD_VIDEO_STOP, std::move(fields), {}, false};
    // Only a finished video sends this field, and only then is the object under "i" in the reply
    // handed to the parser.
    fields["i"] = R"({"us":[]})";
    return {ActionName::ACTION_AD_VIDEO_STOP, std::move(fields),
            [](const Dict& reply) { ResponseParserHelper::update(objectAt(reply, "i")); }, false};
}
} // namespace

// The pointer leads into the map and dies when requestNewTransaction() erases the entry. Copy what
// has to outlast a wait.
const AdTransaction* AdHelper::getTransaction(std::string_view advertisement_id, std::string_view channel) const {
    auto found = _transactions.find({std::string(advertisement_id), std::string(channel)});
    return found == _transactions.end() ? nullptr : &found->second;
}
bool AdHelper::hasTransaction(std::string_view advertisement_id, std::string_view channel) const {
    return getTransaction(advertisement_id, channel) != nullptr;
}

Routine AdHelper::requestNewTransaction(std::string advertisement_id, std::string channel) {
    // Erased before the request, so hasTransaction() is false while the server is asked, and stays
    // false if it refuses.
    _transactions.erase({advertisement_id, channel});
    auto made = co_await ServerConnection::GetInstance().ask(ActionVideoAdInitial(advertisement_id, channel));
    if (made) _transactions[{advertisement_id, channel}] = std::move(*made);
}

Returning<RewardedVideo::End> AdHelper::showAd(std::string advertisement_id, std::string channel) {
    using enum RewardedVideo::End;
    auto* known = getTransaction(advertisement_id, channel);
    if (!known) co_return None;
    // A copy, since the entry behind the pointer may be gone after one of the waits below.
    std::string transaction = known->id;
    auto& network = RewardedVideo::GetInstance();
    auto& connection = ServerConnection::GetInstance();
    LoadingCover cover; // until the server has paid: nobody leaves before
    if (co_await network.request({{"pub0", transaction}}) != RewardedVideo::Offer::Available) {
        GeneralPopupController::Tell("[[popup_no_video]]");
        co_return None;
    }
    // Nobody waits for this answer, so the video starts without delay.
    connection.sendQuietly(ActionVideoAdStart(transaction));
    auto end = co_await network.show();
    // A video that did not finish is reported without waiting for the answer, and its transaction
    // stays in the map.
    if (end != Finished) {
        connection.sendQuietly(ActionVideoAdStop(transaction, false));
        co_return end;
    }
    // This one is waited for, because the result depends on it: a refusal turns Finished into
    // Failed, although the video was seen to its end.
    if (!co_await connection.ask(ActionVideoAdStop(transaction, true))) end = Failed;
    co_await requestNewTransaction(advertisement_id, channel); // a refused one is worth nothing any more
    co_return end;
}
