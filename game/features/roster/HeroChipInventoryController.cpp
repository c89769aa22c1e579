/*
 * Shows the player's hero chips as icons and lets him call a hero with them. stacks picks the
 * chips that some offer asks for, and add makes an icon for each stack it gets. A tap goes to
 * open, which shows the hero with the number of chips owned and needed; from there summon spends
 * them and opens the same hero again.
 */
#include "game/features/roster/HeroChipInventoryController.h"

#include "game/heroes/HeroDetail.h"
#include "game/heroes/UI_ItemDescBubble.h"
#include "game/model/LocalSettingData.h"
#include "game/ui/BackGroundZManager.h"
#include "game/ui/PoolHelper.h"

#include <fmt/format.h>

COMPONENT(UI_ChipIconNode)
COMPONENT(HeroChipInventoryController)

namespace {
// Null if no offer asks for this item.
ChipOffer offerFor(int itemId) {
    auto all = ChipOffers();
    auto found = std::ranges::find(all, itemId, [](auto& offer) { return offer->requirementItemId; });
    return found == all.end() ? nullptr : *found;
}
// An item may lie in several stacks, so their amounts are added up.
int ownedOf(int itemId) {
    int owned = 0;
    for (auto& stack : UserItem::list())
        if (stack->itemId == itemId) owned += stack->qty;
    return owned;
}
} // namespace

void UI_ChipIconNode::init(const UserItem& chips, int qty, int qtyNeeded) {
    // The icon prints qty, but the bar and the marks go by chips.qty: 30 of 40 needed fill the bar
    // to 0.75. A need of 0 is never ready and leaves the bar at 0, which also avoids dividing by
    // it.
    bool enough = qtyNeeded > 0 && chips.qty >= qtyNeeded; // all of them count, also those on other pictures
    iconSprite->setSprite("icons", chips.item->asset_key + "-icon");
    infoLabel->setText(fmt::to_string(qty));
    qtyNeededLabel->setText(fmt::format("/{}", qtyNeeded));
    progress->setValue(qtyNeeded > 0 ? static_cast<float>(chips.qty) / static_cast<float>(qtyNeeded) : 0);
    ready->setActive(enough);
    redIcon->setActive(enough);
}

// The result follows the order of the offers, not that of the bag. Each stack in it has an offer,
// on which add relies when it uses offerFor unchecked.
std::vector<UserItemPtr> HeroChipInventoryController::stacks() const {
    auto owned = UserItem::list();
    std::vector<UserItemPtr> found;
    for (auto& offer : ChipOffers()) {
        auto stack = std::ranges::find(owned, offer->requirementItemId, [](auto& stack) { return stack->itemId; });
        if (stack != owned.end()) found.push_back(*stack);
    }
    return found;
}

void HeroChipInventoryController::add(const UserItemPtr& stack, int qty) {
    auto& icon = PoolHelper::Spawn<UI_ChipIconNode>(PoolType::UI, "UI_ChipIconNode", &bGrid->object());
    icon.init(*stack, qty, offerFor(stack->itemId)->requirementItemCount);
    auto& area = *icon.object().component<TouchArea>();
    // Only the id is kept, so open counts the chips as they are at the tap.
    area.clicks.add([this, id = stack->itemId] { open(id); });
    UI_ItemDescBubble::showWhileHeld(area, [item = stack->item] { return describe(*item); });
}

void HeroChipInventoryController::open(int itemId) {
    auto offer = offerFor(itemId);
    int owned = ownedOf(itemId);
    if (!offer || owned == 0 || !LocalSettingData::current()->heroDataList.find(offer->hero_id)) return;
    int needed = offer->requirementItemCount;
    ShowHeroDetail(UserHero::CreateDummyHero(offer->hero_id, 1, 0), false,
                   ChipSummon{owned, needed, needed > 0 && owned >= needed, [self = Ref(this), offer] {
                                  // It goes on while the cut-scene covers the bag.
                                  if (self) self->world().start(self->summon(offer));
                              }});
}

Routine HeroChipInventoryController::summon(ChipOffer offer) {
    Ref<HeroChipInventoryController> self = this;
    // The bag may be gone after the wait, so self is tested before it is used.
    if (!co_await SummonFromChips(offer) || !self) co_return;
    self->show();
    self->open(offer->requirementItemId); // at once, so that the bag doesn't come to light for a moment
    BackGroundZManager::GetInstance().heroDetailBg(BGTag::StageMap); // the bag's own
}
