/*
 * Draws one land as a card in a list: banner, enemy figure, progress badge, bonuses, lock and
 * remaining time. show makes the access first and then fills the parts from it; the picture comes
 * before the figure, which takes over its colour and is scaled by its height. When the time of a
 * card runs out, all cards under the same parent are shown again.
 */
#include "game/features/missions/UI_ThemeNodeV2.h"

#include "engine/text/TextStore.h"
#include "game/battle/data/EnemyData.h"
#include "game/core/DatabaseZManager.h"
#include "game/core/InfoController.h"
#include "game/core/Texts.h"
#include "game/core/UserDefaultZManager.h"
#include "game/features/missions/StageState.h"
#include "game/model/LocalSettingData.h"
#include "game/model/ThemeBonus.h"
#include "game/model/ThemeHelper.h"
#include "game/model/UserTheme.h"
#include "game/net/UIAtlasManager.h"
#include "game/ui/TweenHelper.h"

#include <fmt/format.h>

COMPONENT(UI_ThemeNodeV2)

void UI_ThemeNodeV2::show(ThemePtr theme) {
    _theme = std::move(theme);
    // Made anew with each show, since time or progress may have changed the state; the steps below
    // rely on it.
    _access.emplace(*_theme);
    nameLabel->setText(localised(_theme->name));
    desLabel->setText(localised(_theme->short_name));
    showPicture();
    showRuler();
    showProgress();
    showBonuses();
    showLock();
    timeContainer->object().setActive(_access->until != 0);
    timeContainer->over.set([this] { // and the land of the next day opens
        // The parent's cards include this one, so it takes its own new state too.
        for (auto* card : object().parent()->componentsBelow<UI_ThemeNodeV2>()) card->show(card->theme());
    });
    timeContainer->until(_access->until, _theme->needsKey());
}

// Call it once, and before show: _tall chooses the name of the banner, and the figure is scaled by
// the new height. A second call would make the card grow again.
void UI_ThemeNodeV2::makeTall() {
    _tall = true;
    constexpr float more = (tallHeight - height) / 2; // at either edge
    // The card grows around its middle. If it gains 100 in height, each edge moves by 50, and the
    // parts move by 50 with the edge they belong to. The touch box is set to the new size as well.
    bgSprite->setSize(bgSprite->size() + glm::vec2(0, 2 * more));
    button().setBox({}, bgSprite->size());
    auto move = [](Object& part, float way) { part.setPosition(part.position() + glm::vec3(0, way, 0)); };
    move(*progressContainer, more);
    for (Object* part :
         {bonusContainer.get(), keyContainer.get(), unlockBtn.get(), &timeContainer->object(), &ruler->object()})
        move(*part, -more);
}

void UI_ThemeNodeV2::showPicture() {
    bool own = !_theme->bannerAssetKey.empty() && UIAtlasManager::SetSprite(_theme->bannerAssetKey, *bgSprite);
    // Used when the land names no banner or setting it fails. Land 12 gets theme_12-banner, or
    // theme_12-banner-tall on a tall card.
    if (!own) bgSprite->setSprite("banners", fmt::format("theme_{}-banner{}", _theme->theme_id, _tall ? "-tall" : ""));
    bool lit = _access->isOpen();
    bgSprite->setColour(lit ? Colour() : Colour{0.5f, 0.5f, 0.5f});
    for (auto& label : {nameLabel, desLabel}) label->setAlpha(lit ? 1 : 0.7f);
}

