#pragma once
#include "game/features/growth/GrowthPage.h"
#include "game/model/HeroRecipes.h"

// A hero becomes another one: who he is, who he will be, and what it takes.
class HeroEvolutionController : public GrowthPage {
public:
    void OnClickEvolution();
    void OnTipsButtonClick();

    Ref<UI_HeroEvolveContainer> fromHeroContainer, toHeroContainer;
    Ref<RequiredItems> needs;
    Ref<GrowthButtons> buttons;
    FIELDS(HeroEvolutionController, NoFields, fromHeroContainer, toHeroContainer, needs, buttons)
    OPERATIONS(HeroEvolutionController, GrowthPage, OnClickEvolution, OnTipsButtonClick)

protected:
    void draw() override;
    void chosen() override;
    Routine selectHero() override; // among those who can evolve

private:
    std::string reason(const UserHero& hero, const HeroEvolveData& path) const;
    std::shared_ptr<const HeroEvolveData> path() const; // the chosen one, else his first
    Routine selectPath();
    Routine evolve();
    int _evolution_id = 0;
    bool _new = false;      // nobody has counted yet that he can't evolve
    bool _asksPath = false; // which way he shall go, if there are several
};
