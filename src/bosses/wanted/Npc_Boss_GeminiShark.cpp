#include "bosses/wanted/WantedBoss.h"
#include "combat/Effects.h"
#include "combat/shots/Bullet_Laser.h"
#include "core/Game.h"
#include "enemies/creatures/Waterline.h"
#include "items/Game_Items.h"

namespace {

constexpr float kSubmergedSeconds = 4, kBreachingSeconds = 12, kBreachingAfterBeam = 10;
constexpr float kBreachesWithin = 10;
constexpr float kUnderSeconds = 0.75f, kAboveSeconds = 0.5f;
constexpr float kBiteSeconds = 0.5f;
constexpr float kBeamWait = 15, kBeamWarning = 1.5f, kHalfSweep = 30, kSweepRate = 8;
constexpr float kSubmergedDepth = 80;  // under all that stands, over the ground

std::string deadKey(int Num) { return Num == 0 ? "GeminiShark_1_DeadSave" : "GeminiShark_2_DeadSave"; }
bool isDead(int Num) { return plain().getInt(deadKey(Num)) == 1; }

// The count always follows the two keys, so that no single kill can pass for the second.
void storeFallen(bool brown, bool blue) {
  plain().setInt(deadKey(0), brown);
  plain().setInt(deadKey(1), blue);
  plain().setInt("GeminiShark_Max", int(brown) + int(blue));
}

}  // namespace

// Two sharks that swim through sand as through water, and share one bounty. Each rushes past its prey, leaping and
// biting, swings round for the next pass, and now and then lies still to sweep a beam across it. Nothing hurts one of
// which only the fin shows.
class Npc_Boss_GeminiShark : public WantedBoss {
 public:
  int Num = 0;  // 0: the brown one; else the blue
  Attack Skill1_Hit;
  Ref<Object> HitDian;
  Gun Skill2_Hit;
  Ref<Object> Sneak_on_effect;
  Waterline waterline;
  float Skill1_timer = 0, Skill2_timer = 0;  // of its phase, and toward its beam

  void fields(Fields& f) override;
  void validate(Problems& problems) override;

 protected:
  void prepared() override;
  bool staysAway() const override { return WantedBoss::staysAway() || isDead(Num); }
  void GetRoleAttributes() override;
  void showHelpless() override;
  void everySecond() override;
  void alive() override;
  void introduce() override;
  void fight(Object& target) override;
  void standDown() override { Skill2_Hit.cease(); }
  void always() override;
  void bumped(Object& other) override { touching(other); }
  void touching(Object& other) override;
  bool fallsLast() const override { return isDead(Num == 0 ? 1 : 0); }
  void die() override;
  void pay() override;

 private:
  void rush();
  void breach();
  void awaitBeam();
  void sweep();
  void CloseSkill();
  void breakSurface();
  void showDepth();

  static inline bool pairIsAngry = false, pairIsAnnounced = false;

  std::vector<Ref<Collider>> hull;  // solid only while it is up
  bool Skill1_on = false;           // the phase in which it leaps
  bool Sneak_on = false;            // submerged
  bool Skill1_Can = false;          // it has just bitten
  bool Skill2_on = false;
  bool IsInScene = false;  // in the last step
  bool TurnAround_on = false;
  float Sneak_CD = 0, Skill1_CD = 0;
  float Skill2_Rot = 0, Skill2_Rot_Max = 0;
};
COMPONENT(Npc_Boss_GeminiShark);

void Npc_Boss_GeminiShark::fields(Fields& f) {
  WantedBoss::fields(f);
  f("Num", Num);
  f("Skill1_Hit", Skill1_Hit);
  f("HitDian", HitDian);
  f("Skill2_Hit", Skill2_Hit);
  f("Sneak_on_effect", Sneak_on_effect);
  f("waterline", waterline);
  f("Skill1_timer", Skill1_timer);
  f("Skill2_timer", Skill2_timer);
}

void Npc_Boss_GeminiShark::validate(Problems& problems) {
  WantedBoss::validate(problems);
  problems.require(HitDian && Skill2_Hit.Hitdian.size() == 1, "it needs a HitDian, and one mouth for its beam");
  requireStates(problems, "Npc_an", Npc_an, {"Hit", "Leap"});
}

void Npc_Boss_GeminiShark::prepared() {
  const bool brown = isDead(0), blue = isDead(1);
  storeFallen(brown && !blue, blue && !brown);
  pairIsAngry = pairIsAnnounced = false;
  object().eachBelow<Collider>([this](Collider& part) {
    if (!part.trigger()) hull.push_back(part);
  });
  WantedBoss::prepared();
}

// ---- what the two share ----

void Npc_Boss_GeminiShark::GetRoleAttributes() {
  BeHit_InOut = pairIsAngry;
  WantedBoss::GetRoleAttributes();
}

void Npc_Boss_GeminiShark::everySecond() {
  const bool looks = !Seeing_on;
  WantedBoss::everySecond();
  if (looks && Seeing_on && Seeing) BeHit_InOut = true;
}

void Npc_Boss_GeminiShark::alive() {
  WantedBoss::alive();
  pairIsAngry = BeHit_InOut;
  showDepth();
}

void Npc_Boss_GeminiShark::introduce() {
  if (!std::exchange(pairIsAnnounced, true)) WantedBoss::introduce();
}

