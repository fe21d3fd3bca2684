#pragma once

#include <array>
#include <map>
#include <string>

#include "engine/engine.h"

class HudScreen;

// The HUD. Its statics are the HUD's share of the world's blackboard: anyone writes values and
// raises requests here, and once a frame the HUD turns them into what the player sees and hears.
class UI_fire : public Component {
 public:
  // The menu.
  static inline bool UI_open = false;            // it is open, and the world stands still
  static inline int UI_Num = 0;                  // its page: 0 vehicle, 1 town, 2 mini-game
  static inline bool ReTurn = false;             // request: rebuild the menu view
  static inline bool KeyCode_ReTurn_on = false;  // request: choose the action panel again

  // Published every frame by the controlled body.
  static inline int Player_Hp = 0;
  static inline int Player_HpMax = 0;
  static inline int Player_Sp = 0;  // armour points
  static inline int Player_SpMax = 0;
  static inline int Player_Mp = 0;
  static inline int Player_MpMax = 0;

  // Scene changes, banners and the combat state.
  static inline bool ToNextScene_heidi_on = true;  // the black cover is up
  static inline bool To_on = false;                // a transition is under way; cleared a second later
  static inline std::string Town_name;             // display name of the area
  static inline bool TownName_on = false;          // request: announce it once the cover is down
  static inline bool Tip_War_on = false;           // request: show Tip_War_text for two seconds
  static inline std::string Tip_War_text;
  static inline bool tip_on = true;                 // calm: false in a fight and for ten seconds after it
  static inline float tip_timer = 0;                // s since the last hit
  static inline bool UIEffect_Rockfall_on = false;  // request: let rocks fall around the player

  // Requests for a sound at the player's place, played once.
  static inline bool Say_right_on = false;           // confirmation
  static inline bool Say_error_on = false;           // refusal
  static inline bool Say_opendoor_on = false;        // a door opens
  static inline bool Say_closedoor_on = false;       // a door or hatch closes
  static inline bool Say_CowMilk_on = false;         // milking
  static inline bool Say_penqi_on = false;           // a jet burst
  static inline bool Say_Sleep_on = false;           // falling asleep
  static inline bool Say_Dog1_on = false;            // a bark
  static inline bool Say_Dog2_on = false;            // another bark
  static inline bool Say_Long2_on = false;           // a boss's cry
  static inline bool Say_Defeat_on = false;          // a boss is beaten
  static inline bool Say_Chongdian1_on = false;      // charging
  static inline bool Say_inTeam_on = false;          // a companion joins
  static inline bool Say_Gay1_on = false;            // a voice line
  static inline bool Say_Gay2_on = false;            // another voice line
  static inline bool Say_CallPet_on = false;         // calling the dog
  static inline bool Say_Transport_on = false;       // a teleport
  static inline bool Say_Daojishi_on = false;        // a countdown
  static inline bool Say_IsDown_on = false;          // a heavy fall
  static inline bool Say_MetalHit_on = false;        // metal on metal
  static inline bool Say_Repair_on = false;          // a repair
  static inline bool Say_SonicBoom_on = false;       // a sonic boom
  static inline bool Say_BioPaoxiao_on = false;      // a creature roars
  static inline bool Say_MachinePaoxiao_on = false;  // a machine roars

  // Item cooldowns in seconds: the full lengths, then what remains of each.
  static inline float HpSp_UseCD = 0;
  static inline float TankBuff_UseCD = 0;
  static inline float Human_HPup_UseCD = 0;
  static inline float Human_Power_UseCD = 0;
  static inline float Human_Items_UseCD = 0;
  static inline float HPup_CD = 0;  // a vehicle's health items
  static inline float SPup_CD = 0;  // armour items
  static inline float Repairkit_CD = 0;
  static inline float TankBuff_CD = 0;
  static inline float Human_HPup_CD = 0;
  static inline float Human_Power_CD = 0;
  static inline float Human_Items_CD = 0;  // the fixed-point fax

  static inline float m_FPS = 0;  // measured frame rate; costly spawns and effects throttle on it

  // Settings.
  static inline int ZhenDong_Open = 0;  // 1: the phone vibrates with the camera
  static inline int Tip_TagHp_on = 0;   // floating health bars: 0 none, 1 allies, 2 enemies, 3 all

  // Anchors and templates.
  static inline Ref<Object> Tip_obj;                     // the floating text's template
  static inline Ref<Object> Camera_Tag;                  // its angle is the view's; its parent holds floating texts
  static inline Ref<Object> UICamera_TipTag;             // its parent holds markers and floating health bars
  static inline Ref<Object> UI_Game_ViewPort_CameraTag;  // the mini-game's camera and its corners
  static inline Ref<Object> UI_Game_ViewPort_TopLeftTag;
  static inline Ref<Object> UI_Game_ViewPort_BottomRightTag;

