#pragma once

#include "bosses/wanted/WantedBoss.h"

// A tyrannosaurus with a battery on its back. From afar it fires missiles and pounces; close by it bites, stomps, rakes
// its prey with its guns, or takes it in its jaws, backs off, hurls it away and leaps after it. Now and then it fades
// from sight and prowls, until a hard hit or its own impatience brings it down on its prey.
class Npc_Boss_BatteryTyrannosaurus : public WantedBoss {
 public:
  Ref<Object> Skill_4_an_obj;  // its pictures
  Ref<Object> Paotai_rot;
  Ref<Object> Hitdian_0;  // its jaws
  Attack nip, bite;
  Gun guns, missiles, stompWave;
  Skill burst, volley, stomp, pounce;
  Attack takeOff, landing;
  Ref<Object> stompMark;    // shown just before it stomps
  Ref<Object> landingMark;  // a template

  bool Camouflage_on = false;
  bool Skill_2_on = false;     // it stomps
  bool Skill_4_on = false;     // it leaps
  Ref<Object> Skill_5_TagObj;  // whom it holds, or has just hurled away

  void Skill_4(Vec2 landingPoint);  // leaps
  void Camouflage_Cancel();         // one reason to show itself; it takes a hundred, or a deep wound
  void Skill_ReTurn();

  void fields(Fields& f) override;
  void validate(Problems& problems) override;

 protected:
  void prepare() override;
  void GetRoleAttributes() override;
  void wasHit() override;
  void showHelpless() override;
  void everySecond() override;
  void refreshSpeed() override {}  // it changes its pace only once a second
  void alive() override;
  void act() override;
  void fight(Object& target) override;
  void standDown() override { Skill_ReTurn(); }
  void rest() override;
  void touching(Object& other) override;
  void die() override;

 private:
  enum class Jaws { Weary, Ready, Holding, Thrown };

  void prowl();
  void runOn();
  void fightClose();
  void rake();
  void tramp();
  void hide();
  void reveal();
  void workJaws();
  void carry(Object& prey) const;
  void hurl(Object& prey);
  void letGo();
  void fly();
  void land();
  void warn();
  void turnTurret(float toward) const;
  void showRunning();
  bool canPounce() const;
  float ragingSpeed() const { return Speed * (Rage_power / 5 + 1); }

  bool RD_on = false;       // it backs away
  float Rot_timer = 0;      // toward prowling the other way round
  bool Skill_0_on = false;  // it has just bitten
  float Skill_0_timer = 0;
  int Skill_2_temp = 0;  // waves of this stomp

  Vec2 Skill_4_v3;  // where it will land
  float Skill_4_SpeedUp = 0;
  Ref<Object> shownMark;

  Jaws jaws = Jaws::Weary;
  float Skill_5_timer = 0;  // s since the jaws changed

  float Camouflage_timer = 0;  // toward hiding, then toward showing itself
  bool Protect_on = false;     // it has only just hidden
  float Protect_timer = 0;
  int Camouflage_Cancel_temp = 0;
  int Camouflage_Cancel_BeforeHp = 0;
};
