#pragma once
// What follows a unit across the screen, for as long as the unit lives.

#include "engine/engine.h"
#include "engine/ui/ui.h"

class RoleAttributes;

// A name and a health bar over a unit, for the sides that the settings ask for.
class UI_Tip_TagHp_obj : public Component {
 public:
  Ref<Object> TagObj;
  Ref<ui::Label> label_name;
  Ref<ui::Bar> Hp_bar;

  void fields(Fields& f) override;
  void lateFrame() override;

 private:
  void refresh(const RoleAttributes& stats, bool shown);
  float timer = 1;  // s since the last refresh
};

// For an ally who stays where he is put, or keeps to another: the screen's edge does not point to him.
class NoEdgeMark : public Component {};

// Sits at the edge of the screen, and points to something that is out of sight.
class UI_Tip_TagPos_obj : public Component {
 public:
  Ref<Object> TagObj;
  std::string Tip;  // empty: the unit's name
  bool IsShowDistance = true;
  float DistanceMax = 999;
  bool NoDestroy = false;  // it outlives its target
  Ref<ui::Label> label_name;
  Ref<Object> arrow;

  void fields(Fields& f) override;
  void lateFrame() override;

 private:
  Rect textBox() const;  // on the logical screen
  float liftClearOfOthers() const;
  bool isLive(const RoleAttributes& stats) const;
  void refresh(const RoleAttributes& stats);
  float timer = 1;
  float ToPlayer = 0;  // how far the target is from the middle of the view
};
