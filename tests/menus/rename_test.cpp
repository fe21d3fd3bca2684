#include "dialogue/UI_NpcSay.h"
#include "menus/menu_test.h"
#include "menus/popups/UI_3Jqv_ReName.h"
#include "party/Game_Pet.h"

using Naming = MenuTest;

TEST_F(Naming, TheTankIsNamedAfterAThoughtAndItsNameIsOnlyText) {
  UI_NpcSay::Say(100155);
  play("wait 0.5\npress \"自动\"\nuntil text \"起个名字\" within 15");
  press("确定");
  EXPECT_TRUE(UI_3Jqv_ReName::on) << "an empty name is refused";

  play("type \"[FF0000]红狼一二三四五\"\nwait 0.1");
  press("确定");
  EXPECT_EQ(secure().getText("RwTankName"), "[FF0000]红狼一二");
  EXPECT_FALSE(UI_3Jqv_ReName::on);
  expectTip("FF0000]红狼一二");
  play("until text \"FF0000]红狼一二……\" within 3");
}

TEST_F(Naming, TheDogTakesItsNameButNoShipIsNamedFromATank) {
  for (const int subject : {UI_3Jqv_ReName::kSailedShip, UI_3Jqv_ReName::kPet}) {
    UI_3Jqv_ReName::on = true;
    UI_3Jqv_ReName::Num = subject;
    play("wait 0.3\ntap 60 400\ntype \"波奇\"\nwait 0.1");  // a click beside the box takes no letter from it
    press("确定");
    EXPECT_EQ(UI_3Jqv_ReName::on, subject == UI_3Jqv_ReName::kSailedShip);
  }
  EXPECT_EQ(Game_Pet::Pet_Name, "波奇");
  play("until text \"以后就叫你波奇吧\" within 3");
}