// ---- the fight ----

void Npc_Boss_GeminiShark::fight(Object&) {
  Rot_z = headingTo(Tag_V3);
  if (!Skill2_on) {
    rush();
    if (Skill1_on) breach();
    awaitBeam();
  }
  if (!Skill1_on) {
    Sneak_on = true;
    Skill1_on = hasPassed(Skill1_timer, kSubmergedSeconds);
  }
  if (Skill2_on) sweep();
  expire(Skill1_Can, Skill1_CD, kBiteSeconds);
  Skill2_Hit.warn(Skill2_on || Skill2_timer >= kBeamWait - kBeamWarning);
}

// The nearer it is, the faster it goes and the less it can steer.
void Npc_Boss_GeminiShark::rush() {
  const bool isFar = toTag_V3 > float(See_Num / 2), isNear = toTag_V3 <= float(See_Num / 3);
  if (isFar && !TurnAround_on) {
    play("Run");
    spawnAt(Sneak_on_effect, object());
  }
  TurnAround_on = isFar;
  if (Npc_an->state() != "Leap") play("Run");
  advance(Speed * Rage_power + (isFar ? 1 : isNear ? 5 : 3));
  turn(isFar ? 10000 : isNear ? 7 : 24);
}

void Npc_Boss_GeminiShark::breach() {
  const bool isUnderScenery = Sneak_on && IsInScene;
  if (toTag_V3 <= kBreachesWithin && !isUnderScenery && hasPassed(Sneak_CD, Sneak_on ? kUnderSeconds : kAboveSeconds)) {
    Sneak_on = !Sneak_on;
    if (!Sneak_on) {
      Npc_an->restart("Leap");
      spawnAt(Sneak_on_effect, object());
    }
  }
  if (hasPassed(Skill1_timer, kBreachingSeconds)) Skill1_on = false;
}

void Npc_Boss_GeminiShark::awaitBeam() {
  Skill2_timer += frameTime();
  if (Skill2_timer < kBeamWait || toPlayer_V3 <= float(See_Num / 3) || Sneak_on || IsInScene) return;
  Skill2_timer = 0;
  Skill2_on = true;
  const float side = oneIn(2) ? kHalfSweep : -kHalfSweep;
  Skill2_Rot = Rot_z - side;
  Skill2_Rot_Max = Rot_z + side;
  object().angle(Skill2_Rot);
}

void Npc_Boss_GeminiShark::sweep() {
  play("Hit");
  if (!Skill2_Hit.isBeaming()) return Skill2_Hit.fire(shooter());
  Skill2_Rot = moveToward(Skill2_Rot, Skill2_Rot_Max, kSweepRate * frameTime());
  object().angle(Skill2_Rot);

  const auto* beam = Skill2_Hit.Hitdian.front()->findBelow<Bullet_Laser>();
  const bool isStifled = beam && beam->IsFiring && beam->Distance <= 0;
  if (Skill2_Rot != Skill2_Rot_Max && !Sneak_on && !IsInScene && !isStifled) return;
  play("Run");
  Skill2_timer = float(isStifled ? randomInt(12, 14) : randomInt(-5, 5));
  CloseSkill();
  object().angle(Rot_z);
  Skill1_timer = kBreachingAfterBeam;
}

void Npc_Boss_GeminiShark::CloseSkill() {
  Skill2_on = false;
  Skill2_Hit.cease();
}

void Npc_Boss_GeminiShark::showHelpless() {
  WantedBoss::showHelpless();
  CloseSkill();
}

void Npc_Boss_GeminiShark::touching(Object& other) {
  const bool isScenery = other.tag() == Tag::Scene;
  IsInScene |= isScenery;
  if (stats().State_Inaction || Game::Dead) return;
  if (Tag_obj == other && !std::exchange(Skill1_Can, true)) Skill1_Hit.release(shooter(), *HitDian);
  if (isScenery || isPartyTag(other.tag())) Sneak_on = true;
}

// ---- diving ----

void Npc_Boss_GeminiShark::always() {
  IsInScene = false;
  if (Sneak_on != stats().IsHide) breakSurface();
}

void Npc_Boss_GeminiShark::breakSurface() {
  object().tag(Sneak_on ? Tag::SceneEdge : Tag::Npc);
  Npc_an->object().localDepth(Sneak_on ? kSubmergedDepth : 0);
  for (const Ref<Collider>& part : hull) part->trigger(Sneak_on);
  RoleAttributes& own = stats();
  own.IsHide = own.IsImmune_Hit = own.IsImmune_Debuff = Sneak_on;
  own.CanLock = !Sneak_on;
}

void Npc_Boss_GeminiShark::showDepth() {
  waterline.show(stats().IsHide ? Waterline::Depth::Dived : Waterline::Depth::Dry, stats());
}

// ---- its death ----

void Npc_Boss_GeminiShark::die() {
  CloseSkill();
  Sneak_on = false;
  breakSurface();
  showDepth();
  WantedBoss::die();
}

void Npc_Boss_GeminiShark::pay() {
  const bool isFirst = !fallsLast();
  if (isFirst) Game_Items::Get_Items("Items_seNeed", 1, true);
  WantedBoss::pay();
  storeFallen(isFirst && Num == 0, isFirst && Num != 0);
}
