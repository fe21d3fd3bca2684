/*
 * Runs a boss that stands in a hole, attacks from there and tunnels to a new one. While it is up,
 * fight runs one clock toward the dive and another toward the next move; chooseMove picks a Move,
 * and its handler sets Wait again when it is done. From dive to surface burrow.Sneak_on holds, and
 * fight does nothing but tunnel. A dive has to wait until the current move is over. Bites stand
 * apart from this and come from touching.
 */
#include "bosses/wanted/WantedBoss.h"
#include "core/Game.h"
#include "core/view/ShakeCamera.h"
#include "enemies/Npc_all.h"
#include "enemies/creatures/Burrow.h"
#include "hud/UI_fire.h"

namespace {
constexpr float kDiveEvery = 15, kDiveBeyond = 18, kWhirlSeconds = 6, kBiteCone = 30, kWarningSeconds = 1;
constexpr float kAtOnce = 100;  // s: more than any of its waits
constexpr int kMostWorms = 10;
constexpr float kLeastFramesToCall = 24;
}  // namespace

// It stands in its hole and spits, whirls the sand into its mouth or calls up its young. Then it dives, and bursts out
// where its prey stood.
class Npc_Boss_SandWorm : public WantedBoss {
 public:
  Burrow burrow;
  Ref<Object> mark;  // shows where it will come up
  Attack bite;
  Ref<Object> Hitdian;
  Gun venom;
  Ref<Object> Skill_3_obj_1, Skill_3_obj_2;  // the whirl: what pulls, and what is seen

  void fields(Fields& f) override {
    WantedBoss::fields(f);
    f("burrow", burrow);
    f("mark", mark);
    f("bite", bite);
    f("Hitdian", Hitdian);
    f("venom", venom);
    f("Skill_3_obj_1", Skill_3_obj_1);
    f("Skill_3_obj_2", Skill_3_obj_2);
  }

  void validate(Problems& problems) override {
    WantedBoss::validate(problems);
    problems.require(mark && Hitdian && Skill_3_obj_1 && Skill_3_obj_2, "it needs a mark, a Hitdian and its whirl");
    requireStates(problems, "Npc_an", Npc_an, {"Sneak", "Rise", "Hit", "HitLoop"});
  }

  void frame() override {
    if (UI_fire::UI_open) showWhirl(false);
  }

 protected:
  void prepared() override {
    WantedBoss::prepared();
    if (staysAway()) return;
    HitTag = Side::Npc;
    surface();
  }

  void fight(Object& target) override {
    if (burrow.Sneak_on) return tunnel();
    object().face(Tag_V3);
    burrow.holdCoils();

    Skill_1_timer += frameTime();
    // Rage shortens the wait: 15 s at a Rage_power of 1, 10 s at 1.5. The clock also runs during a
    // move or while the prey is out of reach, so an overdue dive follows as soon as canDive holds.
    const float untilDive = kDiveEvery / Rage_power - Skill_1_timer;
    const bool canDive = move == Move::Wait && isWithinReach(target);
    burrow.ring->activate(canDive && untilDive <= kWarningSeconds);
    if (canDive && (untilDive <= 0 || toTag_V3 >= kDiveBeyond || Game::IsApcSkill_on)) dive();

    if (move == Move::Venom) spit();
    if (move == Move::Whirl) whirl();
    if (move == Move::Call) callWorm();
    // The wait is 9 s at a Rage_power of 1 and 6 s at 2. dive may have been called a few lines
    // above, so Sneak_on is asked again, or a move would be chosen underground.
    if (move == Move::Wait && !burrow.Sneak_on && hasPassed(Skill_temp_timer, 6 / Rage_power + 3)) chooseMove();
    if (startles()) Skill_1_timer += kAtOnce;
  }

  void rest() override { showHelpless(); }
  void showHelpless() override { play(burrow.Sneak_on ? "Sneak" : "Wait"); }

  void touching(Object& other) override {
    // It bites nobody but its current target, and not in the middle of a volley of venom.
    if (Tag_obj != other || Firing || burrow.Sneak_on || move == Move::Venom) return;
    if (Game::Dead || stats().State_Inaction || !pointsAtTarget(object(), kBiteCone)) return;
    // A bite cuts the whirl short, and its pull and animation must be gone before the bite begins.
    if (move == Move::Whirl) endWhirl();
    beginFiring();
    Npc_an->restart("Hit");
    bite.release(shooter(), *Hitdian);
  }

  void holdFire() override {
    venom.cease();
    showWhirl(false);
    burrow.ring->activate(false);
  }

