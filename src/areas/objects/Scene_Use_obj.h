#pragma once

#include "items/UseTarget.h"

// A switch: every use turns it over. Whatever it works reads `on`, and may clear it.
class Scene_Use_obj : public UseTarget {
 public:
  bool on = false;

  void fields(Fields& f) override { f("on", on); }
  void validate(Problems& problems) override;
  void frame() override;

 protected:
  bool isFaced() const override;
  void use() override;
};
