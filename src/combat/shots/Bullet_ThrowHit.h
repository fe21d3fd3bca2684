#pragma once
#include <string>

#include "engine/engine.h"

// Added to a body that somebody has hurled. For up to a second that body is a weapon; then it takes the blow itself.
class Bullet_ThrowHit : public Component {
 public:
  Ref<Object> User_obj;        // the thrower
  std::string HitTag = "All";  // the Side it flies for
  int AtkValue = 0;

  void fields(Fields& f) override;
  void started() override;
  void step() override;

 private:
  std::string StartTag;  // the body's own tag
  float timer = 0;
};

// A giant flings its victim straight ahead, if he can be moved at all.
void hurl(Object& victim, Object& giant);
