#pragma once

#include <array>

#include "bosses/wanted/WantedBoss.h"

namespace engine {
class Line;
}

// The giant scout over the plain of Aola. High up nothing reaches it; when it comes down it fires missiles and a wheel
// of bolts, and chases its prey with a ray. Wounded, it burns rings into the ground, sends out escorts and cages
// whoever is near, and at the last it can no longer climb. Every few minutes it is suddenly somewhere else.
class Npc_Boss_UFO_Aola : public WantedBoss {
 public:
  Line unreachable;  // joins its sighting for a player who cannot hit the sky
  Vec2 Task_v3;      // the place that Bartley's hunters keep watch over

  // Its attacks; the fierce ones are those of a wounded saucer.
  Skill volley, bursts, skyStrike, groundFire, caging;
  Gun missiles, fierceMissiles, bolts, fierceBolts;
  Attack ray, fierceRay, sweepingRay, wreckage;
  std::vector<Attack> fireRings;  // from the inside out
  std::vector<float> ringRadii;
  Ref<Object> Skill_4_obj;  // spins, and takes the sweeping ray round
  Ref<engine::Line> rayLine;
  Ref<Object> Skill_6_obj;  // a cage
  Ref<Object> Npc_GroundMecha_obj, Npc_Ufo_1_obj, Npc_Ufo_2_obj;

  // Its looks.
  Ref<Animator> altitude;                // with the states High and Low
  Ref<Animator> UFO_di1, UFO_di2;        // the dome and the rim
  std::vector<Ref<Sprite>> seenThrough;  // these fade while the player is under them
  Ref<Object> UFO_Light_Effect, UFO_Fire_Effect;
  Ref<Object> Baoqi_obj, Baoqi_obj2;  // a small and a large flash

  bool Sky_on = true;    // it flies high
  bool Leave_on = true;  // a jump is due

  void ReTurnSkill();

  void fields(Fields& f) override;
  void validate(Problems& problems) override;

 protected:
  void GetRoleAttributes() override;
  void wasHit() override;
  void everySecond() override;
  void refreshSpeed() override;
  void alive() override;
  void die() override;
  void introduce() override;
  void fight(Object& target) override;
  void standDown() override { ReTurnSkill(); }
  void rest() override;
  void always() override;

 private:
  bool isBelow(float share) const { return float(stats().Hp) < share * float(stats().Hp_max); }
  void keepWatch();
  void jump(float Leave_on_value);
  void keepAltitude();
  void attack();
  void fireVolley();
  void burnRings();
  void reload();
  void shine(Attack& which);
  void sendEscort();
  void putUpCages();
  void showWounds();
  void uncoverPlayer();
  void endHunt();

  float Sky_timer = 0, Leave_timer = 0, Fly_timer = 0, HpUp_timer = 0;
  bool Hitting = false;  // a ray has lately shone, and everything else waits
  float Hitting_timer = 0;
  Ref<Object> spot;  // where the ray meets the ground
  float Skill_4_cd = 0;
  std::size_t Skill_4_value = 0;       // rings burnt
  float Skill_5_timer = 0;             // toward the next escort
  std::array<Ref<Object>, 6> escorts;  // two mechas, and two small saucers of each kind
};
