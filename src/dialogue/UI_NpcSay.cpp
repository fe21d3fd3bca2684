#include "dialogue/UI_NpcSay.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "core/Game.h"
#include "core/Locations.h"
#include "dialogue/FeederTask_all.h"
#include "dialogue/Script.h"
#include "engine/platform.h"
#include "engine/ui/ui.h"
#include "engine/upkeep.h"
#include "hud/UI_2Jqv_SetKeyCode.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "menus/UI_2Jqv.h"
#include "party/Game_Team.h"
#include "vehicles/Berth.h"

COMPONENT(UI_NpcSay);

namespace {

constexpr int kRemark = 0, kList = 1;
constexpr int kOfferStep = 1, kTradeStep = script::stepAfterChoice(kOfferStep, 1);
constexpr int kNoFeel = 999;
constexpr int kAutoSeconds = 3;
constexpr const char* kAutoKey = "SayAuto";

std::vector<int> waiting;  // conversations of the script that have been asked for and must wait for their turn
bool inStep = false;       // a step's effects are running; these alone may begin their own conversation anew

std::string entry(const std::vector<std::string>& list, std::size_t index) {
  return index < list.size() ? list[index] : std::string();
}

bool isHomeOf(int ship, const Berth& berth) {
  const auto same = [](float one, float other) { return withDecimals(one, 1) == withDecimals(other, 1); };
  const Berth home = Berth::of(ship);
  return home.area == berth.area && same(home.place.x, berth.place.x) && same(home.place.y, berth.place.y) &&
         same(home.angle, berth.angle);
}

bool liesIn(int ship, const Berth& berth) {
  const Parking spot = Parking::ofShip(ship);
  return plain().getText(spot.key("mapID"), Berth::of(ship).area) == berth.area &&
         distance(spot.place(), berth.place) <= 1;
}

}  // namespace

std::optional<std::string> UI_NpcSay::dockRefusal() {
  constexpr int kShips = 2;
  if (UI_All::ShopMan_Rent_Type != kShips) return {};
  const Berth berth = Berth::ofClerk();
  std::optional<std::string> refusal;
  for (int id = 1; id < Game::kShipSlots; ++id) {
    if (id == Game::kRentedShipID) continue;
    if (isHomeOf(id, berth))
      return join("暂时无法租贷，现在码头被一艘叫做", text::literal(secure().getText(join("Ship", id, "_Name"))),
                  "的船舰占用了呢……");
    if (liesIn(id, berth)) refusal = "暂时无法租贷，现在码头有点堵";
  }
  return refusal;
}

void UI_NpcSay::Say(int Num) {
  if (std::ranges::find(waiting, Num) != waiting.end()) return;
  if (NpcSay_on && !PasserbyName.empty()) return waiting.push_back(Num);
  if (NpcSay_on && NpcSay_Num == Num && !inStep) return;
  open();
  NpcSay_Num = Num;
}

void UI_NpcSay::SayInTurn(int Num) {
  if (!NpcSay_on) return Say(Num);
  if (NpcSay_Num != Num && std::ranges::find(waiting, Num) == waiting.end()) waiting.push_back(Num);
}

void UI_NpcSay::SayOn(const std::string& Name, const std::string& Icon, const std::string& Say) {
  if (NpcSay_on) return;
  open();
  PasserbyName = Name;
  PasserbyIcon = Icon;
  PasserbySay = Say;
}

void UI_NpcSay::SayUnasked(const std::string& Name, const std::string& Icon, const std::string& Say) {
  if (!Game::IsFire) return SayOn(Name, Icon, Say);
  Game::note(Name == Nobody ? Say : Name + "：" + Say);
}

void UI_NpcSay::SayListOn(const std::vector<std::string>& Name, const std::vector<std::string>& Icon,
                          const std::vector<std::string>& SayList, int /*SayList_Length*/,
                          const std::vector<int>& SayObjID) {
  if (NpcSay_on) return;
  open();
  Say_Type = kList;
  PasserbyName = Nobody;
  PasserbySay_NameID = Name;
  PasserbySay_IconID = Icon;
  PasserbySay_List = SayList;
  PasserbySay_SayObjID = SayObjID;
}

void UI_NpcSay::SayListOn(const std::string& Name, const std::string& Icon, const std::vector<std::string>& SayList,
                          const std::vector<int>& SayObjID) {
  const std::size_t count = SayList.size();
  SayListOn(std::vector(count, Name), std::vector(count, Icon), SayList, int(count), SayObjID);
}

