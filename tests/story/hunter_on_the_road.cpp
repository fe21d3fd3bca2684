/*
 * Plays the game as a person would, by stick and keys, and does the travelling, talking, looting
 * and fighting. Longer errands come down to goTo, which plans a way, steers along it, lets
 * skirmish take the stick when foes are near, and calls glance once a round. Glance moves time on,
 * works off what there is to read, and throws Defeat or OutOfSupplies out of whatever loop is
 * running, so the caller of an errand must be ready to catch them. After a gate, settle has to run
 * before the new area is looked at.
 */
#include <algorithm>

#include "areas/tunnel_locks.h"
#include "core/Game_ToScene.h"
#include "core/PlayerInTown.h"
#include "dialogue/Apc_NpcSay.h"
#include "enemies/machines/Mines.h"
#include "items/Game_Items.h"
#include "items/Items_Collection_GetBox.h"
#include "items/Items_Display_GetBox.h"
#include "story/hunter.h"

namespace {

constexpr float kRange = 6;               // at which he circles a foe
constexpr float kGround = 10;             // round the place where he wants to fight
constexpr float kStoneRoversHead = 4.5f;  // how near it may come
constexpr float kPatience = 600;          // s for one errand

// Each area of the story, and the one before it on the road from Lado.
const std::map<std::string, std::string> kWayHome{{"Scene_Lado_AntB1F", "Scene_Lado"},
                                                  {"Scene_Lado_AntB2F", "Scene_Lado_AntB1F"},
                                                  {"Scene_Lado_North1", "Scene_Lado"},
                                                  {"Scene_Lado_ForestPath", "Scene_Lado"},
                                                  {"Scene_Lado_ForestCave1F", "Scene_Lado_ForestPath"},
                                                  {"Scene_Beaubourg", "Scene_Lado_ForestPath"},
                                                  {"Scene_MacaVillage", "Scene_Beaubourg"},
                                                  {"Scene_Artillery1F", "Scene_MacaVillage"},
                                                  {"Scene_AolaBorderForest", "Scene_MacaVillage"},
                                                  {"Scene_Aola", "Scene_AolaBorderForest"},
                                                  {"Scene_RockCanyon", "Scene_Aola"},
                                                  {"Scene_NewGrey_MonsterTunnel2", "Scene_RockCanyon"},
                                                  {"Scene_NewGrey_MonsterTunnel1", "Scene_NewGrey_MonsterTunnel2"},
                                                  {"Scene_NewGrey_Down", "Scene_NewGrey_MonsterTunnel1"},
                                                  {"Scene_NewGrey_inRoom", "Scene_NewGrey_Down"},
                                                  {"Scene_NewGrey_MonsterTunnel3", "Scene_NewGrey_Down"},
                                                  {"Scene_Fog", "Scene_NewGrey_MonsterTunnel3"}};

// Climbs from the goal toward Lado until it meets the area whose predecessor is the present one.
// From Scene_Lado to Scene_MacaVillage it passes Scene_Beaubourg and returns
// Scene_Lado_ForestPath.
std::string nextOnTheWayTo(std::string area) {
  for (; kWayHome.contains(area); area = kWayHome.at(area))
    if (kWayHome.at(area) == Game::TagScene_ID) return area;
  // The goal does not lie beyond this area, so he takes one step back toward Lado: from
  // Scene_Artillery1F to Scene_Aola that is Scene_MacaVillage. In Scene_Lado itself, which has no
  // entry, at() throws.
  return kWayHome.at(Game::TagScene_ID);
}

template <class T>
std::vector<T*> allHere() {
  // The pointers own nothing. Whoever lets time pass while holding one should put it in a Ref
  // first, as talkTo and openChest do.
  std::vector<T*> found;
  for (Object* root : rootObjects())
    root->eachBelow<T>([&](T& one) {
      if (one.object().isActive()) found.push_back(&one);
    });
  return found;
}

bool isSleepingBoss(const Object& unit) { return unit.get<RoleAttributes>().IsBoss && !unit.get<Enemy>().Seeing; }

bool isOpen(const Items_Display_GetBox& chest) {
  // One character per chest, at the index of its number. With "01" chest 1 is open, while chest 2
  // lies past the end and counts as shut.
  const std::string& marks = Items_Display_GetBox::Save_Items_Display_Num;
  return chest.This_Num < std::ssize(marks) && marks[chest.This_Num] == '1';
}

}  // namespace

