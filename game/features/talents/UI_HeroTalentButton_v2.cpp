/*
 * Draws one talent place from a TalentPlace, and lends its medal, label and effect helpers to
 * other widgets. show() can be called again and again on the same button: it sets each part anew,
 * while the two looping effects carry on if they are still wanted.
 */
#include "game/features/talents/UI_HeroTalentButton_v2.h"

COMPONENT(UI_HeroTalentButton_v2)

void showMedal(Sprite& rate, Sprite& type, const UserHeroTalentData& talent) {
    rate.setSprite(HeroTalentData::getTalentRateSpriteName(talent.rate()));
    type.setSprite(HeroTalentData::getTalentTypeSpriteName(talent.type()));
}

// Only the height changes; x and z stay as they were laid out.
void placeText(Label& text, bool belowName) {
    auto place = text.object().position();
    text.object().setPosition({place.x, belowName ? -24 : 0, place.z});
}

void playWhile(bool wanted, Ref<FXLManager>& effect, std::string_view name, Object& at) {
    // The reference itself tells whether the effect is running, so a repeated call neither
    // restarts nor doubles it.
    if (wanted == bool(effect)) return;
    if (!wanted) {
        effect->despawnFX();
        effect = nullptr;
    } else if ((effect = FXLManager::playGFX(name, &at))) {
        effect->playFX(FXLManager::PlayType::Loop);
    }
}

void UI_HeroTalentButton_v2::show(const TalentPlace& place) {
    bool filled = place.talent != nullptr;
    if (filled)
        showMedal(*talenRateSprite, *talenTypeSprite, *place.talent);
    else
        talenRateSprite->setSprite(place.state == TalentPlace::State::Sealed ? "TalentSeal001" : "TalentHole");
    talenTypeSprite->object().setActive(filled);
    for (auto* sprite : {talenRateSprite.get(), talenTypeSprite.get()}) sprite->setAlpha(place.dimmed ? 0.44f : 1);
    plusSprite->setActive(place.free);
    animSlot->setActive(place.placed);
    pointer->setActive(place.pointed);
    // A dimmed talent keeps its medal at 0.44 opacity but loses its level.
    level->setActive(filled && !place.dimmed);
    if (filled) levelLabel->setText(talentLevelText(place.talent->talent_lv));
    // Both reasons share one effect, so a place that turns from pointed to chosen glows on without
    // a break.
    playWhile(place.chosen || place.pointed, _chosen, "GFX0226", talenRateSprite->object());
    playWhile(place.placed, _placed, "GFX0227", talenRateSprite->object());
}
