#pragma once

#include <string>

#include "engine/engine.h"

namespace script {
struct SideQuest;
}

// The quest log. It keeps nothing itself: on request it reads every quest's stored stage, moves the main quest on when
// its goal is reached, and offers titles and tips to the task list. The quests are told in data/dialogue/quests.yaml.
class FeederTask_all : public Component {
 public:
  static inline bool ReTurn = true;  // request: evaluate on the next frame

  static constexpr int Finished = 9999;  // this stage and all above it
  static constexpr const char* MainKey = "Task_Main_ID";
  // The key of a side quest's stage, "FeederTask_00007_Save" for quest 7.
  static std::string sideKey(int quest);

  // A finished step is heard at once. Its tip takes the guns' buttons away, so it waits for the fight's end.
  static void announceDone();

  // The nightly roll: moves on the side quests that wait for a night to pass.
  static void Temp_Value();

  // One evaluation of all quests.
  void ReTurnView();

  void lateFrame() override;

 private:
  std::string Task_name;      // of the quest being evaluated: its title,
  std::string Task_tip;       // its tip,
  std::string Task_SaveName;  // the key of its stage,
  int Task_ID = 0;            // its number (0: the main quest)
  int Task_value = 0;         // and its stage

  bool takeUp(int quest);
  void viewMainQuest();
  void viewSideQuest(const script::SideQuest& texts);
  void showTip() const;
};
