#pragma once
#include <vector>

#include "engine/engine.h"

// A beam. Every frame it finds what stops it and stretches its picture and its collider that far. Its weight decides
// what that is: it cuts through smaller units and lighter beams, and the heaviest pass even walls.
class Bullet_Laser : public Component {
 public:
  Ref<Object> User_obj;  // the shooter, who never stops it
  int BodySize = 0;      // its weight, 1 to 5
  bool Penetrate = false;
  bool ToSky = false;
  float Range = 0;  // 0 stands for 100
  int maxDist = 100;
  float Distance = 0;     // its length now
  Vec2 Hit_Pos;           // where it ends on something; (0, 0) when it ends on nothing
  bool IsFiring = false;  // it has been measured

  bool IsStart = true;        // it comes from a muzzle, not from a reflector
  Ref<Object> Child_obj;      // template of the beam that a reflector throws back
  Ref<Object> Child_obj_Tag;  // that beam

  Ref<Object> Effect_obj;  // the lines that draw it
  std::vector<Ref<Object>> Other_Effect_obj;
  std::vector<Ref<Object>> Effect_StartObj;  // the glow at the muzzle
  float ShowByDistance = 0;                  // goes out when the beam is no longer than this
  int Color = 0;                             // of its sparks: 1 red, 2 yellow, 3 green, 4 black, 5 purple, else blue
  Ref<Object> Effect_EndObj;                 // template of a spark; none: by Color
  Ref<Object> Effect_EndObj_Fire;            // the burning spot at its end

  void Input(Ref<Object> user, int weight, bool penetrate);
  // Sparks and flames where it ends.
  void Instantiate_Effect_EndObj();

  void fields(Fields& f) override;
  void started() override;
  void frame() override;
  void disabled() override;

 private:
  float Effect_EndObj_cd = 0;
  float Intercept_CD = 0;  // s since it last wore down a shot

  void measure();
  bool isOthers(Ref<Object> owner) const;
  bool isStoppedBy(const Object& obstacle) const;
  bool wearsDown(Object& shot);
  void reflect(Vec2 normal);
  void spawnReflection();
  void stretch();
  void showMuzzleGlow(bool shown);
};
