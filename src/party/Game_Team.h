#pragma once

#include <array>
#include <string>

#include "engine/engine.h"

// The roster of every named character, and the hunter's team. Nobody can be hired yet: the slots stay empty and the
// orders to the team find no one to obey them.
class Game_Team : public Component {
 public:
  static constexpr int ListMax = 300;  // rows of the roster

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
  static inline std::array<int, 4> Apc_TankSize{};       // body size of each slot's vehicle
  static inline int Apc_ComeBack_Max = 0;                // companions travelling with the player
  static inline Vec2 Apc_ComeBack_V3{9999999, 9999999};  // where the team gathers; the null place: nowhere
  static inline Ref<Object> SetMovePos_obj;              // the companion chosen for a move order
  static inline Ref<Object> Apc_SlaveGirl;               // the two followers' bodies
  static inline Ref<Object> Apc_SlaveBoy;
  static inline std::array<std::string, ListMax> Email_List;  // roster ids of the mail contacts
  static inline int Email_ListMax = 0;

  // Writes the roster with everybody's true name.
  static void GetTeamApc_View();
  // The player has met the character of this roster row.
  static void IsKnow(int ID);
  // The roster row with this id, or -1.
  static int rowOf(const std::string& id);

  static void GetApc(const std::string& /*Name*/, bool /*IsNear*/) {}
  static void RelieveApc(const std::string& /*Name*/, bool /*ComeBack*/) {}
  static void TankOffApc(const std::string& /*Name*/) {}
  static void TankOffApcInFire(const std::string& /*Name*/, Vec2 /*Pos*/) {}
  static void GetTankSize() {}
  static void TeamHpUp(float /*RateValue*/) {}
  static void Feel(const std::string& /*Name*/, int /*Value*/) {}

  // Hides the names of those the player has not met.
  void ReadApcName();

  void created() override;
  void lateFrame() override;
};
