#pragma once

#include <string>

#include "engine/engine.h"

// Work that only a companion of one trade can do. The player talks to the spot, the companion offers his help, and
// stands there until it is done. An area's script reads `Finish`, and sets it for work done on an earlier visit.
class Scene_JopUse_obj : public Component {
 public:
  static inline bool Using = false;  // the work last ordered is under way

  // For the conversation, about the spot that the player has turned to.
  static inline std::string User_Tip;
  static inline std::string User_name, User_icon, User_say;  // who could do it, and his answer; no name: nobody
  static inline bool User_IsDistanceOut = false;             // he is too far away to begin

  std::string JobType;
  std::string User_TipText;  // what the player sees there
  float ValueMax = 100;      // one is done every 0.6 to 1 s
  Ref<Object> Tip_obj;       // a marker, gone when it is done,
  Ref<Object> Done_obj;      // and what is there instead

  float Value = 0;
  bool Finish = false;

  static void order();  // the player agrees
  void Out();           // breaks the work off if the worker cannot go on

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void started() override;
  void frame() override;
  void pressed() override { findWorker(); }
  void disabled() override;

 private:
  void findWorker();
  void begin();
  void work();
  void stop(const std::string& outcome);
  void workerSays(const std::string& line) const;
  bool isRepair() const { return JobType == "机械师"; }

  static inline Ref<Scene_JopUse_obj> addressed;

  Ref<Object> User_obj;  // the worker, or who has offered to be
  bool isWorking = false;
  float timer = 0;
  Ref<Object> TipText_obj;
};
