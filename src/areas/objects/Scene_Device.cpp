#include "areas/objects/Scene_Device.h"

#include <algorithm>
#include <utility>

#include "areas/objects/Fittings.h"
#include "combat/Effects.h"
#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "dialogue/UI_NpcSay.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "items/Game_Items.h"
#include "party/Game_Pet.h"

COMPONENT(Scene_Device);

namespace {

constexpr int kAskToOperate = 100088;

const std::string& White = UI_All::Color_White;
const std::string& Blue = UI_All::Color_Blue;
const std::string& Yellow = UI_All::Color_Yellow;

}  // namespace

void Scene_Device::fields(Fields& f) {
  f("Type", Type);
  f("ThisName", ThisName);
  f("Tip", Tip);
  f("Is_on", Is_on);
  f("NeedItems_Name", NeedItems_Name);
  f("NeedItems_Value", NeedItems_Value);
  f("CanSet", CanSet);
  f("Button_state", wiring->Button_state);
  f("Button_Name", wiring->Button_Name);
  f("Device_An", wiring->Device_An);
  f("RelationObj", RelationObj);
  f("PassWord", PassWord);
  f("PassWord_on", PassWord_on);
}

void Scene_Device::validate(Problems& problems) {
  requireTrigger(problems, object());
  problems.require(Type == kSwitches || Type == kCodeLock, "Type is 1 for switches or 2 for a code lock");
  problems.require(NeedItems_Name.empty() || (Game_Items::isItem(NeedItems_Name) && NeedItems_Value > 0),
                   "NeedItems_Name must be an item, and NeedItems_Value at least 1");
  const auto& [states, names, animators] = *wiring;
  for (const Ref<Animator>& animator : animators)
    if (animator) requireStates(problems, "Device_An", animator, {"on", "off"});

  if (Type == kCodeLock) {
    const bool digits = PassWord.find_first_not_of("0123456789") == std::string::npos;
    problems.require(digits && !PassWord.empty() && PassWord.size() <= kMostDigits, "PassWord needs one to six digits");
  } else {
    problems.require(std::ssize(states) <= kMostSwitches + 1, "the panel has rows for four switches only");
    problems.require(names.empty() || names.size() >= states.size(), "Button_Name is shorter than Button_state");
    problems.require(animators.empty() || animators.size() >= states.size(), "Device_An is shorter than Button_state");
  }
}

void Scene_Device::setSwitch(int number, bool on) {
  if (hasSwitch(number)) wiring->Button_state[number] = on;
}

void Scene_Device::contactStay(const Contact& contact) {
  if (Game::Player_obj == contact.object) UseTarget::contactStay(contact);
}

bool Scene_Device::isFaced() const { return Game::Player_HitInfo_Obj == object(); }

void Scene_Device::pressed() {
  if (Game::ActionStop || Game::Player_State_Inaction) return;
  if (!IsStay_on) return Game::note("距离太远");
  if (Game_Pet::barksAt(object())) return;
  UI_NpcSay::Say(kAskToOperate);
  UI_All::Scene_Device_obj = object();
  UI_All::Scene_Device_Type = Type;
  IsSeting_pos = Game::Player_obj->place();
}

void Scene_Device::lateFrame() {
  if (Is_on && NeedItems_Name.empty()) On = true;
  if (std::exchange(Check_on, false)) {
    Type == kCodeLock ? checkCode() : checkSwitches();
    if (RelationObj) mirror(*RelationObj);
  }
  if (UI_All::Scene_Device_on && UI_All::Scene_Device_obj == object()) servePanel();
  if (!Game::ActionStop) offerUse();
  if (auto* screen = object().find<Animator>()) screen->play(!On ? "dark" : PassWord_on ? "lifted" : "running");
}

void Scene_Device::checkCode() {
  if (Input_PassWord.size() > kMostDigits) Input_PassWord.resize(kMostDigits);
  if (std::exchange(Check_PassWord, false)) {
    if (std::exchange(Input_PassWord, {}) == PassWord) {
      UI_All::Tip(UI_All::Color_Yellowish + (PassWord_on ? "密码正确\n启动装置限制" : "密码正确\n解除装置限制"));
      PassWord_on = !PassWord_on;
      UI_fire::Say_right_on = true;
    } else {
      UI_All::Tip(UI_All::Color_Red + "密码错误");
      UI_fire::Say_error_on = true;
    }
  }
  for (const Ref<Animator>& animator : wiring->Device_An) playState(animator, PassWord_on ? "off" : "on");
}

void Scene_Device::checkSwitches() {
  const auto& [states, names, animators] = *wiring;
  Button_tip.clear();
  for (std::size_t i = 0; i < states.size(); ++i) {
    if (i > 0 && names.size() >= states.size()) Button_tip += names[i] + (states[i] ? "开启\n" : "关闭\n");
    if (animators.size() >= states.size()) playState(animators[i], states[i] ? "on" : "off");
  }
}

void Scene_Device::mirror(Scene_Device& other) const {
  other.ThisName = ThisName;
  other.Tip = Tip;
  other.On = On;
  other.NeedItems_Name = NeedItems_Name;
  other.NeedItems_Value = NeedItems_Value;
  other.Type = Type;
  other.Check_PassWord = Check_PassWord;
  other.PassWord_on = PassWord_on;
  other.wiring = wiring;
}

void Scene_Device::servePanel() {
  UI_All::Scene_Device_Tip = description();
  UI_All::Scene_Device_NeedTip = condition();
  if (IsSeting_pos != Game::Zero_V3) {
    if (RoleAttributes* stats = statsOf(Game::Player_obj)) stats->ImmuneCaught(2);
    Game::Player_obj->place(IsSeting_pos);
  }
  if (!IsStay_on || Game::Player_State_Inaction) UI_All::OpenOrClose_UI(UI_All::SceneDevice, false);
}

std::string Scene_Device::description() const {
  const std::string heading = White + ThisName + "\n", tip = Tip.empty() ? "" : UI_All::Color_Grey + Tip;
  if (Type != kCodeLock) return heading + (Tip.empty() ? "\n" : tip + White + "\n\n") + Button_tip;
  const std::string PassWord_on_tip = PassWord_on ? Yellow + "已停止\n" : Blue + "运行中\n";
  return join(heading, tip, "\n", PassWord_on_tip, White, "输入密码：", Blue, Input_PassWord);
}

std::string Scene_Device::condition() const {
  if (!Is_on) return Yellow + "已停止";
  if (On) return Blue + "已启动";
  return join(Blue, "需要：", Yellow, Game_Items::nameOf(NeedItems_Name), " ×", NeedItems_Value);
}
