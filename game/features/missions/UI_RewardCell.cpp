/*
 * Fills one reward cell with an item, a hero, credit or coins, and turns chips and heroes over
 * with a short squash. The show methods for chips and heroes note what is squashed, which object
 * is the back and which parts are the face; open, skip and isHidden work from these. What has no
 * back counts as open already. makeCells walks a reward and spawns a filled cell for each thing it
 * shows.
 */
#include "game/features/missions/UI_RewardCell.h"

#include "engine/anim/Tween.h"
#include "engine/base/AtEnd.h"
#include "engine/text/TextStore.h"
#include "game/core/NumberText.h"
#include "game/heroes/UI_ItemDescBubble.h"
#include "game/net/UIAtlasManager.h"
#include "game/ui/FXLManager.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/SoundZManager.h"

COMPONENT(UI_RewardCell)

void UI_RewardCell::show(const ItemPtr& item, int count) {
    auto* area = object().component<TouchArea>();
    UI_ItemDescBubble::showWhilePressed(*area, [item] { return describe(*item); });
    auto icon = "#" + item->asset_key + "-icon";
    nameLabel->setText(localised(item->name));
    if (item->itemType() == Item::ItemType::Chip) {
        constexpr const char* backs[] = {"reward_chip", "reward_chip_silver", "reward_chip_gold"};
        chipContainer->setActive(true);
        UIAtlasManager::SetSprite(icon, *chipTexture_Known);
        // The display grade is used as an index without a check, so it must be 0, 1 or 2, in the
        // order of the names above.
        chipSprite_Unknown->setSprite(backs[static_cast<int>(item->itemDisplay())]);
        chipCountLabel->setText(std::to_string(count));
        // For a chip just the picture's container is squashed, and its count stays still. A hero
        // is squashed as a whole cell.
        _turned = chipTextureContainer;
        _back = &chipSprite_Unknown->object();
        _face = {&chipTexture_Known->object()};
        return turn(false);
    }
    stoneContainer->setActive(true);
    UIAtlasManager::SetSprite(icon, *stoneTexture);
    stoneCountLabel->setText(std::to_string(count));
    using enum Item::ItemType;
    bool ticket = item->itemType() == FreeSummonTicket || item->itemType() == ActivitySummonTicket ||
                  item->itemType() == RedempTicket;
    // Tickets are shown without frame and ground; other items keep both.
    stoneFrameSprite->object().setActive(!ticket);
    stoneBgSprite->object().setActive(!ticket);
    stoneFrameSprite->setSprite(Item::getFrameName(*item));
    stoneBgSprite->setSprite(Item::getStoneBackgroundName(*item));
}

void UI_RewardCell::show(const HeroDataPtr& hero) {
    constexpr const char* backs[] = {"reward_hero", "reward_hero_silver", "reward_hero_gold"};
    _hero = hero;
    heroContainer->setActive(true);
    UIAtlasManager::SetSprite("#" + hero->asset_key + "-icon", *heroTexture_Known);
    frameSprite->setSprite(HeroData::getFrameName(hero->rarity));
    heroTypeSprite->setSprite(HeroData::getHeroTypeIconName(hero->element));
    heroSprite_Unknown->setSprite(backs[static_cast<int>(hero->heroRarityDisplay())]);
    UI_ItemDescBubble::showWhilePressed(*object().component<TouchArea>(), [hero] { return describe(*hero); });
    _turned = &object();
    _back = &heroSprite_Unknown->object();
    _face = {&heroTexture_Known->object(), &frameSprite->object(), &heroTypeSprite->object()};
    turn(false);
}

void UI_RewardCell::showCredit(int amount) {
    creditContainer->setActive(true);
    nameLabel->setText(localised("[[common_credit]]"));
    creditCountLabel->setText(grouped(amount));
}
void UI_RewardCell::showCoin(int amount) {
    coinContainer->setActive(true);
    coinCountLabel->setText(grouped(amount));
}

void UI_RewardCell::turn(bool faceUp) {
    if (_back) _back->setActive(!faceUp);
    for (auto& part : _face) part->setActive(faceUp);
}

Routine UI_RewardCell::open() {
    // A cell that is open, or has no back, ends here before the guard exists, so neither sound nor
    // effect is played for it.
    if (!isHidden()) co_return;
    _opening = true;
    // However the routine ends, skip runs if the cell is still there. It clears _opening, stops
    // the tween and leaves the face up at full size.
    AtEnd opened([self = Ref(this)] {
        if (self) self->skip();
    });
    constexpr float whole = 0.4f;
    // With 0.4 s in all, the squash takes 0.2 s, the stretch 0.12 s and the settling 0.08 s. The
    // tweens carry the id of the turned object, by which skip can stop them.
    sequence()
        .append(scaleTo(*_turned, {1, 0.5f, 1}, whole * 0.5f))
        .append(scaleTo(*_turned, {1, 1.2f, 1}, whole * 0.3f))
        .append(scaleTo(*_turned, {1, 1, 1}, whole * 0.2f))
        .id(&*_turned);
    SoundZManager::Play("#sfx_049");
    FXLManager::playGFX("GFX0011", _turned);
    // The sides change after 0.3 s, while the cell is stretched. A skip in the meantime turns it
    // at once, and then the wait ends early and the rest is left out.
    co_await until([this, end = world().clock.game() + 0.3] { return !isHidden() || world().clock.game() >= end; });
    if (isHidden()) {
        turn(true);
        co_await seconds(whole * 0.2f);
    }
}

// May be called at any time, also without a running open: a cell with nothing to turn just clears
// its flag.
void UI_RewardCell::skip() {
    _opening = false;
    if (!_turned) return;
    world().service<Tweens>().stop(&*_turned);
    _turned->setScale(1);
    turn(true);
}

// The order is items, heroes, credit, coins. For each cell `place` is asked for a parent first,
// and `made` comes after the filling, so it can already ask isHidden or hero.
void makeCells(const Reward& reward, bool coins, const std::function<Object&()>& place,
               const std::function<void(UI_RewardCell&)>& made) {
    auto add = [&](auto&& fill) {
        auto& cell = PoolHelper::Spawn<UI_RewardCell>(PoolType::UI, "UI_RewardCell", &place());
        fill(cell);
        made(cell);
    };
    for (auto& [item, count] : reward.TryGetItem()) add([&](auto& cell) { cell.show(item, count); });
    for (auto& hero : reward.TryGetHero()) add([&](auto& cell) { cell.show(hero); });
    if (auto credit = reward.TryGetCredit()) add([&](auto& cell) { cell.showCredit(*credit); });
    if (auto coin = reward.TryGetCoin(); coin && coins) add([&](auto& cell) { cell.showCoin(*coin); });
}
