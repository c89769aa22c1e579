#pragma once
#include "engine/scene/World.h"

#include <map>
#include <string>

// Videos of an ad network that the player may watch for a reward. A desktop has none to show.
class RewardedVideo {
public:
    enum class Offer { None, Available, NotAvailable, RequestFail };
    enum class End { None, Started, Finished, Skipped, Failed };

    virtual ~RewardedVideo() = default;
    static RewardedVideo& GetInstance() { return World::current().service<RewardedVideo>(); }

    virtual void initialise(const std::string& /*userId*/) {}
    virtual bool ready() const { return false; }
    virtual Routine request(std::map<std::string, std::string> /*parameters*/, Offer& offer) {
        co_await nextFrame();
        offer = Offer::NotAvailable;
    }
    virtual Routine show(End& end) {
        co_await nextFrame();
        end = End::Failed;
    }
};
