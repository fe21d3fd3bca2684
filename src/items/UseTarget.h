#pragma once

#include "engine/engine.h"

// The use button acts on one thing. Whatever the player has reached offers itself for it, once a frame, and wears the
// hint while it is the one. Yes: the button has been pressed for it.
bool offersUse(Object& thing, Ref<Object>& hint, bool inReach);
void withdrawUse(const Object& thing, Ref<Object>& hint);  // it has gone, or has nothing more to offer
void pressUseSign();                                       // the player, who may stand under it, has been clicked
void turnToEachOther(Object& thing);                       // it and the player, as far as they can

bool playerIsVehicle();

// Something that the player walks up to and uses. While he stands in its trigger it offers itself to the use button,
// which then acts like a press on it.
class UseTarget : public Component {
 public:
  bool IsStay_on = false;  // the player is within reach

  void ClearTip() { withdrawUse(object(), Tip_Use_obj); }

  void contactBegin(const Contact& contact) override { contactStay(contact); }
  void contactStay(const Contact& contact) override;
  void contactEnd(const Contact& contact) override;
  void disabled() override { ClearTip(); }

 protected:
  virtual bool isForVehicles() const { return true; }
  virtual bool needsFacing() const { return true; }  // by a man on foot
  virtual bool isFaced() const;                      // by such a man
  virtual void use();                                // the use button was pressed for it
  void offerUse();                                   // once a frame, while the world runs

 private:
  bool isInReach() const;

  Ref<Object> visitor;  // the body that came within reach
  Ref<Object> Tip_Use_obj;
};
