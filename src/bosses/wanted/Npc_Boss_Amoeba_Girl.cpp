#include "dialogue/Vocabulary.h"

namespace {

// The girl who cries for help in the mine. So far there is only what her conversation tells her.
struct Npc_Boss_Amoeba_Girl {
  static inline bool On = false;  // she has dropped her mask
};

const script::Flags flags{{"Amoeba_Girl_On", &Npc_Boss_Amoeba_Girl::On}};

}  // namespace
