#pragma once
#include "engine/object.h"

// Utatok, a town that travels through the desert under its own storm. The ship carries one of these, and so does each
// of its decks where the story plays.
class Map_Utatok : public Component {
 public:
  static inline bool Use_on = false;    // the card calls the town
  static inline bool Link_on = false;   // it has answered
  static inline bool Apc_Show = false;  // a conversation wants the leader and her guards to stand by

  void started() override { Apc_Show = false; }
  void destroyed() override { Link_on = false; }
};
