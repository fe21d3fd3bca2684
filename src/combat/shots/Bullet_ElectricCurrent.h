#pragma once
#include <array>
#include <string>

#include "combat/hit/MetList.h"
#include "engine/engine.h"

// Chain lightning: it strikes where it starts, then leaps from unit to unit for a second.
class Bullet_ElectricCurrent : public Component {
 public:
  std::string Tag_tagName;  // the tag of its victims: "Apc" (the player too) or "Npc"
  bool ToSky = false;
  int NearValue = 0;   // how far it leaps
  int TagObj_Max = 1;  // how often
  int TagObj_Hit = 0;
  int Atk_Value = 0;
  Ref<Object> Hit_obj;  // template of one strike

  void Input(const std::string& victims, int reach, int leaps, int attack, bool toSky);

  void fields(Fields& f) override;
  void started() override;
  void lateFrame() override;

 private:
  std::array<Ref<Object>, 3> Tag_obj;  // its last three stations, the oldest first
  std::array<Vec2, 3> stations;        // where they were last seen
  float toNext_timer = 0;
  float Material_Tag_V2_x = 0;  // how far the picture has run along the line
  MetList TagValue;

  bool isInReach(Object& unit) const;
  void leap();
  void leapTo(Object& unit);
  void strike(const Object& where);
  void draw();
};
