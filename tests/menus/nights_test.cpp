// Nights at the hotel and in the tent, with a team and a dog.
#include "menus/counters/UI_2Jqv_Hotel.h"
#include "menus/town.h"
#include "party/Game_Pet.h"
#include "party/party.h"

namespace {

using Hotel = UI_2Jqv_Hotel;

void ownDog() {
  plain().setInt("User_Pet_Num", 1);
  secure().setText("Pet_Name", "波奇");
}

void getOut() {
  play("key Tab\nuntil body Player_human within 2\nat 12 -9\nwait 0.2");
  Game::OtherPosReTurn(Game::Player_Pos);
  runSeconds(1);
}

void pitchTent() {
  Game_Items::Get_Items("Items_CampingTent", 1, false);
  Game_Items::UseItems("Items_CampingTent");
  ASSERT_TRUE(Hotel::CampingTent_Sleeping) << UI_All::Panel_3Jqv_Tip_text;
}

float healthShare(int slot) { return float(member(slot).Hp) / float(member(slot).Hp_max); }

TEST(Nights, ABedHealsTheTeamOnFootAndInItsVehicles) {
  startWithTeam({"Nina", "Kaluo"});
  Game_Team::TankOffApc("Nina");
  runSeconds(1);
  for (const int slot : {1, 2}) member(slot).Hp = member(slot).Hp_max / 10;
  secure().setInt("Gold", 8000);
  play("travel Scene_Lado OutDian_Scene_Lado_To_Out\nwait 3\nat 0 -10\nuntil text \"克莱达尔\" within 3");
  press("旅馆");
  const float before[] = {healthShare(1), healthShare(2)};
  widgetNamed("Bed3").findBelow<ui::Button>()->click();
  play("wait 10\nuntil area Scene_Lado within 5\nwait 2");
  for (const int slot : {1, 2}) EXPECT_NEAR(healthShare(slot), before[slot - 1] + 0.6f, 0.05f) << member(slot).ID;
}

TEST(Nights, TheTeamGetsOutAndSleepsBesideTheTent) {
  ownDog();
  startWithTeam({"Nina", "Kaluo", "Luka"});
  getOut();
  pitchTent();
  runSeconds(5);
  EXPECT_TRUE(shows(Hotel::tip_text));
  play("wait 3.1\nexpect near 12 -9 0.3");
  for (const int slot : {1, 2}) {
    EXPECT_FALSE(member(slot).IsMechanics);
    EXPECT_LT(lagOf(slot), 5);
    EXPECT_GT(lagOf(slot), 1);
  }
  EXPECT_GT(distance(member(1).object().place(), member(2).object().place()), 1);
  EXPECT_LT(distance(Game_Pet::Pet_obj_Tag->place(), Game::Player_Pos), 5);
}

TEST(Nights, WhoSharesTheTentIsHeardByName) {
  ownDog();
  startWithTeam({"Nina", "Louis", "Lina"}, true);
  getOut();
  std::string heard;
  for (int night = 0; night < 100; ++night) {
    Hotel::CampingTent();
    heard += Hotel::tip_text;
  }
  for (const std::string& name : {member(1).Name, member(2).Name, member(3).Name, Game_Pet::Pet_Name})
    EXPECT_NE(heard.find(name), std::string::npos) << name;
  EXPECT_EQ(heard.find("？？？"), std::string::npos);
}

TEST(Nights, WhatComesNearAsTheAreaIsLeftDoesNotSendTheSleeperToItsEntry) {
  startWithTeam({});
  getOut();
  pitchTent();
  runSeconds(1.1f);
  play("spawn 1 6 0\nwait 11\nexpect near 12 -9 0.3");
}

}  // namespace
