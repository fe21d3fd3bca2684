#pragma once

// Small behaviours that decide how long an object stays in the world, and what it leaves behind.

#include <string>
#include <vector>

#include "engine/engine.h"

// Belongs to the area it was made in and goes with it. On an area's root this is what unloads the area.
class DestroyByInTown : public Component {
 public:
  enum Kind { kPlain = 0, kDebris = 1, kRaceOnly = 2, kWaterOnly = 3 };

  int Num = kPlain;
  bool IsGC_on = true;             // debris: goes at a clean-up and when the frame rate is poor
  bool DestroyByScene_ID = false;  // goes as soon as another area is asked for, and only then
  int Roll = 0;                    // appears once in so many times; 0 always
  bool IsInGameRoll = false;       // appears only when the night's number lies between these
  int Game_Roll_min = 0, Game_Roll_max = 0;
  Ref<Object> StartTag_obj;  // goes when this has gone

  bool hasSeenChange() const { return IsInTown; }  // it goes as soon as that has settled

  void fields(Fields& f) override;
  void started() override;
  void lateFrame() override;
  void contactBegin(const Contact& other) override;

 private:
  bool isSweptAway() const;
  bool hasOutlivedItsPlace() const;

  float timer_cd = 1;  // toward the next check; the first comes at once
  Ref<Object> NowScene_obj;
  std::string NowScene_ID;
  bool StartTag_on = false;
  bool IsInTown = false;  // it has seen a scene change begin
};

// Goes after `timer` seconds; with Num 0 also at a scene change.
class DestroyTimer : public Component {
 public:
  float timer = 0;
  int Num = 0;

  void fields(Fields& f) override;
  void started() override;
  void frame() override;

 private:
  float timer_cd = 1;
};

// Makes Add_obj at once and goes after `timer` seconds.
class DestroyAdd : public Component {
 public:
  float timer = 0;
  Ref<Object> Add_obj;
  bool Rot_ByAdd_obj = false;  // the copy is turned like its template

  void fields(Fields& f) override;
  void started() override;
  void frame() override;
};

// Turns into Add_obj after `timer` seconds.
class DestroyAdd2 : public Component {
 public:
  int Rot_By = 0;        // 1: the copy is turned at random
  bool IsParent = true;  // the copy takes its place below its parent
  float timer = 0;
  bool IsRollTimer = false;  // after one to nine tenths of that time
  float on = 0;              // s lived
  Ref<Object> Add_obj, Add_TagObj;
  bool IsDestroyByOnDisable = false;

  void fields(Fields& f) override;
  void started() override;
  void frame() override;
  void lateFrame() override;
  void disabled() override;

 private:
  void makeCopy();

  float Rot_temp = 0;
};

// A patch that wears out: after so many visits and so many seconds of being stood on.
class DestroyByStay : public Component {
 public:
  Ref<Object> User_obj;      // its owner never counts
  std::string Tag_UserType;  // who does: "Apc", "Npc" or "All"
  int Stay_value = 0;        // visits left
  bool reduce_ByExit = false;
  float Stay_timer = 0;  // s left
  Ref<Object> Add_obj;   // what it leaves behind
  float DestroyTimer = 0;
  bool IsStay = false;
  bool IsDestroy = false;

  void fields(Fields& f) override;
  void step() override;
  void lateFrame() override;
  void contactBegin(const Contact& other) override;
  void contactStay(const Contact& other) override;
  void contactEnd(const Contact& other) override;

 private:
  bool counts(const Object& visitor) const;

  std::vector<Ref<Object>> TagValue;  // the visitors inside
};

// Swallows every copy of TagObj that touches it; with Type 1 light loose scenery too.
class Auto_Destroy : public Component {
 public:
  Ref<Object> TagObj;
  int Type = 0;
  Ref<Object> Effect_obj;
  int Destroy_value = 0;  // how many so far

  void fields(Fields& f) override;
  void started() override { Destroy_value = 0; }
  void contactStay(const Contact& other) override;
};

// Makes a copy of TagObj again and again.
class Auto_Instantiate : public Component {
 public:
  Ref<Object> TagObj;
  float Instantiate_timer = 0;       // s between two
  float Instantiate_DelayTimer = 0;  // s before it begins
  int Instantiate_value = 0;         // how many so far
  bool On = false;
  float timer = 0;

  void fields(Fields& f) override;
  void started() override { Instantiate_value = 0; }
  void step() override;
};

// Exists only by day, or only by night; it waits for the end of a fight to go.
class InNight_Scene : public Component {
 public:
  bool Destroy_ByInNight = false;

  void fields(Fields& f) override;
  void started() override;
  void lateFrame() override;
};
