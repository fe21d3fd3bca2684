/*
 * Stages an appearance when a saved quest value and the player's distance allow it. Map_Apc_Open
 * hides its figure at the start, reads stage and distance about once a second, counts down its
 * delay while the conditions hold, and then runs the first fitting row of its case. The rows come
 * from a table and say what to save, show, look at, create and talk about. Smaller components
 * beside it hide objects by arrival, call dogs or just hold settings.
 */
#include "areas/objects/Map_Apc_Open.h"

#include <algorithm>
#include <map>

#include "areas/objects/Fittings.h"
#include "core/Game.h"
#include "core/Pacing.h"
#include "core/view/MainCamera.h"
#include "dialogue/Script.h"
#include "dialogue/UI_NpcSay.h"
#include "enemies/Npc_all.h"
#include "enemies/creatures/Npc_BoxingKangaroo.h"
#include "hud/UI_fire.h"
#include "party/dogs/Apc_Dog.h"

COMPONENT(Map_Apc_Open);

namespace {

struct Stage {
  std::string key;
  int least = 0;
  std::optional<int> most;

  // Without most the value must equal least: least 3 alone accepts only 3, while least 3 with most
  // 5 accepts 3 to 5.
  bool holds() const {
    const int value = plain().getInt(key);
    return value >= least && value <= most.value_or(least);
  }
  void fields(Fields& f) {
    f.required("key", key);
    f.required("least", least);
    f("most", most);
  }
};

struct Entrance {
  std::string unit;
  std::optional<Vec2> place;

  void fields(Fields& f) {
    f.required("unit", unit);
    f("place", place);
  }
};

// Searches root objects only. One that is already doomed does not count, so the caller makes a new
// one instead of moving it.
Object* onStage(const std::string& unit) {
  for (Object* present : rootObjects())
    if (present->name == unit && !present->isDoomed()) return present;
  return nullptr;
}

// Hides some objects from whoever came by a certain arrival.
class Map_Apc_Close : public Component {
 public:
  std::vector<Ref<Object>> Obj;
  std::string TagOutDian_ID;
  Ref<Object> TagOutDian_obj;

  void fields(Fields& f) override {
    f("Obj", Obj);
    f("TagOutDian_ID", TagOutDian_ID);
    f("TagOutDian_obj", TagOutDian_obj);
  }

  void started() override {
    TagOutDian_ID = arrivalNamed(TagOutDian_ID, TagOutDian_obj);
    // An empty id is ruled out first, or a component that names no arrival would hide its objects
    // whenever the current arrival is empty too.
    if (TagOutDian_ID.empty() || TagOutDian_ID != Game::TagOutDian_ID) return;
    for (const Ref<Object>& hidden : Obj) showIfSet(hidden, false);
  }
};
COMPONENT(Map_Apc_Close);

// Somebody who calls the town's dogs now and then.
class Map_Apc_CallPet : public Component {
 public:
  float CallTimer = 0;          // s between calls; 0 stands for 10
  std::string TagScripts_name;  // whom he calls; empty: he is silent

  void fields(Fields& f) override {
    f("CallTimer", CallTimer);
    f("TagScripts_name", TagScripts_name);
  }

  void step() override {
    // hasPassed comes last, so the time between calls runs only while the action is not stopped
    // and somebody is named.
    if (Game::ActionStop || TagScripts_name.empty() || !hasPassed(timer, CallTimer == 0 ? 10 : CallTimer)) return;
    UI_fire::Say_CallPet_on = true;
    UI_fire::Tip(UI_fire::Color_White, "过来", object().place(), 1);
    if (TagScripts_name == "Apc_Dog") Apc_Dog::ApcCallCome_v3 = object().place();
  }

 private:
  float timer = 0;
};
COMPONENT(Map_Apc_CallPet);

// Marks a place where chance decides what one meets, with its odds, hours and day. It does nothing itself.
class Map_Apc_RandomOpen : public Component {
 public:
  int Roll_Max = 0, Hour_min = 0, Hour_max = 0, Day = 0;

  void fields(Fields& f) override {
    f("Roll_Max", Roll_Max);
    f("Hour_min", Hour_min);
    f("Hour_max", Hour_max);
    f("Day", Day);
  }
};
COMPONENT(Map_Apc_RandomOpen);

}  // namespace

// A row of the table, which explains the fields.
struct Map_Apc_Open::Case {
  enum class Figure { Hidden, Shown, Needed };

  std::vector<Stage> needs;
  std::optional<Stage> sets;
  Figure figure = Figure::Hidden;
  std::optional<float> lookFrom;
  std::vector<Entrance> creates;
  bool spawns = false;
  int talk = 0;

  void fields(Fields& f) {
    f("needs", needs);
    f("sets", sets);
    f("figure", figure, {"hidden", "shown", "needed"});
    f("lookFrom", lookFrom);
    f("creates", creates);
    f("spawns", spawns);
    f("talk", talk);
  }

