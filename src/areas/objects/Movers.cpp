// Ground and water that move whoever comes onto them.
#include <set>

#include "areas/objects/Fittings.h"
#include "combat/hit/Buff_EarthquakeUp.h"
#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Pacing.h"
#include "dialogue/Apc_NpcSay.h"
#include "engine/sound.h"
#include "hud/UI_fire.h"
#include "menus/popups/UI_Scene_Transfer.h"

namespace {

struct Rider {
  Body& body;
  RoleAttributes& stats;

  bool isThrownUp() const { return body.object().find<Buff_EarthquakeUp>(); }
};

// A unit counts by its bulk, so that one with a reach of its own is not moved twice.
std::optional<Rider> riderOf(const Contact& contact) {
  Body* body = dynamicBodyOf(contact.object);
  RoleAttributes* stats = body && !contact.other.trigger() ? statsOf(contact.object) : nullptr;
  if (!stats) return {};
  return Rider{*body, *stats};
}

// A sluice: it draws a swimmer in for a second and lets him out elsewhere.
class Scene_WaterTransport : public Component {
 public:
  Ref<Object> Outdian_obj;              // where he comes out
  Ref<Scene_WaterTransport> Other_obj;  // the sluice there
  int BodySize = 0;                     // the largest that fits; 0 any

  void fields(Fields& f) override {
    f("Outdian_obj", Outdian_obj);
    f("Other_obj", Other_obj);
    f("BodySize", BodySize);
  }

  void validate(Problems& problems) override {
    requireTrigger(problems, object());
    problems.require(bool(Outdian_obj), "needs the exit Outdian_obj");
  }

  void contactBegin(const Contact& contact) override {
    const auto rider = riderOf(contact);
    if (Tag_obj || !rider || !rider->stats.IsInWater || TagValue.contains(contact.object)) return;
    if (BodySize != 0 && rider->stats.BodySize > BodySize) return refuse(contact.object);

    Tag_obj = contact.object;
    TagValue.insert(Tag_obj);
    if (Other_obj) Other_obj->TagValue.insert(Tag_obj);  // or that one would send him straight back
    Tag_Pos = Tag_obj->place();
    Tag_Rot = Tag_obj->angle();
    timer = 0;
    sound::playAt("sluice", Tag_Pos);
  }

  void contactEnd(const Contact& contact) override {
    if (!contact.other.trigger()) TagValue.erase(contact.object);
  }

  void step() override {
    if (!TagValue.contains(Tag_obj)) Tag_obj = nullptr;
    if (!Tag_obj) return;
    Tag_obj->pose(Tag_Pos, Tag_Rot);
    const float share = frameTime() * 0.5f;
    Tag_Pos = mix(Tag_Pos, object().place(), share);
    Tag_Rot += angleBetween(Tag_Rot, Outdian_obj->angle()) * share;
    if (!hasPassed(timer, 1)) return;

    Tag_obj->pose(Outdian_obj->place(), Outdian_obj->angle());
    TagValue.erase(Tag_obj);
    Tag_obj = nullptr;
  }

 private:
  Ref<Object> Tag_obj;  // whom it carries
  Vec2 Tag_Pos;
  float Tag_Rot = 0;
  float timer = 0;
  std::set<Ref<Object>> TagValue;  // those inside whom it must not take again

  void refuse(const Object& unit) const {
    if (Game::Player_obj != unit) return;
    UI_fire::Tip(UI_fire::Color_White, "体型过大，无法进入", object().place(), 2);
    UI_fire::Say_error_on = true;
  }
};
COMPONENT(Scene_WaterTransport);

// The pad of a teleporter. Once its terminal has been started it lights up, and holds whoever steps on it.
class Scene_Transfer_obj : public Component {
 public:
  int MyTransferID = 0;
  Ref<Object> Transfer_Top_obj;  // its light
  Ref<Apc_NpcSay> Terminal;      // takes its number from the pad

  void fields(Fields& f) override {
    f("MyTransferID", MyTransferID);
    f("Transfer_Top_obj", Transfer_Top_obj);
    f("Terminal", Terminal);
  }

