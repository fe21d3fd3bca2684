// The train stands still in its area, and the land races past it.
#include "areas/train_line/Map_InTrain.h"

#include <algorithm>
#include <cmath>

#include "core/Game.h"
#include "core/Game_ToScene.h"
#include "core/Pacing.h"
#include "core/view/ShakeCamera.h"
#include "dialogue/UI_NpcSay.h"
#include "enemies/Npc_all.h"
#include "enemies/machines/MarauderTanks.h"
#include "engine/draw/land.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "menus/counters/UI_2Jqv_Hotel.h"
#include "party/Game_Hunter.h"

COMPONENT(Map_InTrain);
COMPONENT(Scene_Contrary_Obj);

namespace {

constexpr const char* kTrainArea = "Scene_InTrain";
constexpr const char* kRideKey = "InTrain_ToTag_ID";
constexpr float kRideSeconds = 30;

struct Ride {
  const char *area, *arrival;  // where it ends
  bool up = false;
  bool throughWormSand = false;
};

constexpr Ride kRides[] = {
    {.area = "Scene_Garbage", .arrival = "OutDian_Scene_Garbage_To_Out", .throughWormSand = true},
    {.area = "Scene_Train", .arrival = "OutDian_Scene_Train_To_Out", .up = true, .throughWormSand = true},
    {.area = "Scene_Garbage", .arrival = "OutDian_Scene_Garbage_To_Out", .up = true},
    {.area = "Scene_Alpha", .arrival = "OutDian_Scene_AlphaStation1_To_Alpha"},
};
constexpr const Ride& kToTheTrainCentre = kRides[1];

const Ride* bookedRide() {
  const int id = Map_InTrain::InTrain_ToTag_ID;
  return id >= 1 && id <= std::ssize(kRides) ? &kRides[id - 1] : nullptr;
}

void leaveThePlatform() {
  UI_fire::UI_open = false;
  Game::TrainStation_ID = Game::Transfer_ID = 0;
}

float anyBend() { return float(randomInt(0, 180)); }

}  // namespace

void Map_InTrain::InTrain(int ID) {
  InTrain_on = true;
  InTrain_ToTag_ID = ID;
  plain().setInt(kRideKey, ID);
}

void Map_InTrain::started() {
  ToTagScene = false;
  InTrain_ToTag_ID = plain().getInt(kRideKey);
  if (const Ride* ride = bookedRide()) Scene_Contrary_Obj::Contrary = ride->up;
}

void Map_InTrain::lateFrame() {
  if (std::exchange(InTrain_on, false)) depart();
  if (Game::TagScene_ID != kTrainArea || ToTagScene || Game::Dead) return;
  keepTime();
  sway();
  if (ToTag_timer >= kRideSeconds) arrive();
}

void Map_InTrain::depart() {
  ToTagScene = false;
  ToTag_timer = 0;  // the last passenger may not have lived to arrive
  leaveThePlatform();
  TagRot_z = anyBend();
  const Ride* ride = bookedRide();
  if (!ride) return;
  Game_ToScene::ToScene(kTrainArea, join("OutDian_Scene_InTrain_To_", ride->up ? "Up" : "Down"), kOnFootOnly, kArea);
  Scene_Contrary_Obj::Contrary = ride->up;
}

// Nobody is put off in his tent, where he would be held at the same coordinates, or while the transporter takes him.
void Map_InTrain::keepTime() {
  const bool isHeld = UI_2Jqv_Hotel::CampingTent_Sleeping || Game_ToScene::IsFixed;
  if (!Game::IsFire && !isHeld) ToTag_timer += frameTime();
  const int secondsLeft = int(std::lround(kRideSeconds - ToTag_timer));
  UI_fire::Banner(Game::IsFire ? "受到攻击，到站时间未知" : "距离到站时间 00:" + padded(secondsLeft, 2));
}

void Map_InTrain::sway() {
  if (std::abs(angleBetween(Rot_z, TagRot_z)) < 0.001f) TagRot_z = anyBend();
  Rot_z = turnToward(Rot_z, TagRot_z, 1.5f * frameTime());
  Camera_obj->angle(Rot_z);
}

// Whoever is aboard without a ticket to anywhere is put off at the train centre.
void Map_InTrain::arrive() {
  ToTag_timer = 0;
  ToTagScene = true;
  UI_fire::Tip_War_on = false;
  UI_fire::Tip_War_text.clear();
  UI_All::Tip("已抵达目的地");
  Camera_obj->angle(0);
  leaveThePlatform();
  const Ride& ride = bookedRide() ? *bookedRide() : kToTheTrainCentre;
  Game_ToScene::ToScene(ride.area, ride.arrival, kOnFootOnly, kArea);
}

