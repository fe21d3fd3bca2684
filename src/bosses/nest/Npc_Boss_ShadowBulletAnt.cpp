#include <algorithm>
#include <array>

#include "bosses/nest/AntGeneral.h"
#include "combat/Effects.h"
#include "combat/aim/Find_TagObj.h"
#include "core/Game.h"
#include "core/behaviours/Lifetimes.h"
#include "core/view/ShakeCamera.h"

namespace {

constexpr float kAimSeconds = 3, kLongestDash = 5, kThere = 0.5f;
constexpr float kLinkFrom = 2, kLinkTo = 15;
constexpr std::size_t kMostLinks = 5;

const std::array<std::string, 6> kNestAnts{"巨蚁", "食铁蚁", "金蚁", "骑兵蚁", "彗星蚁", "流星蚁"};

}  // namespace

// The shadow hardly ever stands still, and for stretches of the fight there is nothing to see of it but its tracks. It
// strings snares behind itself, spits poison, and marks one of its foes, at whom all ants of the nest then go. Before
// its dashes it freezes, and thin lines show whom it will run through.
class Npc_Boss_ShadowBulletAnt : public AntGeneral {
 public:
  struct Dash {
    Skill skill;
    Attack Hit_obj, Hit_obj2;        // on its way, and where it ends
    Ref<Object> Tip_obj, end;        // templates: a stretch of the way, and the ground on which it lands
    Ref<Object> ready, go, arrival;  // templates: it aims; along its way; it is there
    bool sparesNobody = false;
    float speed = 8;  // share of the way a second
    float shake = 12;

    void fields(Fields& f) {
      f("skill", skill);
      f("Hit_obj", Hit_obj);
      f("Hit_obj2", Hit_obj2);
      f("Tip_obj", Tip_obj);
      f("end", end);
      f("ready", ready);
      f("go", go);
      f("arrival", arrival);
      f("sparesNobody", sparesNobody);
      f("speed", speed);
      f("shake", shake);
    }
    void show(bool going, bool landing) const {
      Hit_obj.shots->activate(going);
      Hit_obj2.shots->activate(landing);
    }
  };

  Dash chain, pierce;
  Skill volley, pounce;
  Attack Skill2_Fly_obj;
  Ref<Object> Skill2_Wait_obj;  // template: the next shot gathers
  Attack Skill3_obj;            // a snare
  Attack Skill4_Hit_obj;
  Ref<Object> Skill4_Wait_obj, Skill4_Lock_obj;  // templates: before the pounce, and on its victim
  Ref<Object> Smoke_obj, Sneak_obj;              // it dashes; what is seen of it while it is not

  bool Sneak_on = false;

  void fields(Fields& f) override {
    AntGeneral::fields(f);
    f("chain", chain);
    f("pierce", pierce);
    f("volley", volley);
    f("pounce", pounce);
    f("Skill2_Fly_obj", Skill2_Fly_obj);
    f("Skill2_Wait_obj", Skill2_Wait_obj);
    f("Skill3_obj", Skill3_obj);
    f("Skill4_Hit_obj", Skill4_Hit_obj);
    f("Skill4_Wait_obj", Skill4_Wait_obj);
    f("Skill4_Lock_obj", Skill4_Lock_obj);
    f("Smoke_obj", Smoke_obj);
    f("Sneak_obj", Sneak_obj);
  }

  void validate(Problems& problems) override {
    AntGeneral::validate(problems);
    for (const Dash* dash : {&chain, &pierce}) {
      problems.require(dash->Tip_obj && dash->end, "a dash has no Tip_obj or no end");
    }
    problems.require(Skill2_Wait_obj && Skill4_Wait_obj && Skill4_Lock_obj && Smoke_obj && Sneak_obj,
                     "one of its effects is not set");
    requireStates(problems, "Npc_an", Npc_an, {"Skill", "Hit"});
  }

 private:
  enum class Move { Circle, Chain, Volley, Pounce, Pierce };
  enum class Pounce { WindUp, Leap, Chase };

  // ---- its guard ----

