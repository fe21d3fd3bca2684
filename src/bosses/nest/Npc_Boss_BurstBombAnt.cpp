// The bomb ant, and the living bombs that it lays.
#include <algorithm>
#include <array>

#include "bosses/nest/AntGeneral.h"
#include "combat/Effects.h"
#include "combat/shots/Bullet_Attach.h"
#include "core/Game.h"
#include "core/view/ShakeCamera.h"

namespace {

// A bomb like the bud of a lotus. It swells with time, and faster under fire, sticks to whoever runs into it, and grows
// together with another that it touches for long. Ripe or shot to pieces, it hisses, shows how far it will reach, and
// bursts.
class Boss_BurstBombAnt_Skill1_obj : public Component {
 public:
  Ref<Object> User_Obj;  // the ant
  int Lv = 1;
  float Start_Size = 1;
  Payload burst;
  Ref<Object> Hit_obj, Hit_Tip_obj;  // templates: the burst, and the mark of its reach
  Ref<Animator> an_obj;
  Ref<Object> Lv2_obj, Lv3_obj;  // templates: what it becomes with another of the first level, or with a bigger one
  Ref<Object> Instantiate_Effect;

  int Value = 0;               // how ripe it is
  bool Can_Fire = true;        // it ripens
  bool IsInstantiate = false;  // somebody has taken it
  Ref<Object> Hit_Tip_obj_tag;

  void fields(Fields& f) override {
    f("Lv", Lv);
    f("Start_Size", Start_Size);
    f("burst", burst);
    f("Hit_obj", Hit_obj);
    f("Hit_Tip_obj", Hit_Tip_obj);
    f("an_obj", an_obj);
    f("Lv2_obj", Lv2_obj);
    f("Lv3_obj", Lv3_obj);
    f("Instantiate_Effect", Instantiate_Effect);
  }

  void validate(Problems& problems) override {
    problems.require(Hit_obj && Hit_Tip_obj && Instantiate_Effect, "it needs Hit_obj, its Tip and Instantiate_Effect");
    problems.require(Lv > 2 || Lv3_obj, "it needs to know what it can become");
    requireStates(problems, "an_obj", an_obj, {"Wait", "Fuse"});
  }

  void started() override;
  void destroyed() override;

  void lateFrame() override {
    if (Game::ActionStop) return;
    if (Can_Fire) live();
    weighDown();
  }

  void contactBegin(const Contact& contact) override { ToObj(contact); }
  void contactStay(const Contact& contact) override { ToObj(contact); }
  void contactEnd(const Contact& contact) override {
    if (Stay_obj == contact.object) Stay_obj = nullptr;
  }

  Ref<Object> victim() const { return object().get<Bullet_Attach>().Attach_obj; }
  void setSolid(bool solid) const { object().get<Collider>().trigger(!solid); }

 private:
  enum class State { Ripening, Fuse, Marked };
  static constexpr float kFuseSeconds = 3, kMarkSeconds = 3, kMergeSeconds = 2;

  RoleAttributes& stats() const { return object().get<RoleAttributes>(); }
  int ripe() const { return Lv * 30; }

  void live() {
    if (state == State::Ripening) ripen();
    swell();
    if (state == State::Ripening && (Value >= ripe() || stats().Hp < 1)) {
      state = State::Fuse;
      timer = 0;
      an_obj->play("Fuse");
      an_obj->speed = 3;
    } else if (state == State::Fuse && hasPassed(timer, kFuseSeconds)) {
      state = State::Marked;
      Hit_Tip_obj_tag = instantiate(*Hit_Tip_obj, object().place(), object().angle());
    } else if (Hit_Tip_obj_tag) {
      Hit_Tip_obj_tag->place(object().place());
      if (hasPassed(timer, kMarkSeconds)) explode();
    }
  }

  // All that it has suffered so far counts again with every new wound.
  void ripen() {
    if (hasPassed(timer, 1)) ++Value;
    const int wounds = stats().Hp_max - stats().Hp;
    if (std::exchange(BeHit_Hp, wounds) != wounds) Value += wounds / 1000;
  }

