#include "party/Game_TeamEmail.h"

#include "core/Game.h"
#include "hud/UI_fire.h"
#include "menus/UI_2Jqv.h"
#include "menus/UI_2Jqv_TeamEmail.h"
#include "menus/counters/UI_2Jqv_Hotel.h"
#include "party/Game_Team.h"

COMPONENT(Game_TeamEmail);

namespace {

constexpr int kOldest = 10;         // one more is kept than the mailbox shows
constexpr int kLongestShown = 120;  // characters; an imported save may hold anything

struct Letter {
  std::string text, time;
  int direction = Game_TeamEmail::kSent;

  static Letter stored(const std::string& contact, int index) {
    return {plain().getText(key(contact, "Message", index)), plain().getText(key(contact, "MessageTime", index)),
            plain().getInt(key(contact, "SendOrGet", index))};
  }

  void store(const std::string& contact, int index) const {
    plain().setText(key(contact, "Message", index), text);
    plain().setText(key(contact, "MessageTime", index), time);
    plain().setInt(key(contact, "SendOrGet", index), direction);
  }

  static std::string key(const std::string& contact, const char* property, int index) {
    return join("Email_", contact, "_", property, "_", index);
  }
};

std::string timeStamp() {
  return join("----------", padded(Game::Game_date_month, 2), "月", padded(Game::Game_date_day, 2), "日  ",
              padded(Game::Game_date_hour, 2), "：", padded(Game::Game_date_minute, 2), "----------");
}

}  // namespace

bool Game_TeamEmail::isContact(const std::string& id) { return !id.empty() && plain().getInt("Email_" + id) == 1; }

void Game_TeamEmail::SendMessage(const std::string& SendTagName, int SendOrGet, const std::string& Message) {
  if (SendTagName.empty() || Message.empty()) return;
  for (int index = kOldest; index > 0; --index) Letter::stored(SendTagName, index - 1).store(SendTagName, index);
  Letter{Message, timeStamp(), SendOrGet}.store(SendTagName, 0);
  ReTurn = true;
  if (SendOrGet != kReceived) return;
  plain().setInt("Email_GetNew", 1);
  Game::note("收到邮件");
}

void Game_TeamEmail::GetEmail(const std::string& Name) {
  if (Name.empty() || plain().getInt("Email_" + Name) != 0) return;
  plain().setInt("Email_" + Name, 1);
  SendMessage(Name, kReceived, "添加通讯");
  const int row = Game_Team::rowOf(Name);
  if (row < 0) return;
  Game_Team::IsKnow(row);  // first, or he would have no name to give
  SendMessage(Name, kReceived, "我是" + Game_Team::Team_ApcName[row]);
}

void Game_TeamEmail::post(const std::string& sender, const std::string& message) {
  GetEmail(sender);
  SendMessage(sender, kReceived, message);
}

void Game_TeamEmail::lateFrame() {
  if (UI_fire::UI_open && UI_2Jqv::shows(UI_2Jqv::kMail) && std::exchange(ReTurn, false)) loadOpenContact();

  const bool inReach = (Game::User_Num == kOwnTank || Game::User_Num == kHunter) && !UI_2Jqv_Hotel::Sleeping;
  if (inReach && plain().getInt("TeamEmail_Open") == 0) letContactsReact();
}

std::vector<std::string> Game_TeamEmail::unanswered(const std::string& id) {
  constexpr int kMostRead = 9;
  std::vector<std::string> messages;
  for (int index = 0; index < kMostRead; ++index) {
    const Letter letter = Letter::stored(id, index);
    if (letter.direction == kReceived) break;
    if (!letter.text.empty()) messages.push_back(letter.text);
  }
  return messages;
}

void Game_TeamEmail::loadOpenContact() {
  if (!isContact(TagName)) TagName.clear();
  for (int index = 0; index < std::ssize(List_Tip); ++index) {
    const Letter letter = TagName.empty() ? Letter{} : Letter::stored(TagName, index);
    List_Tip[index] = firstCharacters(letter.text, kLongestShown);
    List_timeTip[index] = firstCharacters(letter.time, kLongestShown);
    SendOrGet[index] = letter.direction;
  }
  UI_2Jqv_TeamEmail::ReTurn_Tip = true;
}
