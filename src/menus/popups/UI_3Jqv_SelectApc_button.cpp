/*
 * Draws one row of the picker each frame and handles its press. Num chooses the source: 0 reads
 * the player, another value a team slot of UI_All, and both arrive as a Candidate, so lateFrame()
 * draws them alike. A press stores the row's number before it uses the item, because UseItems() is
 * given only the item's ID.
 */
#include "menus/popups/UI_3Jqv_SelectApc_button.h"

#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "hud/UI_All.h"
#include "items/Game_Items.h"

COMPONENT(UI_3Jqv_SelectApc_button);

namespace {

using Row = UI_3Jqv_SelectApc_button;

struct Candidate {
  Row::UseKind kind = Row::kNobody;
  std::string name, figures, portrait;
};

// In a machine the figures are its Sp, otherwise the hunter's Hp, or blank if he has no stats. The
// player's row is thus never kNobody.
Candidate player() {
  if (const RoleAttributes* body = statsOf(Game::Player_obj); body && body->IsMechanics)
    return {Row::kForMachines, Game::Player_Name, join(body->Sp, "/", body->Sp_max)};
  const RoleAttributes* hunter = statsOf(Game::Player_human_obj_Tag);
  return {Row::kForTheLiving, Game::Player_Name, hunter ? join(hunter->Hp, "/", hunter->Hp_max) : ""};
}

Candidate teamMember(int slot) {
  const RoleAttributes* member = statsOf(UI_All::SelectApc_obj[slot]);
  if (!member) return {};
  return {member->IsMechanics ? Row::kForMachines : Row::kForTheLiving, member->Name,
          join(member->Hp, "/", member->Hp_max), member->IconName};
}

}  // namespace

void UI_3Jqv_SelectApc_button::fields(Fields& f) {
  f("Num", Num);
  f("icon", icon);
  f("label_name", label_name);
  f("label_hp", label_hp);
  f("label_hptype", label_hptype);
  f("label_button", label_button);
}

void UI_3Jqv_SelectApc_button::lateFrame() {
  const Candidate who = Num == 0 ? player() : teamMember(Num);
  // The test for kNobody comes first, so an empty slot cannot suit an item even if the wanted type
  // is 0.
  const bool isThere = who.kind != kNobody, suits = isThere && who.kind == UI_All::SelectApc_UseItemsType;
  icon->art = ui::artOr(who.portrait, "Npc_0");
  icon->colour = Color{}.withAlpha(isThere ? 1 : 0.2f);
  label_name->text = text::literal(who.name);
  label_hp->text = who.figures;
  label_hptype->text = !isThere ? "" : who.kind == kForMachines ? "装甲片" : "生命值";
  label_button->text = suits ? "选择" : "--";
  label_button->colour = suits ? Color{} : Color{0.4f, 0.4f, 0.4f};
  object().get<ui::Button>().usable = suits;
}

void UI_3Jqv_SelectApc_button::pressed() {
  UI_All::SelectApc_TagID = Num;
  Game_Items::UseItems(UI_All::SelectApc_UseItemsID);
}
