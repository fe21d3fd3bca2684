// What guards the way into the Grey base: live lanes and cutting wheels in the first tunnel, locks with four plates in
// the second. Nothing of it is stored.
#include <algorithm>
#include <array>
#include <utility>

#include "areas/objects/Fittings.h"
#include "combat/Effects.h"
#include "combat/hit/Hit_Obj.h"
#include "combat/hit/RoleAttributes.h"
#include "combat/shots/Bullet_Fly.h"
#include "core/Game.h"
#include "core/Pacing.h"
#include "engine/sound.h"
#include "hud/UI_fire.h"
#include "party/Game_Team.h"

namespace {

// The first tunnel's rhythm: three quiet seconds, then a warning on all lanes but one.
class Map_MonsterTunnel : public Component {
 public:
  static constexpr int kLanes = 3;
  static constexpr float red_MaxTimer = 6;
  static inline bool red_on = false;  // the warning is shown
  static inline int red_temp = 1;     // the lane that stays dark

  void started() override { begin(false); }

  void lateFrame() override {
    if (red_on ? hasPassed(red_timer2, red_MaxTimer) : hasPassed(red_timer1, 3)) {
      red_timer1 = red_timer2 = 0;
      begin(!red_on);
    }
  }

 private:
  static void begin(bool warning) {
    red_on = warning;
    red_temp = randomInt(1, kLanes + 1);
  }

  float red_timer1 = -5, red_timer2 = 0;  // s of quiet, s of warning
};
COMPONENT(Map_MonsterTunnel);

// The light of one lane. The first that has burnt for its time ends the warning for all.
class Map_MonsterTunnel_RedTip : public Component {
 public:
  int Num = 1;  // its lane
  Ref<Animator> an_RedTip;

  void fields(Fields& f) override {
    f("Num", Num);
    f("an_RedTip", an_RedTip);
  }
  void validate(Problems& problems) override {
    problems.require(Num >= 1 && Num <= Map_MonsterTunnel::kLanes, join("there is no lane ", Num));
    requireStates(problems, "an_RedTip", an_RedTip, {kDark, kLighting, kFading});
  }

  void lateFrame() override {
    an_RedTip->speed = Game::ActionStop ? 0 : 1;  // the discharge at its end waits for the player too
    if (Game::ActionStop) return;
    if (!Map_MonsterTunnel::red_on || Num == Map_MonsterTunnel::red_temp) {
      red_timer = 0;
      an_RedTip->play(kDark);
    } else if (hasPassed(red_timer, Map_MonsterTunnel::red_MaxTimer - 0.5f)) {
      Map_MonsterTunnel::red_on = false;
      an_RedTip->play(kFading);
    } else {
      an_RedTip->play(kLighting);
    }
  }

 private:
  static constexpr const char* kDark = "MonsterTunnel_redtip_off";
  static constexpr const char* kLighting = "MonsterTunnel_redtip_off_to_on";
  static constexpr const char* kFading = "MonsterTunnel_redtip_on_to_off";

  float red_timer = 0;  // s it has burnt
};
COMPONENT(Map_MonsterTunnel_RedTip);

// A cutting wheel that rolls up and down. The two kinds go opposite ways, like jaws.
class Map_MonsterTunnel_Hit : public Component {
 public:
  int Num = 0;  // its kind
  Ref<Object> Hit_obj;
  float Move_min = 0, Move_max = 0;  // local heights
  int Move_on = 0;                   // 1: kind 0 goes down, kind 1 up

  void fields(Fields& f) override {
    f("Num", Num);
    f("Hit_obj", Hit_obj);
    f("Move_min", Move_min);
    f("Move_max", Move_max);
    f("Move_on", Move_on);
  }
  void validate(Problems& problems) override {
    problems.require(Hit_obj && Move_min < Move_max, "needs the wheel Hit_obj and two stops");
    problems.require((Num == 0 || Num == 1) && (Move_on == 0 || Move_on == 1), "Num and Move_on are 0 or 1");
  }

  void started() override { Speed = Num == 0 ? kSpin : -kSpin; }

  void lateFrame() override {
    if (Game::ActionStop) return;
    Hit_obj->angle(Hit_obj->angle() + Speed * frameTime());
    const bool rises = Move_on == Num;
    Speed = rises ? kSpin : -kSpin;
    const Vec2 place = object().localPlace();
    const float y = moveToward(place.y, rises ? Move_max : Move_min, frameTime());
    object().localPlace({place.x, y});
    if (rises ? y >= Move_max : y <= Move_min) Move_on = 1 - Move_on;
  }

