#pragma once

#include <string>

#include "engine/engine.h"
#include "items/TankParts.h"

// The storage of tank parts: six lists of slots, and what is mounted from them.
// `Type` is a kind word, `WeaponID` a model id and `WeaponList` an instance key (TankParts.h).
class Game_TankWeapon : public Component {
 public:
  static constexpr int ListMax = 48;  // slots of each kind

  // What the last CheckTypeFull of that kind found.
  static inline bool WeaponList_ZhupaoIsFull = true;
  static inline bool WeaponList_FupaoIsFull = true;
  static inline bool WeaponList_SeIsFull = true;
  static inline bool WeaponList_CpuIsFull = true;
  static inline bool WeaponList_PowerIsFull = true;
  static inline bool WeaponList_ChassisIsFull = true;

  // Refreshes and returns the kind's flag; with `Tip` a full storage is announced.
  static bool CheckTypeFull(const std::string& Type, bool Tip);

  // A drop of model Type + ID, `Rate` percent likely; otherwise `GetItems` materials.
  static void GetWeapon(const std::string& Type, int ID, int GetItems, int Rate, int SkinID);

  // Stores a new instance. False, and nothing happens, when there is no room: the caller then
  // keeps the reward or gives something else.
  static bool GetTagWeapon(const std::string& WeaponID, int SkinID);

  // For a gift that cannot wait: with a full storage it comes dismantled, as materials.
  static void giveOrDismantle(const std::string& WeaponID);

  static void TankWeapon_Buy(const std::string& WeaponID);
  static void Get_Need(const std::string& Type, int Num);  // gives materials of the kind

  // Mounts a part; a weapon on mount `Pos` in layout `SetPos`. It stays on any other mount that holds it.
  static void UseWeapon(const std::string& WeaponList, int Pos, int SetPos);
  static void RelieveWeapon(const std::string& WeaponList, bool Tip);  // off every weapon mount
  static void RelieveWeaponPos(int Pos);                               // empties one mount
  static void RemoveWeaponList(const std::string& WeaponList);         // dismantles it
  static void SetChassis(int Pos, int Type);                           // changes one digit of the chassis' mount code

  // For a tank that lacks a control system, engine or chassis: mounts the first one in storage,
  // or puts a starter model there to be found the next time. It waits until the world controller
  // has run, which hands out the kit of a new game.
  static void findReplacement(parts::Kind kind);
};
