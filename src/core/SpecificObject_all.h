#pragma once

#include "engine/engine.h"

// Puts the tombstone where the player once left the coffin, whenever that area is the current one.
class SpecificObject_all : public Component {
 public:
  static inline bool ReTurn = false;  // request: place it again

  Ref<Object> FeederTask_00009_1, FeederTask_00009_2, FeederTask_00009_3;  // templates, by how the story went on

  void fields(Fields& f) override;
  void started() override;
  void lateFrame() override;

 private:
  void placeTombstone();
  void removeTombstone();

  Ref<Object> NowScene_obj;
  Ref<Object> FeederTask_00009_obj;  // the stone standing here
};
