#pragma once
#include "areas/objects/Scene_JopUse_obj.h"
#include "core/yard.h"
#include "dialogue/UI_NpcSay.h"

// Whoever goes down into the base under the ice. He is only spared the walk from one thing to the next.
struct SealedBaseVisitor {
  static constexpr const char *kQuest = "FeederTask_00034_Save", *kBase = "Scene_BartMilitaryBase";

  static Object& part(const char* path) { return Game::Scene_TagObj->at(path); }
  static int stage() { return plain().getInt(kQuest); }

  static void stand(Vec2 place) { play(join("at ", place.x, ' ', place.y)); }

  static void read() {
    for (int line = 0; line < 12 && UI_NpcSay::NpcSay_on; ++line) play("wait 0.7\nkey Space\nwait 0.1");
  }

  static void leave(Vec2 from, int course, const std::string& area) {
    read();
    stand(from);
    play(join("stick ", course, " 1\nuntil area ", area, " within 10\nstick off\nwait 3"));
  }

  static void ride(Vec2 from, const std::string& lift, const std::string& floor, const std::string& area) {
    leave(from, 0, kBase + lift);
    play(join("press \"", floor, "\"\nwait 4\npress \"离开电梯\"\nuntil area ", kBase, area, " within 10\nwait 3"));
  }

  static void use(Vec2 thing) {
    read();
    stand(thing - Vec2{0, 1.5f});
    play("stick 0 0.1\nwait 0.3\nstick off\nwait 0.2\nkey E\nwait 0.3");
  }

  // Whoever is to do it may be busy with the guards at first.
  static void mend(const char* machine) {
    const Ref<Scene_JopUse_obj> repair = part(machine).get<Scene_JopUse_obj>();
    for (int attempt = 0; attempt < 8 && !repair->Finish; ++attempt) {
      Game::OtherPosReTurn(part(machine).place() - Vec2{0, 1.5f});
      use(part(machine).place());
      play("wait 0.5\nkey Space\nwait 0.8\nkey Space\nwait 1");
      if (runScript("press \"好的\"").empty()) runUntil([&] { return repair->Finish || !repair->Using; }, 60);
      read();
    }
    ASSERT_TRUE(repair->Finish) << machine;
  }

  // So many switches of a panel, from the top.
  static void switchOn(Vec2 panel, int switches) {
    play("wait 1.1");
    use(panel);
    play("until text \"是否进入操作？\" within 2\npress \"是的\"\nuntil text \"已启动\" within 2\nwait 0.5");
    for (int row = 0; row < switches; ++row) play(join("tap 970 ", 219 + 94 * row, "\nwait 0.3"));
    play("key Escape\nwait 1");
    read();
  }
};
