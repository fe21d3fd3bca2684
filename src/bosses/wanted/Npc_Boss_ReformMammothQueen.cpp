// The mammoth queen as engineers have left her, with a saddle of guns. She comes near and then holds off, shoots
// straight, or over what stands between, showers whoever is about with missiles, and rams and stuns those at her feet.
// Wounded badly, or kept from her prey for long, she spins in a rage and fires wherever she looks.
#include "bosses/wanted/WantedBoss.h"
#include "combat/Effects.h"
#include "combat/aim/Find_TagObj.h"
#include "core/Game.h"
#include "core/view/ShakeCamera.h"
#include "enemies/creatures/Mammoths.h"
#include "hud/UI_fire.h"

namespace {

// staysAway compares the saved quest value with this: a value above it brings her out even where
// the base class would keep her away.
constexpr int kQuestDone = 9999;
constexpr float kHealing = 0.0003f, kHealingSeconds = 2;
constexpr float kStandOffSeconds = 30, kApproachSeconds = 20;
constexpr float kRageEvery = 120, kRageSeconds = 20;
// Nearest and farthest reach of the landing point that spin moves, in the local units of
// IsRage_TagObj.
constexpr float kSweepFrom = 5, kSweepTo = 25;
constexpr float kClose = 6, kCannonCone = 10, kVolleyCone = 30, kRamCone = 20;
constexpr int kVolleys = 5, kMissiles = 32, kBursts = 4;
constexpr float kNoticed = 20;  // by her missiles

}  // namespace

// Her attacks run side by side, with one set of state to a skill: _timer counts toward its start,
// _on holds while it lasts, _temp counts what has been fired and _cd spaces the shots. While she
// is calm, Firing keeps the cannon, the volleys and the missiles from starting over one another;
// in her rage they start regardless of it.
class Npc_Boss_ReformMammothQueen : public WantedBoss {
 public:
  Herd herd;
  Ref<Object> Effect_track, IsRage_Tip;
  Ref<Object> IsRage_TagObj;  // where her lobbed shells land
  Ref<Object> throwMark;

  Gun Skill_1_noThrow, Skill_1_Throw, Skill_2_noThrow, Skill_2_Throw, Skill_3;
  Ref<Object> Skill_2_PosTip;  // holds the landing points of her volleys, a pair for each
  std::vector<Ref<Object>> Skill_2_PosTip_1, Skill_2_PosTip_2;
  Attack Skill_4_obj, Skill_5_obj_1;
  Ref<Object> Skill_4_Hitdian, Skill_5_Hitdian;
  Ref<Object> Skill_4_Tip, Skill_5_Tip;  // warn of the ram and of the bursts
  Ref<Object> Skill_5_obj_2;

  void fields(Fields& f) override {
    WantedBoss::fields(f);
    f("herd", herd);
    f("Effect_track", Effect_track);
    f("IsRage_Tip", IsRage_Tip);
    f("IsRage_TagObj", IsRage_TagObj);
    f("throwMark", throwMark);
    f("Skill_1_noThrow", Skill_1_noThrow);
    f("Skill_1_Throw", Skill_1_Throw);
    f("Skill_2_noThrow", Skill_2_noThrow);
    f("Skill_2_Throw", Skill_2_Throw);
    f("Skill_3", Skill_3);
    f("Skill_2_PosTip", Skill_2_PosTip);
    f("Skill_2_PosTip_1", Skill_2_PosTip_1);
    f("Skill_2_PosTip_2", Skill_2_PosTip_2);
    f("Skill_4_obj", Skill_4_obj);
    f("Skill_4_Hitdian", Skill_4_Hitdian);
    f("Skill_4_Tip", Skill_4_Tip);
    f("Skill_5_obj_1", Skill_5_obj_1);
    f("Skill_5_obj_2", Skill_5_obj_2);
    f("Skill_5_Hitdian", Skill_5_Hitdian);
    f("Skill_5_Tip", Skill_5_Tip);
  }

