#include "engine/draw/camera.h"
#include "core/view/MainCamera.h"
#include "core/view/ShakeCamera.h"
#include "core/yard.h"
#include "dialogue/UI_NpcSay.h"

namespace {

Vec2 view() { return Camera::main()->object().place(); }
bool isLooking() { return MainCamera::Tag_obj || MainCamera::Tag_v3 != Game::Null_V3; }

}  // namespace

TEST(Camera, FollowsTheBodyAsFarAsTheWorldReaches) {
  startInYard();
  Game::Player_obj->place({-320, 50});
  runFrames(2);
  EXPECT_EQ(view(), (Vec2{-300, 50}));
}

TEST(Camera, LooksAtAnObjectForTwoSecondsAndComesBack) {
  startInYard();
  Object& sight = spawn("{}", Game::Player_Pos + Vec2{12, 0});
  MainCamera::LookAtTag(Game::Player_Pos - Vec2{12, 0});  // and is forgotten over the next
  MainCamera::LookAtTagObj(sight);
  ASSERT_TRUE(runUntil([&] { return distance(view(), sight.place()) < 1.5f; }, 1.5f));
  runSeconds(1.9f);
  EXPECT_LT(distance(view(), sight.place()), 1.5f);
  ASSERT_TRUE(runUntil([] { return !isLooking(); }, 1.5f));
  runFrames(1);
  EXPECT_EQ(view(), Game::Player_Pos);
}

TEST(Camera, OnlyAConversationLetsALookOutlastFiveSeconds) {
  startInYard();
  const Vec2 point = Game::Player_Pos + Vec2{0, -25};
  MainCamera::LookAtTag(point);
  ASSERT_TRUE(runUntil([&] { return distance(view(), point) <= 0.1f; }, 4));
  ASSERT_TRUE(runUntil([] { return !isLooking(); }, 2.3f));
  runFrames(1);

  UI_NpcSay::SayOn("-", "Npc_0", "看那边！");
  MainCamera::LookAtTag(point);
  runSeconds(4.5f);
  EXPECT_LT(distance(view(), point), 0.1f);
  runSeconds(1.5f);
  EXPECT_TRUE(isLooking());
  EXPECT_TRUE(runUntil([] { return !isLooking(); }, 2));
}

TEST(Camera, ThePlaceLimitsTheZoom) {
  startInYard();
  const auto settledSize = [] {
    runSeconds(1.5f);
    return Camera::main()->size;
  };
  MainCamera::MC_Set(2);
  EXPECT_FLOAT_EQ(settledSize(), 7.5f);
  Game::Safe_on = true;
  EXPECT_FLOAT_EQ(settledSize(), 2.5f);
  EXPECT_EQ(plain().getInt("MC_Tank"), 2);

  Game::Safe_on = false;
  Game::HumanFight_on = true;
  MainCamera::MC_Set(3);
  EXPECT_FLOAT_EQ(settledSize(), 3.75f);
  EXPECT_EQ(plain().getInt("MC_Human"), -1);
}

TEST(Camera, TheFirstRowThatFitsTheScreenSizesTheView) {
  startInYard();
  for (const auto& [width, size] :
       {std::pair{1280.f, 5.f}, {960.f, 6.67f}, {720.f, 9.11f}, {1148.f, 5.55f}, {100.f, 5.f}}) {
    Camera::main()->viewport = {0, 0, width, 720};
    runFrames(1);
    EXPECT_FLOAT_EQ(Camera::main()->size, size) << width;
  }
}

TEST(Camera, AShakeKeepsItsStrengthFreezesInAPauseAndEndsAtRest) {
  startInYard();
  ShakeCamera::SetZhendong(false, 2, 5);
  ShakeCamera::SetZhendong(true, 50, 0.5f);
  EXPECT_EQ(ShakeCamera::Value, 5);
  EXPECT_FALSE(ShakeCamera::Heidi_off);
  runFrames(10);
  const Vec2 shaken = view();
  EXPECT_NE(shaken, Game::Player_Pos);

  UI_fire::UI_open = true;
  runSeconds(2);
  EXPECT_EQ(view(), shaken);
  UI_fire::UI_open = false;
  runSeconds(0.5f);
  EXPECT_LT(distance(view(), Game::Player_Pos), 1e-4f);
}

TEST(Camera, TheObserverRoamsASquareWhileTheBodyIsHeld) {
  startInYard();
  const Vec2 body = Game::Player_Pos;
  Game::User_ObserverSet(0, 0, 12, 2);
  Game::User_Observer_Camera_Pos_Right = true;
  Game::Player_obj->move({3, 3});
  runSeconds(1);
  EXPECT_NEAR(view().x, body.x + 5, 0.2f);
  runSeconds(5);
  EXPECT_EQ(view().x, 12);
  EXPECT_EQ(Game::Player_obj->place(), body);

  Game::User_Observer_Camera_Pos_Right = false;
  spawn("{tag: Npc}", {-4, 2});
  spawn("{tag: Npc}", {-8, 6});
  runSeconds(6);
  EXPECT_EQ(view(), (Vec2{-6, 4}));

  Game::User_Observer = false;
  runFrames(2);
  EXPECT_EQ(view(), body);
  EXPECT_EQ(MainCamera::MC_temp_Rate, 0);
}