void UI_NpcSay::open() {
  // The last conversation may have closed in this very frame, before the controller could tidy up.
  if (!NpcSay_on) reset();
  NpcSay_on = true;
  SayNum = 0;
  SayNext = false;
}

void UI_NpcSay::reset() {
  NpcSay_Num = SayNum = 0;
  Say_Type = kRemark;
  PasserbyName.clear();
  PasserbySay_List.clear();
  SayNext = IsOpenShop = IsOpenShop_Rent = false;
  if (controller_) controller_->clearPanel();
}

void UI_NpcSay::fields(Fields& f) {
  f("Num", Num);
  f("Panel_NpcSay", Panel_NpcSay);
  f("label_name", label_name);
  f("label_text", label_text);
  f("icon", icon);
  f("icon_obj", icon_obj);
  f("label_feel", label_feel);
  f("bar_feel_obj", bar_feel_obj);
  f("bar_feel", bar_feel);
  f("Button_Next", Button_Next);
  f("Button", Button);
  f("Say_obj", Say_obj);
}

void UI_NpcSay::created() {
  if (Num != Controller) return;
  controller_ = this;
  NpcSay_on = false;
  NpcSay_Num = SayNum = 0;
  waiting.clear();
  workAhead([] { script::conversations(); });
}

void UI_NpcSay::lateFrame() {
  if (Num != Controller) return runButton();
  if (!NpcSay_on && !ReTurn) reset();
  if (NpcSay_on && !SayNext) enterStep();

  // Death and a device's popup would close the next one unread.
  if (NpcSay_on || waiting.empty() || Game::Dead || UI_All::SetDevice_on) return;
  const int next = waiting.front();
  waiting.erase(waiting.begin());
  Say(next);
  enterStep();
}

void UI_NpcSay::clearPanel() {
  UI_fire::KeyCode_ReTurn_on = true;
  ReTurn = true;
  GetOn = Obj_on = KeyReTurn = SayEnd = false;
  Say_temp = randomInt(0, 100);
  speak(Nobody, BlankIcon, "");
  Button_text = {};
  Panel_NpcSay->activate(false);
}

void UI_NpcSay::enterStep() {
  ReTurn = false;
  SayNext = true;
  UI_2Jqv::on = false;
  if (!std::exchange(KeyReTurn, true)) UI_fire::KeyCode_ReTurn_on = true;
  label_name->text.clear();
  Button_text = {};

  if (SayEnd)
    NpcSay_on = false;
  else if (PasserbyName.empty())
    runScript();
  else if (Say_Type == kList)
    runList();
  else
    runRemark();

  GetFeel_Tip();
  showStep();
}

void UI_NpcSay::runScript() {
  const script::Step* step = script::findStep(NpcSay_Num, SayNum);
  if (!step) {
    NpcSay_on = false;
    return;
  }
  // The effects come first, so that the line can name the person who is met in it.
  inStep = true;
  step->actions.run();
  inStep = false;
  if (step->speaker)
    speak(step->speaker->name.text(), step->speaker->icon.text(), step->line->text());
  else if (step->line)
    label_text->text = step->line->text();
  for (std::size_t i = 0; i < step->choices.size(); ++i) Button_text[i] = step->choices[i].text();
}

void UI_NpcSay::runRemark() {
  if (SayNum == 0) return speak(PasserbyName, PasserbyIcon, PasserbySay.empty() ? Silence : PasserbySay);
  if (SayNum == kOfferStep && (IsOpenShop || IsOpenShop_Rent)) return offerTrade();
  if (SayNum == kTradeStep) return acceptTrade();
  NpcSay_on = IsOpenShop = IsOpenShop_Rent = false;
}

void UI_NpcSay::offerTrade() {
  if (const auto refusal = IsOpenShop ? std::nullopt : dockRefusal())
    return speak(PasserbyName, PasserbyIcon, *refusal);
  label_text->text = Silence;
  Button_text = {"看看", "拒绝"};
}

void UI_NpcSay::acceptTrade() {
  if (!IsOpenShop && !IsOpenShop_Rent) return;
  const int popup = IsOpenShop ? UI_All::ShopMan : UI_All::ShopManRent;
  (IsOpenShop ? IsOpenShop : IsOpenShop_Rent) = false;
  label_text->text = "（交易中……）";
  if (!std::exchange(GetOn, true)) UI_All::OpenOrClose_UI(popup, true);
}

