/*
 * Fills an enemy's info box from its data and keeps it current. init sets the bar, count-down,
 * states and shields through the same methods that later updates use. Hit points are stored first
 * and the bar then glides to their share, while signs go through two EffectMarks rows that
 * closeUpSigns fits into one grid. Looping tweens carry ids so that they can be stopped on
 * despawn.
 */
#include "game/battle/view/display/InfoContainer.h"

#include "engine/anim/Tween.h"
#include "engine/scene/World.h"
#include "game/battle/view/display/UIController.h"

COMPONENT(InfoContainer)

void InfoContainer::init(const InGame_Enemy& enemy) {
    auto* panel = object().component<Panel>();
    if (!enemy.isBoss) panel->setSortingOrder(fieldInfo);
    panel->setAlpha(1);
    element->setSprite("ui", elementSprite(enemy.element.type));
    auto colour = [](std::string_view text) { return *Colour::fromText(text); };
    static const Colour barColours[] = {colour("#ff7a5c"), colour("#4aa8ff"), colour("#55cf77"), colour("#ffcf45")};
    // Types past Thunder have no entry in the table, and the bar keeps the colour it had.
    if (enemy.element.type <= Element::Thunder)
        hpBar->foreground->setColour(barColours[static_cast<int>(enemy.element.type)]);
    _maxHp = enemy.maxHp();
    _currentHp = enemy.currentHp();
    // Completed at once, so the bar does not glide from its former value when the box appears.
    showHp(0).complete();
    updateCountDownUI(enemy.current_CD);
    updateStateUI(enemy.stateList);
    updateShieldUI(shieldInfos(enemy));
    selectArrow->setActive(false);
    // The bobbing below is relative and may have been stopped halfway, so the arrow has to start
    // from its origin again.
    selectArrow->setPosition({0, 0, 0});
    moveBy(*selectArrow, {0, -30, 0}, 0.5f).loops(-1, Loop::BackAndForth).id(selectArrow.get());
}

// The loops of the arrow and the disc have no end of their own and must be stopped here. Empty
// lists make both rows give their marks back to the pool.
void InfoContainer::onDespawned() {
    world().service<Tweens>().stop(selectArrow.get());
    world().service<Tweens>().stop(&countBack->object());
    _states.show(stateSlots, {});
    _shieldMarks.show(shieldSlots, {});
    _shields.clear();
}

Tween InfoContainer::showHp(float duration) {
    world().service<Tweens>().stop(hpBar.get());
    // 30 of 120 gives 0.25; a maximum of zero gives an empty bar instead of a division by zero.
    float share = _maxHp > 0 ? static_cast<float>(_currentHp) / static_cast<float>(_maxHp) : 0;
    return change<float>([this] { return hpBar->value(); }, [this](float value) { hpBar->setValue(value); }, share,
                         duration)
        .id(hpBar.get())
        .target(object());
}

Routine InfoContainer::updateHpBarMaxAndCurrent(std::int64_t max, std::int64_t current) {
    _maxHp = max;
    _currentHp = current;
    co_await showHp(0.2f);
}
Routine InfoContainer::updateHpBarValue(std::int64_t change) {
    // The stored value changes before the bar moves, so currentHp() gives the result during the
    // glide. With 50 of 100, a change of -80 ends at 0.
    _currentHp = std::clamp<std::int64_t>(_currentHp + change, 0, _maxHp);
    co_await showHp(0.1f);
}

void InfoContainer::updateCountDownUI(int rounds) {
    countDown->setText(std::to_string(rounds));
    bool next = rounds <= 1; // it strikes at the end of this turn
    countBack->setColour(next ? Colour{1, 0.3f, 0.22f, 1} : Colour{0.25f, 0.2f, 0.42f, 1});
    auto& disc = countBack->object();
    world().service<Tweens>().stop(&disc);
    // A stopped pulse may leave the disc enlarged, and the next one would grow from there.
    disc.setScale(1);
    if (next) scaleTo(disc, 1.15f, 0.4f).ease(Ease::InOutSine).loops(-1, Loop::BackAndForth).id(&disc);
}

void InfoContainer::updateStateUI(const std::vector<State>& states) {
    _states.show(stateSlots, stateMarks(states));
    // Comes after show, because it judges a slot by whether it has children.
    closeUpSigns();
}
void InfoContainer::updateShieldUI(std::vector<ShieldInfo> infos) {
    _shields = std::move(infos);
    std::vector<EffectMarks::Mark> marks;
    for (auto& shield : _shields)
        marks.push_back({static_cast<int>(shield.type), shield.sprite, shield.turns, shield.isInfinity});
    _shieldMarks.show(shieldSlots, marks);
    shields->object().setActive(!marks.empty());
    closeUpSigns();
}

// However many there are, they share one square beside the count-down, below the top line.
void InfoContainer::closeUpSigns() {
    if (!signs) return;
    int shown = 0;
    for (auto* slots : {&stateSlots, &shieldSlots})
        for (auto& slot : *slots) {
            bool taken = !slot->children().empty();
            slot->setActive(taken);
            shown += taken;
        }
    // Nine signs stand three to a line at scale 2/3, ten stand four to a line at 1/2. The line
    // stays as wide as two signs of full size.
    signs->perLine = shown > 9 ? 4 : shown > 4 ? 3 : 2;
    signs->object().setScale(2 / static_cast<float>(signs->perLine));
    signs->reposition();
}

void InfoContainer::fade(bool in) {
    fadeTo(*object().component<Panel>(), in ? 1 : 0, 0.2f);
}