// ---- getting about ----

void Hunter::glance() {
  // Time moves first, then everything readable is worked off, and defeat is tested before the
  // tank's state is. In town or on foot nothing below applies.
  tick();
  while (!Game::Dead && read()) {
  }
  if (Game::Dead) throw Defeat();
  if (Game::InTown || !Game::inTank()) return;
  if (habits.idles) idle();
  patchUp();
  // Either main gun counter at zero is enough. The last case needs three things at once: no Sp,
  // less than half of Hp, and no pack to mend it.
  const bool isSpent = tank().Bullet_Weapon[kMainGun] < 1 || tank().Naijiu_Weapon[kMainGun] < 1 ||
                       (stats().Sp < 1 && stats().Hp < stats().Hp_max / 2 && Game_Items::GetNum("Items_hp1") < 1);
  const bool isNearLado = stage() < 13;  // where he can always earn some
  const bool isBare = habits.obeys && isNearLado && stats().Sp < 1;
  // From stage 13 on he turns back only with more than 500 gold: at stage 20 with 400 and no
  // shells he carries on. Once isHomebound is set nothing is thrown, or the way to supplies would
  // itself be broken off.
  if (!isHomebound && stage() > 1 && stage() < 32 && (isSpent || isBare) && !Game::IsFire &&
      (isNearLado || secure().getInt("Gold") > 500))
    throw OutOfSupplies();
}

// Five seconds in fifteen, whatever goes on around him.
void Hunter::idle() {
  // idledAt is taken at the end of a pause, so the ten seconds are counted from there. The pause
  // runs on tick, since glance would call idle again.
  if (seconds < idledAt + 10) return;
  input::feed::stick({});
  for (int i = 0; i < 50 && !Game::Dead && !Game::InTown; ++i) tick();
  idledAt = seconds;
}

void Hunter::settle() {
  input::feed::stick({});
  wait(1);
  // Both must hold: nothing left to read, and he stands in the area the game names as current.
  // After 180 s the run is given up.
  for (const float since = seconds; read() || !standsIn(Game::TagScene_ID); tick())
    if (seconds > since + 180) throw std::runtime_error(report("no area"));
  wait(1.5f);
  while (read()) {
  }
}

void Hunter::revive() {
  ++defeats;
  note(report("defeated"));
  input::feed::stick({});
  // Waits for the flag in the save as well as the one in memory. The clock is moved by hand, in
  // step with runSeconds.
  for (const float since = seconds; plain().getInt("Dead_save") == 1 || Game::Dead; seconds += 1) {
    if (seconds > since + 300) throw std::runtime_error(report("not revived"));
    runSeconds(1);
  }
  settle();
}

// Other gates, mines, and bosses whom he has not come for.
Pathfinder::Dislike Hunter::dislikes(Vec2 goal) const {
  struct Danger {
    Vec2 place;
    float radius, detour;
  };
  std::vector<Danger> dangers;
  // A sleeping boss is shunned within its sight plus 2, unless the goal lies in that circle. With
  // See_Num 8 the radius is 10, and a boss 9 away from the goal is left out, since he is going
  // there anyway.
  for (const Object* unit : enemies())
    if (const float sight = float(unit->get<Enemy>().See_Num + 2);
        isSleepingBoss(*unit) && distance(unit->place(), goal) > sight)
      dangers.push_back({unit->place(), sight, 6});
  // A mine weighs five times as much as a sleeping boss, so he would rather cross a boss's sight
  // than a minefield.
  for (const Object* thing : rootObjects())
    if (thing->find<Npc_dilei>()) dangers.push_back({thing->place(), 3, 30});

  std::vector<const Collider*> gates;
  // The gate within 1 of the goal is the one he means to take, and must not repel him.
  for (const PlayerInTown* gate : allHere<PlayerInTown>())
    if (distance(gate->object().place(), goal) > 1) gates.push_back(&gate->object().get<Collider>());
  const float room = Game::inTank() ? 1.6f : 0.6f;
  // Captures by copy, so the lists outlive this call. The colliders are still plain pointers,
  // which ties the result to the present area.
  return [=](Vec2 place) {
    float detour = 0;
    for (const Danger& danger : dangers) detour += distance(place, danger.place) < danger.radius ? danger.detour : 0;
    // The distance to the centre is tested first and saves the dearer nearestPoint for gates far
    // away.
    for (const Collider* gate : gates)
      if (distance(gate->centre(), place) < 9 && distance(gate->nearestPoint(place), place) < room) detour += 100;
    return detour;
  };
}

