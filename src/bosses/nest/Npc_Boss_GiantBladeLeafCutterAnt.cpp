#include <algorithm>

#include "bosses/nest/AntGeneral.h"
#include "combat/Effects.h"
#include "combat/fields/Bullet_Repel.h"
#include "combat/hit/Hit_Obj.h"
#include "core/Game.h"
#include "core/behaviours/Lifetimes.h"
#include "core/view/ShakeCamera.h"
#include "enemies/creatures/Burrow.h"

namespace {

constexpr float kThere = 0.5f;
constexpr float kMakesWay = 0.07f;  // in a twentieth of a second: even its slowest trot gathers momentum
constexpr float kLongestDash = 15;
constexpr float kChargeSeconds = 15;

}  // namespace

// The leafcutter is a runaway cart with blades. The longer it runs, the faster it gets, the wider it turns, and the
// harder the next blow is, which takes all its momentum. It charges and snips, spins like a top, comes up under its
// prey, and cuts through a whole row of foes, whose wounds open only when it is past them.
class Npc_Boss_GiantBladeLeafCutterAnt : public AntGeneral {
 public:
  Skill charge, whirl, burrow, cut;
  Attack Skill1_obj;
  Ref<Object> Skill1_obj_Say;              // template: the clash of its blades
  Attack Skill2_Hit_obj, Skill2_Hit_obj2;  // while it spins, and as it stops
  Attack Skill3_Hit_obj;
  Ref<Object> Skill3_Tip_obj, Skill3_Effect_obj;  // templates: where it comes up, and where it went down
  Attack Skill4_Add_obj;                          // a wound that is still to open
  Ref<Object> Skill4_Tip_obj;
  Ref<Object> Power_obj, Smoke_obj;  // it runs at full tilt; it spins
  Ref<Object> fury, ring;            // it charges, and how far a whirl reaches; both show a second before

  float Move_value = 0;  // its momentum, up to 4

  void fields(Fields& f) override {
    AntGeneral::fields(f);
    f("charge", charge);
    f("whirl", whirl);
    f("burrow", burrow);
    f("cut", cut);
    f("Skill1_obj", Skill1_obj);
    f("Skill1_obj_Say", Skill1_obj_Say);
    f("Skill2_Hit_obj", Skill2_Hit_obj);
    f("Skill2_Hit_obj2", Skill2_Hit_obj2);
    f("Skill3_Hit_obj", Skill3_Hit_obj);
    f("Skill3_Tip_obj", Skill3_Tip_obj);
    f("Skill3_Effect_obj", Skill3_Effect_obj);
    f("Skill4_Add_obj", Skill4_Add_obj);
    f("Skill4_Tip_obj", Skill4_Tip_obj);
    f("Power_obj", Power_obj);
    f("Smoke_obj", Smoke_obj);
    f("fury", fury);
    f("ring", ring);
  }

  void validate(Problems& problems) override {
    AntGeneral::validate(problems);
    problems.require(Skill1_obj_Say && Skill3_Tip_obj && Skill3_Effect_obj && Skill4_Tip_obj && Power_obj &&
                         Smoke_obj && fury && ring,
                     "one of its effects is not set");
    requireStates(problems, "Npc_an", Npc_an, {"Skill", "ToSkill", "Hit_left", "Hit_right"});
  }

 private:
  enum class Move { Roam, Charge, Whirl, Burrow, Cut };

  void CloseSkill() override {
    if (move == Move::Burrow) surface(object().place());
    for (const Ref<Object>& sign : {Power_obj, fury, ring}) sign->activate(false);
    showWhirl(false);
    object().get<Collider>().trigger(false);
    destroy(Skill4_Tip_obj_Tag);
  }

  void refreshSpeed() override {}  // it depends on what it does

  // ---- the fight ----

  void fight(Object& target) override {
    if (move == Move::Roam && !Firing)
      roam();
    else
      Npc_an->speed = 1;
    showSigns();

    const bool isOnLand = target.get<RoleAttributes>().IsInLand;
    if (move == Move::Charge)
      storm();
    else if (begins(charge, isFree()))
      begin(Move::Charge, float(randomInt(0, 5)));
    if (move == Move::Whirl)
      spin();
    else if (begins(whirl, isFree()))
      begin(Move::Whirl);
    if (move == Move::Burrow)
      dig();
    else if (begins(burrow, isFree()))
      digIn();
    if (move == Move::Cut)
      cutThrough();
    else if (begins(cut, isFree() && isOnLand))
      aimCut();

    if (!dodgesDanger()) return;
    if (move != Move::Whirl) whirl.timer += 5;
    if (move != Move::Burrow) burrow.timer += 10;
  }

