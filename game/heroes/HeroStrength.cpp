/*
 * Works out a hero's hit points and attack and writes them on two labels. If he shares the
 * player's sign, ShowStrength() also reckons both without the stars, and show() lets the two
 * numbers alternate on each label.
 */
#include "game/heroes/HeroStrength.h"

#include "engine/scene/World.h"
#include "game/model/UserHeroHelper.h"
#include "game/ui/TweenHelper.h"

#include <fmt/format.h>

#include <cmath>

namespace {
void show(Label& label, double value, std::optional<double> withoutStars) {
    // A label may still be fading for the hero before: his numbers would come back if that went
    // on, and the label could stay half transparent.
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
        auto plain = UserHeroHelper::CalculateAttribute(*hero.heroData, hero.level);
        plainHp = std::nearbyint(hero.exHp()) + plain.hp;
        plainAttack = std::nearbyint(hero.exAttack()) + plain.atk;
    }
    show(hp, hero.realHp(), plainHp);
    show(attack, hero.realAtk(), plainAttack);
}
