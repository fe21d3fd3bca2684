#include "areas/lodia/Map_LodiaPredator_RotateLadder.h"

#include <algorithm>
#include <cmath>

#include "areas/lodia/Map_LodiaPredator.h"
#include "combat/Effects.h"
#include "combat/fields/Bullet_Imprisonment.h"
#include "combat/hit/Buff_EarthquakeUp.h"
#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Pacing.h"
#include "core/behaviours/Decorations.h"
#include "core/view/MainCamera.h"
#include "dialogue/UI_NpcSay.h"
#include "enemies/Npc_all.h"
#include "enemies/machines/Mines.h"
#include "engine/sound.h"
#include "hud/UI_fire.h"

COMPONENT(Map_LodiaPredator_RotateLadder);

namespace {

constexpr int kChase = 3;  // of Cassia's quest
constexpr int kTopLevel = spiral::kLevels - 1;
constexpr std::size_t kMostClimbers = 100;
constexpr float kPace = 10;  // s for which those out of sight need for a step

// How large a floor is drawn, and how far it leans toward the camera. Without a size it is hidden.
struct Floor {
  float scale = 0, lean = 0;
};
struct View {
  Floor others[2], floors[spiral::kLevels];
};
constexpr View kViews[spiral::kLevels] = {
    {{{1}, {0.9f, 1.1f}}, {{1}}},
    {{{1}, {0.9f, 1.1f}}, {{1}, {1}}},
    {{{0.85f, 1}, {0.8f, 1.1f}}, {{0.9f, 1}, {0.9f, 1}, {1}}},
    {{{0.85f, 1.2f}, {0.8f, 1.3f}}, {{0.85f, 1.1f}, {0.85f, 1.1f}, {0.9f, 1}, {1}}},
    {{{0.8f, 1.3f}, {0.75f, 1.4f}}, {{0.8f, 1.2f}, {0.8f, 1.2f}, {0.85f, 1.1f}, {0.9f, 1}, {1}}},
    {{{0.75f, 1.3f}, {0.7f, 1.4f}}, {{0.75f, 1.3f}, {0.75f, 1.2f}, {0.8f, 1.2f}, {0.85f, 1.1f}, {0.9f, 1}, {1}}},
    {{{0.75f, 1.4f}, {0.7f, 1.5f}}, {{0.75f, 1.3f}, {0.75f, 1.3f}, {0.8f, 1.2f}, {0.85f, 1.1f}, {0.9f, 1}, {1}, {1}}},
};

void showFloor(Object& floor, Floor shown) {
  floor.activate(shown.scale > 0);
  if (shown.scale > 0) floor.localScale(shown.scale);
  auto* parallax = floor.find<NewGrey_City_move>();
  if (!parallax) return;
  parallax->SetLimit(shown.lean);
  parallax->enable(shown.lean > 0);
  if (shown.lean == 0) floor.localPlace({});
}

// The pictures of one level. They glide to the size at which the level is shown, and darken as it sinks.
class LadderStorey : public Component {
 public:
  std::string number;  // painted on its plates
  Color colour;        // of its lights

  void fields(Fields& f) override {
    f("number", number);
    f("colour", colour);
  }
  void enabled() override { size = kRisesFrom; }

  void lateFrame() override {
    const float wanted = object().parent()->localScale().x;
    size = moveToward(size, wanted, 0.35f * frameTime());
    object().localScale(size / wanted);

    const float light = mix(0.25f, 1, (size - 0.7f) / 0.3f);
    object().eachBelow<Sprite>([light](Sprite& sprite) { sprite.colour = {light, light, light, 1}; });
    const Object* lights = object().child("Lights");
    if (!lights) return;
    lights->eachBelow<Sprite>([&](Sprite& strip) { strip.colour = colour * Color{light, light, light, 1}; });
    lights->eachBelow<WorldText>([&](WorldText& plate) {
      plate.text = number;
      plate.colour = colour * Color{light, light, light, 0.8f};
    });
  }

 private:
  static constexpr float kRisesFrom = 1.12f;
  float size = 1;
};
COMPONENT(LadderStorey);

bool isAtLarge(const char* lieutenant) { return plain().getInt(join("Kill_", lieutenant)) < 1; }

}  // namespace

int spiral::quadrantAt(Vec2 centre, Vec2 place, int before) {
  const float angle = heading(centre, place);
  const bool isOnLine = place == centre || std::fmod(angle, 90.f) == 0;
  return isOnLine ? before : int(angle / 90 + 1) % 4 + 1;
}

int spiral::stepsBetween(int quadrant, int next) {
  const int turn = (next - quadrant + 4) % 4;
  return turn == 1 ? 1 : turn == 3 ? -1 : 0;
}

int spiral::levelAfter(int level, int steps) {
  constexpr int kLowest = -2;
  constexpr int kTopSteps[] = {-5, -1, 1, 6, 10, 14, 18, 20};  // of each level but the highest
  const int index = level - kLowest;
  if (index < int(std::size(kTopSteps)) && steps > kTopSteps[index]) return level + 1;
  return index > 0 && steps <= kTopSteps[index - 1] ? level - 1 : level;
}

