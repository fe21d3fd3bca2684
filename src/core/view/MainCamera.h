#pragma once

#include <optional>

#include "engine/engine.h"

// Follows the controlled body, glances at whatever the story wants seen and comes back, and keeps the zoom step of
// each kind of body. A step runs from -3, the closest; each adds a quarter of the base height to the view.
class MainCamera : public Component {
 public:
  static inline bool ReTurn_on = false;  // request: size the view, lay out the joystick, store the zoom steps
  static inline Vec2 MainCamera_Pos;
  static inline float MianCamera_Rot = 0;
  static inline Vec2 Tag_v3{9999999, 9999999};   // the point to look at; Game::Null_V3 when none
  static inline Ref<Object> Tag_obj;             // the object to look at
  static inline float Look_tag_timer = 0;        // s spent at the target, then on the way back
  static inline Ref<Object> IsBossOn_obj;        // the boss last looked at in this area
  static inline int MC_NowValue = 0;             // the zoom step last set
  static inline int MC_temp = 0;                 // the step in force
  static inline int MC_temp_Rate = 0;            // extra steps the observer mode allows
  static inline float MC_temp_EarthquakeUp = 0;  // extra zoom-out while the body is in the air
  static inline float MC_value = 0;              // the zoom shown, gliding toward the step
  static inline Ref<Object> Map_Camera_Tag;      // the camera of the small map, for the HUD to show

  // What the player has come to watch: the view glides over and opens to that step, and returns to him afterwards.
  struct Spectacle {
    Vec2 middle;
    int step;
  };
  static inline std::optional<Spectacle> spectacle;

  static void LookAtTag(Vec2 V3);  // Game::Null_V3 ends the look
  static void LookAtTagObj(Ref<Object> Obj);
  // Turns to a distant speaker, but not in a fight: the world waits for a talk, and not for a look.
  static void LookAtSpeaker(const Object& speaker);
  static const char* stepKey();   // where the zoom step of the present kind of body is stored
  static void MC_Set(int value);  // forces that step

  void ReTurnMainCamera();
  void ReTurnJoystickMap();

  int MC_Num = 1;           // 1 the main view, 0 a camera that only keeps its size
  Ref<Object> View_Camera;  // the camera it sizes, below the shaking mount; itself when none
  Ref<Object> Effect_Camera, Map_Camera, PostProcessing_obj;
  Ref<Object> look_move_obj;  // template of the marker the camera rides during a look

  void fields(Fields& f) override;
  void started() override;
  void frame() override;
  void lateFrame() override;

 private:
  void setGreyScale(bool on);
  Vec2 screenSize() const;
  void readScreen();
  void followAndLook();
  void lookAtPoint();
  void lookAtObject();
  void glideZoom();
  void readZoomSteps();
  void chooseZoomStep();
  void refresh();

  float X = 0, Y = 0, XY = 0;  // the screen at the last layout, and its ratio
  Vec2 Tag_player_v3;          // whom it follows this frame
  Vec2 watched;                // the middle of the last spectacle
  float watching = 0;          // 0 the view is at the player, 1 over there
  Ref<Object> look_move_objTag;
  float look_move_rot = 0;
  float look_move_speed = 0;
  bool Look_ReTurn = false;          // the marker has set out for this request
  float Look_ReTurn_CheckTimer = 0;  // s since the request
  bool see_tag_on = false;           // on the way back
  int MC_Human = 0, MC_Tank = 0, MC_Ship = 0;
  Ref<Object> NowScene_obj;
};
