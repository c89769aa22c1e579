/*
 * Draws one hero as an icon and reports taps and long presses. init() sets what belongs to the
 * hero himself and clears all marks; setMarks() adds what the list says about him, so it has to
 * come after init(). Lists reuse icons for other heroes, which is why both also switch off what
 * the one before had on.
 */
#include "game/heroes/UI_HeroIconNode.h"

#include "engine/scene/World.h"
#include "game/heroes/HeroDetail.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/TweenHelper.h"

#include <fmt/format.h>

COMPONENT(UI_HeroIconNode)

void SetStars(Object& starContainer, int count, float width, float distance) {
    auto shown = static_cast<int>(starContainer.children().size());
    if (shown == count) return;
    // Removes from the end, so the indices of the remaining stars hold. The lower bound of 0 keeps
    // a negative count from asking for a child before the first.
    for (int i = shown; i > std::max(count, 0); --i) starContainer.child(i - 1).destroy();
    for (int i = 0; i < count; ++i) {
        auto* star = i < shown ? &starContainer.child(i) : PoolHelper::QuickSpawn(PoolType::UI, "Star", &starContainer);
        star->component<Widget>()->setSize({width, width});
        // Spreads them evenly around 0: at a distance of 18, three stars stand at -18, 0 and 18,
        // two at -9 and 9.
        star->setPosition({distance * (static_cast<float>(i) - static_cast<float>(count - 1) / 2), 0, 0});
    }
}

namespace {
void blink(Widget& mark, bool on) {
    // Marks are set again at each redraw; without this check the fading would start over each
    // time.
    if (on == mark.object().activeSelf()) return;
    mark.object().setActive(on);
    if (on)
        TweenHelper::FadeInOut(mark, 1, 0.2f);
    else
        mark.world().service<Tweens>().stop(&mark);
}
} // namespace

void UI_HeroIconNode::onCreated() {
    auto& area = *object().component<TouchArea>();
    area.clicks.add([this] { heroSelectedCallback(*this); });
    area.longPresses.add([this] {
        ShowHeroDetail(_userHero);
        blink(*newSprite, false);
    });
    // Asked through a function, so it follows a later init() or setShowsDetail(). An empty icon
    // has nobody to show and can't be held.
    area.holdable = [this] { return _showsDetail && _userHero; };
}

void UI_HeroIconNode::init(UserHeroPtr userHero, bool showType) {
    _userHero = std::move(userHero);
    // A hero without heroData looks like the choice of nobody, as there is nothing to draw him
    // from.
    bool known = _userHero && _userHero->heroData;
    for (Widget* part : {static_cast<Widget*>(iconSprite), static_cast<Widget*>(frameSprite),
                         static_cast<Widget*>(bgSprite), static_cast<Widget*>(heroTypeSprite)})
        part->object().setActive(known);
    starContainer->setActive(known);
    emptySprite->object().setActive(!known);
    setMarks({});
    blink(*newSprite, known && _userHero->isNew);
    if (!known) return;

    auto& data = *_userHero->heroData;
    std::string element = std::string(enumName(data.real_element.type));
    // The sprite names are in lower case. The letter is taken as unsigned because tolower() is
    // undefined for negative values.
    std::ranges::transform(element, element.begin(), [](unsigned char letter) { return std::tolower(letter); });
    iconSprite->setSprite("icons", data.asset_key + "-icon");
    frameSprite->setSprite(HeroData::getFrameName(data.rarity));
    bgSprite->setSprite("card_" + element);
    heroTypeSprite->setSprite(HeroData::getHeroTypeIconName(data.element));
    // Has to follow the loop above, which switches the type on for any known hero.
    heroTypeSprite->object().setActive(showType);
    SetStars(*starContainer, data.grade);
}

void UI_HeroIconNode::setMarks(const HeroMarks& marks) {
    selectedFrame->object().setActive(marks.selected || marks.framed);
    tickSprite->object().setActive(marks.ticked);
    lockedSprite->object().setActive(marks.locked);
    counterSprite->object().setActive(marks.count > 0);
    counterLabel->setText(fmt::to_string(marks.count));
    ShowInfo(marks.info);

    blink(*preservedLabel, marks.inUse && !marks.locked); // the lock says more
    // Neither framed nor count greys him by itself, so the hero chosen before can be framed in
    // full colour.
    bool dimmed = marks.ticked || marks.selected || marks.locked || marks.inUse || marks.dimmed;
    Colour colour = dimmed ? Colour{128 / 255.f, 128 / 255.f, 128 / 255.f} : Colour{};
    for (Sprite* part : {iconSprite.get(), frameSprite.get(), bgSprite.get(), heroTypeSprite.get()})
        part->setColour(colour);
}

void UI_HeroIconNode::ShowInfo(std::string text) {
    // The text is tested before it is moved away below.
    infoLabel->object().setActive(!text.empty());
    infoBack->object().setActive(!text.empty());
    infoLabel->setText(std::move(text));
}
