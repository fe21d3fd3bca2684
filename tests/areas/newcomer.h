#pragma once
// A player who has only the stick, the keys and the buttons. He keeps to the way, shoots whatever comes at him,
// and reads every line.
#include <algorithm>

#include "areas/pathfinder.h"
#include "combat/hit/RoleAttributes.h"
#include "core/yard.h"
#include "dialogue/FeederTask_all.h"
#include "dialogue/UI_NpcSay.h"
#include "enemies/Enemy.h"
#include "engine/input.h"
#include "engine/ui/interface.h"
#include "vehicles/Player.h"

class Newcomer {
 public:
  using Way = Pathfinder::Way;

  float seconds = 0;       // played so far
  float firstEnemyAt = 0;  // when the first came into view
  float longestLull = 0;   // with nothing in view to fight, open or read
  float givesUpAt = INFINITY;
  int mostAnts = 0;  // at the tank at one time
  std::string lullEndedAt, crowdedAt;
  std::string answer;  // to any question that offers it; otherwise he gives the first

  static int stage() { return plain().getInt(FeederTask_all::MainKey); }
  static Player& tank() { return *Player::own(); }
  static RoleAttributes& stats() { return Game::Player_obj->get<RoleAttributes>(); }

  void wait(float time) {
    for (const float end = seconds + time; seconds < end;) tick();
  }

  void beginNewGame(int seed) {
    play(join("seed ", seed, "\nprotected Name \"阿铁\"\nstart world"));
    arrive("Scene_Start");
  }
  void playThePrologue() { drive({{-10, 0}, {25, 0}, {-25, 0}}, 1); }

  // Along these points, until the last is reached, a gate takes him, or the quest has come to that stage.
  void drive(const Way& way, int toStage = 99) {
    for (const Vec2 goal : way)
      for (const float since = seconds; distance(Game::Player_Pos, goal) > 0.9f; tick()) {
        if (Game::InTown || stage() >= toStage) return input::feed::stick({});
        if (Game::Dead || seconds > since + 180) throw std::runtime_error(report(Game::Dead ? "dead" : "stuck"));
        if (!read() && !fight(goal)) input::feed::stick(normalized(goal - Game::Player_Pos));
      }
    input::feed::stick({});
  }

  // Along the way until the hunt of this stage is over, and then after those that got stuck behind something.
  void hunt(int ofStage, const Way& round) {
    const std::string& name = wanted.at(ofStage);
    const int toStage = ofStage + 1;
    drive(round, toStage);
    while (stage() < toStage) {
      const std::vector<Object*> all = enemies();
      const auto prey = std::ranges::find(all, name, [](Object* unit) { return unit->get<RoleAttributes>().Name; });
      if (prey == all.end()) throw std::runtime_error(report("no more " + name));
      Way way = wayTo((*prey)->place());
      way.resize(std::min<std::size_t>(way.size(), 6));
      drive(way, toStage);
      tick();
    }
  }
  void driveTo(Vec2 goal) { drive(wayTo(goal)); }

  // The way ends in a gate.
  void travel(const Way& way, const std::string& area) {
    drive(way);
    arrive(area);
  }

  void arrive(const std::string& area) {
    wait(1);
    for (const float since = seconds; !standsIn(area); tick())
      if (!read() && seconds > since + 30) throw std::runtime_error(report("not in " + area));
  }

  // The way ends in the town's gate; he fills every rack.
  void shop(const Way& way) {
    drive(way);
    wait(2);
    while (read()) {
    }
    press("战车补给店");
    wait(1);
    press("全部补满");
    wait(1);
    while (UI_fire::UI_open) {
      key("Escape");
      wait(0.5f);
    }
    arrive("Scene_Lado");
  }

  // The chest or the person before him.
  void use() {
    wait(0.5f);
    key("E");
    wait(0.5f);
    while (read()) {
    }
  }

  std::string report(const std::string& what) const {
    return join(what, " after ", toInt(seconds), " s at stage ", stage(), " in ", Game::TagScene_ID, " at ",
                Game::Player_Pos.x, " ", Game::Player_Pos.y, ", health ", stats().Hp, ", armour ", stats().Sp,
                ", shells ", tank().Bullet_Weapon[0], ", gold ", secure().getInt("Gold"), ", most ants ", mostAnts);
  }

 protected:
  static constexpr int kMainGun = 0, kMachineGun = 1, kMissiles = 2;
  static inline const std::map<int, std::string> wanted{
      {2, "巨蚁"}, {6, "金蚁"}, {8, "NR侦查车"}, {10, "重甲坦克"}, {15, "NR侦查车"}, {23, "自行火炮"}};  // by stage
  static constexpr float kGlance = 0.1f, kSecondsALine = 1.5f;

