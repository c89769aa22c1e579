#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Panel.h"
#include "game/features/constellation/SeenPartners.h"
#include "game/features/constellation/UI_ExtractStateButton.h"
#include "game/features/constellation/UI_StarMiner.h"

// The running extraction at the foot of a screen, with everybody who takes part. New ones drop in.
class UI_ConstellationExtractDetail : public Component {
public:
    void Show(const UserStarExtract& extraction);
    void Hide();
    bool isOpen() const { return _open; }
    void OnClickMore() { more(); }
    Signal<> more;      // the player wants to do something about it
    Signal<> completed; // its time has passed; a lesson's never does

    Ref<UI_ExtractStateButton> state;
    Ref<Button> moreBtn;
    std::vector<Ref<UI_StarMiner>> miners;
    std::vector<Ref<Label>> nameTagLabels;
    FIELDS(UI_ConstellationExtractDetail, NoFields, state, moreBtn, miners, nameTagLabels)
    OPERATIONS(UI_ConstellationExtractDetail, NoOperations, OnClickMore)

private:
    Routine slide(bool in);
    Routine dig(std::vector<std::size_t> arriving, bool slidesIn);
    Routine arrive(std::size_t place, float delay);
    Routine await();

    UserStarExtract _extraction;
    std::optional<SeenPartners> _seen;
    bool _open = false; // else it is gone or on its way out
};
