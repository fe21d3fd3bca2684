#include "menus/menu_test.h"
#include "party/Game_TeamEmail.h"

using Mail = MenuTest;

TEST_F(Mail, ANewContactIntroducesHimselfOnce) {
  Game_TeamEmail::GetEmail("Luka");
  Game_TeamEmail::GetEmail("Luka");
  EXPECT_EQ(plain().getText("Email_Luka_Message_0"), "我是卢卡");
  EXPECT_EQ(plain().getText("Email_Luka_Message_1"), "添加通讯");
  EXPECT_EQ(plain().getText("Email_Luka_Message_2"), "");
  EXPECT_EQ(plain().getInt("Email_GetNew"), 1);

  Game_TeamEmail::GetEmail("Stranger");
  EXPECT_EQ(plain().getText("Email_Stranger_Message_0"), "添加通讯");
}

TEST_F(Mail, ElevenMessagesAreKeptAndTenShown) {
  plain().setInt("Email_Luka", 1);
  Game::Game_date_month = 3, Game::Game_date_day = 14, Game::Game_date_hour = 9, Game::Game_date_minute = 5;
  for (int n = 1; n <= 12; ++n) Game_TeamEmail::SendMessage("Luka", Game_TeamEmail::kSent, join("第", n, "封"));
  Game_TeamEmail::SendMessage("Luka", Game_TeamEmail::kReceived, "");
  EXPECT_EQ(plain().getText("Email_Luka_Message_10"), "第2封");
  EXPECT_FALSE(plain().has("Email_Luka_Message_11") || plain().has("Email_GetNew"));
  EXPECT_EQ(plain().getText("Email_Luka_MessageTime_0"), "----------03月14日  09：05----------");

  openPage(UI_2Jqv::kMail);
  EXPECT_EQ(Game_TeamEmail::List_Tip.front(), "第12封");
  EXPECT_EQ(Game_TeamEmail::List_Tip.back(), "第3封");
}
