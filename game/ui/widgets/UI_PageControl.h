#pragma once
#include "engine/ui/Toggle.h"

// The row of dots below pages. The dot of the current page is on.
class UI_PageControl : public Component {
public:
    int TotalPage() const { return _totalPage; }
    void setTotalPage(int pages);
    int CurrentPage() const { return _currentPage; }
    void SetCurrentPage(int page); // the nearest there is

    float gapBetweenDots = 1;
    FIELDS(UI_PageControl, NoFields, _totalPage, _currentPage, gapBetweenDots, _hidesForSinglePage, _dotTemplate)

protected:
    void onStart() override;

private:
    void CreateDots();
    void ResetPosition();
    Toggle* dot(int page) const;

    int _totalPage = 0, _currentPage = 0;
    bool _hidesForSinglePage = false;
    std::string _dotTemplate = "PageDot"; // a widget with a toggle
    std::vector<Ref<Toggle>> _dots;
};
