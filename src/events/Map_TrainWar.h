#pragma once

#include <string>
#include <vector>

#include "engine/draw/world_text.h"
#include "engine/engine.h"
#include "units/Battery.h"

// A defence gun of the siege. Its health is how far its repair has come: once whole it fires until it is destroyed.
class Map_TrainWar_Paotai : public Component {
 public:
  Ref<Object> Paotai_rot;  // the part that turns
  Battery guns;
  Ref<WorldText> Paotai_Text;
  bool On = false;  // it works

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void lateFrame() override;

  void reset(bool isWhole);
  void repair();                 // a second's work
  std::string progress() const;  // "42.17%"

 private:
  void showState();
  void fight();
};

// The siege of the train centre. Whoever comes out to the line from the station while the raiders are not licking their
// wounds is shut in with them, until the land ship behind their last wave has fallen.
class Map_TrainWar : public Component {
 public:
  struct Squad {
    int slot = 0, count = 0;
    void fields(Fields& f);
  };
  struct Wave {
    float delay = 0;
    std::vector<Squad> squads;
    int boss = 0;  // its slot; such a wave comes unannounced
    void fields(Fields& f);
  };

  static inline bool Finish = false;  // request: the land ship has fallen

  std::vector<Wave> waves;
  Ref<Object> WarNpc_csys;                            // where they come from
  Ref<Map_TrainWar_Paotai> Paotai1_obj, Paotai2_obj;  // left and right
  std::vector<Ref<Object>> door_obj, door_close;      // the passages, and what bars them

  bool On = false;
  int WarNpc_TeamNum = 0;  // the wave that is awaited or arriving
  bool WarNpc_On = false;  // it is arriving

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void started() override;
  void step() override;
  void lateFrame() override;

 private:
  void ReTurn();
  void repairGuns();
  void await(const Wave& wave);
  void sendNext(const Wave& wave);
  void win();

  float timer = 0;  // toward the next repair
  float toPlayer_V3 = 0;
  float WarNpc_Timer = 0, WarNpc_Cd = 0;
  int WarNpc_TeamTemp = 0;  // rows of this wave that have come
  float Tip_NpcOver_timer = 0;
};
