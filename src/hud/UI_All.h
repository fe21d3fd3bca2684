#pragma once

#include <array>
#include <map>
#include <string>
#include <vector>

#include "engine/engine.h"

struct Popup;

// The popup manager. Whoever wants a popup leaves its inputs here and opens it by its id; once a
// frame the manager shows and fills what is open. Popups.cpp says which panel each id stands for.
class UI_All : public Component {
 public:
  // Ids of the popups, for OpenOrClose_UI.
  enum PanelId {
    ItemsBuy = 1,
    ItemsSale = 2,
    OutDream = 1000,
    SkillReset = 1001,
    FixedPointFax = 1002,
    SelectApc = 1003,
    ShopMan = 1004,
    SceneDevice = 1005,
    HumanTransfer = 1006,
    Lift = 1007,
    Volume = 1008,
    WeaponView = 1009,
    RemoveWeapon = 1010,
    TankUseData = 1011,
    DeleteAll = 1012,
    ShopAds = 1013,
    ShopManRent = 1015,
    ViewTip = 1016,
    Dps = 1017,
    LensSetup = 1018,
    Contribution = 1019,
    SaveData = 1021,
    SaveDataPages = 1022,
    Colosseum = 1024,
    GeneralTip = 10000,
    Notes = 10001,
    Everything = 99999,  // closes every popup
  };

  static inline bool ReTurn = false;  // request: apply the font and hide what was closed
  static inline int Font_Num = 0;     // 0 simplified glyphs, 1 traditional

  // Colour tags: each colours the rest of a label's text.
  static inline const std::string Color_White = "[FFFFFF]";
  static inline const std::string Color_Black = "[000000]";
  static inline const std::string Color_Red = "[FF0000]";
  static inline const std::string Color_Yellow = "[FFC300]";
  static inline const std::string Color_Green = "[00C944]";
  static inline const std::string Color_Blue = "[00D1EE]";
  static inline const std::string Color_Grey = "[787774]";
  static inline const std::string Color_Purple = "[C200EC]";
  static inline const std::string Color_Orange = "[EC7000]";
  static inline const std::string Color_Yellowish = "[B88B3D]";

  // Buying and selling.
  static inline std::string ItemsName;  // id of the item traded
  static inline int SetNum = 0;         // quantity chosen
  static inline bool Panel_ItemsBuy_on = false;
  static inline int ItemsBuy_Price = 0;  // of the whole quantity
  static inline bool Panel_ItemsSale_on = false;
  static inline int ItemsSale_Price = 0;

  // Confirmations.
  static inline bool Panel_3Jqv_OutDream_on = false;
  static inline bool Panel_3Jqv_DeleteAll_on = false;
  static inline bool Panel_3Jqv_SkillReTurn_on = false;
  static inline bool Panel_3Jqv_FixedPointFax_on = false;
  static inline bool Panel_3Jqv_RemoveWeapon_on = false;
  static inline bool Panel_3Jqv_TankUseData_on = false;

  // The companion picker.
  static inline bool Panel_3Jqv_SelectApc_on = false;
  static inline int SelectApc_TagID = 0;  // 0 the controlled body, 1 to 3 the team slots
  static inline std::string SelectApc_UseItemsID;
  static inline int SelectApc_UseItemsType = 0;  // 1 armour for machines, 2 health for the living
  static inline std::array<Ref<Object>, 5> SelectApc_obj;

  // The view of a part that the player owns.
  static inline bool Panel_3Jqv_WeaponView_on = false;
  static inline bool Panel_3Jqv_WeaponView_ReTurn = false;  // request: fill it again
  static inline std::string TankWeaponListID;               // key prefix of the part shown
  static inline std::string TankWeaponListType;             // its kind: "Zhupao", "Cpu", ...
  static inline int Weapon_Pos = 0;                         // slot chosen for it; 999 is none
  static inline int Weapon_SetPos = 0;                      // mount position chosen for it
  static inline int Panel_3jqv_SetChassis_TabNum = 0;       // 0 special shell, 1 auxiliary device

  // The view of a catalogue entry.
  static inline bool Panel_3Jqv_ViewTip_on = false;
  static inline std::string ViewTipID;    // an item or a part model
  static inline std::string ViewTipType;  // contains a part kind, or "Items"

  static inline bool Panel_3Jqv_Dps_on = false;  // damage statistics

