#pragma once

#include <string>

#include "engine/engine.h"

// A gate: the way to another area, a town's entrance, a closed exit, or a place to stand in until the journey begins.
class PlayerInTown : public Component {
 public:
  std::string TagScene_ID, TagOutDian_ID;    // where it leads
  Ref<Object> TagScene_Obj, TagOutDian_Obj;  // or objects named like that
  int TownOrScene = 1;                       // a Destination
  int TrainStation_ID = 0, Transfer_ID = 0;  // the town's
  int User_Num = 0;                          // a Passage
  int inSize = 0;                            // the largest body admitted; 0 any
  bool No_ByIsFire = false;                  // refuses during a fight
  bool IsNeedWait = false;                   // the player must stay NeedTimer seconds
  float NeedTimer = 10;
  Ref<Object> Effect;  // template shown when the wait is over
  bool ShowTip = true;
  bool IsCircular = false;  // a round marker on the map, else one as long as the gate
  Ref<Object> Tip_obj;      // that marker
  bool IsClose = false;
  std::string IsClose_Tip;      // why it is closed
  std::string IsClose_FootTip;  // and what the hunter on foot is told, if that is something else

  void ErrorTip();                         // tells why this body may not pass
  bool reaches(const Object& tank) const;  // so that whoever got out of it would be taken through
  void GetTown(const std::string& TownName);

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void started() override;
  void step() override { stayCounted = false; }
  void lateFrame() override;
  void contactBegin(const Contact& other) override;
  void contactStay(const Contact& other) override;
  void destroyed() override;

 private:
  bool wantsOut() const;
  void open();
  void makeMarker();
  bool turnsEverybodyAway();
  bool admitsBody() const;
  bool bodyTooLarge() const;
  void leave();
  void enterTown();

  bool On = false;  // asleep: just made, or just entered
  float On_timer = 0;
  int lastBody = -1;         // the one that it has let through or refused last
  bool isKnockedAt = false;  // the player turned back at once, or got out as he was told: it opens when it wakes
  bool isShovedIn = false;   // a fight or his own gun has pushed him in: he stays until he steers outward
  Vec2 wayIn;                // from where he touched it
  float timer = 0;           // s stood inside
  bool stayCounted = false;  // in this step already
  bool TS_on = false;        // the wait is over, the journey begins in a second
  float TS_wait_timer = 0;
};
