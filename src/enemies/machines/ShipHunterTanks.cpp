// The two tanks that come out of the sand ship to hunt the player.
#include <algorithm>

#include "areas/carla/Map_Utatok.h"
#include "combat/aim/Find_FollowTagObj.h"
#include "core/view/MainCamera.h"
#include "dialogue/Script.h"
#include "dialogue/UI_NpcSay.h"
#include "units/ArmedTank.h"

// It fights only near its ship, and nobody wrecks it: with half its health gone it drives home, smoking. The first to
// get there makes the ship halt and open its door, which calls the other one off as well.
class ShipHunterTank : public ArmedTank {
 public:
  int returnTalk = 0;           // a conversation, when it is the first at home
  bool alwaysLookedAt = false;  // on its return, also when it is the second
  Ref<Object> Smoke;            // while it flees

  void fields(Fields& f) override {
    ArmedTank::fields(f);
    f("returnTalk", returnTalk);
    f("alwaysLookedAt", alwaysLookedAt);
    f("Smoke", Smoke);
  }

  void validate(Problems& problems) override {
    ArmedTank::validate(problems);
    problems.require(script::exists(script::Kind::ConversationId, returnTalk), "its returnTalk is not written");
    problems.require(object().find<Find_FollowTagObj>(), "it needs a Find_FollowTagObj, which names its ship");
    problems.require(bool(Smoke), "Smoke is not set");
  }

 protected:
  void alive() override {
    Map_Utatok* ship = home() ? home()->find<Map_Utatok>() : nullptr;
    if (stats().Hp <= float(stats().Hp_max) / 2) flee();
    if (!isBeaten && ship && ship->Door_open && hasPassed(recall, kRecallSeconds)) flee();
    if (!isBeaten || (toHome() > kArrival && !hasPassed(retreat, kRetreatSeconds))) return;
    if (ship) comeHome(*ship);
    destroy(object());
  }

  void die() override { stats().Hp = 1; }  // what fells others only beats it

  void act() override {
    if (!isBeaten) ArmedTank::act();
  }

  void always() override {
    if (isBeaten || stats().State_Inaction) driveHome();
  }

  // Above the sand the ship is closed all round but for the gangway in its bow.
  Vec2 wayTo(const Object& ship) override {
    const Vec2 own = ship.toLocal(object().place());
    const bool isClosed = castRay(object().place(), ship.toWorld({0, -kGangway}), wallsFor(object())).has_value();
    if (!isClosed || (std::abs(own.x) < 1 && own.y > 0)) return ship.place();
    if (own.y > kGangway) return ship.toWorld({0, std::max(own.y - 4, kGangway + 1)});
    const float side = own.x < 0 ? -kBeam : kBeam;
    return ship.toWorld(std::abs(own.x) < kBeam - 1 ? Vec2{side, own.y} : Vec2{side, kGangway * 2});
  }

  bool isEngaged() const override { return home() && toHome() <= float(See_Num) && ArmedTank::isEngaged(); }

  void chase(Object& target) override {
    if (!std::exchange(NpcSay_on, true)) {
      Map_Utatok* ship = home()->find<Map_Utatok>();
      // The first speaks for both.
      if (!ship || !std::exchange(ship->huntersHaveSpoken, true)) UI_NpcSay::Say(kAmbushTalk);
      showOverhead(load("Prefabs/Tip_Find_obj"));
      MainCamera::LookAtTagObj(object());
    }
    ArmedTank::chase(target);
  }

 private:
  static constexpr int kAmbushTalk = 100257;
  static constexpr float kRecallSeconds = 5, kRetreatSeconds = 30, kArrival = 3, kParking = 2;
  static constexpr float kGangway = 7, kBeam = 9;  // how far its mouth and the sides are from the ship's place

  const Object* home() const { return object().get<Find_FollowTagObj>().FollowTagObj.get(); }
  float toHome() const { return home() ? distance(home()->place(), object().place()) : 0; }

  void flee() {
    if (std::exchange(isBeaten, true)) return;
    reversal.reset();
    holdFire();
    turret.neverJams = true;
    stats().CanLock = false;  // there is no point in shooting at it any more
    stats().IsImmune_Hit = true;
    object().tag(Tag::SceneEdge);
    Smoke->activate(true);
  }

  // Nothing that is wrong with its engine keeps it from that.
  void driveHome() {
    turret.rest(*this);
    if (toHome() <= kParking) return play("Wait");
    Rot_z = headingTo(wayTo(*home())) + swerve();
    turn(turnRate);
    advance(Speed);
    play(movingState);
  }

  void comeHome(Map_Utatok& ship) const {
    const bool isFirst = !ship.Stop;
    if (isFirst || alwaysLookedAt) MainCamera::LookAtTagObj(ship.object());
    if (!isFirst) return;
    ship.Stop = ship.Door_open = true;
    ship.Sneak_on = false;
    UI_NpcSay::Say(returnTalk);
  }

  bool isBeaten = false;
  float recall = 0;   // s since the door has opened
  float retreat = 0;  // s since it was beaten
  bool NpcSay_on = false;
};

COMPONENT(ShipHunterTank);

class Npc_MeskoTank : public ShipHunterTank {};  // a jaw on tracks
COMPONENT(Npc_MeskoTank);

class Npc_ElonTank : public ShipHunterTank {};  // a white needle
COMPONENT(Npc_ElonTank);
