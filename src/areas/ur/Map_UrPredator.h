#pragma once

#include <vector>

#include "engine/engine.h"

class RoleAttributes;

// A part of the raiders' castle. Its soldiers take whoever comes on foot for one of theirs, until the alarm goes off.
// Then more and more of them come out of their quarters, and a war ship may put into the harbour. Only the power source
// below ground can silence the alarm, for two hours.
class Map_UrPredator : public Component {
 public:
  enum Role : int { Grounds = 1, Hall, PowerFloor };

  static inline bool IsFind = false;       // the alarm has been raised
  static inline bool WarShip_on = false;   // since then the war ship has been called
  static inline bool WarShip_Out = false;  // and driven off

  int Num = Grounds;                  // a Role
  Ref<Object> Tip_obj;                // the siren
  std::vector<Ref<Object>> Npc_Csys;  // the doors of the soldiers' quarters
  int Npc_objMax = 12;                // how many of them are out at a time

  // The harbour's. Its two routes have as many waypoints.
  Ref<Object> WarShip_obj;
  Ref<Object> WarShip_obj_hp;  // the part of it that can be hit
  std::vector<Ref<Object>> WarShip_obj_ComeMovedian, WarShip_obj_OutMovedian;

  // The power floor's.
  Ref<Object> Power_obj;
  Ref<Object> Baozha_obj;  // what bursts out of it

  static bool isShutDown();

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void started() override;
  void lateFrame() override;

 private:
  float ReTurnCD = 999;              // toward the next look round; the first comes at once
  std::vector<Ref<Object>> Npc_obj;  // the soldiers who came
  float Power_CallTimer = 0;
  float Power_CallTimerRange = 10;
  float Baozha_timer = 0, Baozha_cd = 0;

  void Find();
  void lookForMachines();
  void lookForBrawl();
  void reinforce();
  const Object& nextDoor() const;

  void findShip();
  void steerShip(const std::vector<Ref<Object>>& route, bool stays);
  void workShip();
  bool isHarbourFree() const;
  void drivenOff(RoleAttributes& ship);

  void workPower();
  void shutDown();
  void explode();
  void callForHelp();
};