  void validate(Problems& problems) override {
    WantedBoss::validate(problems);
    // throwAt divides by this speed to time the landing mark, so it has to be set.
    problems.require(Skill_1_Throw.Speed && Skill_2_Throw.Speed, "what she throws needs a Speed");
    // fireVolley uses the number of the volley, 0 to 4, as an index into both lists.
    problems.require(Skill_2_PosTip_1.size() >= kVolleys && Skill_2_PosTip_2.size() >= kVolleys,
                     "each volley needs its landing points");
    problems.require(Effect_track && IsRage_Tip && IsRage_TagObj && throwMark && Skill_2_PosTip && Skill_4_Hitdian &&
                         Skill_4_Tip && Skill_5_obj_2 && Skill_5_Hitdian && Skill_5_Tip,
                     "one of her parts or effects is not set");
  }

 protected:
  // Both conditions must hold for her to stay away.
  bool staysAway() const override {
    return WantedBoss::staysAway() && plain().getInt("FeederTask_00034_Save") <= kQuestDone;
  }

  void alive() override {
    WantedBoss::alive();
    RoleAttributes& own = stats();
    // The clock is asked first and so runs at full health too; a fresh wound may get its first
    // healing sooner than two seconds later. With an Hp_max of 100000 a step gives back 30.
    if (hasPassed(HpUp_timer, kHealingSeconds) && own.Hp < own.Hp_max) own.HpUp(toInt(float(own.Hp_max) * kHealing));
    IsRage_Tip->activate(IsRage_on);
    Effect_track->activate(!own.State_Inaction && Npc_an->state() == movingState);
  }

  // Rage has to end before the base class rests her, and harden is taken back here because fight,
  // which otherwise keeps it in line with IsRage_on, is not what calls it now.
  void rest() override {
    IsRage_on = false;
    harden(false);
    WantedBoss::rest();
  }

  void holdFire() override {
    WantedBoss::holdFire();
    Skill_1_noThrow.warn(false);
    for (const Ref<Object>& sign : {IsRage_Tip, Effect_track, Skill_4_Tip, Skill_5_Tip}) sign->activate(false);
  }

  // Movement comes first, then the weapons, and rage is decided last, so a rage that starts here
  // is first acted on in the next step. While she is calm and Skill_4_on is set, move is left out
  // because ram drives her itself.
  void fight(Object&) override {
    Rot_z = headingTo(Tag_V3);
    herd.calls(object());
    harden(IsRage_on);
    play("Run");
    if (IsRage_on)
      spin();
    else if (!Skill_4_on)
      move();

    workCannon();
    workVolleys();
    workMissiles();
    ram();
    burst();
    // protectHerself stands first so that its clock runs in every step of the fight, in rage as
    // well. IsRage_timer serves twice: toward the next rage while she is calm, and in spin for the
    // length of the rage.
    if (!protectHerself() && !IsRage_on && hasPassed(IsRage_timer, kRageEvery)) IsRage_on = true;

    if (!startles()) return;
    // More than the cannon's longest wait of 20 s, so it goes off in the next step that meets its
    // other conditions.
    Skill_1_timer += 100;
    stats().SuperArmor_value = 3;
  }

 private:
  // ---- moving ----

  // She closes in for a while, and then stands off for a while.
  void move() {
    // On the approach she backs off at a fifth of her Speed within 6 units, walks at Speed up to
    // 12 and hurries at 1.3 times that beyond. Standing off, she creeps forward at a fifth, or
    // back at a tenth when the target is close.
    const bool isClose = toTag_V3 <= kClose;
    if (IsSniper)
      advance(Speed * (isClose ? -0.1f : 0.2f));
    else
      advance(Speed * (isClose ? -0.2f : toTag_V3 <= 12 ? 1 : 1.3f));
    turn(IsSniper ? turnRate : 100);
    if (hasPassed(IsSniper_timer, IsSniper ? kStandOffSeconds : kApproachSeconds)) IsSniper = !IsSniper;
  }

  // ---- her rage ----

  void spin() {
    // The spin quickens as the rage goes on: with a Rage_power of 1 it turns at 60 a second at
    // first and at 260 after ten seconds.
    const float time = frameTime();
    object().angle(object().angle() + (IsRage_timer * 20 + Rage_power * 60) * time);
    // This comes on top of the time that the weapons add for themselves. Ten seconds into a rage
    // of power 1 their clocks gain 12 extra seconds per second, so their waits nearly vanish.
    const float haste = time * (IsRage_timer + 2 * Rage_power);
    for (float* clock : {&Skill_1_timer, &Skill_2_timer, &Skill_3_timer}) *clock += haste;

    // The landing point travels one unit a second and turns round at 5 and at 25, so one way
    // across takes 20 s, as long as the rage itself.
    const float reach = IsRage_TagObj->localPlace().y + (sweepsInward ? -time : time);
    IsRage_TagObj->localPlace({0, reach});
    sweepsInward = sweepsInward ? reach > kSweepFrom : reach >= kSweepTo;
    if (!hasPassed(IsRage_timer, kRageSeconds)) return;
    IsRage_on = false;
    spawnAt(Skill_5_obj_2, *Skill_5_Hitdian);
  }

