/*
 * Draws one land as an island on the map: its picture, name, progress, lock, bonus and remaining
 * time. init works out the access once, and the other methods read it from _access, so init has to
 * come before them. Two things depend on distance and are kept apart: setNear hides or shows the
 * signs, while drawFor changes the picture. When the access has an end, a routine waits for it and
 * runs init again.
 */
#include "game/features/missions/UI_ThemeNode.h"

#include "engine/anim/Tween.h"
#include "engine/assets/PictureReader.h"
#include "engine/scene/World.h"
#include "engine/text/TextStore.h"
#include "game/core/ObjectExtensions.h"
#include "game/core/Texts.h"
#include "game/features/missions/StageState.h"
#include "game/model/ThemeHelper.h"
#include "game/net/UIAtlasManager.h"
#include "game/ui/TweenHelper.h"

#include <fmt/format.h>

COMPONENT(UI_ThemeNode)

void UI_ThemeNode::init(ThemePtr theme, bool near) {
    _theme = std::move(theme);
    _near = near;
    // Everything below reads the access, so it is made anew first.
    _access.emplace(*_theme);
    defaultPosition = {_theme->x, _theme->y};
    nameLabel->setText(localised(_theme->short_name));
    explorationLabel->setText(
        fmt::format("{}%", ThemeHelper::calculateThemeExploration(Themes::stages(_theme->theme_id))));
    loadTheme();
    // The bonus is looked up for an open land alone; for others the && stops before showBonus, and
    // setNear then hides the plate because _bonus is false.
    _bonus = _access->isOpen() && showBonus(_theme->theme_id, *bonusContainer, *bonusLabel);
    showLock();
    timeContainer->until(_access->until, true);
    if (_access->until != 0) start(closeInTime()); // the count-down itself stands still while it is hidden
    // Last, because it reads what the steps above have left: the access, _bonus, and the reason
    // text that decides whether its plate shows.
    setNear(false);
}

// init may start this routine anew if the fresh access has an end as well. timeOver is sent after
// that, so a listener finds the new access in place.
Routine UI_ThemeNode::closeInTime() {
    co_await untilServerTime(_access->until);
    init(_theme, _near);
    setHere(_here);
    timeOver();
}

std::string UI_ThemeNode::pictureOf(const Theme& theme, bool near) {
    return fmt::format("theme_{}-banner-{}", theme.theme_id, near ? "near" : "island");
}

void UI_ThemeNode::loadTheme() {
    auto& extra = _theme->extraDict;
    // A missing key counts as 0, so a front picture without offsets sits at the origin of its
    // parent.
    auto number = [&](std::string_view key) {
        auto* value = extra.if_contains(key);
        return value ? ObjectExtensions::ToFloat(*value) : 0;
    };
    // The name label gives way just when the banner was really set; if there is no key or setting
    // it fails, the text stays.
    bool banner = !_theme->bannerAssetKey.empty() && UIAtlasManager::SetSprite(_theme->bannerAssetKey, *bannerTexture);
    bannerContainer->setActive(banner);
    nameLabel->object().setActive(!banner);
    auto set = [&](std::string_view key, Sprite& sprite) {
        auto* picture = extra.if_contains(key);
        return picture && picture->is_string() && UIAtlasManager::SetSprite(picture->get_string(), sprite);
    };
    // Remembered for drawFor: an own picture has no near and far version, so it is never
    // exchanged.
    _ownPicture = set("back", *backSprite);
    if (!_ownPicture) backSprite->setSprite("islands", pictureOf(*_theme, _near));
    bool front = set("front", *frontSprite);
    frontSprite->object().setActive(front);
    // Without a scale in the data the front picture keeps the size and place it already has.
    if (!front || !extra.contains("front_scale")) return;
    frontSprite->takeNaturalSize();
    frontSprite->object().setPosition({number("front_offsetX"), number("front_offsetY"), 0});
    frontSprite->object().setScale(number("front_scale"));
}

bool showBonus(int theme_id, Object& plate, Label& text) {
    auto bonus = ThemeHelper::currentBonus(theme_id);
    plate.setActive(bonus != nullptr);
    if (!bonus) return false;
    // Back to the plain colour before the fading to yellow starts.
    text.setColour({});
    text.setText(bonus->eventText(localised(bonus->textKey())));
    TweenHelper::FadeInOutWithColor(text, Colour{1, 1, 0}, 0.5f, 0.2f);
    return true;
}