  void swell() {
    Size = Start_Size * (float(Value) / float(ripe()) * 0.5f + 1);
    if (const Object* carrier = object().parent(); carrier && carrier->scale().x > 0) Size /= carrier->scale().x;
    object().localScale(Size);
  }

  void explode() {
    const RoleAttributes* ant = statsOf(User_Obj);
    ShakeCamera::quake(Lv > 1 ? 6 : 12);
    burst.arm(instantiate(*Hit_obj, object().place(), object().angle()),
              {.user = ant ? *User_Obj : object(), .side = ant ? ant->HitTag : Side::All, .name = source});
    destroy(Hit_Tip_obj_tag);
    destroy(object());
  }

  // Whoever it sticks to drags it along, and nobody gets past it into or out of a vehicle.
  void weighDown() {
    const Ref<Object> carrier = victim();
    if (carrier && !object().find<Body>()) ride();
    RoleAttributes* burdened = statsOf(carrier);
    if (!hasPassed(Attach_timer, 1) || !burdened) return;
    burdened->Debuff_Move(Size * 0.05f + 0.1f, 2, false, true, source, 0);
    burdened->Debuff_TankNoDown(2);
  }

  // It is in nobody's way any more, least of all in that of its carrier's own shells; but it still feels other bombs.
  void ride() {
    setSolid(false);
    object().tag(Tag::Untagged);
    object().add<Body>().kind = Body::Kind::Kinematic;
  }

  void ToObj(const Contact& contact) {
    if (Lv > 2 || IsInstantiate || !Can_Fire || Game::ActionStop) return;
    const auto* other = contact.object.find<Boss_BurstBombAnt_Skill1_obj>();
    const bool isFelt = &contact.own != &object().get<Collider>() && &contact.other == contact.object.find<Collider>();
    if (!other || !isFelt) return;
    if (Stay_obj != contact.object) {
      Stay_obj = contact.object;
      Stay_timer = 0;
    } else if (hasPassed(Stay_timer, kMergeSeconds) && !other->IsInstantiate) {
      growTogether(contact.object);
    }
  }

  void growTogether(Object& other) {
    auto& its = other.get<Boss_BurstBombAnt_Skill1_obj>();
    IsInstantiate = its.IsInstantiate = true;
    const bool areSmall = Lv == 1 && its.Lv == 1;
    Object& grown = instantiate(areSmall ? *Lv2_obj : *Lv3_obj, object().place(), object().angle());
    auto& bomb = grown.get<Boss_BurstBombAnt_Skill1_obj>();
    bomb.User_Obj = User_Obj;
    bomb.Value = Value;
    if (const Ref<Object> carrier = victim()) grown.get<Bullet_Attach>().Set(*carrier);
    spawnAt(Instantiate_Effect, object())->localScale(areSmall ? 1.5f : 2.f);
    destroy(other);
    destroy(object());
  }

  State state = State::Ripening;
  float timer = 0;   // of its state
  int BeHit_Hp = 0;  // the damage that it has noticed
  float Size = 1;
  std::string source;  // the debuffs of different bombs add up
  float Attach_timer = 0;
  Ref<Object> Stay_obj;  // the bomb that it touches,
  float Stay_timer = 0;  // and for how long
};
COMPONENT(Boss_BurstBombAnt_Skill1_obj);

using Bomb = Boss_BurstBombAnt_Skill1_obj;

// The red lotus is slow and heavy, and keeps off. It spits bombs all round its prey, then fetches the best placed one,
// takes it between its jaws, and spends it in one directed blast. From time to time it loses its temper, and bites.
class Npc_Boss_BurstBombAnt : public AntGeneral {
 public:
  // What a bomb gives when it is spent.
  struct Blast {
    Attack Hit_obj;
    Ref<Object> Tip_obj;  // template: the ground that it will sweep
    bool sparesNobody = false;
    bool darkens = false;  // the screen, for a moment
    float shake = 30;