  // Whoever takes a tenth of her health within three seconds has her rage upon him at once.
  bool protectHerself() {
    // Protect_Hp_cd has two uses. While Protect_on is unset it times the three-second window at
    // whose end her health is noted afresh; once set, it times ten seconds in which she cannot be
    // provoked again. Protect_Hp starts at 0, which makes the loss negative until the first note
    // is taken.
    RoleAttributes& own = stats();
    Protect_Hp_cd += frameTime();
    if (Protect_on) {
      if (Protect_Hp_cd < 10) return false;
      Protect_Hp_cd = 0;
      Protect_on = false;
      return false;
    }
    if (Protect_Hp_cd >= 3) {
      Protect_Hp_cd = 0;
      Protect_Hp = own.Hp;
    }
    // The loss must be more than a tenth: with an Hp_max of 10000 and 9000 noted, 8000 is not
    // enough and 7999 is.
    if (float(Protect_Hp - own.Hp) <= float(own.Hp_max) * 0.1f) return false;

    Protect_Hp_cd = 0;
    // Skill_5_on is set directly, so burst starts in the next step without its wait or its check
    // of the distance.
    Protect_on = Skill_5_on = true;
    Protect_Hp = own.Hp;
    own.DefUp(3000, 5, own.Name);
    own.DefRateUp(2, 5, own.Name);
    own.AtkRateUp(0.3f, 5, own.Name);
    own.MoveSpeedUp(0.1f, 5, own.Name);
    // Against somebody 40 or more away she keeps the boosts and the bursts but does not rage.
    // Returning false lets the ordinary rage clock run on.
    if (toTag_V3 >= 40) return false;
    IsRage_on = true;
    // It may hold up to two minutes of calm. Left standing, it would make spin whirl at full tilt
    // and end the rage at once.
    IsRage_timer = 0;
    return true;
  }

  // ---- her guns ----

  // They do not grow stronger with her.
  Shooter gunner() const {
    Shooter own = shooter();
    own.attackUp = 0;
    own.attackRateUp = 0;
    return own;
  }

  // A long delivery lets another one in for a moment, time and again.
  void deliver() {
    // Firing is not renewed while it holds. When it lapses, workCannon is the first in fight to
    // see the gap.
    if (!Firing) beginFiring();
  }

  bool mayAim(float cone) const { return !Firing && toTag_V3 > kClose && pointsAtTarget(object(), cone); }

  // Never under a roof; in her rage mostly, and otherwise over cover.
  bool prefersToThrow(const Object& muzzle) const {
    // In her rage three shots in four are lobbed. Otherwise the target must be more than 10 away
    // with something in the line of fire.
    if (Game::InSide_on) return false;
    return IsRage_on ? !oneIn(4) : toTag_V3 > 10 && !isLineClear(muzzle.place(), Tag_V3, Tag_obj.get());
  }

  // The mark is both the target of the shot and the warning on the ground, and lives as long as
  // the flight takes: 12 units at a Speed of 8 give 1.5 s.
  void throwAt(Gun& gun, const Object& muzzle, Vec2 point) {
    Shooter thrower = gunner();
    thrower.target = instantiate(*throwMark, point);
    destroy(*thrower.target, distance(muzzle.place(), point) / *gun.Speed);
    gun.fire(thrower);
  }

  void recoil(float push) const {
    if (!IsRage_on && toTag_V3 < 15) object().get<Body>().velocity -= object().up() * push;
  }

