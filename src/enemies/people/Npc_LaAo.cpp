// The last champion, a swordsman who despises whatever is shot at him. The further off his foe, the more he dodges and
// sends back; the hook in his other hand, or a great leap, ends every distance. Eye to eye he is only a man with a
// sword.
#include <algorithm>
#include <utility>

#include "combat/Effects.h"
#include "combat/aim/Sides.h"
#include "combat/fields/Buff_EarthquakeUp_obj.h"
#include "combat/fields/Bullet_Reflex.h"
#include "combat/hit/Buff_EarthquakeUp.h"
#include "core/view/ShakeCamera.h"
#include "enemies/people/Duelist.h"
#include "hero/Items_Ejector.h"
#include "hud/UI_fire.h"

// His hook. It rests in its owner's hand, flies straight until it meets somebody of the player's side or a wall, and
// is reeled in with its catch.
class Npc_LaAo_Skill_1 : public Component {
 public:
  Ref<Object> User_obj;
  bool CallBack = false;  // it is being reeled in
  bool WaitBack = false;  // it is out

  void StartGet(const Object& Hitdian) {
    object().pose(Hitdian.place(), Hitdian.angle());
    CanGet_on = WaitBack = true;
    an_obj->activate(true);
  }

  void fields(Fields& f) override { f("an_obj", an_obj); }
  void validate(Problems& problems) override {
    problems.require(an_obj && an_obj->find<Line>(), "an_obj needs a line for its chain");
  }

  void started() override { rest(); }

  void step() override {
    if (!User_obj) return destroy(object());
    const float ToUser = distance(object().place(), User_obj->place());
    if (ToUser > 0.2f) an_obj->angle(heading(object().place(), User_obj->place(), an_obj->angle()));
    hold();

    if (!CallBack) {
      object().move(object().up() * (20 * frameTime()));
    } else if (ToUser <= 0.2f || hasCatchAtHisFeet()) {
      WaitBack = false;
      Tag_obj = nullptr;
    } else {
      object().place(mix(object().place(), User_obj->place(), frameTime() * 10));
    }

    if (ToUser >= 5) {
      Tag_obj = nullptr;
      CallBack = true;
    }
    if (ToUser >= 6 || !WaitBack) rest();
  }

  void lateFrame() override {
    if (User_obj) an_obj->get<Line>().between(User_obj->place(), object().place());
  }

  void contactBegin(const Contact& contact) override { contactStay(contact); }

  void contactStay(const Contact& contact) override {
    if (!CanGet_on || Tag_obj) return;
    if (canCatch(contact.object)) {
      Tag_obj = contact.object;
      UI_fire::Tip(UI_fire::Color_White, "抓取目标", object().place(), 2);
    } else if (contact.object.tag() != Tag::Scene) {
      return;
    }
    CanGet_on = false;
    CallBack = true;
  }

 private:
  static bool canCatch(const Object& unit) {
    const auto* stats = unit.find<RoleAttributes>();
    return (unit.tag() == Tag::Player || unit.tag() == Tag::Apc) && dynamicBodyOf(unit) && stats &&
           !stats->IsImmuneCaught;
  }

  // Its catch comes along.
  void hold() {
    if (!Tag_obj) return;
    if (!Tag_obj->isActive() || !canCatch(*Tag_obj)) {
      Tag_obj = nullptr;
      return;
    }
    Tag_obj->place(object().place());
  }

  // Reeled in any further, it would push him away.
  bool hasCatchAtHisFeet() const {
    if (!Tag_obj) return false;
    const Vec2 feet = User_obj->place();
    return distance(Tag_obj->get<Collider>().nearestPoint(feet), feet) <= User_obj->get<Collider>().radius();
  }

  void rest() {
    if (User_obj) object().place(User_obj->place());
    an_obj->activate(false);
    CanGet_on = CallBack = false;
  }

  Ref<Object> an_obj;      // hook and chain as they are seen
  Ref<Object> Tag_obj;     // its catch
  bool CanGet_on = false;  // it has caught nothing yet
};
COMPONENT(Npc_LaAo_Skill_1);

class Npc_LaAo : public Duelist {
 public:
  void fields(Fields& f) override {
    Duelist::fields(f);
    f("Skill_1_obj", Skill_1_obj);
    f("Skill_1_hitdian", Skill_1_hitdian);
    f("throwLine", throwLine);
    f("finisher", finisher);
    f("cut", cut);
    f("Skill_2_Reflex_obj", Skill_2_Reflex_obj);
    f("Skill_2_obj", Skill_2_obj);
    f("slam", slam);
    f("slamMark", slamMark);
    f("Skill_5_HitObj_keng", Skill_5_HitObj_keng);
    f("Skill_5_jump_obj", Skill_5_jump_obj);
  }

  void validate(Problems& problems) override {
    Duelist::validate(problems);
    problems.require(Skill_1_obj && Skill_1_obj->find<Npc_LaAo_Skill_1>(), "Skill_1_obj is no hook");
    problems.require(Skill_2_Reflex_obj && Skill_2_Reflex_obj->find<Bullet_Reflex>(),
                     "Skill_2_Reflex_obj is no mirror");
    problems.require(Skill_1_hitdian && throwLine && slamMark, "a part of him is missing");
    problems.require(Skill_2_obj && Skill_5_HitObj_keng && Skill_5_jump_obj, "an effect of his is missing");
    requireStates(problems, "Npc_an", Npc_an, {"Hit1", "Hit2_1", "Hit2_2"});
  }

 private:
  static constexpr float kLeapLength = 2;

