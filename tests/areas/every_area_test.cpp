// What must hold for any area. A new one joins by its file.
#include <algorithm>

#include "areas/reach.h"
#include "combat/hit/RoleAttributes.h"
#include "core/Arrival.h"
#include "core/Game_Scene.h"
#include "core/Game_ToScene.h"
#include "core/PlayerInTown.h"
#include "core/yard.h"
#include "dialogue/Apc_NpcSay.h"
#include "engine/draw/screen.h"
#include "engine/loop.h"

namespace {

// Not solid for good: beaten, blown up or opened.
constexpr const char* kGiveWay[] = {"Scene_CanHit_obj", "Scene_Device",        "Scene_Use_obj",
                                    "Map_Apc_Open",     "Scene_door",          "Map_MonsterTunnel2_door",
                                    "Map_Kushatlo",     "Scene_door_ByTagObj", "Scene_MobileStation_obj"};
// Used by touching them.
constexpr const char* kTouched[] = {"PlayerInTown", "NpcSay_on", "Apc_NpcSay", "Items_Display_GetBox",
                                    "Items_Collection_GetBox"};

bool has(const Object& object, const char* component) { return object.find(*Type::named(component)) != nullptr; }
bool hasAny(const Object& object, std::span<const char* const> components) {
  return std::ranges::any_of(components, [&](const char* component) { return has(object, component); });
}

bool hasBelow(const Object& object, const char* component) {
  return has(object, component) ||
         std::ranges::any_of(object.children(), [&](const Object* child) { return hasBelow(*child, component); });
}

void clearTheWay(Object& object) {
  const auto* figure = object.find<Apc_NpcSay>();
  const bool leaves = figure ? figure->maxTask_Num > 0 || figure->maxFeederTask_Num > 0 : has(object, "RoleAttributes");
  if (leaves || hasAny(object, kGiveWay))
    object.eachBelow<Collider>([](Collider& collider) { collider.trigger(true); });
  for (Object* child : object.children()) clearTheWay(*child);
}

std::vector<std::string> allAreas() {
  std::vector<std::string> areas = dataFilesIn("areas");
  std::erase_if(areas, [](const std::string& name) { return !name.starts_with("Scene_"); });
  return areas;
}

class EveryArea : public testing::TestWithParam<std::string> {
 protected:
  void SetUp() override {
    for (const std::string& name : dataFilesIn("arrivals"))
      if (Arrival::areaOf(name) == GetParam()) arrivals.push_back(&load(name));
    ASSERT_TRUE(isEnteredInItsMiddle() || !arrivals.empty()) << "no arrival lies in it";
  }

  // As a lift's cabin and a tale that is only told are.
  bool isEnteredInItsMiddle() const {
    return has(load(GetParam()), "Map_NewGrey_Lift") || hasBelow(load(GetParam()), "Map_DreamStory");
  }

  const Traveller& bodyAt(Vec2 place) const {
    const std::set<std::string> ground = groundAt(place);
    if (kByShip.canStandOn(ground)) return kByShip;
    return kByTank.canStandOn(ground) && load(GetParam()).get<Game_Scene>().Tank_Or_Human != 1 ? kByTank : kOnFoot;
  }

  // Nobody drives out of a house, or out of a lift for people.
  const Traveller& bodyArriving(const Object& arrival) const {
    const std::string name = arrival.name.substr(std::string_view("OutDian_").size());
    const Object* origin = findTemplate(areaPath(name.substr(0, name.find("_To_"))));
    const bool onFoot =
        name.find("Human_Lift") != name.npos || (origin && origin->get<Game_Scene>().Tank_Or_Human == 1);
    return onFoot ? kOnFoot : bodyAt(arrival.place());
  }

  const Traveller& bodyFor(const Object& thing) const {
    const auto* gate = thing.find<PlayerInTown>();
    if (gate && gate->User_Num == kShipsOnly) return kByShip;
    return gate && (gate->User_Num == kOnFootOnly || gate->inSize == 1) ? kOnFoot : bodyAt(thing.place());
  }

