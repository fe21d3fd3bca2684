// The giant snake of Benoli: in the institute, where it reaches out of its pit, and at large in the jungle afterwards.
#include <algorithm>
#include <array>
#include <utility>

#include "bosses/story/StoryBoss.h"
#include "combat/shots/Bullet_ThrowHit.h"
#include "core/Game.h"
#include "core/view/MainCamera.h"
#include "core/view/ShakeCamera.h"
#include "dialogue/UI_NpcSay.h"
#include "engine/draw/sprite.h"
#include "hud/UI_fire.h"

namespace {

// One clock serves for the wait and for the move itself, so that its head start also shortens or lengthens the move.
struct Move {
  Skill clock;  // `lasts` is the time to its next blow, or to its end; `headStart` goes either way
  Attack attack;
  Ref<Object> warning;
  int hit = 0;  // blows to come

  void fields(Fields& f) {
    clock.fields(f);
    attack.fields(f);
    f("warning", warning);
  }

  bool passes() { return hasPassed(clock.timer, clock.lasts); }
};

}  // namespace

// What both have: a body of segments that pass their wounds on, a bite, and four moves of which one runs at a time.
class Cobra : public StoryBoss {
 public:
  void fields(Fields& f) override {
    StoryBoss::fields(f);
    f("coils", coils);
    f("hood", hood);
    f("Hitdian", Hitdian);
    f("biteCone", biteCone);
    f("Hit_obj1", Hit_obj1);
    f("Hit_obj2", Hit_obj2);
    f("spit", spit);
    f("breath", breath);
    f("lunge", lunge);
    f("flurry", flurry);
    f("windUpSpeed", windUpSpeed);
  }

  void validate(Problems& problems) override {
    StoryBoss::validate(problems);
    problems.require(coils && !coils->children().empty() && hood && Hitdian, "it needs coils, hood and Hitdian");
    for (const Move* each : moves()) {
      problems.require(bool(each->warning), "a move has no warning");
    }
    requireStates(problems, "Npc_an", Npc_an, {"Hit", "HitLoop", "Back"});
  }

 protected:
  void prepare() override {
    for (Object* segment : coils->children()) {
      Body_List.push_back(segment);
      segment->get<RoleAttributes>().TagObj = object();
    }
  }

  void prepared() override {
    StoryBoss::prepared();
    always();
  }

  void alive() override {
    StoryBoss::alive();
    expire(Hitting, Hitting_timer, 0.6f);
  }

  // Its stats put it among the large units, where its own neck and its pit would shove it.
  void always() override {
    if (object().layer() != coils->layer()) object().layer(coils->layer());
    layBody();
  }

  void fight(Object&) override {
    slither();
    if (!isBusy()) chooseMove();
    if (move == &spit) keepSpitting();
    if (move == &breath) keepBreathing();
    if (move != &breath) exhale(false);
    if (move == &lunge) windUp();
    if (move == &flurry) keepStriking(flurry);
    for (const Move* each : moves()) each->warning->activate(isComing(*each));
    if (!Firing && !Hitting && Npc_an->state() != "Hit") play(Back ? "Back" : "Wait");
  }

  // A move that is broken off goes on when the fight does.
  void holdFire() override {
    exhale(false);
    for (const Move* each : moves()) each->warning->activate(false);
  }

  void touching(Object& other) override {
    if (Tag_obj != other || Game::Dead || stats().State_Inaction || !mayBite() || !pointsAtTarget(object(), biteCone))
      return;
    Hitting = true;
    Npc_an->restart("Hit");
    const bool isHeavy = oneIn(5);
    (isHeavy ? Hit_obj2 : Hit_obj1).release(shooter(), *Hitdian);
    if (isHeavy) bitDeep(other);
  }

  void die() override {
    for (const Ref<Object>& segment : Body_List) segment->tag(deathTag);
    StoryBoss::die();
  }

  virtual void slither() {}
  virtual void layBody() {}
  virtual bool isBusy() const { return Firing; }  // no move begins, and their clocks stand
  virtual bool mayBite() const { return !Hitting; }
  virtual bool mayBegin(const Move&) const { return true; }
  virtual void occupy() { Firing = true; }  // for a step of a move
  virtual void keepSpitting() { keepStriking(spit); }
  virtual void exhale(bool isOn) { blow(breath.attack, isOn); }
  virtual void pounce() {}  // as the lunge strikes
  virtual void bitDeep(Object& /*victim*/) {}

