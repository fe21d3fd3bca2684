#include "combat/hit/RoleAttributes.h"
#include "combat/shots/Bullet_Attach.h"
#include "combat/shots/Bullet_Fly.h"
#include "core/Pacing.h"
#include "core/view/Markers.h"
#include "vehicles/Player.h"
#include "weapons/Player_SeUse.h"

namespace {

// A spear on a rope. It stays in its victim while the button is on, bleeds it, and drags the lighter of the two toward
// the other; then it is wound back in.
class Harpoon : public Player_SeUse {
 public:
  void fields(Fields& f) override {
    Player_SeUse::fields(f);
    f("Bullet_se_14_obj", Bullet_se_14_obj);
    f("Link_14_obj", Link_14_obj);
    f("Bullet_se_14_effect", Bullet_se_14_effect);
  }

  void lateFrame() override {
    Player_SeUse::lateFrame();
    pull();
  }

 private:
  Ref<Object> Bullet_se_14_obj;     // the spear on its mount, or on its way back
  Ref<Line_SetTag> Link_14_obj;     // the rope
  Ref<Object> Bullet_se_14_effect;  // template: where it comes loose, and where it arrives
  Ref<Object> Bullet_se_14_TagObj;  // the thrown spear
  bool se_14_Can = true;            // it is at home
  float se_14_HitCd = 0;
  Vec2 se_14_BeForeTransform;  // the way it pointed when it came loose
  Pose returning;

  Object& mount() const { return *Hitdian.front(); }
  Object* victim() const {
    Object* held = Bullet_se_14_TagObj ? Bullet_se_14_TagObj->get<Bullet_Attach>().Attach_obj.get() : nullptr;
    return held && held->find<RoleAttributes>() ? held : nullptr;
  }

  void pattern() override {
    CanFire = Use_OK;
    if (requested() && Use_OK && se_14_Can) hurl();
    if (Bullet_se_14_TagObj)
      hold();
    else if (!se_14_Can)
      requested() = false;  // the spear went with its victim
    if (!requested() && !se_14_Can) retract();
    Link_14_obj->EndTag_obj = se_14_Can ? nullptr : Bullet_se_14_TagObj ? Bullet_se_14_TagObj : Bullet_se_14_obj;
  }

  void hurl() {
    se_14_Can = false;
    se_14_HitCd = 0;
    Bullet_se_14_obj->activate(false);
    beginShot();
    arm();
    Fire_Effect(mount());
    Bullet_se_14_TagObj = Shots->release("Fly", mount());
    Bullet_se_14_TagObj->get<Bullet_Attach>().Input(User_Obj, HitTag, CanToSky);
    recoil(Recoil);
  }

  void hold() {
    Object& spear = *Bullet_se_14_TagObj;
    returning = spear.pose();
    Bullet_Attach& barb = spear.get<Bullet_Attach>();
    const Bullet_Fly& flight = spear.get<Bullet_Fly>();

    bool lost = distance(spear.place(), mount().place()) > range() + 3 || flight.Bullet_Hp < 1;
    if (Object* held = victim()) {
      RoleAttributes& stats = held->get<RoleAttributes>();
      if (hasPassed(se_14_HitCd, 1)) torment(stats);
      lost = lost || stats.IsHide || stats.IsInSky != barb.ToSky;
    } else {
      const bool slain = flight.Hit_on && hasPassed(se_14_HitCd, 0.1f);  // nobody is left for it to stick in
      lost = lost || slain || barb.IsAttach || flight.IsRangeMax || flight.IsInScene;
    }
    if (!lost) return;
    requested() = false;
    barb.IsAttach = true;
  }

  void torment(RoleAttributes& stats) {
    constexpr float kSeconds = 1.2f;
    const std::string name = shooter().name;
    stats.Debuff_Move(0.3f, kSeconds, true, true, name, 0);
    stats.Debuff_Blood(Atk / 2, kSeconds, true, true, name);
    stats.Debuff_UnMiss(20, kSeconds, true, true, name);
    stats.Debuff_Def(0.2f, kSeconds, true, true, name);
    fray();
  }

  void fray() {
    if (oneIn(30)) wear(1);
  }

  void retract() {
    if (Bullet_se_14_TagObj) {
      fray();
      se_14_BeForeTransform = direction(returning.angle);
      instantiate(*Bullet_se_14_effect, returning.place, returning.angle);
      destroy(std::exchange(Bullet_se_14_TagObj, nullptr));
    }
    const float left = distance(returning.place, mount().place());
    if (left <= 1) {
      instantiate(*Bullet_se_14_effect, mount().place(), mount().angle());
      tank().recoil(se_14_BeForeTransform, Recoil);
      return clearPattern();
    }
    returning.place = mix(returning.place, mount().place(), frameTime() * left * 5);
    Bullet_se_14_obj->activate(true);
    Bullet_se_14_obj->pose(returning.place, mount().angle());
  }

  void pull() {
    Object* held = victim();
    const Body* body = held ? held->find<Body>() : nullptr;
    if (!body) return;
    const float rope = distance(Bullet_se_14_TagObj->place(), mount().place());
    if (rope <= Use_Range * 0.5f) return;
    const bool anchored = body->kind != Body::Kind::Dynamic || body->mass > User_Obj->get<Body>().mass;
    Object &mover = anchored ? *User_Obj : *held, &other = anchored ? *held : *User_Obj;
    const float se_14_BackSpeed = rope * rope * 0.01f;
    walk(mover, (other.place() - mover.place()) * clamp(frameTime() * se_14_BackSpeed, 0, 1));
  }

  void clearPattern() override {
    destroy(std::exchange(Bullet_se_14_TagObj, nullptr));
    Bullet_se_14_obj->activate(true);
    holdAt(*Bullet_se_14_obj, mount());
    se_14_Can = true;
  }
};
COMPONENT(Harpoon);

}  // namespace