  void showSigns() const {
    const bool isUp = move != Move::Burrow;
    Power_obj->activate(isUp && Move_value > 3);
    if (isUp && Move_value > 3) stats().Canying_on = true;
    fury->activate(isUp && (move == Move::Charge || looms(charge)));
    ring->activate(isUp && (move == Move::Whirl || looms(whirl)));
  }
  // Not while something else keeps it from beginning that.
  bool looms(const Skill& skill) const {
    const bool isFreeSoon = move == Move::Roam || (move == Move::Charge && age >= kChargeSeconds - 1);
    return isFreeSoon && skill.timer >= skill.seconds - 1;
  }

  bool isFree() const { return move == Move::Roam && !Firing; }
  void begin(Move next, float headStart = 0) {
    move = next;
    age = headStart;
  }
  void cry() const { spawnAt(Skill1_obj_Say, *Hitdian); }

  // Its body goes wherever its target is, at this share of its speed.
  void pursue(float speed) {
    object().face(Tag_V3);
    Speed = MoveSpeed_rate * speed;
    advance(Speed);
  }

  // ---- momentum ----

  void roam() {
    if (hasPassed(Move_timer, 0.05f)) {
      const bool makesWay = distance(Move_BeforePos, object().place()) >= kMakesWay;
      if (makesWay) Move_BeforePos = object().place();
      Move_value = clamp(Move_value + (makesWay ? 0.1f : -0.1f), 0, 4);
    }
    orbit();
    Speed = MoveSpeed_rate * clamp(Move_value, 1.5f, 5);
    advance(Speed);
    turn(500 / (Speed + 1));
    if (BeHitting) return;
    play("Run");
    Npc_an->speed = clamp(Speed * 0.6f, 1, 2.5f);
  }

  // A blow with all its momentum, which is gone then.
  Object& arm(Attack& attack) {
    Object& blow = attack.arm(strengthened(attack));
    wound(blow, Move_value * 0.01f + 0.05f);
    Move_value = 0;
    return blow;
  }
  Shooter strengthened(const Attack& attack) const {
    Shooter runner = shooter();
    runner.attackUp += toInt(Move_value * float(attack.Atk));
    return runner;
  }
  static void wound(const Object& blow, float rate) {
    auto& hit = blow.get<Hit_Obj>();
    hit.InputDeBuff_Destroy(rate, 0);
    hit.InputDeBuff_Deadly(rate);
  }

  // ---- the charge ----

  void storm() {
    pursue(2.5f);
    if (!Firing) play("Run");
    age += frameTime();
    if (age >= kChargeSeconds) {
      move = Move::Roam;
      Move_value = 0;
      hop();
      return bound(-5);
    }
    Skill1_timer2 += frameTime();
    if (Skill1_timer2 < 1 || toTag_V3 > 10) return;
    Skill1_timer2 = float(randomInt(-2, 0));
    hop();
    bound(toTag_V3 * 2);
  }

  // It snips at whatever gets between its blades.
  void touching(Object& other) override {
    if (Game::Dead || stats().State_Inaction || move != Move::Charge || Firing) return;
    if (isPartyTag(other.tag())) Tag_obj = other;
    if (Tag_obj != other || !pointsAtTarget(object(), 30)) return;
    beginFiring(float(randomInt(0, 5)) * 0.1f);
    Npc_an->restart(Skill_temp == 0 ? "Hit_left" : "Hit_right");
    Skill_temp = 1 - Skill_temp;
    stats().Canying_on = true;
    ShakeCamera::tremble(30 - 4 * Move_value);
    const float push = Move_value * 2 + 10;
    instantiate(arm(Skill1_obj), Hitdian->place(), Hitdian->angle()).get<Bullet_Repel>().Speed = push;
    cry();
    if (oneIn(3)) bound(-2);
  }

  // ---- the whirl ----

  void spin() {
    beginFiring();
    play("Skill");
    stats().Canying_on = true;
    Npc_an->object().localAngle(Npc_an->object().localAngle() - 1000 * frameTime());
    pursue(2.2f);
    if (!Smoke_obj->isActive()) {
      cry();
      wound(Skill2_Hit_obj.arm(strengthened(Skill2_Hit_obj)), 0.01f);
      showWhirl(true);
    }
    age += frameTime();
    if (age >= 9 && !std::exchange(Skill2_on2, true)) climax();
    if (age < 10) return;
    move = Move::Roam;
    Skill2_on2 = false;
    ShakeCamera::tremble(20 - 3 * Move_value);
    instantiate(arm(Skill2_Hit_obj2), object().place(), object().angle());
    showWhirl(false);
  }

  void climax() {
    cry();
    hop();
    puff();
    if (distance(Game::Player_Pos, object().place()) > 5) return;
    Game::BulletTime_on = true;
    Game::BulletTime = 0.1f;
  }

