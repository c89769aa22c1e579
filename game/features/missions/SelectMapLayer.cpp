/*
 * Shows one land's stages as nodes on a map, for the difficulty chosen in a drop-down. init finds
 * the land, then loadTheme dresses the backgrounds and the banner, and setupUI fills in the name,
 * the bonus and the nodes. A change of difficulty runs setupUI alone, as the pictures depend only
 * on the land. Both need _theme, which stays null if the land is unknown.
 */
#include "game/features/missions/SelectMapLayer.h"

#include "engine/base/Log.h"
#include "engine/text/TextStore.h"
#include "game/core/ObjectExtensions.h"
#include "game/features/missions/MainMissionLayer.h"
#include "game/features/missions/UI_MapNode.h"
#include "game/features/missions/UI_ThemeNode.h"
#include "game/model/LocalSettingData.h"
#include "game/model/ThemeAccess.h"
#include "game/net/UIAtlasManager.h"
#include "game/ui/LayerController.h"
#include "game/ui/PoolHelper.h"

#include <fmt/format.h>

COMPONENT(SelectMapLayer)
LOBBY_SCREEN(SelectMapLayer, {.background = BGTag::StageMap})

void SelectMapLayer::onCreated() {
    LobbyScreen::onCreated();
    // The order of the entries must follow MapDifficulty, which starts at 1: index 0 becomes
    // Normal, index 2 Nightmare.
    for (auto* name : {"[[common_difficulty_1]]", "[[common_difficulty_2]]", "[[common_difficulty_3]]"})
        difficultyPart->add(std::string(localised(name)));
    difficultyPart->changed.add(this, [this] {
        auto chosen = static_cast<MapDifficulty>(difficultyPart->index() + 1);
        // The exchange stores the new choice and gives back the old one, so choosing the same
        // difficulty again doesn't rebuild the map.
        if (std::exchange(_difficulty, chosen) != chosen) setupUI();
    });
}

void SelectMapLayer::init(const LayerInfo& info) {
    int theme_id = valuesOf<SelectMapLayerInfo>(info).selectedTheme;
    // This is set before the drop-down is touched, because the handler for its changes leads to
    // setupUI, which reads _theme.
    _theme = Themes::find(theme_id);
    if (!_theme) return logError("there is no land {}", theme_id);
    difficultyPart->choose(0);
    difficultyPart->object().setActive(_theme->missionThemeType == MissionThemeType::Normal);
    loadTheme();
    setupUI();
}

void SelectMapLayer::loadTheme() {
    // Gives the sprite the picture named under this key and hides it if the key is missing, isn't
    // text or the picture can't be set. The result tells the caller whether to fall back or go on
    // placing it.
    auto set = [&](std::string_view key, Sprite& sprite) {
        auto* picture = _theme->extraDict.if_contains(key);
        bool found = picture && picture->is_string() && UIAtlasManager::SetSprite(picture->get_string(), sprite);
        sprite.object().setActive(found);
        return found;
    };
    auto offset = [&](std::string_view key) {
        auto* value = _theme->extraDict.if_contains(key);
        // Offsets count double: 30 in the data moves the picture by 60, and a missing key by 0.
        return value ? 2 * ObjectExtensions::ToFloat(*value) : 0;
    };
    if (!set("back", *themeBackBg)) {
        // The failed set() has just hidden this sprite, so it must be shown again for the fallback
        // picture.
        themeBackBg->object().setActive(true);
        themeBackBg->setSprite("islands", UI_ThemeNode::pictureOf(*_theme, true));
    }
    if (set("front", *themeFrontBg)) {
        themeFrontBg->takeNaturalSize();
        themeFrontBg->object().setPosition({offset("front_offsetX"), offset("front_offsetY"), 0});
    }
    bonusPart->setActive(UIAtlasManager::SetSprite(fmt::format("#theme_{}-banner", _theme->theme_id), *bonusTexture));
}

void SelectMapLayer::setupUI() {
    themeNameLabel->setText(localised(_theme->name));
    showBonus(_theme->theme_id, *themeStatus, *themeStatusLabel);
    // The nodes of the previous difficulty go back to the pool first, or they would stay among the
    // new ones.
    PoolHelper::DespawnChildren(PoolType::UI, *mapScrollView);
    for (auto& map : Themes::stages(_theme->theme_id, static_cast<int>(_difficulty))) {
        auto& node = PoolHelper::Spawn<UI_MapNode>(PoolType::UI, "UI_MapNode", mapScrollView);
        node.init(map, {});
        node.object().setPosition({map->x, map->y, 0});
        node.button().clicks.set([map] { logInfo("onMapNodeBtnClick:{}", map->map_id); });
    }
}

void SelectMapLayer::back() {
    auto& layers = LayerController::GetInstance();
    Layer* islands = layers.GetLayer<MainMissionLayer>();
    if (!islands && _theme) {
        MainMissionLayer::MainMissionLayerInfo info;
        info.displayThemeType = _theme->missionThemeType;
        info.displayThemeID = _theme->theme_id;
        islands = &layers.CreateLayer("MainMissionLayer", info);
        islands->object().setActive(false);
        islands->Hide();
        // The new layer takes this one's index and so lies beneath it, hidden, ready to appear
        // when this one is removed.
        layers.InsertHiddenLayerAt(layers.GetLayerIndex(*this), *islands);
    }
    if (islands == layers.previousLayer.get()) layers.removeLayer();
}
