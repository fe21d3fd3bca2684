#include "hud/UI_2Jqv_SetKeyCode.h"

#include <algorithm>

#include "hud/UI_All.h"

COMPONENT(UI_2Jqv_SetKeyCode);

namespace {

using Keys = UI_2Jqv_SetKeyCode;

struct Action {
  Key* binding;
  std::string storeKey;
  const char* caption;
  const char* defaultKey;
};

const Action kActions[] = {
    {&Keys::Move_Up, "SetKey_Move_Up", "向上移动", "W"},
    {&Keys::Move_Down, "SetKey_Move_Down", "向下移动", "S"},
    {&Keys::Move_Left, "SetKey_Move_Left", "向左移动", "A"},
    {&Keys::Move_Right, "SetKey_Move_Right", "向右移动", "D"},
    {&Keys::NextSay, "SetKey_NextSay", "对话", "Space"},
    {&Keys::UI, "SetKey_UI", "打开菜单", "Escape"},
    {&Keys::QuickKey_1, "SetKey_QuickKey_1", "快捷键1", "Alpha1"},
    {&Keys::QuickKey_2, "SetKey_QuickKey_2", "快捷键2", "Alpha2"},
    {&Keys::Map, "SetKey_Map", "卫星地图", "M"},
    {&Keys::Map_Up, "SetKey_Map_Up", "视野扩大", "F1"},
    {&Keys::Map_Down, "SetKey_Map_Down", "视野收缩", "F2"},
    {&Keys::Tank_Offon, "SetKey_Tank_Offon", "战车乘降", "Tab"},
    {&Keys::Tank_RD, "SetKey_Tank_RD", "战车RD档", "R"},
    {&Keys::Tank_Sniper, "SetKey_Tank_Sniper", "狙击模式", "T"},
    {&Keys::Tank_Slow, "SetKey_Tank_Slow", "超载", "X"},
    {&Keys::Skill_0, "SetKey_Skill_0", "炮穴1/人物技能1", "J"},
    {&Keys::Skill_1, "SetKey_Skill_1", "炮穴2/人物技能2", "K"},
    {&Keys::Skill_2, "SetKey_Skill_2", "炮穴3/人物技能3", "L"},
    {&Keys::Skill_3, "SetKey_Skill_3", "人物技能4", "I"},
    {&Keys::Skill_4, "SetKey_Skill_4", "辅助装置/人物技能5", "O"},
    {&Keys::Skill_5, "SetKey_Skill_5", "对话/操作", "E"},
    {&Keys::Skill_6, "SetKey_Skill_6", "特殊弹/人物技能6", "H"},
    {&Keys::Team_Skill_1, "SetKey_Team_Skill_1", "控制伙伴1", "V"},
    {&Keys::Team_Skill_2, "SetKey_Team_Skill_2", "控制伙伴2", "B"},
    {&Keys::Team_Skill_3, "SetKey_Team_Skill_3", "控制伙伴3", "N"},
    {&Keys::Pet_Use, "SetKey_Pet_Use", "战宠控制", "P"},
    {&Keys::Pet_See, "SetKey_Pet_See", "战宠视野链接", "U"},
    {&Keys::LockTag_Tab, "SetKey_LockTag_Tab", "切换锁定目标", "Z"},
    {&Keys::LockTag_Cancel, "SetKey_LockTag_Cancel", "取消锁定目标", "C"},
    {&Keys::Skill_InstantaneousReaction, "SetKey_Skill_InstantaneousReaction", "人物瞬间反应", "LeftShift"},
};

bool isBindable(const std::string& name) {
  static const std::set<std::string> bindable = [] {
    const std::vector<std::string> named = split(
        "Numlock KeypadPeriod KeypadDivide KeypadMultiply KeypadMinus KeypadPlus KeypadEnter KeypadEquals "
        "Tab Space Return Escape PageUp PageDown Home End CapsLock Backspace Backslash Delete Clear Insert ScrollLock "
        "DoubleQuote Plus Comma Minus Period Slash Semicolon "
        "LeftShift LeftControl LeftAlt RightShift RightControl RightAlt UpArrow DownArrow LeftArrow RightArrow",
        ' ');
    std::set<std::string> names(named.begin(), named.end());
    for (char letter = 'A'; letter <= 'Z'; ++letter) names.insert(join(letter));
    for (int n = 0; n <= 9; ++n) names.insert({join("Alpha", n), join("Keypad", n)});
    for (int n = 1; n <= 12; ++n) names.insert(join("F", n));
    for (int n = 0; n <= 19; ++n) names.insert(join("JoystickButton", n));
    return names;
  }();
  return bindable.contains(name);
}

// Fills the list on its object with one row for each action.
class KeyList : public Component {
 public:
  Ref<Object> row;