  // It comes on until it is nearer than `toTag_Distance`, and then draws back for a second at least.
  void keepDistance(float speed, float leastAdvance) {
    Waiting += frameTime();
    advance(Back ? -0.5f : speed);
    if (Back ? toTag_V3 < toTag_Distance || Waiting <= 1 : toTag_V3 >= toTag_Distance || Waiting <= leastAdvance)
      return;
    Back = !Back;
    Waiting = 0;
  }

  void strike(Move& with) {
    --with.hit;
    Npc_an->restart("Hit");
    ShakeCamera::quake();
    with.attack.release(shooter(), *Hitdian);
  }

  void blow(Attack& venom, bool isOn) {
    if (isOn) venom.arm(shooter());
    venom.shots->activate(isOn);
  }

  Ref<Object> coils, hood;
  std::vector<Ref<Object>> Body_List;  // the children of `coils`, from the tail to the neck
  Move spit, breath, lunge, flurry;
  Move* move = nullptr;  // the one that is on
  bool Hitting = false;  // it has just bitten
  float toTag_Distance = 0;

 private:
  std::array<Move*, 4> moves() { return {&spit, &breath, &lunge, &flurry}; }

  bool isDue(const Move& next, float early = 0) const {
    const Skill& clock = next.clock;
    return clock.timer >= clock.wait(Rage_power) - early && toTag_V3 > clock.from && toTag_V3 < clock.reach + early &&
           mayBegin(next);
  }

  bool isComing(const Move& next) const { return move ? move == &next : isDue(next, 1); }

  void chooseMove() {
    for (Move* next : moves()) {
      next->clock.timer += frameTime();
      if (move || !isDue(*next)) continue;
      move = next;
      next->clock.timer = float(randomInt(-next->clock.headStart, next->clock.headStart));
      next->hit = randomInt(3, 5);
    }
  }

  void keepBreathing() {
    occupy();
    exhale(true);
    play("HitLoop");
    if (breath.passes()) move = nullptr;
  }

  // Only the first lunge of its life takes any time.
  void windUp() {
    occupy();
    Skill_3_cd += frameTime();
    if (Skill_3_cd < lunge.clock.lasts) {
      play("Back");
      return advance(-windUpSpeed);
    }
    move = nullptr;
    pounce();
    strike(lunge);
  }

  void keepStriking(Move& series) {
    occupy();
    if (series.hit < 1)
      move = nullptr;
    else if (series.passes())
      strike(series);
  }

  Ref<Object> Hitdian;
  float biteCone = 0, windUpSpeed = 0;
  Attack Hit_obj1, Hit_obj2;  // a light bite and a heavy one
  bool Back = false;
  float Waiting = 0, Hitting_timer = 0, Skill_3_cd = 0;
};
COMPONENT(Cobra);

// At large, it winds itself round its prey. Every half minute a glow runs up its body: for ten seconds it is quicker,
// bites harder and heals, and once the glow has reached its neck it is shielded.
class Npc_Boss_KingCobra : public Cobra {
 public:
  void fields(Fields& f) override {
    Cobra::fields(f);
    f("Rot_obj", Rot_obj);
    f("poweredBreath", poweredBreath);
    f("glands", glands);
  }

  void validate(Problems& problems) override {
    Cobra::validate(problems);
    problems.require(bool(Rot_obj), "Rot_obj is not set");
  }

  void destroyed() override { destroy(coils); }

 private:
  static constexpr float kFullGlow = 255, kGlowStep = 30;
  static constexpr float kSharpestBend = 40;  // degrees between two segments

