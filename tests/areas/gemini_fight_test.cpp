// The gemini sharks as a player meets them, by input alone.
#include "areas/newcomer.h"
#include "combat/shots/Bullet_Laser.h"
#include "support/testing.h"

namespace {

constexpr float kRound = 4;  // about the middle of the sandbank

const Enemy* findShark(auto matches) {
  for (Object* unit : rootObjects()) {
    const Enemy* found = nullptr;
    unit->eachBelow<Enemy>([&](const Enemy& enemy) {
      if (enemy.Kill == "Boss_GeminiShark" && enemy.hasStarted() && !enemy.Dead && matches(enemy)) found = &enemy;
    });
    if (found) return found;
  }
  return nullptr;
}

// He drives in circles, so that they rush past him, and keeps his shells for one that lies still behind its beam.
void fightAMoment(Newcomer& hunter) {
  const Vec2 outward = direction(heading({}, Game::Player_Pos, 0));
  input::feed::stick(normalized(rotated(outward, 90) + outward * (kRound - length(Game::Player_Pos)) * 0.4f));

  const Player& tank = hunter.tank();
  const bool isOneUp = findShark([](const Enemy& shark) { return !shark.stats().IsHide; });
  if (isOneUp != tank.Fire_Weapon_on[1]) play("key K");
  if (findShark([](const Enemy& shark) { return shark.object().findBelow<Bullet_Laser>(); }))
    for (const auto& [slot, key] : {std::pair{0, "key J"}, {2, "key L"}})
      if (tank.Fire_Weapon_can[slot] && !tank.Fire_Weapon_on[slot] && tank.Bullet_Weapon[slot] > 0) play(key);
  if (hunter.stats().Sp < hunter.stats().Sp_max - 1000) play("key 1");
  if (UI_NpcSay::NpcSay_on) play("key Space");
  if (UI_All::Panel_3Jqv_Tip_on) play("wait 1\npress \"确定\"\nwait 0.5");
  hunter.wait(0.1f);
}

TEST(TheGeminiSharks, FallToATankWithTheFirstBountiesPartsAndABagOfArmour) {
  Newcomer hunter;
  hunter.beginNewGame(1);
  for (const char* part : {"Chassis", "Zhupao", "Fupao", "Se", "Power"})
    play(join("protected TankWeaponList_", part, "0_Lv 4"));
  play(R"(protected TankWeaponList_Zhupao0_Id "Zhupao3"
protected TankWeaponList_Fupao0_Id "Fupao3"
protected TankWeaponList_Power0_Id "Power3"
protected Items_Armoredbag2 25
plain QuickKey_1_Tank "Items_Armoredbag2"
protected Gold 15000
plain Task_Main_ID 31
travel Scene_Lado OutDian_Scene_Lado_To_Out)");
  Player::ReTurn = true;
  hunter.wait(4);
  hunter.shop({{0, -9}});
  play("travel Scene_RockSeaside2 OutDian_Scene_RockCanyon_To_RockSeaside2\nwait 2\nat 0 0");

  while (hunter.seconds < 600 && !Game::Dead && plain().getInt("Boss_GeminiShark_Kill") == 0) fightAMoment(hunter);
  ASSERT_EQ(plain().getInt("Kill_Boss_GeminiShark"), 2) << hunter.report("they still swim");
  play("expect plain Boss_GeminiShark_Timer > 3500");
}

}  // namespace