  void showWhirl(bool shown) const {
    Smoke_obj->activate(shown);
    Skill2_Hit_obj.shots->activate(shown);
    if (!shown) Npc_an->object().localAngle(0);
  }

  // ---- the burrow ----

  void digIn() {
    begin(Move::Burrow);
    Skill3_TagPos = Tag_V3;
    instantiate(*Skill3_Tip_obj, Skill3_TagPos, object().angle());
    spawnAt(Skill3_Effect_obj, object());
    puff();
    setBuried(stats(), true);
    setSolid(false);
    Npc_an->object().activate(false);
  }

  void dig() {
    beginFiring();
    age += frameTime();
    if (age < 3) return;
    cry();
    ShakeCamera::tremble(20 - 3 * Move_value);
    surface(Skill3_TagPos);
    instantiate(arm(Skill3_Hit_obj), object().place(), object().angle());
    giveWay();
  }

  void surface(Vec2 place) {
    move = Move::Roam;
    object().place(place);
    setBuried(stats(), false);
    setSolid(true);
    Npc_an->object().activate(true);
  }

  // ---- the cut ----

  // Through its target, as far again behind it; a wall ends the way.
  void aimCut() {
    begin(Move::Cut);
    const Vec2 place = object().place(), way = normalized(Tag_V3 - place);
    float reach = clamp(toTag_V3 * 2, 1, kLongestDash);
    for (const RayHit& hit : castRayAll(place, place + way * reach, {.ignore = &object()}))
      if (isSceneTag(hit.object->tag()) || hit.object->tag() == Tag::Water) {
        reach = hit.distance;
        break;
      }
    Skill4_MyPos = place;
    Skill4_TagPos = place + way * reach;
    Skill4_List.clear();
    play("ToSkill");
    Shooter cutter = strengthened(Skill4_Add_obj);
    cutter.side = Side::All;
    Skill4_wound = Skill4_Add_obj.arm(cutter);
    wound(*Skill4_wound->get<DestroyAdd2>().Add_obj, Move_value * 0.01f + 0.05f);
    Move_value = 0;
  }

  void cutThrough() {
    Firing = true;
    stats().Canying_on = true;
    age += frameTime();
    Rot_z = headingTo(Skill4_TagPos);
    turn(300);
    // It shows until it is through, also after something has interrupted it.
    if (!Skill4_Tip_obj_Tag)
      Skill4_Tip_obj_Tag = showWay(*Skill4_Tip_obj, object().place(), Skill4_TagPos, object().angle());
    if (age < 3) return object().place(moveToward(object().place(), Skill4_MyPos, 10 * frameTime()));

    object().get<Collider>().trigger(true);
    play("Skill");
    for (const RayHit& hit : castRayAll(object().place(), Skill4_TagPos, {.ignore = &object()}))
      if (hit.object->find<RoleAttributes>() && std::ranges::count(Skill4_List, Ref<Object>(*hit.object)) == 0)
        mark(*hit.object);
    if (distance(object().place(), Skill4_TagPos) > kThere) {
      object().face(Skill4_TagPos);
      return object().place(mix(object().place(), Skill4_TagPos, 8 * frameTime()));
    }
    move = Move::Roam;
    cry();
    puff();
    object().get<Collider>().trigger(false);
    giveWay();
    destroy(Skill4_Tip_obj_Tag);
  }

  // Its wounds open one after the other.
  void mark(Object& victim) {
    Skill4_List.push_back(victim);
    cry();
    for (int opening = randomInt(0, 2); opening <= 6; ++opening) {
      const Vec2 aside{float(randomInt(-7, 7)) * 0.1f, float(randomInt(-7, 7)) * 0.1f};
      Object& slash = instantiate(*Skill4_wound, victim.place() + aside);
      slash.get<DestroyAdd2>().timer = float(randomInt(0, 10)) * 0.1f + 0.5f;
      slash.parent(&victim);
    }
    victim.get<RoleAttributes>().Debuff_TankNoDown(2);
  }

  Move move = Move::Roam;
  float age = 0;  // s of it

  float Move_timer = 0;
  Vec2 Move_BeforePos;
  float Skill1_timer2 = 0;  // toward the next lunge of a charge
  int Skill_temp = 0;       // the blade that strikes next
  bool Skill2_on2 = false;  // the whirl is past its climax
  Vec2 Skill3_TagPos;
  Vec2 Skill4_MyPos, Skill4_TagPos;
  Ref<Object> Skill4_Tip_obj_Tag;
  Ref<Object> Skill4_wound;              // template: with the strength that this dash began with
  std::vector<Ref<Object>> Skill4_List;  // already cut in it
};
COMPONENT(Npc_Boss_GiantBladeLeafCutterAnt);