// Needs a way with at least one point. Points he has come close to are dropped from the caller's
// way, but the last one stays, so there is something to steer for.
void Hunter::steerAlong(Way& way) {
  const float passed = Game::inTank() ? 1.1f : 0.35f;
  while (way.size() > 1 && distance(way.front(), Game::Player_Pos) < passed) way.erase(way.begin());
  input::feed::stick(normalized(way.front() - Game::Player_Pos));
}

// From whatever holds him, toward the most open side.
void Hunter::backOff() {
  pathfinder.forget();
  Vec2 best;
  float most = -1;
  // Probes at 1, 2 and 3 units in eight directions, so free runs from 0 to 3. On a tie the earlier
  // direction stays, and as most starts at -1 one is chosen even when all are blocked.
  for (int eighth = 0; eighth < 8; ++eighth) {
    // The time turns the whole fan, so that a second try does not probe the same angles.
    const Vec2 way = direction(float(eighth) * 45 + seconds * 7);
    float free = 0;
    while (free < 3 && Pathfinder::isClear(Game::Player_Pos + way * (free + 1), 0.6f)) ++free;
    if (free > most) most = free, best = way;
  }
  input::feed::stick(best);
  for (int i = 0; i < 20 && !Game::InTown; ++i) glance();
}

// Returning does not mean he has arrived: a town, a change of area or isDone end the drive too.
// Callers for whom it matters check for themselves, as passGate does.
void Hunter::goTo(Vec2 goal, float within, const Condition& isDone) {
  Way way;
  Vec2 lastSeenAt = Game::Player_Pos;
  float driven = 0;
  // The Ref goes empty with the area, which ends the drive when he slips through a gate.
  const Ref<Object> area = Game::Scene_TagObj;
  for (const float since = seconds; distance(Game::Player_Pos, goal) > within; glance()) {
    if (Game::InTown || !area || (isDone && isDone())) break;
    if (seconds > since + kPatience)
      throw std::runtime_error(report(join("stuck on the way to ", goal.x, " ", goal.y)));
    // While skirmish holds the stick, driven stands still, so circling a foe is not mistaken for
    // being stuck.
    if (Game::inTank() && skirmish(goal)) continue;
    // After more than 4 s of driving his place is compared with that of the last check. Less than
    // 0.5 between them counts as stuck, and the way is planned afresh in either case.
    if ((driven += kGlance) > 4) {
      if (distance(std::exchange(lastSeenAt, Game::Player_Pos), Game::Player_Pos) < 0.5f) backOff();
      driven = 0;
      way.clear();
    }
    // A next point more than 2.6 away means that a fight or a shove has carried him off his way.
    if (way.empty() || distance(way.front(), Game::Player_Pos) > 2.6f) {
      // The planner may stop 2.5 short even when the caller wants 0.3, and the goal itself is
      // added as the last point for the rest. So goals close to a wall, such as gates, can still
      // be approached.
      way = pathfinder.wayTo(goal, std::max(within, 2.5f), dislikes(goal));
      if (way.empty()) {
        backOff();
        continue;
      }
      way.push_back(goal);
    }
    steerAlong(way);
  }
  input::feed::stick({});
}

void Hunter::passGate(const std::string& toArea, bool intoTown) {
  const std::vector<PlayerInTown*> gates = allHere<PlayerInTown>();
  const auto gate = std::ranges::find_if(gates, [&](const PlayerInTown* one) {
    return one->TagScene_ID == toArea && (one->TownOrScene == kTown) == intoTown && !one->IsClose;
  });
  if (gate == gates.end()) throw std::runtime_error(report("no gate to " + toArea));
  const Vec2 place = (*gate)->object().place();
  // He stops 5.5 short and leaves the tank there, since this gate does not take it.
  if ((*gate)->User_Num == kOnFootOnly && Game::inTank()) {
    goTo(place, 5.5f);
    changeBody();
  }
  const Ref<Object> area = Game::Scene_TagObj;
  // The comma runs goTo before each test. Being through shows in the old area's Ref going empty,
  // or in InTown.
  for (int attempt = 0; goTo(place, 0.3f), area && !Game::InTown; ++attempt) {  // a gate sleeps at first
    if (attempt == 5) throw std::runtime_error(report("not let into " + toArea));
    // He must leave the gate and come again, so he heads for the area's entry until he is more
    // than 4 away. The sixth vain approach throws.
    goTo(Game::Scene_TagObj_PlayerOutdian, 0.5f, [&] { return distance(Game::Player_Pos, place) > 4; });
  }
}

