#pragma once

#include <string>

#include "engine/engine.h"

// Brings somebody on stage when a quest reaches a stage, once a visit. What happens then is case `Num` of
// data/tables/appearances.yaml.
class Map_Apc_Open : public Component {
 public:
  static inline bool ReTurn = false;  // request, served by the first of them: read the stage now

  std::string FeederTask_Save;  // the key it watches
  int Tag_TaskNum = 0;          // and the stage it waits for
  float Delay_timer = 0;        // s to wait at that stage
  int lastStage = 0;            // it answers the later stages up to this one too
  float within = INFINITY;      // the wait runs only while the player is so near,
  bool patient = false;         // and nobody is talking
  int Num = 0;
  Ref<Object> Apc_obj;  // hidden until then
  int Npc_InstantiateID = 0;
  Vec2 Npc_InstantiateCsys;
  bool Npc_InstantiateCsys_ByPlayer = false;
  bool on = false;  // it is spent

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void started() override;
  void lateFrame() override;

 private:
  struct Case;

  float timer = 1;
  int FeederTask_Num = 0;  // the stage, and the player's distance, as last read
  float toPlayer_V3 = 0;

  void run(const Case& chosen) const;
};

// The arrival that a file names, by its id or by its template; empty for none.
std::string arrivalNamed(const std::string& TagOutDian_ID, const Ref<Object>& TagOutDian_obj);
