// Observer mode: the body is held where it stands, and the player steers the camera inside a square.
#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Locations.h"
#include "core/view/MainCamera.h"
#include "engine/draw/screen.h"
#include "engine/input.h"
#include "hud/UI_2Jqv_SetKeyCode.h"
#include "hud/UI_fire.h"

namespace {

constexpr float kSpeed = 5;          // units a second, for each source that asks
constexpr float kScreenMargin = 10;  // pixels in which the pointer pushes the view

struct Wish {
  bool left, right, down, up;

  bool any() const { return left || right || down || up; }
  Vec2 direction() const { return {float(right - left), float(up - down)}; }
};

std::array<Wish, 4> wishes() {
  using Keys = UI_2Jqv_SetKeyCode;
  const Vec2 pointer = input::pointer().place, stick = input::stick();
  return {{
      {pointer.x<kScreenMargin, pointer.x> screen::size().x - kScreenMargin,
       pointer.y > screen::size().y - kScreenMargin, pointer.y < kScreenMargin},
      {input::isDown(Keys::Move_Left), input::isDown(Keys::Move_Right), input::isDown(Keys::Move_Down),
       input::isDown(Keys::Move_Up)},
      {stick.x<0, stick.x> 0, stick.y<0, stick.y> 0},
      {Game::User_Observer_Camera_Pos_Left, Game::User_Observer_Camera_Pos_Right, Game::User_Observer_Camera_Pos_Down,
       Game::User_Observer_Camera_Pos_Up},
  }};
}

std::optional<Vec2> middleOfEnemies() {
  Vec2 sum;
  int count = 0;
  for (const Ref<Object>& enemy : Game::Npc_all) {
    if (!enemy) continue;
    sum += enemy->place();
    ++count;
  }
  return count > 0 ? std::optional(sum / float(count)) : std::nullopt;
}

}  // namespace

void Game::User_ObserverSet(float Pos_X, float Pos_Y, float Distance, int MC_temp_Rate) {
  note("进入观察模式");
  User_Observer = true;
  if (Player_obj) {
    User_Observer_IsSeting_pos = Player_obj->place();
    User_Observer_IsSeting_rot = Player_obj->angle();
  }
  User_Observer_pos = {Pos_X, Pos_Y};
  User_Observer_distance = Distance;
  User_MC_temp_Rate = MC_temp_Rate;
  Game_AllReTurn();
}

// Game's late frame comes after the camera's, so the place given here is the one that is seen.
void Game::observe() {
  Vec2& offset = User_Observer_Camera_PosTemp;
  if (!User_Observer) {
    if (User_Observer_IsSeting_pos == Null_V3) return;
    User_Observer_IsSeting_pos = Null_V3;
    MainCamera::MC_temp_Rate = 0;
    UI_fire::ReTurn = true;
    offset = {};
    return;
  }

  MainCamera::MC_temp_Rate = User_MC_temp_Rate;
  if (Player_obj && User_Observer_IsSeting_pos != Null_V3) {
    if (auto* stats = Player_obj->find<RoleAttributes>()) stats->ImmuneCaught(2);
    Player_obj->pose(User_Observer_IsSeting_pos, User_Observer_IsSeting_rot);
    if (offset == Vec2{}) {  // the view sets out from the body, and leaves the player time to steer it
      offset = User_Observer_IsSeting_pos - User_Observer_Camera_Pos;
      User_Observer_Camera_PosAuto_onTimer = 5;
    }
  }
  if (Player_State_Inaction) User_Observer = false;

  for (const Wish& wish : wishes()) {
    if (ActionStop || !wish.any()) continue;
    offset += wish.direction() * kSpeed * frameTime();
    User_Observer_Camera_PosAuto_onTimer = 5;
  }
  if (User_Observer_Camera_PosAuto_onTimer < 1) offset = middleOfEnemies().value_or(offset);
  offset = withinSquare(offset, {}, User_Observer_distance);
  Main_Camera_obj->place(withinSquare(User_Observer_Camera_Pos + offset, User_Observer_pos, User_Observer_distance));
}