void UI_ThemeNode::showLock() {
    using enum ThemeAccess::State;
    auto state = _access->state;
    // A locked land can still be tapped, as a key can open it. One that is closed or not yet
    // reached can't.
    button().setTouchable(state == Open || state == Locked);
    Colour colour = state == Open ? Colour() : Colour{0.5f, 0.5f, 0.5f};
    backSprite->setColour(colour);
    frontSprite->setColour(colour);
    unlockBtn->setActive(state != Open);
    keyImg->object().setActive(state == Locked);
    keyNeededLabel->object().setActive(state == Locked);
    std::string reason;
    if (state == Locked) {
        auto key = ThemeKey::of(*_theme);
        keyImg->setSprite(key.item_id == ThemeKey::gold ? "icon_key" : "icon_key_silver");
        keyNeededLabel->setText(fmt::format("x{}", key.needed));
    } else if (state == NotReached) {
        // The first stage of the land decides: the text names the unfinished stage before it. If
        // there is none, the reason stays empty.
        auto maps = Themes::stages(_theme->theme_id);
        if (auto before = maps.empty() ? nullptr : unfinishedBefore(*maps.front()))
            reason = filled(localised("[[common_unlock_tips]]"), {localised(before->name)});
    } else if (state == Closed) {
        reason = localised("[[theme_closed]]");
    }
    reasonLabel->setText(reason);
}

void UI_ThemeNode::setHere(bool here) {
    _here = here;
    ship->setActive(here);
}

void UI_ThemeNode::drawFor(bool near) {
    // The new distance is stored even if nothing is redrawn. No change, or an own picture, ends it
    // here.
    if (std::exchange(_near, near) == near || _ownPicture) return;
    // Two of these routines would write the same two sprites, so the old one is stopped. It may
    // leave a half-done fade, which redraw can take up.
    stopRoutine("redraw");
    start(redraw(), "redraw");
}

// The picture so far stays until the next one has come, which may be after the flight: so one turns into the other. If
// he turns back before that, it turns back as well.
Routine UI_ThemeNode::redraw() {
    constexpr float hardly = 0.01f, fadeTime = 0.15f;
    std::string picture = pictureOf(*_theme, _near);
    world().service<Tweens>().stop(this);
    // If nextSprite is active, an earlier change was broken off and both pictures are still there.
    // Otherwise the new one is laid over the old, almost invisible and in the same colour, so a
    // darkened land stays dark.
    if (!nextSprite->object().activeSelf()) {
        nextSprite->setColour(backSprite->colour());
        nextSprite->setAlpha(hardly);
        nextSprite->setSprite("islands", picture);
        nextSprite->object().setActive(true);
    }
    // Say the change from island to near was broken off: nextSprite holds the near picture and
    // backSprite still the island. If the island is wanted again, the names differ, so backSprite
    // fades in and nextSprite out.
    bool forth = nextSprite->spriteName() == picture;
    auto &comes = forth ? *nextSprite : *backSprite, &goes = forth ? *backSprite : *nextSprite;
    co_await world().service<PictureReader>().allShown();
    co_await sequence().append(fadeTo(comes, 1, fadeTime)).append(fadeTo(goes, 0, fadeTime)).id(this);
    // Back to the state of rest: backSprite alone carries the picture at full strength. It is set
    // before nextSprite is hidden, so there is no gap between them.
    backSprite->setSprite("islands", picture);
    backSprite->setAlpha(1);
    nextSprite->object().setActive(false);
}

void UI_ThemeNode::setNear(bool near) {
    bool open = _access->isOpen();
    nameContainer->setActive(!near);
    progressContainer->setActive(!near && (open || _access->state == ThemeAccess::State::Locked));
    timeContainer->object().setActive(!near && _access->until != 0);
    ship->setActive(_here && !near);
    bonusContainer->setActive(!near && _bonus);
    specialEventIcon->setActive(!near && _bonus);
    reasonLabel->object().setActive(!near);
    // Open and locked lands have no reason text, so their plate stays hidden.
    reasonPlate->setActive(!near && !whyClosed().empty());
}
