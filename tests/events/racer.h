#pragma once
// A player in a race: he keeps to the road by the stick alone, and reads what is put before him.
#include <algorithm>

#include "combat/hit/RoleAttributes.h"
#include "core/yard.h"
#include "dialogue/Apc_NpcSay.h"
#include "dialogue/UI_NpcSay.h"
#include "engine/draw/region.h"
#include "engine/input.h"
#include "events/Race.h"

// In the yard, at the wheel of a well-armoured tank of this speed.
inline void startRacer(float speed) {
  startInYard();
  plain().setFloat("Power1_MoveSpeed_Value", speed);
  plain().setInt("Chassis1_HpMax_Value", 6000);
  plain().setInt("Chassis1_Def_Value", 1200);
  Game::Game_AllReTurn();
}

class Racer {
 public:
  Race& race;

  // He comes from the town, whole and loaded, and stands before the desk of this race.
  Racer(Race& race, const std::string& area) : race(race) {
    play(join("travel ", area, " OutDian_Scene_Kharga_To_", area.substr(6)));
    runSeconds(1);
    auto& tank = Game::Player_obj->get<RoleAttributes>();
    tank.Hp = tank.Hp_max;
    tank.Sp = tank.Sp_max;
  }

  // To the end of the talk, with the first of every two answers. Which one it was.
  int askAtDesk() {
    const Vec2 desk = organiser().place() + organiser().up() * 2.3f;
    play(join("at ", desk.x, ' ', desk.y, "\nwait 0.3\nkey E\nwait 0.3"));
    const int talk = UI_NpcSay::NpcSay_on ? UI_NpcSay::NpcSay_Num : 0;
    readOn();
    return talk;
  }

  void readOn() {
    while (read()) {
    }
  }

  // Drives until his race is over, or for so long.
  void drive(float seconds = 600) {
    for (const float end = race.on_timer + seconds; !isHome() && race.on_timer < end;) {
      if (!read()) input::feed::stick(normalized(ahead() - Game::Player_Pos));
      runSeconds(0.1f);
    }
    input::feed::stick({});
  }

  bool isHome() const { return race.End_List[race.playersSlot()]; }

  // Until the others are home too, and everybody has his prize.
  void awaitPrizes() {
    for (int second = 0; race.isOn() && second < 600; ++second)
      if (!read()) runSeconds(1);
    readOn();
  }

 private:
  static Object& organiser() {
    for (Collider* near : overlapCircle({}, 60))
      if (const auto* figure = near->object().find<Apc_NpcSay>();
          figure && (figure->Apc_NpcSay_Num == 73 || figure->Apc_NpcSay_Num == 119))
        return near->object();
    throw std::runtime_error("there is no organiser");
  }

  static bool read() {
    if (!UI_NpcSay::NpcSay_on && !UI_All::Panel_3Jqv_Tip_on) return false;
    if (runScript("press \"确定\"").empty() || runScript("press Choice1").empty()) return runSeconds(0.3f), true;
    play("key Space");
    runSeconds(0.3f);
    return true;
  }

  // The point of the road some way on from the one nearest to him.
  static Vec2 ahead() {
    const Region::Points& road = Game::Scene_TagObj->at("Road").get<Region>().lines().front();
    const auto away = [](Vec2 point) { return distance(point, Game::Player_Pos); };
    const std::size_t nearest = std::ranges::min_element(road, {}, away) - road.begin();
    std::size_t point = nearest;
    while (distance(road[point], road[nearest]) < 2.5f) point = (point + 1) % road.size();
    return road[point];
  }
};
