/*
 * Fills the pause popup from the current run and wires its settings. Texts, goals and leaders are
 * set once per fill, while the controls act at once: volume on the sound manager, speed on the
 * mission, element tips on the stored settings. The volumes are stored when the popup has closed,
 * so dragging a slider doesn't write at every step.
 */
#include "game/battle/view/hud/PausePopupController.h"

#include "engine/scene/World.h"
#include "engine/text/TextStore.h"
#include "game/core/UserDefaultZManager.h"
#include "game/heroes/TeamTotals.h"
#include "game/model/LocalSettingData.h"
#include "game/rewards/UI_MissionBonusNode.h"
#include "game/ui/SoundZManager.h"
#include "game/ui/widgets/GridRows.h"

#include <fmt/format.h>

COMPONENT(PausePopupController)

void PausePopupController::fill(const InGameData& run, MissionControl& mission) {
    auto settings = LocalSettingData::current();
    std::string name = localised(run.map->name);
    // A map of a special theme gets the theme's name in front, as in "Theme-Map". With a normal
    // theme, or none found, the map's name stands alone.
    if (auto theme = settings->themeList.find(run.map->theme_id);
        theme && theme->missionThemeType != MissionThemeType::Normal)
        name = localised(theme->name) + "-" + name;
    missionLabel->setText(std::move(name));
    battleValueLabel->setText(
        fmt::format("{}: {} / {}", localised("[[common_battle]]"), run.currentBattle(), run.totalBattles()));
    bool anyGoals = !run.missionBonusList.empty();
    tabs.front()->object().setActive(anyGoals);
    // Without goals the first tab is hidden, so the second has to be the chosen one.
    tabs[anyGoals ? 0 : 1]->set(true);
    tabRow->reposition();

    fillRows<UI_MissionBonusNode>(*missionGrid, "UI_MissionBonusNode", run.missionBonusList,
                                  [](auto& line, auto& goal) {
                                      line.init(goal);
                                      line.object().setScale(0.84f);
                                  });

    auto show = [&](InGame_Character::Hero_Pos pos, UI_TeamHeroNode& place, Label& skill, Label& description,
                    std::string_view caption) {
        // The leaders are found by position, not by their order in the list; a position that
        // nobody holds hides its place.
        auto hero = std::ranges::find(run.inGameHeroList, pos, [](auto& hero) { return hero->pos; });
        place.object().setActive(hero != run.inGameHeroList.end());
        if (hero != run.inGameHeroList.end()) showLeader(place, skill, description, **hero, caption);
    };
    show(InGame_Character::Hero_Pos::Leader, *leaderGO, *leaderSkillNameLabel, *leaderSkillDescLabel,
         "[ff9900]{}:[-] {}");
    show(InGame_Character::Hero_Pos::Friend, *friendGO, *friendSkillNameLabel, *friendSkillDescLabel,
         "[13acff]{}:[-] {}");
    // Has to follow both calls of show, which decide whether the friend's place is active.
    if (!friendGO->object().activeSelf()) leaderPart->setPosition({0, 0, 0}); // alone, in the middle

    auto& files = UserDefaultZManager::GetInstance();
    musicSlider->setValue(files.Load<float>("music", FileType::UserDefault, 1), false);
    soundSlider->setValue(files.Load<float>("sound", FileType::UserDefault, 1), false);
    for (auto& slider : {musicSlider, soundSlider})
        slider->changed.set([this](float) {
            updateVolume();
            SoundZManager::Play("#sfx_001");
        });
    speedCheckbox->set(mission.inGameSpeed() > 1, false);
    // The handler keeps a reference to the mission, which therefore has to outlive it.
    speedCheckbox->changed.set([this, &mission] { mission.setInGameSpeed(speedCheckbox->value() ? 2 : 1); });
    elementCheckbox->set(files.Load<bool>("InGame_ElementTips", FileType::GlobalDefault), false);
    elementCheckbox->changed.set([this] {
        UserDefaultZManager::GetInstance().Save(elementCheckbox->value(), "InGame_ElementTips",
                                                FileType::GlobalDefault);
    });
}

void PausePopupController::showLeader(UI_TeamHeroNode& place, Label& name, Label& description, const InGame_Hero& hero,
                                      std::string_view caption) {
    bool isFriend = hero.pos == InGame_Character::Hero_Pos::Friend;
    // A friend's hero isn't looked up among the player's own. Without an entry there, the place is
    // filled from id and level alone.
    auto own = isFriend ? nullptr : UserHeroList::current()->find(hero.userHeroId);
    if (own)
        place.init(own);
    else
        place.initHelper(hero.heroId, hero.level);
    // Reads the hero that the place holds, so one of the two init calls has to come before it.
    auto skill = SkillText::ofLeader(place.userHero().get());
    name.setText(skill.name);
    // The caption is known only at run time and needs two places, first for the kind of skill,
    // then for its description. Its colour marks in square brackets mean nothing to the formatter.
    description.setText(fmt::format(fmt::runtime(caption),
                                    localised(isFriend ? "[[common_friend_skill]]" : "[[common_leader_skill]]"),
                                    skill.description));
}

void PausePopupController::updateVolume() {
    SoundZManager::GetInstance().UpdateVolume(soundSlider->value(), musicSlider->value());
}

// Stores the values under the keys that fill loads them from, so the next popup starts with them.
void PausePopupController::closeComplete() {
    auto& files = UserDefaultZManager::GetInstance();
    files.Save(musicSlider->value(), "music", FileType::UserDefault);
    files.Save(soundSlider->value(), "sound", FileType::UserDefault);
    updateVolume();
}
