/*
 * Plays through the companions' talks, first by conversation number and then by tapping figures on
 * the screen as the player would. The numbered talks set affection, goodness or quest stages, let
 * hear run to the end, and judge by the text or the save. The tapping tests build on one another's
 * helpers: order waits and taps with tapOn, then choose moves on to the wanted answer, so the
 * figure has to be in view and the last talk over. A table then takes the recruits from hire to
 * dismissal.
 */
#include "core/Locations.h"
#include "dialogue/talking.h"
#include "engine/draw/camera.h"
#include "hero/Player_1.h"
#include "party/Game_TeamEmail.h"
#include "party/party.h"

namespace {

class CompanionTalk : public Talking {
 protected:
  // An affection of 1 is just enough for an offer, since 0 is refused, so the outcome rests on
  // what the test itself sets.
  static void befriend(const std::string& id) {
    plain().setInt(Game_Team::key(id, "Have"), 1);
    plain().setInt(Game_Team::key(id, "feel"), 1);
    Game_Team::IsKnow(Game_Team::rowOf(id));
  }

  // All its lines; "?" for a choice, which is declined.
  std::string hear(int conversation) {
    std::string heard;
    say(conversation);
    // At most nine lines are heard, so a talk that runs in circles still ends.
    for (int step = 0; step < 9 && UI_NpcSay::NpcSay_on; ++step) {
      heard += line();
      // A line without Next is a choice. It is closed by hand, and three frames let it go before
      // another talk begins.
      if (!shows("Next")) {
        UI_NpcSay::NpcSay_on = false;
        runFrames(3);
        return heard + "?";
      }
      click();
    }
    return heard;
  }
};

TEST_F(CompanionTalk, GoodAndEvilDecideWhoOffersToCome) {
  struct Case {
    const char* id;
    int talk, goodness;
    // A piece to look for in what was heard. The question mark that hear adds stands for an offer.
    const char* heard;
  };
  // The rows lie on both sides of each limit: Louis offers at 20 and no longer at 19. Luka alone
  // shuns both ends, offering from -50 to 50 and calling 80 and -80 extreme.
  for (const auto& [id, talk, goodness, heard] :
       std::initializer_list<Case>{{"Nina", 9011, 0, "?"},
                                   {"Nina", 9011, -20, "下次"},
                                   {"Nina", 9011, -21, "你变了"},
                                   {"Lina", 9015, 0, "?"},
                                   {"Lina", 9015, -1, "下次"},
                                   {"Lina", 9015, -21, "狂躁"},
                                   {"Kaluo", 9019, 0, "?"},
                                   {"Kaluo", 9019, -1, "菜鸟"},
                                   {"Kaluo", 9019, -21, "不欢迎"},
                                   {"Louis", 9043, 20, "?"},
                                   {"Louis", 9043, 19, "（路易斯瞪了你一眼）"},
                                   {"Louis", 9043, -1, "看错"},
                                   {"Luka", 9050, 50, "?"},
                                   {"Luka", 9050, -50, "?"},
                                   {"Luka", 9050, 51, "（卢卡躲着你）"},
                                   {"Luka", 9050, -79, "躲着你"},
                                   {"Luka", 9050, 80, "极端"},
                                   {"Luka", 9050, -80, "极端"},
                                   {"Kalan", 9098, 0, "?"},
                                   {"Kalan", 9098, -1, "自己去"},
                                   {"Kalan", 9098, -21, "走开"},
                                   {"Leo", 9099, -20, "?"},
                                   {"Leo", 9099, -21, "忙着"},
                                   {"Leo", 9099, -41, "修不了"},
                                   {"Palu", 9100, 20, "?"},
                                   {"Palu", 9100, 19, "自己解决"},
                                   {"Palu", 9100, -1, "请离开"}}) {
    // Done again for each row, so affection is back at 1 whatever the last talk did to it.
    befriend(id);
    Player_1::Hunter_GaE = goodness;
    const std::string all = hear(talk);
    EXPECT_NE(all.find(heard), all.npos) << id << " at " << goodness << ": " << all;
  }
}

TEST_F(CompanionTalk, NobodyOffersWithoutAffectionOrRoom) {
  befriend("Leo");
  plain().setInt("Apc_Leo_feel", 0);
  EXPECT_EQ(hear(9099), "（雷欧转过身去了）");

  // Brings the affection back to 1, so that the full team is the one reason left to refuse.
  befriend("Leo");
  Game_Team::Apc_ComeBack_Max = 3;
  EXPECT_TRUE(hear(9099).starts_with("你们很热闹嘛"));
}

TEST_F(CompanionTalk, QuestsMoveOneStageAndOnlyForward) {
  stage(30);
  plain().setInt("Boss_Apostle9_Kill", 1);
  plain().setInt("Boss_Amoeba_Kill", 1);
  // A row holds the talk, the quest, its stage before and its stage after, with 9999 for a
  // finished quest. Quest 7 goes from 1 to 2 and 3 in one talk, to 4 in another, and is finished
  // in the first again. Where both stages are equal, the talk must leave the quest alone.
  for (const auto& [talk, quest, from, to] : std::initializer_list<std::array<int, 4>>{{9015, 2, 0, 1},
                                                                                       {9015, 2, 2, 2},
                                                                                       {9019, 4, 0, 1},
                                                                                       {9019, 4, 1, 1},
                                                                                       {9019, 4, 3, 4},
                                                                                       {9019, 4, 4, 9999},
                                                                                       {9050, 7, 1, 2},
                                                                                       {9050, 7, 2, 3},
                                                                                       {9055, 7, 3, 4},
                                                                                       {9050, 7, 4, 9999},
                                                                                       {9037, 10, 1, 2},
                                                                                       {9037, 10, 9999, 9999},
                                                                                       {9062, 13, 0, 1}}) {
    // Written for each row, so no row depends on the one before.
    plain().setInt(FeederTask_all::sideKey(quest), from);
    hear(talk);
    EXPECT_EQ(plain().getInt(FeederTask_all::sideKey(quest)), to) << talk << " from " << from;
  }
}

TEST_F(CompanionTalk, NobodyIsDismissedAtSea) {
  hireByKeys({"Palu"});
  Game::InShip_on = true;
  say(9094);
  // The first click passes the opening line, and the second asks for the dismissal.
  click();
  click("Choice2");
  EXPECT_EQ(line(), "先靠岸。");
  EXPECT_TRUE(Game_Team::isHired("Palu"));
}

void tapOn(const Object& somebody) {
  // The script takes whole pixels, so the place in the world is projected by the first shown
  // camera and cut to integers.
  const Vec2 point = Camera::shown().front()->toScreen(somebody.place());
  play(join("tap ", int(point.x), " ", int(point.y), "\nwait 0.3"));
}

void choose(const std::string& choice) {
  // Up to eight lines are passed until the choice appears. If it does not, the press below fails
  // and reports it.
  for (int line = 0; line < 8 && !shows(choice); ++line) play("press \"Next\"\nwait 0.3");
  play("press \"" + choice + "\"\nwait 0.3");
}

void order(const std::string& choice) {
  runSeconds(3);
  tapOn(member().object());
  // A failed ASSERT leaves this function only, and the calling test goes on.
  ASSERT_TRUE(UI_NpcSay::NpcSay_on);
  choose(choice);
}

struct Recruit {
  const char* id;
  const char* figure;  // what opens his hire talk
  // Pieces of what is said when the companion is tapped, asked to leave while at sea, and ordered
  // into a wrecked vehicle.
  const char *greeting, *atSea, *wreck;
};

const Recruit kRecruits[] = {
    {"Nina", "Apc_NpcSay_Num: 11", "叫我干嘛", "先靠了岸", "小摩托"},
    {"Lina", "Apc_NpcSay_Num: 15", "不需要我了吗", "……", "都是我不好"},
    {"Leo", "Apc_NpcSay_Num: 17", "什么？", "泡不得海水", "……"},
    {"Kalan", "Apc_NpcSay_Num: 78", "有事？", "不包括游泳", "……"},
    {"Palu", "Apc_NpcSay_Num: 81", "说吧", "先靠岸", "……"},
    {"Kaluo", "Apc_NpcSay_Num: 87, thisSay_Num: 9019", "没空闲聊", "跳海", "我的战车啊"},
    {"Louis", "Apc_NpcSay_Num: 87, thisSay_Num: 9043", "翅膀硬了", "啧", "快修好了"},
    {"Luka", "Apc_NpcSay_Num: 87, thisSay_Num: 9050", "别赶我走", "不会游泳", "拖回去修"},
};

class EveryRecruit : public testing::TestWithParam<Recruit> {
 protected:
  static void expectRefusal(const std::string& choice, const std::string& line) {
    order(choice);
    play("until text \"" + line + "\" within 2");
    // A refusal may take up to two lines, and the talk has to be over after them.
    for (int click = 0; click < 2 && UI_NpcSay::NpcSay_on; ++click) play("press \"Next\"\nwait 0.3");
    EXPECT_FALSE(UI_NpcSay::NpcSay_on);
  }
};

TEST_P(EveryRecruit, IsHiredTakesOrdersAndIsDismissed) {
  const std::string id = GetParam().id;
  plain().setInt("FeederTask_00005_Save", 9999);  // Leo's own troubles are over
  // Sets the key that unlocks this hunter to exactly the value that is asked for.
  plain().setInt(Game_Team::hunter(id)->unlockedBy, Game_Team::hunter(id)->unlockedAt);
  startWithTeam({});
  Game_Team::Feel(id, 60);
  // The figure gets its talk from the table and stands close enough to the player to be tapped.
  Object& figure = spawn(join("{extends: figure_person, Apc_NpcSay: {", GetParam().figure, "}}"), {1.5f, 0.5f});
  runSeconds(1);
  tapOn(figure);
  choose("好的");
  // Slot 1 is the one that member() takes by default, so the checks below speak of this recruit.
  ASSERT_EQ(Game_Team::slotOf(Game_Team::rowOf(id)), 1);
  EXPECT_EQ(plain().getText("Email_" + id + "_Message_0"), "我是" + Game_Team::hunter(id)->name);
  // Left standing, the figure could take the taps that are meant for the recruit.
  destroy(figure);

  runSeconds(3);
  tapOn(member().object());
  play(join("until text \"", GetParam().greeting, "\" within 2"));
  choose("没事");
  EXPECT_TRUE(member().IsMechanics && !UI_NpcSay::NpcSay_on);
  // One choice serves both ways: the first order gets the recruit out, the second back in.
  for (const bool drives : {false, true}) {
    order("载具");
    EXPECT_EQ(member().IsMechanics, drives);
  }

  // The wreck leaves the recruit on foot, and the order to get in again has to be refused.
  Game_Team::TankOver(id, {2, 0});
  expectRefusal("载具", GetParam().wreck);
  EXPECT_FALSE(member().IsMechanics);
  play("key Tab\nuntil body Player_human within 2");
  Game::InShip_on = true;
  expectRefusal("解散", GetParam().atSea);
  ASSERT_TRUE(Game_Team::isHired(id));
  // The same order that was refused at sea has to work as soon as the flag is off.
  Game::InShip_on = false;

  order("解散");
  EXPECT_FALSE(Game_Team::isHired(id) || Game_Team::Apc[1] || UI_NpcSay::NpcSay_on);
}

// The id becomes the last part of the test's name, so ids have to be unique and made of letters,
// digits or underscores.
INSTANTIATE_TEST_SUITE_P(Party, EveryRecruit, testing::ValuesIn(kRecruits),
                         [](const auto& row) { return row.param.id; });

TEST(Visit, WhoComesForAMailEntersWhereThePlayerDid) {
  startWithTeam({});
  // Away from the entrance, so arriving there cannot be mistaken for arriving beside the player.
  play("at 15 12\nwait 0.2");
  plain().setInt("Apc_Leo_feel", 60);
  Game_TeamEmail::ComeTeam("Leo");
  runFrames(3);
  EXPECT_LT(distance(member().object().place(), findTemplate(arrivalPath("OutDian_Test"))->place()), 0.5f);
  play("wait 1\npress \"Next\"");
  EXPECT_TRUE(runUntil([] { return lagOf() < 4; }, 30));
}

TEST(TeamMenu, RefusesWithAReason) {
  startWithTeam({"Leo"});
  // Holds him in his vehicle for five seconds, of which about two are left when the choice is made
  // after the wait.
  member().Debuff_TankNoDown(5);
  UI_NpcSay::Say(9096);
  runSeconds(3);  // the camera looks at nothing
  choose("载具");
  EXPECT_TRUE(shows("无法执行"));
  EXPECT_TRUE(member().IsMechanics);

  // Now the reason is another one: he is on foot and has no vehicle fit to enter, and the refusal
  // leaves the talk open.
  Game_Team::TankOver("Leo", {2, 0});
  order("载具");
  EXPECT_TRUE(UI_NpcSay::NpcSay_on && !member().IsMechanics);
}

// A boss speaks up, a companion is spoken to from afar, and a follower falls and the boss leaves a gun before its
// escort is beaten.
TEST(AmidAFight, NeitherATalkNorANoticeCostsThePlayerHisHealthHisTargetOrHisGuns) {
  plain().setInt("SlaveBoy_Have", 1);
  plain().setText("SlaveBoy_Name", "石头");
  startWithTeam({"Leo"});
  const RoleAttributes& body = *statsOf(Game::Player_obj);
  play("spawn 5 0 2\nwait 2\nspawn 52 0 12");
  // Gives the first enemy of the wanted kind, or an empty Ref if there is none.
  const auto enemy = [](bool isBoss) {
    for (const Ref<Object>& unit : findTagged(Tag::Npc))
      if (statsOf(unit)->IsBoss == isBoss) return unit;
    return Ref<Object>();
  };
  const Ref<Object> boss = enemy(true), ant = enemy(false);
  // With so much health the escort outlives the whole test, and the fight ends only when its
  // health is set to 0 near the end.
  statsOf(ant)->Hp = statsOf(ant)->Hp_max = kTough;
  ASSERT_TRUE(runUntil([] { return UI_NpcSay::NpcSay_on; }, 5));
  // Health and armour are added up, so a loss in either would show while the boss is talking.
  const int health = body.Hp + body.Sp;
  runSeconds(5);
  EXPECT_EQ(body.Hp + body.Sp, health);
  while (UI_NpcSay::NpcSay_on) play("press \"Next\"\nwait 0.3");

  tapOn(*ant);
  ASSERT_EQ(Game::TagLock_NpcObj, ant);
  // Sends him away from the player, so being set down beside the player on getting out would break
  // the limit of 1 below.
  member().MovePos = Game::Player_Pos + Vec2{4, -1};
  runSeconds(3);
  const Vec2 post = member().object().place();
  tapOn(member().object());
  EXPECT_TRUE(UI_NpcSay::NpcSay_on && Game::Stop) << "the world waits";
  choose("载具");
  EXPECT_LT(distance(member().object().place(), post), 1) << "he gets out where he is";
  EXPECT_EQ(Game::TagLock_NpcObj, ant);

  // Both fall while the ant still lives, so three seconds pass without a talk or a panel. The
  // notice is held back and not lost: it appears once the ant is beaten too.
  statsOf(Game_Team::Apc_SlaveBoy)->Hp = statsOf(boss)->Hp = 0;
  runSeconds(3);
  EXPECT_FALSE(UI_NpcSay::NpcSay_on || UI_All::Panel_3Jqv_Tip_on);
  statsOf(ant)->Hp = 0;
  EXPECT_TRUE(runUntil([] { return UI_All::Panel_3Jqv_Tip_on; }, 3));
}

}  // namespace
