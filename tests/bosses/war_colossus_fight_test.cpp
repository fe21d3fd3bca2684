// A late tank and its crew against the machine of the great desert.
#include "bosses/late_hunter.h"

namespace {

struct ColossusFight : testing::Test, LateHunter {
  static float seconds0() { return float(gameTime()); }
  // He circles where its light guns do not reach.
  static inline float gap = 22;
  static Vec2 course(const Object& boss) {
    static float next = 0;
    if (seconds0() > next) { next = seconds0() + 60; const auto& st = boss.get<RoleAttributes>(); printf("gap %g t %g boss %d dist %g me %d %d\n", gap, seconds0(), st.Hp, distance(Game::Player_Pos, boss.place()), Game::Player_obj->get<RoleAttributes>().Hp, Game::Player_obj->get<RoleAttributes>().Sp); }
    if (distance(Game::Player_Pos, kField) > 70) return kField - Game::Player_Pos;
    const Vec2 away = Game::Player_Pos - boss.place(), outward = normalized(away);
    return rotated(outward, 80) + outward * (gap - length(away)) * 0.5f;
  }
};

TEST_F(ColossusFight, Look) {
  gap = std::stof(getenv("GAP"));
  setOut();
  play("seed 1\ntravel Scene_CarlaDesert4 OutDian_Scene_Carla_To_CarlaDesert4\nat 0 -10\nplain Game_DateTimer 800\nspawn 151 0 14");
  int n = 0;
  float next = seconds0() + 4;
  const Object* b = nullptr;
  while (n < 12 && !Game::Dead) {
    wait(0.1f);
    if (UI_NpcSay::NpcSay_on) play("key Space");
    const Enemy* boss = findBoss("Boss_WarColossus");
    if (!boss && n < 8) break;
    if (!boss) { if (seconds0() > next) { next += 0.9f; play(join("shot /tmp/col/f", n++, ".png")); } continue; }
    b = &boss->object();
    if (n == 8) b->get<RoleAttributes>().Hp = 0;
    const Vec2 away = Game::Player_Pos - b->place(), outward = normalized(away);
    input::feed::stick(normalized(rotated(outward, 80) + outward * (gap - length(away)) * 0.5f));
    const auto act = [&](const char* p) { const Object* o = b->child(std::string_view(p).substr(0, std::string_view(p).find('/'))); return o; };
    (void)act;
    if (seconds0() > next) { next += n < 8 ? 3.2f : 0.9f; play(join("shot /tmp/col/f", n++, ".png")); }
  }
}

TEST_F(ColossusFight, ItFalls) {
  if (getenv("GAP")) gap = std::stof(getenv("GAP"));
  setOut();
  play("seed 1\nspawn 151 0 20");
  fight("Boss_WarColossus", course);
  puts(report("end").c_str());
}

}  // namespace
