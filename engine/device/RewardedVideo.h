#pragma once
#include "engine/scene/World.h"

#include <cstdint>
#include <map>
#include <string>

// Videos of an ad network that the player may watch for a reward. A desktop has none to show.
class RewardedVideo {
public:
    enum class Offer { None, Available, NotAvailable, RequestFail };
    enum class End { None, Started, Finished, Skipped, Failed };

    virtual ~RewardedVideo() = default;
    static RewardedVideo& GetInstance() { return World::current().service<RewardedVideo>(); }

    struct Viewer { // the network chooses its videos by this
        std::string userId, appVersion, deviceModel;
        bool payment = false;
        int payment_count = 0;
        float payment_amount = 0;
        std::int64_t create_ts = 0;
    };
    virtual void initialise(const Viewer&) {}
    virtual bool ready() const { return false; }
    virtual Returning<Offer> request(std::map<std::string, std::string> /*parameters*/) {
        co_await nextFrame();
        co_return Offer::NotAvailable;
    }
    virtual Returning<End> show() {
        co_await nextFrame();
        co_return End::Failed;
    }
};
