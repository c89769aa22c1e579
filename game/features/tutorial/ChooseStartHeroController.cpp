#include "game/features/tutorial/ChooseStartHeroController.h"

#include "engine/text/TextStore.h"
#include "game/heroes/UI_HeroIconNode.h"
#include "game/model/LocalSettingData.h"
#include "game/model/ProfileRequests.h"
#include "game/ui/PoolHelper.h"

#include <fmt/format.h>

COMPONENT(UI_StartHeroNode)
COMPONENT(ChooseStartHeroController)

void UI_StartHeroNode::init(const HeroData& hero) {
    auto show = [](Label& now, int most, Label& more, int absorbed) {
        now.setText(fmt::to_string(most));
        more.setText(fmt::format("+{}", absorbed));
    };
    show(*hpLabel, hero.max_hp, *hpExLabel, hero.max_absorb_hp);
    show(*atkLabel, hero.max_attack, *atkExLabel, hero.max_absorb_attack);
    show(*criLabel, hero.max_critical, *criExLabel, hero.max_absorb_critical);
    criChanceLabel->setText(fmt::format("{:g}%", hero.max_critical_chance * 100));
    levelLabel->setText(fmt::format("1/{}", hero.max_level));
    typeLabel->setText(localised(fmt::format("[[hero_type_{}_name]]", hero.type)));
    nameLabel->setText(localised(hero.name));
    elementIcon->setSprite(HeroData::getHeroTypeIconName(hero.element));
    SetStars(*starContainer, hero.rarity);
    heroNode->initByHeroData(hero);
    animateBox->init(heroNode->GetSkeletonAnimation(), true);
}

void ChooseStartHeroController::onCreated() {
    centerOnChild->onCenter.add(this, [this](Object* page) {
        if (page) showPage(uiGrid->GetIndex(page));
    });
    centerOnChild->onFinished.add(this, [this] { _turning = false; });
    scrollView->dragStarts.add(this, [this] {
        leftArrow->setActive(false);
        rightArrow->setActive(false);
    });
}

void ChooseStartHeroController::init() {
    PoolHelper::DespawnChildren(PoolType::UI, uiGrid->object());
    int pages = 0;
    for (int place = 1; int id = firstHero(place); ++place) {
        auto hero = LocalSettingData::current()->heroDataList.find(id);
        auto* page =
            hero ? PoolHelper::Spawn<UI_StartHeroNode>(PoolType::UI, "UI_StartHeroNode", &uiGrid->object()) : nullptr;
        if (!page) continue;
        page->init(*hero);
        ++pages;
    }
    uiGrid->Reposition();
    scrollView->measure();
    pageControl->setTotalPage(pages);
    showPage(pages - 1);
    centerOnChild->CenterOn(uiGrid->GetChild(pages - 1), false);
}

void ChooseStartHeroController::turnPage(int way) {
    auto* page = uiGrid->GetChild(pageControl->CurrentPage() + way);
    if (!page || std::exchange(_turning, true)) return;
    centerOnChild->CenterOn(page);
}

void ChooseStartHeroController::showPage(int page) {
    pageControl->SetCurrentPage(page);
    leftArrow->setActive(page > 0);
    rightArrow->setActive(page + 1 < pageControl->TotalPage());
}