  void workCannon() {
    Skill_1_timer += frameTime();
    // The farther the target, the shorter the wait: 20 s up to a distance of 20, 15 s at 25, and
    // 10 s from 30 on.
    const float wait = clamp(40 - toTag_V3, 10, 20);
    Skill_1_noThrow.warn(Skill_1_timer >= wait - 1 && (IsRage_on || toTag_V3 > kClose));
    if (Skill_1_timer < wait || !(IsRage_on || mayAim(kCannonCone))) return;
    // Set to zero, not lowered by the wait, so that time saved up while she could not aim gives
    // one shot and no series.
    Skill_1_timer = 0;
    deliver();
    ShakeCamera::quake(12);
    const Object& muzzle = *Skill_1_Throw.Hitdian.front();
    if (prefersToThrow(muzzle)) {
      UI_fire::Tip(UI_fire::Color_White, "呼呼！", object().place(), 0);
      throwAt(Skill_1_Throw, muzzle, IsRage_TagObj->place());
      return recoil(6);
    }
    Skill_1_noThrow.fire(gunner());
    recoil(3);
  }

  void workVolleys() {
    if (!Skill_2_on) {
      Skill_2_timer += frameTime();
      if (Skill_2_timer < clamp(40 - toTag_V3, 7, 12) || !(IsRage_on || mayAim(kVolleyCone))) return;
      Skill_2_timer = 0;
      Skill_2_temp = 0;
      Skill_2_on = true;
      // Chosen once for the whole series: the five volleys stay lobbed or straight even if cover
      // comes between meanwhile.
      Skill_2_IsThrow = prefersToThrow(object());
      return;
    }
    deliver();
    // The count is checked a step after the last volley, so numbers 0 to 4 are fired and 5 ends
    // the series.
    if (Skill_2_temp >= kVolleys) {
      Skill_2_on = false;
    } else if (hasPassed(Skill_2_cd, 0.5f)) {
      ShakeCamera::quake(30);
      fireVolley(Skill_2_temp++);
    }
  }

  void fireVolley(int volley) {
    if (!Skill_2_IsThrow) {
      Shooter straight = gunner();
      // Straight volleys take over the range measured at the latest lobbed one; before there has
      // been one it is 0 and the shooter's range is left as it is.
      if (Skill_2_TagRange > 0) straight.range = Skill_2_TagRange;
      Skill_2_noThrow.fire(straight);
      return recoil(1);
    }
    // The holder must be moved out to the distance of the landing point before the places of its
    // marks are read below.
    Skill_2_PosTip->localPlace({0, distance(object().place(), IsRage_TagObj->place())});
    Skill_2_TagRange = distance(Skill_2_Throw.Hitdian.front()->place(), Skill_2_PosTip_1[volley]->place());
    throwAt(Skill_2_Throw, *Skill_2_Throw.Hitdian.front(), Skill_2_PosTip_1[volley]->place());
    throwAt(Skill_2_Throw, *Skill_2_Throw.Hitdian.back(), Skill_2_PosTip_2[volley]->place());
    recoil(3);
  }

  void workMissiles() {
    if (!Skill_3_on) {
      Skill_3_timer += frameTime();
      // In her calm they need a target within 40 and no other weapon at work. The 32 missiles then
      // take about ten seconds, 0.3 s apart.
      if (Skill_3_timer < 20 || !(IsRage_on || (!Firing && toTag_V3 <= 40))) return;
      Skill_3_timer = 0;
      Skill_3_temp = 0;
      Skill_3_on = true;
      return noticePrey();
    }
    deliver();
    if (Skill_3_temp >= kMissiles) {
      Skill_3_on = false;
    } else if (hasPassed(Skill_3_cd, 0.3f)) {
      ++Skill_3_temp;
      chooseMissilesTarget();
      Shooter launcher = gunner();
      launcher.target = missilesTarget;
      Skill_3.fire(launcher);
    }
  }

  // The player has the first place, whether he is near or not; his side shares the others.
  void noticePrey() {
    // Nine places, of which eight are for allies. The first stays empty if the player is farther
    // than kNoticed, and chooseMissilesTarget passes over empty places.
    Skill_3_TagObj.assign(9, nullptr);
    const Vec2 here = object().place();
    if (distance(Game::Player_Pos, here) <= kNoticed) Skill_3_TagObj.front() = Game::Player_obj;
    std::size_t place = 1;
    for (const Ref<Object>& ally : object().get<Find_TagObj>().Tag_obj_all())
      if (ally && place < Skill_3_TagObj.size() && distance(ally->place(), here) <= kNoticed)
        Skill_3_TagObj[place++] = ally;
  }

