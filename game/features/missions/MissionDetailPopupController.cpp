/*
 * Fills and opens two popups: one with all about a stage, and one with its goals alone. For the
 * first, open keeps the refill choice, has show fill in and lay out the window, and only then puts
 * it on the screen. It returns the popup so that the caller can listen to teamWanted. The
 * challenge button pays and enters the stage; the team button tells the listeners and goes to the
 * team editor.
 */
#include "game/features/missions/MissionDetailPopupController.h"

#include "engine/text/TextStore.h"
#include "game/core/UserDefaultZManager.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/LocalSettingData.h"
#include "game/ui/PopupZManager.h"

COMPONENT(MissionDetailPopupController)
COMPONENT(MissionBonusPopupController)

MissionDetailPopupController& MissionDetailPopupController::open(const MapData& map, StageEntrance::Refill refill) {
    auto& popup = PopupZManager::Create<MissionDetailPopupController>("MissionDetailPopup");
    popup.popupName = PopupName::POPUP_MISSION_DETAIL;
    popup._refill = refill;
    popup.show(map);
    PopupZManager::ShowOnce(popup);
    return popup;
}

void MissionDetailPopupController::show(const MapData& map) {
    // The popup keeps its own copy, since the buttons need the map long after the caller's
    // reference may be gone.
    _map = std::make_shared<MapData>(map);
    UserDefaultZManager::GetInstance().Save(map.map_id, "Last_Mission_Detail_Seen", FileType::UserDefault);
    missionNameLabel->setText(localised(map.name));
    challengePartContainer->setActive(map.turn_limit != 0);
    challengeValueLabel->setText(turnsText(map.turn_limit));

    auto cost = StageCost::of(map);
    requirementValueLabel->setText(std::to_string(cost.amount));
    cost.showSign(*requirement->find("sign")->component<Sprite>());
    auto theme = LocalSettingData::current()->themeList.find(map.theme_id);
    bool boss = theme && theme->missionThemeType == MissionThemeType::WorldBoss,
         mayGoOn = map.continueReuireCredits >= 0;
    // A world boss stage shows neither button nor price. A stage whose theme isn't found counts as
    // an ordinary one.
    confirmBtn_allowContinue->object().setActive(!boss && mayGoOn);
    confirmBtn_notAllowContinue->object().setActive(!boss && !mayGoOn);
    requirement->setActive(!boss);
    requirement->setParent((mayGoOn ? confirmBtn_allowContinue : confirmBtn_notAllowContinue)->object(),
                           Object::Keep::WorldPose); // pressed, they give way together

    bool bosses = showBosses(*bossGrid, map), drops = showDrops(*rewardGrid, map);
    displayBossContainer->setActive(bosses);
    displayRewardContainer->setActive(drops);
    // up gathers the height that hidden parts set free. With no bosses and no goals but with
    // drops, the drops move to -33 + 360 = 327, and up ends at 360 + 540 = 900.
    float up = bosses ? 0 : 360; // what has nothing to show leaves its place to the next
    displayRewardContainer->setPosition({0, -33 + up, 0});
    if (!drops) up += 324;
    bool bonuses = missionBonusContainer->show(map.map_id);
    missionBonusContainer->object().setActive(bonuses);
    missionBonusContainer->object().setPosition({0, -392 + up, 0});
    if (!bonuses) up += 540;
    buttons->setPosition({0, up, 0}); // the window ends below them
    // The size is reduced from what it is now, so this must run only once per window; a second run
    // would shrink it again.
    window->setSize(window->size() - glm::vec2(0, up));
    // The window rises by half of what it lost and the body sinks by the same amount, so the two
    // shifts cancel out. With up at 900, each is 450.
    window->object().setPosition(window->object().position() + glm::vec3(0, up / 2, 0));
    body->setPosition({0, -up / 2, 0});
}

// If energy is lacking, the popup closes before pays is asked. With any other shortfall it stays
// open when pays refuses. The stage is entered only after pays has agreed.
void MissionDetailPopupController::onChallengeBtnClick() {
    auto lacking = _map->mapRequirement.shortfall(_map->theme_id);
    if (lacking && (lacking->kind == MapRequireItem::Energy || lacking->kind == MapRequireItem::MaxEnergy)) close(true);
    if (!StageEntrance::pays(*_map, _refill)) return;
    close(true);
    StageEntrance::enter(*_map);
}

void MissionDetailPopupController::onTeamBtnClick() {
    // Signalled before the popup closes and the editor opens, so that the screen below already
    // knows why it is being left.
    teamWanted();
    close(true);
    LobbySceneController::GetInstance().push("TeamEditLayer");
}

MissionBonusPopupController& MissionBonusPopupController::open(int map_id) {
    auto& popup = PopupZManager::Create<MissionBonusPopupController>("MissionBonusPopup");
    popup.popupName = PopupName::POPUP_MISSION_BONUS;
    popup.missionBonusContainer->show(map_id);
    PopupZManager::ShowOnce(popup);
    return popup;
}
