#pragma once
// The same player at the end of the road: a tank of late parts, skills, a full crew, and an open field.
#include "bosses/bounty_hunter.h"
#include "party/Game_Hunter.h"
#include "party/party.h"

class LateHunter : public BountyHunter {
 protected:
  static constexpr Vec2 kField{0, -100};

  void setOut() {
    equip({{"Zhupao", "Zhupao18"}, {"Fupao", "Fupao19"}, {"Se", "Se18"}, {"Power", "Power5"}, {"Chassis", "Chassis6"}},
          8);
    secure().setInt("Items_hp3", 99);
    secure().setInt("Gold", 900'000);
    shop({{0, -9}});
    for (const char* skill : {"TankCrit", "TankCritValue", "TankZhupaoCD", "TankFupaoSpeedUp", "TankSeCD"})
      plain().setInt(join("Skill_", skill, "_Lv"), 3);
    Game_Hunter::ReTurn = true;
    hireByKeys({"Nina", "Kalan", "Leo"});
    play(join("travel Scene_TestYard OutDian_Test\nwait 3\nat ", kField.x, ' ', kField.y));
  }
};
