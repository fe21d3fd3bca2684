#pragma once
// The hunter after the main story, who does what people ask of him. He is spared the ways between the areas. The talks,
// the finds and the fights are played by input. He does not dodge: either he is lent guns that fell whatever stands
// before them, or he lives on his own purse, pays for what he uses, and can fall.
#include <algorithm>

#include "areas/pathfinder.h"
#include "combat/hit/RoleAttributes.h"
#include "core/PlayerInTown.h"
#include "dialogue/visiting.h"
#include "enemies/Enemy.h"
#include "engine/draw/camera.h"
#include "engine/input.h"
#include "engine/ui/interface.h"
#include "hero/Player_1.h"
#include "hud/UI_fire.h"
#include "hud/buttons/QuickItems.h"
#include "items/Game_Items.h"
#include "items/Items_Collection_GetBox.h"
#include "items/Items_Display_GetBox.h"
#include "party/Game_Team.h"
#include "vehicles/Player.h"

class Wayfarer {
 public:
  using Condition = std::function<bool()>;
  struct Defeat {};  // on his own purse

  static inline bool hasOwnPurse = false;

  static int count(const std::string& item) { return secure().getInt(item); }

  // Whatever fails ends the chapter: the next one would only trip over it.
  static void check(bool holds, const std::string& what) {
    if (holds && !testing::Test::HasFailure()) return;
    throw std::runtime_error(join(what, " in ", Game::TagScene_ID, " at ", Game::Player_Pos.x, ' ', Game::Player_Pos.y,
                                  ", body ", Game::User_Num, ", conversation ", UI_NpcSay::NpcSay_Num));
  }
  static void checkQuest(int number, int stage) {
    check(quest(number) == stage, join("quest ", number, " is at ", quest(number), ", not ", stage));
  }

  // ---- getting about ----

  static void go(const std::string& area, const std::string& from) {
    goBy(area, join("OutDian_Scene_", from, "_To_", area));
  }
  static void goBy(const std::string& area, const std::string& arrival) {
    settle();
    play(join("travel Scene_", area, ' ', arrival, "\nwait 1.2"));
    settle();
  }
  // Reads what is on the screen, and closes it. To a question without this answer he gives the first.
  static void settle(const std::string& answer = "好的") {
    for (int line = 0; line < 400 && (UI_NpcSay::NpcSay_on || UI_All::Panel_3Jqv_Tip_on); ++line) {
      runSeconds(0.2f);
      if (UI_All::Panel_3Jqv_Tip_on)
        closeTips();
      else if (ui::findButton("Choice1"))
        play(join("press \"", ui::findButton(answer) ? answer : "Choice1", '"'));
      else
        play("key Space");
      runFrames(3);
    }
    check(!UI_NpcSay::NpcSay_on, "the talk does not end");
  }

  static void onFoot() {
    for (int attempt = 0; attempt < 10 && Game::inTank(); ++attempt) changeBody();  // not while it is tossed about
    check(Game::User_Num == kHunter, "he does not get out");
  }
  // Where he has left it.
  static void inTank() {
    if (Game::inTank()) return;
    const std::string area = plain().getText("TagScene_ID_Tank");
    if (Game::TagScene_ID != area)
      play(join("travel ", area, ' ', plain().getText("TagOutDian_ID_Tank"), "\nwait 1.2"));
    settle();
    check(bool(Game::Player_tank_obj_Tag), "his tank is gone");
    const Vec2 tank = Game::Player_tank_obj_Tag->place();
    for (int bearing = 0; bearing < 360 && !Game::inTank(); bearing += 60) {
      const Vec2 place = tank + direction(float(bearing)) * 1.2f;
      play(join("at ", place.x, ' ', place.y, "\nwait 0.5"));
      changeBody();
    }
    check(Game::inTank(), "he does not get in");
  }

  // From there, and on in that direction (0 up, clockwise), until the next area has taken him. Some gates let nobody
  // out of a fight, and all sleep after an arrival.
  static void walkInto(const std::string& area, Vec2 place, int bearing) {
    for (int attempt = 0; attempt < 6 && !standsIn("Scene_" + area); ++attempt) {
      runSeconds(3.2f);
      settle();
      shakeOff();
      play(join("at ", place.x, ' ', place.y, "\nstick ", float(bearing) + viewAngle(), " 1"));
      runUntil([&] { return Game::InTown || UI_NpcSay::NpcSay_on; }, 5);
      play("stick off");
      runUntil([&] { return standsIn("Scene_" + area); }, 5);
    }
    check(standsIn("Scene_" + area), "not let into " + area);
    runSeconds(1.2f);
    settle();
  }

