// Nina against the player: once by mistake, and whenever he lays a hand on her animals.
#include <array>

#include "bosses/Boss.h"
#include "combat/shots/Bullet_Track.h"
#include "core/Game.h"
#include "core/view/MainCamera.h"
#include "dialogue/UI_NpcSay.h"
#include "party/Game_Team.h"
#include "units/Turret.h"

// She takes him for a raider and waylays him outside Aola. Her bike comes in with all four guns, wheels away when it
// is near and jinks at every hit; each hit also brings her next flock of missiles a second closer.
class Npc_Nina : public Boss {
 public:
  std::vector<Gun> frontGuns, turretGuns;
  std::vector<Turret> turrets;
  Gun missiles;
  Ref<Object> Baozha;  // template: her warning shot

  void fields(Fields& f) override {
    Boss::fields(f);
    f("frontGuns", frontGuns);
    f("turretGuns", turretGuns);
    f("turrets", turrets);
    f("missiles", missiles);
    f("Baozha", Baozha);
  }

  void validate(Problems& problems) override {
    Boss::validate(problems);
    problems.require(bool(Baozha), "Baozha is not set");
    requireStates(problems, "Npc_an", Npc_an, {"left_top", "right_top"});
  }

 private:
  static constexpr int kAmbushTalk = 20023, kDefeatTalk = 20024;
  static constexpr int kLiesInWait = 28, kFights = 29, kIsBeaten = 30;  // stages of the main story
  static constexpr Vec2 kMeetingPlace{60.7f, -58.1f};
  enum Band { Far, Middle, Near };

  bool staysAway() const override {
    const int stage = plain().getInt("Task_Main_ID");
    return plain().getInt("Boss_Nina_Kill") == 1 || stage < kLiesInWait || stage > kFights ||
           Game_Team::isHired("Nina");
  }

  void wasHit() override {
    if (!stats().State_Inaction) wantDash();
    missiles.Hit_cd += 1;
  }

  void sensed(Object& trigger) override {
    if (trigger.tag() == "Tip") wantDash();
  }

  // Stuck, she would rather shoot than drive on.
  void touching(Object&) override {
    if (reversal.isStuck() && reversal.secondsStuck() == 0) RunAndHit = true;
  }

  void refreshSpeed() override {
    Speed_temp = Rage_power + 0.5f;
    Boss::refreshSpeed();
  }

  void alive() override {
    if (staysAway()) destroy(object());
    Boss::alive();
    if (Hitting && hasPassed(Hitting_timer, 1)) brace(false);
    if (!hasPassed(RunAndHit_timer, float(RunAndHit_timer_temp))) return;
    RunAndHit = !RunAndHit;
    RunAndHit_timer_temp = randomInt(1, 3);
  }

  void introduce() override {
    UI_NpcSay::Say(kAmbushTalk);
    instantiate(*Baozha, Game::Player_Pos, Baozha->angle());
    plain().setInt("Task_Main_ID", kFights);
    MainCamera::LookAtTagObj(object());
  }

  void fight(Object&) override {
    steer();
    ride();
    for (Gun& gun : frontGuns) {
      gun.warn(pointsAtTarget(object(), 60));
      if (pointsAtTarget(object(), 20)) work(gun);
    }
    workMissiles();
    for (const Turret& turret : turrets) turret.aim(*this);
    for (Gun& gun : turretGuns) work(gun, toPlayer_V3 <= float(See_Num));
    if (!Hitting) dash();
  }

  void rest() override {
    missiles.cease();
    for (Gun& gun : frontGuns) gun.cease();
    if (isHome()) return play("Wait");
    Rot_z = headingHome();
    ride();
  }

  // Coming from one band into another, she holds her course for a second.
  void steer() {
    for (float& seconds : bandTimers) seconds += frameTime();
    const float straight = headingTo(Tag_V3);
    if (reversal.Speed_RD) {
      bandTimers = {};
      Firing = false;
    }
    if (reversal.Speed_RD || toTag_V3 > float(See_Num)) {
      Rot_z = straight + swerve();
      return;
    }

    const Band band = toTag_V3 > float(See_Num / 2) ? Far : toTag_V3 > float(See_Num / 3) ? Middle : Near;
    if (bandTimers[band] < 1) return;
    for (const Band other : {Far, Middle, Near})
      if (other != band) bandTimers[other] = 0;
    Rot_z = straight + (band == Far ? 0 : band == Middle ? aside(120) : 180);
    Firing = band == Far && RunAndHit;
  }

  // She leans into every bend, and stands on the foot of the last one.
  void ride() {
    if (Hitting) return lean(LeftOrRight);
    turn(turnRate);
    if (const float bend = angleBetween(object().angle(), Rot_z); std::abs(bend) > 20)
      lean(LeftOrRight = bend > 0 ? 0 : 1);
    else
      play("Wait_top");
    if (!Firing) advance(Speed);
  }

