/*
 * Finds the ways in which a hero can evolve and shows them as rows in his popup, as a link from
 * there to the upgrade screen, and as a popup that asks for one of them. All three start from
 * evolutionsOf, so the order of the table decides how the rows are numbered and which way the link
 * judges by.
 */
#include "game/features/growth/EvolutionPaths.h"

#include "engine/text/TextStore.h"
#include "game/hub/LobbyPlace.h"
#include "game/hub/LobbySceneController.h"
#include "game/hub/MissionRoad.h"
#include "game/model/LocalSettingData.h"
#include "game/ui/PopupZManager.h"
#include "game/ui/widgets/GridRows.h"

#include <fmt/format.h>

COMPONENT(UI_HeroEvolveNode)
COMPONENT(HeroEvolvePaths)
LOBBY_WIDGET(evolvePage, HeroEvolvePaths)
COMPONENT(HeroEvolveLink)
LOBBY_WIDGET(wayToEvolution, HeroEvolveLink)
COMPONENT(EvolutionOptionsPopupController)

std::vector<EvolutionPath> evolutionsOf(int heroId) {
    std::vector<EvolutionPath> paths;
    // A hero without a way gives an empty list, so callers have to check before they take the
    // front.
    for (auto& row : LocalSettingData::current()->evolveDataList)
        if (row->evolve_from == heroId) paths.push_back(row);
    return paths;
}

Price priceOf(const HeroEvolveData& path) {
    Price price;
    price.coin = path.cost;
    price.items = {path.requireItems.begin(), path.requireItems.end()};
    return price;
}

void UI_HeroEvolveNode::init(const UserHero& hero, int evolveIndex, const HeroEvolveData& path) {
    auto show = [](Object& place, int heroId) {
        // A row may be filled again, so the icon of the last hero goes first. An id without hero
        // data then leaves the place empty.
        PoolHelper::DespawnChildren(PoolType::UI, place);
        auto shown = UserHero::CreateDummyHero(heroId, 1, 0);
        if (shown->heroData) PoolHelper::Spawn<UI_HeroIconNode>(PoolType::UI, "UI_HeroIconNode", &place).init(shown);
    };
    show(*current, hero.heroId);
    show(*evolved, path.evolve_into);
    auto target = LocalSettingData::current()->heroDataList.find(path.evolve_into);
    evolveLabel->setText(target ? localised(target->name) : "");
    indexLabel->setText(fmt::to_string(evolveIndex + 1));
    needs->show(priceOf(path));
    if (materialLink) materialLink->setActive(LobbySceneController::GetInstance().mayLeave());
}

void UI_HeroEvolveNode::onEvolveMaterialClick() {
    PopupZManager::CloseAllPopups(true);
    MissionRoad::openTheme(MissionThemeType::Weekly, -1);
}

void HeroEvolvePaths::showHero(const UserHeroPtr& userHero) {
    auto show = [&, index = 0](auto& node, auto& path) mutable { node.init(*userHero, index++, *path); };
    fillRows<UI_HeroEvolveNode>(*paths, "UI_HeroEvolveNode", evolutionsOf(userHero->heroId), show);
}

void HeroEvolveLink::showHero(const UserHeroPtr& userHero) {
    _userHeroId = userHero->userHeroId;
    auto paths = evolutionsOf(userHero->heroId);
    // Friends' heroes, dummies and heroes no longer in the player's list get no link, as the
    // upgrade screen is opened with an id of his own.
    bool own = !userHero->isFriendUserHero && !userHero->isDummyUserHero && UserHeroList::current()->find(_userHeroId);
    object().setActive(own && !paths.empty() && LobbySceneController::GetInstance().mayLeave());
    // The first way alone is priced here. The check for empty has to stay in front, since front()
    // needs an element.
    object().component<Button>()->setTouchable(!paths.empty() && priceOf(*paths.front()).affordable());
}

void HeroEvolveLink::onEvolveBtnClick() {
    PopupZManager::CloseAllPopups(true);
    LobbySceneController::GetInstance().open("HeroUpgradeLayer",
                                             {{"tabIdx", 0}, {"preSelectedUserHeroId", _userHeroId}});
}

Picked<int> EvolutionOptionsPopupController::Pick(const UserHero& hero) {
    auto& popup = PopupZManager::Create<EvolutionOptionsPopupController>("EvolutionOptionsPopup");
    // Shared with the click handlers, which write the id before they press the right button. Any
    // other end of the popup gives no value, so the initial 0 is never returned as a choice.
    auto chosen = std::make_shared<int>();
    auto offer = [&, index = 0](UI_HeroEvolveNode& node, auto& path) mutable {
        node.init(hero, index++, *path);
        // The id is copied into the handler, because path is a reference from the filling of the
        // rows and the click comes later.
        node.object().component<TouchArea>()->clicks.add([&popup, chosen, id = path->hero_evolve_id] {
            *chosen = id;
            popup.onRightBtnClick();
        });
    };
    fillRows<UI_HeroEvolveNode>(*popup.uiGrid, "UI_EvolutionOptionNode", evolutionsOf(hero.heroId), offer);
    if (co_await PopupZManager::ShowOnce(popup) != PopupButton::RIGHT) co_return {};
    co_return *chosen;
}
