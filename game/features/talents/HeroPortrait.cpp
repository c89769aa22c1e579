#include "game/features/talents/HeroPortrait.h"

#include "engine/scene/World.h"
#include "game/net/AssetBundleManager.h"

COMPONENT(HeroPortrait)

void HeroPortrait::show(const HeroData& hero) {
    using Doll = HeroData::PaperDollType;
    auto kind = hero.paperDollType();
    bool moves = kind == Doll::AnimatedSkeletalModel;
    SkeletonAnimation* figure = nullptr;
    if (kind != Doll::Image) figure = spineLoader->Load("#" + hero.asset_key + (moves ? "-spineAnimation" : "-spine"));
    if (!spineLoader->success()) figure = nullptr; // nobody has drawn it: the picture stands for it
    spineLoader->object().setActive(figure != nullptr);
    picture->object().setActive(false);
    _picture = figure ? "" : hero.asset_key + "-portrait";
    if (!figure)
        world().start(showPicture(this, _picture));
    else
        figure->timeScale = moves ? 1 : 0;
}

// All pictures are downloaded when the first one is needed; meanwhile somebody else may be shown.
Routine HeroPortrait::showPicture(Ref<HeroPortrait> portrait, std::string name) {
    co_await AssetBundleManager::GetInstance().LoadAsync("#" + name);
    if (!portrait || portrait->_picture != name) co_return;
    auto& picture = *portrait->picture;
    picture.object().setActive(picture.setSprite("portraits", name));
}
