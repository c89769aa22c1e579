/*
 * Shows a hero beside the one he would become, with the price of the way, and asks the server for
 * the evolution. draw derives everything from the current hero and path(), and the flags set in
 * chosen make it ask for the way and count a failed wish once. A tap on the button checks the
 * conditions again and starts evolve, which ends in the combine scene or the inventory. A refused
 * request leads back to draw.
 */
#include "game/features/growth/HeroEvolutionController.h"

#include "game/features/growth/EvolutionPaths.h"
#include "game/heroes/HeroChanges.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/HeroRequests.h"
#include "game/model/LocalSettingData.h"
#include "game/model/UserHeroHelper.h"
#include "game/net/ServerConnection.h"
#include "game/purchases/SpecialOfferZManager.h"
#include "game/ui/TipsPopupController.h"
#include "game/ui/TweenHelper.h"

COMPONENT(HeroEvolutionController)

std::shared_ptr<const HeroEvolveData> HeroEvolutionController::path() const {
    auto hero = this->hero();
    auto paths = hero ? evolutionsOf(hero->heroId) : std::vector<EvolutionPath>();
    // An id that is not among this hero's ways, such as the 0 after a change of hero, falls back
    // to the first way. Without a hero or a way the result is null.
    auto chosen = std::ranges::find(paths, _evolution_id, [](auto& path) { return path->hero_evolve_id; });
    if (chosen != paths.end()) return *chosen;
    return paths.empty() ? nullptr : paths.front();
}

std::string HeroEvolutionController::reason(const UserHero& hero, const HeroEvolveData& path) const {
    // The level is checked before the price, so a hero below his top level is told about that even
    // if items are missing too.
    if (hero.level != hero.heroData->max_level) return "[[hero_growth_top_level]]";
    return reasonFor(priceOf(path));
}

void HeroEvolutionController::chosen() {
    // The old id belonged to the ways of another hero.
    _evolution_id = 0;
    _new = _asksPath = true;
}

void HeroEvolutionController::draw() {
    auto hero = this->hero();
    // The flag is cleared whatever the other conditions say, so the draw at the end of selectPath
    // doesn't ask again.
    if (std::exchange(_asksPath, false) && hero && evolutionsOf(hero->heroId).size() > 1) start(selectPath(), "path");
    auto path = this->path();
    fromHeroContainer->setHero(hero);
    // After setHero, which forgets any ripple.
    fromHeroContainer->rippleStars(false);
    needs->show(path ? priceOf(*path) : Price());
    if (!path) {
        toHeroContainer->setHero(nullptr);
        return buttons->allow(hero ? "[[hero_growth_no_path]]" : "[[common_choose_hero]]");
    }
    auto evolved = UserHero::CreateDummyHero(path->evolve_into, *hero, 1, hero->swallowCount);
    if (evolved->heroData) {
        // The dummy is made from the present hero, so hp and attack are replaced by those of the
        // new kind at level 1.
        auto strength = UserHeroHelper::ownAttribute(*evolved->heroData, evolved->level);
        evolved->hp = strength.hp;
        evolved->attack = strength.atk;
    }
    toHeroContainer->setHero(std::move(evolved), hero.get());
    toHeroContainer->rippleStars(true);
    auto why = reason(*hero, *path);
    buttons->allow(why);
    if (why.empty()) return;
    // From here on he can't evolve yet: the goal is dimmed, and the level blinks if it is what
    // falls short.
    toHeroContainer->Dim();
    auto* figure = fromHeroContainer->TeamHeroNode();
    if (figure && hero->level != hero->heroData->max_level)
        TweenHelper::FadeInOutWithColor(*figure->levelLabel, TweenHelper::shortOf, 0.5f, 0.2f);
    // Redraws follow each change of coins or items, and without the flag each would count and
    // offer again for the same hero.
    if (!std::exchange(_new, false)) return;
    SpecialOfferZManager::GetInstance().updateStats("heroEvolveCount");
    SpecialOfferZManager::GetInstance().show(SpecialOfferType::HeroEvolve);
}

Routine HeroEvolutionController::selectHero() {
    HeroChoice choice;
    for (auto& owned : *UserHeroList::current())
        if (!evolutionsOf(owned->heroId).empty()) choice.heroes.push_back(owned);
    if (auto now = hero()) choice.selected = {now->userHeroId};
    auto picked = co_await PickHero(std::move(choice));
    if (!picked || !*picked) co_return;
    _asksPath = true; // also who stands there already may go another way
    // The flag is set before the signal, so a draw that follows from it already finds it.
    heroPicked((*picked)->userHeroId);
}

Routine HeroEvolutionController::selectPath() {
    // Held across the wait, as Pick takes him by reference. Leaving the popup keeps the way that
    // was shown before.
    auto hero = this->hero();
    if (auto picked = co_await EvolutionOptionsPopupController::Pick(*hero)) _evolution_id = *picked;
    draw();
}

void HeroEvolutionController::OnClickEvolution() {
    auto hero = this->hero();
    auto path = this->path();
    // Checked anew, because the button shows the state of the last draw.
    if (hero && path && reason(*hero, *path).empty() && !runsRoutine(growing)) start(evolve(), growing);
}

Routine HeroEvolutionController::evolve() {
    // Hero and way are kept from before the request, since his old id and the items are still
    // needed when the answer has changed the player's list.
    auto before = hero();
    auto path = this->path();
    co_await HeroChanges::GetInstance().settleHeroes();
    auto evolved = co_await ServerConnection::GetInstance().ask(ActionHeroEvolution(before->userHeroId, *path));
    // The watchers don't draw while this routine runs, so it has to do so itself.
    if (!evolved) co_return draw();
    auto& hub = LobbySceneController::GetInstance();
    List items;
    // One entry for each kind of item: five pieces of the same stone appear once in the scene.
    for (auto [id, quantity] : path->requireItems) items.push_back(id);
    if (UserHeroList::current()->find(*evolved))
        hub.push("HeroCombineLayer", {{"combineType", "Evolve"},
                                      {"fromHeroID", before->heroId},
                                      {"displayHero", *evolved},
                                      {"combineList", std::move(items)}});
    else
        hub.open("HeroInventoryLayer");
}

void HeroEvolutionController::OnTipsButtonClick() {
    TipsPopupController::Show({9}, "Hero Evolution Tips");
}
