#pragma once

#include "engine/engine.h"

// Something that the player walks up to and uses. While he stands in its trigger it offers itself to the use button,
// which then acts like a press on it.
class UseTarget : public Component {
 public:
  bool IsStay_on = false;  // the player is within reach

  void ClearTip();  // removes the use marker

  void contactBegin(const Contact& contact) override { contactStay(contact); }
  void contactStay(const Contact& contact) override;
  void contactEnd(const Contact& contact) override;
  void disabled() override;

 protected:
  static bool playerIsVehicle();

  virtual bool isForVehicles() const { return true; }
  virtual bool needsFacing() const { return true; }  // by a man on foot
  virtual bool isFaced() const;                      // by such a man
  virtual void use();                                // the use button was pressed for it
  void offerUse();                                   // once a frame, while the world runs
  void turnToEachOther();

 private:
  bool isTarget() const;
  bool isUsable() const;
  void showMarker(bool shown);

  Ref<Object> visitor;  // the body that came within reach
  Ref<Object> Tip_Use_obj;
};
