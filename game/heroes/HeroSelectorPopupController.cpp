/*
 * Lets the player choose one or several heroes from a list and hands them to the caller. fill()
 * takes the request, ties the list's marks and taps to this object and returns a vector that is
 * still empty. Taps change _picked, and updateSelection() then drops whoever may no longer stay
 * and brings counter, buttons and marks up to date. onRightBtnClick() turns the ids in _picked
 * back into heroes and writes them to the vector that the caller holds.
 */
#include "game/heroes/HeroSelectorPopupController.h"

#include "engine/text/TextStore.h"
#include "game/ui/PopupZManager.h"
#include "game/ui/SoundZManager.h"

#include <fmt/format.h>

COMPONENT(HeroSelectorPopupController)

std::shared_ptr<const std::vector<UserHeroPtr>> HeroSelectorPopupController::fill(HeroChoice choice) {
    _choice = std::move(choice);
    _picked = _choice.selected;
    titleLabel->setText(localised(_choice.title));
    severalPanel->setActive(_choice.maxSelection > 1);
    fitWindow();
    if (_choice.keepsPlaces) cancelBtnLabel->setText(localised("[[common_deselect_button]]"));
    heroes->filterGroup = _choice.filterGroup;
    heroes->firstIsEmpty = _choice.firstIsEmpty;
    heroes->showsDetail = _choice.showsDetail;
    // Reads _picked at each drawing, so a refresh() is enough after a change. The count is the
    // place plus one, gaps included: with {7, 0, 9} hero 9 shows 3. In a choice of one, the hero
    // from before is framed but neither numbered nor grey.
    heroes->marksOf = [this](const UserHero& hero, HeroMarks& marks) {
        auto place = std::ranges::find(_picked, hero.userHeroId);
        marks.selected = place != _picked.end() && _choice.maxSelection > 1;
        marks.framed = place != _picked.end();
        marks.count = marks.selected ? static_cast<int>(place - _picked.begin()) + 1 : 0;
        marks.inUse = _choice.heroesInUse.contains(hero.userHeroId);
        marks.locked = _choice.enableLock && hero.locked;
    };
    heroes->heroTapped.add([this](const UserHeroPtr& hero) { OnHeroSelected(hero); });
    // Both handlers must be in place before show(), whose arranging fires OnComplete: that first
    // call writes the counter and sets the buttons.
    heroes->OnComplete.add([this] { updateSelection(); });
    // Has to come before show(), which reads the group's filter.
    showAllPicked();
    heroes->show(_choice.heroes);
    if (tutorialNeedsHeroes() && _choice.maxSelection == 1) {
        heroes->showsDetail = false;
        heroes->Filter({heroes->setting().elementType, SortMode::Order});
    }
    HeroRoster::watch(this, [this] { // somebody may be locked from here
        // The list holds pointers to older records, so they are exchanged for the current ones; a
        // hero who isn't found keeps his old record. update() then fires OnComplete, and
        // updateSelection() takes back whoever is locked now.
        for (auto& hero : _choice.heroes)
            if (auto current = UserHeroList::current()->find(hero->userHeroId)) hero = current;
        heroes->update(_choice.heroes);
    });
    // Both ends share one vector: the popup writes to it, the caller can just read.
    return _result = std::make_shared<std::vector<UserHeroPtr>>();
}

// It ends below the last row. Its upper edge stays, whatever the list is narrowed to.
void HeroSelectorPopupController::fitWindow() {
    auto& list = *heroes->scrollView;
    // Taking way off the height and moving the centre up by way / 2 lifts the lower edge by way
    // and leaves the upper one where it was. A negative way lowers the edge.
    auto raiseLowerEdge = [](auto& widget, float way) {
        widget.setSize(widget.size() - glm::vec2(0, way));
        widget.object().setPosition(widget.object().position() + glm::vec3(0, way / 2, 0));
    };
    auto raiseListsEdge = [&](float way) {
        raiseLowerEdge(list.panel(), way);
        // Makes up for the half step by which the panel's centre has just moved, so the rows keep
        // their distance to the upper edge.
        heroes->heroGrid->object().setPosition(heroes->heroGrid->object().position() - glm::vec3(0, way / 2, 0));
    };
    constexpr float answers = 130;
    if (_choice.maxSelection == 1) raiseListsEdge(-answers); // there are none below it
    // Counts all heroes offered, not those who pass the filter. With six in a line and cells 212
    // high, 7 heroes need 2 lines, 424; a panel of 700 leaves 276 to spare.
    float spare = list.panel().size().y - heroes->heightOf(_choice.heroes.size() + _choice.firstIsEmpty);
    if (spare <= 0) return;
    raiseListsEdge(spare);
    raiseLowerEdge(*window, spare);
    // The buttons move by the whole of spare, as the lower edge does, not by half of it like the
    // centres.
    for (auto& button : {cancelButton, okButton})
        button->object().setPosition(button->object().position() + glm::vec3(0, spare, 0));
    heroes->emptyLabel->object().setPosition(list.object().position());
}