void UI_NpcSay::runList() {
  const std::size_t line = SayNum;
  speak(entry(PasserbySay_NameID, line), entry(PasserbySay_IconID, line), entry(PasserbySay_List, line));
  if (line < PasserbySay_List.size() && line < PasserbySay_SayObjID.size()) spawnEffect(PasserbySay_SayObjID[line]);
  if (label_text->text.empty()) NpcSay_on = false;
}

void UI_NpcSay::speak(const std::string& name, const std::string& portrait, const std::string& line) {
  label_name->text = name == Nobody ? "" : name;
  speakerIcon = portrait;
  label_text->text = line;
}

void UI_NpcSay::spawnEffect(int index) {
  if (index < 0 || index >= std::ssize(Say_obj)) return warnOnce(join("the conversation panel has no effect ", index));
  if (Say_obj[index]) instantiate(*Say_obj[index], {});
}

void UI_NpcSay::spawnEffectOnce(int index) {
  if (!std::exchange(Obj_on, true)) spawnEffect(index);
}

void UI_NpcSay::GetFeel_Tip() {
  Feel_value = kNoFeel;
  for (const char* id : script::kCompanions)
    if (speakerIcon == Game_Team::Team_ApcIconName[Game_Team::rowOf(id)] &&
        plain().getInt(join("Apc_", id, "_Have")) == 1)
      Feel_value = plain().getInt(join("Apc_", id, "_feel"));
  const bool shown = Feel_value != kNoFeel;
  bar_feel_obj->activate(shown);
  bar_feel->value = shown ? Feel_value / 100.f : 0;
  label_feel->text = shown ? join(Feel_value) : "";
}

void UI_NpcSay::showStep() {
  Panel_NpcSay->activate(NpcSay_on);
  icon_obj->activate(!label_name->text.empty());
  label_name->object().activate(icon_obj->ownActive());  // its plate lies over the window, the bust behind it
  icon->art = ui::artOr(speakerIcon.empty() ? BlankIcon : speakerIcon, BlankIcon);
  Button_Next->activate(std::ranges::all_of(Button_text, &std::string::empty));
  for (std::size_t i = 0; i < Button.size(); ++i) {
    Button[i]->text = Button_text[i];
    Button[i]->object().activate(!Button_text[i].empty());
  }
}

// A button that was hidden right after its click comes back ready, and a line gets its full time to be read.
void UI_NpcSay::enabled() {
  if (Num == Controller) return;
  on = false;
  Next_timer = 0;
  System_TimeCheck = platform::now().second;
  object().get<ui::Button>().usable = true;
}

void UI_NpcSay::frame() {
  if (Num != Next || !NpcSay_on || Game::KeyCode_Num != kKeyboard) return;
  ui::Button& button = object().get<ui::Button>();
  if (button.usable && UI_2Jqv_SetKeyCode::takeNextSay()) button.click();
}

// What is said under the cover of a scene change stays there until it can be read.
void UI_NpcSay::OnClick() {
  if (UI_fire::ToNextScene_heidi_on || std::exchange(on, true)) return;
  if (Num == AutoToggle) {
    plain().setInt(kAutoKey, plain().getInt(kAutoKey) == 0);
  } else {
    SayNum = Num == Next ? SayNum + 1 : script::stepAfterChoice(SayNum, Num - FirstChoice + 1);
    SayNext = false;
  }
  UI_fire::KeyCode_ReTurn_on = true;
  FeederTask_all::ReTurn = true;
  Next_timer = 0;
}

void UI_NpcSay::runButton() {
  ui::Button& button = object().get<ui::Button>();
  button.usable = !std::exchange(on, false);
  const bool automatic = plain().getInt(kAutoKey) != 0;
  if (Num == AutoToggle) {
    const std::string picture = automatic ? "qv_saynext_on" : "qv_saynext_off";
    button.pictures = {picture, picture, picture, picture};
  }
  if (Num != Next) return;
  ui::label(object(), "Key").text = Game::KeyCode_Num == kKeyboard ? UI_2Jqv_SetKeyCode::NextSay.name() : "";
  advanceByItself(automatic);
}

// By the device's clock, so that it goes on while the game's time stands still.
void UI_NpcSay::advanceByItself(bool automatic) {
  const int second = platform::now().second;
  if (UI_fire::ToNextScene_heidi_on) Next_timer = 0;
  if (std::exchange(System_TimeCheck, second) != second && automatic && ++Next_timer >= kAutoSeconds) OnClick();
}