void Hunter::goTo(const std::string& area) {
  // The next step is worked out anew in each area, and settle makes sure that TagScene_ID is up to
  // date by then.
  while (Game::TagScene_ID != area) {
    if (Game::TagScene_ID == "Scene_NewGrey_MonsterTunnel2") crossTheLocks();
    passGate(nextOnTheWayTo(area), false);
    settle();
  }
}

void Hunter::crossTheLocks() {
  Way way = wayThroughLocks(true);
  // passGate looks for its gate and drives into it, so the crossing has to end in front of it.
  way.pop_back();  // the gate
  goTo(way.front(), 1);
  drive(way);
  pathfinder.forget();
}

void Hunter::changeBody() {
  const int before = Game::User_Num;
  if (!Game::inTank()) goTo(Game::Player_tank_obj_Tag->place(), 1.3f);
  // The key alone proves nothing; the change of User_Num does. On foot he is pushed toward the
  // tank before each try, since he may have stopped just out of its reach.
  for (int attempt = 0; Game::User_Num == before; ++attempt) {
    if (attempt == 10) throw std::runtime_error(report("neither in nor out of the tank"));
    if (before == kHunter) input::feed::stick(normalized(Game::Player_tank_obj_Tag->place() - Game::Player_Pos));
    wait(0.3f);
    input::feed::stick({});
    key("Tab");
    wait(1);
  }
}

void Hunter::talkTo(int number) {
  const std::vector<Apc_NpcSay*> figures = allHere<Apc_NpcSay>();
  const auto found = std::ranges::find(figures, number, &Apc_NpcSay::Apc_NpcSay_Num);
  if (found == figures.end()) throw std::runtime_error(report(join("no figure ", number)));
  // The figure may vanish while he is on his way, which the condition below takes as a reason to
  // stop.
  const Ref<Apc_NpcSay> figure = *found;
  goTo(figure->object().place(), 0.5f, [&] { return !figure || figure->IsStay_on; });
  // A fight gets up to 150 rounds to end before he speaks. His own place is the goal, so he is not
  // drawn away from the figure.
  for (int i = 0; i < 150 && Game::IsFire; ++i, glance()) skirmish(Game::Player_Pos);
  input::feed::stick({});
  use();
}

// Does nothing when the chest is not in this area or is open already, so callers may ask on the
// off chance.
void Hunter::openChest(int number) {
  for (const Ref<Items_Display_GetBox> chest : allHere<Items_Display_GetBox>()) {
    if (chest->This_Num != number) continue;
    for (int attempt = 0; attempt < 6 && chest && !isOpen(*chest); ++attempt) {
      // Each try goes a little closer: 1.9 at first, 1.4 at the sixth.
      goTo(chest->object().place(), 1.9f - 0.1f * float(attempt));
      for (int i = 0; i < 120 && Game::IsFire; ++i, glance())
        if (!skirmish(Game::Player_Pos)) input::feed::stick({});
      if (Game::IsFire && !enemies().empty())  // something out of his reach keeps the chest shut
        goTo(enemies().front()->place(), 3, [] { return !Game::IsFire; });
      input::feed::stick({});
      use();
    }
    // A chest that stays shut is noted, not thrown, and the story goes on without it.
    if (chest && !isOpen(*chest)) note(report(join("chest ", number, " stays shut")));
    return;
  }
}

// With the gun that costs nothing.
void Hunter::defendOnFoot() {
  for (int i = 0; i < 60; ++i, glance()) {
    const std::vector<Object*> all = enemies();
    if (all.empty() || distance(all.front()->place(), Game::Player_Pos) > 12) return;
    // A tenth of a second on the stick is enough to turn him toward the foe before he shoots.
    input::feed::stick(normalized(all.front()->place() - Game::Player_Pos));
    wait(0.1f);
    input::feed::stick({});
    if (i % 8 == 0) key("K");
    play("key J 0.6");
    // play runs past tick, so its 0.6 s are added by hand.
    seconds += 0.6f;
  }
}

