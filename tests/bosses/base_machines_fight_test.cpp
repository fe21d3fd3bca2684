// A late tank and its crew against the machines of the sealed base.
#include "bosses/late_hunter.h"
#include "bosses/story/StoryBoss.h"
#include "combat/Bullet_AThood.h"

namespace {

struct BaseFight : testing::Test, LateHunter {
  void SetUp() override {
    setOut();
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
  play("spawn 100 0 12");
  fight("Boss_DefenseDevicePaotai", [](const Object& machine) {
    machine.get<StoryBoss>().on = true;  // as its base does while the gate stands open
    return toOpening(machine);
  });
}

// At first he drives at it, since no gun aims at what keeps the peace; then he circles beyond its beams.
TEST_F(BaseFight, TheArmourFalls) {
  play("spawn 101 0 12");
  fight("Boss_DefensiveArmor", [](const Object& armour) {
    Game::InSide_on = true;
    const auto& its = armour.get<StoryBoss>();
    if (!its.on) return armour.place() - Game::Player_Pos;
    const Vec2 away = Game::Player_Pos - its.Start_v3, outward = normalized(away);
    return rotated(outward, 90) + outward * (16 - length(away)) * 0.5f;
  });
}

}  // namespace
