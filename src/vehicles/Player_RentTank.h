#pragma once

#include "vehicles/FittedVehicle.h"

// A vehicle or a mount of the rental service. There is one at most, and it removes itself when the rental is over.
// Without health a machine counts down and explodes, and a mount throws its rider off and runs away.
class Player_RentTank : public FittedVehicle {
 public:
  static inline bool ReTurn = true;  // asks for its stats to be rebuilt

  float UseExp_timer = 0;  // seconds driven, in all rentals
  bool IsMultileggedMecha = false, IsOrganism = false;
  bool End = false;  // its loss has been played out

  // Ends the rental. A driver is put on foot.
  static void clearRental();

  void ColseOther() override;

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void started() override;
  void lateFrame() override;

 private:
  // Features of the engine.
  float SpeedStart = 1, SpeedMax = 1;
  float MoveSpeed_min = 0;
  bool MoveSpeed_StartAcceleration_on = false;

  Ref<Object> Effect_slow;
  Ref<Animator> Ride_An_obj;                               // of a mount: Wait, Run, Back, Dead
  Ref<Object> Organism_Out_obj;                            // template: the mount as it runs away
  Ref<Object> Rider_human_ride_Obj, Rider_human_ride_Pos;  // template of the rider, and his seat
  Ref<Object> Rider_human_ride_TagObj;

  float timer = 0;
  float Dead_timer = 0;
  int Dead_tip = 0;  // the number last called

  bool isRented() const;
  void tuneParts() override;
  void park() override;
  void useDevice() override;
  void setView() override;
  void showEngine(bool running) override;
  void showRider();
  void countDrivingTime();
  void updateSpeeds();
  void die();
  void runAway();
  void countDown();
};
