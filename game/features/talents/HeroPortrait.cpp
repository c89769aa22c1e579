#include "game/features/talents/HeroPortrait.h"

COMPONENT(HeroPortrait)

void HeroPortrait::show(const HeroData& hero) {
    using Doll = HeroData::PaperDollType;
    auto kind = hero.paperDollType();
    bool moves = kind == Doll::AnimatedSkeletalModel;
    SkeletonAnimation* figure = nullptr;
    if (kind != Doll::Image) figure = spineLoader->Load("#" + hero.asset_key + (moves ? "-spineAnimation" : "-spine"));
    if (!spineLoader->success()) figure = nullptr; // nobody has drawn it: the picture stands for it
    spineLoader->object().setActive(figure != nullptr);
    picture->object().setActive(!figure);
    if (!figure)
        picture->setSprite("portraits", hero.asset_key + "-portrait");
    else
        figure->timeScale = moves ? 1 : 0;
}
