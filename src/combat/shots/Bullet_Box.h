#pragma once
#include <string>

#include "combat/hit/MetList.h"
#include "engine/draw/animator.h"
#include "engine/engine.h"

// An area that stays for a while: a blast, a lasting zone or a mine. The harm is done by a carrier on it, or by the
// templates that it spawns.
class Bullet_Box : public Component {
 public:
  enum Mode {
    Blast,           // shows Effect_baozha and is gone after Dead_timer
    Zone,            // answers everybody inside with Effect_baozha every 0.3 s, for good
    RepeatingBlast,  // a blast that also spawns Effect_2_HitBox every 0.2 s
    ContactMine,     // gone at the first touch, or after Dead_timer
    Repeater,        // spawns Effect_2_HitBox every 0.2 s, for good
    PressureMine,    // a unit on the ground lights its fuse, if its side is "All"
  };

  int BoxOrHit = Blast;
  std::string Name;  // its Side
  bool ToSky = false;
  Ref<Object> Effect_baozha;
  Ref<Object> Effect_2_HitBox;
  float Dead_timer = 0;
  float timer = 0;
  bool Hit_on = false;     // it has ended
  bool Dilei_on = false;   // a mine's fuse burns
  float Dilei_timer = 0;   // s of fuse left
  Ref<Animator> Dilei_an;  // plays "fire" meanwhile

  void fields(Fields& f) override;
  void enabled() override;
  void started() override;
  void frame() override;
  void step() override;
  void contactBegin(const Contact& contact) override;
  void contactStay(const Contact& contact) override;

 private:
  float BoxOrHit_2_CD = 0;  // s since the last Effect_2_HitBox
  float Fixed_Timer = 0;    // s since a zone last forgot whom it has answered
  MetList TagValue;

  bool reactsTo(const std::string& tag) const;
  void mute(bool muted);
  void burnFuse();
};