  static bool isInView(Vec2 place) {
    return std::abs(place.x - Game::Player_Pos.x) < 8.9f && std::abs(place.y - Game::Player_Pos.y) < 5;
  }
  static bool isWalledOff(const Object& unit) {
    return castRay(Game::Player_Pos, unit.place(), {.layers = 1u << Layer::Scenery, .triggers = false}).has_value();
  }
  static std::vector<Object*> enemies() {
    std::vector<Object*> found;
    for (Object* unit : peekTagged(Tag::Npc))
      if (unit->find<Enemy>() && unit->get<RoleAttributes>().Hp > 0) found.push_back(unit);
    std::ranges::sort(found, {}, [](Object* unit) { return distance(unit->place(), Game::Player_Pos); });
    return found;
  }
  Way wayTo(Vec2 goal) {
    const Way way = pathfinder.wayTo(goal, 2);
    if (way.empty()) throw std::runtime_error(report(join("no way to ", goal.x, " ", goal.y)));
    return way;
  }
  static bool seesSomethingToUse() {
    return std::ranges::any_of(overlapCircle(Game::Player_Pos, 10), [](Collider* near) {
      const auto has = [&](const char* kind) { return near->object().find(*Type::named(kind)) != nullptr; };
      return isInView(near->object().place()) && (has("Apc_NpcSay") || has("Items_Display_GetBox"));
    });
  }

  void tick() {
    runSeconds(kGlance);
    seconds += kGlance;
    if (seconds > givesUpAt) throw std::runtime_error(report("no headway"));
    if (!Game::Player_obj) return;
    int ants = 0;
    bool enemyInView = false;
    for (const Object* unit : enemies()) {
      enemyInView |= isInView(unit->place());
      ants += unit->name.starts_with("Npc_ant") && distance(unit->place(), Game::Player_Pos) < 4 && !isWalledOff(*unit);
    }
    if (ants > mostAnts) mostAnts = ants, crowdedAt = report("crowded");
    if (enemyInView && firstEnemyAt == 0) firstEnemyAt = seconds;
    lull = enemyInView || Game::ActionStop || Game::InTown || seesSomethingToUse() ? 0 : lull + kGlance;
    if (lull > longestLull) longestLull = lull, lullEndedAt = report("bored");
  }

  void key(const std::string& name) {
    play("key " + name);
    seconds += 2 * kStepTime;
  }
  void press(const std::string& button) { play("press \"" + button + "\""); }

  bool read() {
    if (!UI_NpcSay::NpcSay_on && !UI_All::Panel_3Jqv_Tip_on) return false;
    input::feed::stick({});
    wait(kSecondsALine);
    if (UI_All::Panel_3Jqv_Tip_on)
      press("确定");
    else if (ui::findButton("Choice1"))
      press(!answer.empty() && ui::findButton(answer) ? answer : "Choice1");
    else
      key("Space");
    tick();
    return true;
  }

  // The guns aim by themselves at the nearest. The star ant he only wants to have seen.
  bool fight(Vec2 goal) {
    const std::vector<Object*> all = enemies();
    if (all.empty()) return false;
    const Object& foe = *all.front();
    const Vec2 toFoe = foe.place() - Game::Player_Pos;
    const RoleAttributes& its = foe.get<RoleAttributes>();
    const bool isNear = length(toFoe) < 9, comes = length(toFoe) < 15 && foe.get<Enemy>().Seeing;
    if (!(isNear || comes) || isWalledOff(foe) || its.Name == "流星蚁") return false;

    lull = 0;
    if (!tank().Fire_Weapon_on[kMachineGun]) key("K");
    // A shell halts the tank and costs money, and the prologue has only three: a common ant gets one when it is near.
    const bool isDog = its.Name == "荒野战狗";
    const bool isWanted = wanted.contains(stage()) && wanted.at(stage()) == its.Name;
    if (its.Name != "巨蚁" || isWanted || (stage() > 0 && length(toFoe) < 5))
      for (const auto& [slot, name] : {std::pair{kMainGun, "J"}, {kMissiles, "L"}})
        if (tank().Fire_Weapon_can[slot] && !tank().Fire_Weapon_on[slot] && tank().Bullet_Weapon[slot] > 0) key(name);
    if (stage() == 0) {
      input::feed::stick(keepAway(toFoe, isDog ? 7.5f : 3));
      return true;
    }

    // He halts for gunners, for what is about to bite, and for what he must kill and would leave behind; but not for
    // long when his shots do not tell.
    if (std::exchange(foeHealth, its.Hp) != its.Hp) lastHit = seconds;
    const bool isAhead = dot(normalized(toFoe), normalized(goal - Game::Player_Pos)) > 0.3f;
    if (seconds > lastHit + 8 || !(length(toFoe) < (its.IsMechanics ? 10 : 3) || (isWanted && !isAhead))) return false;
    input::feed::stick({});
    return true;
  }

  // Toward it until the machine gun reaches it; back up the trench when it comes too near.
  static Vec2 keepAway(Vec2 toFoe, float room) {
    if (length(toFoe) > 7.5f) return normalized(toFoe);
    return length(toFoe) > room ? Vec2{} : normalized(Vec2{-3, -Game::Player_Pos.y});
  }

  Pathfinder pathfinder;
  float lull = 0, lastHit = 0;
  int foeHealth = 0;
};
