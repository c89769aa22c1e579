/*
 * Filters and sorts heroes and lays them out in a grid that scrolls. New heroes or another filter
 * lead to arrange(), which rebuilds _shown, puts the icons aside and fires OnComplete. Scrolling
 * leads just to showWindow(), which moves icons between _icons, keyed by their index in _shown,
 * and _spare. The filter group, the marks and the choice of nobody have to be set before show(),
 * since arrange() reads them.
 */
#include "game/heroes/HeroTableViewController.h"

#include "engine/anim/Tween.h"
#include "engine/scene/World.h"
#include "game/heroes/FilterViewController.h"
#include "game/model/Tuto_Data.h"
#include "game/model/User.h"
#include "game/ui/PoolHelper.h"

COMPONENT(HeroTableViewController)

bool tutorialNeedsHeroes() {
    return !User::current()->tutor_complete && !Tuto_Data::current()->IsFinishedTutor(Tuto_Step::Finished_LEVEL_UP);
}

void HeroTableViewController::onCreated() {
    scrollView->object().component<Panel>()->clipMoved.add(this, [this](Panel&) { showWindow(); });
}

void HeroTableViewController::show(std::vector<UserHeroPtr> heroes) {
    update(std::move(heroes));
    scrollView->toStart();
}

void HeroTableViewController::update(std::vector<UserHeroPtr> heroes) {
    _heroes = std::move(heroes);
    // Read again each time, so a filter set meanwhile by another list of the same group takes
    // effect here too.
    _setting = FilterHelper::GetFilterSettingByGroupId(filterGroup, defaults);
    arrange();
}

void HeroTableViewController::Filter(const FilterSetting& setting) {
    FilterHelper::SetFilterSettingByGroupId(filterGroup, setting);
    _setting = setting;
    arrange();
    scrollView->toStart();
}

void HeroTableViewController::openFilter() {
    // The panel may answer once this list is gone, so the callback holds a Ref and checks it.
    FilterViewController::open(filterTemplate, _setting, [self = Ref(this)](const FilterSetting& setting) {
        if (self) self->Filter(setting);
    });
}

void HeroTableViewController::arrange() {
    struct Place {
        bool free;
        HeroOrder::Keys keys;
        UserHeroPtr hero;
        // The hero himself is left out of the comparison, so equal ones keep the order in which
        // they came, thanks to the stable sort. False sorts before true, which puts those in use
        // in front.
        auto operator<=>(const Place& other) const { return std::tie(free, keys) <=> std::tie(other.free, other.keys); }
        // The ranges sort demands == as well, and a hand-written <=> doesn't bring it along.
        bool operator==(const Place& other) const { return (*this <=> other) == 0; }
    };
    std::vector<Place> places;
    for (auto& hero : _heroes)
        if (hero->heroData && HeroOrder::MatchElement(_setting.elementType, hero->heroData->real_element.type))
            places.push_back({!marksFor(*hero).inUse, keysOf(*hero, _setting.sortMode), hero});
    std::ranges::stable_sort(places);

    _shown.clear();
    if (firstIsEmpty) _shown.push_back(nullptr);
    for (auto& place : places) _shown.push_back(std::move(place.hero));
    heroGrid->setSize({cellSize.x * static_cast<float>(perLine), heightOf(_shown.size()) + spaceBelow});
    if (filterTypeLabel) filterTypeLabel->setText(HeroOrder::GetFilterText(_setting.sortMode));
    glm::vec3 place(136, -38, 0); // side by side, from the right
    // Bit i of the element mask belongs to sign i. If signs 0 and 2 are shown, 2 stands at x = 136
    // and 0 at 84. With all elements chosen there is no sign.
    for (auto i = elementSigns.size(); i-- > 0;) {
        bool shown = _setting.elementType != ElementMask::ALL_ELEMENTS && (_setting.elementType >> i & 1) != 0;
        elementSigns[i]->setActive(shown);
        if (!shown) continue;
        elementSigns[i]->setPosition(place);
        place.x -= 52;
    }
    if (emptyLabel) emptyLabel->object().setActive(_shown.empty());

    // Ends any taking of turns, so a screen that wants it has to start it again after each
    // arranging.
    animateFilterInfo({});
    // The cell numbers now stand for other heroes, so no icon may keep its cell.
    for (auto& [cell, icon] : std::exchange(_icons, {})) _spare.push_back(icon);
    scrollView->measure();
    showWindow();
    scrollView->restrict(true);
    // Last, because listeners such as the picker's updateSelection() ask shows() and redraw the
    // icons.
    OnComplete();
}

HeroMarks HeroTableViewController::marksFor(const UserHero& hero) const {
    HeroMarks marks;
    if (marksOf) marksOf(hero, marks);
    return marks;
}

glm::vec2 HeroTableViewController::placeOf(std::size_t cell) const {
    glm::vec2 place(cell % perLine, cell / perLine);
    return {(place.x - static_cast<float>(perLine - 1) / 2) * cellSize.x, -place.y * cellSize.y - topMargin};
}

