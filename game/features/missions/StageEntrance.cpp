/*
 * Works out what a stage costs, checks that the player can pay, and opens the next screen. enter
 * checks the land's time first and then calls pays, which on a shortage starts an energy offer or
 * shows a message and returns false at once. StageCost gives other screens a single cost to
 * display, and makeRoomForHeroes deals with a full hero list.
 */
#include "game/features/missions/StageEntrance.h"

#include "engine/scene/World.h"
#include "engine/text/TextStore.h"
#include "game/core/Texts.h"
#include "game/heroes/HeroLimitPopupController.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/LocalSettingData.h"
#include "game/model/ThemeAccess.h"
#include "game/model/ThemeHelper.h"
#include "game/model/User.h"
#include "game/net/ServerConnection.h"
#include "game/net/UIAtlasManager.h"
#include "game/purchases/ShopManager.h"
#include "game/ui/GeneralPopupController.h"
#include "game/ui/LayerController.h"

#include <fmt/format.h>

namespace {
// The order here decides what is displayed: of() takes the last cost and firstOf() the first. For
// a map that takes 100 coins and 5 energy, of() gives the energy and firstOf() the coins.
std::vector<StageCost> costsOf(const MapData& map) {
    std::vector<StageCost> costs;
    auto& price = map.mapRequirement;
    using enum StageCost::Kind;
    auto add = [&](StageCost::Kind kind, std::optional<int> amount) {
        if (amount) costs.push_back({kind, *amount, nullptr});
    };
    add(Credit, price.TryGetCredit());
    add(Coin, price.TryGetCoin());
    if (auto energy = price.TryGetEnergy()) add(Energy, ThemeHelper::energyCost(*energy, map.theme_id));
    add(Power, price.TryGetPower());
    for (auto& [item, count] : price.TryGetItem()) costs.push_back({Item, count, item});
    return costs;
}
} // namespace

StageCost StageCost::of(const MapData& map) {
    auto costs = costsOf(map);
    return costs.empty() ? StageCost() : costs.back();
}
StageCost StageCost::firstOf(const MapData& map) {
    auto costs = costsOf(map);
    // Items are added last, so an item in front means the map costs nothing else, and the result
    // is an empty cost.
    return costs.empty() || costs.front().item ? StageCost() : costs.front();
}

std::string StageCost::title() const {
    // The names are indexed by kind, so their order must follow the enum, as must the signs below.
    // Items don't use the table; they bring their own name.
    constexpr std::string_view names[] = {"", "[[common_credit]]", "[[common_coin]]", "[[common_sta]]",
                                          "[[common_power]]"};
    return localised(item ? std::string_view(item->name) : names[static_cast<int>(kind)]);
}

void StageCost::showSign(Sprite& sprite) const {
    constexpr const char* signs[] = {"icon_energy", "icon_credit", "icon_coin", "icon_energy", "icon_power"};
    if (item)
        sprite.object().setActive(UIAtlasManager::SetSprite("#" + item->asset_key + "-atlasicon", sprite));
    else
        sprite.setSprite(signs[static_cast<int>(kind)]);
}

std::string turnsText(int turns) {
    auto unit = localised("[[common_turn]]");
    // The s is added only above 1 and only if the unit takes it: "1 turn", but "3 turns".
    return fmt::format("{} {}{}", turns, unit, turns > 1 && takesPluralS(unit) ? "s" : "");
}

namespace {
// The shop has more than one way to new energy, so the player chooses there.
Routine offerEnergy() {
    auto product = ShopManager::productOf(ShopUserItem::Energy);
    auto question =
        filled(localised("[[popup_energy_in_shop]]"), {std::to_string(product ? product->credit() : 0),
                                                       std::to_string(std::max(User::current()->max_energy, 50))});
    if (co_await GeneralPopupController::Ask(question) == PopupButton::RIGHT)
        LobbySceneController::GetInstance().push("Shop2Layer", {{"tab", "Supplies"}});
}

Routine sellEnergy() {
    auto product = ShopManager::productOf(ShopUserItem::Energy);
    if (!product) {
        co_await GeneralPopupController::Tell("[[popup_no_energy]]");
        co_return;
    }
    // The server's list may hold a different offer for the same product, so that one is bought if
    // found, and the known product otherwise. Without a reply nothing is bought.
    auto today = co_await ServerConnection::GetInstance().ask(ActionGetShopProductList(ShopProductType::Energy));
    if (!today) co_return;
    auto& products = today->shopProducts;
    auto found = std::ranges::find(products, product->product_ID, [](auto& offer) { return offer->product_ID; });
    co_await ShopManager::GetInstance().buy(found == products.end() ? product : *found);
}
} // namespace

bool StageEntrance::pays(const MapData& map, Refill refill) {
    auto lacking = map.mapRequirement.shortfall(map.theme_id);
    if (!lacking) return true;
    // The offer runs on its own in the world while this returns false, so buying energy doesn't
    // take the player into the stage; he has to enter again.
    if (lacking->kind == MapRequireItem::Energy)
        World::current().start(refill == Refill::Here ? sellEnergy() : offerEnergy());
    else
        GeneralPopupController::Tell(lacking->kind == MapRequireItem::MaxEnergy ? "[[popup_user_level_max_energy]]"
                                                                                : "[[popup_noMapRequiredItem]]");
    return false;
}

void StageEntrance::enter(const MapData& map, int world_boss_id) {
    auto land = Themes::find(map.theme_id);
    // A closed land is reported before the price is checked, so nobody is offered energy for a
    // stage he can't enter. An unknown land skips this test and counts as Normal below.
    if (land && ThemeAccess(*land).isOutOfTime()) {
        GeneralPopupController::Tell("[[theme_closed]]");
        return;
    }
    if (!pays(map)) return;
    auto kind = land ? land->missionThemeType : MissionThemeType::Normal;
    LobbySceneController::GetInstance().open(
        "FriendDetailLayer",
        {{"map_id", map.map_id}, {"missionThemeType", enumName(kind)}, {"world_boss_id", world_boss_id}});
}

Returning<bool> StageEntrance::makeRoomForHeroes(bool backKeyLeaves) {
    auto& layers = LayerController::GetInstance();
    // Remembered before the wait and only compared afterwards, to notice whether another layer has
    // come to the front meanwhile.
    auto* asking = layers.getCurrentLayer();
    auto answer = co_await HeroLimitPopupController::Ask("[[common_back_mainpage_button]]");
    // The back key counts as staying unless backKeyLeaves is set. Of the other answers, CENTER
    // opens nothing here and the rest lead to the lobby; in both cases the result is false.
    bool stays = answer == PopupButton::LEFT || (answer == PopupButton::BACK && !backKeyLeaves);
    if (!stays && answer != PopupButton::CENTER) LobbySceneController::GetInstance().open("LobbyLayer");
    co_return (stays && layers.getCurrentLayer() == asking); // else he buys crystals for it
}