  void ReView() { guard(false); }
  void UpView() { guard(true); }
  void guard(bool isSteeled) {
    harden(isSteeled);
    stats().IsImmune_Debuff = isSteeled;
  }

  void CloseSkill() override {
    ReView();
    stats().IsImmune_Hit = false;
    setSolid(true);
    object().get<Collider>().trigger(false);
    chain.show(false, false);
    pierce.show(false, false);
    hideWays();
    Smoke_obj->activate(false);
    for (const Ref<Object>& shown : {Skill2_Wait_obj_Tag, Skill4_Wait_obj_Tag, Skill4_Lock_obj_Tag}) destroy(shown);
  }

  void alive() override {
    AntGeneral::alive();
    if (!Firing) {
      chain.show(false, false);
      pierce.show(false, false);
    }
    showBody(!Sneak_on && stats().InSmoke_tiemr <= 1);
  }

  void showBody(bool shown) {
    stats().CanLock = shown;
    stats().Miss_value = shown ? 30 : 50;
    Npc_an->object().activate(shown);
    Sneak_obj->activate(!shown);
  }

  void die() override {
    Sneak_on = false;
    showBody(true);
    AntGeneral::die();
  }

  // ---- the fight ----

  void fight(Object& target) override {
    sneak();  // before the next skill begins, or it would always be busy
    if (move != Move::Circle) beginFiring();
    if (!Firing) {
      orbit();
      run(turnRate);
    }
    const bool isOnLand = target.get<RoleAttributes>().IsInLand;
    if (move == Move::Chain)
      rush(chain);
    else if (begins(chain.skill, isFree() && isOnLand))
      aim(chain, Move::Chain, victims());
    if (move == Move::Volley)
      spit();
    else if (begins(volley, isFree()))
      load();
    laySnare();
    if (move == Move::Pounce)
      stalk();
    else if (begins(pounce, isFree()))
      crouch(target);
    keepMark();
    if (move == Move::Pierce)
      rush(pierce);
    else if (begins(pierce.skill, isFree() && isOnLand))
      aim(pierce, Move::Pierce, {Tag_V3});
    dodgesDanger();
  }

  bool isFree() const { return move == Move::Circle && !Firing; }
  void begin(Move next) {
    move = next;
    age = 0;
    beginFiring();
    play("Wait");
  }
  void face(Vec2 point) {
    Rot_z = headingTo(point);
    object().angle(Rot_z);
  }
  // A share of the way in every step: fast at first.
  void glide(Vec2 to, float speed) {
    face(to);
    object().place(mix(object().place(), to, frameTime() * speed));
  }

  // The more snares lie about, the longer nobody sees it.
  void sneak() {
    Sneak_timer += frameTime();
    const float seconds = Sneak_on ? float(clamp(Skill3_obj_max / 3, 3, 20)) : 30;
    if (Sneak_timer < seconds || Firing) return;
    Sneak_timer = Sneak_on ? float(randomInt(0, 10)) : 0;
    Sneak_on = !Sneak_on;
  }

  // ---- the dashes ----

  // From its target on to whoever stands in a clear line from the last, the player first.
  std::vector<Vec2> victims() const {
    std::vector<Vec2> points{Tag_V3};
    std::vector<Ref<Object>> units{Tag_obj};
    const auto offer = [&](const Ref<Object>& unit) {
      if (!unit || points.size() == kMostLinks || std::ranges::count(units, unit) > 0) return;
      const float away = distance(unit->place(), Tag_V3);
      if (away < kLinkFrom || away > kLinkTo || !isLineClear(points.back(), unit->place())) return;
      points.push_back(unit->place());
      units.push_back(unit);
    };
    offer(Game::Player_obj);
    for (const Ref<Object>& unit : object().get<Find_TagObj>().Tag_obj_all())
      if (const auto* its = statsOf(unit); !its || its->IsInLand) offer(unit);
    return points;
  }

  void aim(Dash& dash, Move next, const std::vector<Vec2>& through) {
    begin(next);
    Skill_MyPos = object().place();
    points = through;
    leg = 0;
    UpView();
    puff();
    spawnAt(dash.ready, object());
    Smoke_obj->activate(false);
    arm(dash.Hit_obj, dash);
  }

