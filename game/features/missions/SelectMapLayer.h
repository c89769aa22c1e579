#pragma once
#include "engine/ui/DropDown.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/hub/LobbyScreen.h"
#include "game/model/Theme.h"

// The stages of one land, for each difficulty. Nothing leads here yet.
class SelectMapLayer : public LobbyScreen {
public:
    enum class MapDifficulty { Normal = 1, Hard, Nightmare };
    struct SelectMapLayerInfo : LayerInfo {
        int selectedTheme = 1;
        FIELDS(SelectMapLayerInfo, NoFields, selectedTheme)
    };
    void init(const LayerInfo& info) override;
    void back() override; // to the islands, also if the player didn't come from there

    Ref<Object> mapScrollView, themeStatus, bonusPart;
    Ref<Label> themeNameLabel, themeStatusLabel;
    Ref<Sprite> themeBackBg, themeFrontBg, bonusTexture;
    Ref<DropDown> difficultyPart;
    FIELDS(SelectMapLayer, LobbyScreen, mapScrollView, themeStatus, bonusPart, themeNameLabel, themeStatusLabel,
           themeBackBg, themeFrontBg, bonusTexture, difficultyPart)

protected:
    void onCreated() override;

private:
    void setupUI();
    void loadTheme();

    ThemePtr _theme;
    MapDifficulty _difficulty = MapDifficulty::Normal;
};
