#pragma once
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/heroes/UI_ShowDetail.h"
#include "game/ui/SpineLoader.h"

// A hero as he lives, on the stand of his element. The node lies between his feet.
//
//     auto& hero = PoolHelper::Spawn<UI_TeamHeroNode>(PoolType::UI, "UI_TeamHeroNode", place);
//     hero.init(leader);
class UI_TeamHeroNode : public Component {
public:
    void init(UserHeroPtr userHero, bool loadSpine = true); // with level and stars; null takes him away
    void initByHeroData(const HeroData& heroData);          // the figure alone
    // The helper of a running mission, of whom only this is known
    void initHelper(int heroId, int level);
    const UserHeroPtr& userHero() const { return _userHero; }

    void showStage(bool show) { stageSprite->object().setActive(show); }
    void showStar(bool show) { starContainer->setActive(show); }
    void showLv(bool show) { levelLabel->object().setActive(show); }
    void showInfoBtn(bool show) { infoSprite->setActive(show); } // a tap on it shows him from close by
    void showDetail(bool show);                                  // the same for a long press on the figure
    SkeletonAnimation* GetSkeletonAnimation() const { return spineLoader->Spine(); }

    Ref<SpineLoader> spineLoader;
    Ref<Sprite> stageSprite;
    Ref<Object> starContainer, infoSprite;
    Ref<Label> levelLabel;
    Ref<UI_ShowDetail> detailBox;
    FIELDS(UI_TeamHeroNode, NoFields, spineLoader, stageSprite, starContainer, infoSprite, levelLabel, detailBox)
    OPERATIONS(UI_TeamHeroNode, NoOperations, onPressInfo)
    void onPressInfo() { detailBox->ShowHeroDetail(); }

private:
    void stand(const HeroData& heroData, bool loadSpine);
    UserHeroPtr _userHero;
};
