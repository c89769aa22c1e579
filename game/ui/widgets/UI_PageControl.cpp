/*
 * Keeps one toggle per page, in a centred row, with the current page's toggle on. Changing the
 * number of pages adds or removes dots at the end and then spaces them all anew.
 */
#include "game/ui/widgets/UI_PageControl.h"

#include "engine/scene/World.h"
#include "engine/template/Templates.h"

#include <algorithm>

COMPONENT(UI_PageControl)

void UI_PageControl::onStart() {
    CreateDots();
    // CreateDots turns all dots off, so the current one is switched on after it.
    SetCurrentPage(_currentPage);
}

void UI_PageControl::setTotalPage(int pages) {
    if (pages == _totalPage) return;
    _totalPage = pages;
    CreateDots();
}

Toggle* UI_PageControl::dot(int page) const {
    // Before the dots are made this gives null, so a page set early is just remembered until
    // onStart.
    return page < static_cast<int>(_dots.size()) ? _dots[static_cast<std::size_t>(page)].get() : nullptr;
}

void UI_PageControl::SetCurrentPage(int page) {
    if (_totalPage <= 0) return;
    if (auto* old = dot(_currentPage)) old->set(false);
    // With 5 pages, 7 becomes 4 and -1 becomes 0.
    _currentPage = std::clamp(page, 0, _totalPage - 1);
    if (auto* now = dot(_currentPage)) now->set(true);
}

void UI_PageControl::CreateDots() {
    for (; static_cast<int>(_dots.size()) > _totalPage; _dots.pop_back())
        if (_dots.back()) _dots.back()->object().destroy();
    while (static_cast<int>(_dots.size()) < _totalPage) {
        Object& made = world().service<Templates>().create(_dotTemplate, object());
        made.name = "Dot_" + std::to_string(_dots.size() + 1);
        made.setLayer(object().layer);
        _dots.emplace_back(made.component<Toggle>());
    }
    for (auto& dot : _dots) dot->set(false);
    object().setActive(_totalPage > (_hidesForSinglePage ? 1 : 0));
    ResetPosition();
}

void UI_PageControl::ResetPosition() {
    if (_dots.empty()) return;
    float step = _dots.front()->box().size().x + gapBetweenDots;
    for (std::size_t i = 0; i < _dots.size(); ++i) {
        glm::vec3 place = _dots[i]->object().position();
        // Centred around 0: three dots with a step of 21 stand at -21, 0 and 21.
        place.x = (static_cast<float>(i) - static_cast<float>(_dots.size() - 1) / 2) * step;
        _dots[i]->object().setPosition(place);
    }
}