 private:
  static constexpr float kSpin = 20;
  float Speed = 0;  // degrees a second
};
COMPONENT(Map_MonsterTunnel_Hit);

// The second tunnel's locks. A wrong plate shuts the player in for ten seconds, after which the lock opens all the
// same.
class Map_MonsterTunnel2 : public Component {
 public:
  enum class Lock { Undecided, Trapped, Solved };
  static constexpr int kGroups = 9;

  static Lock& group(int number) { return locks.at(number - 1); }
  static bool trapRuns() { return std::ranges::count(locks, Lock::Trapped) > 0; }
  static bool enteredFromCanyon() {
    return Game::TagOutDian_ID == "OutDian_Scene_RockCanyon_To_NewGrey_MonsterTunnel2";
  }

  void started() override { locks = {}; }

  void lateFrame() override {
    if (Game::ActionStop) return;
    for (int i = 0; i < kGroups; ++i)
      if (locks[i] == Lock::Trapped && hasPassed(trapTimers[i], 10)) locks[i] = Lock::Solved;
  }

 private:
  static inline std::array<Lock, kGroups> locks{};
  std::array<float, kGroups> trapTimers{};
};
COMPONENT(Map_MonsterTunnel2);

// On the parent of a lock's plates and leaves, so that an area gives the group and the right plate once for all eight.
class TunnelLock : public Component {
 public:
  int ID_Num = 1, Colse_Num = 1;

  void fields(Fields& f) override {
    f("ID_Num", ID_Num);
    f("Colse_Num", Colse_Num);
  }
  void validate(Problems& problems) override {
    problems.require(ID_Num >= 1 && ID_Num <= Map_MonsterTunnel2::kGroups, join("there is no group ", ID_Num));
    problems.require(Colse_Num >= 1 && Colse_Num <= 4, "the right plate Colse_Num is 1 to 4");
  }
};
COMPONENT(TunnelLock);

// A plate or a door leaf of a lock.
class Map_MonsterTunnel2_door : public Component {
 public:
  Ref<TunnelLock> group;
  int Obj_Num = 0;        // 1 to 4 a plate; 5 and 6 the west leaves, 7 and 8 the east ones, upper before lower
  Ref<Animator> door_an;  // of a plate
  std::array<Ref<Animator>, 5> lights;  // of a leaf

  void fields(Fields& f) override {
    f("group", group);
    f("Obj_Num", Obj_Num);
    f("door_an", door_an);
    for (std::size_t i = 0; i < lights.size(); ++i) f(kLightFields[i], lights[i]);
  }
  void validate(Problems& problems) override {
    problems.require(group && Obj_Num >= 1 && Obj_Num <= 8, "needs its group and an Obj_Num of 1 to 8");
    if (isLeaf()) {
      for (std::size_t i = 0; i < lights.size(); ++i)
        requireStates(problems, kLightFields[i], lights[i], {kDoorGreen, kDoorRed});
    } else {
      requireTrigger(problems, object());
      requireStates(problems, "door_an", door_an, {kPlateGreen, kPlateRed});
    }
  }

  void started() override {
    if (!isLeaf()) return;
    behindPlayer = (Obj_Num <= 6) == Map_MonsterTunnel2::enteredFromCanyon();
    object().depth(-0.5f);
    isOpen = behindPlayer;
    slide(isOpen, kAtOnce);
  }

  void contactBegin(const Contact& other) override {
    if (isLeaf() || !CheckOn || !isPlayer(other) || lock() != Lock::Undecided) return;
    if (Obj_Num == group->Colse_Num) {
      lock() = Lock::Solved;
      return;
    }
    lock() = Lock::Trapped;
    UI_fire::Say_error_on = true;
    for (int slot = 1; slot <= 3; ++slot)
      if (const RoleAttributes* companion = statsOf(Game_Team::Apc[slot]); companion && companion->object().isActive())
        UI_fire::Tip("White", companion->Name + "：你会不会的啊？", companion->object().place(), 2);
  }

  void lateFrame() override {
    if (Game::ActionStop) return;
    if (!CheckOn) CheckOn = hasPassed(CheckTimer, 0.5f);
    if (lock() == Lock::Undecided) return;
    const bool solved = lock() == Lock::Solved;
    if (!isLeaf())
      door_an->play(solved ? kPlateGreen : kPlateRed);
    else if (solved || behindPlayer)
      slide(solved, (solved ? 3 : 15) * frameTime());
  }

