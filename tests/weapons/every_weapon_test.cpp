// Whatever can be bought does something.
#include "items/Game_Items.h"
#include "support/testing.h"
#include "vehicles/proving_ground.h"
#include "weapons/Player_SpecialWeapon.h"

namespace {

std::vector<std::string> armedModels() {
  std::vector<std::string> models;
  for (const auto& [kind, count] : {std::pair{"Zhupao", 21}, {"Fupao", 20}, {"Se", 21}})
    for (int n = 1; n <= count; ++n) models.push_back(join(kind, n));
  std::erase(models, "Se12");  // it only hastens the tank
  return models;
}

class EveryWeapon : public testing::TestWithParam<std::string> {};

TEST_P(EveryWeapon, HurtsPaysAndComesOffCleanly) {
  startOnProvingGround();
  const int slot = mount(GetParam());
  const bool worksByTouch = tank().BulletMax_Weapon[slot] == 0 && tank().Fire_Weapon_Range[slot] == 0;
  const RoleAttributes& target = dummy({0, worksByTouch ? 1.6f : GetParam() == "Se20" ? 14 : 4});
  ASSERT_TRUE(tank().Fire_Weapon_can[slot]);

  tank().Fire_Weapon_on[slot] = true;
  for (int frame = 0; frame < 600 && damageTo(target) == 0; ++frame) runFrames(1);
  runSeconds(3);
  EXPECT_GT(damageTo(target), 0);
  EXPECT_EQ(tank().stats().Hp + tank().stats().Sp, 1950 + 500);
  EXPECT_EQ(tank().Bullet_Weapon[slot]<tank().BulletMax_Weapon[slot], tank().BulletMax_Weapon[slot]> 0);

  tank().Fire_Weapon_on[slot] = true;
  runSeconds(0.3f);
  mount(parts::word(parts::kindOf(GetParam())) + "1");
  runSeconds(15);
  const int damage = damageTo(target);
  runSeconds(3);
  EXPECT_EQ(damageTo(target), damage) << "something of it is still at work";
}
INSTANTIATE_TEST_SUITE_P(, EveryWeapon, testing::ValuesIn(armedModels()), [](const auto& info) { return info.param; });

struct Shell {
  int item;
  bool lies;                      // it stays where the tank stands
  bool RoleAttributes::*ailment;  // none: it only hurts
};

class EveryShell : public testing::TestWithParam<Shell> {};

TEST_P(EveryShell, IsUsedUpAndTakesEffect) {
  const auto [number, lies, ailment] = GetParam();
  const std::string item = join("Items_SpecialSkill_", number);
  secure().setInt(item, 1);
  plain().setText("Skill_SpecialWeaponID", item);
  plain().setInt("Use_SpecialWeapon_SelectNum", 0);
  startOnProvingGround();
  RoleAttributes& target = dummy({0, 4});
  if (number == 9 || number == 22 || number == 23) {  // these are for the living
    target.IsMechanics = false;
    target.Immune_Debuff_Poison = target.Immune_Debuff_Dizzy = false;
  }

  play("key H\nwait 0.1");
  if (lies) {
    tank().object().place({0, -8});
    target.object().place({});
  }
  bool ailed = false;
  for (int frame = 0; frame < 120; ++frame) {
    runFrames(1);
    ailed = ailed || (ailment ? target.*ailment : damageTo(target) > 0);
  }
  EXPECT_EQ(ailed, number != 8 && number != 13 && number != 15);  // smoke, tracer and fireworks are harmless
  EXPECT_EQ(Game_Items::GetNum(item), 0);
  EXPECT_EQ(plain().getText("Skill_SpecialWeaponID", "?"), "");
  EXPECT_EQ(tank().Bullet_Weapon[0], tank().BulletMax_Weapon[0]);
  EXPECT_EQ(tank().stats().Sp, 500);
}

using Stats = RoleAttributes;
const Shell kShells[] = {{1},
                         {2, false, &Stats::Debuff_Fire_on},
                         {3, false, &Stats::Debuff_Auto_on},
                         {4, false, &Stats::Debuff_Engine_on},
                         {6, false, &Stats::Debuff_Def_on},
                         {7, true},
                         {8},
                         {9, false, &Stats::Debuff_Dizzy_on},
                         {10},
                         {11},
                         {13},
                         {15},
                         {17, false, &Stats::Debuff_Ice_on},
                         {18, false, &Stats::Debuff_Fire_on},
                         {19, false, &Stats::Debuff_Emp_on},
                         {20, true, &Stats::Debuff_Emp_on},
                         {21, false, &Stats::Debuff_Move_on},
                         {22, false, &Stats::Debuff_Sleep_on},
                         {23, false, &Stats::Debuff_Poison_on},
                         {24, false, &Stats::Debuff_Confusion_on},
                         {25, true, &Stats::IsCaught}};
INSTANTIATE_TEST_SUITE_P(, EveryShell, testing::ValuesIn(kShells),
                         [](const auto& info) { return join(info.param.item); });

}  // namespace
