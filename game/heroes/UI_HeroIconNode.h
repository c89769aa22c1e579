#pragma once
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/TouchArea.h"
#include "game/model/UserHero.h"

// What a list says about a hero beside what he is. Any mark but the new one greys him.
struct HeroMarks {
    bool selected = false, ticked = false;
    bool framed = false; // in the selection frame, yet neither picked nor grey
    bool locked = false, inUse = false;
    bool dimmed = false; // grey without a mark
    int count = 0;       // his place among the picked; 0: none
    std::string info;    // the line below
    bool operator==(const HeroMarks&) const = default;
};

// A hero in a list: his picture, element, rarity and stars. A long press shows him from close by.
class UI_HeroIconNode : public Component {
public:
    virtual void init(UserHeroPtr userHero, bool showType = true); // null: the choice of nobody
    void setMarks(const HeroMarks& marks);
    const UserHeroPtr& userHero() const { return _userHero; }
    void ShowInfo(std::string text);                          // an empty one hides the line
    void setShowsDetail(bool shows) { _showsDetail = shows; } // on a long press
    Signal<UI_HeroIconNode&> heroSelectedCallback;            // a tap

    Ref<Sprite> iconSprite, frameSprite, bgSprite, heroTypeSprite;
    Ref<Widget> selectedFrame, newSprite, tickSprite, counterSprite, lockedSprite, emptySprite, infoBack;
    Ref<Label> counterLabel, preservedLabel, infoLabel, emptyLabel;
    Ref<Object> starContainer;
    FIELDS(UI_HeroIconNode, NoFields, iconSprite, frameSprite, bgSprite, heroTypeSprite, selectedFrame, newSprite,
           tickSprite, counterSprite, lockedSprite, emptySprite, infoBack, counterLabel, preservedLabel, infoLabel,
           emptyLabel, starContainer)

protected:
    void onCreated() override;

private:
    UserHeroPtr _userHero;
    bool _showsDetail = true;
};

// A row of stars, centred on its container.
void SetStars(Object& starContainer, int count, float width = 28, float distance = 18);
