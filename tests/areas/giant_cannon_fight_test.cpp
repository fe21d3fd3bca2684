// The giant cannon as a player meets it, by input alone.
#include <algorithm>

#include "areas/newcomer.h"
#include "support/testing.h"

namespace {

constexpr Vec2 kCannon{0, 10};
constexpr float kSafeRing = 23.6f;  // just off the concrete

TEST(TheGiantCannon, FallsToTheFirstTankIfItLuresTheBeamOntoThePowerUnits) {
  Newcomer hunter;
  hunter.beginNewGame(1);
  play(R"(protected Gold 20000
plain Task_Main_ID 24
travel Scene_Lado OutDian_Scene_Lado_To_Out)");
  hunter.wait(4);
  hunter.shop({{0, -9}});
  play(R"(travel Scene_Artillery1F OutDian_Scene_MacaVillage_To_Artillery1F
until text "又是一门巨型炮" within 5
expect plain Task_Main_ID == 25)");

  hunter.drive({{0, -26}, kCannon + Vec2{0, -kSafeRing}});
  const Object& cannon = **std::ranges::find(rootObjects(), "Npc_Boss_Artillery", &Object::name);
  for (int number = 1; number <= 6 && hunter.stage() == 25; ++number) {
    const Object& unit = cannon.at(join("Power", number));
    const Vec2 behind = normalized(unit.place() - kCannon) * kSafeRing;
    for (const float before : {30.f, 15.f, 0.f}) hunter.drive({kCannon + rotated(behind, before)}, 26);
    for (int second = 0; second < 60 && unit.tag() == Tag::Npc; ++second) {
      if (!hunter.tank().Fire_Weapon_on[0]) play("key J");
      hunter.wait(1);
    }
    ASSERT_NE(unit.tag(), Tag::Npc) << hunter.report("a power unit stands");
  }
  play(R"(until text "大号的烟花" within 10
expect plain Task_Main_ID == 26
expect plain Boss_Artillery_Kill == 1)");
}

}  // namespace
