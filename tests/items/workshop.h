#pragma once
// The catalogues and a bare body, without the rest of the world.
#include <utility>

#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "items/Game_Items.h"
#include "items/Game_TankWeapon.h"
#include "support/testing.h"

class Workshop : public testing::Test {
 protected:
  Ref<Object> main;
  Ref<RoleAttributes> player;

  void SetUp() override {
    main = spawn(
        "{Player_Zhupao: {}, Player_Fupao: {}, Player_SE: {}, Player_Cpu: {}, Player_Power: {}, Player_Chassis: {},"
        " Game_Items: {}, Human_Weapon_all: {}}");
    runFrames(1);
    become(kOwnTank);
  }

  static RoleAttributes& unit(bool isVehicle, int health, int healthMax) {
    auto& stats = spawn("{RoleAttributes: {enabled: false}, collider: {circle: 0.4}, body: {}}").get<RoleAttributes>();
    stats.IsMechanics = isVehicle;
    stats.Hp = health;
    stats.Hp_max = healthMax;
    return stats;
  }
  void become(int body) {
    destroy(Game::Player_obj);
    player = unit(body != kHunter, 100, 1234);
    player->object().tag(Tag::Player);
    Game::User_Num = body;
    Game::Player_obj = Game::Player_human_obj_Tag = player->object();
    standAt({0, 0});
  }
  void standAt(Vec2 place, float angle = 0) {
    player->object().pose(place, angle);
    Game::Player_Pos = place;
    runFrames(3);
  }

  static int count(const std::string& id) { return Game_Items::GetNum(id); }
  static int gold() { return secure().getInt("Gold"); }
  static void fillStorage(const std::string& model) {
    while (Game_TankWeapon::GetTagWeapon(model, 0)) continue;
    told("");
  }
  // Was this in the tip popup? Empties it.
  static testing::AssertionResult told(const std::string& text) {
    const std::string tips = std::exchange(UI_All::Panel_3Jqv_Tip_text, "");
    return testing::AssertionResult(tips.find(text) != std::string::npos) << "the tips were: " << tips;
  }
};
