#pragma once
#include "engine/ui/ScrollView.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/widgets/UIBetterGrid.h"

// Records as rows to scroll, a text where there are none, and a button where they couldn't be had.
//
//     letters->show<MailRow>(mails, [this](MailRow& row, const Mail& mail) { … });   // calls MailRow::show(mail)
//     before
class RecordList : public Component {
public:
    template <class Row, class Records, class Made> void show(const Records& records, Made&& made) {
        clear();
        for (auto& record : records)
            if (auto* added = PoolHelper::Spawn<Row>(PoolType::UI, _row, &rows->object())) {
                added->show(record);
                made(*added, record);
            }
        finish();
    }
    void showFailure(); // until the next records: a button that asks again
    Signal<> retried;
    void retry() { retried(); }

    Ref<ScrollView> view;
    Ref<UIBetterGrid> rows;
    Ref<Object> emptyLabel, retryButton;

    FIELDS(RecordList, NoFields, view, rows, emptyLabel, retryButton, _row)
    OPERATIONS(RecordList, NoOperations, retry)

private:
    void clear();
    void finish();
    std::string _row; // its template
};