  // The whole way shows until it is over, also after something has interrupted it.
  void showWays(const Dash& dash) {
    if (!ways.empty()) return;
    Vec2 from = object().place();
    float course = object().angle();
    for (std::size_t next = leg; next < points.size(); from = points[next++]) {
      ways.push_back(showWay(*dash.Tip_obj, from, points[next]));
      course = ways.back()->angle();
    }
    ways.push_back(instantiate(*dash.end, from, course));
  }
  void hideWays() {
    for (const Ref<Object>& way : ways) destroy(way);
    ways.clear();
  }

  Object& arm(Attack& attack, const Dash& dash) const {
    Shooter runner = shooter();
    if (dash.sparesNobody) runner.side = Side::All;
    return attack.arm(runner);
  }

  void rush(Dash& dash) {
    age += frameTime();
    Rot_z = headingTo(points.front());
    turn(turnRate);
    showWays(dash);
    if (age < kAimSeconds) return object().place(moveToward(object().place(), Skill_MyPos, 10 * frameTime()));

    if (!std::exchange(isDashing, true) && dash.go) {
      showWay(*dash.go, object().place(), points.front());
      ShakeCamera::quake(dash.shake);
    }
    setSolid(false);
    stats().IsImmune_Hit = stats().IsImmune_Debuff = true;
    dash.show(true, false);
    Smoke_obj->activate(true);
    play("Skill");
    if (leg < points.size()) pass(points[leg], dash);
    // Over a fourth victim it stays as long as it can.
    if ((leg >= points.size() && leg != kMostLinks - 1) || age > kLongestDash) land(dash);
  }

  void pass(Vec2 point, const Dash& dash) {
    if (distance(object().place(), point) > kThere) {
      glide(point, dash.speed);
      if (hasPassed(Skill_effect_timer, 0.02f)) puff();
      return;
    }
    ++leg;
    puff();
    ShakeCamera::quake(dash.shake);
  }

  void land(Dash& dash) {
    move = Move::Circle;
    isDashing = false;
    Npc_an->restart("Hit");
    CloseSkill();
    giveWay();
    spawnAt(dash.arrival, object());
    hop();
    bound(10);
    arm(dash.Hit_obj2, dash);
    dash.show(false, true);
  }

  // ---- the volley ----

  void load() {
    begin(Move::Volley);
    Skill2_value = Sneak_on ? randomInt(3, 6) : 3;
  }

  void spit() {
    if (Skill2_value < 1) {
      move = Move::Circle;
      return;
    }
    Rot_z = headingTo(Tag_V3);
    turn(60);
    if (!Skill2_Wait_obj_Tag) {
      Skill2_Wait_obj_Tag = spawnAt(Skill2_Wait_obj, *Hitdian);
      Skill2_Wait_obj_Tag->parent(Hitdian.get());
    }
    age += frameTime();
    if (age < (pointsAtTarget(object(), 20) ? 3 : 5)) return;
    age = 0;
    --Skill2_value;
    destroy(std::exchange(Skill2_Wait_obj_Tag, nullptr));
    Npc_an->restart("Hit");
    Skill2_Fly_obj.release(shooter(), *Hitdian);
    dart(object().up() * -2);
  }

  // ---- the snares ----

  void laySnare() {
    if (!hasPassed(Skill3_timer, 2)) return;
    Skill3_obj_max = int(std::ranges::count_if(Skill3_all, [](const Ref<Object>& snare) { return bool(snare); }));
    const bool isCrowded = std::ranges::any_of(
        Skill3_all, [&](const Ref<Object>& snare) { return snare && distance(snare->place(), object().place()) <= 1; });
    const auto free = std::ranges::find(Skill3_all, Ref<Object>());
    if (isCrowded || free == Skill3_all.end()) return;
    Object& snare = Skill3_obj.release(shooter(), object());
    snare.get<DestroyByStay>().User_obj = object();
    snare.get<DestroyByInTown>().StartTag_obj = object();
    *free = snare;
  }

  // ---- the pounce ----