  void lean(int side) { play(side == 1 ? "right_top" : "left_top"); }

  void workMissiles() {
    missiles.interval = 15 / Rage_power + 3;
    missiles.cool();
    missiles.warn(missiles.Hit_cd >= missiles.interval - 3);  // early, since hits shorten it
    if (!missiles.isLoaded()) return;
    brace(true);
    for (int wave = 0; wave < 3; ++wave) {
      missiles.arm(shooter()).get<Bullet_Track>().Wait_Timer = 0.2f * float(wave);
      missiles.fire(shooter());
    }
  }

  void brace(bool braced) {
    Hitting = braced;
    Body& body = object().get<Body>();
    body.kind = braced ? Body::Kind::Kinematic : Body::Kind::Dynamic;
    body.velocity = {};  // or nothing would stop her slide, not even a wall
  }

  void wantDash() {
    if (ShanXian_timer <= 0) ShanXian_on = true;
  }

  void dash() {
    ShanXian_timer -= frameTime();
    if (!std::exchange(ShanXian_on, false)) return;
    ShanXian_timer = 0.5f;
    dart(object().right() * aside(3));
    lean(1 - Rot_temp);
  }

  void die() override {
    Game::Boss_on = false;
    Game::BulletTime_on = true;
    plain().setInt("Boss_Nina_Kill", 1);
    plain().setInt("Task_Main_ID", kIsBeaten);
    UI_NpcSay::Say(kDefeatTalk);
    MainCamera::LookAtTag(kMeetingPlace);
    Fighter::die();
  }

  std::array<float, 3> bandTimers{};  // s since another band last steered her
  bool RunAndHit = false;             // from afar she would stop now
  float RunAndHit_timer = 0;
  int RunAndHit_timer_temp = 0;  // s until that changes
  bool Hitting = false;          // she is braced for her missiles
  float Hitting_timer = 0;
  bool ShanXian_on = false;  // she is about to jink
  float ShanXian_timer = 0;  // s until she can again
  int LeftOrRight = 0;
};
COMPONENT(Npc_Nina);

// On foot and beside herself. Nothing hurts her and she never gives up; one punch in ten stuns.
class Npc_Nina_Fight : public Boss {
 public:
  static inline Ref<Object> MySelf_obj;

  Attack Hit_obj, Hit_obj2;  // a punch, and one that stuns
  Ref<Object> Hitdian;
  std::vector<Line> duelSighting;  // when she breaks up the duel with Kaluo; {Player} stands for the player's name

  void fields(Fields& f) override {
    Boss::fields(f);
    f("Hit_obj", Hit_obj);
    f("Hit_obj2", Hit_obj2);
    f("Hitdian", Hitdian);
    f("duelSighting", duelSighting);
  }

  void validate(Problems& problems) override {
    Boss::validate(problems);
    requireStates(problems, "Npc_an", Npc_an, {"Hit"});
  }

 private:
  static constexpr int kRosterRow = 99;
  static constexpr const char* kDuelQuest = "FeederTask_00004_Save";

  void prepare() override {
    stats().IconName = Game_Team::Team_ApcIconName[kRosterRow];
    BeHit_InOut = true;
    if (Game_Team::isHired("Nina")) Game_Team::RelieveApc("Nina", false);
    if (!MySelf_obj) MySelf_obj = object();
  }

  bool staysAway() const override { return MySelf_obj != object(); }

  void alive() override {
    if (Game_Team::isHired("Nina")) destroy(object());
    Boss::alive();
    BeHit_InOut = true;
  }

  void introduce() override {
    const bool endsDuel = plain().getInt(kDuelQuest) == 2;
    if (endsDuel) plain().setInt(kDuelQuest, 3);
    std::vector<Line> lines = endsDuel ? duelSighting : sighting;
    for (Line& line : lines) line.text = replaceAll(line.text, "{Player}", Game::Player_Name);
    say(lines);
    MainCamera::LookAtTagObj(object());
  }

  void fight(Object&) override {
    Rot_z = headingTo(Tag_V3);
    if (Firing || UI_NpcSay::NpcSay_on) return turn(turnRate);
    run(turnRate);
  }

  void touching(Object& other) override {
    if (Tag_obj != other || Firing || Game::Dead || stats().State_Inaction || !pointsAtTarget(object(), 30)) return;
    beginFiring();
    Npc_an->restart("Hit");
    (oneIn(10) ? Hit_obj2 : Hit_obj).release(shooter(), *Hitdian);
  }

  void die() override { Fighter::die(); }
};
COMPONENT(Npc_Nina_Fight);
