#pragma once

#include <array>
#include <string>

#include "engine/engine.h"

namespace engine {
class Animator;
class WorldText;
}  // namespace engine

// The frog race: four frogs out of six line up, the player backs one with game coins, and it may win him vouchers.
// Its track lies far outside every area and is watched through the HUD's mini-game camera.
class PlayGame_FrogRace : public Component {
 public:
  static constexpr int kLanes = 4;
  static constexpr float kTrackEnd = 13.837f;  // the track runs so far to either side
  static constexpr const char* kCoin = "Items_GameCoin";

  struct Lane {
    int on_temp;  // the frog; 0 while the lane is empty
    std::string Apc_Name, Apc_Tip;
    float Apc_Run;  // its x
  };
  static inline std::array<Lane, kLanes> lanes{};
  static Lane& lane(int number) { return lanes.at(number - 1); }

  static inline bool User_on = false;  // the player has chosen
  static inline int UseID = 0;         // this lane
  static inline bool Start_on = false;
  static inline bool Over_on = false;    // a frog has finished,
  static inline int WinnerID = 0;        // in this lane
  static inline bool ReWard_on = false;  // the first seconds after that

  static inline bool ReStart_on = false;     // a new round has been asked for
  static inline float ReStart_on_timer = 0;  // s since
  static inline bool Destroy_on = false;     // the frogs of the last one are to leave

  static inline float Max_x = 0;                                     // how far the best has come
  static inline int Round = 0;                                       // since the page was opened
  static inline int GameCoin = 1;                                    // stake and prize of this round
  static inline int Win_Round_FrogRace = 0, Round_Max_FrogRace = 0;  // races ever won and finished

  static bool isPageOpen();
  static bool canPayStake();

  void ReStart();

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void started() override;
  void frame() override;
  void lateFrame() override;

 private:
  void fillLane();
  void prepareRound();
  void bookResult();

  std::array<Ref<Object>, kLanes> Csys;  // where the lanes begin
  Ref<Object> Apc_obj;                   // the runner's template
  Ref<Object> UI_view;                   // the result
  Ref<engine::WorldText> Text_winner, Text_tip;
  Ref<Object> confetti;
  Ref<engine::Animator> crowd;
  Ref<Object> Game_FrogRace_Camera;

  bool GetReward_on = false;  // this round's result has been booked
  float ReWard_on_timer = 0;
};