void Map_LodiaPredator_RotateLadder::fields(Fields& f) {
  f("Scene_obj", Scene_obj);
  f("Ladder_obj", Ladder_obj);
  f("Ladder_OtherObj", Ladder_OtherObj);
  f("Door0_obj", Door0_obj);
  f("Door6_obj", Door6_obj);
  f("Door0_Outdian_obj", Door0_Outdian_obj);
  f("Door6_Outdian_obj", Door6_Outdian_obj);
  f("Land_Rot", Land_Rot);
  f("Gauge", Gauge);
  f("Npc_PosFront", Npc_PosFront);
  f("Npc_PosBehind", Npc_PosBehind);
}

void Map_LodiaPredator_RotateLadder::validate(Problems& problems) {
  problems.require(Ladder_obj.size() == spiral::kLevels && Ladder_OtherObj.size() == 2,
                   "it needs seven floors in Ladder_obj and two in Ladder_OtherObj");
  problems.require(Scene_obj && Land_Rot && Npc_PosFront && Npc_PosBehind,
                   "it needs its centre and what goes round it");
  problems.require(Door0_obj && Door6_obj && Door0_Outdian_obj && Door6_Outdian_obj, "it needs its two ends");
}

void Map_LodiaPredator_RotateLadder::started() {
  Land_Rot->activate(false);
  if (Game::TagOutDian_ID != Door6_Outdian_obj->name) return;
  LadderNum_Now = kTopLevel;
  LadderNum_value = kTopStep;
}

void Map_LodiaPredator_RotateLadder::destroyed() {
  for (const Climber& climber : climbers)
    if (climber.unit) climber.unit->activate(true);
}

// ---- the player's climb ----

void Map_LodiaPredator_RotateLadder::frame() {
  countSteps();
  hideTheFar();
  if (LadderNum_Now != LadderNum_Before) drawLevel();
}

void Map_LodiaPredator_RotateLadder::countSteps() {
  const int before = TagQuadrant_Now;
  TagQuadrant_Now = spiral::quadrantAt(Scene_obj->place(), Game::Player_Pos, before);
  if (before != 0 && before != TagQuadrant_Now) {
    LadderNum_value += spiral::stepsBetween(before, TagQuadrant_Now);
    sound::playAt("ladder_notch", Game::Player_Pos);
  }
  LadderNum_Now = std::max(spiral::levelAfter(LadderNum_Now, LadderNum_value), 0);
  LadderNum_value = clamp(LadderNum_value, 0, kTopStep);
}

void Map_LodiaPredator_RotateLadder::drawLevel() {
  if (LadderNum_Before >= 0) sound::playAt("ladder_level", Game::Player_Pos);
  LadderNum_Before = LadderNum_Now;
  Door0_obj->activate(LadderNum_Now == 0);
  Door6_obj->activate(LadderNum_Now == kTopLevel);

  if (Gauge) Gauge->text = join(LadderNum_Now + 1);
  const View& view = kViews[LadderNum_Now];
  for (std::size_t i = 0; i < Ladder_obj.size(); ++i) showFloor(*Ladder_obj[i], view.floors[i]);
  for (std::size_t i = 0; i < Ladder_OtherObj.size(); ++i) showFloor(*Ladder_OtherObj[i], view.others[i]);
}

// ---- whoever else is on the ladder ----

void Map_LodiaPredator_RotateLadder::contactStay(const Contact& contact) {
  if (climbs(contact.object)) ToObj(contact.object);
}

bool Map_LodiaPredator_RotateLadder::climbs(const Object& unit) const {
  if (unit.find<Apc_dilei>() || unit.find<Npc_dilei>() || unit.find<Bullet_Imprisonment>()) return true;
  const Body* body = unit.find<Body>();
  const RoleAttributes* stats = unit.find<RoleAttributes>();
  if (!body || !stats || stats->IsInSky || unit.find<Buff_EarthquakeUp>() || machine == unit) return false;
  return body->kind == Body::Kind::Kinematic || unit.tag() == Tag::Npc;
}

void Map_LodiaPredator_RotateLadder::ToObj(Object& unit) {
  if (!TagObj_List.insert(unit).second || climbers.size() >= kMostClimbers) return;
  // Whoever turns up right across has come in by the nearer door.
  const int farSide = LadderNum_value < kTopStep / 2 ? -2 : 2;
  place(climbers.emplace_back(unit, LadderNum_value + farSide));
}

void Map_LodiaPredator_RotateLadder::place(Climber& climber) const {
  climber.quadrant = spiral::quadrantAt(Scene_obj->place(), climber.unit->place(), climber.quadrant);
  if (climber.quadrant == TagQuadrant_Now) climber.step = LadderNum_value;
  if (const int ahead = spiral::stepsBetween(TagQuadrant_Now, climber.quadrant)) climber.step = LadderNum_value + ahead;
}