  // Step by step at the pace of his friends, who follow his tracks. What comes at them on the way is seen to first.
  static void lead(Vec2 goal) {
    const auto isTogether = [] {
      return std::ranges::all_of(Game_Team::Apc, [](const Ref<Object>& companion) {
        return !companion || distance(companion->place(), Game::Player_Pos) < 6;
      });
    };
    const Pathfinder::Way way = Pathfinder().wayTo(goal, 1.5f);
    check(!way.empty(), join("no way to ", goal.x, ' ', goal.y));
    for (const Vec2 place : way) {
      int beats = 0;
      do strike("", kHisGround);
      while (Game::IsFire && ++beats < 100);
      play(join("at ", place.x, ' ', place.y, "\nwait 0.1"));
      runUntil(isTogether, 4);
    }
    holdFire();
  }

  // ---- people ----

  static void talk(int number, const std::string& answer = "好的") {
    settle();
    runUntil([=] { return bool(figure(number)); }, 5);
    check(bool(figure(number)), join("figure ", number, " is not there"));
    speakTo(figure(number), join("figure ", number), answer);
  }
  static void talkUntil(int number, int ofQuest, int stage, const std::string& answer = "好的") {
    for (int talks = 0; talks < 40 && quest(ofQuest) != stage; ++talks) talk(number, answer);
    checkQuest(ofQuest, stage);
  }
  static void hear() {
    overhear();
    check(true, "nobody speaks");
  }

  // Whoever has this conversation of his own, and no number.
  static void talkAbout(int conversation, const std::string& answer = "好的") {
    settle();
    const auto found = present<Apc_NpcSay>([&](const Apc_NpcSay& one) { return one.thisSay_Num == conversation; });
    check(!found.empty(), join("nobody to talk about ", conversation));
    speakTo(found.front(), join("the one with ", conversation), answer);
  }
  // Nobody talks while shots are fired.
  static void speakTo(const Ref<Object>& person, const std::string& name, const std::string& answer) {
    for (int attempt = 0; attempt < 4 && !UI_NpcSay::NpcSay_on; ++attempt) {
      closeTips();
      check(runUntil([] { return !Game::Player_State_Inaction; }, 60), "he does not come to");
      use(person, name);
    }
    check(UI_NpcSay::NpcSay_on, name + " says nothing");
    settle(answer);
    runSeconds(1.1f);  // people look at the quests once a second
  }
  static void tap(Vec2 place) {
    const Vec2 point = Camera::shown().front()->toScreen(place);
    play(join("tap ", toInt(point.x), ' ', toInt(point.y), "\nwait 0.5"));
  }
  // A tap on him, and the second answer.
  static void sendHome(const std::string& id) {
    for (int attempt = 0; attempt < 10 && Game_Team::isHired(id); ++attempt) {
      settle();
      const int slot = Game_Team::slotOf(Game_Team::rowOf(id));  // the others move up when one goes
      check(slot > 0 && Game_Team::Apc.at(slot), id + " is not in the team");
      tap(Game_Team::Apc.at(slot)->place());
      settle("解散");
    }
    check(!Game_Team::isHired(id), id + " does not go");
  }

  static void sendEverybodyHome() {
    for (const char* id : {"Nina", "Kaluo", "Louis", "Lina", "Palu", "Leo", "Kalan", "Luka"})
      if (Game_Team::isHired(id)) sendHome(id);
  }

  static void use(const Ref<Object>& thing, const std::string& name) {
    shakeOff();
    const float gap = Game::inTank() ? 2.1f : 1.1f;
    check(stepUpTo(thing, gap) || stepUpTo(thing, gap * 1.5f), name + " is out of reach");
    play("key E\nwait 0.2");
  }

  // ---- finds ----

