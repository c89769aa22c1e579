/*
 * Names the steps of a new player's progress and declares the calls that report them. The
 * enumerators' numbers are what is sent and stored, so changing one would mix up steps already
 * recorded on devices.
 */
#pragma once
#include "game/model/AccountRequests.h"

// How far new players get, each step told to the server once: by the device, then by the account.
enum class DeviceStep { In_App = 1, Start_Loading, Start_Download, TitleScreen, Login };
// Insert nothing in the middle, since later values would shift. The explicit values leave 26 and
// 33 unused, and a value isn't a stage number: Start_Stage_10 is 47.
enum class UserStep {
    Start_Download = 1,
    Enter_Main_Screen,
    GodBattle_Story_Begin,
    Enter_GodBattle,
    GodBattle_FirstMove,
    GodBattle_SecondMove,
    GodBattle_Target_Enemy,
    GodBattle_FullStrike,
    GodBattle_ActiveSkill,
    Create_User,
    Gacha_Stroy_Begin,
    Gacha_Dice,
    Enter_Lobby,
    BotBar_Train,
    Train_BackTo_Lobby,
    Enter_Main_Mission,
    Select_Friend,
    Finish_Stage_1,
    Enter_Shop,
    Buy_Pack,
    BotBar_Train_2,
    Show_Level_Up_Tips,
    HeroUpgrade,
    Upgrade_BackTo_Lobby,
    Enter_Stage_2,
    Start_Stage_2 = 27,
    Finish_Stage_2,
    Goddess_Mission,
    Show_Evolve_Tips,
    EvolveHero,
    Evolve_BackTo_Lobby,
    Start_Stage_3 = 34,
    Finish_Stage_3,
    SummonHero_Btn,
    SummonHero,
    Summon_BackTo_Lobby,
    BotBar_Base,
    Change_Leader,
    Login_Bonus,
    Lobby_Dialog,
    Start_Stage_4,
    Start_Stage_5,
    Start_Stage_6,
    Start_Stage_7,
    Start_Stage_10,
    Start_Stage_13
};

namespace TrackingHelper {
// The overload selects the track, so device step 1 and user step 1 are recorded separately.
void checkUserPlayProgress(DeviceStep step);
void checkUserPlayProgress(UserStep step);
// Not limited to once, unlike the progress steps.
void trackClick(std::string_view category, std::string_view tag);
} // namespace TrackingHelper
