/*
 * Exercises the companions' mail without the player typing: contacts, stored messages, answers by
 * keyword, promised visits and letters sent unasked. Messages lie in the plain save under numbered
 * keys with 0 as the newest, so a new one moves the others back by one. The tests set affection,
 * quests and places through the save or Game's statics, call Game_TeamEmail, and read the same
 * keys again.
 */
#include "menus/menu_test.h"
#include "party/Game_Team.h"
#include "party/Game_TeamEmail.h"

using Mail = MenuTest;

TEST_F(Mail, ANewContactIntroducesHimselfOnce) {
  Game_TeamEmail::GetEmail("Luka");
  // The second call must add nothing, so number 2 stays empty below.
  Game_TeamEmail::GetEmail("Luka");
  EXPECT_EQ(plain().getText("Email_Luka_Message_0"), "我是卢卡");
  EXPECT_EQ(plain().getText("Email_Luka_Message_1"), "添加通讯");
  EXPECT_EQ(plain().getText("Email_Luka_Message_2"), "");
  EXPECT_EQ(plain().getInt("Email_GetNew"), 1);

  // He has no introduction of his own, so the note about the new contact is the newest message.
  Game_TeamEmail::GetEmail("Stranger");
  EXPECT_EQ(plain().getText("Email_Stranger_Message_0"), "添加通讯");
}

TEST_F(Mail, ElevenMessagesAreKeptAndTenShown) {
  // Makes him a contact by key, so the messages that GetEmail would write take up no numbers.
  plain().setInt("Email_Luka", 1);
  Game::Game_date_month = 3, Game::Game_date_day = 14, Game::Game_date_hour = 9, Game::Game_date_minute = 5;
  for (int n = 1; n <= 12; ++n) Game_TeamEmail::SendMessage("Luka", Game_TeamEmail::kSent, join("第", n, "封"));
  // An empty message is neither stored nor announced. Were it stored, it would push the second one
  // out.
  Game_TeamEmail::SendMessage("Luka", Game_TeamEmail::kReceived, "");
  // Numbers 0 to 10 hold the last eleven of twelve, so the first is lost and the second is the
  // oldest.
  EXPECT_EQ(plain().getText("Email_Luka_Message_10"), "第2封");
  EXPECT_FALSE(plain().has("Email_Luka_Message_11") || plain().has("Email_GetNew"));
  EXPECT_EQ(plain().getText("Email_Luka_MessageTime_0"), "----------03月14日  09：05----------");

  openPage(UI_2Jqv::kMail);
  EXPECT_EQ(Game_TeamEmail::List_Tip.front(), "第12封");
  EXPECT_EQ(Game_TeamEmail::List_Tip.back(), "第3封");
}

namespace {

std::string newest(const std::string& id) { return plain().getText(join("Email_", id, "_Message_0")); }

// Empty when he keeps silent.
std::string answerTo(const std::string& id, const std::string& message) {
  Game_TeamEmail::post(id, "在");
  Game_TeamEmail::SendMessage(id, Game_TeamEmail::kSent, message);
  Game_TeamEmail::Answer(id);
  // Number 0 is his only if Answer wrote something. Otherwise the player's own message still
  // stands there.
  return plain().getInt(join("Email_", id, "_SendOrGet_0")) == 1 ? newest(id) : "";
}

}  // namespace

