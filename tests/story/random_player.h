#pragma once
// A player who does whatever comes into his head: drives about, fires, walks up to things and uses them, gets in and
// out, and presses every button he sees. All he does is lines of a play script, noted down before they are played.
#include <algorithm>
#include <fstream>
#include <random>

#include "areas/lodia/Map_LodiaPredator_RotateLadder.h"
#include "areas/pathfinder.h"
#include "combat/hit/RoleAttributes.h"
#include "core/Game_ToScene.h"
#include "core/Locations.h"
#include "core/PlayerInTown.h"
#include "core/yard.h"
#include "dialogue/UI_NpcSay.h"
#include "dialogue/visiting.h"
#include "engine/draw/camera.h"
#include "engine/loop.h"
#include "engine/ui/button.h"
#include "engine/ui/scene.h"
#include "hud/Steering.h"
#include "items/UseTarget.h"
#include "menus/VehicleView.h"
#include "party/Game_Team.h"

class RandomPlayer {
 public:
  struct ProgramEnded {};

  RandomPlayer(std::uint64_t seed, std::ostream& record) : dice_(seed), record_(record) {}

  int roll(int below) { return int(dice_() % std::uint64_t(below)); }
  template <class List>
  auto any(const List& list) {
    return *(std::begin(list) + roll(int(std::size(list))));
  }

  // What does not work out is no fault: a button may be gone by now.
  void act(const std::string& line) {
    constexpr int kPatience = 120;  // s of the real clock; whoever needs more hangs
    record_ << line << std::endl;
    alarm(kPatience);
    const double before = realTime();
    const bool ended = runScript(line).find("the program ended") != std::string::npos;
    noteDown(realTime() - before);
    if (ended) throw ProgramEnded();
    lookRound();
  }

  // Where he has been by which body, and what he has opened there, below all that he did.
  void sumUp() const {
    for (const auto& [where, seconds] : spent_)
      if (seconds > 2) record_ << "# " << where << ' ' << toInt(float(seconds)) << " s\n";
    record_ << "# opened";
    for (const std::string& panel : opened_) record_ << ' ' << panel;
    record_ << std::endl;
  }

  void playFor(float seconds) {
    for (const double until = realTime() + seconds; realTime() < until;) {
      if (isHeld() && roll(10) > 0)
        useThePanel();
      else
        roam();
    }
    act("stick off");
  }

  void pressInTheMenu(const std::string& caption) {
    for (const std::string& line : {std::string("press Menu"), std::string("wait 0.5"), "press \"" + caption + '"'})
      act(line);
    act("wait 3");
  }

  // Gets rid of whatever holds him, and leaves the area by any gate. False when there is no way for him; in a fight
  // there always is one.
  bool getsAway() {
    if (!getsFree() && !getsFree()) return false;  // somebody may just have begun to talk
    act("stick off");
    if (Game::IsInDream_on) return wakes();
    for (int minute = 0; minute < 10 && Game::InShip_on && isShipSailingHome(storedShipID()); ++minute) act("wait 60");
    if (Game::InShip_on && getsFree()) pressInTheMenu("外部");
    if (Game::InShip_on) return false;
    act("wait 3.5");  // the gates sleep
    return leaves() || (changesBody() && leaves()) || (climbs() && leaves()) || isTakenElsewhere() || Game::IsFire;
  }

  // The settings have a button for those who are lost. It must help everybody but a beginner.
  bool callsForHelp() {
    for (int i = 0; i < 3; ++i) {
      getsFree();
      if (UI_All::Scene_Device_Lift_on) act("press Exit");
      act("wait 5");  // the world may have been opened just now
      for (const char* line : {"press Menu", "wait 0.5", "press 游戏设置", "wait 0.3", "press 重置位置", "wait 8"})
        act(line);
      if (Game::TagScene_ID == Game::kHomeArea) return true;
    }
    return false;
  }

  // Gets out of his vehicle, or into his tank.
  bool changesBody() {
    const int before = Game::User_Num;
    getsFree();
    if (before == kHunter && !stepUpTo(Game::Player_tank_obj_Tag)) return false;
    act("stick off");
    act("press Board");
    act("wait 1.2");
    return Game::User_Num != before;
  }

