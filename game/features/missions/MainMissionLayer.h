#pragma once
#include "engine/ui/ScrollView.h"
#include "game/features/missions/UI_MapNode.h"
#include "game/features/missions/UI_MissionThemeButton.h"
#include "game/features/missions/UI_ThemeNode.h"
#include "game/hub/LobbyScreen.h"

// The lands as islands: from afar in the sky, or one from near with its stages on it. Which island it is and how near
// decides where everything stands (`arrange`), so opening, swiping and coming back can't disagree.
class MainMissionLayer : public LobbyScreen {
public:
    struct MainMissionLayerInfo : LayerInfo {
        MissionThemeType displayThemeType = MissionThemeType::Normal;
        int displayThemeID = -1; // opens by itself
        int mapID = -1;          // the stage that was played last; after a land's last one the next land opens
        bool gameEnd = false;    // a mission is just over
        FIELDS(MainMissionLayerInfo, NoFields, displayThemeType, displayThemeID, mapID, gameEnd)
    };
    void init(const LayerInfo& info) override;
    void Show() override;
    void OnShowDone() override;
    void Hide() override;
    void onBackKey() override;

    void onTopBarBackBtnClick(); // back to the sky
    void onScrollLeftBtnClick() { step(-1); }
    void onScrollRightBtnClick() { step(1); }
    void onMissionThemeClick();
    bool isNear() const { return _near; }
    UI_ThemeNode* selectedTheme() const;
    UI_ThemeNode* islandOf(int theme_id) const;

    Ref<ScrollView> scrollView;
    Ref<Object> ribbon, themeNodeContainer, routeContainer, mapScrollView, scrollLeftBtn, scrollRightBtn, bannerPart,
        themeStatus, reasonPlate;
    Ref<UI_MissionThemeButton> missionThemeButton;
    Ref<Panel> selectMapBodyPanel;
    Ref<Label> themeNameLabel, themeStatusLabel, reasonLabel;
    Ref<Sprite> bannerTexture;
    float duration = 0.35f; // of a flight
    FIELDS(MainMissionLayer, LobbyScreen, scrollView, ribbon, themeNodeContainer, routeContainer, mapScrollView,
           scrollLeftBtn, scrollRightBtn, bannerPart, themeStatus, missionThemeButton, selectMapBodyPanel,
           themeNameLabel, themeStatusLabel, reasonPlate, reasonLabel, bannerTexture, duration)
    OPERATIONS(MainMissionLayer, LobbyScreen, onScrollLeftBtnClick, onScrollRightBtnClick, onMissionThemeClick)

protected:
    void onCreated() override;
    Routine showing() override;
    virtual std::vector<ThemePtr> themesOf(MissionThemeType type) const;
    virtual void onThemeNodeBtnClick(UI_ThemeNode& island);
    virtual void onNearChanged(bool) {}
    virtual std::string_view otherGroupsFeature() const { return "special_mission"; } // which opens that group
    virtual bool leavesWhenFull() const { return true; } // with the back key, having no place for another hero
    void LoadThemeNodesByMissionType(MissionThemeType type);
    void reload(); // the islands of the group that the button shows; the chosen one stays where it is
    void open(UI_ThemeNode& island);

    MainMissionLayerInfo _wanted;

private:
    Returning<bool> fetch(); // whether all is known
    Routine goOn();
    void showSpecialMissionLock();
    void connectIslands();
    void select(const UI_ThemeNode& island);

    Routine fly(bool near);
    void arrange();
    void rest(); // what can be touched, and how far, now that nothing flies
    void step(int way);
    void centreOn(std::size_t index);
    void onDragEnd();

    void setupUI();
    void removeMapNodes();
    Routine showStages();
    Routine showMissionDetailPopup(MapDataPtr map);

    std::vector<Ref<UI_ThemeNode>> themeNodeList;
    std::size_t _selected = 0;
    bool _near = false;  // where it is, or flies to
    float _nearness = 0; // how far it has come, up to 1
    float _sky = 0;      // where the view stood before it flew near
};
