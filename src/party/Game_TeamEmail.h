#pragma once

#include <string>

#include "engine/engine.h"

// The hunter's mailbox. It has no contacts yet, so there is nobody to write to.
class Game_TeamEmail : public Component {
 public:
  static inline bool ReTurn = true;   // request: reload the open contact's messages
  static inline std::string TagName;  // roster id of the contact open in the mailbox

  static void SendMessage(const std::string& /*SendTagName*/, int /*SendOrGet*/, const std::string& /*Message*/) {}
};