  static void openChest(int number) {
    const auto found = present<Items_Display_GetBox>([&](const auto& one) { return one.This_Num == number; });
    check(!found.empty(), join("no chest ", number));
    use(found.front(), join("chest ", number));
    play("wait 1.5");
    settle();
  }
  // Only the scope of his tank shows it, and under too much armour he cannot use that.
  static void digUp(Vec2 place) {
    play(join("at ", place.x, ' ', place.y - 3, "\nwait 2"));
    if (!ui::findButton("Sniper")) {
      play("key X\nwait 0.6\npress \"拆卸装甲片\"\nwait 1");
      settle();
      runSeconds(2);
    }
    play("press \"Sniper\"\nwait 1.5");
    tap(place);
    settle();
    play("press \"Sniper\"");
  }
  // Wherever the area has some left, and waits for more to grow.
  static void gather(const std::string& item, int wanted) {
    for (int round = 0; round < 300 && count(item) < wanted; ++round) {
      const auto spots = present<Items_Collection_GetBox>([&](const Items_Collection_GetBox& spot) {
        return spot.GetValueMax > 0 && std::ranges::count(spot.GetItems, item) > 0;
      });
      settle();
      const Ref<Object> spot = spots.empty() ? nullptr : spots[std::size_t(round) % spots.size()];
      if (!stepUpTo(spot) && !stepUpTo(spot, 2.2f)) {
        runSeconds(5);
        continue;
      }
      play("key E");
      runSeconds(spot->get<Items_Collection_GetBox>().NeedTimer + 1.5f);
    }
    check(count(item) >= wanted, join(item, ": ", count(item), " of ", wanted));
  }

  // ---- fights ----

  // From close by, at whoever has this object name, or at anybody. On his ground he lets them come.
  static constexpr float kHisGround = INFINITY;
  static void fight(const Condition& isOver, const std::string& name = "", float reach = 9, float least = 1) {
    for (int beat = 0; beat < 3000 && !isOver(); ++beat) strike(name, reach, least);
    holdFire();
    if (hasOwnPurse && !isOver()) throw Defeat();  // he is out of shells
    check(isOver(), "the fight does not end");
  }
  // Some keep shooting from where nobody gets at them.
  static void shakeOff() {
    for (int beat = 0; beat < 200 && Game::IsFire; ++beat) strike("", 9);
    holdFire();
  }

 protected:
  static void strike(const std::string& name, float reach, float least = 1) {
    settle();
    if (hasOwnPurse && Game::Dead) throw Defeat();
    check(!Game::Dead, "he has fallen");
    hasOwnPurse ? takePacks() : patchUp();
    Ref<Object> foe = pickFoe(name);
    if (!foe) foe = pickFoe("");
    if (foe) approach(*foe, reach, foe->name == name ? least : 1);
    foe ? fireAt(foe) : input::feed::stick({});  // or he walks on, into whatever gate is there
    runSeconds(0.3f);
  }
  static void changeBody() {
    settle();
    play("key Tab\nwait 1.2");
  }

  // The towns where he and his tank were mended are passed over.
  static void patchUp() {
    RoleAttributes& own = Game::Player_obj->get<RoleAttributes>();
    if (own.Hp < own.Hp_max * 3 / 4) own.Hp = own.Hp_max;
    if (!Game::inTank()) return;
    Player& tank = *Player::own();
    tank.Naijiu_Weapon.fill(100);
    tank.Naijiu_Power = tank.Naijiu_Cpu = 100;
    tank.Bullet_Weapon = tank.BulletMax_Weapon;
  }

  // The largest he has, as often as they work.
  static void takePacks() {
    const RoleAttributes& own = Game::Player_obj->get<RoleAttributes>();
    const bool isHurt = own.Hp < own.Hp_max * 3 / 4;
    if (!Game::inTank()) {
      if (isHurt && UI_fire::Human_HPup_CD <= 0)
        takePack(1, {"Items_Human_Hp4", "Items_Human_Hp3", "Items_Human_Hp2", "Items_Human_Hp1"});
      if (Game::User_OnlyOne && UI_fire::Human_Power_CD <= 0) takePack(2, {"Items_Human_Power"});
      return;
    }
    if (isHurt && UI_fire::HPup_CD <= 0) takePack(1, {"Items_hp4", "Items_hp3", "Items_hp2", "Items_hp1"});
    if (own.Sp < (Game::Boss_on ? 6000 : 1000) && UI_fire::SPup_CD <= 0)
      takePack(2, {"Items_Armoredbag3", "Items_Armoredbag2", "Items_Armoredbag1"});
  }
  static void takePack(int quickKey, std::initializer_list<const char*> sizes) {
    const auto found = std::ranges::find_if(sizes, [](const char* size) { return count(size) > 0; });
    if (found == sizes.end()) return;
    plain().setText(QuickItems::bindingKey(quickKey), *found);
    play(join("key ", quickKey));
  }

