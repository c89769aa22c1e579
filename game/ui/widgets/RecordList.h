#pragma once
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "game/ui/PoolHelper.h"

// Records as rows to scroll, and a text where there are none. A row is made when the window first reaches it, so long
// lists open at once; what `made` refers to must last as long as the list.
//
//     letters->show<MailRow>(mails, [this](MailRow& row, const Mail& mail) { … });   // calls MailRow::show(mail)
//     before
class RecordList : public Component {
public:
    template <class Row, class Records, class Made> void show(Records records, Made made) {
        auto count = records.size();
        arrange(count, [this, records = std::move(records), made = std::move(made)](std::size_t place) -> Object* {
            auto& row = PoolHelper::Spawn<Row>(PoolType::UI, _row, &rows->object());
            row.show(records[place]);
            made(row, records[place]);
            return &row.object();
        });
    }

    Ref<ScrollView> view;
    Ref<Widget> rows; // as high as the list; the rows hang there
    Ref<Label> emptyLabel;
    float rowHeight = 200;

    FIELDS(RecordList, NoFields, view, rows, emptyLabel, rowHeight, _row)

protected:
    void onCreated() override;

private:
    using Make = std::function<Object*(std::size_t place)>;
    void arrange(std::size_t count, Make make);
    void showWindow();

    std::string _row; // its template
    Make _make;
    std::vector<Ref<Object>> _made; // by their places; null until the window has been there
};
