#pragma once

#include "engine/draw/sprite.h"
#include "engine/engine.h"

// A berth of a harbour. It guides a ship in with a mark and two lamps, and offers to become the home of one that lies
// there.
class Scene_Whart_SavePos : public Component {
 public:
  static inline int ReTurn = 1;  // any change makes every berth look again

  // Of the berth at which the player stands, for its conversations.
  static inline float Pos_X = 0, Pos_Y = 0, Rot_Z = 0;
  static inline int Ship_ID = 0;
  static inline std::string Ship_Name;

  enum Use { kFree, kMoored, kTaken };
  enum Lamp { kIdle, kWelcome, kKeepOut };
  Use State = kFree;
  Lamp LightID = kIdle;
  int m_Ship_ID = 0;  // the ship that lies here, or whose home it is

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void started() override;
  void step() override;
  void lateFrame() override;

 private:
  void scan();
  bool isHomeOf(int ship) const;
  bool isLinedUp(const Object& ship) const;
  int conversation() const;
  void handOver() const;
  void guide();

  Vec2 Abs_Pos;  // in the world; zero leaves the mark where the file has it
  float Abs_Rot = 0;
  bool IsByUse = false;  // taken for good
  Ref<Object> SavePos_obj, Top_obj;
  Ref<Sprite> LightTop_obj, Light_obj;
  std::vector<std::string> LightTop_all, Light_all;  // by LightID

  int MyReTurn = 0;  // this and the body as they were at the last scan
  Ref<Object> Player_obj;
  Ref<Object> Ship_obj;
  Vec2 Tag_v3;  // what the beacon's head turns to
  float Rot_timer = 3;
};
