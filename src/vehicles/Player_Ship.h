#pragma once

#include "vehicles/FittedVehicle.h"

struct Berth;

// A ship: number 1 is the party's own, number 2 the rented one. Its body exists only in the area where it lies; all
// that lasts of it stands in the store.
class Player_Ship : public FittedVehicle {
 public:
  enum Bridge { kRaised, kGoingDown, kComingUp };

  bool ReTurn = false;   // asks for its stats to be rebuilt
  bool Have = false;     // the player may start it
  bool CanShow = false;  // it is in the world at all
  int RentShipID = 0;    // the rented model
  bool Have_InRoom = false;
  int InSide_HumanMax = 1;  // people it carries
  int InSide_TankSize = 0;  // largest vehicle its hold takes; 0 without a hold
  Bridge Bridge_state = kRaised;
  bool Wait = false;       // it lies still with the gangway down
  Vec2 OutPos;             // where the party would land; zero for nowhere
  Ref<Object> OutPos_obj;  // and the way a vehicle would face there
  float Use_timer = 0;     // seconds at the helm
  float NauticalMileValue = 0;

  // The berth that it was built for.
  std::string StartMap, StartMapName;
  Vec2 StartPos;
  float StartRot = 0, StartCoordinates_X = 0, StartCoordinates_Y = 0;

  Player_Ship();

  // Makes that berth its home.
  void SetStartPos() const;
  // In the store, puts it back in that berth; with IsAll, as good as new.
  void ReStartPos(bool IsAll);
  // Takes over the own ship once its key is in the bag.
  void GetHave();
  void Check() override;

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void started() override;
  void lateFrame() override;

 private:
  std::string key(std::string_view property) const { return join("Ship", ID, '_', property); }
  bool isRented() const;
  Berth factoryBerth() const;
  void CheckHave();
  void readPapers();
  void resetIfDue();

  void workGangway();
  void lowerGangway();
  void refresh();
  void park() override;
  void sailOff();
  void keepLog();
  void setSpeeds();
  void sink();

  void mend() override;
  void AutoRepair();
  void setView() override;
  void showEngine(bool running) override;
  bool isMoored() const override { return Wait; }

  Ref<Animator> Bridge_an;        // with the states "On" and "Off", which show and hide the gangway
  Ref<Object> Player_an_obj;      // the helmsman
  Ref<Object> Effect_track_qian;  // the bow wave
  bool Tip_on = false;            // the HUD points at it
  bool AutoBack_on = false;       // it has been sent home
  float AutoBack_wait = 0;        // s until it is gone, for a player who watches
  float timer = 0, SavePos_timer = 0;
  Vec2 Now_Pos;  // where its way was last counted
};

// The end of a ship's gangway, which exists while that is down. Under a parked ship it takes the party aboard; under a
// driven one it feels the ground for a second, and then offers it as a landing or refuses.
class Player_Ship_Pos : public Component {
 public:
  // A probe lies where the party would stand, and minds only scenery. The planks take whoever walks on up to the hull.
  enum Role { kGangway, kProbe, kPlanks };

  Ref<Object> Ship_obj;
  bool IsCanRideUse = true;

  void FalseUse();

  void fields(Fields& f) override;
  void enabled() override { reset(true); }
  void disabled() override { reset(false); }
  void frame() override;
  void contactStay(const Contact& contact) override;
  void contactEnd(const Contact& contact) override;

 private:
  Player_Ship& ship() const { return Ship_obj->get<Player_Ship>(); }
  void reset(bool down);
  void showOffer();
  void judgeLanding();

  Role Num = kGangway;
  Ref<Player_Ship_Pos> TagObj;  // the gangway that a probe or the planks serve
  Ref<Object> Tip_CanIn_obj, Tip_Arrow_obj;
  bool Check = true;  // it still feels the ground
  float timer = 0;
  bool IsStay_on = false;  // the player's body touches it
};
