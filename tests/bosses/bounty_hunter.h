#pragma once
// A player who goes after bounties with the parts that he can own by then.
#include <functional>

#include "areas/newcomer.h"

class BountyHunter : public Newcomer {
 protected:
  // Parts by their place in the tank, such as {"Zhupao", "Zhupao4"}, all reformed to one level.
  void equip(const std::vector<std::pair<std::string, std::string>>& parts, int level) {
    beginNewGame(1);
    for (const auto& [place, part] : parts)
      play(join("protected TankWeaponList_", place, "0_Lv ", level, "\nprotected TankWeaponList_", place, "0_Id \"",
                part, '"'));
    play(R"(protected Items_Armoredbag3 40
plain QuickKey_1_Tank "Items_Armoredbag3"
protected Items_hp3 20
plain QuickKey_2_Tank "Items_hp3"
protected Gold 90000
protected TankWeaponList_Chassis0_UseExp_Lv 10
plain Hp 99999
plain Task_Main_ID 31
travel Scene_Lado OutDian_Scene_Lado_To_Out)");
    Player::ReTurn = true;
    wait(4);
    shop({{0, -9}});
  }

  bool escortFirst = false;  // he shoots at whoever is nearest
  float reach = 100;         // from further away he holds his fire
  virtual Ref<Object> target(const Enemy& boss) const {
    return escortFirst && !enemies().empty() ? *enemies().front() : boss.object();
  }

  static const Enemy* findBoss(const std::string& Kill) {
    const Enemy* found = nullptr;
    for (Object* unit : rootObjects())
      unit->eachBelow<Enemy>([&](const Enemy& enemy) {
        if (enemy.Kill == Kill && enemy.hasStarted()) found = &enemy;
      });
    return found;
  }

  // He drives round that place, and keeps his shells for when they can reach the boss.
  void fight(const std::string& Kill, Vec2 centre, float radius) {
    fight(Kill, [=](const Object&) {
      const Vec2 outward = direction(heading(centre, Game::Player_Pos, 0));
      return rotated(outward, 90) + outward * (radius - distance(centre, Game::Player_Pos)) * 0.4f;
    });
  }

  // He steers as `course` says.
  void fight(const std::string& Kill, const std::function<Vec2(const Object& boss)>& course) {
    const auto isBeaten = [&] { return plain().getInt("Kill_" + Kill) > 0; };
    for (const float end = seconds + 600; seconds < end && !Game::Dead && !isBeaten(); wait(0.1f)) {
      if (UI_NpcSay::NpcSay_on) play("key Space");
      if (UI_All::Panel_3Jqv_Tip_on) play("wait 1\npress \"确定\"\nwait 0.5");
      if (stats().Sp < stats().Sp_max - 2000) play("key 1");
      if (stats().Hp < stats().Hp_max - 3000) play("key 2");
      const Enemy* boss = findBoss(Kill);  // some leave no body when they fall
      if (!boss) continue;
      input::feed::stick(normalized(course(boss->object())));

      const Object* foam = boss->object().child("Foam");
      const bool isOpen = !(foam && foam->isActive());
      if (isOpen != tank().Fire_Weapon_on[1]) play("key K");
      if (isBeaten() || !isOpen || distance(boss->object().place(), Game::Player_Pos) > reach) continue;
      Game::TagLock_NpcObj = target(*boss);  // as a tap does
      for (const auto& [slot, key] : {std::pair{0, "key J"}, {2, "key L"}})
        if (!isBeaten() && tank().Fire_Weapon_can[slot] && !tank().Fire_Weapon_on[slot] &&
            tank().Bullet_Weapon[slot] > 0)
          play(key);
    }
    ASSERT_TRUE(isBeaten()) << report("it still lives");
  }
};
