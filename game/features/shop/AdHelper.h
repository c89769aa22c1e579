#pragma once
#include "engine/device/RewardedVideo.h"
#include "game/model/Reward.h"

#include <optional>

// Videos for a reward. The server knows each one before it is offered, and grants what it brings.
struct AdTransaction {
    std::string id;
    Reward reward;
};

class AdHelper {
public:
    static AdHelper& GetInstance() { return World::current().service<AdHelper>(); }
    static constexpr std::string_view AD_ID_REWARD = "1", AD_CHANNEL_LOBBY = "1";

    bool hasTransaction(std::string_view advertisement_id, std::string_view channel) const;
    const AdTransaction* getTransaction(std::string_view advertisement_id, std::string_view channel) const;
    Routine requestNewTransaction(std::string advertisement_id, std::string channel);
    // None if there was no video to show, which the player is told; Finished only when the server has paid for it.
    Returning<RewardedVideo::End> showAd(std::string advertisement_id, std::string channel);

private:
    std::map<std::pair<std::string, std::string>, AdTransaction> _transactions;
};