  // The strongest of those who are near, since some bring others; or else the nearest.
  static Object* pickFoe(const std::string& name) {
    Object* best = nullptr;
    float least = INFINITY;
    for (Object* unit : peekTagged(Tag::Npc)) {
      const auto* its = unit->find<RoleAttributes>();
      if (!its || its->Hp < 1 || (!name.empty() && unit->name != name)) continue;
      const float away = distance(unit->place(), Game::Player_Pos);
      if (const float rank = away < 12 ? -float(its->Hp_max) : away; rank < least) least = rank, best = unit;
    }
    return best;
  }

  // To where he has a line on the foe: some keep their distance, hide behind walls, or are as wide as a house.
  static void approach(const Object& foe, float reach, float least) {
    if (reach == kHisGround) return;
    const Traveller& body = Game::inTank() ? kByTank : kOnFoot;
    const float far = Game::inTank() ? reach * 1.5f : reach;
    const Vec2 way = Game::Player_Pos - foe.place();
    const auto isOpen = [&](Vec2 place) {
      const std::vector<Collider*> near = overlapCircle(place, 2);
      return std::ranges::none_of(near, [](Collider* one) { return one->object().find<PlayerInTown>(); }) &&
             !castRay(place, foe.place(), {.layers = 1u << Layer::Scenery, .triggers = false});
    };
    if (length(way) < far && length(way) > least && isOpen(Game::Player_Pos)) return;
    for (const float share : {0.6f, 0.3f, 0.15f})
      for (int turn = 0; turn < 360; turn += 45) {
        const Vec2 place = foe.place() + rotated(normalized(way), float(turn)) * (least + (far - least) * share);
        if (body.canStandOn(groundAt(place)) && isOpen(place) && Pathfinder::isClear(place, body.radius * 1.2f, body))
          return play(join("at ", place.x, ' ', place.y));
      }
  }
  static void fireAt(const Ref<Object>& foe) {
    if (Game::inTank()) {
      Game::TagLock_NpcObj = foe;  // as a tap does
      const Player& own = *Player::own();
      if (!own.Fire_Weapon_on[1]) play("key K");
      const RoleAttributes* its = statsOf(foe);
      if (its && its->IsNeutral)
        play(join("stick toward ", foe->place().x, ' ', foe->place().y, " 0.1\nwait 0.3\nstick off"));
      const bool isWorthAShell = hasOwnPurse && own.Tag_obj == foe && its && its->Hp_max > 3000;
      if (isWorthAShell || (its && its->IsNeutral))  // no gun turns to the peaceful by itself
        for (const auto& [slot, key] : {std::pair{0, "key J"}, {2, "key L"}})
          if (own.Fire_Weapon_can[slot] && !own.Fire_Weapon_on[slot] && own.Bullet_Weapon[slot] > 0) play(key);
      return;
    }
    if (hasOwnPurse && Player_1::Skill_IsEnergyStorage) return chargeAt(*foe);
    const float bearing = viewAngle() - heading(Game::Player_Pos, foe->place(), 0);
    const bool isSpent = Player_1::own()->stats().Mp < Player_1::Skill_Mp;
    play(join("stick ", bearing, " 1\nwait 0.15\nstick off\nkey ", isSpent ? "J 0.3" : "K"));
  }
  // He walks up to the foe, and lets the blow go when it has gathered its full strength. Some machines stand behind
  // rails.
  static void chargeAt(const Object& foe) {
    const Vec2 way = foe.place() - Game::Player_Pos;
    const float reach = foe.get<RoleAttributes>().IsMechanics ? 4.5f : 1.5f;
    const bool isAtRim = !kOnFoot.canStandOn(groundAt(Game::Player_Pos + normalized(way)));
    input::feed::stick(isAtRim ? Vec2{} : rotated(normalized(way) * (length(way) > 1.2f ? 1 : 0.1f), -viewAngle()));
    input::feed::key(Key("K"), Player_1::Skill_IsEnergyStorage_power < 100 || length(way) > reach);
  }
  static void holdFire() {
    if (Game::inTank() && Player::own()->Fire_Weapon_on[1]) play("key K");
    if (!Game::inTank()) input::feed::key(Key("K"), false);
    input::feed::stick({});
  }
};
