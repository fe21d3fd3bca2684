#pragma once

#include <string>

#include "core/Game.h"

// What kind of place an area is. It sits on the root of every area; the values go to the statics of the same name.
class Game_Scene : public Component {
 public:
  std::string Scene_Name;  // an area without a name counts as missing
  bool InSide_on = false;
  bool Safe_on = false;
  bool HumanFight_on = false;
  int Tank_Or_Human = 0;
  float Coordinates_X = Game::kNoCoordinates, Coordinates_Y = Game::kNoCoordinates;
  int BGM_ID = 0;
  bool LimitOfVision = false;
  bool AirPollution_on = true;
  bool NoMap_on = false;
  int Set_LiftFnum = 0;  // which floor of a building with a lift; 0 none
  bool IsInDream_on = false;
  float InNight_alpha = 0;
  bool InShip_on = false;
  bool TeamEmail_ApcCome = true;
  int Weather_ID = 0;

  void publish() const;  // copies the settings to the blackboard

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void started() override;
};