    void fields(Fields& f) {
      f("Hit_obj", Hit_obj);
      f("Tip_obj", Tip_obj);
      f("sparesNobody", sparesNobody);
      f("darkens", darkens);
      f("shake", shake);
    }
  };

  std::vector<Ref<Object>> bombs;          // templates, by level
  std::vector<std::vector<Blast>> blasts;  // by the bomb's level: a lance and a fan
  Ref<Object> Skill1_obj_Effect;
  Ref<Object> ember;  // glows in its mouth before it lays any
  Attack Skill3_Hit_obj;

  std::array<Ref<Object>, 30> Skill1_obj_all;  // its bombs, as far as it remembers them
  int Skill1_obj_max = 0;                      // all that are alive

  void fields(Fields& f) override {
    AntGeneral::fields(f);
    f("bombs", bombs);
    f("blasts", blasts);
    f("Skill1_obj_Effect", Skill1_obj_Effect);
    f("ember", ember);
    f("Skill3_Hit_obj", Skill3_Hit_obj);
  }

  void validate(Problems& problems) override {
    AntGeneral::validate(problems);
    problems.require(bombs.size() == 3 && blasts.size() == 3, "its bombs have three levels");
    for (const Ref<Object>& bomb : bombs) problems.require(bomb && bomb->find<Bomb>(), "one of its bombs is none");
    for (const auto& forms : blasts)
      for (const Blast& blast : forms) {
        problems.require(bool(blast.Tip_obj), "a blast has no Tip_obj");
      }
    problems.require(bool(ember), "ember is not set");
    requireStates(problems, "Npc_an", Npc_an, {"Hit", "Rave"});
  }

 private:
  enum class Use { None, Fetch, Carry, Blast };
  static constexpr float kSees = 10;  // bombs, and prey worth losing its temper over

  void UpView() { harden(true); }
  void ReView() { harden(false); }

  void CloseSkill() override {
    ReView();
    ember->activate(false);
    use = Use::None;
    Skill2_timer = 0;
    destroy(std::exchange(Skill2_TagObj, nullptr));
    destroy(Skill2_Tip_obj);
  }

  void wasHit() override {
    AntGeneral::wasHit();
    if (Skill3_on) Skill3_timer += 1;
  }

  void fight(Object& target) override {
    if (!Firing && !Skill1_on && !Skill3_on && use == Use::None) {
      orbit();
      run(turnRate);
    }
    if (use != Use::None) {
      spendBomb();
    } else {
      layBombs();
      chooseBomb();
    }
    ember->activate(use == Use::None && (Skill1_on || Skill1_timer >= 3));
    if (!Firing && !Skill1_on && use == Use::None) rave(target);
    dodgesDanger();
  }

  // ---- laying ----

  void layBombs() {
    if (Firing) return;
    if (!Skill1_on) return considerSalvo();
    Rot_z = headingTo(Tag_V3);
    turn(600);
    stride();
    if (Skill1_value < 1) {
      Skill1_on = false;
      Skill1_timer = float(randomInt(-(Skill1_obj_max / 5), 3));
    } else if (pointsAtTarget(object(), 20)) {
      layBomb();
    }
  }

  void considerSalvo() {
    if (!hasPassed(Skill1_timer, 4)) return;
    Skill1_on = std::ranges::count(Skill1_obj_all, Ref<Object>()) > 0;
    if (Skill1_on)
      Skill1_value = randomInt(1, toInt(Rage_power) + 6);
    else
      Skill1_timer = 3;
  }

  void layBomb() {
    --Skill1_value;
    beginFiring(float(randomInt(0, 8)) * 0.1f);
    spawnAt(Skill1_obj_Effect, *Hitdian);
    const int level = !oneIn(4) ? 1 : !oneIn(3) ? 2 : 3;
    Object& bomb = instantiate(*bombs[level - 1], Hitdian->place(), Hitdian->angle());
    bomb.get<Bomb>().User_Obj = object();
    bomb.get<Body>().velocity += Hitdian->up() * 15;
    Npc_an->restart("Hit");
    bound(-3);
  }

