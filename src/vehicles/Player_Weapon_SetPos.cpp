#include "vehicles/Player_Weapon_SetPos.h"

#include "items/TankParts.h"

COMPONENT(Player_Weapon_SetPos);

const Player_Weapon_SetPos* Player_Weapon_SetPos::of(const std::string& model) {
  const Object* weapon = model.empty() ? nullptr : findTemplate(model);
  return weapon ? weapon->find<Player_Weapon_SetPos>() : nullptr;
}

void Player_Weapon_SetPos::fields(Fields& f) {
  static constexpr const char* names[kLayouts] = {"Pos_1", "Pos_2", "Pos_3", "Pos_4",
                                                  "Pos_5", "Pos_6", "Pos_7", "Pos_8"};
  f("obj", obj);
  f("MyDefault_ID", MyDefault_ID);
  for (int i = 0; i < kLayouts; ++i) f(names[i], Pos[i]);
}

void Player_Weapon_SetPos::validate(Problems& problems) {
  problems.require(offers(MyDefault_ID), "its default layout has no places");
  for (const std::vector<Vec2>& places : Pos)
    problems.require(places.empty() || places.size() == obj.size(), "a layout needs one place for each piece");
}

void Player_Weapon_SetPos::ReTurn() {
  if (SetPos_ID == 0) SetPos_ID = MyDefault_ID;
  NowSetPos_ID = SetPos_ID;
  plain().setInt(parts::mountKey(PosID) + "_SetPos", SetPos_ID);
  if (!offers(SetPos_ID)) return;
  for (std::size_t i = 0; i < obj.size(); ++i) obj[i]->localPlace(Pos[SetPos_ID - 1][i]);
}

void Player_Weapon_SetPos::lateFrame() {
  if (SetPos_ID != NowSetPos_ID) ReTurn();
}
