#include "weapons/ZB_Player_Cpu7.h"

#include "combat/fields/Bullet_AThood.h"
#include "core/Game.h"
#include "core/Pacing.h"
#include "hud/UI_fire.h"
#include "vehicles/Player.h"

COMPONENT(ZB_Player_Cpu7);

namespace {

bool isPowered() {
  const Player* tank = Player::own();
  return tank && tank->isDriven() && tank->Id_Cpu == "Cpu7" && tank->Naijiu_Cpu >= 1;
}

}  // namespace

void ZB_Player_Cpu7::fields(Fields& f) {
  f("AT_all", AT_all);
  f("AT_all_an", AT_all_an);
  f("Other_an", Other_an);
  f("Other_AThood_obj", Other_AThood_obj);
}

void ZB_Player_Cpu7::started() { raise(); }

void ZB_Player_Cpu7::raise() {
  Hp = 999'999;  // cut to its maximum in the next frame
  ReTurn_on = false;
  if (!isPowered()) return;
  UI_fire::Tip(UI_fire::Color_Blue, "防御力墙已启动", Game::Player_Pos, 2);
  AT_all->activate(true);
  AT_all_an->play("AThood_all");
  for (const Ref<Animator>& segment : Other_an) segment->play("AThood");
}

void ZB_Player_Cpu7::frame() {
  if (!isPowered()) return AT_all->activate(false);
  if (ReTurn_on && hasPassed(ReTurn_timer, 30)) raise();
  HpMax = Player::own()->Lv_Cpu * 50 + 100;
  Hp = clamp(Hp, 0, HpMax);
  payForBlows();
  ReTurn_on = Hp < 1;
  AT_all->activate(!ReTurn_on);
}

void ZB_Player_Cpu7::payForBlows() {
  for (const Ref<Object>& segment : Other_AThood_obj) {
    Bullet_AThood& shield = segment->get<Bullet_AThood>();
    shield.User_obj = User_obj;
    if (shield.Bullet_Hp <= 0) continue;
    Hp -= std::exchange(shield.Bullet_Hp, 0);
    if (Hp < 1)
      UI_fire::Tip(UI_fire::Color_Red, "防御力墙失效", Game::Player_Pos, 1);
    else
      UI_fire::Tip(UI_fire::Color_Blue, join("防御力墙耐久 ", Hp), Game::Player_Pos, 1);
  }
}

void ZB_Player_Cpu7::lateFrame() {
  if (!isPowered()) return;
  object().pose(Game::Player_obj->place(), Game::Player_obj->angle());
  if (!ReTurn_on && hasPassed(HpUptimer, 1.5f)) ++Hp;
}