  void prepare() override {
    Cobra::prepare();
    coils->parent(object().parent());
    for (const Ref<Object>& segment : Body_List) {
      Body_PosList.push_back(segment->at("Joint"));
      segment->get<RoleAttributes>().Buff_AThood_obj = segment->at("Shield");
      Body_PowerList.push_back(segment->at("Charge").get<Sprite>());
      Body_PowerList2.push_back(segment->at("Pulse").get<Sprite>());
      if (Object* gland = segment->child("Gland")) Skill_5_obj.push_back(gland);
    }
    Body_PosList.push_back(object());
    Body_PowerList2.push_back(hood->at("Pulse").get<Sprite>());
    for (const Ref<Object>& gland : Skill_5_obj)
      glands.arm(*gland, {.user = gland, .side = Side::Npc, .name = stats().Name, .crit = 30});

    // It is found lying in waves.
    for (std::size_t i = Body_List.size(); i-- > 0;)
      Body_List[i]->pose(Body_PosList[i + 1]->place(), Body_PosList[i + 1]->angle() + 30 * std::sin(float(i) * 0.8f));
  }

  void GetRoleAttributes() override {
    Cobra::GetRoleAttributes();
    if (!Body_Power_on) return;
    AtkUp += 200;
    AtkRateUp += 0.3f;
  }

  void showHelpless() override {
    Cobra::showHelpless();
    lieStraight();
  }

  void refreshSpeed() override { Speed = MoveSpeed_rate * (Body_Power_on ? 3 : 2); }

  void alive() override {
    Cobra::alive();
    pulse();
  }

  void whileDead() override { pulse(); }

  void act() override {
    Body_Power_on ? charge() : discharge();
    Cobra::act();
  }

  // The carcass stays for good. Its glands would stall a tank for ever, and its coils shut the player in, or keep him
  // from a gate.
  void die() override {
    Body_Power_on = false;
    for (const Ref<Object>& gland : Skill_5_obj) gland->activate(false);
    for (const Ref<Object>& segment : Body_List) segment->get<Collider>().trigger(true);
    lieStraight();
    object().get<Body>().freezePosition = true;
    Cobra::die();
  }

  // ---- its body ----

  void slither() override {
    Rot_z = headingTo(Tag_V3);
    const float headAngle = turnToward(Rot_obj->angle(), Rot_z, turnRate * frameTime());
    if (toTag_V3 <= 6 && move != &lunge)
      Rot_z += TwineRot == 1 ? 70 : -70;
    else if (hasPassed(Twine_cd, 4))
      TwineRot = randomInt(0, 2);
    if (hasPassed(MoveRot_cd, 3)) MoveRot = 1 - MoveRot;
    Rot_z += toTag_Distance * (MoveRot > 0 ? 20 : -20);

    turn(turnRate);
    Rot_obj->angle(headAngle);
    toTag_Distance = move == &spit || move == &breath ? 3 : 0.5f;
    keepDistance(toTag_V3 > 2 ? Speed : 1.5f, 3);
  }

  // Each segment hangs on the joint of the one before it, and drags its own. One that has been left behind passes
  // through whoever is in its way, and so does one that has been drawn into the player: it would wedge him.
  void layBody() override {
    const Collider* hull = Game::Player_obj ? Game::Player_obj->find<Collider>() : nullptr;
    for (std::size_t i = Body_List.size(); i-- > 0;) {
      Object& segment = *Body_List[i];
      const Object& anchor = *Body_PosList[i + 1];
      const bool wasBehind = distance(segment.place(), anchor.place()) > 1;
      const float dragged = heading(Body_PosList[i]->place(), anchor.place(), segment.angle());
      segment.pose(anchor.place(), turnToward(anchor.angle(), dragged, kSharpestBend));
      Collider& flesh = segment.get<Collider>();
      const bool passes = wasBehind || (hull && hull->contains(flesh.centre()));
      if (flesh.trigger() != passes) flesh.trigger(passes);
    }
    hood->angle(Body_List.back()->angle());
  }

  void lieStraight() {
    Rot_obj->localAngle(0);
    object().angle(Body_List.back()->angle());
    hood->localAngle(0);
  }

  // ---- its power ----

  float& glow(std::size_t segment) { return Body_PowerList[segment]->colour.a; }

  void charge() {
    const std::size_t neck = Body_PowerList.size() - 1;
    for (std::size_t k = 1; k <= neck; ++k)
      if (k == 1 || glow(k - 1) > 200) glow(k) = std::min(glow(k) + kGlowStep, kFullGlow);
    if (glow(neck) >= kFullGlow && !std::exchange(GetPower, true)) {
      stats().AThood(stats().Hp_max / 10, 20);
      stats().DefRateUp(1, 5, stats().Name);
      ShakeCamera::quake();
    }
    if (hasPassed(GetPower_cd, 1)) stats().HpUp(stats().Hp_max / 1000);
    if (hasPassed(Body_Power_timer, 10)) Body_Power_on = false;
  }

