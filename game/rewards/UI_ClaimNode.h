#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/ProgressBar.h"
#include "game/rewards/ClaimEntry.h"
#include "game/rewards/UI_MessageIconNode.h"

// A line of a list to claim from. Its button takes the gift or leads to where it is earned; a tap on the line tells all
// that the gift holds.
class UI_ClaimNode : public Component {
public:
    void show(const ClaimEntry& entry);
    void update(const ClaimEntry& entry); // the same one, with its gift as it lies there
    void refresh();                       // when the player may own more or less of what it takes
    const ClaimEntry& entry() const { return _entry; }
    void setBusy(bool busy); // its claim is on the way

    Signal<UI_ClaimNode&> OnReceiveItem, OnGo;

    Ref<Object> body, receivedStamp;
    Ref<Sprite> bg;
    Ref<Label> titleLabel, remainderLabel, receiveButtonLabel;
    OptionalRef<Label> msgLabel;
    OptionalRef<Object> hrLine;
    OptionalRef<ProgressBar> progress;
    Ref<Button> receiveButton;
    OptionalRef<UI_MessageIconNode> iconNode;          // one picture for the gift
    std::vector<Ref<Object>> rewardIconContainerList;  // or places for what it holds
    OptionalRef<Object> neededPlace, gifts;            // where what it takes stands, and what moves aside for it
    bool countsOn = false;                             // beyond the goal
    std::string claimWord = "[[common_claim_reward]]"; // on its button
    std::string unfinishedWord = "[[common_not_finish]]";
    FIELDS(UI_ClaimNode, NoFields, body, receivedStamp, bg, titleLabel, remainderLabel, receiveButtonLabel, msgLabel,
           hrLine, progress, receiveButton, iconNode, rewardIconContainerList, neededPlace, gifts, countsOn, claimWord,
           unfinishedWord)

    std::vector<Ref<UI_MessageIconNode>> icons() const; // all that it shows

protected:
    void onCreated() override;

private:
    void onClickReceive();
    void showGifts();
    void showNeeded();
    UI_MessageIconNode& addIcon(Object& place, const RewardPicture& picture);
    Routine showDetails();
    ClaimEntry _entry;
};

// What fits two lines of the label; a longer text ends with dots.
std::string fittedInTwoLines(const Label& label, const std::string& text);