// What another list was narrowed to takes nobody away from here.
void HeroSelectorPopupController::showAllPicked() {
    auto setting = FilterHelper::GetFilterSettingByGroupId(_choice.filterGroup);
    bool hides = std::ranges::any_of(_choice.heroes, [&](auto& hero) {
        return std::ranges::count(_picked, hero->userHeroId) > 0 && hero->heroData &&
               !HeroOrder::MatchElement(setting.elementType, hero->heroData->real_element.type);
    });
    // Without this, updateSelection() would take back the picked heroes whom the filter hides. The
    // sort mode is kept. A choice of one needs no such care, as a tap replaces what was picked.
    if (hides && _choice.maxSelection > 1)
        FilterHelper::SetFilterSettingByGroupId(_choice.filterGroup, {ElementMask::ALL_ELEMENTS, setting.sortMode});
}

bool HeroSelectorPopupController::mayPick(const UserHero& hero) const {
    return !_choice.heroesInUse.contains(hero.userHeroId) && !(_choice.enableLock && hero.locked);
}

// Gaps don't count: {7, 0, 9} makes 2.
int HeroSelectorPopupController::count() const {
    return static_cast<int>(_picked.size() - std::ranges::count(_picked, nobody));
}

// Tells whether he was picked at all. Taking 8 out of {7, 8, 9} gives {7, 0, 9} if places are
// kept; otherwise it gives {7, 9}, and 9 moves up from third to second.
bool HeroSelectorPopupController::takeBack(int userHeroId) {
    auto place = std::ranges::find(_picked, userHeroId);
    if (place == _picked.end()) return false;
    if (_choice.keepsPlaces)
        *place = nobody;
    else
        _picked.erase(place);
    return true;
}

bool HeroSelectorPopupController::add(int userHeroId) {
    if (count() >= _choice.maxSelection) return false;
    // The first gap is filled before anything is appended: 5 added to {7, 0, 9} gives {7, 5, 9}.
    // An emptied leader's place is therefore the next to be filled.
    auto gap = _choice.keepsPlaces ? std::ranges::find(_picked, nobody) : _picked.end();
    if (gap == _picked.end())
        _picked.push_back(userHeroId);
    else
        *gap = userHeroId;
    return true;
}

void HeroSelectorPopupController::OnHeroSelected(const UserHeroPtr& hero) {
    if (popStatus() != PopupState::NORMAL) return;
    bool free = !hero || mayPick(*hero);
    if (free && _choice.maxSelection == 1) {
        _picked = {hero ? hero->userHeroId : nobody};
        return onRightBtnClick();
    }
    // The order matters: a picked hero is taken back first, and add() runs only for one who wasn't
    // picked and is free. The sound is for taking back and for refusals; a successful add() plays
    // none here.
    if (takeBack(hero->userHeroId) || !free || !add(hero->userHeroId)) SoundZManager::Play("#sfx_002");
    updateSelection();
}

void HeroSelectorPopupController::onLeftBtnClick() {
    if (!_choice.keepsPlaces) return PopupBaseControllerV2::onLeftBtnClick();
    // Overwrites instead of clearing, so the number of places stays and _picked.front() remains
    // valid. The popup stays open.
    std::ranges::fill(_picked, nobody);
    updateSelection();
}

void HeroSelectorPopupController::updateSelection() {
    // Walks over a copy, because takeBack() may erase from _picked meanwhile.
    for (int id : std::vector(_picked)) {
        auto hero = UserHeroList::current()->find(id);
        bool locked = _choice.enableLock && hero && hero->locked;
        if (id != nobody && (locked || !heroes->shows(id))) takeBack(id);
    }
    selectedValueLabel->setText(fmt::format("{}/{}", count(), _choice.maxSelection));
    if (_choice.keepsPlaces) {
        // front() needs an entry, so a choice that keeps places must come with at least one in
        // selected; from then on nothing shortens the list.
        titleLabel->setText(localised(_picked.front() == nobody ? "[[common_choose_team_leader]]" : _choice.title));
        okButton->setTouchable(_picked.front() != nobody);
        cancelButton->setTouchable(count() > 0);
    }
    heroes->refresh();
}

void HeroSelectorPopupController::onRightBtnClick() {
    if (popStatus() != PopupState::NORMAL) return;
    _result->clear();
    for (int id : _picked) {
        // Looks among the heroes offered, whose records the watcher keeps current. The id of
        // nobody matches none of them and becomes null, which preserves the places in the result.
        auto hero = std::ranges::find(_choice.heroes, id, [](auto& hero) { return hero->userHeroId; });
        _result->push_back(hero == _choice.heroes.end() ? nullptr : *hero);
    }
    // Comes last, so the result is complete before the popup gives its answer.
    PopupBaseControllerV2::onRightBtnClick();
}
