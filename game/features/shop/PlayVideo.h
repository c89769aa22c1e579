#pragma once
#include "engine/device/RewardedVideo.h"

// The videos of the desktop: a short film in which the player's own heroes show what they can do. Like a network, it
// takes a moment before it has one.
class PlayVideo final : public RewardedVideo {
public:
    void initialise(const Viewer& viewer) override;
    bool ready() const override;
    Returning<Offer> request(std::map<std::string, std::string> parameters) override;
    Returning<End> show() override;

    static constexpr double startTime = 10; // seconds
    static constexpr int length = 15;

private:
    std::optional<double> _started;
};