  void crouch(Object& target) {
    begin(Move::Pounce);
    phase = Pounce::WindUp;
    Skill4_over_timer = 0;
    Skill4_TagObj = target;
    Skill4_TagPos = Tag_V3;
    destroy(Skill4_Lock_obj_Tag);
    Skill4_Wait_obj_Tag = spawnAt(Skill4_Wait_obj, *Hitdian);
    Skill4_Wait_obj_Tag->parent(Hitdian.get());
  }

  void stalk() {
    if (phase == Pounce::WindUp) {
      if (!hasPassed(age, 1)) return;
      puff();
      hop();
      phase = Pounce::Leap;
      return;
    }
    if (!Skill4_TagObj || hasPassed(Skill4_over_timer, 10)) return endPounce();
    if (phase == Pounce::Leap)
      leapAtIt();
    else
      chaseIt();
  }

  // Over whatever stands in between.
  void leapAtIt() {
    const bool isThere = distance(object().place(), Skill4_TagPos) <= kThere;
    object().get<Collider>().trigger(!isThere);
    if (isThere) {
      puff();
      phase = Pounce::Chase;
      return;
    }
    stride();
    glide(Skill4_TagPos, 3);
    stats().Canying_on = true;
  }

  void chaseIt() {
    Rot_z = headingTo(Skill4_TagObj->place());
    run(turnRate);
    if (!hasPassed(age, 2)) return;
    hop();
    bound(5);
  }

  void endPounce() {
    move = Move::Circle;
    object().get<Collider>().trigger(false);
    destroy(Skill4_Wait_obj_Tag);
  }

  void touching(Object& other) override {
    if (Game::Dead || stats().State_Inaction || move != Move::Pounce || phase == Pounce::WindUp) return;
    if (Skill4_TagObj != other || !isWithinAngle(object().up(), other.place() - object().place(), 30)) return;
    Npc_an->restart("Hit");
    Skill4_Hit_obj.release(shooter(), *Hitdian);
    dart(object().up() * -2);
    endPounce();
    Help_timer = 10;
    Skill4_Lock_obj_Tag = spawnAt(Skill4_Lock_obj, other);
  }

  // Its victim smells of prey: every ten seconds the ants around turn on it.
  void keepMark() {
    if (!Skill4_Lock_obj_Tag) return;
    if (!Skill4_TagObj) return destroy(Skill4_Lock_obj_Tag);
    Skill4_Lock_obj_Tag->place(Skill4_TagObj->place());
    if (!hasPassed(Help_timer, 10)) return;
    for (const Ref<Object>& unit : Game::Npc_all) {
      auto* ant = statsOf(unit);
      if (!ant || std::ranges::count(kNestAnts, ant->Name) == 0) continue;
      if (distance(unit->place(), Skill4_TagObj->place()) > 15) continue;
      ant->AtkRateUp(0.5f, 10, stats().Name);
      ant->MoveSpeedUp(0.5f, 10, stats().Name);
      if (auto* finder = unit->find<Find_TagObj>()) finder->Taunt_Tag_obj = Skill4_TagObj;
      spawnPrefab("Tip_Find_obj", unit->place()).parent(unit.get());
    }
  }

  Move move = Move::Circle;
  float age = 0;  // s of the move, or of its phase
  float Sneak_timer = 0;

  Vec2 Skill_MyPos;          // where it waits before a dash
  std::vector<Vec2> points;  // through which it goes
  std::size_t leg = 0;
  std::vector<Ref<Object>> ways;
  bool isDashing = false;
  float Skill_effect_timer = 0;

  int Skill2_value = 0;  // shots left
  Ref<Object> Skill2_Wait_obj_Tag;

  std::array<Ref<Object>, 50> Skill3_all;
  int Skill3_obj_max = 0;
  float Skill3_timer = 0;

  Pounce phase = Pounce::WindUp;
  Ref<Object> Skill4_TagObj;  // whom it pounces at, or has marked
  Vec2 Skill4_TagPos;
  float Skill4_over_timer = 0, Help_timer = 0;
  Ref<Object> Skill4_Wait_obj_Tag, Skill4_Lock_obj_Tag;
};
COMPONENT(Npc_Boss_ShadowBulletAnt);
