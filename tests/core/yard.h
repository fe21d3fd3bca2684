#pragma once
// The real world scene, in empty test country.
#include "core/Game.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "support/testing.h"

// True when `holds` came true within so many seconds.
template <class Condition>
bool runUntil(Condition holds, float seconds = 10) {
  for (int frame = 0; frame < int(seconds * 60) && !holds(); ++frame) runFrames(1);
  return holds();
}

inline bool standsIn(const std::string& area) {
  return Game::Scene_TagObj && Game::Scene_TagObj->name == area && !Game::InTown && !UI_fire::ToNextScene_heidi_on;
}

// Until the cover is down, the tank has stopped rolling and the gates are awake.
inline void startInYard() {
  secure().setInt("Town_Save_Lado", 1);
  plain().setInt("Task_Main_ID", 9999);
  plain().setText("TagScene_ID_Tank", "Scene_TestYard");
  plain().setText("TagOutDian_ID_Tank", "OutDian_Test");
  play("start world");
  ASSERT_TRUE(runUntil([] { return standsIn("Scene_TestYard"); }));
  UI_All::AllClose();  // a tank without parts was given some
  runSeconds(2);
}

inline bool shows(const std::string& text) { return runScript("expect text \"" + text + "\"").empty(); }
