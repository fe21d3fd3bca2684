#include "combat/aim/Find_TagObj.h"
#include "combat/aim/Gun.h"
#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "hud/UI_fire.h"
#include "party/Game_Pet.h"

namespace {

// The dog on a ship or a rented tank, whose Player_SetPetSit carries it. It shoots at what the driver can see, and
// barks when they are hit.
class Apc_Pet_SitTank : public Component {
 public:
  std::vector<Ref<Object>> Paotai_obj;  // the gun mounts
  std::vector<Gun> guns;                // one for each muzzle

  void fields(Fields& f) override {
    f("Paotai_obj", Paotai_obj);
    f("guns", guns);
  }

  void validate(Problems& problems) override { problems.require(object().find<Find_TagObj>(), "it needs Find_TagObj"); }

  void started() override { object().get<Find_TagObj>().Input(Side::Npc, 40); }

  void step() override {
    const RoleAttributes* vehicle = statsOf(Game::Player_obj);
    if (Game::ActionStop || !vehicle) return;
    const bool fights = Game::IsFire && !Game::Player_State_Inaction && !vehicle->IsNeutral;
    const Find_TagObj& finder = object().get<Find_TagObj>();
    for (const Ref<Object>& mount : Paotai_obj) {
      if (!fights) {
        turn(*mount, object().angle());
      } else if (const Object* target = finder.Tag_obj.get()) {
        turn(*mount, heading(mount->place(), target->place(), mount->angle()));
        const bool isAimed = isWithinAngle(mount->up(), target->place() - mount->place(), 30);
        if (isAimed && finder.ToTag_obj_distance <= Game::SeeValue) shoot(vehicle->HitTag);
      }
    }
  }

  // Between the steps, which bring the hits, and the vehicle's upkeep, which forgets them.
  void frame() override {
    const RoleAttributes* vehicle = statsOf(Game::Player_obj);
    if (Game::ActionStop || !vehicle) return;
    if (BeHitSay_CD > 0) BeHitSay_CD -= frameTime();
    if (!vehicle->BeHit_On || BeHitSay_CD > 0) return;
    UI_fire::Tip(UI_fire::Color_White, "汪！", object().place(), 1);
    BeHitSay_CD = float(randomInt(1, 5));
  }

  void lateFrame() override {
    if (Game::User_Num != kHunter) return;
    object().activate(false);
    object().place(Game::Null_V3);
  }

 private:
  static void turn(Object& mount, float wanted) { mount.angle(turnToward(mount.angle(), wanted, 300 * frameTime())); }

  void shoot(const std::string& HitTag) {
    for (Gun& gun : guns) {
      gun.Atk = Game_Pet::Pet_ArmsAtk;
      gun.interval = Game_Pet::gunInterval();
      gun.cool();
      if (gun.isLoaded()) gun.fire({.user = object(), .side = HitTag, .name = Game_Pet::Pet_Name});
    }
  }

  float BeHitSay_CD = 0;  // s until it may bark again
};
COMPONENT(Apc_Pet_SitTank);

}  // namespace
