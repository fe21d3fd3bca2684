// The team on the HUD: a portrait for each member, and the picture that sweeps in when one uses his team skill.
#include "combat/aim/Find_TagObj.h"
#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Pacing.h"
#include "dialogue/UI_NpcSay.h"
#include "hud/HudScreen.h"
#include "hud/UI_2Jqv_SetKeyCode.h"
#include "hud/UI_fire.h"
#include "hud/buttons/HudButton.h"
#include "party/Game_Team.h"

namespace {

// The first press chooses a companion for a move order. The second takes that back and calls on him: in a fight for
// his team skill, otherwise to catch up.
class UI_button_Team : public HudButton {
 public:
  int Num = 1;      // the slot
  Ref<Object> tip;  // shown while he is chosen

  void fields(Fields& f) override {
    f("Num", Num);
    f("tip", tip);
  }

  void lateFrame() override { tip->activate(companion() && Game_Team::SetMovePos_obj == companion()); }

  void pressed() override {
    if (UI_fire::UI_open || UI_NpcSay::NpcSay_on) return;
    const Ref<Object> chosen = std::exchange(Game_Team::SetMovePos_obj, nullptr);
    RoleAttributes* member = statsOf(companion());
    if (!member || !companion()->isActive()) return;
    member->MovePos = {};
    companion()->get<Find_TagObj>().Team_Tag_obj = nullptr;
    if (chosen != companion())
      Game_Team::SetMovePos_obj = companion();
    else if (canBeCalled(*member))
      member->Skill_Use = true;
  }

 private:
  const Ref<Object>& companion() const { return Game_Team::Apc.at(Num); }

  static bool canBeCalled(const RoleAttributes& member) {
    constexpr float kFarAway = 20;
    if (Game::Pet_UseSee_on || member.Debuff_Confusion_on || member.State_Inaction) return false;
    return Game::IsFire || distance(member.object().place(), Game::Player_Pos) > kFarAway;
  }

  Key key() const override {
    using Keys = UI_2Jqv_SetKeyCode;
    return Num == 1 ? Keys::Team_Skill_1 : Num == 2 ? Keys::Team_Skill_2 : Keys::Team_Skill_3;
  }
  bool hearsKey() const override { return !UI_fire::UI_open && !Game::Pet_UseSee_on && keysAreFree(); }
};
COMPONENT(UI_button_Team);

const std::pair<bool RoleAttributes::*, const char*> kAilments[] = {
    {&RoleAttributes::Debuff_Def_on, "debuff_Def"},
    {&RoleAttributes::Debuff_Engine_on, "debuff_Engine"},
    {&RoleAttributes::Debuff_Move_on, "debuff_Move"},
    {&RoleAttributes::Debuff_Auto_on, "debuff_Auto"},
    {&RoleAttributes::Debuff_Corrosion_on, "debuff_Corrosion"},
    {&RoleAttributes::Debuff_Blood_on, "debuff_Blood"},
    {&RoleAttributes::Debuff_Ice_on, "debuff_Ice"},
    {&RoleAttributes::Debuff_Emp_on, "debuff_Emp"},
    {&RoleAttributes::Debuff_Fire_on, "debuff_Fire"},
    {&RoleAttributes::Debuff_Dizzy_on, "debuff_Dizzy"},
    {&RoleAttributes::Debuff_Poison_on, "debuff_Poison"},
};

// Its children are the frames of slots 1 to 3.
class TeamPortraits : public Component {
 public:
  Ref<Object> debuffIcon;  // template

  void fields(Fields& f) override { f("debuffIcon", debuffIcon); }

  void lateFrame() override {
    if (UI_fire::UI_open || !hasPassed(Game_Team::ReTurnCD, 0.3f, realFrameTime())) return;
    for (int slot = 1; slot <= Game_Team::kMostMembers; ++slot) {
      Object& frame = *object().children().at(slot - 1);
      const RoleAttributes* member = statsOf(Game_Team::Apc[slot]);
      frame.activate(member);
      if (member) fill(frame, *member);
    }
  }

 private:
  void fill(Object& frame, const RoleAttributes& member) const {
    frame.get<ui::Button>().icon = ui::artOr(member.IconName, "Npc_0");
    ui::write(frame, "Name", member.Name);
    ui::bar(frame, "Health").value = barShare(member.Hp, member.Hp_max);
    ui::show(frame, "Ready", member.Skill_Ready);

    std::vector<const char*> ailments;
    for (const auto& [isOn, art] : kAilments)
      if (member.*isOn) ailments.push_back(art);
    const std::vector<Object*> icons = ui::rows(ui::part(frame, "Debuffs"), *debuffIcon, ailments.size());
    for (std::size_t i = 0; i < icons.size(); ++i) icons[i]->get<ui::Image>().art = ailments[i];
  }
};
COMPONENT(TeamPortraits);

class TeamSkillCutIn : public Component {
 public:
  void lateFrame() override {
    if (const int row = std::exchange(Game_Team::SkillUse_ID, 0)) SkillUse_Show(row);
    secondsLeft -= realFrameTime();
    object().get<ui::Tween>().play(secondsLeft > 0 && !UI_fire::UI_open);
  }

 private:
  void SkillUse_Show(int ID) {
    const Game_Team::Hunter* hunter = Game_Team::hunter(Game_Team::Team_ApcID.at(ID));
    if (!hunter) return;
    ui::image(object(), "Portrait").art = ui::artOr(Game_Team::Team_ApcIconName[ID], "Npc_0");
    ui::image(object(), "Streak").colour = hunter->colour;
    ui::write(object(), "Name", hunter->name);
    secondsLeft = 1.6f;
  }

  float secondsLeft = 0;
};
COMPONENT(TeamSkillCutIn);

}  // namespace
