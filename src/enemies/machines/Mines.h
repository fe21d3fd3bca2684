#pragma once

#include "combat/Gun.h"

// A land mine. Whoever of the player's side touches it on the ground arms it; a moment later it blows up where it lies.
class Npc_dilei : public Component {
 public:
  Ref<Animator> Npc_an;
  Ref<Object> baozha;         // the blast
  int Atk = 0;                // 0 stands for 1200
  float TimeMax = 0;          // s from arming to the blast; 0 stands for 1.5
  bool ValueByOther = false;  // whoever laid it has armed the blast
  bool on = false;            // armed

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void started() override;
  void step() override;
  void contactStay(const Contact& contact) override;

 private:
  void muteFuse(bool mute);

  float timer = 0;
};

// A floating bubble of poison. Touched or shot down, it swells and bursts over friend and foe.
class Npc_BubbleBomb : public Component {
 public:
  Ref<Animator> Npc_an;
  Attack Effect_baozha;     // the burst
  Ref<Object> Effect_dead;  // its shreds
  bool on = false;          // about to burst

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void started() override;
  void step() override;
  void contactBegin(const Contact& contact) override;

 private:
  float timer = 0;
};
