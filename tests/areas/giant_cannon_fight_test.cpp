// The giant cannon as a player meets it, by input alone.
#include "areas/newcomer.h"
#include "support/testing.h"

namespace {

constexpr Vec2 kCannon{0, 10};
constexpr float kSafeRing = 23.6f;  // just off the concrete

TEST(TheGiantCannon, FallsToTheFirstTankIfItLuresTheBeamOntoThePowerUnits) {
  play(R"(protected Name "阿铁"
start world
until area Scene_Start within 10
protected Town_Save_Lado 1
protected Gold 20000
plain Task_Main_ID 24
restart
start world
until area Scene_Lado within 10)");
  Newcomer hunter;
  hunter.arrive("Scene_Lado");
  play("at 0 -13");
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
    std::printf("%s\n", hunter.report(join("unit ", number)).c_str());
    ASSERT_NE(unit.tag(), Tag::Npc) << hunter.report("a power unit stands");
  }
  play(R"(until text "大号的烟花" within 10
expect plain Task_Main_ID == 26
expect plain Boss_Artillery_Kill == 1
expect text "系统修复: 59:")");
  ADD_FAILURE();
}

}  // namespace
