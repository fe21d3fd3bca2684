#include "areas/objects/Apc_NpcMove.h"

#include "areas/objects/Map_Apc_Open.h"
#include "combat/Effects.h"
#include "core/Game.h"
#include "core/Pacing.h"
#include "core/view/MainCamera.h"

COMPONENT(Apc_NpcMove);

void Apc_NpcMove::fields(Fields& f) {
  f("minTask_Num", minTask_Num);
  f("maxTask_Num", maxTask_Num);
  f("Move_dian", Move_dian);
  f("Speed", Speed);
  f("RotSpeed", RotSpeed);
  f("Effect_track", Effect_track);
  f("TagOutDian_ID", TagOutDian_ID);
  f("TagOutDian_obj", TagOutDian_obj);
  f("SetActiveFalse_ByTagObj", SetActiveFalse_ByTagObj);
  f("No_SetActiveFalse", No_SetActiveFalse);
  f("IsLoop", IsLoop);
  f("IsToMax", IsToMax);
  f("Camera_LookByToMax", Camera_LookByToMax);
  f("FeederTask_Save", FeederTask_Save);
  f("FeederTask_Save_Num", FeederTask_Save_Num);
}

void Apc_NpcMove::validate(Problems& problems) {
  problems.require(minTask_Num <= maxTask_Num, "minTask_Num lies beyond maxTask_Num");
  for (const Ref<Object>& point : Move_dian)
    problems.require(point && point->findAbove<Apc_NpcMove>() != this,
                     "a waypoint is missing, or moves with the walker");
}

void Apc_NpcMove::started() {
  Start_v3 = object().place();
  if (Speed == 0) Speed = 1.2f;
  if (RotSpeed == 0) RotSpeed = 300;
  TagOutDian_ID = arrivalNamed(TagOutDian_ID, TagOutDian_obj);
}

// Each step sees what those before it did: one who jumps to the end goes only in the next frame.
void Apc_NpcMove::lateFrame() {
  if (Game::ActionStop) return;
  Object& self = object();
  if (hasPassed(ReTurn_CD, 1)) TagID = plain().getInt("Task_Main_ID");

  const bool otherArrival = !TagOutDian_ID.empty() && TagOutDian_ID != Game::TagOutDian_ID;
  if ((TagID > maxTask_Num || temp >= max() || otherArrival) && !No_SetActiveFalse && !IsLoop) finish();
  if (SetActiveFalse_ByTagObj && SetActiveFalse_ByTagObj->isActive()) self.activate(false);

  if (!on && TagID < minTask_Num && temp < max()) self.place(Game::Null_V3);
  if (!on && TagID >= minTask_Num && TagID <= maxTask_Num && temp <= max()) {
    on = true;
    self.place(Start_v3);
  }
  if (IsToMax && !Move_dian.empty()) {
    self.pose(Move_dian.back()->place(), Move_dian.back()->angle());
    temp = max();
  }
  if (IsLoop && temp >= max()) temp = 0;

  const bool walks = on && temp < max();
  if (walks) walkOn();
  if (auto* legs = self.find<Animator>()) legs->play(walks ? "Run" : "Wait");
}

void Apc_NpcMove::finish() {
  if (Camera_LookByToMax) MainCamera::LookAtTag(object().place());
  if (!FeederTask_Save.empty() && FeederTask_Save_Num != 0) plain().setInt(FeederTask_Save, FeederTask_Save_Num);
  object().activate(false);
}

void Apc_NpcMove::walkOn() {
  Object& self = object();
  const Vec2 Move_v3 = Move_dian[temp]->place();
  if (distance(self.place(), Move_v3) <= 0.6f) {
    ++temp;
    return;
  }
  self.angle(turnToward(self.angle(), heading(self.place(), Move_v3, self.angle()), RotSpeed * frameTime()));
  self.move(self.up() * (Speed * frameTime()));
  if (Effect_track && hasPassed(Track_timer, 0.1472f)) spawnAt(Effect_track, self);
}
