#include "game/heroes/HeroStrength.h"

#include "engine/scene/World.h"
#include "game/model/UserHeroHelper.h"
#include "game/ui/TweenHelper.h"

#include <fmt/format.h>

#include <cmath>

namespace {
void show(Label& label, double value, std::optional<double> withoutStars) {
    label.world().service<Tweens>().stop(&label);
    label.setAlpha(1);
    label.setText(fmt::format("{:.0f}", withoutStars.value_or(value)));
    if (withoutStars)
        TweenHelper::FadeInOutV2(label, 0.5f, 0.1f, 0.2f, [&label, value, without = *withoutStars](int loops) {
            label.setText(loops % 2 == 0 ? fmt::format("[0d97ba]{:.0f}[-]", value) : fmt::format("{:.0f}", without));
        });
}
} // namespace

void ShowStrength(const UserHero& hero, Label& hp, Label& attack) {
    std::optional<double> plainHp, plainAttack;
    if (hero.heroData && UserHero::checkIfSameZodiacWithUser(hero)) {
        auto& data = *hero.heroData;
        auto at = [&](int base, int max) {
            return UserHeroHelper::CalculateAttribute(base, max, hero.level, data.max_level, data.attriibuteCurveValue,
                                                      1);
        };
        plainHp = std::nearbyint(hero.exHp()) + at(data.base_hp, data.max_hp);
        plainAttack = std::nearbyint(hero.exAttack()) + at(data.base_attack, data.max_attack);
    }
    show(hp, hero.realHp(), plainHp);
    show(attack, hero.realAtk(), plainAttack);
}
