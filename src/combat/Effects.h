#pragma once
// What flashes, marks and signs are made of. None of it changes the course of a fight.
#include <string>

#include "engine/draw/draw.h"
#include "engine/engine.h"

// Fades out the picture and the light of its object, and then removes it.
class Fading : public Component {
 public:
  float wait = 0;     // s at full strength
  float seconds = 1;  // of fading
  float linger = 0;   // s it stays on unseen, for its particles
  float grow = 1;     // its size at the end, over that at the start

  void fields(Fields& f) override;
  void started() override;
  void frame() override;

 private:
  float age = 0, pictureAlpha = 1, lightAlpha = 1;
  Vec2 startScale;
};

// Leaves something where its object first appears: a shot its muzzle flash, an explosion its scorch mark.
// They are named, not linked, so that a shooter's own copy of a shot does not copy them too.
class Leaves : public Component {
 public:
  std::string effect;  // turned like the object
  std::string mark;    // turned at random and scaled like the object; never on water

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void started() override;
};

// Keeps a sign upright on the screen, whichever way the unit or the view turns.
class Upright : public Component {
 public:
  void lateFrame() override;
};

// A copy of the template, if there is one, at the place and angle of `where`.
Object* spawnAt(const Ref<Object>& source, const Object& where);

// The same for a template that the game must have: "Tip_use_obj".
Object& spawnPrefab(std::string_view name, Vec2 place, float angle = 0);

// Plays the state, if there is an animator.
void playState(const Ref<Animator>& animator, const std::string& state);
