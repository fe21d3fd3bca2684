#pragma once

#include <vector>

#include "bosses/wanted/WantedBoss.h"

class Npc_autoFire;

// A brontosaurus with a warship on its back. It plods round its canyon, crushing whatever is under its feet, and takes
// no notice of anybody until it has been hit often or hard enough. Then its turrets open fire, it stamps rocks from the
// cliffs and calls down barrages, on every side alike. Its wreck stays where it falls.
class Npc_Boss_WarshipBrontosaurus : public WantedBoss {
 public:
  enum class Move { Plod, StoneRain, Marking, Barrage, Bombardment };

  std::vector<Line> passing;                  // said when it is first seen; `sighting` is for when it notices
  std::vector<Vec2> Move_Tag_obj;             // its waypoints, from where it is created
  std::vector<Ref<Npc_autoFire>> Paitai_obj;  // the turrets
  std::vector<Ref<Object>> Jiaodian;          // the feet, clockwise from the left forefoot, each with a child Mark
  std::vector<Ref<Animator>> wei_an_obj;      // the joints of its tail
  Ref<Object> provokedLook;                   // its red eyes
  Skill call, stoneRain;
  Ref<Object> Say_obj;         // its call
  Ref<Object> Skill_1_obj;     // where the stones fall; it creeps after the target
  Ref<Object> Skill_2_bullet;  // the flare that marks the target
  Attack footfall, stone, shell, bomb;

  bool on = false;  // it has been provoked
  Move move = Move::Plod;

  void ReTurn_Skill();

  void fields(Fields& f) override;
  void validate(Problems& problems) override;

 protected:
  void prepared() override;
  void GetRoleAttributes() override;
  void wasHit() override;
  void alive() override;
  void die() override;
  void whileDead() override;
  void act() override;
  bool isEngaged() const override { return on && WantedBoss::isEngaged(); }
  void fight(Object& target) override;
  void standDown() override { ReTurn_Skill(); }
  void rest() override;

 private:
  Vec2 anyWaypoint() const;
  void plod();
  void stride();
  void chooseMove();
  void rainStones();
  void mark();
  void fireBarrage();
  void bombard();
  void swingTail();
  void drop(Attack& attack, Vec2 place) { instantiate(attack.arm(shooter()), place); }

  int FindValue = 0;       // hits that it has overlooked
  bool wasPassed = false;  // those lines have been said
  float Start_rot = 0;

  Vec2 run_on_tag;
  float timer_run = 0;           // toward the next waypoint
  std::vector<Vec2> footholds;   // the feet's places on a standing body
  float Chongji_CD = 0;          // s of this step
  std::size_t Chongji_temp = 0;  // the pair of feet that is in the air: the even or the odd ones

  float Skill_1_cd = 0;
  int Skill_1_stoneMax = 0;  // stones fallen
  float Skill_2_timer = 0;   // toward the next marking
  Vec2 Skill_3_bulletV3;     // the middle of the barrage
  float Skill_3_timer = 0, Skill_3_cd = 0;
  Vec2 Skill_4_bulletV3;    // and of the bombardment
  int shotsLeft = 0;        // of either
  bool Skill_5_on = false;  // its tail wants to swing
  float Skill_5_timer = 0;

  float Dead_timer = 0, Dead_on_cd = 0;  // of the wreck's explosions
};
