#include "game/heroes/HeroSelectorPopupController.h"

#include "engine/text/TextStore.h"
#include "game/ui/PopupZManager.h"
#include "game/ui/SoundZManager.h"

#include <fmt/format.h>

COMPONENT(HeroSelectorPopupController)

void HeroSelectorPopupController::fill(HeroChoice choice) {
    _choice = std::move(choice);
    _picked = _choice.selected;
    titleLabel->setText(localised(_choice.title));
    severalPanel->setActive(_choice.maxSelection > 1);
    heroes->filterGroup = _choice.filterGroup;
    heroes->firstIsEmpty = _choice.firstIsEmpty;
    heroes->marksOf = [this](const UserHero& hero, HeroMarks& marks) {
        auto place = std::ranges::find(_picked, hero.userHeroId);
        marks.selected = place != _picked.end() && _choice.maxSelection > 1;
        marks.framed = place != _picked.end();
        marks.count = marks.selected ? static_cast<int>(place - _picked.begin()) + 1 : 0;
        marks.inUse = _choice.heroesInUse.contains(hero.userHeroId);
        marks.locked = _choice.enableLock && hero.locked;
    };
    heroes->heroTapped.add([this](const UserHeroPtr& hero) { OnHeroSelected(hero); });
    heroes->OnComplete.add([this] { updateSelection(); });
    heroes->show(_choice.heroes);
}

bool HeroSelectorPopupController::mayPick(const UserHero& hero) const {
    return !_choice.heroesInUse.contains(hero.userHeroId) && !(_choice.enableLock && hero.locked);
}

void HeroSelectorPopupController::OnHeroSelected(const UserHeroPtr& hero) {
    if (popStatus() != PopupState::NORMAL) return;
    int id = hero ? hero->userHeroId : 0;
    bool free = !hero || mayPick(*hero);
    if (free && _choice.maxSelection == 1) {
        _picked = {id};
        onRightBtnClick();
        return;
    }
    bool taken = std::erase(_picked, id) > 0;
    if (!taken && free && static_cast<int>(_picked.size()) < _choice.maxSelection)
        _picked.push_back(id);
    else
        SoundZManager::Play("#sfx_002");
    updateSelection();
}

void HeroSelectorPopupController::updateSelection() {
    std::erase_if(_picked, [this](int id) { return id != 0 && !heroes->shows(id); });
    selectedValueLabel->setText(fmt::format("{}/{}", _picked.size(), _choice.maxSelection));
    heroes->refresh();
}

std::vector<UserHeroPtr> HeroSelectorPopupController::picked() const {
    std::vector<UserHeroPtr> heroes;
    for (int id : _picked) {
        auto hero = std::ranges::find_if(_choice.heroes, [&](auto& hero) { return hero->userHeroId == id; });
        heroes.push_back(hero == _choice.heroes.end() ? nullptr : *hero);
    }
    return heroes;
}