  // An ember stays in its tail.
  void discharge() {
    const std::size_t neck = Body_PowerList.size() - 1;
    for (std::size_t k = neck; k >= 2; --k)
      if (k == neck || glow(k + 1) < 50) glow(k) = std::max(glow(k) - kGlowStep, 0.f);
    if (!hasPassed(Body_Power_timer, 20)) return;
    Body_Power_on = true;
    GetPower = false;
  }

  void pulse() {
    const float Body_PowerAhlpaList2 = Body_Power_on ? std::fmod(Body_Power_timer, 2.f) * 0.4f + 0.1f : 0;
    for (const Ref<Sprite>& halo : Body_PowerList2)
      halo->colour.a = moveToward(halo->colour.a, Body_PowerAhlpaList2, 0.1f * frameTime());
  }

  // ---- its moves ----

  bool isBusy() const override { return Firing || Hitting; }
  void occupy() override { Firing = Hitting = true; }
  void pounce() override { walk(object(), object().up()); }

  void keepSpitting() override {
    if (spit.hit < 1 || toTag_V3 < spit.clock.from) {
      move = nullptr;
      return;
    }
    spit.clock.timer += frameTime();
    if (spit.clock.timer < spit.clock.lasts || Hitting || !pointsAtTarget(object(), 30)) return;
    spit.clock.timer = 0;
    occupy();
    strike(spit);
  }

  // A breath stays as strong as it began.
  void exhale(bool isOn) override {
    const bool isStrong = poweredBreath.shots->ownActive() || (Body_Power_on && !breath.attack.shots->ownActive());
    blow(isStrong ? poweredBreath : breath.attack, isOn);
  }

  void bitDeep(Object& victim) override { hurl(victim, object()); }

  Ref<Object> Rot_obj;                    // the head
  std::vector<Ref<Object>> Body_PosList;  // the joints, and last the snake itself: segment i hangs on entry i + 1
  int MoveRot = 0, TwineRot = 0;          // the side to which it weaves, and that to which it circles
  float MoveRot_cd = 0, Twine_cd = 0;

  std::vector<Ref<Sprite>> Body_PowerList, Body_PowerList2;  // the running glow and the pulsing one
  bool Body_Power_on = false;
  bool GetPower = false;  // this phase has brought its shield
  float Body_Power_timer = 0, GetPower_cd = 0;

  Attack poweredBreath;
  std::vector<Ref<Object>> Skill_5_obj;  // the glands on its back
  Payload glands;
};
COMPONENT(Npc_Boss_KingCobra);

// In the institute it screws itself up out of a pit, and never leaves it with its tail. Beaten, it falls back in.
class Npc_Boss_KingCobra_1 : public Cobra {
 public:
  void fields(Fields& f) override {
    Cobra::fields(f);
    f("Body_All_obj", Body_All_obj);
    f("Body_Di_obj", Body_Di_obj);
  }

  void validate(Problems& problems) override {
    Cobra::validate(problems);
    problems.require(Body_All_obj && Body_Di_obj, "it needs Body_All_obj and Body_Di_obj");
  }

 private:
  static constexpr float kReach = 20, kLungesWithin = 18;  // of its head, from the pit
  static constexpr float kSegmentLength = 0.8f;
  static constexpr float kTouch = 1;  // nearer, it would shove a tank out of the hall

  void prepare() override {
    Cobra::prepare();
    Body_All_obj->parent(object().parent());
    object().parent(Body_All_obj.get());
    object().localPlace({0, 4});
    Body_All_obj->localScale(0.5f);
    Sprite_obj = Body_List;
    Sprite_obj.push_back(object());
  }

  void act() override { StartRot ? rise() : Cobra::act(); }

  void introduce() override {
    Cobra::introduce();
    ShakeCamera::quake();
  }

  void die() override {
    MainCamera::LookAtTagObj(object());
    Cobra::die();
    play("Wait");
  }

  void pay() override {
    plain().setInt("FeederTask_00032_Save", 4);
    Game::Reward(Exp, Gold, object().place());
  }

