#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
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

// What it costs to end it at once, for the player or for everybody who takes part. Nothing is offered once its time is
// up; only a lesson ends by the player's hand alone.
std::optional<int> priceToFinish(bool group);
void offerToFinish(Button& button, Label& price, bool group);
bool isOpen(); // friends may still come, and it may be given up

// Ends it at once for crystals. No reward if the player didn't, or couldn't. A lesson that the server refuses leads
// home; it may count as learnt. Any other refusal means that friends were faster: the screen's watch asks at once.
Returning<std::optional<Reward>> finish(bool group, bool refusedIsLearnt = false);
Returning<bool> giveUp(); // whether it is over
// "The star is yours!"
Routine tell(Reward reward);
Routine tell(ExtractionNotice notice); // what it held lies in a letter
} // namespace Extraction

// Asks the server how the extraction stands, when no popup is open: who has joined, once a minute while a place is
// free, and what came of it when it is over, three times at most until the screen is opened anew.
class ResultWatch {
public:
    void reset();
    bool isDue() const;
    Returning<std::optional<ExtractionNotice>> ask(); // the running extraction is up to date afterwards

private:
    static constexpr int MAX_RETRY = 3;
    int _asked = 0;
    std::int64_t _next = 0; // time to look who has come
};
