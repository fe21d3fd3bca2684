// A late tank and its crew against the machines of the sealed base.
#include "bosses/late_hunter.h"
#include "bosses/story/StoryBoss.h"
#include "combat/fields/Bullet_AThood.h"

namespace {

struct BaseFight : testing::Test, LateHunter {
  void SetUp() override {
    setOut();
    plain().setInt("FeederTask_00034_Save", 9);  // the base has power
    play("seed 1");
  }

  static RoleAttributes& vent(const Object& machine, int number) {
    return machine.at(join("Vent", number)).get<RoleAttributes>();
  }

  // He goes round to where the plates are down, and shoots at the vents while they are open.
  static Vec2 toOpening(const Object& machine) {
    const Vec2 away = Game::Player_Pos - machine.place();
    const float place = heading({}, away, 0);
    float way = 360;
    machine.eachBelow<Bullet_AThood>([&](const Bullet_AThood& plate) {
      const float off = std::remainder(heading(machine.place(), plate.object().place(), 0) - place, 360.f);
      if (!plate.object().isActive() && std::abs(off) < std::abs(way)) way = off;
    });
    const Vec2 outward = normalized(away), onward = rotated(outward, way > 0 ? 90 : -90);
    return (std::abs(way) > 15 ? onward : Vec2{}) + outward * (9 - length(away)) * 0.5f;
  }
  Ref<Object> target(const Enemy& boss) const override {
    for (int number = 1; boss.object().child("Vent1") && number <= 4; ++number)
      if (const RoleAttributes& its = vent(boss.object(), number); its.Hp > 0 && !its.IsNeutral) return its.object();
    return boss.object();
  }
};

TEST_F(BaseFight, TheDefenceMachineFalls) {
  play("travel Scene_BartMilitaryBaseB3F OutDian_Scene_BartMilitaryBase_Lift_To_BartMilitaryBaseB3F\nwait 3\nat 0 -2");
  fight("Boss_DefenseDevicePaotai", toOpening);
}

// Four switches of a desk bring it up. At first he drives at it, since no gun aims at what keeps the peace; then he
// circles along the walls.
TEST_F(BaseFight, TheArmourFalls) {
  play("travel Scene_BartMilitaryBaseB8F OutDian_Scene_BartMilitaryBaseB7F_To_BartMilitaryBaseB8F\nwait 3");
  if (UI_All::Panel_3Jqv_Tip_on) play("press \"确定\"\nwait 1");
  play("at 5.6 -16.2\nwait 1\nkey E\nwait 1\npress \"是的\"\nwait 1");
  for (const int y : {217, 310, 402, 498}) play(join("tap 963 ", y, "\nwait 0.3"));
  play("key Escape\nwait 4\nat 0 -5");
  fight("Boss_DefensiveArmor", [](const Object& armour) {
    const auto& its = armour.get<StoryBoss>();
    if (!its.on) return armour.place() - Game::Player_Pos;
    const Vec2 away = Game::Player_Pos - its.Start_v3, outward = normalized(away);
    return rotated(outward, 90) + outward * (13 - length(away)) * 0.5f;
  });
}

}  // namespace