  void wasHit() override {
    if (stats().State_Inaction) return;
    rush(oneIn(2) ? object().right() * float(randomInt(-4, 4)) : object().up() * float(randomInt(-1, 5)));
    if (!isThrowing) isLeaping |= oneIn(20);
  }

  void refreshSpeed() override { Speed = MoveSpeed_rate * 0.5f; }
  void recover() override { showTrail(false); }

  void alive() override {
    Duelist::alive();
    expire(hasCut, cutClock, 0.3f);
  }

  void fight() override {
    Rot_z = headingTo(Tag_V3);
    if (!Firing) {
      object().angle(Rot_z);
      advance(Speed);
      play(movingState);
    }
    useHook();
    stats().Miss_value = toInt(toTag_V3) * 20;
    useMirror();
    if (toTag_V3 < 2 && !hasCut && hasPassed(hopClock, 5)) {
      leap(object().up() * float(randomInt(-2, 2)));
      showTrail(true);
    }
    if (isLeaping || (toTag_V3 > 5 && !isThrowing)) leapForward();
  }

  void always() override {
    if (!stats().State_Inaction) pluckOut();
  }

  void useHook() {
    if (!hook) {
      hook = instantiate(*Skill_1_obj, object().place(), object().angle()).get<Npc_LaAo_Skill_1>();
      hook->User_obj = object();
      return;
    }
    if (!isThrowing) {
      const bool isInReach = toTag_V3 >= 3 && toTag_V3 <= 5 && !isLeaping && !Firing;
      throwLine->activate(isInReach && throwClock >= 2.2f);
      if (!isInReach || !hasPassed(throwClock, 3)) return;
      hook->StartGet(*Skill_1_hitdian);
      attack("Hit1");
      isThrowing = true;
      throwLine->activate(false);
    }
    Firing = true;
    if (hook->CallBack || hook->WaitBack) return;
    isThrowing = false;
    if (toTag_V3 >= 1) return;
    attack("Hit2_1");
    finisher.release(shooter(), object());
    shout("太弱了");
  }

  void useMirror() {
    if (!mirror) {
      mirror = instantiate(*Skill_2_Reflex_obj, object().place(), object().angle()).get<Bullet_Reflex>();
      mirror->User_obj = object();
    }
    mirror->object().pose(object().place(), object().angle());
    mirror->Reflex_Rate = toInt(toTag_V3) * 10;
    if (!std::exchange(mirror->Reflex_Tip, false)) return;
    if (oneIn(100)) shout("哈哈！");
    swing();
    instantiate(*Skill_2_obj, Skill_1_hitdian->place(), float(randomInt(-180, 180)));
  }

  // From the left and from the right in turn.
  void swing() {
    attack(isBackhand ? "Hit2_2" : "Hit2_1");
    isBackhand = !isBackhand;
  }

  // He gathers himself for two seconds, and still comes nearer.
  void leapForward() {
    isLeaping = true;
    leapClock += frameTime();
    slamMark->activate(leapClock >= 1);
    if (!isAirborne) landing = object().place() + object().up() * kLeapLength;
    slamMark->place(landing);
    if (leapClock >= 2 && !isAirborne) {
      isAirborne = Firing = true;
      instantiate(*Skill_5_jump_obj, object().place(), object().angle());
      rush(object().up() * 10);
      if (!object().find<Buff_EarthquakeUp>()) object().add<Buff_EarthquakeUp>().Rot_lock_on = false;
    }
    if (leapClock < 2.3f) return;
    leapClock = 0;
    isLeaping = isAirborne = false;
    Firing = true;
    slamMark->activate(false);
    object().get<Body>().velocity = {};
    Object& quake = slam.release(shooter(), object());
    if (auto* thrower = quake.find<Buff_EarthquakeUp_obj>()) thrower->User_obj = object();
    instantiate(*Skill_5_HitObj_keng, object().place(), object().angle());
    ShakeCamera::quake();
  }

  // One arrow or thruster at a time.
  void pluckOut() {
    std::vector<Ref<Object>>& stuck = stats().CanHit_Other_obj;
    const auto found = std::ranges::find_if(stuck, [](const Ref<Object>& thing) { return bool(thing); });
    if (found == stuck.end() || stats().CanHit_Other_timer >= 1) return;
    stats().CanHit_Other_timer = 3;
    Npc_an->restart("Hit2_1");
    cut.release(shooter(), object()).place((*found)->place());
    if (auto* thruster = (*found)->find<Items_Ejector>())
      thruster->IsDestroy = true;
    else
      destroy(*found);
  }

  void touching(Object& other) override {
    if (hasCut || !reaches(other)) return;
    hasCut = true;
    cut.release(shooter(), object()).place(other.place());
    swing();
  }

  void standStill() override {
    throwLine->activate(false);
    slamMark->activate(false);
    if (mirror) destroy(mirror->object());
    if (hook) destroy(hook->object());
  }

  Ref<Object> Skill_1_obj, Skill_1_hitdian;  // the hook, and the hand that throws it
  Ref<Npc_LaAo_Skill_1> hook;
  Ref<Object> throwLine;
  Attack finisher, cut;
  Ref<Object> Skill_2_Reflex_obj, Skill_2_obj;  // his mirror, and the arc of the sword that it moves
  Ref<Bullet_Reflex> mirror;
  Attack slam;
  Ref<Object> slamMark, Skill_5_HitObj_keng, Skill_5_jump_obj;

  bool isThrowing = false, isLeaping = false, isAirborne = false, hasCut = false, isBackhand = false;
  Vec2 landing;
  float throwClock = 0, leapClock = 0, hopClock = 0, cutClock = 0;
};
COMPONENT(Npc_LaAo);
