#pragma once
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/model/Reward.h"

// A find on the results screen. Chips and heroes lie face down until their turn comes. Held, it says what it is.
class UI_RewardCell : public Component {
public:
    void show(const ItemPtr& item, int count); // chips face down
    void show(const HeroDataPtr& hero);        // face down
    void showCredit(int amount);
    void showCoin(int amount);

    bool isHidden() const { return _back && _back->activeSelf(); } // face down
    const HeroDataPtr& hero() const { return _hero; }
    bool isOpening() const { return _opening; }
    Routine open(); // turns it over; nothing to do for others
    void skip();    // it lies open at once

    Ref<Object> chipContainer, heroContainer, stoneContainer, creditContainer, coinContainer, chipTextureContainer;
    Ref<Sprite> chipTexture_Known, chipSprite_Unknown, heroTexture_Known, heroSprite_Unknown, frameSprite,
        heroTypeSprite, stoneTexture, stoneBgSprite, stoneFrameSprite;
    Ref<Label> chipCountLabel, stoneCountLabel, creditCountLabel, coinCountLabel, nameLabel; // its name is hidden
    FIELDS(UI_RewardCell, NoFields, chipContainer, heroContainer, stoneContainer, creditContainer, coinContainer,
           chipTextureContainer, chipTexture_Known, chipSprite_Unknown, heroTexture_Known, heroSprite_Unknown,
           frameSprite, heroTypeSprite, stoneTexture, stoneBgSprite, stoneFrameSprite, chipCountLabel, stoneCountLabel,
           creditCountLabel, coinCountLabel, nameLabel)

private:
    void turn(bool faceUp);
    HeroDataPtr _hero;
    Ref<Object> _turned, _back; // what is squashed, and the side that hides it
    std::vector<Ref<Object>> _face;
    bool _opening = false;
};

// All that a reward holds, each cell where `place` says; what is only counted has none: experience, and a mission's
// coins.
void makeCells(const Reward& reward, bool coins, const std::function<Object&()>& place,
               const std::function<void(UI_RewardCell&)>& made);