  // Colours of floating texts.
  static inline const std::string Color_White = "White";
  static inline const std::string Color_Black = "Black";
  static inline const std::string Color_Red = "Red";
  static inline const std::string Color_Yellow = "Yellow";
  static inline const std::string Color_Green = "Green";
  static inline const std::string Color_Blue = "Blue";
  static inline const std::string Color_Grey = "Grey";
  static inline const std::string Color_Purple = "Purple";
  static inline const std::string Color_Orange = "Orange";
  static inline float Tip_Pos_Y_temp = 0;  // lifts each floating text clear of the one before

  // The target bar.
  static inline bool Npc_Hp_on = false;         // it is showing
  static inline bool Npc_Hp_on_retrun = false;  // request: show it for five more seconds
  static inline float Npc_Hp_on_timer = 0;
  static inline std::string Npc_Name;
  static inline std::string Npc_iconName;
  static inline int Npc_Hp_bar_Hp = 0;
  static inline int Npc_Hp_bar_HpMax = 0;
  static inline std::string Npc_Hp_bar_color;  // "Yellow", "Blue", anything else is red
  static inline std::string Buff_Tip_Type1;    // the target's rank
  static inline std::string Buff_Tip_Type2;    // its kind
  static inline bool debuff_Def_on = false;
  static inline bool debuff_Engine_on = false;
  static inline bool debuff_Move_on = false;
  static inline bool debuff_Auto_on = false;
  static inline bool debuff_Corrosion_on = false;
  static inline bool debuff_Poison_on = false;
  static inline bool debuff_SuperPoison_on = false;
  static inline bool debuff_Blood_on = false;
  static inline bool debuff_Ice_on = false;
  static inline bool debuff_Emp_on = false;
  static inline bool debuff_Fire_on = false;
  static inline bool debuff_Dizzy_on = false;
  static inline bool debuff_Sleep_on = false;
  static inline bool debuff_Confusion_on = false;

  // Notices of received items that wait their turn; an empty id is a free slot.
  static inline std::array<std::string, 10> GetItemsTip_icon_name;
  static inline std::array<std::string, 10> GetItemsTip_label_tip;
  static inline int GetItemsTip_temp = 0;     // slot shown, or about to be
  static inline float GetItemsTip_timer = 0;  // s left for it

  // A floating text in the world. It lives 0.2 s at level 0, 1 s at level 1 and 2 s at level 2.
  static void Tip(const std::string& Color, const std::string& Text, Vec2 Pos, int Destroy_timer_lv);
  static void Banner(const std::string& text);
  static void GetItemsTip(const std::string& Get_ItemsName, const std::string& Get_Items_tip);
  // Shows a unit in the target bar.
  static void ViewNpcStateTip(const std::string& Name, const std::string& IconName, int Hp, int HpMax,
                              const std::string& Color, const std::string& _Buff_Tip_Type1,
                              const std::string& _Buff_Tip_Type2, bool _debuff_Def_on = false,
                              bool _debuff_Engine_on = false, bool _debuff_Move_on = false,
                              bool _debuff_Auto_on = false, bool _debuff_Corrosion_on = false,
                              bool _debuff_Poison_on = false, bool _debuff_Blood_on = false,
                              bool _debuff_Ice_on = false, bool _debuff_Emp_on = false, bool _debuff_Fire_on = false,
                              bool _debuff_Dizzy_on = false, bool _debuff_Sleep_on = false,
                              bool _debuff_Confusion_on = false, bool _debuff_SuperPoison_on = false);
  // Gives a unit a floating health bar.
  static void Tip_otherTagHp(Ref<Object> TagObj);
  // Gives an object a marker at the edge of the screen, for when it is out of sight.
  static void Tip_otherPos(Ref<Object> Other, const std::string& Tip, bool IsShowDistance, float DistanceMax);

  // Shows the action buttons of the controlled body and no others.
  void KeyCode_ReTurn();

  void started() override;
  void frame() override;
  void lateFrame() override;
  void destroyed() override;

 private:
  void raiseOrLiftCover();
  void rebuildMenu();
  void tickWhilePlaying();
  void trackCombat();
  void runBannerLine();
  void runTransitionTip();
  void runAreaBanner();
  void runDeathScreen();
  // Shows or hides the panel of that name, which is made when it is first shown. Dreamers have none in safe places.
  void showPanel(const std::string& name, bool shown);

  Ref<HudScreen> screen;
  std::map<std::string, Ref<Object>> panels;  // action panels and menu pages
  Ref<Object> PlayGame_SceneTag;              // the running mini-game

  bool menuWasOpen = false;
  bool wasFree = false;  // for actions
  float coverTimer = 0;  // s that the world has been ready
  float ReTurnCD = 0;    // s since the status lines were written
  float Use_timer = 0;   // s since the cooldowns were counted down
  float Tip_War_on_timer = 0, To_on_timer = 0, TownName_timer = 0, Tip_Dead_timer = 0;
  int Tip_Dead_label_temp = 0;  // which advice the death screen gives
  bool reviveRequested = false;
};