// What people tell the penniless to do, in Lado's scrapyard and in the yard of Beaubourg's police.
void Hunter::scavenge(const std::string& area, Vec2 parking) {
  // He is here because he has nothing, and without this glance would throw OutOfSupplies on the
  // way.
  isHomebound = true;
  goTo(area);
  const std::vector<Items_Collection_GetBox*> spots = allHere<Items_Collection_GetBox>();
  goTo(parking, 1);
  // changeBody works both ways, so he has to arrive in the tank. The second call, after the
  // search, brings him back into it.
  changeBody();
  int goes = 0;
  // Time and count are tested between rounds over the spots, not within one, so goes can end above
  // 4.
  for (const float since = seconds; seconds < since + 300 && goes < 4; glance())
    for (const Ref<Items_Collection_GetBox> heap : spots) {
      defendOnFoot();
      if (heap->SaveID == 0 || heap->GetValueMax < 1) continue;
      goTo(heap->object().place(), 0.9f);
      use();
      for (int i = 0; i < 80 && Game::Collecton_obj; ++i) tick();
      while (read()) {
      }
      // A heap that is not used up adds nothing and gets another visit in the next round.
      goes += heap->GetValueMax < 1;  // unless an ant came between
    }
  changeBody();
  sellScrap();
  note(report("has scavenged"));
}

// ---- fighting ----

void Hunter::patchUp() {
  if (seconds < lastPack + 1) return;
  // Heals below the greater of 60% of Hp_max and Hp_max less 2000: 1800 of 3000, but 8000 of
  // 10000. The second pack is kept for bosses. Before stage 26 it is used below Sp_max less 1000,
  // though at least at zero, and later below 1000.
  if (stats().Hp < std::max(stats().Hp_max * 6 / 10, stats().Hp_max - 2000) && UI_fire::HPup_CD <= 0 &&
      Game_Items::GetNum("Items_hp1") > 0)
    key("1"), lastPack = seconds;
  else if (Game::Boss_on && stats().Sp < (stage() < 26 ? std::max(stats().Sp_max - 1000, 1) : 1000) &&
           UI_fire::SPup_CD <= 0 && Game_Items::GetNum(armourPack()) > 0)
    key("2"), lastPack = seconds;
}

void Hunter::shootAt(const Object& foe, bool locks) {
  // A call counts as action even if no shot follows.
  lull = 0;
  // What has lost the Npc tag is no longer a target.
  if (foe.tag() != Tag::Npc) return;
  if (locks && Game::TagLock_NpcObj != foe) key("Z");
  if (!tank().Fire_Weapon_on[kMachineGun]) key("K");
  if (foe.get<RoleAttributes>().Hp_max < 500 && !foe.name.starts_with("Npc_ant")) return;  // not worth a shell
  // Shells and missiles wait until the lock has really landed on this foe, and are not spent on
  // walls.
  if (isWalledOff(foe) || (locks && tank().Tag_obj != foe)) return;
  for (const auto& [slot, name] : {std::pair{kMainGun, "J"}, {kMissiles, "L"}})
    if (tank().Fire_Weapon_can[slot] && !tank().Fire_Weapon_on[slot] && tank().Bullet_Weapon[slot] > 0) key(name);
}

