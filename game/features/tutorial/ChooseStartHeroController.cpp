/*
 * Fills a pager with one page for each starting hero, showing the values he can reach at most. The
 * controller collects the hero records by place, and the pager hands each one to a page's init.
 */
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
    // A maximum of 120 with 30 absorbed reads "120" and "+30", in two labels.
    auto show = [](Label& now, int most, Label& more, int absorbed) {
        now.setText(fmt::to_string(most));
        more.setText(fmt::format("+{}", absorbed));
    };
    show(*hpLabel, hero.max_hp, *hpExLabel, hero.max_absorb_hp);
    show(*atkLabel, hero.max_attack, *atkExLabel, hero.max_absorb_attack);
    show(*criLabel, hero.max_critical, *criExLabel, hero.max_absorb_critical);
    // The chance is a fraction: 0.125 becomes "12.5%" and 0.05 becomes "5%", without trailing
    // zeros.
    criChanceLabel->setText(fmt::format("{:g}%", hero.max_critical_chance * 100));
    levelLabel->setText(fmt::format("1/{}", hero.max_level));
    typeLabel->setText(localised(fmt::format("[[hero_type_{}_name]]", hero.type)));
    nameLabel->setText(localised(hero.name));
    elementIcon->setSprite(HeroData::getHeroTypeIconName(hero.element));
    SetStars(*starContainer, hero.rarity);
    heroNode->initByHeroData(hero);
    // The skeleton is taken from the hero node, so the node must have received its hero first.
    animateBox->init(heroNode->GetSkeletonAnimation(), true);
}

void ChooseStartHeroController::init() {
    std::vector<HeroDataPtr> heroes;
    // The loop ends at the first place for which firstHero gives 0. An id without a record is
    // skipped and gets no page.
    for (int place = 1; int id = firstHero(place); ++place)
        if (auto hero = LocalSettingData::current()->heroDataList.find(id)) heroes.push_back(hero);
    pager->show<UI_StartHeroNode>(
        "UI_StartHeroNode", heroes, [](auto& page, auto& hero) { page.init(*hero); },
        static_cast<int>(heroes.size()) - 1);
}