 private:
  static bool isHeld() {
    const bool isAtDevice = UI_All::SetDevice_on && !UI_All::Scene_Device_Lift_on;  // a lift's panel is always open
    return Game::Dead || isPanelOpen() || Game::Stop || input::isTyping() || isAtDevice;
  }

  static const Traveller& ownKind() { return Game::User_Num == kShip ? kByShip : Game::inTank() ? kByTank : kOnFoot; }

  void noteDown(double seconds) {
    spent_[join(Game::TagScene_ID, ' ',
                Game::Dead         ? "dead"
                : Game::Player_obj ? Game::Player_obj->name
                                   : "nobody")] += seconds;
    for (const auto& placed : engine::ui::placeWidgets())
      for (const Object* at = &placed.widget->object(); at; at = at->parent())
        if (at->name.starts_with("Panel_") && hasTemplate(at->name)) opened_.insert(at->name);
  }

  // What no input may ever do to the world.
  void lookRound() const {
    const auto expect = [](bool holds, const std::string& what) {
      if (!holds)
        throw std::runtime_error(join(what, " in ", Game::TagScene_ID, " at ", Game::Player_Pos.x, ' ',
                                      Game::Player_Pos.y, ", body ", Game::User_Num));
    };
    expect(loop::faultCount() == 0, "a fault");
    if (!Game::Player_obj || !standsIn(Game::TagScene_ID)) return;
    const Vec2 place = Game::Player_obj->place();
    expect(std::isfinite(place.x) && std::isfinite(place.y), "the body is nowhere");
    if (const auto* stats = Game::Player_obj->find<RoleAttributes>())
      expect(stats->Hp <= stats->Hp_max && stats->Sp >= 0, join("health ", stats->Hp, " of ", stats->Hp_max));
    for (const Ref<Object>& unit : Game::Npc_all)
      if (unit) expect(std::isfinite(unit->place().x + unit->place().y + unit->angle()), unit->name + " is nowhere");
    if (place.x >= Game::kOutOfWorld || Game::Dead || Game_ToScene::IsFixed) return;
    const std::set<std::string> ground = groundAt(place);
    expect(ownKind().canStandOn(ground) || ground.contains(Tag::AirFall), "he stands where he cannot");
  }

  // ---- panels and talks ----

  struct Control {
    Vec2 place;
    std::string name;  // its parent's, its own and its caption
  };
  std::vector<Control> controls() const {
    std::vector<Control> found;
    const auto& all = engine::ui::placeWidgets();
    for (const auto& placed : all) {
      if (placed.overChildren || !placed.widget->isControl() || !placed.isInSight()) continue;
      const Vec2 middle = placed.at.box.centre();
      const auto top = std::find_if(all.rbegin(), all.rend(), [&](const auto& one) { return one.catches(middle); });
      if (top == all.rend() || top->widget != placed.widget) continue;
      const Object& object = placed.widget->object();
      const auto* button = object.find<engine::ui::Button>();
      found.push_back({middle, join(object.parent() ? object.parent()->name : "", '/', object.name, '/',
                                    button ? button->text : "")});
    }
    return found;
  }
  void tap(Vec2 place) { act(join("tap ", toInt(place.x), ' ', toInt(place.y))); }
  // Most often what he has tried least.
  void pressAnything() {
    std::vector<Control> all = controls();
    if (all.empty()) return;
    std::ranges::shuffle(all, dice_);
    const auto tries = [this](const Control& control) { return pressed_[control.name]; };
    const Control& chosen = roll(3) > 0 ? *std::ranges::min_element(all, {}, tries) : all.front();
    ++pressed_[chosen.name];
    tap(chosen.place);
  }

