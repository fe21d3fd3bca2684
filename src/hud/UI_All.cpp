#include "hud/UI_All.h"

#include <algorithm>

#include "combat/aim/Sides.h"
#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Pacing.h"
#include "dialogue/UI_NpcSay.h"
#include "engine/draw/text.h"
#include "engine/sound.h"
#include "hud/Popups.h"
#include "hud/UI_fire.h"
#include "hud/buttons/UI_OpenOrClose.h"
#include "menus/UI_2Jqv.h"
#include "menus/popups/UI_3Jqv_Mima.h"
#include "units/Fighter.h"

COMPONENT(UI_All);

namespace {

const std::map<std::string, SoundGroup> kVolumes = {
    {"Set_Volume_Master", SoundGroup::Master}, {"Set_Volume_BGM", SoundGroup::Music},
    {"Set_Volume_Effect", SoundGroup::Effect}, {"Set_Volume_Background_Effect", SoundGroup::Background},
    {"Set_Volume_Button", SoundGroup::Button},
};
constexpr float kSilent = -100;

constexpr float kLull = 1;  // s: between two ants the fight is not over

struct {
  std::string text;
  float waited = 0, calm = 0;  // s
  int vitality = 0;            // of the player's body, in the last frame
} lateTip;

bool isInFight() { return Game::IsFire || Game::Boss_on || Game::Dead; }

bool isSomebodyAttacking() {
  return std::ranges::any_of(peekTagged(Tag::Npc), [](const Object* unit) {
    const auto* fighter = unit->find<Fighter>();
    return fighter && fighter->isEngaged() && fighter->stats().Hp > 0;
  });
}

bool isHurt() {
  const RoleAttributes* body = statsOf(Game::Player_obj);
  const int now = body ? body->Hp + body->Sp : 0;
  return std::exchange(lateTip.vitality, now) > now;
}

}  // namespace

void UI_All::OpenOrClose_UI(int Panel_ID, bool Open) {
  SetNum = 1;
  if (Panel_ID == Everything) AllClose();
  for (const Popup& popup : allPopups()) {
    if (popup.id != Panel_ID) continue;
    *popup.isOpen = Open;
    if (popup.switched) popup.switched(Open);
  }
  ReTurn = UI_fire::KeyCode_ReTurn_on = true;
  Game::Game_AllReTurn();
}

void UI_All::AllClose() {
  UI_2Jqv::on = false;
  for (const Popup& popup : allPopups()) *popup.isOpen = false;
  UI_3Jqv_Mima::TagObj = nullptr;
}

void UI_All::Tip(const std::string& text) {
  Panel_3Jqv_Tip_on = UI_fire::KeyCode_ReTurn_on = true;
  Panel_3Jqv_Tip_text += "\n" + text;
}

void UI_All::TipAfterFight(const std::string& text, bool onlyOnce) {
  lateTip.waited = lateTip.calm = 0;
  if (!onlyOnce || lateTip.text.find(text) == text.npos) lateTip.text += (lateTip.text.empty() ? "" : "\n") + text;
  if (!isInFight() && UI_fire::tip_timer >= kLull) Tip(std::exchange(lateTip.text, ""));
}

void UI_All::tellAfterFight(const std::function<void()>& deed) {
  if (!Game::Dead && !isSomebodyAttacking()) return deed();
  const bool wasOn = Panel_3Jqv_Tip_on;
  const std::string before = std::exchange(Panel_3Jqv_Tip_text, "");
  deed();
  const std::string news = std::exchange(Panel_3Jqv_Tip_text, before);
  Panel_3Jqv_Tip_on = wasOn;
  if (!news.empty()) TipAfterFight(news.substr(1));  // it begins with a line break
}

// An enemy who only stands in sight counts as a fight, too, but doesn't hold the tip back for long.
void UI_All::showLateTip() {
  constexpr float kLongest = 20;  // after the last hit on the player
  if (lateTip.text.empty() || Game::ActionStop || UI_fire::ToNextScene_heidi_on) return;
  if (isHurt()) lateTip.waited = 0;
  lateTip.calm = isInFight() ? 0 : lateTip.calm + frameTime();
  if (lateTip.calm >= kLull || hasPassed(lateTip.waited, kLongest)) Tip(std::exchange(lateTip.text, ""));
}

