#include "bosses/story/SeaGiant.h"
#include "combat/aim/Find_TagObj.h"
#include "core/view/MainCamera.h"
#include "core/view/ShakeCamera.h"
#include "enemies/creatures/Gulls.h"
#include "enemies/machines/Flyers.h"

namespace {

void callTo(Object& flyer, Ref<Object> dock) {
  if (auto* gull = flyer.find<Gull>()) gull->ToPos_obj = dock;
  if (auto* helicopter = flyer.find<Npc_TurtleHelicopter>()) helicopter->ToPos_obj = dock;
}

void setDocked(RoleAttributes& flyer, bool isDocked) {
  flyer.IsInSky = !isDocked;
  flyer.PosOnlyInWater = flyer.IsImmune_Hit = isDocked;
  flyer.IsImmune_Hit_Tip = false;
}

// A place on the flight deck, and the flyer that belongs there.
struct Dock {
  static constexpr int kSecondsToReplace = 60;

  Ref<Object> Skill2_Stay;
  Ref<Object> kind;  // none: it stays empty

  void fields(Fields& f) {
    f.required("Skill2_Stay", Skill2_Stay);
    f("kind", kind);
  }

  // Once a second of the fight.
  void serve(const Object& whale, Object& prey, bool isDiving) {
    if (Skill2_Tag) return isDiving ? release() : nurse();
    if (kind && ++secondsEmpty > kSecondsToReplace) launch(whale, prey);
  }

  void release() {
    isRecalled = false;
    if (!Skill2_Tag) return;
    callTo(*Skill2_Tag, nullptr);
    setDocked(Skill2_Tag->get<RoleAttributes>(), false);
  }

 private:
  // It comes in from far out at sea.
  void launch(const Object& whale, Object& prey) {
    const auto farOff = [] { return float((oneIn(2) ? 15 : -15) * randomInt(2, 6)); };
    Skill2_Tag = instantiate(*kind, whale.place() + Vec2{farOff(), farOff()}, 0);
    keepWithinWalls(*Skill2_Tag, whale.place());
    Skill2_Tag->get<RoleAttributes>().IsKeepFight = true;
    Skill2_Tag->get<Find_TagObj>().Taunt_Tag_obj = prey;
    secondsEmpty = 0;
    isRecalled = false;
  }

  void nurse() {
    auto& flyer = Skill2_Tag->get<RoleAttributes>();
    isRecalled |= flyer.Hp * 2 <= flyer.Hp_max;
    if (!isRecalled) return;
    callTo(*Skill2_Tag, Skill2_Stay);
    if (distance(Skill2_Tag->place(), Skill2_Stay->place()) > 0.2f) return;
    flyer.IsImmune_Hit = false;  // what cannot be hit cannot be healed either
    flyer.HpUp(flyer.Hp_max / 200);
    setDocked(flyer, true);
  }

  Ref<Object> Skill2_Tag;
  int secondsEmpty = kSecondsToReplace;
  bool isRecalled = false;
};

}  // namespace

// A whale with a flight deck on its back. It sleeps until it is hit. Then it fires missiles, calls in its flyers and
// nurses the wounded ones, and dives to burst up where a ship lay when it went down.
class Npc_Boss_MothershipWhale : public SeaGiant {
 public:
  Ref<Object> Light_on, Light_off;
  Ref<Object> An_obj;        // all its pictures
  Ref<Object> Effect_track;  // its wake
  std::vector<Dock> docks;
  Skill diving;
  std::vector<Attack> strike;  // rings round the point, the innermost first
  Ref<Object> diveEffect, Skill3_WaitObj, Skill3_baozha, Skill3_EndObj, SmallWater_obj;

  void fields(Fields& f) override {
    SeaGiant::fields(f);
    f("Light_on", Light_on);
    f("Light_off", Light_off);
    f("An_obj", An_obj);
    f("Effect_track", Effect_track);
    f("docks", docks);
    f("diving", diving);
    f("strike", strike);
    f("diveEffect", diveEffect);
    f("Skill3_WaitObj", Skill3_WaitObj);
    f("Skill3_baozha", Skill3_baozha);
    f("Skill3_EndObj", Skill3_EndObj);
    f("SmallWater_obj", SmallWater_obj);
  }

  void validate(Problems& problems) override {
    SeaGiant::validate(problems);
    problems.require(Light_on && Light_off && An_obj && Effect_track, "it needs its lights, An_obj and Effect_track");
    problems.require(diveEffect && Skill3_WaitObj && Skill3_baozha && Skill3_EndObj && SmallWater_obj,
                     "an effect of its dive is not set");
  }

 private:
  enum class Dive { None, Sinking, Rumbling, Striking, Surfacing };

  static constexpr float kFadeSeconds = 5, kPhaseSeconds = 3, kStartledSeconds = 100;

  bool isDiving() const { return dive != Dive::None; }

