#pragma once

#include <array>
#include <vector>

#include "engine/engine.h"

// The ways in which a weapon can be fitted to the tank. It sits on the weapon's template, which is named like the
// model ("Fupao1"), and moves the weapon's pieces to the places of the chosen way.
class Player_Weapon_SetPos : public Component {
 public:
  static constexpr int kLayouts = 8;
  static constexpr int kFirstOnHull = 6;  // from here on a secondary gun turns with the hull, not with the turret

  int MyDefault_ID = 1;
  int SetPos_ID = 0;  // the chosen layout, 1 to 8; 0 while none is chosen
  int NowSetPos_ID = 0;
  int PosID = 0;  // the turret slot

  // Those of a model; none for one that is no weapon of the tank.
  static const Player_Weapon_SetPos* of(const std::string& model);

  const std::vector<Vec2>& placesOf(int layout) const { return Pos[layout - 1]; }
  bool offers(int layout) const { return layout >= 1 && layout <= kLayouts && !Pos[layout - 1].empty(); }
  // Moves the pieces now.
  void ReTurn();

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void lateFrame() override;

 private:
  std::vector<Ref<Object>> obj;
  std::array<std::vector<Vec2>, kLayouts> Pos;  // for each layout a place for each piece
};
