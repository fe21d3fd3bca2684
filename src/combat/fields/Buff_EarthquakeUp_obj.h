#pragma once
#include <string>

#include "engine/engine.h"

// A quake, a stomp or an eruption: it throws whatever stands in it into the air.
class Buff_EarthquakeUp_obj : public Component {
 public:
  std::string Name;      // its Side; without one it throws everybody
  Ref<Object> User_obj;  // never thrown
  float rateMax = 0;     // these six go to Buff_EarthquakeUp
  float timerMax = 0;
  float massValue = 0;
  bool V3_lock_on = false;
  bool Rot_lock_on = true;
  bool IsStartMax = false;
  bool IsFixed = false;  // it throws again every Fixed_TimerMax seconds
  float Fixed_TimerMax = 0;
  float Fixed_Timer = 0;

  void fields(Fields& f) override;
  void started() override;
  void step() override;
  void contactBegin(const Contact& contact) override;
  void contactStay(const Contact& contact) override;

 private:
  void throwUp(Object& target);
};
