#pragma once
#include "game/features/social/MessageData.h"
#include "game/rewards/Claim.h"

// How far the letters have been read: from the newest to the last one received
struct MailPlace {
    int last_user_message_id = 0;
    std::int64_t last_message_ts = 0;
    bool more = true; // older ones may follow
};
struct MailPage {
    std::vector<MessageData> letters; // those that can be read
    MailPlace end;
};
Request<MailPage> ActionGetMessageList(const MailPlace& after, int type = 0, int limit = 10); // type 0: any

Request<std::optional<MessageData>> ActionGetMessageInfo(int user_message_id); // opens it; none if it is gone
Request<Claim> ActionClaimMessageReward(const std::vector<int>& ids);
Request<void> ActionDeleteMessage(const std::vector<int>& ids, bool several);