  // ---- spending one ----

  // The more of them lie about, the sooner. It takes the one that is nearest to its prey.
  void chooseBomb() {
    if (!hasPassed(Skill2_timer, float(5 - Skill1_obj_max / 3))) return;
    float nearest = INFINITY;
    for (Ref<Object>& bomb : Skill1_obj_all) {
      if (!bomb || distance(bomb->place(), object().place()) > kSees) continue;
      const float away = distance(bomb->place(), Tag_V3);
      if (away >= nearest) continue;
      nearest = away;
      const Vec2 place = object().place(), aStep = normalized(bomb->place() - place);
      if (isLineClear(place, place + aStep, bomb.get())) Skill2_TagObj = std::exchange(bomb, nullptr);
    }
    Skill2_TagObj_IsStay = false;
    if (Skill2_TagObj)
      use = Use::Fetch;
    else
      Skill2_timer = 3;
  }

  void spendBomb() {
    Firing = true;
    // It has gone off, has found somebody to stick to, or is about to burst.
    if (Skill2_TagObj && (Skill2_TagObj->get<Bomb>().victim() || Skill2_TagObj->get<Bomb>().Hit_Tip_obj_tag))
      Skill2_TagObj = nullptr;
    if (!Skill2_TagObj) return CloseSkill();
    if (use == Use::Fetch)
      fetch();
    else
      carry();
  }

  void fetch() {
    if (Skill2_TagObj_IsStay)
      pickUp();
    else
      walkToBomb();
    if (use == Use::Fetch && hasPassed(Skill2_timer, 10)) CloseSkill();
  }

  void walkToBomb() {
    Object& bomb = *Skill2_TagObj;
    Rot_z = headingTo(bomb.place());
    advance(Speed * 1.2f);
    turn(turnRate);
    stride();
    Skill2_TagObj_IsStay_timer += frameTime();
    const float away = distance(bomb.place(), object().place());
    if (Skill2_TagObj_IsStay_timer < 1 || away > kSees) return;
    Skill2_TagObj_IsStay_timer = 0;
    bound(away);
    if (!isLineClear(object().place(), object().place() + object().up() * 3)) Skill2_TagObj = nullptr;
  }

  void pickUp() {
    Object& bomb = *Skill2_TagObj;
    play("Hit");
    if (const Body* body = bomb.find<Body>())
      bomb.place(mix(bomb.place(), Hitdian->place(), frameTime() * 20 / (body->mass / 50 + 1)));
    if (distance(bomb.place(), Hitdian->place()) > 0.5f) return;
    use = Use::Carry;
    auto& its = bomb.get<Bomb>();
    its.Can_Fire = false;
    its.IsInstantiate = true;
    its.setSolid(false);
    bomb.get<Bullet_Attach>().enable(false);
  }

  void carry() {
    UpView();
    Skill2_TagObj->place(Hitdian->place());
    const bool isLocked = use == Use::Blast && Skill2_timer >= 2.3f;
    if (!isLocked) {
      Rot_z = headingTo(Tag_V3);
      turn(use == Use::Blast ? 20 : turnRate);
      stride();
    }
    if (use == Use::Blast) {
      if (Skill2_Tip_obj) Skill2_Tip_obj->pose(Hitdian->place(), Hitdian->angle());
      if (hasPassed(Skill2_timer, 3)) release();
    } else if (pointsAtTarget(object(), 10) && hasPassed(Skill2_timer, 1)) {
      use = Use::Blast;
      auto& forms = blasts[Skill2_TagObj->get<Bomb>().Lv - 1];
      blast = &forms[randomInt(0, int(forms.size()))];
      Skill2_Tip_obj = instantiate(*blast->Tip_obj, Hitdian->place(), Hitdian->angle());
    }
  }

