#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/engine.h"

// The hunter's mailbox: who is a contact, and the last messages to and from each, all in the plain store.
class Game_TeamEmail : public Component {
 public:
  static constexpr int kSent = 0, kReceived = 1;  // the directions of a message

  static inline bool ReTurn = true;   // request: reload the open contact's messages
  static inline std::string TagName;  // roster id of the contact open in the mailbox

  // That contact's last messages, the newest first; an empty one is none.
  static inline std::array<std::string, 10> List_Tip, List_timeTip;
  static inline std::array<int, 10> SendOrGet{};

  // Adds a message to a contact's history. One that is received is announced.
  static void SendMessage(const std::string& SendTagName, int SendOrGet, const std::string& Message);
  // Makes this roster id a contact, who introduces himself. Nothing happens to one who is a contact already.
  static void GetEmail(const std::string& Name);
  // A notice from somebody who need not be a contact yet.
  static void post(const std::string& sender, const std::string& message);
  static bool isContact(const std::string& id);

  // Game_TeamEmail_Reactions.cpp: what one contact does when it is his turn.
  static bool Answer(const std::string& id);    // no when he cannot answer at all
  static void AutoSay(const std::string& id);   // the fonder he is, the likelier he writes unasked
  static void ComeTeam(const std::string& id);  // he keeps his promise to come, puts it off or takes it back

  void created() override;
  void lateFrame() override;

 private:
  static void loadOpenContact();
  // What the player has written since the contact last did, the newest first.
  static std::vector<std::string> unanswered(const std::string& id);
  void letContactsReact();

  float Answer_ReTurn = 0, AutoSay_ReTurn = 0, ComeTeam_ReTurn = 0;  // s towards the next turn of each
};
