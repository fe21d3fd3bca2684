// The two chassis that fight along.
#include "combat/fields/Bullet_SpaceWarp.h"
#include "combat/hit/Hit_Obj.h"
#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Pacing.h"
#include "core/behaviours/Lifetimes.h"
#include "core/view/Markers.h"
#include "core/view/ShakeCamera.h"
#include "engine/draw/draw.h"
#include "vehicles/Player.h"
#include "vehicles/Player_ChassisUse.h"

namespace {

// The war god gathers energy while it holds its fire and spends all of it on the next shot: for a moment the tank
// hits harder, is slower and softer, and lightning strikes all round it.
class WarGodChassis : public Player_ChassisUse {
 public:
  void fields(Fields& f) override {
    Player_ChassisUse::fields(f);
    f("Glow_an", Glow_an);
    f("Eye_an", Eye_an);
    f("Chassis6_baoqi_obj", Chassis6_baoqi_obj);
    f("Chassis6_effect_Hit_Obj", Chassis6_effect_Hit_Obj);
    f("Chassis6_effect_Hit_effect_Obj", Chassis6_effect_Hit_effect_Obj);
    f("Chassis6_effect_reddianliu_obj", Chassis6_effect_reddianliu_obj);
  }

  // Awake is compared before and after the base has run, so falling asleep ends the burst and
  // empties the energy just once. While awake, the energy is charged before a shot can spend it,
  // and a new burst is already run in the frame in which it begins.
  void runSpecial(Player& tank) override {
    const bool wasAwake = Awake;
    Player_ChassisUse::runSpecial(tank);
    if (!Awake) {
      glow(false);
      if (wasAwake) endBurst();
      return;
    }
    glow(Player::Hitting || Game::Player_Sniper || tank.stats().Canying_on || Player::Power_Strengthen_buff_on);
    charge();
    if (Player::Hitting && !Chassis6_baoqi_on && Chassis6_value > 0) beginBurst(tank);
    if (Chassis6_baoqi_on) runBurst(tank);
  }

 private:
  Ref<Animator> Glow_an, Eye_an;
  Ref<Object> Chassis6_baoqi_obj, Chassis6_effect_Hit_Obj, Chassis6_effect_Hit_effect_Obj;
  Ref<Object> Chassis6_effect_reddianliu_obj;
  Ref<Object> Chassis6_baoqi_TagObj;  // the running burst
  bool Chassis6_open = false, Chassis6_baoqi_on = false;
  float Chassis6_value = 100, Chassis6_value_cd = 0;  // its energy
  int Chassis6_baoqi_hit = 0;                         // strikes left
  float Chassis6_baoqi_cd = 0;

  void glow(bool open) {
    // Called every frame, but the animations are played only when the state changes.
    if (open == Chassis6_open) return;
    Chassis6_open = open;
    Glow_an->play(open ? "Chassis-6-toon" : "Chassis-6-tooff");
    Eye_an->play(open ? "Chassis-6-Top-toon" : "Chassis-6-Top-tooff");
  }

  void charge() {
    Chassis6_value_cd += frameTime();
    // The clock runs on during fire, but nothing is gained. After a long shot the first point
    // therefore comes at once, and then one every 0.3 seconds: about 30 seconds from empty to
    // full, or half that for a sniper.
    if (Chassis6_value_cd < 0.3f || Player::Hitting) return;
    Chassis6_value_cd = 0;
    Chassis6_value = clamp(Chassis6_value + (Game::Player_Sniper ? 2 : 1), 0, 100);
  }

  static void electrify(Object& area, Player& tank) {
    Hit_Obj* hit = area.find<Hit_Obj>();
    if (!hit) return;
    // Without a bonus the attack is 30; a bonus of 0.5 makes it 45.
    const int attack = toInt((tank.stats().Buff_AtkRateUp_Value + 1) * 30);
    hit->Input(tank.object(), Side::Apc, nullptr, true, attack, 30, false, false, false, 0);
    hit->Debuff_Dizzy_timer = hit->Debuff_Emp_timer = 3;
  }

  void beginBurst(Player& tank) {
    // An energy of 50 gives a share of 0.5 for 1.5 seconds. One of 20 would give 0.6 seconds and
    // is raised to 1.
    const float share = Chassis6_value * 0.01f, seconds = clamp(Chassis6_value * 0.03f, 1, 3);
    RoleAttributes& stats = tank.stats();
    stats.AtkRateUp(share, seconds, "Chassis6");
    stats.Debuff_Def(share, seconds, false, true, "Chassis6");
    stats.Debuff_Move(share, seconds, false, true, "Chassis6", 0);

    const bool full = Chassis6_value >= 100;
    Chassis6_baoqi_on = true;
    // Only full energy gives 12 strikes; 50 gives 5, and less than 10 still gives one.
    Chassis6_baoqi_hit = full ? 12 : clamp(toInt(Chassis6_value / 10), 1, 10);
    if (full) ShakeCamera::quake(50);

    Object& burst = instantiateIn(*Chassis6_baoqi_obj, tank.object());
    Chassis6_baoqi_TagObj = burst;
    // The object is gone before the changes to the stats run out: at full energy after 1.8 of 3
    // seconds.
    burst.get<DestroyTimer>().timer = seconds * 0.6f;
    electrify(burst, tank);
    if (Bullet_SpaceWarp* warp = burst.find<Bullet_SpaceWarp>()) warp->User_obj = tank.object();
    if (Chassis6_baoqi_hit > 2)
      instantiateIn(*Chassis6_effect_reddianliu_obj, burst).localScale(burst.scale().x + Chassis6_value * 0.005f);
  }

