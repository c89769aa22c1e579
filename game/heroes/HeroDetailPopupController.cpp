/*
 * Builds and runs the popup that shows one hero. ShowHeroDetail creates it, and setHero writes
 * what stays the same while it is open, then leaves the changeable part to refresh. For one of the
 * player's own heroes, refresh is called from a watch on the roster; for others it runs once. Lock
 * changes go to HeroChanges, and leave holds the closing back until they are settled.
 */
#include "game/heroes/HeroDetailPopupController.h"

#include "engine/text/TextStore.h"
#include "game/core/Texts.h"
#include "game/heroes/HeroChanges.h"
#include "game/heroes/HeroStrength.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/HeroCollection.h"
#include "game/model/LocalSettingData.h"
#include "game/model/TagsConversionHelper.h"
#include "game/ui/Loading.h"
#include "game/ui/PopupZManager.h"

#include <fmt/format.h>

COMPONENT(HeroDetailPopupController)

PopupAnswer ShowHeroDetail(UserHeroPtr userHero, bool enableLock, std::optional<ChipSummon> chips) {
    if (!userHero || !userHero->heroData) return PopupAnswer::none();
    auto& popup = PopupZManager::Create<HeroDetailPopupController>("HeroDetailPopup");
    popup.popupName = PopupName::POPUP_HERODETAIL;
    popup.setHero(std::move(userHero), enableLock, std::move(chips));
    return PopupZManager::ShowOnce(popup);
}

void HeroDetailPopupController::init() {
    besideScreens = true;
}

void HeroDetailPopupController::setHero(UserHeroPtr hero, bool enableLock, std::optional<ChipSummon> chips) {
    _userHero = std::move(hero);
    _chips = std::move(chips);
    // Heroes of friends and dummies can't be locked, whatever the caller asks for. The flag also
    // decides below whether a hero counts as the player's own, so opening with enableLock false
    // neither clears the new mark nor watches the roster.
    _enableLock = enableLock && !_userHero->isFriendUserHero && !_userHero->isDummyUserHero;
    bool own = UserHeroList::current()->find(_userHero->userHeroId) && _enableLock;
    if (own && _userHero->isNew) {
        HeroRoster::change(std::array{_userHero->userHeroId}, [](UserHero& hero) { hero.isNew = false; });
        // Found again so that the popup goes on with the roster's present entry and not with the
        // pointer it was given. The reference to the hero's data is taken only after this.
        _userHero = UserHeroList::current()->find(_userHero->userHeroId);
    }
    auto& data = *_userHero->heroData;
    rarityLabel->setText(localised(HeroData::getHeroRarityName(data.rarity)));
    heroNoLabel->setText(fmt::format("No. {}", data.display_id));
    heroNameLabel->setText(localised(data.name));
    heroRaceLabel->setText(localised(fmt::format("[[hero_race_{}_name]]", data.race)));
    cvLabel->setText(data.cv.empty() ? "" : "CV： " + data.cv);
    std::string labels;
    for (auto& label : data.mergeLabels) labels += (labels.empty() ? "" : "\n") + localised(label);
    heroMergeLabel->setText(labels);
    SetStars(*starContainer, data.grade, 50, 36);
    // Adds 18, half the spacing of 36, for each star after the first: grade 1 stays, grade 5 moves
    // by 72. The shift builds on the present position, so it counts on running once per popup.
    starContainer->setPosition(starContainer->position() + glm::vec3(18 * (data.grade - 1), 0, 0)); // from the left
    obtainPage->init(data);
    showFigures();
    showChips();
    showStory();
    // A hero who has left the roster meanwhile is still shown as he was last known, because the
    // pointer is replaced only if the search finds him.
    if (own)
        HeroRoster::watch(this, [this] {
            if (auto current = UserHeroList::current()->find(_userHero->userHeroId)) _userHero = current;
            refresh();
        });
    else
        refresh();
}

bool HeroDetailPopupController::isUnknown() const {
    return HeroCollectionHelper::IsNewHero(_userHero->heroId) && _userHero->count() == 0;
}

