/*
 * Thanks the player if the product was a payment product, then presents the heroes that came with
 * the purchase in one go.
 */
#include "game/features/shop/ShowBought.h"

#include "game/purchases/Thanks.h"
#include "game/rewards/NewHero.h"

Routine showBought(Purchase purchase, std::shared_ptr<const IProduct> product) {
    if (std::dynamic_pointer_cast<const ShopPaymentProduct>(product))
        co_await thankFor(purchase.given.reward, product->name);
    std::vector<HeroDataPtr> heroes;
    // Entries without heroData have nothing to present and are left out.
    for (auto& hero : purchase.given.heroes)
        if (hero->heroData) heroes.push_back(hero->heroData);
    if (!heroes.empty()) co_await ShowNewHeroes(heroes);
}
