#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/engine.h"

// The roster of every named character, and the hunter's team of up to three. The team is its keys in the plain store:
// orders write them, and the next frame makes the bodies anew from them.
class Game_Team : public Component {
 public:
  static constexpr int ListMax = 300;  // rows of the roster
  static constexpr int kMostMembers = 3;
  static constexpr int kFullHealth = 99'999'999;  // a body cuts it down to its maximum

  // One of the eight who can be hired, as data/tables/companions.yaml has him.
  struct Hunter {
    // He leaves when good and evil, give or take a roll in [from, below), is under `least` or over `most`.
    struct Conscience {
      int least = 0, from = 0, below = 0, most = kMostCount;  // a good deed may pass 100 for a while
      void fields(Fields& f);
    };

    std::string id, name;
    std::string Team_Apc_obj, Team_ApcTank_obj;  // templates
    std::string unlockedBy;                      // a key
    int unlockedAt = 1, feel = 0;
    Conscience conscience;
    std::string gift, farewell;
    Color colour;  // behind his portrait when he uses his team skill

    void fields(Fields& f);
  };

  static inline std::array<std::string, ListMax> Team_ApcID;         // stem of the character's keys
  static inline std::array<std::string, ListMax> Team_ApcName;       // "？？？" until the character is met
  static inline std::array<std::string, ListMax> Team_ApcFirstName;  // family name
  static inline std::array<std::string, ListMax> Team_ApcIconName;   // portrait; "Npc_0" is the blank one
  static inline std::array<int, ListMax> Team_ApcSex{};              // 0 none, 1 male, 2 female
  static inline std::array<std::string, ListMax> Team_ApcJob;
  static inline std::array<std::string, ListMax> Team_ApcTitle;
  static inline std::array<int, ListMax> Team_ApcIsKnow{};  // 1: met since the program started

  static inline bool ReTurn = true;                      // request: rebuild the team
  static inline std::array<Ref<Object>, 4> Apc;          // slots 1 to 3 hold the companions' bodies
  static inline std::array<int, 4> Apc_TankSize{};       // body size of each slot's vehicle; 999: none
  static inline int Apc_ComeBack_Max = 0;                // how many are hired
  static inline Vec2 Apc_ComeBack_V3{9999999, 9999999};  // where the team gathers; the null place: nowhere
  static inline std::string Apc_ComeBack_Name;           // id of the member just hired, until he has arrived
  static inline bool Apc_ComeBack_Name_IsNear = false;   // beside the player, not at the area's entrance
  static inline float ReTurnCD = 0;                      // s since the portraits were drawn; 1 has them drawn at once
  static inline int SkillUse_ID = 0;                     // request: show the cut-in of this roster row
  static inline Ref<Object> SetMovePos_obj;              // the companion chosen for a move order
  static inline Ref<Object> Apc_SlaveGirl;               // the two followers' bodies
  static inline Ref<Object> Apc_SlaveBoy;
  static inline std::array<Ref<Object>, ListMax> Static_Team_Apc_obj, Static_Team_ApcTank_obj;  // both bodies, by row
  static inline std::array<std::string, ListMax> Email_List;  // roster ids of the mail contacts
  static inline int Email_ListMax = 0;

  // Writes the roster with everybody's true name.
  static void GetTeamApc_View();
  // The player has met the character of this roster row.
  static void IsKnow(int ID);
  // The roster row with this id, or -1.
  static int rowOf(const std::string& id);

  // Hides the names of those the player has not met, and shows all others.
  static void ReadApcName();

  static const std::vector<Hunter>& hunters();
  static const Hunter* hunter(const std::string& id);
  static std::string key(const std::string& id, const char* what) { return join("Apc_", id, "_", what); }
  static bool isHired(const std::string& id) { return plain().getInt(key(id, "on")) == 1; }
  static int slotOf(int row);  // 0: not in the team

  // Game_Team_Orders.cpp. A Name is a roster id.
  // No when the team is full, he is in it already, or the player is inside a ship.
  static bool GetApc(const std::string& Name, bool IsNear);
  static void RelieveApc(const std::string& Name, bool ComeBack);  // or "All"; not inside a ship
  static void dismiss(const std::string& Name);                    // anywhere
  static void TankOffApc(const std::string& Name);                 // or "AllUp", "AllDown"
  static void TankOffApcInFire(const std::string& Name, Vec2 Pos);
  static void TankOver(const std::string& Name, Vec2 Pos);
  static void SetTeam(Object& Obj, bool ComeBack);
  static void GetTankSize();
  static void Feel(const std::string& Name, int Value);  // or "Verdict" for Luka, "Grey" for all eight
  static void TeamHpUp(float RateValue);
  static void SetTeam_IsImmune_Hit(bool on);
  static void Set_SlaveName(const std::string& ID, int Sex);
  static void Get_Slave();

  // Game_Team_Upkeep.cpp
  void created() override;
  void lateFrame() override;

 private:
  static void countMembers();
  static void gatherAtPlayer();
  static void changeForm(const std::string& Name, bool onFoot, Vec2 Pos);

  static void returnToVehicles();
  static void rebuild();
  static void makeBodies(int row, const Hunter& hunter);
  static void unlockHunters();
  static void placeTeam();
  static void placeNewcomer();
  void callSkillByItself();
  void checkFeelings();

  float Auto_Skill_timer = 0, FeelCheck_Timer = 0, ReTurnApcHave_Timer = 0;
};
