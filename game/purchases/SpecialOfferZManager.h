#pragma once
#include "engine/data/Fields.h"
#include "engine/scene/World.h"

#include <string_view>

// After what a special offer may come
enum class SpecialOfferType {
    None,
    Login,
    Shopping,
    VideoView,
    HeroUpgrade,
    HeroEvolve,
    GameOver,
    MissionComplete_To_Lobby,
    MissionComplete_Try_Again
};
ENUMERATORS(SpecialOfferType, None, Login, Shopping, VideoView, HeroUpgrade, HeroEvolve, GameOver,
            MissionComplete_To_Lobby, MissionComplete_Try_Again)

// Screens count what happens to the player and then let an offer come that fits the moment:
//
//     offers.updateStats("battleToLobbyCount");
//     offers.show(SpecialOfferType::MissionComplete_To_Lobby);
//
// The counters last on the device and never start anew. The offers themselves are the shop's, which stands above.
class SpecialOfferZManager {
public:
    static SpecialOfferZManager& GetInstance() { return World::current().service<SpecialOfferZManager>(); }

    void setStats(std::string_view tag, int value);
    void updateStats(std::string_view tag, int delta = 1);
    int stats(std::string_view tag) const;

    void show(SpecialOfferType type); // nobody waits for it
    // Ends when its offers have been answered or there is none. Awaited by whoever goes on only then.
    Routine showSpecialOfferPopupCoroutine(SpecialOfferType type);
    void updateSpecialOffers(); // asks the server what the offers are now: before the lobby opens
    bool isShowingOffer() const { return running > 0; }

    // Set by the shop
    static inline Routine (*runOffers)(SpecialOfferType type) = nullptr;
    static inline Routine (*fetchOffers)() = nullptr;
    int running = 0;
};