void Map_LodiaPredator_RotateLadder::hideTheFar() {
  std::erase_if(climbers, [](const Climber& climber) { return !climber.unit; });
  for (Climber& climber : climbers) {
    const bool isNear = std::abs(climber.step - LadderNum_value) < 2;
    climber.unit->activate(isNear);
    if (isNear) place(climber);
  }
}

void Map_LodiaPredator_RotateLadder::bringTheHidden() {
  for (Climber& climber : climbers) {
    const Body* body = climber.unit ? climber.unit->find<Body>() : nullptr;
    if (!body || body->kind != Body::Kind::Dynamic || climber.unit->isActive() || !climber.unit->find<RoleAttributes>())
      continue;
    const int away = LadderNum_value - climber.step;
    if (std::abs(away) > 1) climber.step += away > 0 ? 1 : -1;
    if (std::abs(LadderNum_value - climber.step) != 1) continue;
    climber.unit->place((climber.step < LadderNum_value ? Npc_PosBehind : Npc_PosFront)->place());
    climber.unit->activate(true);
  }
}

// ---- the raiders ----

void Map_LodiaPredator_RotateLadder::lateFrame() {
  Land_Rot->angle(heading(Scene_obj->place(), Game::Player_Pos, Land_Rot->angle()));
  Land_Rot->activate(true);
  if (Game::ActionStop) return;
  sendMarauders();
  chase();
  if (hasPassed(Npc_LadderValue_timer, kPace)) bringTheHidden();
}

void Map_LodiaPredator_RotateLadder::send(const UnitSlot& unit, const Object& from) {
  spawnPrefab("ladder_hatch", from.place(), from.angle());
  instantiate(*unit, from.place(), from.angle());
}

void Map_LodiaPredator_RotateLadder::sendMarauders() {
  const bool isUnderWay = LadderNum_value >= 4 && LadderNum_value <= 17;
  if (!isUnderWay || Npc_Instantiate_max < 1 || UI_fire::m_FPS <= 20 || !hasPassed(Npc_Instantiate_cd, 30)) return;
  --Npc_Instantiate_max;
  switch (randomInt(0, 5)) {
    case 0: return send(Npc_all::Npc_Predator1, *Npc_PosFront);
    case 2: return send(Npc_all::Npc_Predator1, *Npc_PosBehind);
    case 3: return send(Npc_all::Npc_PredatorScience1, *Npc_PosBehind);
    default: send(Npc_all::Npc_PredatorScience1, *Npc_PosFront);
  }
}

void Map_LodiaPredator_RotateLadder::chase() {
  const bool isOn = plain().getInt("FeederTask_00037_Save") == kChase;
  if (isOn != Task_IsOpenDoor) {
    Task_IsOpenDoor = isOn;
    Map_LodiaPredator::release(Map_LodiaPredator::Ladder, !isOn);
    if (LadderNum_Now == 0) MainCamera::LookAtTag(Door0_Outdian_obj->place());
    if (LadderNum_Now == kTopLevel) MainCamera::LookAtTag(Door6_Outdian_obj->place());
    if (isOn) {
      UI_NpcSay::SayOn("掠夺者士兵", UI_NpcSay::BlankIcon, "阻止他们！赶紧把门关上！");
      machine = instantiate(*Npc_all::Npc_RotateLadderDefenseRobot, {}, 180);
    }
  }
  if (isOn && hasPassed(Task_Npc_timer, kPace)) closeIn();
}

void Map_LodiaPredator_RotateLadder::closeIn() {
  if (!Task_NpcFront_on && hasReachedPlayer(Task_FrontValue)) {
    Task_NpcFront_on = true;
    const Object& from = *(LadderNum_value < 20 ? Npc_PosFront : Door6_Outdian_obj);
    sendSquad(from);
    if (isAtLarge("Greg")) send(Npc_all::Npc_Greg, from);
  }
  if (!Task_NpcBehind_on && hasReachedPlayer(Task_BehindValue)) {
    Task_NpcBehind_on = true;
    sendSquad(*(LadderNum_value > 2 ? Npc_PosBehind : Door0_Outdian_obj));
  }
  const auto mayJoin = [this](bool& hasCome, const char* who, const UnitSlot& unit) {
    if (hasCome || !isAtLarge(who) || !oneIn(3)) return;
    hasCome = true;
    send(unit, *(LadderNum_Now > 0 ? Npc_PosBehind : Door0_Outdian_obj));
  };
  mayJoin(Task_Npc_Lolotte, "Lolotte", Npc_all::Npc_Lolotte);
  mayJoin(Task_Npc_Clara, "Clara", Npc_all::Npc_Clara);
}

// If not, the squad comes a step nearer.
bool Map_LodiaPredator_RotateLadder::hasReachedPlayer(int& step) const {
  if (step == LadderNum_value) return true;
  step += step < LadderNum_value ? 1 : -1;
  return false;
}

void Map_LodiaPredator_RotateLadder::sendSquad(const Object& from) {
  send(Npc_all::Npc_DefenseRobot1, from);
  send(Npc_all::Npc_PredatorScience1, from);
  send(Npc_all::Npc_PredatorScience1, from);
}