  void useThePanel() {
    static constexpr const char* kNames[] = {
        "阿铁", "a", "", "[FF0000]红", "一二三四五六七八九十一二三四五六七八九十", "😀 \\ %s"};
    if (input::isTyping() && roll(2) == 0) act(join("type \"", any(kNames), '"'));
    const int choice = roll(20);
    if (choice < 14) pressAnything();
    if (choice >= 14 && choice < 17) act("key Space");
    if (choice == 17) act("key Escape");
    if (choice == 18) act("key Return");
    if (choice == 19) tap({float(roll(1280)), float(roll(720))});
    act(join("wait ", roll(4) * 0.1f));
  }

  // Some popups let the world run on.
  bool isCovered() const {
    const auto isMenu = [](const Control& control) { return control.name == "Side/Menu/"; };
    return !UI_All::Scene_Device_Lift_on && std::ranges::none_of(controls(), isMenu);
  }
  bool getsFree() {
    for (int i = 0; i < 100 && (isHeld() || isCovered()); ++i) putAway();
    if (Game::Pet_UseSee_on) act("press Link");
    if (Game::Player_Sniper) act("press Sniper");
    if (Game::BackUp) act("press Gear");
    return !isHeld();
  }
  // Most windows close at their top right corner. A talk has to be read to its end.
  void putAway() {
    if (Game::Dead) act("wait 1");
    // Time stands still until the companion has his order.
    if (Game_Team::SetMovePos_obj && !isPanelOpen()) tap({640, 250});
    const std::vector<Control> all = controls();
    const int choice = roll(10);
    const auto toTheCorner = [](const Control& control) { return control.place.x - control.place.y; };
    if (choice < 4 && UI_NpcSay::NpcSay_on)
      act("press Next");
    else if (choice < 4 && !all.empty())
      tap(std::ranges::max_element(all, {}, toTheCorner)->place);
    else if (choice < 6)
      pressAnything();
    else
      act(any(std::array{"press \"确定\"", "key Space", "key Escape", "key Return"}));
    act("wait 0.3");
  }

  // ---- the world ----

  void roam() {
    // Whoever turns up, but not in a cabin or a bar, where a giant would leave no room for him.
    if (roll(50) == 0 && !Game::Safe_on) act(join("spawn ", 1 + roll(189), ' ', roll(17) - 8, ' ', roll(17) - 8));
    static constexpr const char* kKeys[] = {"J", "K",   "L", "I", "O",  "H",  "E",         "J", "K",      "L",
                                            "E", "Tab", "R", "T", "X",  "Z",  "C",         "V", "B",      "N",
                                            "P", "U",   "1", "2", "F1", "F2", "LeftShift", "M", "Escape", "Space"};
    const int choice = roll(20);
    if (choice < 7) {
      act(join("stick ", roll(360), ' ', any(std::array{0.3f, 1.f, 1.f})));
      act(join("wait ", 0.2f + float(roll(12)) * 0.2f));
    } else if (choice < 13) {
      act(join("key ", any(kKeys), ' ', any(std::array{0.f, 0.1f, 0.5f, 1.2f})));
    } else if (choice < 15) {
      tap({float(roll(1280)), float(roll(720))});
    } else if (choice < 16) {
      pressAnything();
    } else {
      callOnSomething();
    }
  }

  // He is spared the way to it, if there is one.
  bool stepUpTo(const Ref<Object>& thing) {
    if (!thing || !Game::Player_obj) return false;
    const std::optional<Vec2> place = Game::User_Num == kShip ? berthAt(thing->place()) : wayEndAt(thing->place());
    if (!place) return false;
    act(join("at ", place->x, ' ', place->y));
    goToward(thing->place());
    return true;
  }
  void goToward(Vec2 place) {
    if (Game::KeyCode_Num != kTapToMove) return act(join("stick toward ", place.x, ' ', place.y, " 1"));
    act("wait 0.1");  // the camera follows
    const Vec2 middle{640, 360}, way = Camera::shown().front()->toScreen(place) - middle;
    tap(middle +
        way / std::max({1.f, std::abs(way.x) / 340, std::abs(way.y) / 210}));  // clear of the buttons at the rim
  }
  std::optional<Vec2> wayEndAt(Vec2 goal) {
    const float gap = Game::inTank() ? 2.2f : 1.1f;
    const Pathfinder::Way way = pathfinder_.wayTo(goal, gap);
    if (!way.empty()) return way.back();
    if (distance(goal, Game::Player_Pos) < gap * 1.5f) return Game::Player_Pos;
    return std::nullopt;
  }
  // On his side of the area's edge.
  static std::optional<Vec2> berthAt(Vec2 goal) {
    const Query edges{.layers = 1u << Layer::AreaEdge, .triggers = false};
    for (int bearing = 0; bearing < 360; bearing += 30)
      if (const Vec2 place = goal + direction(float(bearing)) * 5; kByShip.canStandOn(groundAt(place)) &&
                                                                   Pathfinder::isClear(place, 2.5f, kByShip) &&
                                                                   !castRay(Game::Player_Pos, place, edges))
        return place;
    return std::nullopt;
  }

