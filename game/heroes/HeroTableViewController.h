#pragma once
#include "engine/ui/ScrollView.h"
#include "game/heroes/HeroOrder.h"
#include "game/heroes/UI_HeroIconNode.h"

#include <cmath>
#include <map>

// The tutorial teaches how heroes gain levels: lists stay in the order that it speaks of, and nothing opens by
// accident.
bool tutorialNeedsHeroes();

// The list of heroes that every screen shows: heroes, a filter and marks in, a tap out. There are icons only for what
// the window shows, so its length costs next to nothing.
//
//     heroes->marksOf = [this](const UserHero& hero, HeroMarks& marks) { marks.inUse = isInTeam(hero); };
//     heroes->heroTapped.add(this, [this](const UserHeroPtr& hero) { open(hero); });
//     heroes->filterGroup = FilterHelper::FilterGroup::HeroEdit;
//     heroes->show({roster->begin(), roster->end()});
class HeroTableViewController : public Component {
public:
    std::function<void(const UserHero&, HeroMarks&)> marksOf; // asked when it is drawn; heroes in use stand first
    std::function<HeroOrder::Keys(const UserHero&, SortMode)> keysOf = HeroOrder::listKeys;
    Signal<const UserHeroPtr&> heroTapped; // null for the choice of nobody
    FilterHelper::FilterGroup filterGroup = FilterHelper::FilterGroup::None;
    FilterSetting defaults;    // of a group that the player hasn't chosen for yet
    bool firstIsEmpty = false; // the choice of nobody comes first
    bool showsDetail = true;   // on a long press
    float spaceBelow = 0;      // the last line, for what lies over the end of the list

    void show(std::vector<UserHeroPtr> heroes);   // from the start
    void update(std::vector<UserHeroPtr> heroes); // where it stands
    void refresh();                               // the marks, once something about them has changed
    void Filter(const FilterSetting& setting);    // and remembers it for the group
    const FilterSetting& setting() const { return _setting; }
    Signal<> OnComplete; // another filter or other heroes are in effect
    void openFilter();   // the panel on which the player chooses

    const std::vector<UserHeroPtr>& shownHeroes() const { return _shown; } // those that pass, in their order
    bool shows(int userHeroId) const;
    void animateFilterInfo(std::vector<SortMode> modes); // their values take turns below the pictures
    UI_HeroIconNode* iconOf(int userHeroId) const;       // none while it is outside the window

    Ref<ScrollView> scrollView;
    Ref<Widget> heroGrid; // as high as the list; the icons hang there
    OptionalRef<Label> filterTypeLabel, emptyLabel;
    std::vector<Ref<Object>> elementSigns; // of those shown, while others are hidden
    int perLine = 6;
    glm::vec2 cellSize{142, 212};
    float heightOf(std::size_t heroes) const { // of its lines
        return cellSize.y * std::ceil(static_cast<float>(heroes) / static_cast<float>(perLine));
    }
    std::string filterTemplate = "HeroInventoryFilter", iconTemplate = "UI_HeroIconNode";
    FIELDS(HeroTableViewController, NoFields, scrollView, heroGrid, filterTypeLabel, emptyLabel, elementSigns, perLine,
           cellSize, filterTemplate, iconTemplate)
    OPERATIONS(HeroTableViewController, NoOperations, openFilter)

protected:
    void onCreated() override;

private:
    void arrange();
    void showWindow(); // gives the cells that the window shows their icons
    glm::vec2 placeOf(std::size_t cell) const;
    UI_HeroIconNode* takeIcon();
    void draw(UI_HeroIconNode& icon, const UserHeroPtr& hero);
    HeroMarks marksFor(const UserHero& hero) const;
    void setInfoAlpha(float alpha);
    static constexpr float topMargin = 85; // from the list's upper edge to the centre of the first picture

    std::vector<UserHeroPtr> _heroes, _shown;
    FilterSetting _setting{ElementMask::ALL_ELEMENTS, SortMode::None};
    std::map<std::size_t, Ref<UI_HeroIconNode>> _icons; // by their cells
    std::vector<Ref<UI_HeroIconNode>> _spare;
    std::vector<SortMode> _infoModes;
    std::size_t _infoTurn = 0;
    float _infoAlpha = 1;
};
