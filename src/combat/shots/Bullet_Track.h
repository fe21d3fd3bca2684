#pragma once
#include <string>

#include "combat/hit/MetList.h"
#include "engine/engine.h"

class Buff_EarthquakeUp;
class Hit_Obj;

// A homing missile. It steers for its target at a limited rate, may swerve, arc over the field or scatter with its
// volley, and explodes on a hit, at its target point or when its time is up.
class Bullet_Track : public Component {
 public:
  Ref<Object> Tag_obj;       // the target
  Vec2 Tag_v3;               // the point it steers for; (0, 0) is none, and it keeps its heading
  std::string Tag_UserType;  // the shooter's Side
  bool ToSky = false;
  bool Penetrate = false;
  bool IsIntercept = false;  // it hunts another missile, and goes off at any shot of the enemy
  int Bullet_Hp = 10;        // its strength against other shots

  // Speed and life.
  float speed_Start = 0;  // for the first twentieth of a second
  float Speed = 0;
  float Wait_Timer = 0;      // s it hangs still before it starts
  bool WaitStop_on = false;  // after 0.4 s it halts for half a second
  float Dead_timer = 0;      // s of life
  float timer = 0;           // s lived
  float Dead_Range = 0;      // 0: any distance

  // Steering.
  float RotSpeed = 0;      // degrees a second
  bool RotUp_on = true;    // it turns ever tighter
  bool Track_on = false;   // the point follows the target
  float Track_timer = 0;   // for so many seconds; 0: to the end
  bool Rot_on = false;     // it swerves from side to side
  int Rot_temp = 0;        // next to the left (0) or to the right (1)
  float Rot_CD = 0;        // s between swerves
  bool Volley_on = false;  // it aims beside the target
  int Volley_pos_max = 0;  // by up to so many thousandths of a unit; 0 stands for 4000

  // A lob: it climbs at some distance from the launch and dives near the target.
  bool IsStateToThrow = false;
  float IsStateToThrow_ToStartRange = 0;
  float IsStateToThrow_UpSpeed = 0;
  float IsStateToThrow_ToTagRange = 0;
  float IsStateToThrow_DownSpeed = 0;
  Ref<Object> IsStateToThrow_DownEffect;

  // Its end.
  bool Hit_on = false;
  Ref<Object> Effect_baozha;
  Ref<Object> icon;                   // the child that shows the missile
  Ref<Object> Track_AddOtherHit_obj;  // flak that bursts around the impact
  int Track_AddOtherHit_value = 0;    // so many times

  // No target keeps the last one, a strength below 10 keeps the template's, a turn rate of 0 stands for 500.
  void Input(Ref<Object> target, const std::string& side, bool toSky, bool penetrate, int strength, float launchSpeed,
             float speed, float turnRate, bool tracks, bool swerves, int firstSwerve, float swervePeriod, bool volley,
             float wait, float life);
  // Turns it away, slow and reeling. It stays on its side.
  void Reflex();

  void fields(Fields& f) override;
  void started() override;
  void lateFrame() override;
  void contactBegin(const Contact& contact) override;
  void contactStay(const Contact& contact) override;

 private:
  static constexpr float kAtPoint = 0.1f;  // this near, it has reached its point

  Vec2 Start_Pos;
  Vec2 Volley_pos;  // its own offset from the target
  float FlySpeed = 0;
  float speed_tab_timer = 0;
  float WaitStop_Timer = 0;
  float WaitStoping_Timer = 0;
  float rot_z = 0;  // the heading it turns to
  float Rot_timer = 0;
  bool Track_timer_on = false;
  bool IsToPosMin = false;  // it has come close to the point
  bool ToSky_Effect = false;
  bool IsStateToThrow_ToUp = false;
  bool IsStateToThrow_ToDown = false;
  bool on = false;  // it has exploded
  float Track_AddOtherHit_cd = 0;
  MetList TagValue;  // shots it has met

  bool hasPoint() const;
  float distanceToPoint() const;
  void track();
  void fly();
  void chooseHeading();
  void chooseSpeed();
  void lob();
  void climb();
  Buff_EarthquakeUp& takeOff(float peak);
  void armFlak(const Hit_Obj& carrier);
  void turn();
  void age();
  void explode();
  void burstFlak();
  bool canMeet(const Object& other) const;
  void duel(Object& other);
};