  void callOnSomething() {
    if (!standsIn(Game::TagScene_ID)) return act("wait 0.3");
    std::vector<Ref<Object>> things;
    for (const auto& some : {present<UseTarget>([](const UseTarget&) { return true; }),
                             present<Apc_NpcSay>([](const Apc_NpcSay&) { return true; }),
                             present<PlayerInTown>([](const PlayerInTown&) { return true; }),
                             present<RoleAttributes>([](const RoleAttributes&) { return true; })})
      if (!some.empty()) things.push_back(any(some));
    if (things.empty()) return;
    const Ref<Object> thing = any(things);
    if (!stepUpTo(thing)) return;
    act(thing && thing->find<PlayerInTown>() ? "wait 1.5" : "wait 0.3");
    act("stick off");
    act("key E");
  }

  // ---- the way out ----

  bool leaves() {
    pathfinder_.forget();  // a door may have opened
    for (const Ref<Object>& gate : present<PlayerInTown>([](const PlayerInTown& one) { return !one.IsClose; })) {
      if (!gate || !stepUpTo(gate)) continue;
      const int beats = Game::User_Num == kShip ? 50 : 12;  // a ship has to come about
      for (int i = 1; i <= beats && !Game_ToScene::isUnderWay(); ++i) {
        act("wait 0.25");
        if (i % 4 == 0 && gate) goToward(gate->place());
      }
      const bool through = Game_ToScene::isUnderWay();
      act("stick off");
      if (through) return true;
    }
    return false;
  }
  // The doors of the turning ladder are at its ends.
  bool climbs() {
    if (!Game::Scene_TagObj || !Game::Scene_TagObj->find<Map_LodiaPredator_RotateLadder>()) return false;
    for (int step = 0; step < Map_LodiaPredator_RotateLadder::kTopStep + 4; ++step) {
      const Vec2 place = direction(45 + 90.f * float(step)) * 6;
      act(join("at ", place.x, ' ', place.y));
      act("wait 0.1");
    }
    return true;
  }
  // By a lift, a pad or a lever, or out of a nook into which he has squeezed himself.
  bool isTakenElsewhere() {
    const std::string area = Game::TagScene_ID;
    for (int i = 1; i <= 400 && Game::TagScene_ID == area; ++i) {
      const int choice = roll(8);
      if (isHeld()) {
        putAway();
      } else if (i % 100 == 0) {
        if (getsFree() && leaves()) return true;
        changesBody();
      } else if (choice < 3) {
        callOnSomething();
      } else if (choice < 5) {
        act("press Exit");  // a lift
      } else if (choice == 5) {
        pressAnything();
      } else {
        if (Game::KeyCode_Num == kTapToMove)
          tap({float(roll(1280)), float(roll(720))});
        else
          act(join("stick ", roll(360), " 1"));
        act("wait 0.7");
      }
    }
    return Game::TagScene_ID != area || (getsFree() && leaves());
  }
  bool wakes() {
    for (int i = 0; i < 20 && Game::IsInDream_on; ++i) putAway();
    return !Game::IsInDream_on;
  }
  std::mt19937_64 dice_;
  std::ostream& record_;
  Pathfinder pathfinder_;
  std::map<std::string, int> pressed_;
  std::map<std::string, double> spent_;  // seconds
  std::set<std::string> opened_;
};
