// The first three champions of the arena.
#include "combat/hit/Buff_EarthquakeUp.h"
#include "enemies/people/Duelist.h"

namespace {

// How far off the line to his target somebody sidles who keeps a distance of about `sight`.
float sidling(float distance, int sight) {
  return distance > float(sight) || distance <= float(sight / 4) ? 0 : distance > float(sight / 2) ? 30 : 60;
}

}  // namespace

// The archer. She dances at the edge of her reach, draws, and lets fly where her foe stands now. Her arrows weigh him
// down, and burst once three of them stick in him.
class Npc_XiEn : public Duelist {
 public:
  void fields(Fields& f) override {
    Duelist::fields(f);
    f("bow", bow);
    f("Paotai_rot", Paotai_rot);
  }

  void validate(Problems& problems) override {
    Duelist::validate(problems);
    requireStates(problems, "Npc_an", Npc_an, {"Hit"});
  }

 private:
  void prepare() override {
    Duelist::prepare();
    Move_timer = float(randomInt(0, 200)) / 100;
  }

  void wasHit() override {
    if (isFree()) leap((oneIn(2) ? object().right() : object().up()) * float(randomInt(-2, 2)));
  }

  void refreshSpeed() override { Speed = MoveSpeed_rate * (Rage_power / 2.5f + 1) * (RD_on ? -1 : 1); }

  void alive() override {
    Duelist::alive();
    if (hasPassed(Rot_timer, 5)) {
      Rot_timer = float(randomInt(0, 3));
      Rot_temp = 1 - Rot_temp;
      leap(object().up() * float(randomInt(1, 3)));
    }
    expire(Move, Move_timer, 2);
  }

  void fight() override {
    Rot_z = headingTo(Tag_V3) + aside(sidling(toTag_V3, See_Num));
    if (keepsDistance() && !Firing) drive(turnRate);
    Paotai_rot->angle(headingTo(Tag_V3));
    shoot();
  }

  // No while she stands to shoot.
  bool keepsDistance() {
    if (toTag_V3 > float(See_Num)) {
      Move = true;
      RD_on = false;
      return true;
    }
    if (!Firing) Move = true;
    if (Move && (Move_timer >= 1 || toTag_V3 <= float(See_Num / 4))) RD_on = toTag_V3 <= float(See_Num / 2);
    return Move;
  }

  void shoot() {
    const float wait = 3 - Rage_power / 3;
    bow.cool();
    bow.warn(!Firing && bow.Hit_cd >= wait - 0.7f);
    if (Firing || bow.Hit_cd < wait || !pointsAtTarget(object(), 30)) return;
    bow.fire(shooter());
    bow.warn(false);
    bow.Hit_cd = float(randomInt(0, 2));
    attack("Hit");
    leap(object().up() * -2);
  }

  void standStill() override { bow.cease(); }

  Gun bow;
  Ref<Object> Paotai_rot;  // her arms and the bow
  bool Move = false;       // she is on the move
  bool RD_on = false;      // backwards
  float Move_timer = 0, Rot_timer = 0;
};
COMPONENT(Npc_XiEn);

// The brawler. He runs his foe down and drums on him with both fists. Whoever keeps away sees him jump, and has a
// second to be elsewhere when he comes down; half of the time he then stops to enjoy himself.
class Npc_TuoQi : public Duelist {
 public:
  void fields(Fields& f) override {
    Duelist::fields(f);
    f("fists", fists);
    f("punch", punch);
    f("heavyPunch", heavyPunch);
    f("slam", slam);
    f("landingMark", landingMark);
    f("Skill_1_jump_obj", Skill_1_jump_obj);
  }

  void validate(Problems& problems) override {
    Duelist::validate(problems);
    problems.require(fists.size() == 2, "he has two fists");
    problems.require(landingMark && Skill_1_jump_obj, "landingMark or Skill_1_jump_obj is not set");
    requireStates(problems, "Npc_an", Npc_an, {"BeHit", "Hit1", "Hit2", "Hit3"});
  }

 private:
  void wasHit() override {
    if (stats().State_Inaction || isLeaping) return;
    if (!Firing) Npc_an->restart("BeHit");
    rush(oneIn(2) ? object().right() * float(randomInt(-3, 3)) : object().up() * float(randomInt(-1, 4)));
  }

  void refreshSpeed() override { Speed = MoveSpeed_rate * (Rage_power / 2.5f + 1); }
  void recover() override { showTrail(false); }

  void alive() override {
    Duelist::alive();
    expire(hasPunched, punchClock, 0.2f);
  }

  void fight() override {
    Rot_z = headingTo(Tag_V3);
    if (!Firing && !isLeaping) chaseDown();
    leapOrLand();
    if (!isTaunting) return;
    Firing = true;
    if (!hasPassed(tauntClock, 2)) return;
    shout("继续啊！", 0);
    Firing = isTaunting = false;
  }

  void chaseDown() {
    turn(turnRate);
    advance(Speed);
    if (Npc_an->state() != "BeHit") play("Run");
    if (!hasPassed(dashClock, 3)) return;
    Firing = true;
    rush(object().up() * 3);
  }

