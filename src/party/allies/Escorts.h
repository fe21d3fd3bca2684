#pragma once

#include <string>
#include <vector>

#include "units/Fighter.h"

// Somebody of the story who walks with the player for the length of one quest. The area brings her and takes her away.
class Escort : public Fighter {
 public:
  void fields(Fields& f) override;

 protected:
  void everySecond() override;
  void showHelpless() override;
  void chase(Object&) override { rest(); }
  void rest() override { idle(); }
  void always() override { giveWay(); }

  virtual bool canWalk() const { return !BeHitting; }
  void stride() { stride(movingState); }  // a step toward Rot_z
  void stride(const std::string& state, float pace = 1);
  void idle(const std::string& pose = "Wait");
  void sayGroan() const;
  void sink();  // with all eyes on her, unless they are needed elsewhere

  static int sightInFight();  // of one who fights beside the player

  float toPlayer_V3 = 0;  // as of the last second
  bool Wait_on = false;   // she has come to rest

 private:
  std::vector<std::string> BeCatchSay;  // when the hunter picks her up
  float Wait_cd = 0;
};

// A scholar who has come to fetch her colleague, and lets nothing stop her.
class Apc_Melica_1 : public Escort {
 public:
  Ref<Object> Tag_obj;  // whom she walks to; she has no target in a fighter's sense

 private:
  void rest() override;
};
