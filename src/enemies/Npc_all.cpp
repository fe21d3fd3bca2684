#include "enemies/Npc_all.h"

#include <algorithm>
#include <limits>
#include <map>

#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Game_EventTimer.h"
#include "units/Fighter.h"

namespace {

struct Span {
  int least = 0, most = std::numeric_limits<int>::max();

  bool contains(int value) const { return value >= least && value <= most; }
  void fields(Fields& f) {
    f("least", least);
    f("most", most);
  }
};

struct KeySpan {
  std::string key;
  Span span;

  bool holds() const { return span.contains(plain().getInt(key)); }
  void fields(Fields& f) {
    f.required("key", key);
    span.fields(f);
  }
};

// A row of data/tables/unit_slots.yaml, which explains the fields.
struct Slot {
  enum class Where { Anywhere, Outdoors, Day, Dark };

  std::string unit, timer;
  bool coin = false, calm = false, ownPlace = false, never = false;
  std::vector<KeySpan> needs, unless;
  Where where = Where::Anywhere;
  std::vector<Span> hours;
  int scatter = 0, escort = 0;

  void fields(Fields& f) {
    f.required("unit", unit);
    f("timer", timer);
    f("coin", coin);
    f("needs", needs);
    f("unless", unless);
    f("where", where, {"anywhere", "outdoors", "day", "dark"});
    f("hours", hours);
    f("calm", calm);
    f("ownPlace", ownPlace);
    f("scatter", scatter);
    f("escort", escort);
    f("never", never);
  }

  bool suitsPlace() const {
    switch (where) {
      case Where::Outdoors: return !Game::InSide_on;
      case Where::Day: return !Game::InNight_on;
      case Where::Dark: return Game::InSide_on || Game::InNight_on;
      default: return true;
    }
  }

  bool isOpen() const {
    if (never || (coin && !oneIn(2))) return false;
    if (const int* left = Game_EventTimer::named(timer); left && *left > 0) return false;
    if (!std::ranges::all_of(needs, &KeySpan::holds) || std::ranges::any_of(unless, &KeySpan::holds)) return false;
    const auto isNow = [](const Span& window) { return window.contains(Game::Game_date_hour); };
    return suitsPlace() && (hours.empty() || std::ranges::any_of(hours, isNow));
  }
};

const std::map<int, Slot>& table() {
  static const auto slots = readTable<std::map<int, Slot>>("tables/unit_slots");
  return slots;
}

const DataCheck check("unit slots", [](Problems& problems) {
  for (int id = 0; id < std::max(Npc_all::slotCount(), int(Npc_all::slots.size())); ++id)
    problems.require(table().contains(id), join("no slot ", id));
  for (const auto& [id, slot] : table())
    problems.require(slot.timer.empty() || Game_EventTimer::named(slot.timer), join("no timer ", slot.timer));
});

}  // namespace

COMPONENT(Npc_all);

int Npc_all::slotCount() { return int(table().size()); }

Object* Npc_all::templateOf(int slot) {
  const auto row = table().find(slot);
  return row == table().end() ? nullptr : findTemplate(row->second.unit);
}

const std::string& Npc_all::nameOf(int slot) { return table().at(slot).unit; }

// Not in `started`: the first area spawns before the world has switched all its controllers on.
void Npc_all::created() {
  Npc_Obj_temp.clear();
  slots.resize(std::max(slots.size(), table().size()));  // never less: the named ones are referred to
  for (int id = 0; id < slotCount(); ++id) slots[id] = Npc_Obj_temp.emplace_back(table().at(id).unit);
}

void Npc_all::Npc_Instantiate(int Npc_ID, Vec2 Npc_v3, float Npc_Rot) {
  const int id = Npc_ID > 0 && Npc_ID < slotCount() ? Npc_ID : 0;
  const Slot& slot = table().at(id);
  const Object* unit = slots[id].get();
  if (!unit || !slot.isOpen()) return;

  Vec2 place = slot.ownPlace ? unit->place() : Npc_v3;
  if (slot.scatter > 0) {
    place.x += float(randomInt(-slot.scatter, slot.scatter));
    place.y += float(randomInt(-slot.scatter, slot.scatter));
  }
  Object& spawned = instantiate(*unit, place, Npc_Rot);
  if (slot.scatter > 0) keepWithinWalls(spawned, Npc_v3);
  if (slot.calm) spawned.get<RoleAttributes>().IsKeepFight = false;
  if (slot.escort != 0) Npc_Instantiate(slot.escort, Npc_v3, Npc_Rot);
}