  void leapOrLand() {
    leapClock += frameTime();
    if (isLeaping) return leapClock >= 1 ? land() : fly();
    if (leapClock < 3 || toTag_V3 <= 3 || toTag_V3 >= 6 || Firing) return;
    leapClock = 0;
    isLeaping = true;
    takeOff = object().place();
    Skill_1_v3 = Tag_V3;
    attack("Hit2");
    showTrail(true);
    shout("别跑！", 0);
    auto& flight = object().add<Buff_EarthquakeUp>();
    flight.rateMax = 1.6f;
    flight.timerMax = 0.5f;
    instantiate(*Skill_1_jump_obj, takeOff, object().angle());
    instantiate(*landingMark, Skill_1_v3);
  }

  void fly() { object().place(mix(takeOff, Skill_1_v3, leapClock)); }

  void land() {
    isLeaping = false;
    leapClock = float(randomInt(0, 2));
    object().place(Skill_1_v3);
    attack("Hit3");
    slam.fire(shooter());
    shout("欧啦！", 0);
    if (isTaunting || !oneIn(2)) return;
    isTaunting = true;
    shout("嘿嘿！", 0);
    play("Wait");
  }

  void touching(Object& other) override {
    if (hasPunched || isLeaping || !reaches(other)) return;
    hasPunched = true;
    (oneIn(10) ? heavyPunch : punch).release(shooter(), *fists[fist]);
    fist = 1 - fist;
    attack("Hit1");
    shout("欧啦", 0);
  }

  void standStill() override { isTaunting = false; }

  std::vector<Ref<Object>> fists;
  int fist = 0;  // that strikes next
  Attack punch, heavyPunch;
  Gun slam;  // when he lands
  Ref<Object> landingMark, Skill_1_jump_obj;
  bool hasPunched = false, isLeaping = false, isTaunting = false;
  float punchClock = 0, leapClock = 0, tauntClock = 0, dashClock = 0;
  Vec2 takeOff, Skill_1_v3;  // his leap, from where to where
};
COMPONENT(Npc_TuoQi);

// The gunner, a man of no words. He turns slowly, but his guns do not: for five seconds they pour out lead, fast or
// slow, while he stands like a tree. Or a single shot knocks his foe down.
class Npc_JiaJi : public Duelist {
 public:
  void fields(Fields& f) override {
    Duelist::fields(f);
    f("guns", guns);
    f("stunShot", stunShot);
    f("Paotai_rot", Paotai_rot);
  }

  void validate(Problems& problems) override {
    Duelist::validate(problems);
    problems.require(guns.Hitdian.size() == 2 && guns.fire_an.size() == 2, "he has two guns");
    requireStates(problems, "Npc_an", Npc_an, {"Hit1_1", "Hit1_2", "Hit2"});
  }

 private:
  void prepare() override {
    Duelist::prepare();
    Move_timer = float(randomInt(0, 200)) / 100;
  }

  void wasHit() override {
    if (stats().State_Inaction) return;
    rush(oneIn(2) ? object().right() * float(randomInt(-4, 4)) : object().up() * float(randomInt(-4, 2)));
  }

  void refreshSpeed() override { Speed = MoveSpeed_rate * (RD_on ? -1.5f : 1.5f); }

  void alive() override {
    Duelist::alive();
    if (hasPassed(Rot_timer, 5)) Rot_temp = 1 - Rot_temp;
    if (!Move || !hasPassed(Move_timer, 1)) return;
    Move = false;
    showTrail(false);
  }

  void fight() override {
    Rot_z = headingTo(Tag_V3) + aside(sidling(toTag_V3, See_Num));
    if (keepsDistance()) {
      turn(turnRate);
      advance(Firing ? Speed / 3 : Speed);
      if (!Firing) play("Run");
    }
    Paotai_rot->angle(headingTo(Tag_V3));
    if (isBursting)
      burst();
    else
      chooseSkill();
  }

  // No while he stands to shoot.
  bool keepsDistance() {
    if (!Move) RD_on = false;
    if (!Firing || toTag_V3 > float(See_Num)) Move = true;
    if (Move && toTag_V3 <= float(See_Num / 2)) RD_on = true;
    if (toTag_V3 > float(See_Num)) RD_on = false;
    return Move;
  }

  void chooseSkill() {
    guns.warn(Skill_timer >= 2.3f);
    if (!hasPassed(Skill_timer, 3)) return;
    guns.warn(false);
    if (!oneIn(2)) return stun();
    isBursting = true;
    pace = oneIn(2) ? 1 : 4;
  }

  void burst() {
    Firing = true;
    play("Hit2");
    guns.cool();
    if (guns.Hit_cd >= 0.2f / float(pace)) {
      guns.Atk = pace * 50 + 70;
      guns.fire(shooter());
    }
    if (hasPassed(Skill_timer, 5)) isBursting = false;
  }

  // The next skill follows on its heels.
  void stun() {
    const int hand = randomInt(0, 2);
    guns.fire_an[hand]->play("fire");
    stunShot.release(shooter(), *guns.Hitdian[hand]);
    attack(hand == 0 ? "Hit1_1" : "Hit1_2");
    Skill_timer = 4;
  }

  void standStill() override { guns.cease(); }

  Gun guns;
  Attack stunShot;
  Ref<Object> Paotai_rot;  // his arms and both guns
  bool isBursting = false;
  int pace = 1;  // of the burst: 1 or 4
  bool Move = false, RD_on = false;
  float Skill_timer = 0, Move_timer = 0, Rot_timer = 0;
};
COMPONENT(Npc_JiaJi);