// Across its line of fire and on that ground, clear of walls, gates, mines and its friends.
void Hunter::circle(const Object& foe, Vec2 ground) {
  // Scores sixteen directions by where 2 units that way would bring him, and holds the stick
  // toward the best until the next call.
  const Vec2 from = Game::Player_Pos;
  std::vector<std::pair<Vec2, float>> shunned;
  for (const Object* thing : rootObjects()) {
    if (distance(thing->place(), from) > 10) continue;
    if (thing->find<Npc_dilei>()) shunned.push_back({thing->place(), 3});
    if (thing->tag() == Tag::Npc && thing->find<Enemy>()) shunned.push_back({thing->place(), 3.5f});
  }
  shunned.push_back({foe.place() + foe.up() * 3, 3});  // where it rams and bites
  // Within 4.5 of the stone rover he may drive straight along its line, because the penalty for
  // that is dropped below.
  const bool drivesOff =
      habits.obeys && foe.name == "Npc_Boss_StoneRover" && distance(foe.place(), from) < kStoneRoversHead;
  const auto appeal = [&](Vec2 way) {
    const Vec2 to = from + way * 2;
    // Going on as he faces earns up to 1.5, which keeps him from dithering. Each unit off kRange
    // costs 1, so ending up 8 from the foe costs 2.
    float appeal = 1.5f * dot(way, Game::Player_obj->up()) - std::abs(distance(to, foe.place()) - kRange);
    appeal -= std::max(distance(to, ground) - kGround, 0.f) * 1.5f;
    if (!drivesOff) appeal -= 2 * std::abs(dot(way, normalized(foe.place() - from)));
    // Blocked directions lose 30 but stay in the choice, so there is a best one even when he is
    // hemmed in.
    if (!Pathfinder::isClear(from + way * 1.3f, 0.8f) || !kByTank.canStandOn(groundAt(to))) return appeal - 30;
    if (!Pathfinder::isClear(from + way * 3, 1)) appeal -= 3;
    for (const Collider* near : overlapCircle(to, 1.5f)) appeal -= near->object().find<PlayerInTown>() ? 20 : 0;
    for (const auto& [place, room] : shunned) appeal -= 5 * std::max(room - distance(to, place), 0.f);
    return appeal;
  };
  Vec2 best;
  float most = -INFINITY;
  for (int i = 0; i < 16; ++i)
    if (const float its = appeal(direction(float(i) * 22.5f)); its > most)
      most = its, best = direction(float(i) * 22.5f);
  input::feed::stick(best);
}

// Beasts and scout cars he meets as the newcomer does. Other gunners he circles, for as long as his shots tell.
bool Hunter::skirmish(Vec2 goal) {
  for (const Object* foe : enemies()) {
    const RoleAttributes& its = foe->get<RoleAttributes>();
    const float away = distance(foe->place(), Game::Player_Pos);
    // Breaking off here relies on enemies() listing the nearest first.
    if (away > 15) break;
    if (its.IsNeutral || isSleepingBoss(*foe) || isWalledOff(*foe) || (away > 9 && !foe->get<Enemy>().Seeing)) continue;
    if ((its.Name.ends_with("蚁") && !its.IsBoss) || its.Name == "NR侦查车") return fight(goal);
    // Below 50 shells the lesser gunners are left alone unless they come within 4. False leaves
    // the stick to the caller, who drives on.
    const bool spares = sparesShells && !its.IsBoss && tank().Bullet_Weapon[kMainGun] < 50;
    if (spares && away > 4) return false;
    shootAt(*foe, false);
    // Any change of Hp counts as a hit, and so does a change of foe, which starts the 8 seconds
    // again.
    if (std::exchange(foeHealth, its.Hp) != its.Hp) lastHit = seconds;
    // Waking bosses are shot at in passing but not circled; that is for duel.
    if (its.IsBoss || away > 11 || seconds > lastHit + 8) return false;
    circle(*foe, Game::Player_Pos);
    return true;
  }
  return false;
}

void Hunter::huntHere(const std::string& name, const Condition& isDone) {
  for (const float since = seconds; !isDone(); glance()) {
    if (seconds > since + 2 * kPatience) throw std::runtime_error(report("the hunt does not end"));
    std::vector<Object*> all = enemies();
    std::erase_if(all, [&](Object* unit) { return unit->get<RoleAttributes>().Name != name; });
    if (all.empty()) return;
    // An empty way has size 0, and 0 - 1 wraps round to the largest number, so prey out of reach
    // sorts last. A way of five points counts 4.
    const Ref<Object> prey =  // one to whom there is no way comes last
        std::ranges::min(all, {}, [&](Object* unit) { return pathfinder.wayTo(unit->place(), 2.5f).size() - 1; });
    // The drive goes to where the prey was. Once it has strayed more than 6 from there, the choice
    // is made again.
    const Vec2 seenAt = prey->place();
    goTo(seenAt, 2.5f,
         [&] { return isDone() || !prey || prey->tag() != Tag::Npc || distance(prey->place(), seenAt) > 6; });
    if (prey && prey->tag() == Tag::Npc && distance(prey->place(), Game::Player_Pos) < 4) shootAt(*prey, false);
  }
}

