// The player's side of a unit: orders, the use and board prompts, the target lock and talking.
#include <algorithm>

#include "combat/Effects.h"
#include "combat/aim/Find_TagObj.h"
#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/view/MainCamera.h"
#include "dialogue/UI_NpcSay.h"
#include "hud/buttons/UI_button_move.h"
#include "items/UseTarget.h"
#include "party/Game_Pet.h"
#include "party/Game_Team.h"
#include "vehicles/Player.h"
#include "vehicles/Player_RentTank.h"

namespace {

constexpr std::string_view kOrderLabels[] = {"驻点", "召回", "移动", "对话", "防守", "视野", "技能"};

}  // namespace

void RoleAttributes::ClearTip() {
  withdrawUse(object(), Tip_Use_obj);
  for (Ref<Object>* tip : {&Tip_Type_obj, &Tip_CanIn_obj, &Tip_TeamUse_obj, &Move_Tip})
    destroy(std::exchange(*tip, nullptr));
}

void RoleAttributes::showPrompt(Ref<Object>& prompt, std::string_view name, bool shown) {
  Object& self = object();
  if (!prompt) {
    if (!shown) return;
    prompt = spawnPrefab(name, self.place());
    // Below a stretched unit it would be skewed.
    prompt->parent(self.localScale().x == self.localScale().y ? &self : self.parent());
  }
  prompt->activate(shown);
  if (shown) prompt->pose(self.place(), 0);
}

void RoleAttributes::showOrders() {
  const bool chosen = Game_Team::SetMovePos_obj == object();
  showPrompt(Tip_TeamUse_obj, "Tip_TeamUse_obj", chosen);
  if (chosen) Move_TipOn = true;
  const bool underWay = Move_TipOn && MovePos != Vec2{} && Hp > 0;
  showPrompt(Move_Tip, "Move_Tip", underWay);
  if (underWay) Move_Tip->get<Line>().between(object().place(), MovePos);

  if (!TeamSet_StateTemp.empty() && std::ranges::count(kOrderLabels, TeamSet_StateNow) == 0)
    TeamSet_StateNow = TeamSet_StateTemp;
}

void RoleAttributes::offerUse() {
  Object& self = object();
  if (!canTalk() && !IsUseTip_On) return withdrawUse(self, Tip_Use_obj);

  const bool willing = (Hp >= 1 || UserType.empty()) && (!Game::IsFire || self.tag() == Tag::Apc);
  // On a platform a companion would always be nearer than its levers; there he is spoken to by a press on him.
  const bool inReach =
      IsStay_on && !IsInMobileStation && !State_Inaction && (playerIsVehicle() || Game::Player_HitInfo_Obj == self);
  if (!offersUse(self, Tip_Use_obj, willing && inReach)) return;
  turnToEachOther(self);
  if (IsUseTip_On) {
    IsUseTip_Back = true;
  } else {
    pressed();
  }
}

void RoleAttributes::offerBoarding() {
  if (Game::IsRideUse_obj == object() && !IsStay_on) Game::IsRideUse_obj = nullptr;
  // A ship's berth shows a prompt of its own.
  const bool isTank = object().find<Player>() || object().find<Player_RentTank>();
  showPrompt(Tip_CanIn_obj, "Tip_CanIn_obj", isTank && Game::IsRideUse_obj == object());
}

void RoleAttributes::pressed() {
  if (object() == Game::Player_obj) return pressUseSign();
  if ((Hp <= 0 && !UserType.empty()) || Game::Player_State_Inaction || State_Inaction || Game::User_Observer) return;
  if (Game::ActionStop && !Game_Team::SetMovePos_obj) return;
  if (UI_button_move::TagSkill_on) return;  // that press only names the place for a companion's skill
  toggleLock();
  if (Game_Team::SetMovePos_obj) return;  // to send a companion to somebody's side is not to speak to that one
  if (canTalk() && !UI_NpcSay::NpcSay_on) talk();
  if (IsUseTip_On) IsUseTip_Back = true;
}

void RoleAttributes::toggleLock() {
  const RoleAttributes& whole = host() ? *host() : *this;
  Object& target = whole.object();
  if (target.tag() != Tag::Npc || Game::IsUse_obj == target || !whole.CanLock || whole.Hp < 1 || whole.IsHide) return;
  if (!Game_Team::SetMovePos_obj) {
    Game::TagLock_NpcObj = Game::TagLock_NpcObj == target ? nullptr : &target;
  } else if (auto* finder = Game_Team::SetMovePos_obj->find<Find_TagObj>(); finder && !whole.IsNeutral) {
    finder->Team_Tag_obj = target;
  }
}

void RoleAttributes::talk() {
  if (Game::IsFire && object().tag() != Tag::Apc) return Game::note("战斗中，不要分心");
  if (NpcSay_NeedNear && !IsStay_on) return Game::note("距离太远");
  if (Game_Pet::barksAt(object())) return;

  if (NpcSay_Num != 0) {
    UI_NpcSay::Say(NpcSay_Num);
  } else {
    const std::string& line = anyOf(NpcSay_List);
    NpcSay_List_ShowName ? UI_NpcSay::SayOn(Name, IconName, line) : UI_NpcSay::SayOn(line);
  }
  MainCamera::LookAtSpeaker(object());
}
