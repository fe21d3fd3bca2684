#pragma once
#include <string>

#include "engine/engine.h"

// An arrow. It sticks in what it hits and slows the living; when enough of one kind stick in a unit, they all explode.
class Bullet_Arrow : public Component {
 public:
  Ref<Object> User_obj;  // the shooter
  std::string Name;      // its kind
  float Speed = 10;
  float Range = 20;
  bool ToSky = false;
  int TagValue_Max = 0;             // so many explode
  Ref<Object> Baozha_obj;           // template of that explosion
  Ref<Object> Get_effect_obj;       // template shown when it sticks
  Ref<Object> DestroyByGetTag_obj;  // a part that it loses then
  Ref<Object> Tag_obj;              // what it sticks in
  bool CanGet_on = true;            // it can still stick
  bool Hit_on = false;              // a shield has knocked it down

  void Input(Ref<Object> user, const std::string& kind, bool toSky, float range);

  void fields(Fields& f) override;
  void started() override;
  void step() override;
  void lateFrame() override;
  void contactBegin(const Contact& contact) override;
  void contactStay(const Contact& contact) override;

 private:
  Vec2 Start_pos;
  Vec2 v3;                 // its place on the target
  float timer = 0;         // s since it last slowed the target
  float DestroyTimer = 0;  // its age

  void stickIn(Object& target);
  void slowTarget();
  void explode();
};
