/*
 * Holds the table of places the guide can point at and the handle through which the game shows
 * one. A tag is looked up among the marks, a GuideView is spawned from the UI pool under the root,
 * and that view then does the pointing and counts the taps. The guide owns the view until it is
 * destroyed or moved from. One without a view, as after an unknown tag, counts as over but not
 * followed, so a wait on it doesn't hang.
 */
#include "game/ui/guide/Guide.h"

#include "engine/base/Log.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/UIRoot.h"
#include "game/ui/guide/GuideView.h"

// Points with a widget are checked against that widget's touch area; those without rely on the
// point alone. Where the widget is a whole layer, as "StageLayer" is, the point chooses which
// thing inside it is meant, so it must move when the layout does.
std::span<const GuideMark> GuideMark::all() {
    using enum Tuto_Arrow::ArrowType;
    // Built once and kept, so the pointers that find() gives out stay valid.
    static const std::vector<GuideMark> marks{
        {"ConfirmPanel", {{300, -55}}, "ProductInfoPopup/rightButton"},
        // Missions
        {"s_Lobby_Battle", {{23, 390}}, "LobbyLayer/missionBtn"},
        {"s_Theme_1_Node", {{0, 395}}, "MainMissionLayerV2", Click, true, true},
        {"s_Stage_1_Node", {{0, 395}}, "StageLayer", Click, true, true},
        {"s_Stage_2_Node", {{0, 165}}, "StageLayer", Click, true, true},
        {"s_Stage_3_Node", {{0, -50}}, "StageLayer", Click, true, true},
        {"s_Select_Battle_Friend", {{0, 525}}, "FriendDetailLayer", Click, true, true},
        {"s_Go_Battle_Btn", {{40, -551}}, "MissionDetailLayer/confirmBtn_allowContinue"},
        {"s_MissionComplete_LobbyBtn", {{-270, -733}}, "MissionCompleteLayerV2/lobbyButton"},
        {"s_Botbar_Lobby", {{-385, -750}}, "BotBar/lobbyBtn"},
        // Heroes
        {"hs_Botbar_HeroSummon", {{350, -755}}, "BotBar/summonBtn"},
        {"hs_FirstDraw_Btn", {{-50, -395}}, "HeroSummonLayer/summonOneTimeBtn"},
        {"h_Botbar_Hero", {{-205, -755}}, "BotBar/heroBtn"},
        {"h_Botbar_Base", {{-55, -755}}, "BotBar/backpackBtn"},
        {"hu_Select_FirstHero", {{-330, 500}}, "HeroInventoryLayer", Click, true, true},
        {"hu_Hero_Upgrade_Btn", {{453, 155}}, "HeroOptionPopup/upgradeButton"},
        {"hu_Hero_Evolve", {{-30, -648}}, "HeroOptionPopup/evolveButton"},
        {"hu_Hero_Evolve_ConfirmBtn", {{297, -475}}, "HeroUpgradeLayer/evolveButton"},
        {"h_HeroDetailPopup_BackBtn", {{480, 880}}, "HeroOptionPopup/backBtn"},
        {"t_BotBar_HeroTeam", {{-143, -575}}, "BotBar/heroTeamBtn"},
        {"t_TeamNode_Member4", {{-329, 523}}, "TeamEditLayer/heroEditSlots[3]"},
        {"t_SelectMember4", {{240, 520}}, "HeroSelectorPopup"},
        // Gifts
        {"g_Shop_Btn", {{152, -754}}, "BotBar/shopBtn"},
        {"g_Gift_Tab", {{130, 668}}, "Shop2Layer", Click, true, true},
        {"g_Gift_Coin_Item", {{-210, 533}}, "Shop2Layer", Click, true, true},
        {"g_Newbie_Gift", {{-22, 80}}, "Shop2Layer", Point, false, true},
        {"arrow_Side_Mission", {{405, -77}}, "LobbyLayer/goddessBtn", Point, false},
        {"g_Lobby_Goddess", {{450, -118}}, "LobbyLayer/goddessBtn"},
        {"g_Lobby_Claim_Btn", {{365, -50}}, "GoddessMissionLayer/receiveButton"},
        {"l_Login_Bonus", {{-359, 694}}, "LobbyLayer/UI_LoginBonus/claimBtn"},
        {"level_up_package", {{-20, 260}, {-397, 340}}, "UI_LevelPackage/button"},
        // Stars
        {"11.0", {{-115, -575}}, "BotBar/skyBtn", Click, false},
        {"11.1", {{25, 100}}, "ConstellationLayer/UI_ConstellationNode", Click, false},
        {"11.2.3", {{-172, -402}, {318, -60}}, "", Point, false},
        {"11.4", {{-280, -608}}, "starDetail/determineButton"},
        {"11.5", {{465, -480}}, "starDetail/extractButton"},
        {"11.5.3", {{465, -605}}, "starDetail/instantExtractButton"},
        {"11.5.4", {{-190, -510}}, "ExtractionLayer/instantExtractButton", Click, false},
        {"11.6", {{162, -760}}, "BotBar/constellationBtn", Click, false},
        {"11.6.4", {{378, 411}}, "FriendExtractLayer/requestButton", Click, false},
        {"11.7.2", {{168, -514}}, "ExtractionLayer/instantGroupExtractButton", Click, false},
    };
    return marks;
}

// The view puts itself at canvas() below the same root, so subtracting that gives a place in the
// view's own coordinates, ready for a mark's finger.
glm::vec2 GuideMark::placeOf(const Object& object) {
    auto& root = UIRoot::GetInstance();
    return root.object().toLocal(object.worldPosition()) - root.canvas();
}

// The whole tag must match: "11.5" doesn't find "11.5.3". With equal tags the first would win.
const GuideMark* GuideMark::find(std::string_view tag) {
    auto found = std::ranges::find(all(), tag, &GuideMark::tag);
    return found == all().end() ? nullptr : &*found;
}

Guide::Guide(std::string_view tag, int taps) {
    // The assignment swaps views, so the temporary guide leaves with the empty one and despawns
    // nothing.
    if (auto* mark = GuideMark::find(tag))
        *this = Guide(*mark, taps);
    else
        logError("the guide knows no {}", tag);
}

Guide::Guide(const GuideMark& mark, int taps) {
    _view = &PoolHelper::Spawn<GuideView>(PoolType::UI, "Guide", &UIRoot::GetInstance().object());
    // The view takes its own copy of the mark, so the caller's may go out of scope.
    _view->show(mark, taps);
}

Guide::~Guide() {
    if (_view) PoolHelper::QuickDespawn(PoolType::UI, &_view->object());
}

// Also true when the view gave up; followed() tells the two apart.
bool Guide::over() const {
    return !_view || _view->over();
}
bool Guide::followed() const {
    return _view && _view->followed();
}
// The condition holds this guide's address, so the guide must neither move nor end while someone
// waits on it.
Until Guide::ended() const {
    return until([this] { return over(); });
}