  // They are served in turn. When nobody is left the last one is meant again.
  void chooseMissilesTarget() {
    // With places 0 and 2 filled, the missiles go to 0, 2, 2 and 0 again: the third search finds
    // nobody from place 3 on, leaves missilesTarget alone and sets the cursor back to 0.
    if (Skill_3_TagObj_temp >= Skill_3_TagObj.size()) Skill_3_TagObj_temp = 0;
    for (std::size_t place = Skill_3_TagObj_temp; place < Skill_3_TagObj.size(); ++place) {
      Skill_3_TagObj_temp = 0;
      if (!Skill_3_TagObj[place]) continue;
      missilesTarget = Skill_3_TagObj[place];
      Skill_3_TagObj_temp = place + 1;
      return;
    }
  }

  // ---- at her feet ----

  // She backs off for two seconds, and then throws herself forward.
  void ram() {
    // One clock measures the five seconds between rams and then the two of backing off, hence it
    // is zeroed at both changes. Once begun, the ram is carried through even if the target gets
    // away.
    Skill_4_timer += frameTime();
    if (!Skill_4_on) {
      if (Skill_4_timer < 5 || toTag_V3 >= 5 || IsRage_on || !pointsAtTarget(object(), kRamCone)) return;
      Skill_4_timer = 0;
      Skill_4_on = true;
    }
    Skill_4_Tip->activate(true);
    advance(-0.2f * Speed);
    turn(turnRate);
    if (Skill_4_timer < 2) return;
    Skill_4_timer = 0;
    Skill_4_on = false;
    Skill_4_Tip->activate(false);
    // Made with shooter() and not gunner(), so this blow does carry her attack boosts. It hangs on
    // the hit point to travel with her as she darts.
    Skill_4_obj.release(shooter(), *Skill_4_Hitdian).parent(Skill_4_Hitdian.get());
    dart(object().up() * 8);
  }

  void burst() {
    if (!Skill_5_on) {
      Skill_5_timer += frameTime();
      if (Skill_5_timer < 20 || toTag_V3 >= kClose) return;
      Skill_5_timer = 0;
      Skill_5_temp = 0;
      Skill_5_on = true;
      stats().SuperArmor_value = 3;
    }
    // Four bursts come whatever the distance. After them they go on at the same pace while the
    // target stays within kClose, for ten seconds more at most, which Skill_5_timer counts; that
    // is why the start sets it to zero.
    if (Skill_5_temp >= kBursts) {
      Skill_5_timer += frameTime();
      if (Skill_5_timer >= 10 || toTag_V3 > kClose) {
        Skill_5_temp = 0;
        Skill_5_timer = 0;
        Skill_5_on = false;
      }
    }
    const bool bursts = hasPassed(Skill_5_cd, 1.5f);
    // Set before the return below, so that the sign also goes out in a step without a burst.
    Skill_5_Tip->activate(Skill_5_on);
    if (!bursts) return;
    ++Skill_5_temp;
    ShakeCamera::quake(30);
    Skill_5_obj_1.release(gunner(), *Skill_5_Hitdian);
    spawnAt(Skill_5_obj_2, *Skill_5_Hitdian);
  }

  float HpUp_timer = 0;
  bool IsSniper = false;
  float IsSniper_timer = 0;
  bool IsRage_on = false, sweepsInward = false;
  float IsRage_timer = 0;
  bool Protect_on = false;
  int Protect_Hp = 0;
  float Protect_Hp_cd = 0;

  // Starts beyond the longest wait, so her first cannon shot needs nothing but a target to aim at.
  float Skill_1_timer = 100;
  bool Skill_2_on = false, Skill_2_IsThrow = false;
  int Skill_2_temp = 0;
  float Skill_2_timer = 0, Skill_2_cd = 0, Skill_2_TagRange = 0;
  bool Skill_3_on = false;
  int Skill_3_temp = 0;
  float Skill_3_timer = 0, Skill_3_cd = 0;
  std::vector<Ref<Object>> Skill_3_TagObj;
  std::size_t Skill_3_TagObj_temp = 0;
  Ref<Object> missilesTarget;
  bool Skill_4_on = false;
  float Skill_4_timer = 0;
  bool Skill_5_on = false;
  int Skill_5_temp = 0;
  float Skill_5_timer = 0, Skill_5_cd = 0;
};
COMPONENT(Npc_Boss_ReformMammothQueen);