void UI_ThemeNodeV2::showRuler() {
    int id = 0;
    // The last stage with an enemy to display wins: ids 7, 0, 9, 0 give 9. If the database finds
    // nobody for the id, the figure is hidden.
    for (auto& map : Themes::stages(_theme->theme_id)) id = map->display_enemy_id ? map->display_enemy_id : id;
    auto found = DatabaseZManager::getDataFromDB<EnemyData>(QueryEnum::GetEnemyByEnemyId, {id});
    ruler->object().setActive(!found.empty());
    if (found.empty()) return;
    auto& figure = *ruler->Load("#" + found.front()->asset_key + "-spine");
    constexpr float share = 0.72f; // of the card's height
    // On a card 200 high, a figure of 288 is scaled by 200 * 0.72 / 288 = 0.5 and so stands 144
    // high.
    figure.object().setScale(bgSprite->size().y * share / figure.size().y);
    figure.timeScale = 0; // a picture: the page rests while nobody touches it
    // Taken from the background, so the figure is dark on a card that isn't open.
    figure.setColour(bgSprite->colour());
}

void UI_ThemeNodeV2::showProgress() {
    auto maps = Themes::stages(_theme->theme_id);
    int explored = ThemeHelper::calculateThemeExploration(maps);
    Object* badge = nullptr;
    // These two types go by the day: a land 60 percent explored counts as new again if it has a
    // daily limit and no game was played today. Otherwise it wears the special badge.
    if (_theme->missionThemeType == MissionThemeType::Newbie || _theme->missionThemeType == MissionThemeType::Junior) {
        auto own = UserTheme::find(_theme->theme_id);
        bool unplayedToday = own && own->game_limit_daily > 0 && own->game_count_daily == 0;
        badge = explored == 0 || unplayedToday ? newSprite.get() : specialSprite.get();
    } else if (explored == 0)
        badge = newSprite;
    else if (explored == 100)
        badge = allClearSprite;
    else if (ThemeHelper::checkAllMapisExplored(maps))
        badge = clearSprite;
    if (badge) badge->setActive(true);
    progressContainer->setActive(_access->state != ThemeAccess::State::NotReached &&
                                 _access->state != ThemeAccess::State::Closed);
}

void UI_ThemeNodeV2::showBonuses() {
    // Hidden first, so that the early return below leaves no plate behind.
    bonusContainer->setActive(false);
    auto bonuses = InfoController::GetInstance().getInstanceInfo<ThemeBonusList>();
    if (!bonuses || !_access->isOpen()) return;
    std::size_t shown = 0;
    for (auto& bonus : *bonuses) {
        if (bonus->themeId != _theme->theme_id || !bonus->eventValid()) continue;
        // The card has a fixed number of places. With 2 places and 3 running bonuses, the first
        // two in the list are shown.
        if (shown == bonusList.size()) break;
        auto& place = *bonusList[shown++];
        place.setActive(true);
        auto* label = place.componentBelow<Label>();
        label->setColour({}); // it may be blinking already
        label->setText(bonus->eventText(localised(bonus->textKey())));
        TweenHelper::FadeInOutWithColor(*label, Colour{1, 1, 0}, 0.5f, 0.2f);
    }
    bonusContainer->setActive(shown > 0);
}

void UI_ThemeNodeV2::showLock() {
    using enum ThemeAccess::State;
    button().setTouchable(_access->state == Open || _access->state == Locked);
    // The lock sign is for lands no key can open now. A locked land shows the key and the number
    // needed instead, and stays touchable.
    unlockBtn->setActive(_access->state == NotReached || _access->state == Closed);
    keyContainer->setActive(_access->state == Locked);
    if (_access->state == Locked) {
        auto key = ThemeKey::of(*_theme);
        keyImg->setSprite(key.item_id == ThemeKey::gold ? "icon_key" : "icon_key_silver");
        keyNeededLabel->setText("x" + std::to_string(key.needed));
    }
    if (_access->state == NotReached) {
        auto maps = Themes::stages(_theme->theme_id);
        auto before = maps.empty() ? nullptr : unfinishedBefore(*maps.front());
        // If no unfinished stage is found, the text is emptied, so that no older reason stays on
        // the card.
        reasonLabel->setText(before ? filled(localised("[[common_unlock_tips]]"), {localised(before->name)}) : "");
    }
    if (_access->state == Closed) reasonLabel->setText(localised("[[theme_closed]]"));
}