TEST_F(Mail, TheKeywordThatStandsFirstInItsListDecides) {
  plain().setInt("Apc_Lina_feel", 73);
  plain().setInt("Email_Shop_Answer", 1);
  // The second message holds two keywords, and the greeting wins although it comes last in it. In
  // the third, the ship's name wins over the greeting, so the place in the list decides and not
  // the place in the message.
  for (const auto& [id, message, answer] :
       std::initializer_list<std::array<const char*, 3>>{{"Louis", "老公", "哈哈看来我得注意形象了"},
                                                         {"Louis", "老公你好", "多么有礼貌的小伙啊"},
                                                         {"Louis", "你好，灰鲸号", "这是世界上仅有的几艘潜艇了吧"},
                                                         {"Louis", "导弹支援", ""},  // not in the team
                                                         {"Louis", "救命", ""},      // not unlocked
                                                         {"Kaluo", "尼娜呢", "什么"},
                                                         {"Lina", "好感度", "73"},
                                                         {"Leo", "1+1=?", "2"},
                                                         {"Leo", "我迷路了，出不去", ""},
                                                         {"Shop", "你好", ""}})
    EXPECT_EQ(answerTo(id, message), answer) << id << ": " << message;

  answerTo("Leo", "傻瓜");
  // Another answer would have moved the insult on to number 2.
  Game_TeamEmail::Answer("Leo");
  EXPECT_EQ(plain().getText("Email_Leo_Message_1"), "傻瓜") << "answered once";
}

TEST_F(Mail, RudenessCostsAffectionOrTheContact) {
  plain().setInt("Apc_Nina_Have", 1);
  plain().setInt("Apc_Nina_feel", 80);
  EXPECT_EQ(answerTo("Nina", "滚开"), "再见！");
  EXPECT_LE(plain().getInt("Apc_Nina_feel"), 60);
  EXPECT_EQ(answerTo("Nina", "TD"), "");
  EXPECT_FALSE(Game_TeamEmail::isContact("Nina"));
  EXPECT_NE(UI_All::Panel_3Jqv_Tip_text.find("成功退订"), std::string::npos);
}

TEST_F(Mail, APromiseWaitsForAPlaceWhereItCanBeKept) {
  plain().setInt("Apc_Leo_feel", 60);
  plain().setInt("Email_Leo_Come", 1);
  Game::TeamEmail_ApcCome = false;
  Game_TeamEmail::ComeTeam("Leo");
  // She cannot come here, so he is asked where he is and the promise stays open.
  EXPECT_EQ(newest("Leo"), "你在哪……");
  EXPECT_EQ(plain().getInt("Email_Leo_Come"), 1);

  Game::TeamEmail_ApcCome = true;
  // With no room left the promise is used up although nobody joins.
  Game_Team::Apc_ComeBack_Max = 3;
  Game_TeamEmail::ComeTeam("Leo");
  EXPECT_EQ(plain().getInt("Email_Leo_Come"), 0);
  EXPECT_FALSE(Game_Team::isHired("Leo"));
}

TEST_F(Mail, NobodyComesWhoIsBusyElsewhere) {
  Game::TeamEmail_ApcCome = true;
  // The quest keeps Louis away, and the figure of that name keeps Nina away, even at such a
  // distance. Their promises stay open, so Louis comes below without a new one.
  plain().setInt("FeederTask_00033_Save", 4);
  spawn("{tag: Npc, RoleAttributes: {Name: 愤怒的尼娜}}", {200, 200});
  for (const std::string id : {"Louis", "Nina"}) {
    plain().setInt(Game_Team::key(id, "feel"), 100);
    plain().setInt("Email_" + id + "_Come", 1);
    Game_TeamEmail::ComeTeam(id);
    EXPECT_FALSE(Game_Team::isHired(id)) << id;
    EXPECT_EQ(plain().getInt("Email_" + id + "_Come"), 1) << id;
  }

  plain().setInt("FeederTask_00033_Save", 9999);
  Game_TeamEmail::ComeTeam("Louis");
  EXPECT_TRUE(Game_Team::isHired("Louis"));
}

TEST_F(Mail, AFondFriendWritesUnaskedUnlessTheMailIsBlocked) {
  plain().setInt("Email_Nina", 1);
  plain().setInt("Apc_Nina_feel", 95);
  // Despite its name, 1 blocks the mail and 0 lets it through. The same 61 seconds are tried with
  // both.
  plain().setInt("TeamEmail_Open", 1);
  Game_Team::ReTurn = true;
  runSeconds(61);
  EXPECT_EQ(newest("Nina"), "");
  plain().setInt("TeamEmail_Open", 0);
  runSeconds(61);
  EXPECT_EQ(newest("Nina"), "你看到我的牛跑去哪了吗？");
}
