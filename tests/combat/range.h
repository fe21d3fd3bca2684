#pragma once
// A firing range: an empty area, dummies that stand where they are put, and armed shots.
#include "combat/hit/Hit_Obj.h"
#include "combat/hit/RoleAttributes.h"
#include "combat/shots/Bullet_Fly.h"
#include "combat/shots/Bullet_Track.h"
#include "core/Game.h"
#include "engine/draw/world_text.h"
#include "hud/UI_fire.h"
#include "support/stage.h"

// Angles of shots.
inline constexpr float kEast = 270, kWest = 90;

struct Dummy {
  int health = 100'000;
  int size = 2;
  bool machine = false, flies = false, boss = false;
  int defence = 0, dodge = 0, resistance = 0;
};

struct Range {
  Range() {
    Game::Scene_TagObj = createObject("Area");
    Game::CritValue = 2;
    UI_fire::Tip_obj = load("Tip_obj");
    UI_fire::Camera_Tag = createObject("View", &createObject("Texts"));
  }

  // Its kind is its tag too, and the first "Player" is the controlled body. It has had its first tick.
  static RoleAttributes& unit(const std::string& kind, Vec2 place = {}, const Dummy& dummy = {}) {
    Object& body =
        spawn("{body: {mass: 50}, collider: {circle: 0.5}, sprite: {art: disc, size: 1}, RoleAttributes: {}}", place);
    body.tag(kind);
    RoleAttributes& stats = body.get<RoleAttributes>();
    stats.Input(kind, "dummy", "", dummy.health, false, dummy.boss, dummy.machine, dummy.flies, dummy.size,
                dummy.defence, dummy.dodge, 0, dummy.resistance);
    if (kind == Tag::Npc) Game::Npc_all.push_back(body);
    if (kind == Tag::Apc) Game::Apc_all.push_back(body);
    if (kind == Tag::Player && !Game::Player_obj) Game::Player_obj = body, Game::Player_Pos = place;
    runFrames(1);
    return stats;
  }

  static Object& wall(Vec2 place) { return spawn("{tag: Scene, layer: 6, collider: {box: [0.5, 6]}}", place); }

  // A carrier that never hits critically.
  static Object& armed(const std::string& name, const std::string& side, Vec2 place, float angle = kEast,
                       Ref<Object> shooter = {}, bool toSky = false) {
    Object& shot = spawn(name, place, angle);
    Hit_Obj& carrier = shot.get<Hit_Obj>();
    carrier.Input(shooter, side, nullptr, carrier.IsFixed, 100, -1, false, toSky, false, 0);
    return shot;
  }

  static Bullet_Fly& shell(const std::string& side, Vec2 place, float angle = kEast, Ref<Object> shooter = {},
                           int strength = 1, bool toSky = false) {
    Bullet_Fly& flight = armed("shell", side, place, angle, shooter, toSky).get<Bullet_Fly>();
    flight.Input(side, toSky, false, strength, 15, 12, false);
    return flight;
  }

  static Bullet_Track& missile(const std::string& side, Vec2 place, Ref<Object> target, Ref<Object> shooter = {},
                               bool toSky = false) {
    Bullet_Track& flight = armed("missile", side, place, 0, shooter, toSky).get<Bullet_Track>();
    flight.Input(target, side, toSky, false, 10, 2, 8, 300, true, false, 0, 0, false, 0, 5);
    return flight;
  }

  static int lost(const RoleAttributes& stats) { return stats.Hp_max - stats.Hp; }

  // How many of the floating texts now shown begin like this.
  static int texts(std::string_view start) {
    int found = 0;
    UI_fire::Camera_Tag->parent()->eachBelow<WorldText>(
        [&](WorldText& label) { found += label.object().isActive() && label.text.starts_with(start); });
    return found;
  }

  static int count(std::string_view name) {
    int found = 0;
    for (const Object* object : rootObjects()) found += object->name == name;
    return found;
  }

  // Runs until it holds; false when it has not within so many seconds.
  template <class Condition>
  static bool within(float seconds, Condition holds) {
    for (int left = int(seconds * 60); left > 0 && !holds(); --left) runFrames(1);
    return holds();
  }
};