void Hunter::duel(const std::string& boss, Vec2 ground) {
  const auto found = std::ranges::find(rootObjects(), boss, &Object::name);
  if (found == rootObjects().end()) throw std::runtime_error(report("no " + boss));
  const Ref<Object> foe = *found;
  // A foe whose object is gone counts as beaten, so the Ref is tested before it is followed.
  const auto isOver = [&] { return !foe || foe->get<Enemy>().Dead; };
  goTo(foe->place(), 3, [&] { return isOver() || foe->get<Enemy>().Seeing; });
  note(join(boss, " is met with ", belongings()));

  const float since = seconds;
  const auto outcome = [&] {
    return join(boss, " has ", foe ? std::max(foe->get<RoleAttributes>().Hp, 0) : 0, " left after ",
                toInt(seconds - since), " s; ", belongings());
  };
  try {
    for (Way way; !isOver(); glance()) {
      // A duel that drags on is treated like an empty magazine: he goes back for supplies and
      // tries again.
      if (seconds > since + kPatience) throw OutOfSupplies();
      if (tank().Bullet_Weapon[kMainGun] < 1 && tank().Bullet_Weapon[kMachineGun] < 1) throw OutOfSupplies();
      // What has come between them falls first.
      const std::vector<Object*> all = enemies();
      const bool isBeset = !all.empty() && distance(all.front()->place(), Game::Player_Pos) < 6;
      shootAt(isBeset ? *all.front() : *foe, true);
      if (!foe) break;
      // More than 12 from the ground counts as driven off, but only while the foe is over 5 away.
      // Closer than that he goes on circling.
      const bool isDrivenOff =
          distance(Game::Player_Pos, ground) > kGround + 2 && distance(foe->place(), Game::Player_Pos) > kRange - 1;
      if (!isDrivenOff && !isWalledOff(*foe)) {
        way.clear();
        circle(*foe, ground);
      } else {
        const Vec2 goal = isDrivenOff ? ground : foe->place();
        // Plans anew when the way runs out, and otherwise about every two seconds: at 34.0 s, 340
        // % 20 is 0.
        if (way.size() < 2 || toInt(seconds * 10) % 20 == 0) way = pathfinder.wayTo(goal, 4, dislikes(goal));
        way.empty() ? circle(*foe, ground) : steerAlong(way);
      }
    }
  } catch (...) {
    // The result is noted for lost duels too, then the exception goes on to whoever called.
    note(outcome());
    throw;
  }
  note(outcome());
  input::feed::stick({});
  for (int i = 0; i < 40; ++i) glance();
}

// He stands behind one power unit after the other, so that the beam that seeks him burns it.
void Hunter::silenceTheCannon() {
  constexpr float kSafeRing = 23.6f;  // just off the concrete
  const Object& cannon = **std::ranges::find(rootObjects(), "Npc_Boss_Artillery", &Object::name);
  const Vec2 middle = cannon.place();
  const auto isSilent = [] { return stage() > 25; };
  const float since = seconds;
  note("the cannon is met with " + belongings());
  goTo(middle + Vec2{0, -kSafeRing}, 1, isSilent);
  for (int number = 1; number <= 6 && !isSilent(); ++number) {
    const Ref<Object> unit = cannon.at(join("Power", number));
    const Vec2 behind = normalized(unit->place() - middle) * kSafeRing;
    // Coming in at 30, 15 and 0 degrees keeps him on the ring instead of cutting across the
    // concrete.
    for (const float before : {30.f, 15.f, 0.f}) {
      const Vec2 spot = middle + rotated(behind, before);
      // Steers straight at the spot, without the pathfinder or skirmish, which could lead him off
      // the ring.
      for (int i = 0; i < 400 && !isSilent() && distance(Game::Player_Pos, spot) > 0.9f; ++i, glance())
        input::feed::stick(normalized(spot - Game::Player_Pos));
    }
    input::feed::stick({});
    for (int i = 0; i < 600 && unit && unit->tag() == Tag::Npc; ++i, glance()) shootAt(*unit, false);
  }
  for (int i = 0; i < 100 && !isSilent(); ++i) glance();
  note(join("the cannon ", isSilent() ? "fell" : "stands", " after ", toInt(seconds - since), " s; ", belongings()));
}
