#include "bosses/story/StoryBoss.h"
#include "core/Game_EventTimer.h"
#include "core/view/MainCamera.h"
#include "dialogue/UI_NpcSay.h"
#include "enemies/arena.h"
#include "hud/UI_fire.h"
#include "items/Game_Items.h"
#include "support/testing.h"

namespace {

constexpr const char* kQuest = "FeederTask_00011_Save";

std::string sheet(const std::string& rows, const std::string& kind = "StoryBoss") {
  return "{extends: story_boss, " + kind + ": {Kill: Boss_Mouse, See_Num: 16, " + rows +
         "}, RoleAttributes: {Name: 鼠, Hp_max: 100}}";
}

// It stands still and counts how often its skill begins.
class SkilledBoss : public StoryBoss {
 public:
  Skill skill;
  int uses = 0;

  void fields(Fields& f) override {
    StoryBoss::fields(f);
    f("skill", skill);
  }

 protected:
  void fight(Object&) override {
    skill.ends();
    uses += begins(skill);
  }
};
COMPONENT(SkilledBoss);

struct StoryBosses : testing::Test, Arena {};

TEST_F(StoryBosses, ItsSheetSaysWhenItIsThere) {
  const struct {
    int stage, timer;
    bool rewards, alwaysPays, there;
  } cases[] = {{1, 0, true, false, true},
               {2, 0, true, false, false},
               {1, 5, true, false, false},
               {2, 5, false, false, true},
               {2, 0, false, true, false}};
  for (const auto& c : cases) {
    plain().setInt(kQuest, c.stage);
    Game_EventTimer::Boss_Mouse_Timer = c.timer;
    const Ref<Object> boss = spawn(sheet("absentIf: quest(11) == 2, away: {}"), {0, 80});
    boss->get<RoleAttributes>().Reward_on = c.rewards;
    boss->get<StoryBoss>().alwaysPays = c.alwaysPays;
    runFrames(2);
    EXPECT_EQ(bool(boss), c.there) << &c - cases;
  }
}

TEST_F(StoryBosses, ItWaitsWithItsFirstWordsUntilNobodySpeaks) {
  UI_NpcSay::SayOn("-", "Npc_0", "……");
  spawn(sheet("sighting: [吱！]"), {0, 8});
  runSeconds(2);
  EXPECT_EQ(UI_NpcSay::PasserbySay, "……");
  UI_NpcSay::NpcSay_on = false;
  runSeconds(0.5f);
  EXPECT_EQ(UI_NpcSay::PasserbySay_List, std::vector<std::string>{"吱！"});
}

TEST_F(StoryBosses, MeetingAndBeatingItMoveTheStoryOn) {
  openBag();
  auto& boss = add<StoryBoss>(sheet(R"x(cry: 吱吱！, away: {seconds: 7200}, notesKill: true,
      materials: [Items_fupaoNeed, 3], onSighting: "setQuest(11, 1)",
      onDefeat: {if quest(11) == 1: "setQuest(11, 2)"}, lastWords: [[吱……]])x"),
                              {0, 8});
  runSeconds(1);
  EXPECT_EQ(UI_NpcSay::PasserbySay_List, (std::vector<std::string>{"（前方大型生物）", "（鼠出现了）", "吱吱！"}));
  EXPECT_EQ(plain().getInt(kQuest), 1);

  UI_NpcSay::NpcSay_on = Game::ActionStop = false;
  statsOf(boss).Hp = 0;
  runFrames(1);
  EXPECT_EQ(UI_NpcSay::PasserbySay_List, std::vector<std::string>{"吱……"});
  EXPECT_EQ(plain().getInt(kQuest), 2);
  EXPECT_EQ(plain().getInt("Boss_Mouse_Timer"), 7200);
  EXPECT_EQ(plain().getInt("Boss_Mouse_Kill"), 1);
  EXPECT_EQ(Game_Items::GetNum("Items_fupaoNeed"), 3);
}

TEST_F(StoryBosses, ANeutralOneWandersWithinItsBoundsUntilItIsHit) {
  auto& boss = add<StoryBoss>(sheet(R"x(neutral: true, leash: none, announcedByTip: true, roar: beast, lookWithin: 1,
      wander: {speed: 3, turnRate: 900, restless: true, bounds: [-4, 4, 8, 8]})x"),
                              {0, 8});
  float walked = 0;
  for (int second = 0; second < 20; ++second) {
    const Vec2 before = boss.object().place();
    runSeconds(1);
    walked += distance(before, boss.object().place());
    EXPECT_TRUE((Rect{-5, 3, 10, 10}.contains(boss.object().place())));
  }
  EXPECT_GT(walked, 25);
  EXPECT_TRUE(statsOf(boss).IsNeutral && !Game::Boss_on);

  statsOf(boss).BeHit_On = true;
  runFrames(3);
  EXPECT_TRUE(Game::Boss_on && UI_fire::Say_BioPaoxiao_on);
  EXPECT_FALSE(statsOf(boss).IsNeutral || UI_NpcSay::NpcSay_on || MainCamera::Tag_obj);
}

TEST_F(StoryBosses, ASkillThatIsDueWaitsForAClearLine) {
  Object& wall = spawn("{tag: Scene, layer: 6, collider: {box: [4, 1]}}", {0, 4});
  auto& boss = add<SkilledBoss>(
      sheet("sighting: [], skill: {seconds: 1, overRage: 3, lasts: 2, reach: 10, needsClearLine: true}", "SkilledBoss"),
      {0, 8});
  runSeconds(6);
  EXPECT_EQ(boss.uses, 0);
  destroy(wall);
  runFrames(3);
  EXPECT_TRUE(boss.uses == 1 && boss.skill.on);

  statsOf(boss).Hp = 10;  // rage 3: two seconds of skill, two of waiting
  runSeconds(3.8f);
  EXPECT_TRUE(boss.uses == 1 && !boss.skill.on);
  runSeconds(0.4f);
  EXPECT_EQ(boss.uses, 2);
}

}  // namespace