  // ---- its body ----

  Vec2 Body_End() const { return Body_Di_obj->place(); }
  float stretch() const { return distance(object().place(), Body_End()); }
  void drawIn() { object().place(mix(object().place(), Body_End(), 0.1f * frameTime())); }

  void rise() {
    ShakeCamera::tremble();
    MainCamera::LookAtTagObj(object());
    Body_All_obj->turn(220 * frameTime());
    Body_All_obj->localScale(moveToward(Body_All_obj->localScale().x, 1, 0.1f * frameTime()));
    StartRot = Body_All_obj->localScale().x < 1;
  }

  void slither() override {
    const float Body_All_Rotz = heading(Body_All_obj->place(), Tag_V3, Body_All_obj->angle());
    Body_All_obj->angle(turnToward(Body_All_obj->angle(), Body_All_Rotz, 3 * frameTime()));
    Rot_z = headingTo(Tag_V3);
    turn(turnRate);
    if (stretch() >= kReach) return drawIn();
    toTag_Distance = Firing ? 3 : kTouch;
    keepDistance(toTag_V3 < kTouch ? 0 : 1, 1);
  }

  // In a swaying bow from the back of its head to the pit, which holds as much of it as is not needed.
  void layBody() override {
    sway += frameTime();
    const Vec2 head = hood->place(), pit = Body_End();
    const Vec2 nape = head - object().up() * (stretch() * 0.3f), rim = pit + Body_All_obj->up() * (stretch() * 0.4f);
    const Vec2 across = rotated(pit - head, 90) * 0.06f;
    const auto bow = [&](float t) {
      const Vec2 middle = mix(nape, rim, t);
      return mix(mix(mix(head, nape, t), middle, t), mix(middle, mix(rim, pit, t), t), t) +
             across * (std::sin(t * kPi) * std::sin(t * 3 * kPi - sway * 1.5f));
    };

    const float spacing = kSegmentLength * Body_All_obj->scale().x;
    float t = 0;
    for (std::size_t i = Body_List.size(); i-- > 0;) {
      Object& segment = *Body_List[i];
      const Vec2 front = bow(t);
      segment.activate(t < 1);
      Vec2 rear = front;
      while (t < 1 && distance(front, rear) < spacing - 1e-3f)
        rear = bow(t = std::min(t + (spacing - distance(front, rear)) / (2 * stretch() + spacing), 1.f));
      segment.pose(front, heading(rear, front, segment.angle()));
    }
    hood->angle(Body_List.back()->angle());
  }

  // Piece after piece is gone, a tenth of a second apart.
  void whileDead() override {
    drawIn();
    layBody();
    ShakeCamera::tremble();
    Body_Di_obj->localScale(moveToward(Body_Di_obj->localScale().x, 0, 0.1f * frameTime()));
    const float before = std::exchange(sunk, sunk + 10 * frameTime());
    for (std::size_t i = 0; i < Sprite_obj.size(); ++i) {
      const float Sprite_a = float(i + 1) - sunk;
      Sprite_obj[i]->eachBelow<Sprite>([&](Sprite& picture) { picture.fade = clamp(Sprite_a, 0, 1); });
      if (Sprite_a > 0) continue;
      if (float(i + 1) > before) UI_fire::Say_IsDown_on = true;  // the piece that has just gone
      MainCamera::LookAtTag(Sprite_obj[i]->place());
    }
    if (sunk < float(Sprite_obj.size())) return;

    UI_NpcSay::SayOn(stats().Name + "掉下去了！");
    UI_fire::Say_Long2_on = true;
    destroy(Body_All_obj);
  }

  // ---- its moves ----

  bool mayBite() const override { return !Hitting && !Firing; }
  bool mayBegin(const Move& next) const override { return &next != &lunge || stretch() < kLungesWithin; }

  void pounce() override { Firing = false; }  // it may bite, or begin another move, at once

  Ref<Object> Body_All_obj, Body_Di_obj;  // what turns and grows with it, and takes it in as a child; and the pit
  std::vector<Ref<Object>> Sprite_obj;    // what fades when it falls, in that order
  bool StartRot = true;                   // it is still rising
  float sway = 0, sunk = 0;
};
COMPONENT(Npc_Boss_KingCobra_1);