namespace {

// Rolls for an ambush now and then, until one has come up.
class Map_InTrain_StartFire : public Component {
 public:
  std::vector<Ref<Object>> MarauderTank_Csys;  // 1 east of the train, 2 west of it
  Ref<Object> Boss_SandWorm_Sneak_obj;
  std::vector<Ref<Object>> Boss_SandWorm_Sneak_Csys;  // 1 and 2
  std::vector<Ref<Object>> uprights;                  // scenery that stands in the tanks' lanes

  void fields(Fields& f) override {
    f("MarauderTank_Csys", MarauderTank_Csys);
    f("Boss_SandWorm_Sneak_obj", Boss_SandWorm_Sneak_obj);
    f("Boss_SandWorm_Sneak_Csys", Boss_SandWorm_Sneak_Csys);
    f("uprights", uprights);
  }

  void validate(Problems& problems) override {
    const auto hasBoth = [](const auto& points) { return points.size() == 3 && points[1] && points[2]; };
    problems.require(Boss_SandWorm_Sneak_obj && hasBoth(MarauderTank_Csys) && hasBoth(Boss_SandWorm_Sneak_Csys),
                     "needs the worm, and points 1 and 2 for it and for the tanks");
  }

  void created() override {
    StartFire_timer = headStart();
    Boss_SandWorm_Sneak_obj->activate(false);
  }

  void lateFrame() override {
    if (Boss_SandWorm_Sneak_obj->isActive()) ShakeCamera::tremble();
    if (StartFire_on || Map_InTrain::ToTagScene || !hasPassed(StartFire_timer, 20)) return;
    StartFire_timer = headStart();
    StartFire_on = oneIn(4);
    if (!StartFire_on || !bookedRide() || !bookedRide()->throughWormSand) return;
    if (oneIn(4))
      Boss_SandWorm_Sneak_on();
    else if (Game_Hunter::Hunter_lv >= 5)
      Instantiate_MarauderTank();
  }

 private:
  float StartFire_timer = 0;
  bool StartFire_on = false;

  static float headStart() { return float(randomInt(0, 15)); }

  void Boss_SandWorm_Sneak_on() {
    UI_NpcSay::SayOn("什么！");
    const Object& start = *Boss_SandWorm_Sneak_Csys[randomInt(1, 3)];
    Boss_SandWorm_Sneak_obj->pose(start.place(), start.angle());
    Boss_SandWorm_Sneak_obj->activate(true);
  }

  void Instantiate_MarauderTank() {
    UI_NpcSay::SayListOn(UI_NpcSay::Nobody, UI_NpcSay::BlankIcon, {"掠夺者？", "掠夺者战车出现了！"}, {7});
    for (const Ref<Object>& upright : uprights) upright->activate(false);
    sendTank(*MarauderTank_Csys[1], 3, 10);
    sendTank(*MarauderTank_Csys[2], -3, -10);
  }

  // Its lane reaches from the train's side to the edge of the sand.
  static void sendTank(const Object& point, float innerX, float outerX) {
    auto& tank = instantiate(*Npc_all::Npc_MarauderTank_InTrain, point.place(), point.angle(), point.parent())
                     .get<Npc_MarauderTank_InTrain>();
    tank.Tag_X = innerX;
    tank.min_X = std::min(innerX, outerX);
    tank.max_X = std::max(innerX, outerX);
    tank.min_Y = -14;
    tank.max_Y = 6.5f;
  }
};
COMPONENT(Map_InTrain_StartFire);

// A strip of scenery that runs from StartCsys to ToCsys, again and again.
class Scene_loopMap : public Component {
 public:
  float ToCsys = 0, StartCsys = 0;
  float Speed = 0;
  bool Rot_x = false, Rot_y = false;  // the local axes it runs along

  void fields(Fields& f) override {
    f("ToCsys", ToCsys);
    f("StartCsys", StartCsys);
    f("Speed", Speed);
    f("Rot_x", Rot_x);
    f("Rot_y", Rot_y);
  }

  void step() override {
    const Vec2 place = object().localPlace();
    object().localPlace({Rot_x ? next(place.x) : place.x, Rot_y ? next(place.y) : place.y});
  }

 private:
  float next(float now) const { return now == ToCsys ? StartCsys : moveToward(now, ToCsys, Speed * frameTime()); }
};
COMPONENT(Scene_loopMap);

// A surface cannot be turned round, so its coats drift the other way instead.
class RacingGround : public Component {
 public:
  void validate(Problems& problems) override { problems.require(object().find<Surface>(), "needs a surface"); }

  void created() override {
    if (!Scene_Contrary_Obj::Contrary) return;
    for (Coat& coat : object().get<Surface>().coats) coat.drift = coat.drift * -1;
  }
};
COMPONENT(RacingGround);

}  // namespace
