#include "bosses/story/StoryBoss.h"
#include "combat/shots/Bullet_AddForce.h"
#include "core/Game.h"
#include "core/randomOffset.h"
#include "core/view/ShakeCamera.h"
#include "dialogue/FeederTask_all.h"
#include "enemies/creatures/Waterline.h"
#include "units/Turret.h"

namespace {

// Once the ghost has been met and not beaten, it and Elia wait in the sewer for the player's return.
void breakOffTheHunt() {
  constexpr int kQuest = 43, kGhostIsSeen = 7, kChrisIsSafe = 8, kBrokenOff = 9;
  const std::string key = FeederTask_all::sideKey(kQuest);
  if (const int stage = plain().getInt(key); stage == kGhostIsSeen || stage == kChrisIsSafe)
    plain().setInt(key, kBrokenOff);
}

// On the sewer itself, for whoever was carried out of it or ended the game down there.
class WaterGhostLair : public Component {
  void started() override { breakOffTheHunt(); }
};
COMPONENT(WaterGhostLair);

// The thing in the village sewer. On land it bites and hops; in the water it is a pale blur or a shadow, and stirs up a
// whirl out of which it throws rubbish. Wherever it is, the pipe on its back spits in volleys.
class Npc_Boss_WaterGhost : public StoryBoss {
 public:
  void fields(Fields& f) override {
    StoryBoss::fields(f);
    f("turret", turret);
    f("spit", spit);
    f("gob", gob);
    f("whirl", whirl);
    f("omen", omen);
    f("rubbish", rubbish);
    f("Hit_obj", Hit_obj);
    f("Hitdian", Hitdian);
    f("waterline", waterline);
    f("Effect_track", Effect_track);
    f("InWater_obj", InWater_obj);
  }

  void validate(Problems& problems) override {
    StoryBoss::validate(problems);
    requireStates(problems, "Npc_an", Npc_an, {"RunInWater", "Hit", "Hit2"});
    problems.require(omen && Hitdian && Effect_track && InWater_obj,
                     "needs omen, Hitdian, Effect_track and InWater_obj");
  }

  void frame() override { isLeftBehind |= Game::InTown; }

  void destroyed() override {
    destroy(Skill_2_hit_objTag);
    if (isLeftBehind && Boss_on && !Dead) breakOffTheHunt();
  }

 private:
  using Depth = Waterline::Depth;
  static constexpr float kVolleySeconds = 5, kVolleyPause = 10, kWhirlClock = 20, kDiveClock = 10;

  void events(Events& on) override {
    on("Close_Skill", [&] { Close_Skill(); });
  }

  void prepare() override {
    TabIsHide = float(randomInt(0, 10));
    Speed = Speed_temp;
  }

  bool losesSight() const override { return Enemy::losesSight(); }

  // A hit raises no alarm.
  void wasHit() override {
    if (Firing) return;
    stats().Canying_on = true;
    if (!oneIn(5)) return;
    leap(object().right() * -aside(2));
    Rot_temp = 1 - Rot_temp;
  }

  // ---- water and land ----

  void refreshSpeed() override {
    if (!stats().IsInWater) Speed = MoveSpeed_rate * (Skill_1_on ? 0.8f : Speed_temp);
  }

  void alive() override {
    StoryBoss::alive();
    if (stats().IsInWater && hasPassed(TabIsHide, kDiveClock)) {
      TabIsHide = float(randomInt(0, 5));
      stats().IsHide = !stats().IsHide;
      Speed = MoveSpeed_rate * (stats().IsHide ? 1.5f : Speed_temp);
    }
    showDepth();
  }

  void whileDead() override { showDepth(); }

  void showDepth() {
    RoleAttributes& own = stats();
    if (own.IsInWater)
      InWater_timer += frameTime();
    else
      own.IsHide = false;
    Effect_track->activate(own.IsInWater);

    const Depth now = !own.IsInWater ? Depth::Dry : own.IsHide ? Depth::Dived : Depth::Awash;
    waterline.show(now, own);
    if (std::exchange(depth, now) == now || now == Depth::Dry || InWater_timer < 1) return;
    InWater_timer = 0;
    instantiate(*InWater_obj, object().place(), object().angle());
  }

  // ---- the fight ----

  void fight(Object&) override {
    chooseWay();
    Rot_z = headingTo(Move_V3);
    if (Skill_1_on && !stats().IsInWater) Rot_z += aside(toTag_V3 <= 2 ? 120 : toTag_V3 <= 4 ? 60 : 0);
    crawl();
    turret.aim(*this);
    volley();
    stir();
  }

  // In the water it swarms round its prey. On land it goes straight for it, or mostly homeward while it spits.
  void chooseWay() {
    const auto around = [](Vec2 middle) { return middle + randomOffset(3); };
    if (stats().IsInWater) {
      if (!hasPassed(timer_run, 3) && distance(object().place(), Move_V3) > 0.5f) return;
      timer_run = float(randomInt(-2, 2));
      Move_V3 = around(Tag_V3);
    } else if (!Skill_1_on) {
      Move_V3 = Tag_V3;
    } else if (hasPassed(timer_run, 3)) {
      timer_run = float(randomInt(-3, 0));
      Move_V3 = oneIn(3) ? Tag_V3 : around(Start_v3);
    }
  }