  void fields(Fields& f) override { f("row", row); }
  void started() override {
    const std::vector<Object*> rows = ui::rows(object(), *row, std::size(kActions));
    for (std::size_t i = 0; i < rows.size(); ++i) rows[i]->get<Keys>().Name = kActions[i].storeKey;
  }
};
COMPONENT(KeyList);

}  // namespace

void UI_2Jqv_SetKeyCode::StartGetKeyCode() {
  Key_list.clear();
  for (const Action& action : kActions) {
    if (plain().getText(action.storeKey).empty()) plain().setText(action.storeKey, action.defaultKey);
    *action.binding = ResetKeyCode(action.storeKey);
    Key_list.push_back(action.storeKey);
  }
}

Key UI_2Jqv_SetKeyCode::ResetKeyCode(const std::string& ID) {
  if (!isBindable(plain().getText(ID))) plain().setText(ID, "None");
  return Key(plain().getText(ID));
}

void UI_2Jqv_SetKeyCode::initialization() {
  for (const Action& action : kActions) plain().setText(action.storeKey, action.defaultKey);
  StartGetKeyCode();
}

Key UI_2Jqv_SetKeyCode::sparePadButton(int number) {
  const Key button(join("JoystickButton", number));
  const auto isTakenBy = [&](const Action& action) { return *action.binding == button && action.binding != &NextSay; };
  return std::ranges::any_of(kActions, isTakenBy) ? Key() : button;
}

bool UI_2Jqv_SetKeyCode::takeNextSay() {
  const bool padTalks = Skill_5.name().starts_with("JoystickButton");
  return input::take(NextSay) || input::take(sparePadButton(0)) || (padTalks && input::take(Skill_5));
}

std::string UI_2Jqv_SetKeyCode::keyCap(Key key) {
  if (!key) return "";
  static const std::pair<const char*, const char*> kShortForms[] = {
      {"Alpha", ""},     {"Escape", "Esc"},  {"Keypad", "Num"},   {"JoystickButton", "手柄"},
      {"UpArrow", "↑"},  {"DownArrow", "↓"}, {"LeftArrow", "←"},  {"RightArrow", "→"},
      {"Left", ""},      {"Right", "右"},    {"Control", "Ctrl"}, {"Return", "Enter"},
      {"Space", "空格"},
  };
  std::string cap = key.name();
  for (const auto& [word, shortForm] : kShortForms) cap = replaceAll(cap, word, shortForm);
  return cap;
}

void UI_2Jqv_SetKeyCode::fields(Fields& f) {
  f("Name", Name);
  f("label_name", label_name);
  f("label_key", label_key);
}

void UI_2Jqv_SetKeyCode::pressed() {
  if (Name == "DeleteAll") {
    initialization();
    UI_All::Tip("键位已重置");
  } else if (!Name.empty()) {
    SetKey_TagName = Name;
  }
}

void UI_2Jqv_SetKeyCode::frame() {
  const Action* action = std::ranges::find(kActions, Name, &Action::storeKey);
  if (action == std::end(kActions)) return;
  if (SetKey_TagName == Name) captureKey();

  const bool waiting = SetKey_TagName == Name;
  auto& button = object().get<ui::Button>();
  button.usable = !waiting;
  button.selected = waiting;
  if (!label_name || !label_key) return;
  label_name->text = action->caption;
  label_key->text = waiting ? "请按键…" : action->binding->name();
  label_key->colour = *action->binding || waiting ? Color{0.7f, 0.5f, 0.2f} : Color{0.4f, 0.4f, 0.4f};
}

void UI_2Jqv_SetKeyCode::captureKey() {
  const Key key = input::anyWentDown();
  const bool clickOnWidget = key.name().starts_with("Mouse") && input::pointer().taken;
  if (!key || clickOnWidget) return;
  input::take(key);
  SetKey_TagName.clear();
  if (key == UI) return;  // the menu's key leaves the row as it was
  for (const Action& other : kActions)
    if (*other.binding == key) plain().setText(other.storeKey, "None");
  plain().setText(Name, key.name());
  StartGetKeyCode();
}

void UI_2Jqv_SetKeyCode::disabled() {
  if (SetKey_TagName == Name) SetKey_TagName.clear();
}