  // A shopkeeper's goods; an empty name is no row.
  static inline bool Panel_3Jqv_ShopMan_on = false;
  static inline int ShopMan_Type = 0;
  static inline std::array<std::string, 10> ShopMan_ItemsName;
  static inline std::array<int, 10> ShopMan_ItemsValue{};
  static inline std::array<std::string, 10> ShopMan_NeedItemsName;  // an item id or "Gold"
  static inline std::array<int, 10> ShopMan_NeedItemsValue{};

  // A rental clerk's vehicles, and where the rented one is put.
  static inline bool Panel_3Jqv_ShopMan_Rent_on = false;
  static inline int ShopMan_Rent_Type = 0;            // 1 tanks, otherwise ships
  static inline std::array<int, 5> ShopMan_RentID{};  // 0 is no row
  static inline std::string ShopMan_Rent_TagSceneID;
  static inline std::string ShopMan_Rent_TownName;
  static inline float ShopMan_Rent_Pos_x = 0;
  static inline float ShopMan_Rent_Pos_y = 0;
  static inline float ShopMan_Rent_Rot_z = 0;
  static inline float ShopMan_Rent_Coordinates_X = 0;
  static inline float ShopMan_Rent_Coordinates_Y = 0;

  // Popups of the settings page.
  static inline bool Panel_3Jqv_ShopAds_on = false;
  static inline int Panel_3Jqv_ShopAds_TabNum = 0;
  static inline bool Panel_3jqv_SaveData_on = false;
  static inline bool Panel_3jqv_SaveDataCopyBuffer_on = false;
  static inline bool Panel_3jqv_Contribution_on = false;
  static inline bool Panel_SetVolume_on = false;

  // Panels of the devices that stand in the world.
  static inline Ref<Object> Scene_Device_obj;
  static inline bool Scene_Device_on = false;
  static inline std::string Scene_Device_Tip;      // what the device is
  static inline std::string Scene_Device_NeedTip;  // what it asks for
  static inline int Scene_Device_Type = 0;         // 1 switches, 2 a code
  static inline bool Scene_Device_HumanTransfer_on = false;
  static inline bool Scene_Device_Lift_on = false;
  static inline bool Scene_Device_Colosseum_on = false;

  // The lenses of the hunter's fifth weapon.
  static inline bool Panel_HumanWeapon5_Set_on = false;
  static inline bool Panel_HumanWeapon5_Set_ReTurn = false;  // request: list the lenses again
  static inline int Panel_HumanWeapon5_Set_tabNum = 0;       // lens position, 1 to 5

  // Paged notes and the general tip.
  static inline bool Panel_3Jqv_NoteTip_on = false;
  static inline std::vector<std::string> Panel_3Jqv_NoteTip_text;
  static inline int Panel_3Jqv_NoteTip_num = 0;  // page shown, from 0
  static inline bool Panel_3Jqv_Tip_on = false;
  static inline std::string Panel_3Jqv_Tip_text;

  static inline bool SetDevice_on = false;  // a device, shopkeeper or lens panel is open
  static inline int Panel_DepthMax = 0;     // depth of the topmost panel that the menu key closes

  // Opens or closes one popup, then has the whole world refresh itself.
  static void OpenOrClose_UI(int Panel_ID, bool Open);
  static void AllClose();
  // Adds a line to the general tip popup. A tip raised before the screen exists waits for it.
  static void Tip(const std::string& text);
  // A tip takes the guns' buttons away, so news from a fight waits for its end.
  static void TipAfterFight(const std::string& text, bool onlyOnce = false);
  // Does this. While somebody still attacks, the tips that it raises wait, too.
  static void tellAfterFight(const std::function<void()>& deed);
  static void NoteTip(const std::vector<std::string>& text);
  static void OpenSelectApc(int TagID, const std::string& UseItemsID, int UseItemsType);
  // Changes a stored volume by so many decibels (0: not at all) and hands it to the mixer.
  static void SetVolume(const std::string& Volume_Name, float Volume_Value);

  void started() override;
  void lateFrame() override;
  void destroyed() override;

 private:
  std::string Volume_ReTurn = "InScene";  // "InUI" while the menu mutes the world
  std::map<int, Ref<Object>> panels;      // by id, each made when it is first opened

  static void showLateTip();
  void refresh();
  void show(const Popup&);
  void muteWorldBehindMenu();
};
