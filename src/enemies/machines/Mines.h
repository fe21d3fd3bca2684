#pragma once

#include "combat/aim/Gun.h"

// Whoever of the other side touches it on the ground arms it; a moment later it blows up where it lies.
class LandMine : public Component {
 public:
  Ref<Animator> Npc_an;
  Ref<Object> baozha;  // the blast
  int Atk = 0;         // 0 stands for 1200
  float TimeMax = 0;   // s from arming to the blast; 0 stands for 1.5
  bool on = false;     // armed

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void started() override;
  void step() override;
  void contactStay(const Contact& contact) override;

 protected:
  virtual bool liesInWaitFor(const std::string& tag) const = 0;
  virtual void blowUp() = 0;

 private:
  void muteFuse(bool mute);

  float timer = 0;
};

// The enemy's.
class Npc_dilei : public LandMine {
 public:
  bool ValueByOther = false;  // whoever laid it has armed the blast

  void fields(Fields& f) override;
  void validate(Problems& problems) override;

 protected:
  bool liesInWaitFor(const std::string& tag) const override;
  void blowUp() override;
};

// The militia's, with up to two blasts.
class Apc_dilei : public LandMine {
 public:
  Ref<Object> baozha2;

  Apc_dilei() { Atk = 1500; }
  void fields(Fields& f) override;

 protected:
  bool liesInWaitFor(const std::string& tag) const override;
  void blowUp() override;
};

// A floating bubble of poison. Touched or shot down, it swells and bursts over friend and foe.
class Npc_BubbleBomb : public Component {
 public:
  Ref<Animator> Npc_an;
  Attack Effect_baozha;     // the burst
  Ref<Object> Effect_dead;  // its shreds
  bool on = false;          // about to burst

  void fields(Fields& f) override;
  void started() override;
  void step() override;
  void contactBegin(const Contact& contact) override;

 private:
  float timer = 0;
};