  // From the first arrival that the body can stand on, and from those that lie apart. Islets are landed on.
  const Reach& reachOf(const Traveller& body) {
    const auto [entry, isNew] = reaches.try_emplace(&body, body);
    bool begun = false;
    for (const Object* arrival : isNew ? arrivals : decltype(arrivals)()) {
      const bool apart = arrival->find<Arrival>() && arrival->get<Arrival>().apart;
      if (body.canStandOn(groundAt(arrival->place())) && (apart || !std::exchange(begun, true)))
        entry->second.spreadFrom(arrival->place());
    }
    if (isNew && !begun && &body != &kByShip) entry->second.spreadFromGangways(reachOf(kByShip));
    return entry->second;
  }

  void expectAllInReach() {
    reaches.clear();
    Object& area = spawn(GetParam());
    clearTheWay(area);
    for (const Object* arrival : arrivals) {
      const Traveller& body = bodyArriving(*arrival);
      const float rollsOn = &body == &kOnFoot ? 2 : 8;
      for (float rolled = 0; rolled <= rollsOn; rolled += Reach::kCell)
        ASSERT_TRUE(reachOf(body).includes(arrival->place() + arrival->up() * rolled))
            << body.name << " is cut off or stuck " << rolled << " after " << arrival->name;
    }
    expectInReach(area);
    destroy(area);
    runFrames(1);
  }

  void expectInReach(const Object& object) {
    if (!object.isActive()) return;
    const bool isSpawnPoint = has(object, "Npc_Instantiate");
    if (isSpawnPoint || hasAny(object, kTouched)) {
      const Traveller& body = bodyFor(object);
      const auto gets = [&](const Traveller& who) {
        return isSpawnPoint ? reachOf(who).includes(object.place()) : reachOf(who).touches(object.get<Collider>());
      };
      // Where no ship comes, what lives in the water is shot at or fished from the shore.
      const bool fromShore = &body == &kByShip && !object.find<PlayerInTown>();
      EXPECT_TRUE(gets(body) || (fromShore && (isSpawnPoint || gets(kOnFoot))))
          << body.name << " cannot get to " << object.name << " at " << object.place().x << ", " << object.place().y;
    }
    if (const auto* gate = object.find<PlayerInTown>(); gate && !gate->IsClose && !gate->IsNeedWait)
      expectToPointOutward(object);
    for (const Object* child : object.children()) expectInReach(*child);
  }

  // In a fight it lets out whoever steers along its up.
  void expectToPointOutward(const Object& gate) const {
    const auto way = [&](const Object* arrival) { return distance(arrival->place(), gate.place()); };
    const auto nearest = std::ranges::min_element(arrivals, {}, way);
    if (nearest == arrivals.end()) return;
    EXPECT_LE(gate.toLocal((*nearest)->place()).y, 0.1f) << gate.name << " points inward";
  }

  std::vector<const Object*> arrivals;
  std::map<const Traveller*, Reach> reaches;
};

TEST_P(EveryArea, AllIsInReachOfTheBodyThatNeedsIt) {
  Game::Seaside_on = false;
  expectAllInReach();
  if (!hasBelow(load(GetParam()), "Scene_Seaside")) return;
  SCOPED_TRACE("at high tide");
  Game::Seaside_on = true;
  expectAllInReach();
}

TEST_P(EveryArea, LoadsRunsAndIsDrawn) {
  startInYard();
  play(join("travel ", GetParam(), ' ', isEnteredInItsMiddle() ? "OutDian_Zero" : arrivals.front()->name, "\nwait 1"));
  screen::open(false);
  loop::draw();
  EXPECT_GT(screen::statistics().triangles, 0);
}

INSTANTIATE_TEST_SUITE_P(Areas, EveryArea, testing::ValuesIn(allAreas()), [](const auto& area) { return area.param; });

}  // namespace
