// The pages of the hunter and of his dog.
#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "engine/ui/ui.h"
#include "hero/Player_1.h"
#include "menus/Figures.h"
#include "party/Game_Hunter.h"
#include "party/Game_Pet.h"

namespace {

class CharacterPage : public Component {
 protected:
  void write(std::string_view label, std::string text) { ui::write(object(), label, std::move(text)); }
  void gauge(std::string_view label, int value, int most) { showGauge(ui::part(object(), label), value, most); }

  void showExperience(std::string_view label, int level, int experience, int needed) {
    constexpr int kTopLevel = 10;
    if (level < kTopLevel) return gauge(label, experience, needed);
    gauge(label, 1, 1);
    write(label, "-/-");
  }
};

class UI_2Jqv_Human : public CharacterPage {
 public:
  void lateFrame() override {
    write("Name", text::literal(Game::Player_Name));
    write("Label_Hunter_name", Game_Hunter::Hunter_name);
    write("Label_Hunter_lv", join("Lv.", Game_Hunter::Hunter_lv));
    showExperience("Label_Hunter_exp", Game_Hunter::Hunter_lv, Game_Hunter::Hunter_exp, Game_Hunter::Hunter_expNext);
    if (const auto* body = statsOf(Game::Player_human_obj_Tag)) {
      gauge("Label_Hunter_hp", body->Hp, body->Hp_max);
      gauge("Label_Hunter_mp", body->Mp, body->Mp_max);
    }
    write("Label_Hunter_atk", join(Player_1::Human_Atk));
    write("Label_Hunter_def", join(Player_1::Human_Def));
    write("Label_Hunter_crit", join(Player_1::Human_Crit, "%"));
    write("Label_Hunter_moveSpeed", withDecimals(Player_1::Human_MoveSpeed, 2));
    write("Label_Hunter_kill", join(Player_1::Hunter_KillNum));
    write("Label_Hunter_power", Game_Hunter::Hunter_power_name);
    ui::show(object(), "PointsLeft", Player_1::skillPoints() > 0);
    ui::part(object(), "Tip_GaE").localPlace({2.f * float(Game_Hunter::Hunter_GaE), 0});
  }
};
COMPONENT(UI_2Jqv_Human);

class UI_2Jqv_Pet : public CharacterPage {
 public:
  void lateFrame() override {
    using Pet = Game_Pet;
    ui::show(object(), "Nothing", Pet::User_Pet_Num == 0);
    ui::show(object(), "Dog", Pet::User_Pet_Num != 0);
    if (Pet::User_Pet_Num == 0) return;

    ui::image(object(), "Portrait").art = ui::artOr(Pet::Pet_iconName, "Npc_311");
    write("Label_Pet_name", text::literal(Pet::Pet_Name));
    write("Label_Pet_lv", join("Lv.", Pet::Pet_Lv));
    showExperience("Label_Pet_exp", Pet::Pet_Lv, Pet::Pet_Exp, Pet::Pet_ExpNext);
    gauge("Label_Pet_ap", Pet::Pet_Value_ActionPower, Pet::Pet_Value_ActionPowerMax);
    write("Label_Pet_like", join(Pet::Pet_Value_LikePower));
    write("Label_Pet_state", Pet::Pet_StateString);
    write("Label_Pet_atk", join(Pet::Pet_Atk));
    write("Label_Pet_armsatk", join(Pet::Pet_ArmsAtk));
    write("Label_Pet_moveSpeed", withDecimals(Pet::Pet_Speed, 2));
    write("Label_Pet_seeValue", withDecimals(Pet::Pet_See_Value, 2));
    write("Label_Pet_dead", join(Pet::Pet_Dead));
    write("Label_Pet_say", Pet::Pet_Say);
  }
};
COMPONENT(UI_2Jqv_Pet);

}  // namespace
