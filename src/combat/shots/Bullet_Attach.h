#pragma once
#include <string>

#include "engine/engine.h"

// A charge that sticks to the first fitting unit it touches and rides along.
class Bullet_Attach : public Component {
 public:
  Ref<Object> User_obj;  // the shooter
  std::string TagName;   // its Side; "NpcNoScene" and "AllNoScene" leave the scenery alone
  bool ToSky = false;
  int AttachMinBodySize = 0;  // it glances off anything smaller, and then sticks to nothing
  bool IsAttach = false;      // it has made its one try
  Ref<Object> Attach_obj;     // the unit it rides

  void Input(Ref<Object> user, const std::string& side, bool toSky);
  // Sticks to this unit.
  void Set(Object& other);

  void fields(Fields& f) override;
  void lateFrame() override;
  void contactStay(const Contact& contact) override;

 private:
  Vec2 Pos;  // its place on the unit

  bool sticksTo(const std::string& tag) const;
};
