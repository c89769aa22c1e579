#pragma once
#include "engine/anim/Tween.h"
#include "engine/draw/Camera.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Toggle.h"
#include "game/battle/flow/GameServices.h"
#include "game/battle/skills/SkillSys_Controller.h"
#include "game/battle/view/hud/RunHUD.h"
#include "game/features/map/UI_DistrictNode.h"
#include "game/ui/SpineLoader.h"

#include <optional>

// The board over which a mission's figures walk: its districts and the ways between them, in the fog until the party
// comes near. It shows `inGameData`; what happens on arrival is the mission's.
//
// A scene with a board of its own derives from this, takes the template "MapBoard", and says in `enter` how it begins:
//
//     _inGameData = …;
//     generateDistricts();
//     generateCharacter();
//     onDistrictExlporated();
//     onDistrictNodeBtnClick(*districtNode(8)); // as a tap does: the figure walks there
class MapSceneController : public Component, public SkillController_CallBack, public MissionControl {
public:
    MapSceneController();
    ~MapSceneController() override;
    const std::shared_ptr<InGameData>& inGameData() const { return _inGameData; }

    void generateDistricts(); // the whole board of the run's map, in place of an older one
    UI_DistrictNode* districtNode(int districtId) const;
    SkeletonAnimation* generateBossAtDistrict(const District& district, const BossZone& bossZone);
    glm::vec2 getSpineObjSize() const; // of the party's figure

    void onDistrictNodeBtnClick(UI_DistrictNode& node);
    bool isMoving() const { return _moving; }
    void updateUI(bool tweening);

    virtual void setZoneCursor(UI_DistrictNode& node);
    Routine doOnDistrictMoveDone(Ref<UI_DistrictNode> node);
    virtual void reachedEndDistrict();
    virtual void goBattle();
    virtual void onDistrictExlporated();
    Routine loadGameScene();

    virtual void setDistrictsActive(); // the fog follows what is explored, and the board the party
    void generateCharacter();
    virtual void enableInput(bool enabled); // of the board; dialogs above it can always be answered
    void startAutoMode();
    void onTipsButtonClick() { start(showTips()); }

    SkillDisplay& display() override; // what skills and districts change shows at the heroes

    // --- The pause
    bool canPause() const override;
    void setPaused(bool paused) override;
    float inGameSpeed() const override;
    void setInGameSpeed(float speed) override;
    void quitMission() override;

    Ref<Camera> mapCamera;
    Ref<ScrollView> scrollView; // the board, on which everything stands
    Ref<Object> mapBodyPanel;   // effects over the whole board
    OptionalRef<RunHUD> hud;    // a story's map may have none
    OptionalRef<Label> explorationLabel;
    OptionalRef<Toggle> autoWalkToggle;
    OptionalRef<Object> tipsButton;
    FIELDS(MapSceneController, NoFields, mapCamera, scrollView, mapBodyPanel, hud, explorationLabel, autoWalkToggle,
           tipsButton)
    OPERATIONS(MapSceneController, NoOperations, onTipsButtonClick)

protected:
    void onStart() override { start(enter(), "enter"); }
    virtual Routine enter();
    // The figure that walks from now on; one before it stays where it is.
    SkeletonAnimation* placeFigure(std::string_view spineName, int districtId);
    SkeletonAnimation* addFigure(std::string_view spineName, int districtId);
    static void changeCharacterFacingDirection(SkeletonAnimation& figure, bool facingLeft);

    void explore(); // the current district; says what was found there
    // Half the height that the camera sees: 1 shows the board as it is, less comes closer.
    Tween zoomTo(float size, float duration);
    void centreOn(glm::vec2 place);                  // of the board
    Tween scrollTo(glm::vec2 place, float duration); // the same, in its time
    glm::vec2 centre() const { return -glm::vec2(scrollView->object().position()); }
    glm::vec2 placeOf(const UI_DistrictNode& node) const { return glm::vec2(node.object().position()); }
    // On the given district or over the whole board; waits for this share of its length.
    Routine playEffect(std::string name, float share, UI_DistrictNode* node = nullptr);
    Routine playDialog(std::vector<int> dialogIds); // unless the player skips them

    void setupHUD();
    Routine playEndTransistion(); // waits for `_gameEndApiSuccess` before it leaves for the lobby
    bool _gameEndApiSuccess = false;

    std::shared_ptr<InGameData> _inGameData;
    Ref<SkeletonAnimation> _spineObj; // the party's figure
    Ref<Object> _hero2d_trans;        // where it stands
    int clickedDistrictNodeId = 0;
    bool _moving = false, autoMode = false;

private:
    Routine walk(std::vector<int> path);
    void autoMove();
    Routine showTips();
    void snap(); // after a drag a district lies in the centre
    bool leadsToBattle(const District& district) const;

    void goBossBattle();
    void generateBoss();
    Routine playStartTransistion();
    Routine playStartTransition_NotFirstTime();
    Routine trigger(TriggerEvent event);
    Routine showTutoDialogOrArrow();

    void doCoinChange(UI_DistrictNode& node);
    void doHpChange(UI_DistrictNode& node);
    void doHeroSkillCDChange(UI_DistrictNode& node);
    // Until half of its effect has been seen
    Routine showChange(Ref<UI_DistrictNode> node, std::int64_t change, std::string effect, std::string sound);
    Routine showCoinChange(Ref<UI_DistrictNode> node, int change);
    Routine showHpChange(Ref<UI_DistrictNode> node, std::int64_t change);
    Routine showHeroSkillCDChange(Ref<UI_DistrictNode> node, int change);
    Routine floatText(std::string text, Colour colour, int line = 0); // above the figure

    Routine finishOrGoOn();
    void gameEnd();
    Routine reportEnd();
    // Until the server knows it
    Routine report(MissionReport report, std::shared_ptr<EndGameTempData> record, bool covered);
    Routine giveUp();

    GameServices& services();
    std::optional<GameServices> _services; // once a map is played
    class HeroDisplay;
    std::unique_ptr<HeroDisplay> _heroDisplay;
    bool _paused = false, _battleAhead = false;
    std::map<int, Ref<UI_DistrictNode>> _districtNodeDict;
    std::map<std::pair<int, int>, Ref<Sprite>> _linkNodeDict; // by the districts that they join
    Ref<SkeletonAnimation> _zoneCursorSpineObj;
    Ref<UI_DistrictNode> _minDistanceNode; // that the last drag led to
    glm::vec2 _dragFrom{0};
};
