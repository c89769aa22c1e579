#include "game/features/growth/GrowthPage.h"

#include "engine/text/TextStore.h"
#include "game/heroes/HeroDetail.h"
#include "game/heroes/TeamTotals.h"
#include "game/ui/PoolHelper.h"

#include <fmt/format.h>

COMPONENT(GrowthButtons)
COMPONENT(UI_HeroEvolveContainer)

void GrowthButtons::allow(std::string_view why) {
    confirmButton->setTouchable(why.empty());
    reason->setActive(!why.empty());
    reasonLabel->setText(localised(why));
}

void UI_HeroEvolveContainer::onCreated() {
    if (auto* area = object().component<TouchArea>()) area->longPresses.add([this] { ShowHeroDetail(_hero); });
}

void UI_HeroEvolveContainer::setHero(UserHeroPtr hero, const UserHero* before) {
    _hero = hero && hero->heroData ? std::move(hero) : nullptr;
    if (_figure) PoolHelper::QuickDespawn(PoolType::UI, &_figure->object());
    _figure = nullptr;
    selectLabel->object().setActive(!_hero);
    values->setActive(_hero != nullptr);
    nameLabel->setText(_hero ? localised(_hero->heroData->name) : "");
    if (!_hero) return;
    _figure = PoolHelper::Spawn<UI_TeamHeroNode>(PoolType::UI, "UI_TeamHeroNode", spineContainer);
    if (_figure) {
        _figure->init(_hero);
        _figure->showInfoBtn(false);
        _figure->object().setScale(1.4f);
    }
    auto number = [](Label& label, std::string text, bool better) {
        label.setText(std::move(text));
        label.setColour(better ? Colour{0.12f, 0.56f, 0.33f} : Colour{0.23f, 0.165f, 0.36f});
    };
    number(*hpLabel, fmt::format("{:.0f}", _hero->realHp()), before && _hero->realHp() > before->realHp());
    number(*attackLabel, fmt::format("{:.0f}", _hero->realAtk()), before && _hero->realAtk() > before->realAtk());
    number(*criticalChanceLabel, _hero->CriticalChancePercentage(),
           before && _hero->criticalChance > before->criticalChance);
    activeSkillLabel->setText(SkillText(*_hero, _hero->heroData->active_skill_id).name);
    leaderSkillLabel->setText(SkillText(*_hero, _hero->heroData->leader_skill_id).name);
}

void UI_HeroEvolveContainer::Dim() {
    constexpr float half = 128 / 255.f;
    if (auto* figure = _figure ? _figure->GetSkeletonAnimation() : nullptr) figure->setColour({half, half, half});
}

void GrowthPage::choose(int userHeroId) {
    if (std::exchange(_userHeroId, userHeroId) != userHeroId) chosen();
    if (active()) draw();
}

std::string_view reasonFor(const Price& price) {
    Price missing = price.lacking();
    if (!missing.items.empty()) return "[[hero_growth_short_items]]";
    return missing.empty() ? "" : "[[popup_no_coin]]";
}
