#pragma once
#include "game/features/constellation/ConstellationRequests.h"
#include "game/ui/PopupBaseControllerV2.h"

// The star that the player gathers, for all screens that show it. What they ask the player and the server stands here
// once.
namespace Extraction {
std::shared_ptr<const UserStarExtract> running(); // null if there is none
std::string timeLeft(std::int64_t end);           // "1:24:10"; whole days don't show

// The sky has two first steps, each with a star that costs nothing: one to gather alone, one with a friend.
enum class Lesson { Alone, Together, Done };
Lesson lesson();

// Ends it at once for crystals, for the player or for everybody who takes part. None if he didn't, or couldn't. A
// lesson that the server refuses leads home; it may count as learnt.
Routine finish(bool group, std::optional<Reward>& reward, bool refusedIsLearnt = false);
Routine giveUp(bool& gone);
// "The star is yours!"
Routine tell(Reward reward);
} // namespace Extraction

// Asks the server for the result of a finished extraction: after a short while, and three times at most until the
// screen is opened anew.
class ResultWatch {
public:
    void reset() { _asked = 0; }
    bool isDue() const; // it is over, and nobody has told what came of it
    Routine ask(std::optional<ExtractionNotice>& notice);

private:
    static constexpr int MAX_RETRY = 3;
    int _asked = 0;
};
