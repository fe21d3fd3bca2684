#include "items/Items_Display_GetBox.h"

#include <utility>

#include "core/Game.h"
#include "dialogue/UI_NpcSay.h"
#include "engine/sound.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "items/Finds.h"
#include "items/Game_Items.h"
#include "items/Human_Weapon_all.h"
#include "items/Notices.h"
#include "items/SavedMarks.h"
#include "items/TankParts.h"
#include "menus/popups/UI_3Jqv_Mima.h"

COMPONENT(Items_Display_GetBox);

namespace {

SavedMarks opened() { return {"Save_Items_Display_Num", Items_Display_GetBox::Save_Items_Display_Num, 1010}; }

}  // namespace

void Items_Display_GetBox::fields(Fields& f) {
  f("This_Num", This_Num);
  f("Items_Name", Items_Name);
  f("Items_GetNum", Items_GetNum);
  f("NeedPassword", NeedPassword);
  f("Password", Password);
  f("Box_an", Box_an);
}

void Items_Display_GetBox::validate(Problems& problems) {
  const std::string id = contentId();
  const bool isKnown = holdsPart()           ? finds::isPartModel(id)
                       : holdsHunterWeapon() ? finds::isHunterWeapon(id)
                                             : id.empty() || id == "Gold" || Game_Items::isItem(id);
  problems.require(isKnown, "a chest cannot hold " + id);
  problems.require(SavedMarks::isIndex(This_Num), "This_Num is out of range");
  problems.require(Box_an && Box_an->has("on") && Box_an->has("off"), "Box_an needs the states on and off");
}

void Items_Display_GetBox::enabled() {
  if (hasStarted()) started();
}

void Items_Display_GetBox::started() {
  Items_GetNum = clamp(Items_GetNum, 1, kMostCount);
  Box_an->play(opened().isSet(This_Num) ? "on" : "off");
  object().depth(-1);
}

void Items_Display_GetBox::lateFrame() {
  watchCodePanel();
  if (!Game::ActionStop) offerUse();
}

void Items_Display_GetBox::pressed() {
  if (Game::ActionStop) return;
  if (!IsStay_on) return Game::note(notice::kTooFar, 1);
  if (Game::IsFire) return Game::note(notice::kInFight, 1);
  if (opened().isSet(This_Num)) return UI_All::Tip("什么都没有了呢");
  if (NeedPassword) return askForCode();
  Get();
}

void Items_Display_GetBox::askForCode() {
  if (UI_fire::UI_open || UI_NpcSay::NpcSay_on) return;
  UI_All::OpenOrClose_UI(UI_All::Everything, false);
  UI_3Jqv_Mima::TagObj = object();
  UI_3Jqv_Mima::on = true;
  Game::Game_AllReTurn();
}

void Items_Display_GetBox::watchCodePanel() {
  if (UI_3Jqv_Mima::TagObj != object()) return;
  if (!Password_Input.empty()) {
    UI_3Jqv_Mima::TagObj = nullptr;
    const std::string code = Password.empty() ? setting<std::string>("chestCode") : Password;
    return std::exchange(Password_Input, "") == code ? Get() : finds::disappoint("密码错误");
  }
  if (!IsStay_on) UI_3Jqv_Mima::on = false;
  if (!UI_3Jqv_Mima::on) UI_3Jqv_Mima::TagObj = nullptr;
}

void Items_Display_GetBox::Get() {
  if (!giveContent()) return;
  Box_an->play("on");
  sound::playAt("chest_open", object().place());
  opened().set(This_Num, true);
}

bool Items_Display_GetBox::holdsPart() const { return parts::kindNamed(Items_Name) != parts::Kind::None; }

bool Items_Display_GetBox::holdsHunterWeapon() const {
  return Items_Name == "Human_Weapon" || Items_Name == "Human_SecondaryWeapon";
}

std::string Items_Display_GetBox::contentId() const {
  if (holdsPart()) return join(Items_Name, Items_GetNum);
  return holdsHunterWeapon() ? join(Items_Name, '_', Items_GetNum) : Items_Name;
}

bool Items_Display_GetBox::giveContent() {
  if (holdsPart()) return finds::givePart(contentId(), playerIsVehicle());

  if (holdsHunterWeapon())
    Human_Weapon_all::GetWeapon(contentId());
  else if (Items_Name == "Gold")
    finds::giveGold(Items_GetNum);
  else if (Items_Name.empty())
    finds::disappoint("什么都没有发现");
  else
    Game_Items::Get_Items(Items_Name, Items_GetNum, true);
  return true;
}