void UI_All::NoteTip(const std::vector<std::string>& text) {
  Panel_3Jqv_NoteTip_on = UI_fire::KeyCode_ReTurn_on = true;
  Panel_3Jqv_NoteTip_num = 0;
  Panel_3Jqv_NoteTip_text = text;
}

void UI_All::OpenSelectApc(int TagID, const std::string& UseItemsID, int UseItemsType) {
  Panel_3Jqv_SelectApc_on = true;
  SelectApc_TagID = TagID;
  SelectApc_UseItemsID = UseItemsID;
  SelectApc_UseItemsType = UseItemsType;
}

void UI_All::SetVolume(const std::string& Volume_Name, float Volume_Value) {
  const float decibels = clamp(plain().getFloat(Volume_Name) + Volume_Value, kSilent, 0);
  if (Volume_Value != 0) plain().setFloat(Volume_Name, decibels);
  if (const auto volume = kVolumes.find(Volume_Name); volume != kVolumes.end())
    sound::groupVolume(volume->second, decibels);
  if (UI_fire::UI_open) Game::Game_AllReTurn();
}

void UI_All::started() {
  // A tip that was raised before there was a screen has waited for this one.
  const bool tipWaits = Panel_3Jqv_Tip_on;
  AllClose();
  Panel_3Jqv_Tip_on = tipWaits;

  ReTurn = true;
  for (const auto& [name, group] : kVolumes) SetVolume(name, 0);
}

void UI_All::destroyed() {
  for (const auto& [id, panel] : panels) destroy(panel);
  AllClose();
  Panel_3Jqv_Tip_text.clear();
  SetDevice_on = false;
}

void UI_All::lateFrame() {
  showLateTip();
  if (std::exchange(ReTurn, false)) refresh();

  SetDevice_on = false;
  for (const Popup& popup : allPopups()) {
    if (*popup.isOpen) show(popup);
    if (*popup.isOpen && popup.isDevice) SetDevice_on = true;
  }
  if (SetDevice_on) {
    if (std::exchange(UI_fire::UI_open, false)) UI_fire::ReTurn = true;
    UI_NpcSay::NpcSay_on = false;
  }
  muteWorldBehindMenu();
}

void UI_All::refresh() {
  Font_Num = plain().getInt("Font_Num");
  if ((Font_Num == 0 || Font_Num == 1) && text::usesTraditional() != (Font_Num == 1))
    text::useTraditional(Font_Num == 1);

  for (const Popup& popup : allPopups()) {
    if (*popup.isOpen) continue;
    if (const Ref<Object>& panel = panels[popup.id]) panel->activate(false);
    if (popup.forget) popup.forget();
  }
}

void UI_All::show(const Popup& popup) {
  Ref<Object>& panel = panels[popup.id];
  const bool appears = !panel || !panel->ownActive();
  if (!panel) {
    panel = instantiate(load(popup.panel), {});
    panel->eachBelow<UI_OpenOrClose>([&](UI_OpenOrClose& button) {
      if (button.Panel_ID == 0) button.Panel_ID = popup.id;
    });
  }
  panel->activate(true);
  if (appears) panel->eachBelow<ui::ScrollView>([](ui::ScrollView& list) { list.toTop(); });
  if (appears && popup.appear) popup.appear(*panel);
  if (popup.fill) popup.fill(*panel);
}

void UI_All::muteWorldBehindMenu() {
  const std::string place = UI_fire::UI_open ? "InUI" : "InScene";
  if (std::exchange(Volume_ReTurn, place) == place) return;
  for (const char* name : {"Set_Volume_Effect", "Set_Volume_Background_Effect"}) {
    if (UI_fire::UI_open)
      sound::groupVolume(kVolumes.at(name), kSilent);
    else
      SetVolume(name, 0);
  }
}
