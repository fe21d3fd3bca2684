#pragma once

#include <vector>

#include "engine/engine.h"

// Legs on which a machine walks. Its body glides; each foot stays where it was planted until its anchor on the body has
// gone too far, and then steps after it. A planted foot is solid to everybody but its owner, whose trigger collider
// must be larger than its solid one, and to the player unless it is an enemy's. The legs look after themselves: they
// rest with the dead and go with the body.
//   Legs: {Jiao_obj: [./Left, ./Right], JiaoPos_obj: [./LeftAnchor, ./RightAnchor], Jiao_Effect_obj: mecha_footfall}
class Legs : public Component {
 public:
  std::vector<Ref<Object>> Jiao_obj;     // the feet, each with a collider, a line and its picture as the child Shoe
  std::vector<Ref<Object>> JiaoPos_obj;  // their anchors
  Ref<Object> Jiao_Effect_obj;           // a footfall

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void started() override;
  void lateFrame() override;
  void contactStay(const Contact& contact) override;
  void enabled() override { showFeet(true); }
  void disabled() override { showFeet(false); }
  void destroyed() override;

 private:
  struct Stance {
    Vec2 JiaoNowPos;  // where the foot is planted
    float JiaoNowRot = 0;
    float JiaoDistanceMax = 0;  // its stride: as far as the anchor is from the body's middle
    Vec2 liftedAt;              // its picture swings over from here
    float swung = 1;            // share of that way
  };

  std::vector<Stance> stances;
  float Jiao_timer = 0;
  float RePos_Cd = 0;
  std::size_t RePos_Id = 0;  // the leg whose turn it is to tidy up

  float drift(std::size_t leg) const;
  void plant(std::size_t leg);
  void tidyUp();
  void stride(std::size_t leg);
  void carry(std::size_t leg);
  void letPlayerPass(const Object& foot) const;
  void draw(std::size_t leg);
  void showFeet(bool shown) const;
};
