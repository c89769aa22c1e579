/*
 * Shows a hero with his talent places, or an invitation to choose one, and turns taps into two
 * signals. It decides nothing itself: whoever listens to heroTapped and placeTapped works out new
 * looks and passes them back through show().
 */
#include "game/features/talents/UI_HeroTalentEditNode.h"

#include "engine/text/TextStore.h"

COMPONENT(UI_HeroTalentEditNode)

void UI_HeroTalentEditNode::onCreated() {
    changeBtn->clicks.add([this] { heroTapped(); });
    choose->component<TouchArea>()->clicks.add([this] { heroTapped(); });
    icon->heroSelectedCallback.add([this](UI_HeroIconNode&) {
        // The icon takes taps of its own, so it asks the button whether a change is allowed.
        // setChangeable(false) thereby silences both.
        if (changeBtn->touchable()) heroTapped();
    });
    // Indexes start at 0 and places at 1, so the first button reports 1.
    for (int i = 0; i < std::ssize(places); ++i) places[i]->talentButton->clicks.add([this, i] { placeTapped(i + 1); });
}

void UI_HeroTalentEditNode::setChangeable(bool changeable) {
    changeBtn->setTouchable(changeable);
    changeBtn->object().setActive(changeable);
}

void UI_HeroTalentEditNode::show(const UserHeroPtr& shown, const TalentPlaces& looks) {
    hero->setActive(shown != nullptr);
    choose->setActive(!shown);
    // Without a hero, the role stays visible only if its label is switched on.
    role->setActive(shown || roleLabel->object().activeSelf());
    nameLabel->setText(shown ? localised(shown->heroData->name) : "");
    if (!shown) return;
    // Records are compared by pointer, so the icon and portrait are rebuilt only for another
    // record. The places below are redrawn on each call.
    if (icon->userHero() != shown) {
        icon->init(shown);
        SetStars(*icon->starContainer, shown->heroData->rarity);
        // Reads the sprite that init has just given the icon, so it can't come earlier.
        portrait->ground->setSprite(icon->bgSprite->spriteName());
        portrait->show(*shown->heroData);
        for (auto& covered : {icon->iconSprite, icon->bgSprite}) covered->object().setActive(false);
    }
    for (std::size_t i = 0; i < places.size(); ++i) places[i]->show(looks[i]);
}