  // The bomb alone decides how strong it is.
  void release() {
    Skill1_timer = float(randomInt(0, 4));
    CloseSkill();
    Npc_an->restart("Hit");
    ShakeCamera::SetZhendong(!blast->darkens, blast->shake, 1);
    blast->Hit_obj.release({.user = object(), .side = blast->sparesNobody ? Side::All : HitTag, .name = stats().Name},
                           *Hitdian);
  }

  // ---- losing its temper ----

  void rave(Object& target) {
    if (!Skill3_on) {
      Skill3_on = toTag_V3 <= kSees && hasPassed(Skill3_timer, 15);
      if (Skill3_on) bound(-3);
      return;
    }
    Rot_z = headingTo(Tag_V3);
    advance(Speed * 1.5f);
    turn(turnRate);
    if (!BeHitting) play("Rave");
    if (toTag_V3 > 3 && toTag_V3 <= kSees && hasPassed(Skill3_Jump_timer, 2) && isStraightAhead(target)) bound(5);
    expire(Skill3_Hit_on, Skill3_Hit_timer, 1);
    if (!hasPassed(Skill3_timer, 30)) return;
    Skill3_on = false;
    bound(-3);
  }

  bool isStraightAhead(const Object& target) const {
    const Vec2 place = object().place();
    const auto first = castRay(place, place + object().up() * kSees, {.triggers = false, .ignore = &object()});
    return first && first->object == &target;
  }

  // Once it has bitten, it does not bite again before it next loses its temper.
  void touching(Object& other) override {
    if (Game::Dead || stats().State_Inaction) return;
    if (Skill2_TagObj == other && !std::exchange(Skill2_TagObj_IsStay, true)) object().get<Body>().velocity = {};
    if (Skill3_Hit_on || Tag_obj != other || !pointsAtTarget(object(), 30)) return;
    Skill3_Hit_on = Firing = true;
    Npc_an->restart("Hit");
    Skill3_Hit_obj.release(shooter(), *Hitdian);
  }

  void parted(Object& other) override {
    if (Skill2_TagObj == other) Skill2_TagObj_IsStay = false;
  }

  bool Skill1_on = false;  // a salvo
  float Skill1_timer = 0;
  int Skill1_value = 0;  // bombs still to come in it

  Use use = Use::None;
  float Skill2_timer = 0;
  Ref<Object> Skill2_TagObj;  // the chosen bomb
  bool Skill2_TagObj_IsStay = false;
  float Skill2_TagObj_IsStay_timer = 0;
  Blast* blast = nullptr;
  Ref<Object> Skill2_Tip_obj;

  bool Skill3_on = false;  // it raves
  float Skill3_timer = 0, Skill3_Jump_timer = 0;
  bool Skill3_Hit_on = false;
  float Skill3_Hit_timer = 0;
};
COMPONENT(Npc_Boss_BurstBombAnt);

void Boss_BurstBombAnt_Skill1_obj::started() {
  auto& body = object().get<Body>();
  const float drag = body.drag;  // it rolls as far as its file says
  applyStats(stats());
  body.drag = drag;
  auto& attach = object().get<Bullet_Attach>();
  attach.TagName = "AllNoScene";
  attach.User_obj = User_Obj;
  source = join(object().name, randomInt(0, 99'999'999));

  auto* ant = User_Obj ? User_Obj->find<Npc_Boss_BurstBombAnt>() : nullptr;
  if (!ant) return;
  ++ant->Skill1_obj_max;
  const auto free = std::ranges::find(ant->Skill1_obj_all, Ref<Object>());
  if (free != ant->Skill1_obj_all.end()) *free = object();
}

void Boss_BurstBombAnt_Skill1_obj::destroyed() {
  auto* ant = hasStarted() && User_Obj ? User_Obj->find<Npc_Boss_BurstBombAnt>() : nullptr;
  if (ant) --ant->Skill1_obj_max;
}

}  // namespace
