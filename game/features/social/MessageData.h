#pragma once
#include "game/model/Reward.h"

// A letter
struct MessageData : DataModelBase {
    enum class MessageType { None, General, Gift, Constellation }; // the last invites to a friend's star
    enum class MessageStatus { Normal = 1, UnClaim };              // whether a gift still lies in it

    int messageID = 0;
    MessageType type{};
    MessageStatus status = MessageStatus::Normal;
    std::string title, content; // keys or texts, also with keys among them
    std::string extra, valid_to;
    std::int64_t validTo = 0, message_ts = 0;
    bool read = false;
    std::optional<Reward> reward;
    FIELDS(MessageData, DataModelBase, messageID, type, status, title, content, extra, valid_to, validTo, message_ts,
           read, reward)

    MessageData() = default;
    explicit MessageData(const Dict& source); // throws if something is missing or unknown

    bool ContainReward() const { return !extra.empty(); }
    bool canBeTaken() const {
        return type != MessageType::Constellation && ContainReward() && status == MessageStatus::UnClaim;
    }
    bool wasTaken() const {
        return type != MessageType::Constellation && ContainReward() && status == MessageStatus::Normal;
    }
    static std::string getMailTimeString(std::int64_t age); // in seconds: "5 minutes ago"
};
ENUMERATORS(MessageData::MessageType, None, General, Gift, Constellation)
ENUMERATORS(MessageData::MessageStatus, Normal, UnClaim)
