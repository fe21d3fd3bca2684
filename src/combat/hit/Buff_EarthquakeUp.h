#pragma once
#include "engine/draw/sprite.h"
#include "engine/engine.h"

// Being in the air: thrown up, jumping or dropping from the sky. Seen from above, the body grows and shrinks again
// while its shadow slides away and back. It is added to whatever leaves the ground, and removes itself on landing.
class Buff_EarthquakeUp : public Component {
 public:
  float rateMax = 1.2f;       // scale at the peak
  float timerMax = 0.2f;      // s of rise; 0 before the first frame: by the body's mass
  float massValue = 0;        // a body of this mass rises for a whole second; 0 stands for 20
  float timer = 0;            // s risen
  bool IsStartMax = false;    // it starts at the peak and only falls
  bool IsKeepMax = false;     // it hangs at the peak while this is set
  float Speed = 1;            // scale gained and lost a second
  bool IsJump = false;        // it reaches the full peak, however heavy it is
  bool V3_lock_on = false;    // it stays over the spot it left
  bool Rot_lock_on = true;    // it keeps its heading
  float Shadow_PosY = 0;      // how far below it the shadow lies
  Ref<Object> Shadow_Sprite;  // the objects whose pictures cast the shadows
  Ref<Object> Shadow_Sprite_other;
  Ref<Object> Shadow_obj_tag;  // the shadows
  Ref<Object> Shadow_obj_tag_other;

  struct Leap {
    float peak = 1.2f;  // scale
    float rise = 0.5f;  // s
    bool keepsPlace = false, keepsHeading = false, startsAtPeak = false;
    float mass = 0;  // as massValue
  };
  void Input(const Leap& leap);
  // Casts the shadow from this picture.
  void Shadow(Sprite& picture);
  // High enough for ground shots to pass under it: from 60 % of the rise until it lands.
  bool isFlying() const { return timerMax > 0.1f && timer > 0.6f * timerMax && timer < 1.1f * timerMax; }

  void fields(Fields& f) override;
  void started() override;
  void frame() override;
  void step() override;
  void lateFrame() override;
  void destroyed() override;

 private:
  Vec2 startScale, peakScale, scaleNow;
  Vec2 V3_lock;
  float Rot_z = 0;
  float Color_a = 0;           // opacity of the shadow
  int BeHit_StopDown = 0;      // frames for which a hit holds the fall
  int BeHit_StopDown_Max = 0;  // the lighter the body, the more
  int BeHit_BeForeTagHp = 0;

  void castShadow(Sprite& picture, Ref<Object>& source, Ref<Object>& shadow);
  void placeShadow(const Ref<Object>& shadow, const Ref<Object>& source);
  void zoomCamera(float goal, float by);
  void rise();
  void fall();
  void land();
  void hangWhenHit();
};
