#include "menus/UI_2Jqv_TeamEmail.h"

#include "core/Game.h"
#include "engine/ui/ui.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "party/Game_Team.h"
#include "party/Game_TeamEmail.h"

COMPONENT(UI_2Jqv_TeamEmail);

namespace {

std::string& chosen = Game_TeamEmail::TagName;

constexpr auto isContact = Game_TeamEmail::isContact;
bool isBlocked() { return plain().getInt("TeamEmail_Open") == 1; }

class UI_2Jqv_TeamEmail_button : public Component {
 public:
  enum Role { kContact, kSend, kBlock, kDelete };
  int Num = kContact;
  std::string TagName;  // a contact's id
  Ref<ui::TextInput> Input_obj;

  void fields(Fields& f) override {
    f("Num", Num);
    f("Input_obj", Input_obj);
  }

  void started() override {
    if (Input_obj) Input_obj->onSubmit = [this] { pressed(); };
  }

  void lateFrame() override {
    auto& button = object().get<ui::Button>();
    if (Num == kContact) button.pictures = {TagName == chosen ? "UI_TeamEmail_on" : "UI_TeamEmail_off"};
    if (Num == kSend) button.usable = !chosen.empty() && !Input_obj->text.empty();
    if (Num == kBlock) button.icon = isBlocked() ? "qv_TabButton_off" : "qv_TabButton_on";
    if (Num == kDelete) button.usable = isContact(chosen);
  }

  void pressed() override {
    if (Num == kContact) chosen = TagName;
    if (Num == kSend) send(std::exchange(Input_obj->text, ""));
    if (Num == kBlock) switchBlock();
    if (Num == kDelete) plain().setInt("Email_" + chosen, 0);
    UI_2Jqv_TeamEmail::ReTurn_Button = UI_2Jqv_TeamEmail::ReTurn_Tip = true;
    Game::Game_AllReTurn();
  }

 private:
  static void switchBlock() {
    plain().setInt("TeamEmail_Open", !isBlocked());
    UI_All::Tip(isBlocked() ? UI_All::Color_Red + "已屏蔽邮箱系统" : UI_All::Color_Green + "已开启邮箱系统");
  }

  static const char* obstacleTo(const std::string& message) {
    if (chosen.empty()) return "未选择发送对象";
    if (message.empty()) return "缺少信息";
    if (isBlocked()) return "未开启邮箱系统";
    return isContact(chosen) ? nullptr : "无法发送邮件";
  }

  static void send(const std::string& message) {
    const char* obstacle = obstacleTo(message);
    if (!obstacle) return Game_TeamEmail::SendMessage(chosen, Game_TeamEmail::kSent, message);
    UI_All::Tip(obstacle);
    UI_fire::Say_error_on = true;
  }
};
COMPONENT(UI_2Jqv_TeamEmail_button);

}  // namespace

void UI_2Jqv_TeamEmail::fields(Fields& f) {
  f("TagName_Button_obj", TagName_Button_obj);
  f("Label_Tip_obj", Label_Tip_obj);
}

void UI_2Jqv_TeamEmail::lateFrame() {
  if (std::exchange(ReTurn_Button, false)) listContacts();
  if (std::exchange(ReTurn_Tip, false)) showMessages();
}

void UI_2Jqv_TeamEmail::listContacts() {
  std::vector<int> contacts;
  for (int entry = 0; entry < Game_Team::ListMax; ++entry)
    if (isContact(Game_Team::Team_ApcID[entry])) contacts.push_back(entry);

  const std::vector<Object*> rows = ui::rows(ui::part(object(), "Contacts"), *TagName_Button_obj, contacts.size());
  for (std::size_t i = 0; i < rows.size(); ++i) {
    rows[i]->get<UI_2Jqv_TeamEmail_button>().TagName = Game_Team::Team_ApcID[contacts[i]];
    auto& button = rows[i]->get<ui::Button>();
    button.text = Game_Team::Team_ApcName[contacts[i]];
    button.icon = ui::artOr(Game_Team::Team_ApcIconName[contacts[i]], "Npc_0");
  }
  ui::show(object(), "NoContacts", contacts.empty());

  if (!chosen.empty() || contacts.empty()) return;
  chosen = Game_Team::Team_ApcID[contacts.front()];
  Game::Game_AllReTurn();
}

// What came in stands on the left, what the player wrote on the right, and the times between them.
void UI_2Jqv_TeamEmail::showMessages() {
  std::vector<std::pair<std::string, Align>> lines;
  for (std::size_t i = 0; i < Game_TeamEmail::List_Tip.size(); ++i) {
    const std::string &message = Game_TeamEmail::List_Tip[i], &time = Game_TeamEmail::List_timeTip[i];
    if (!message.empty() && Game_TeamEmail::SendOrGet[i] != 0)
      lines.emplace_back(UI_All::Color_Grey + text::literal(message), Align::Left);
    else if (!message.empty())
      lines.emplace_back(UI_All::Color_Blue + text::literal(message), Align::Right);
    if (!time.empty()) lines.emplace_back(UI_All::Color_Grey + text::literal(time), Align::Centre);
  }

  Object& table = ui::part(object(), "Table_obj");
  const std::vector<Object*> rows = ui::rows(table, *Label_Tip_obj, lines.size());
  for (std::size_t i = 0; i < rows.size(); ++i) {
    auto& label = rows[i]->get<ui::Label>();
    std::tie(label.text, label.align) = lines[i];
    label.font = label.align == Align::Centre ? 18 : 22;
  }
  table.get<ui::ScrollView>().toTop();  // where the newest stands
  ui::show(object(), "NoMessages", lines.empty());
}