  void die() override {
    burrow.set(stats(), false);
    burrow.Sneak_obj_temp->activate(false);
    mark->activate(false);
    // The last eruption goes out on the side of Side::Npc and without the bonus to its attack
    // rate.
    Shooter dying = shooter();
    dying.side = Side::Npc;
    dying.attackRateUp = 0;
    burrow.erupt(dying);
    WantedBoss::die();
  }

 private:
  enum class Move { Wait, Venom, Whirl, Call };

  static bool isWithinReach(const Object& target) {
    const auto* prey = target.find<RoleAttributes>();
    // A target without RoleAttributes counts as within reach.
    return !prey || !(prey->IsInSky || prey->IsInWater);
  }

  void chooseMove() {
    switch (randomInt(0, 4)) {
      case 0:
        move = Move::Whirl;
        stats().SuperArmor_value = 3;
        break;
      // No move at all: it stays in Wait, and its next dive comes five seconds sooner.
      case 1: Skill_1_timer += 5; break;
      case 2: move = Move::Call; break;
      default: move = Move::Venom;
    }
  }

  // It takes the alarm with it, or it would dive again as soon as it is up.
  void dive() {
    Game::IsApcSkill_on = false;
    // A random head start makes the next dive hard to foretell. At a Rage_power of 1 it is at most
    // 14 of the 15 s, which leaves a second for the warning ring.
    Skill_1_timer = float(randomInt(0, toInt(kDiveEvery / Rage_power - 1)));
    // The exit is fixed now and does not follow the prey, which can therefore walk away from the
    // mark.
    Skill_1_MoveToV3 = Tag_V3;
    burrow.set(stats(), true);
    burrow.erupt(shooter());
    play("Sneak");
    mark->activate(true);
    mark->place(Skill_1_MoveToV3);
  }

  void tunnel() {
    object().face(Skill_1_MoveToV3);
    if (distance(object().place(), Skill_1_MoveToV3) > 0.5f) {
      // Rage speeds it up underground: 6 at a Rage_power of 1, 8 at 2.
      advance(Rage_power * 2 + 4);
      return mark->place(Skill_1_MoveToV3);
    }
    surface();
    ShakeCamera::tremble();
    // Makes it choose a move in the next step instead of waiting after it has come up.
    Skill_temp_timer = kAtOnce;
  }

  void surface() {
    mark->activate(false);
    burrow.set(stats(), false);
    burrow.erupt(shooter());
    play("Rise");
  }

  void spit() {
    // At a Rage_power of 1 it spits 3 times with 3 s between, at 2 it spits 6 times with 2 s
    // between.
    const float wait = 2 / Rage_power + 1;
    const int volley = toInt(Rage_power * 3);
    venom.cool();
    if (venom.Hit_cd >= wait && Skill_2_Max < volley) {
      ++Skill_2_Max;
      venom.fire(shooter());
      Npc_an->restart("Hit");
    }
    venom.warn(venom.Hit_cd >= wait - kWarningSeconds);
    if (Skill_2_Max < volley) return;
    move = Move::Wait;
    Skill_2_Max = 0;
    // Also takes back the warning that may have been set just above.
    venom.cease();
  }

  void whirl() {
    ShakeCamera::tremble();
    showWhirl(true);
    play("HitLoop");
    if (hasPassed(Skill_3_timer, kWhirlSeconds)) endWhirl();
  }

  void endWhirl() {
    move = Move::Wait;
    // Needed for a whirl that a bite has ended early: the next one would otherwise be shorter by
    // the time already spent.
    Skill_3_timer = 0;
    showWhirl(false);
    play("Wait");
  }

  void showWhirl(bool shown) const {
    Skill_3_obj_1->activate(shown);
    Skill_3_obj_2->activate(shown);
  }

  void callWorm() {
    move = Move::Wait;
    UI_fire::Say_closedoor_on = true;
    // Skill_4_Max is not lowered when a worm dies, so ten is the total for the fight and not the
    // number alive at once. At a low frame rate it calls none and goes on to another move.
    if (UI_fire::m_FPS >= kLeastFramesToCall && Skill_4_Max < kMostWorms) {
      ++Skill_4_Max;
      instantiate(*Npc_all::Npc_SandWorm_2, object().place()).get<RoleAttributes>().IsKeepFight = true;
    } else {
      shout("咕噜咕噜……", 1);
      Skill_temp_timer = kAtOnce;
    }
  }

  Move move = Move::Wait;
  float Skill_temp_timer = 0;  // toward its next move
  float Skill_1_timer = 0;     // toward its next dive
  Vec2 Skill_1_MoveToV3;       // where it will come up
  int Skill_2_Max = 0;         // spits of this volley
  float Skill_3_timer = 0;     // s of whirling
  int Skill_4_Max = 0;         // worms that it has called
};

COMPONENT(Npc_Boss_SandWorm);
