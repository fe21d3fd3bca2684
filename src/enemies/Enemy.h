#pragma once

#include <string>
#include <vector>

#include "units/Fighter.h"

// What creatures, machines and bosses have in common: they look for the player once a second, are angered by a hit, go
// home when they have lost him, and pay when they die.
class Enemy : public Fighter {
 public:
  enum class Leash { None, Common, Boss };  // which of the world's two distances holds it near its home

  struct Drop {
    std::string item;
    int count = 1;
    int rate = 1;         // one time in so many
    bool bySize = false;  // likelier from a big specimen
    int most = 0;         // above `count`: any number up to this
    void fields(Fields& f);
  };

  // The kind.
  std::string Kill;  // names its kill counters; none: it leaves no record and pays nothing
  int Exp = 0, Gold = 0;
  std::vector<Drop> drops;
  bool alwaysPays = false;  // even when it was called in without rewards
  Leash leash = Leash::Common;
  float leashExtra = 0;
  float aggression = 5;  // s for which a hit keeps it fighting, counted from the first
  bool heedsKeepFight = false;
  bool keepFightUnleashes = false;  // whoever is called in so takes up the hunt even beyond his leash
  int forgetsBeyond = 0;            // it keeps hunting up to this distance; 0: its sight
  std::string huntCry;              // a clip
  Ref<Object> huntMark;             // shown over it when it takes up the hunt

  // How it stands.
  bool Seeing = false;                                        // it hunts
  bool BeHit_InOut = false;                                   // it is angry
  Vec2 Start_v3;                                              // home
  float toPlayer_V3 = 0, toStart_V3 = 0, toStart_V3_max = 0;  // as of the last look round

  void fields(Fields& f) override;
  void validate(Problems& problems) override;

  virtual bool breakPeace() { return false; }  // yes if it has kept it until now

 protected:
  void faceAtRandom() override;
  void prepared() override { Start_v3 = object().place(); }
  void GetRoleAttributes() override;
  void everySecond() override;
  void alive() override;
  void die() override;
  void act() override;
  bool isEngaged() const override;

  virtual bool losesSight() const;
  virtual void pay();
  virtual void recordKill();
  void stayAngryFor(float seconds) { BeHit_InOut_timer = aggression - seconds; }  // this once

  bool isHome() const { return toStart_V3 <= 0.5f; }
  float headingHome() const;

  bool Seeing_on = false;  // it has just made up its mind
  float BeHit_InOut_timer = 0;

 private:
  void lookRound();
  void takeUpHunt();

  float Seeing_timer = 0;
  bool hunting = false;
};