void HeroTableViewController::showWindow() {
    auto corners = scrollView->panel().worldCorners();
    float top = heroGrid->object().toLocal(corners[1]).y, bottom = heroGrid->object().toLocal(corners[0]).y;
    auto lineAt = [&](float y) { return std::max(0.f, std::floor(-y / cellSize.y)); };
    auto first = static_cast<std::size_t>(lineAt(top)) * perLine;
    auto end = std::min(_shown.size(), static_cast<std::size_t>(lineAt(bottom) + 1) * perLine);

    auto* pressed = world().service<Input>().selected(); // whose drag would end with it
    std::erase_if(_icons, [&](auto& entry) {
        auto& [cell, icon] = entry;
        // The icon held by the finger keeps its cell though it is out of sight; a later call
        // releases it.
        if ((first <= cell && cell < end) || (pressed && pressed->isBelow(icon->object()))) return false;
        _spare.push_back(icon);
        return true;
    });
    for (auto cell = first; cell < end; ++cell) {
        if (_icons.contains(cell)) continue;
        auto* icon = takeIcon();
        if (!icon) return;
        _icons[cell] = icon;
        icon->object().setPosition(glm::vec3(placeOf(cell), 0));
        draw(*icon, _shown[cell]);
    }
    // Hidden only now, so an icon that goes straight to another cell isn't switched off and on
    // again.
    for (auto& icon : _spare) icon->object().setActive(false);
}

UI_HeroIconNode* HeroTableViewController::takeIcon() {
    if (!_spare.empty()) {
        UI_HeroIconNode* icon = _spare.back();
        _spare.pop_back();
        icon->object().setActive(true);
        return icon;
    }
    auto& icon = PoolHelper::Spawn<UI_HeroIconNode>(PoolType::UI, iconTemplate, &heroGrid->object());
    icon.bgSprite->setDepth(-2); // first all grounds, then all portraits: a few draw calls, not two for each hero
    icon.iconSprite->setDepth(-1);
    // Connected once, when the icon is made. Doing so on reuse would report one tap several times.
    icon.heroSelectedCallback.add(this, [this](UI_HeroIconNode& icon) {
        auto hero = icon.userHero(); // the icon may show another one soon
        heroTapped(hero);
    });
    return &icon;
}

void HeroTableViewController::draw(UI_HeroIconNode& icon, const UserHeroPtr& hero) {
    // An icon fresh from the pool may have no hero either, so for nobody the comparison can't tell
    // whether it is set up, and init() runs each time.
    if (!hero || icon.userHero() != hero) icon.init(hero);
    icon.setShowsDetail(showsDetail);
    if (!hero) return;
    auto marks = marksFor(*hero);
    auto mode = _infoModes.empty() ? _setting.sortMode : _infoModes[_infoTurn % _infoModes.size()];
    // A text that marksOf has set goes before the value of the sort mode.
    if (marks.info.empty()) marks.info = HeroOrder::info(*hero, mode);
    icon.setMarks(marks);
    // An icon that scrolls in during a fade joins it at the current strength.
    icon.infoLabel->setAlpha(_infoAlpha);
}

void HeroTableViewController::refresh() {
    for (auto& [cell, icon] : _icons) draw(*icon, _shown[cell]);
}

void HeroTableViewController::animateFilterInfo(std::vector<SortMode> modes) {
    auto& tweens = world().service<Tweens>();
    tweens.stop(this);
    _infoModes = std::move(modes);
    _infoTurn = 0;
    setInfoAlpha(1);
    // A single mode needs no animation; the icons take it at their next drawing.
    if (_infoModes.size() < 2) return;
    auto fade = [this](float to) {
        return change<float>([this] { return _infoAlpha; }, [this](float alpha) { setInfoAlpha(alpha); }, to, 0.2f);
    };
    // The text changes while it is invisible. One turn lasts 1 + 0.2 + 0.5 + 0.2 = 1.9.
    sequence()
        .wait(1)
        .append(fade(0))
        .append([this] {
            ++_infoTurn;
            refresh();
        })
        .wait(0.5f)
        .append(fade(1))
        .loops(-1)
        .id(this)
        .target(object());
}

void HeroTableViewController::setInfoAlpha(float alpha) {
    _infoAlpha = alpha;
    for (auto& [cell, icon] : _icons) icon->infoLabel->setAlpha(alpha);
}

bool HeroTableViewController::shows(int userHeroId) const {
    // Searches the whole filtered list, not the window: a hero who is merely scrolled out of sight
    // still counts, and so stays picked.
    return std::ranges::any_of(_shown, [&](auto& hero) { return hero && hero->userHeroId == userHeroId; });
}

UI_HeroIconNode* HeroTableViewController::iconOf(int userHeroId) const {
    for (auto& [cell, icon] : _icons)
        if (icon->userHero() && icon->userHero()->userHeroId == userHeroId) return icon;
    return nullptr;
}