  void crawl() {
    turn(turnRate);
    if (Firing) return;
    play(stats().IsInWater ? "RunInWater" : "Run");
    advance(Speed);
  }

  void volley() {
    if (Skill_1_on) {
      spit.cool();
      if (canFire(spit)) shoot();
    }
    if (hasPassed(Skill_1_timer, Skill_1_on ? kVolleySeconds : kVolleyPause)) {
      Skill_1_timer = float(randomInt(0, Skill_1_on ? 2 : 3));
      Skill_1_on = !Skill_1_on;
    }
    spit.warn(!Skill_1_on && Skill_1_timer >= kVolleyPause - 1);
  }

  void shoot() {
    Firing = true;
    stats().IsHide = false;
    Npc_an->restart("Hit");
    (stats().IsInWater && oneIn(5) ? gob : spit).fire(shooter());
    spit.Hit_cd = float(randomInt(0, 2)) * 0.1f;
  }

  // A whirl that is due waits for the water, and only there does its time pass.
  void stir() {
    RoleAttributes& own = stats();
    omen->activate(own.IsInWater && !own.PosOnlyInWater && (Skill_2_on || Skill_2_timer >= kWhirlClock - 1.5f));
    if (!Skill_2_on) {
      Skill_2_on = hasPassed(Skill_2_timer, kWhirlClock);
      if (Skill_2_on) Skill_2_timer = float(randomInt(0, 10));
      return;
    }
    // Bound to the water with one foot on the bank, it could be shut out on the wrong side of the shore.
    if (!own.IsInWater || (own.IsInLand && !own.PosOnlyInWater)) return;

    if (!own.PosOnlyInWater) bindToWater(true);
    keepWhirling();
    if (hasPassed(Skill_3_timer, 2)) {
      Skill_3_timer = float(randomInt(0, 2));
      rubbish.release(shooter(), object()).get<Bullet_AddForce>().Speed = clamp(toTag_V3 * 2, 0.1f, 12);
    }
    if (!hasPassed(Skill_2_timer, kWhirlClock)) return;
    Skill_2_timer = float(randomInt(0, 15));
    Skill_2_on = false;
    bindToWater(false);
    Close_Skill();
  }

  void bindToWater(bool bound) {
    stats().IsInLandAndWater = !bound;
    stats().PosOnlyInWater = bound;
    stats().SetLayer(bound ? Layer::WaterUnit : Layer::LandAndWater);
  }

  // Every whirl stands where the first one stood, and spares no side.
  void keepWhirling() {
    Shooter flood = shooter();
    flood.side = Side::All;
    if (!Skill_2_hit_objTag) Skill_2_hit_objTag = whirl.release(flood, object());
    Skill_2_hit_objTag->activate(true);
    whirl.rearm(*Skill_2_hit_objTag, flood);
    ShakeCamera::tremble(100);
  }

  void Close_Skill() {
    if (Skill_2_hit_objTag) Skill_2_hit_objTag->activate(false);
  }

  void touching(Object& other) override {
    if (Game::Dead || stats().State_Inaction) return;
    if (Tag_obj == other && !Firing && !stats().IsInWater && pointsAtTarget(object(), 30)) bite();
    if (other.tag() == Tag::Scene) timer_run += frameTime();
  }

  void bite() {
    Firing = true;
    Npc_an->restart("Hit2");
    Hit_obj.release(shooter(), *Hitdian);
    leap(object().up() * (oneIn(5) ? -3.f : 2.f));
  }

  void holdFire() override {
    spit.cease();
    omen->activate(false);
  }

  void rest() override {
    if (isHome()) return;
    Rot_z = headingHome();
    crawl();
    turret.turn(*this, Rot_z, turret.rate);
  }

  void die() override {
    Close_Skill();
    if (stats().IsInWater) Effect_dead = nullptr;
    stats().IsHide = false;
    StoryBoss::die();
  }

  // An ordinary kill.
  void recordKill() override { Game::SaveNpcDead(Kill, false); }

  Turret turret;
  Gun spit, gob;  // the light shot, whose clock serves both, and the heavy one
  Attack whirl, rubbish, Hit_obj;
  Waterline waterline;
  Ref<Object> omen;  // the water boils round it before a whirl
  Ref<Object> Hitdian, Effect_track, InWater_obj;

  Vec2 Move_V3;         // where it is going
  float timer_run = 0;  // toward the next such point
  Depth depth = Depth::Dry;
  float TabIsHide = 0;      // toward sinking or surfacing
  float InWater_timer = 0;  // s in the water since the last ripple
  bool Skill_1_on = false;  // a volley
  bool Skill_2_on = false;  // a whirl is due or running
  float Skill_1_timer = 0, Skill_2_timer = 0, Skill_3_timer = 0;
  Ref<Object> Skill_2_hit_objTag;  // the whirl, once there has been one
  bool isLeftBehind = false;
};
COMPONENT(Npc_Boss_WaterGhost);

}  // namespace