  void validate(Problems& problems) override {
    requireTrigger(problems, object());
    problems.require(MyTransferID >= 1 && MyTransferID <= 6, "MyTransferID is the terminal's number, 1 to 6");
    problems.require(bool(Transfer_Top_obj), "needs the light Transfer_Top_obj");
  }

  void created() override {
    if (Terminal) Terminal->Apc_NpcSay_Num = 100000 + MyTransferID;
  }

  void step() override {
    if (hasPassed(ReTurnCD, 1)) Transfer_Top_obj->activate(isChosen());
  }

  void contactStay(const Contact& contact) override {
    if (Game::Player_obj != contact.object || UI_Scene_Transfer::StartTransfer_on || !isChosen()) return;
    UI_Scene_Transfer::StartTransfer_on = true;
    UI_Scene_Transfer::UseTransferV3 = object().place();
  }

 private:
  float ReTurnCD = 0;

  bool isChosen() const { return UI_Scene_Transfer::UseTransferID == MyTransferID; }
};
COMPONENT(Scene_Transfer_obj);

// A current or a conveyor belt: it pushes along its up.
class Scene_Translate_obj : public Component {
 public:
  float Speed = 0;  // gained in each step by whoever is slower; 0 stands for 0.3

  void fields(Fields& f) override { f("Speed", Speed); }
  void validate(Problems& problems) override { requireTrigger(problems, object()); }

  void started() override {
    if (Speed == 0) Speed = 0.3f;
  }

  void contactStay(const Contact& contact) override {
    const auto rider = riderOf(contact);
    if (!rider || rider->isThrownUp() || rider->stats.IsInSky) return;
    Vec2& velocity = rider->body.velocity;
    if (std::abs(velocity.x) < Speed && std::abs(velocity.y) < Speed) velocity += object().up() * Speed;
  }
};
COMPONENT(Scene_Translate_obj);

// Oil, ice or a ramp: whoever slides onto it slides faster, and may be spun round or thrown up.
class Scene_Gliding_obj : public Component {
 public:
  float Rate = 10;  // the speed that counts as full strength
  bool IsAddTorque = false;
  float AddTorqueValue = 100;
  bool IsEarthquakeUp = false;
  float rateMax = 1.2f;
  bool Rot_Lock = false;
  bool IsAutoAddVelocity = false;  // one who does not slide is pushed outward

  void fields(Fields& f) override {
    f("Rate", Rate);
    f("IsAddTorque", IsAddTorque);
    f("AddTorqueValue", AddTorqueValue);
    f("IsEarthquakeUp", IsEarthquakeUp);
    f("rateMax", rateMax);
    f("Rot_Lock", Rot_Lock);
    f("IsAutoAddVelocity", IsAutoAddVelocity);
  }

  void validate(Problems& problems) override {
    requireTrigger(problems, object());
    problems.require(Rate > 0, "Rate must be above 0");
  }

  void started() override { AddTorqueValue = AddTorqueValue == 0 ? 100 : clamp(AddTorqueValue, 0, 100); }

  void contactBegin(const Contact& contact) override {
    const auto rider = riderOf(contact);
    if (!rider || rider->isThrownUp()) return;
    Object& unit = contact.object;
    Body& body = rider->body;
    if (squaredLength(body.velocity) < 1e-10f) {
      if (IsAutoAddVelocity) body.velocity += (unit.place() - object().place()) * 0.1f;
      return;
    }

    const float VelocityValue = clamp(std::abs(body.velocity.x / Rate) + std::abs(body.velocity.y / Rate), 0.1f, 2);
    body.velocity *= 1.1f;
    if (rider->stats.IsInSky) return;
    if (IsAddTorque) {
      body.freezeRotation = body.freezePosition = false;
      body.addTorqueImpulse(HalfAngle::of(unit.angle()).z + AddTorqueValue * VelocityValue * (oneIn(2) ? -0.5f : 0.5f));
    }
    if (IsEarthquakeUp)
      unit.add<Buff_EarthquakeUp>().Input({.peak = rateMax, .rise = VelocityValue, .keepsHeading = Rot_Lock});
  }
};
COMPONENT(Scene_Gliding_obj);

}  // namespace
