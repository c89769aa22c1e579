#pragma once
#include "engine/ui/Grid.h"
#include "game/heroes/HeroDetailPopupController.h"
#include "game/heroes/HeroPickers.h"
#include "game/heroes/RequiredItems.h"
#include "game/model/HeroRecipes.h"

using EvolutionPath = std::shared_ptr<const HeroEvolveData>;
std::vector<EvolutionPath> evolutionsOf(int heroId); // in the table's order
Price priceOf(const HeroEvolveData& path);

// Whom a hero can become, and what it takes
class UI_HeroEvolveNode : public Component {
public:
    void init(const UserHero& hero, int evolveIndex, const HeroEvolveData& path);
    void onEvolveMaterialClick(); // to the missions that bring it
    Ref<Object> current, evolved;
    OptionalRef<Object> materialLink;
    Ref<Label> evolveLabel, indexLabel;
    Ref<RequiredItems> needs;
    FIELDS(UI_HeroEvolveNode, NoFields, current, evolved, materialLink, evolveLabel, indexLabel, needs)
    OPERATIONS(UI_HeroEvolveNode, NoOperations, onEvolveMaterialClick)
};

// All ways of a hero, in his popup
class HeroEvolvePaths : public Component, public HeroPopupPart {
public:
    void showHero(const UserHeroPtr& userHero) override;
    Ref<Grid> paths;
    FIELDS(HeroEvolvePaths, NoFields, paths)
};

// From his popup to his evolution, once everything is there that it takes
class HeroEvolveLink : public Component, public HeroPopupPart {
public:
    void showHero(const UserHeroPtr& userHero) override;
    void onEvolveBtnClick();
    FIELDS(HeroEvolveLink, NoFields)
    OPERATIONS(HeroEvolveLink, NoOperations, onEvolveBtnClick)

private:
    int _userHeroId = 0;
};

// Which way shall he go? Awaited it gives the id of the path, or none if the player left.
class EvolutionOptionsPopupController : public PopupBaseControllerV2 {
public:
    static Picked<int> Pick(const UserHero& hero);
    Ref<Grid> uiGrid;
    FIELDS(EvolutionOptionsPopupController, PopupBaseControllerV2, uiGrid)
};
