#include "game/features/talents/UI_HeroTalentButton_v2.h"

COMPONENT(UI_HeroTalentButton_v2)

void showMedal(Sprite& rate, Sprite& type, const UserHeroTalentData& talent) {
    rate.setSprite(HeroTalentData::getTalentRateSpriteName(talent.rate()));
    type.setSprite(HeroTalentData::getTalentTypeSpriteName(talent.type()));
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
    level->setActive(filled && !place.dimmed);
    if (filled) levelLabel->setText(talentLevelText(place.talent->talent_lv));
    play(_chosen, "GFX0226", place.chosen || place.pointed);
    play(_placed, "GFX0227", place.placed);
}

void UI_HeroTalentButton_v2::play(Ref<FXLManager>& effect, std::string_view name, bool on) {
    if (on == bool(effect)) return;
    if (!on) {
        effect->despawnFX();
        effect = nullptr;
    } else if ((effect = FXLManager::playGFX(name, &talenRateSprite->object()))) {
        effect->playFX(FXLManager::PlayType::Loop);
    }
}
