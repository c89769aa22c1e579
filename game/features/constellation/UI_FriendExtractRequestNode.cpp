/*
 * Fills a list entry from a friend's extraction and keeps its two times and its button up to date.
 * The count runs under one name and is started by show on an active node, or by onEnabled once
 * there is data.
 */
#include "game/features/constellation/UI_FriendExtractRequestNode.h"

#include "engine/text/TextStore.h"
#include "game/core/Texts.h"
#include "game/features/constellation/Extraction.h"
#include "game/model/User.h"

#include <fmt/format.h>

COMPONENT(UI_FriendExtractRequestNode)

void UI_FriendExtractRequestNode::onEnabled() {
    if (_data) start(count(), "count");
}

void UI_FriendExtractRequestNode::show(std::shared_ptr<const UserFriendExtractData> data) {
    _data = std::move(data);
    chip->show(_data->reward_chip_rate, _data->starReward);
    enLabel->setText(fmt::to_string(_data->power));
    userCountLabel->setText(fmt::format("{}/4", _data->user_count));
    setInvited(false);
    stopRoutine("count");
    // An inactive node leaves the start to onEnabled.
    if (active()) start(count(), "count");
}

void UI_FriendExtractRequestNode::setInvited(bool invited) {
    auto text = localised(invited ? "[[common_frd_extract_help_name]]" : "[[common_frd_extracting_name]]");
    nameLabel->setText(filled(text, {_data->name}));
}

Routine UI_FriendExtractRequestNode::count() {
    for (;;) {
        // Without an id above 0 an entry never counts as over, so its count goes on even when the
        // time has passed.
        bool over = _data->isFinished() && _data->user_star_extract_id > 0;
        waitingTimeLabel->setText(Extraction::timeLeft(_data->end_ts));
        newTimeLabel->setText(Extraction::timeLeft(over ? 0 : _data->new_end_ts));
        // Asked in each pass, since the player's power can change while the list is open.
        requestButton->setTouchable(!over && User::current()->power >= _data->power);
        if (over) co_return;
        co_await seconds(0.2);
    }
}
