#pragma once

#include <array>
#include <string>

#include "engine/engine.h"

// The hunter's mailbox. It has no contacts yet, so there is nobody to write to.
class Game_TeamEmail : public Component {
 public:
  static inline bool ReTurn = true;   // request: reload the open contact's messages
  static inline std::string TagName;  // roster id of the contact open in the mailbox

  // That contact's last messages; an empty one is none.
  static inline std::array<std::string, 10> List_Tip, List_timeTip;
  static inline std::array<int, 10> SendOrGet{};  // 1 received, 0 written by the player

  static void SendMessage(const std::string& /*SendTagName*/, int /*SendOrGet*/, const std::string& /*Message*/) {}
};
