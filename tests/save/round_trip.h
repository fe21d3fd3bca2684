#pragma once
// Proof that a state of the game travels:
//   carrySave([] { startInYard(); boardTheShip(); });
//   play("expect body Ship");
#include <sys/wait.h>
#include <unistd.h>

#include "core/Game.h"
#include "core/Locations.h"
#include "engine/loop.h"
#include "engine/platform.h"
#include "save/Game_Save.h"
#include "save/Value.h"
#include "support/testing.h"

// Runs as another program would: no static of it is left afterwards. Before anything else has been played.
inline void onAnotherDevice(const std::function<void()>& story) {
  std::fflush(nullptr);
  const pid_t device = fork();
  if (device == 0) {
    try {
      story();
    } catch (const std::exception& error) {
      ADD_FAILURE() << error.what();
    }
    std::fflush(nullptr);
    _exit(testing::Test::HasFailure() || loop::faultCount() > 0);
  }
  int status = 1;
  waitpid(device, &status, 0);
  if (status != 0) throw std::runtime_error("the game on the other device has failed");
}

// On the title, with a record that has passed: confirms it, and compares the stores with the export file.
inline void confirmImport() {
  play("wait 0.5\npress \"确定读取\"\nuntil text \"成功读取\" within 2");
  const Value sent = Value::fromJson(Game_Save::Decrypt(platform::readFile(Game_Save::JsonPath()).value())).value();
  secure().setText("AppVersionID", sent.App_Version());
  EXPECT_TRUE(Value::fromStores() == sent) << "the imported game is not the exported one";
}

// Imports the export on a fresh title, and starts the world. The test goes on with the same body in the area that was
// stored for it.
inline void importFromTheTitle() {
  play("start\npress \"导入存档\"\nwait 0.5\npress \"搜索存档\"\nuntil text \"游戏时间\" within 1");
  confirmImport();

  const int body = plain().getInt("User_Num");
  const std::string area = Location::stored(locationNameOf(body), Location::home()).area;
  play("start world");
  for (int frame = 0; frame < 6000 && !Game::Scene_TagObj; ++frame) runFrames(1);
  play("wait 2\nexpect no text \"位置丢失\"");
  EXPECT_TRUE(Game::Scene_TagObj);
  EXPECT_EQ(Game::TagScene_ID, area);
  EXPECT_EQ(Game::User_Num, body);
}

// Plays `story` on another device and exports there; the test goes on with that game.
inline void carrySave(const std::function<void()>& story) {
  onAnotherDevice([&] {
    secure().setText("Name", "阿铁");
    story();
    secure().add("Game_timer", 1);
    EXPECT_EQ(Value::fromStores().flaw(), "") << "the game has stored what its import refuses";
    Game_Save::SaveJsonData();
  });
  importFromTheTitle();
}