 private:
  using Lock = Map_MonsterTunnel2::Lock;
  static constexpr const char* kLightFields[] = {"door_an1", "door_an2", "door_an3", "door_an4", "door_an5"};
  static constexpr const char* kDoorGreen = "MonsterTunnel2_door_green";
  static constexpr const char* kDoorRed = "MonsterTunnel2_door_red";
  static constexpr const char* kPlateGreen = "MonsterTunnel2_land_green";
  static constexpr const char* kPlateRed = "MonsterTunnel2_land_red";
  static constexpr float kOpen = 7, kShut = 2.52f, kAtOnce = 100;

  bool isLeaf() const { return Obj_Num >= 5; }
  Lock& lock() const { return Map_MonsterTunnel2::group(group->ID_Num); }

  void slide(bool open, float most) {
    const Vec2 place = object().localPlace();
    const bool upper = Obj_Num % 2 == 1;
    if (std::exchange(isOpen, open) != open && upper)
      sound::playAt(open ? "blast_door" : "Say_closedoor", object().place());
    object().localPlace({place.x, moveToward(place.y, (open ? kOpen : kShut) * (upper ? 1 : -1), most)});
    for (const Ref<Animator>& light : lights) light->play(open ? kDoorGreen : kDoorRed);
  }

  bool behindPlayer = false;  // of the pair on the side he came from
  bool isOpen = false;        // or on its way there
  bool CheckOn = false;       // the plate is armed
  float CheckTimer = 0;
};
COMPONENT(Map_MonsterTunnel2_door);

// A gun on a rail in the wall. It creeps after the player from the end where he came in, and fires while a trap runs.
class Map_MonsterTunnel2_paotai : public Component {
 public:
  Ref<Object> Paotai_rot, Hitdian, Bullet_obj;
  Ref<Animator> fire_an;

  void fields(Fields& f) override {
    f("Paotai_rot", Paotai_rot);
    f("fire_an", fire_an);
    f("Hitdian", Hitdian);
    f("Bullet_obj", Bullet_obj);
  }
  void validate(Problems& problems) override {
    problems.require(Paotai_rot && Hitdian, "needs the head Paotai_rot and the muzzle Hitdian");
    problems.require(Bullet_obj && Bullet_obj->find<Hit_Obj>() && Bullet_obj->find<Bullet_Fly>(),
                     "Bullet_obj must be a straight shot");
    requireStates(problems, "fire_an", fire_an, {"fire"});
  }

  void started() override {
    object().place({Map_MonsterTunnel2::enteredFromCanyon() ? -kRailEnd : kRailEnd, object().place().y});
    Bullet_obj = ownTemplate(*Bullet_obj, *this);
    Bullet_obj->get<Hit_Obj>().Input(&object(), Side::All, nullptr, /*isFixed=*/false, 100, 30, /*superCrit=*/false,
                                     /*toSky=*/false, /*penetrate=*/true, 0);
    Bullet_obj->get<Bullet_Fly>().Input(Side::All, /*toSky=*/false, /*penetrate=*/true, 1, 15, 12, /*boomByHit=*/true);
  }

  void lateFrame() override {
    if (Game::ActionStop) return;
    const Vec2 place = object().place();
    Paotai_rot_z = heading(place, Game::Player_Pos, Paotai_rot_z);
    Paotai_rot->angle(turnToward(Paotai_rot->angle(), Paotai_rot_z, 80 * frameTime()));
    object().place({clamp(moveToward(place.x, Game::Player_Pos.x, frameTime()), -kRailEnd, kRailEnd), place.y});
    if (!Map_MonsterTunnel2::trapRuns() || !hasPassed(timer, 0.3f)) return;
    spawnAt(Bullet_obj, *Hitdian);
    fire_an->restart("fire");
  }

 private:
  static constexpr float kRailEnd = 57;
  float Paotai_rot_z = 0;
  float timer = 0;  // s toward the next shot
};
COMPONENT(Map_MonsterTunnel2_paotai);

// The ramp asks no riddle; it only forgets the last one.
class Map_MonsterTunnel3 : public Component {
 public:
  static inline bool Open = false, Error = false;
  static inline std::string Answer;

  void started() override {
    Open = Error = false;
    Answer.clear();
  }
};
COMPONENT(Map_MonsterTunnel3);

}  // namespace