  void GetRoleAttributes() override {
    SeaGiant::GetRoleAttributes();
    stats().IsNeutral |= isDiving();
    Light_on->activate(on && Skill3_Alpha > 0);
    Light_off->activate(!on);
  }

  void fight(Object& target) override {
    if (hasPassed(timer_run, 5)) Tag_V3Range = pointNear(Tag_V3, 10);
    Rot_z = headingTo(Tag_V3Range);
    if (!Firing) run(turnRate);

    Shooter gunner = shooter();  // nothing makes its missiles stronger
    gunner.attackUp = 0;
    gunner.attackRateUp = 0;
    workSalvo(gunner, !Firing);

    if (hasPassed(Skill2_timer, 1))
      for (Dock& dock : docks) dock.serve(object(), target, isDiving());

    if (!isDiving() && !Firing && begins(diving, isAfloat(target))) goUnder();
    if (isDiving()) workDive();
    if (startles() && !isDiving()) diving.timer += kStartledSeconds;
  }

  static bool isAfloat(const Object& target) {
    const auto* theirs = target.find<RoleAttributes>();
    return theirs && theirs->IsInWater && !theirs->IsInLand && !theirs->IsInHuman;
  }

  // ---- the dive ----

  void goUnder() {
    dive = Dive::Sinking;
    Skill3_pos = Tag_V3;
    Skill3_timer = 0;
    beSubmerged(true);
    instantiate(*diveEffect, object().place(), object().angle());
  }

  void workDive() {
    beginFiring();
    const float fading = frameTime() / kFadeSeconds;
    switch (dive) {
      case Dive::None: break;
      case Dive::Sinking:
        show(Skill3_Alpha - fading);
        if (Skill3_Alpha <= 0 && goesOnTo(Dive::Rumbling)) leave(*Skill3_WaitObj);
        break;
      case Dive::Rumbling:
        ShakeCamera::quake(12);
        churn(3, 4);
        if (goesOnTo(Dive::Striking)) breach();
        break;
      case Dive::Striking:
        ShakeCamera::quake();
        churn(2, 6);
        if (goesOnTo(Dive::Surfacing)) leave(*Skill3_EndObj);
        break;
      case Dive::Surfacing:
        object().place(Skill3_pos);
        show(Skill3_Alpha + fading);
        churn(3, 4);
        if (Skill3_Alpha >= 1) surface();
        break;
    }
  }

  bool goesOnTo(Dive next) {
    if (!hasPassed(Skill3_timer, kPhaseSeconds)) return false;
    dive = next;
    return true;
  }

  // It spares nobody, its own flyers least.
  void breach() {
    MainCamera::LookAtTag(Skill3_pos);
    Shooter whale = shooter();
    whale.side = Side::All;
    for (Attack& ring : strike) leave(ring.arm(whale));
    leave(*Skill3_baozha);
  }

  void churn(int tenthsOfASecond, int reach) {
    if (!hasPassed(SmallWater_timer, float(tenthsOfASecond) / 10)) return;
    SmallWater_timer = float(randomInt(0, tenthsOfASecond)) / 10;
    instantiate(*SmallWater_obj, pointNear(Skill3_pos, reach), object().angle());
  }

  void leave(const Object& effect) const { instantiate(effect, Skill3_pos, object().angle()); }

  void surface() {
    dive = Dive::None;
    diving.timer = float(randomInt(0, 10));
    show(1);
    beSubmerged(false);
  }

  void beSubmerged(bool isUnder) {
    RoleAttributes& own = stats();
    own.IsNeutral = own.IsHide = own.IsImmune_Hit = isUnder;
    own.Immune_Debuff_Dizzy = own.Immune_Debuff_Emp = own.Immune_Debuff_Ice = isUnder;
    Effect_track->activate(!isUnder);
    object().eachBelow<Collider>([&](Collider& shape) {
      if (&shape.object() == &object()) shape.enable(!isUnder);
    });
  }

  // It darkens as it goes down, and its lights are the last to be seen.
  void show(float alpha) {
    Skill3_Alpha = clamp(alpha, 0.f, 1.f);
    An_obj->eachBelow<Sprite>([&](Sprite& picture) {
      picture.fade = Skill3_Alpha;
      picture.colour = stats().Sprite_Color * Color{Skill3_Alpha, Skill3_Alpha, Skill3_Alpha, 1};
    });
    Light_on->eachBelow<Sprite>([&](Sprite& lights) { lights.fade = std::sqrt(Skill3_Alpha); });
  }

  void standDown() override {
    if (isDiving()) surface();
  }

  void die() override {
    standDown();
    for (Dock& dock : docks) dock.release();
    for (int round = 0; round < 4; ++round) burst();
    SeaGiant::die();
  }

  Vec2 Tag_V3Range;  // where it swims to
  float timer_run = 0, Skill2_timer = 0;
  Dive dive = Dive::None;
  Vec2 Skill3_pos;  // where it will strike
  float Skill3_timer = 0, Skill3_Alpha = 1, SmallWater_timer = 0;
};
COMPONENT(Npc_Boss_MothershipWhale);
