#include "game/ui/widgets/RecordList.h"

COMPONENT(RecordList)

void RecordList::clear() {
    PoolHelper::DespawnChildren(PoolType::UI, rows->object());
    emptyLabel->setActive(false);
    retryButton->setActive(false);
}

void RecordList::finish() {
    emptyLabel->setActive(rows->object().children().empty());
    rows->Reposition();
    view->restrict(true); // stays where it was, as far as it still can
}

void RecordList::showFailure() {
    clear();
    retryButton->setActive(true);
}