  void runBurst(Player& tank) {
    tank.object().get<Body>().mass = float(2 * Player::TankMass);
    // With 0.05 seconds between strikes, all 12 take a little over half a second.
    if (Chassis6_baoqi_hit > 0 && hasPassed(Chassis6_baoqi_cd, 0.05f)) {
      // The burst object lives by its own timer and may be gone already. The strikes are counted
      // down all the same, or the burst would never end.
      if (Chassis6_baoqi_TagObj) strike(tank);
      --Chassis6_baoqi_hit;
    }
    // Held fire keeps the burst open after its last strike. As endBurst() empties the energy and
    // charge() adds none during fire, the next burst needs a pause first.
    if (Chassis6_baoqi_hit == 0 && !Player::Hitting) endBurst();
  }

  void strike(Player& tank) {
    // The reach shrinks with the strikes left: at full energy from (0.5 + 1 + 1.2) * 10 = 27 for
    // the first to 16 for the last. Even the weakest burst stays above 10, the lower end of the
    // draw below.
    const float farthest = (Chassis6_value * 0.005f + 1 + float(Chassis6_baoqi_hit) * 0.1f) * 10;
    const auto aside = [&] {
      const float far = randomFloat(10, farthest);
      // The second draw picks the side. A distance of 16 with a draw of 0 becomes 16 * -0.5 *
      // 0.125 = -1, and each axis gets draws of its own.
      return far * (float(randomInt(0, 2)) - 0.5f) * 0.125f;
    };
    Object& bolt = instantiate(*Chassis6_effect_Hit_Obj, tank.object().place() + Vec2{aside(), aside()});
    bolt.get<Line_SetTag>().StartTag_obj = bolt;
    // The line runs from the bolt to the burst, so strike() must not be called without a burst
    // object.
    bolt.get<Line_SetTag>().EndTag_obj = Chassis6_baoqi_TagObj;
    bolt.get<DestroyTimer>().timer = randomFloat(0.2f, 0.7f);
    electrify(bolt, tank);
    instantiateIn(*Chassis6_effect_Hit_effect_Obj, bolt);

    // Each strike also turns the burst: z is drawn anew in tenths, and the rest comes from its
    // present angle.
    HalfAngle turn = HalfAngle::of(Chassis6_baoqi_TagObj->angle());
    turn.z = float(randomInt(-10, 10)) / 10;
    Chassis6_baoqi_TagObj->angle(turn.angle());
  }

  void endBurst() {
    Chassis6_baoqi_on = false;
    Chassis6_baoqi_hit = 0;
    Chassis6_value = 0;
  }
};
COMPONENT(WarGodChassis);

// The living chassis flies into a frenzy when a fight begins: ten seconds of it, then half a minute of rest.
class FrenzyChassis : public Player_ChassisUse {
 public:
  void fields(Fields& f) override {
    Player_ChassisUse::fields(f);
    f("Chassis9_baoqi_obj", Chassis9_baoqi_obj);
  }

  // One timer measures both the rest and the frenzy, and goes back to 0 at each change between
  // them. The base's runSpecial() isn't called, so Awake is switched here. While nobody drives the
  // tank, the timer stands still.
  void runSpecial(Player& tank) override {
    if (!tank.isDriven()) return;
    if (timer < kRest) timer += frameTime();
    if (!Game::IsFire || Game::Dead) {
      // The exchange lets "Off" play once. The timer isn't reset: a frenzy broken off after 4
      // seconds leaves 26 of rest before the next.
      if (std::exchange(Awake, false)) play("Off");
      return;
    }
    if (timer < (Awake ? kFrenzy : kRest)) return;
    timer = 0;
    Awake = !Awake;
    play(Awake ? "ToOn" : "ToOff");
    if (Awake) rage(tank);
  }

 private:
  static constexpr float kFrenzy = 10, kRest = 30;
  Ref<Object> Chassis9_baoqi_obj;
  // Far beyond kRest, so that the first fight sets off a frenzy at once.
  float timer = 1e8f;

  // Each change to the stats is given for the 10 seconds of the frenzy. With an Hp_max of 500,
  // AThood() gets 100.
  void rage(Player& tank) {
    instantiate(*Chassis9_baoqi_obj, tank.object().place());
    RoleAttributes& stats = tank.stats();
    stats.AThood(toInt(0.2f * float(stats.Hp_max)), kFrenzy);
    stats.AtkUp(50, kFrenzy, "Chassis9");
    stats.AtkRateUp(0.2f, kFrenzy, "Chassis9");
    stats.DefRateUp(0.3f, kFrenzy, "Chassis9");
    stats.MoveSpeedUp(0.2f, kFrenzy, "Chassis9");
  }
};
COMPONENT(FrenzyChassis);

}  // namespace