  // The table is read once, at the first use, and kept, so the returned reference stays valid. A
  // number without an entry falls back to case 0, which the table must therefore contain, or at
  // throws.
  static const std::vector<Case>& numbered(int number) {
    static const auto table = readTable<std::map<int, std::vector<Case>>>("tables/appearances");
    return table.at(table.contains(number) ? number : 0);
  }
};

std::string arrivalNamed(const std::string& TagOutDian_ID, const Ref<Object>& TagOutDian_obj) {
  return TagOutDian_ID.empty() && TagOutDian_obj ? replaceAll(TagOutDian_obj->name, "(Clone)", "") : TagOutDian_ID;
}

void Map_Apc_Open::fields(Fields& f) {
  f("FeederTask_Save", FeederTask_Save);
  f("Tag_TaskNum", Tag_TaskNum);
  f("Delay_timer", Delay_timer);
  f("lastStage", lastStage);
  f("within", within);
  f("patient", patient);
  f("Num", Num);
  f("Apc_obj", Apc_obj);
  f("Npc_InstantiateID", Npc_InstantiateID);
  f("Npc_InstantiateCsys", Npc_InstantiateCsys);
  f("Npc_InstantiateCsys_ByPlayer", Npc_InstantiateCsys_ByPlayer);
}

void Map_Apc_Open::validate(Problems& problems) {
  problems.require(!FeederTask_Save.empty(), "needs the key FeederTask_Save to watch");
  problems.require(Apc_obj || Case::numbered(Num).front().figure != Case::Figure::Needed,
                   join("case ", Num, " needs an Apc_obj"));
  problems.require(Apc_obj != object(), "it would hide itself: Apc_obj must be another object");
  for (const Case& row : Case::numbered(Num)) {
    problems.require(row.talk == 0 || script::exists(script::Kind::ConversationId, double(row.talk)),
                     join("there is no conversation ", row.talk));
    // With a slot number set, every row of the case must spawn, since which row will run is not
    // known before the moment comes.
    problems.require(Npc_InstantiateID == 0 || (row.spawns && Npc_all::templateOf(Npc_InstantiateID)),
                     join("case ", Num, " cannot spawn slot ", Npc_InstantiateID));
    for (const Entrance& entrance : row.creates)
      problems.require(hasTemplate(entrance.unit), "there is no unit " + entrance.unit);
  }
}

void Map_Apc_Open::started() {
  ReTurn = true;
  showIfSet(Apc_obj, false);
}

void Map_Apc_Open::lateFrame() {
  if (on) return;
  // Between readings, stage and distance may be a second old. ReTurn forces a reading early; it is
  // shared, so whoever serves it clears it for the others.
  if (hasPassed(timer, 1) || ReTurn) {
    ReTurn = false;
    timer = 0;
    toPlayer_V3 = distance(Game::Player_Pos, object().place());
    FeederTask_Num = plain().getInt(FeederTask_Save);
  }
  if (Npc_InstantiateCsys_ByPlayer) Npc_InstantiateCsys = Game::Player_Pos;
  // Stage 3 with lastStage 0 answers to 3 only; with lastStage 5 it answers to 3, 4 and 5.
  if (FeederTask_Num < Tag_TaskNum || FeederTask_Num > std::max(Tag_TaskNum, lastStage)) return;
  // This only pauses the delay: the part already waited is kept when the player comes back or the
  // talk ends.
  if (toPlayer_V3 > within || (patient && UI_NpcSay::NpcSay_on)) return;
  Delay_timer -= frameTime();
  if (Delay_timer > 0) return;

  // Spent before a row is sought, so if none fits, nothing happens and it does not try again. Rows
  // are tried in order, and empty needs hold at any time, so a row without needs belongs last.
  on = true;
  for (const Case& row : Case::numbered(Num))
    if (std::ranges::all_of(row.needs, &Stage::holds) && (Apc_obj || row.figure != Case::Figure::Needed))
      return run(row);
}

void Map_Apc_Open::run(const Case& chosen) const {
  // Here least is the value to write; most plays no part.
  if (chosen.sets) plain().setInt(chosen.sets->key, chosen.sets->least);
  if (chosen.figure != Case::Figure::Hidden) showIfSet(Apc_obj, true);
  if (chosen.lookFrom && toPlayer_V3 >= *chosen.lookFrom) MainCamera::LookAtTag(Apc_obj->place());
  if (chosen.spawns && Npc_InstantiateID != 0) Npc_all::Npc_Instantiate(Npc_InstantiateID, Npc_InstantiateCsys, 0);
  // A unit already on stage is moved, not doubled, and its IsTask is left alone; only a new
  // Npc_BoxingKangaroo gets it. Without a place of its own a unit goes to Npc_InstantiateCsys,
  // which may be the player's position.
  for (const auto& [unit, place] : chosen.creates) {
    if (Object* present = onStage(unit)) {
      present->place(place.value_or(Npc_InstantiateCsys));
    } else if (auto* boxer = instantiate(load(unit), place.value_or(Npc_InstantiateCsys)).find<Npc_BoxingKangaroo>()) {
      boxer->IsTask = true;
    }
  }
  if (chosen.talk != 0) UI_NpcSay::Say(chosen.talk);
}