// Reads only the hero it is given, never _userHero, so a caller can show figures that aren't in
// the roster.
void HeroDetailPopupController::showStrength(const UserHero& hero) {
    auto& data = *hero.heroData;
    swallowCountLabel->setText(hero.swallowCount > 0 ? fmt::format("+{}", hero.swallowCount) : "");
    ShowStrength(hero, *heroHpLabel, *heroAttLabel);
    heroCriticalChanceLabel->setText(hero.CriticalChancePercentage());
    // A dummy at the highest level still shows his level as numbers, and his bar follows his
    // experience.
    bool atTop = hero.reachedMaxLevel() && !hero.isDummyUserHero;
    heroLevelLabel->setText(atTop ? localised("[[common_lv_max]]")
                                  : fmt::format("{}/{}", levelText(hero.level), data.max_level));
    // No next level means an empty bar and no division by zero. With 30 of 120 the bar stands at
    // 0.25; anything beyond the goal is cut to 1.
    float share = hero.nextLevelExp > 0 ? static_cast<float>(hero.exp) / static_cast<float>(hero.nextLevelExp) : 0;
    heroExpBar->setValue(atTop ? 1 : std::clamp(share, 0.f, 1.f));
}

void HeroDetailPopupController::refresh() {
    auto& hero = *_userHero;
    showStrength(hero);
    heroLockToggle->object().setActive(_enableLock);
    heroLockToggle->set(hero.locked, false);
    skillPage->init(hero);

    bool canEvolve = std::ranges::any_of(LocalSettingData::current()->evolveDataList,
                                         [&](auto& row) { return row->evolve_from == hero.heroId; });
    // The last tab must be the one for evolutions. It appears only if some evolution starts from
    // this hero, the player knows him, and a feature has put a HeroPopupPart into the page;
    // otherwise the page would be empty.
    tabs.back()->object().setActive(canEvolve && !isUnknown() && evolvePage->componentBelow<HeroPopupPart>());
    if (obtainedContainer) {
        obtainedContainer->setActive(!hero.isDummyUserHero && hero.count() > 0);
        heroObtainedLabel->setText(fmt::format("{} {}", localised("[[common_amount]]"), hero.count()));
    }
    // Parts of other features come last, when the popup's own labels already show the same hero.
    for (auto* part : object().componentsBelow<HeroPopupPart>()) part->showHero(_userHero);
}

void HeroDetailPopupController::showFigures() {
    bool unknown = isUnknown();
    _teamHeroNode = &PoolHelper::Spawn<UI_TeamHeroNode>(PoolType::UI, "UI_TeamHeroNode", heroDetailContainer);
    _teamHeroNode->init(_userHero);
    _teamHeroNode->showLv(false);
    _teamHeroNode->showStar(false);
    _teamHeroNode->object().setPosition({227, 198, 0});
    _teamHeroNode->object().setScale(2.5f);
    // Without a skeleton there is nothing to mirror or animate, and the box stays without a
    // figure.
    if (auto* figure = _teamHeroNode->GetSkeletonAnimation()) {
        auto scale = figure->object().scale();
        figure->object().setScale({-scale.x, scale.y, scale.z});
        animateBox->userHero = _userHero;
        animateBox->init(figure, true);
        if (unknown) { // somebody dark whom nobody has met
            _teamHeroNode->spineLoader->Dim();
            figure->timeScale = 0;
        }
    }
    animateBox->object().setActive(!unknown);
    constexpr Colour lights[] = {
        {1, 0.8f, 0.62f, 0.8f}, {0.72f, 0.9f, 1, 0.8f}, {0.8f, 1, 0.72f, 0.8f}, {1, 0.94f, 0.6f, 0.8f}};
    // The table has four colours, so the comparison also guards the index. A hero of a later
    // element leaves the light in the colour it had.
    if (auto element = _userHero->heroData->real_element.type; element <= Element::Thunder)
        light->setColour(lights[static_cast<std::size_t>(element)]);
    heroInfoNode->init(_userHero);
    heroInfoNode->setMarks({.dimmed = unknown});
    heroInfoNode->setShowsDetail(false);
    heroInfoNode->starContainer->setActive(false);
    // The check of the data matters: walkingSpine uses the loaded figure without asking again. It
    // starts once the popup is shown.
    auto* small = unknown ? nullptr : walker->Load("#" + _userHero->heroData->asset_key + "-spine");
    if (small && small->data()) onPopupDidShown = [this] { start(walkingSpine()); };
}

void HeroDetailPopupController::showChips() {
    // This container stands for the whole chip bar: a layout without it skips the other chip
    // widgets too.
    if (!chipSummonContainer) return;
    chipSummonContainer->setActive(_chips.has_value());
    if (!_chips) return;
    constexpr int chipOfHero = 200000;
    // The icon's number is 200000 plus the hero's id, so hero 37 has item_200037-icon.
    chipSprite->setSprite("icons", fmt::format("item_{}-icon", chipOfHero + _userHero->heroId));
    bool unlocked = LobbySceneController::GetInstance().isFeatureUnlocked("hero_summon_chip");
    chipSummonBtn->setTouchable(_chips->enabled && unlocked);
    summonLockSprite->setActive(!unlocked);
    // Only the owned number is coloured: 3 of 10 becomes [ff5a4d]3[-]/10, while 10 of 10 is
    // written in ffffff.
    chipValueLabel->setText(fmt::format("[{}]{}[-]/{}", _chips->owned < _chips->needed ? "ff5a4d" : "ffffff",
                                        _chips->owned, _chips->needed));
}

void HeroDetailPopupController::showStory() {
    if (!storyPanel) return;
    // The chip bar takes the place of the story. Its state is read here, so showChips has to run
    // first.
    if (chipSummonContainer->activeSelf()) storyPanel->setActive(false);
    bool unknown = isUnknown();
    storyLabel->setText(unknown
                            ? localised("[[common_no_hero]]")
                            : TagsConversionHelper::ConvertHeroNameTags(
                                  *_userHero, localised(fmt::format("[[hero_{}_description]]", _userHero->heroId))));
}

void HeroDetailPopupController::onLockBtnToggle() {
    // Once the popup is leaving, the toggle is ignored, so no new change joins those being
    // settled.
    if (!_leaving) HeroChanges::GetInstance().lock(_userHero->userHeroId, heroLockToggle->value());
}

void HeroDetailPopupController::leave(PopupButton button) {
    // The order counts: _leaving is set only if the popup is in its normal state. A press during
    // the opening is dropped without blocking later ones, and a second press while settling does
    // nothing.
    if (popStatus() != PopupState::NORMAL || std::exchange(_leaving, true)) return;
    if (HeroChanges::GetInstance().heroesPending())
        start(settleAndClose(button));
    else
        press(button);
}

Routine HeroDetailPopupController::settle() {
    if (!HeroChanges::GetInstance().heroesPending()) co_return;
    // The cover lives until the routine ends, so it lies over the whole wait. It is created after
    // the check, so it doesn't appear when nothing is pending.
    LoadingCover cover;
    co_await HeroChanges::GetInstance().settleHeroes();
}

Routine HeroDetailPopupController::settleAndClose(PopupButton button) {
    co_await settle();
    press(button);
}

void HeroDetailPopupController::closeComplete() {
    // walkingSpine never ends by itself and would otherwise go on using the figure.
    stopRoutines();
}

Routine HeroDetailPopupController::walkingSpine() {
    auto& figure = *walker->Spine();
    auto& place = walker->object();
    // Each round turns him round and changes the goal between -400 and 400. The speed goes back to
    // 1 first, because the round before left it at 0.4.
    for (float to = -400;; to = -to) {
        figure.timeScale = 1;
        figure.setAnimation("idle00", true);
        co_await seconds(2);
        figure.setAnimation("walk00", true);
        auto scale = figure.object().scale();
        figure.object().setScale({-scale.x, scale.y, scale.z});
        // Not awaited: the loop below slows his steps while he is moving, over 1, 2 and 1 seconds.
        moveAxis(place, 0, to, 5);
        for (auto [speed, time] : {std::pair(0.7f, 1), {0.5f, 2}, {0.4f, 1}}) { // he grows tired on the way
            figure.timeScale = speed;
            co_await seconds(time);
        }
    }
}
