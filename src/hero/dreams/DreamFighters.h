#pragma once

#include "combat/aim/Gun.h"
#include "hero/dreams/Dreamer.h"

// A dreamer who fights. His four skills cost nothing; an action only makes the next one wait.
class DreamFighter : public Dreamer {
 public:
  // What his buttons ask for; the third as long as it is held.
  static inline bool Skill_1_on = false, Skill_2_on = false, Skill_3_on = false, Skill_4_on = false;

  void started() override;

 protected:
  Gait gait() const override;
  void act() final;
  void lookOut() override;
  void upkeep() override;
  void wasHit() override { feelHit(); }
  float pace(bool isFree) const override { return isFree ? 2 : 1; }

  virtual void useSkills() = 0;
  virtual bool keepsPose() const { return Skill_3_on || Firing; }

  Shooter shooter() const;
  void begin(const char* state);  // an action, which ends all other requests
  void holdPose(const char* state);
  void retreat(float speed);

 private:
  void useGrip();
};

// The one who has broken out of the institute, with what they have made of his arms: blades that leave bleeding wounds,
// and a gun that fires as long as he likes.
class Player_2 : public DreamFighter {
 public:
  static inline float Skill_3_on_cd = 0;  // s since his last shot

  Attack Skill_1_obj, Skill_2_obj, Skill_3_obj;  // the slash, the strike, the shot
  Ref<Object> Skill_2_hitdian, Skill_3_hitdian;
  Ref<Animator> Skill_2_an_1, Skill_2_an_2, Skill_3_an;
  Ref<Object> Trail_obj;  // behind him, while he dashes or rolls

  void fields(Fields& f) override;
  void validate(Problems& problems) override;

 private:
  void upkeep() override;
  void useSkills() override;
  void dashSlash();
  void strike();
  void keepFiring();
};

// The mercenary of the Dawn band, a head taller than anybody else: a rifle, two gauntlets that strike in turn, and a
// shield that stops every shot.
class Player_4 : public DreamFighter {
 public:
  Attack Skill_1_obj, Skill_2_obj;  // the shot, the strike
  Ref<Object> Skill_1_hitdian, Skill_2_hitdian;
  Ref<Animator> Skill_1_an;
  std::vector<Ref<Animator>> Skill_2_an;  // the two gauntlets

  void fields(Fields& f) override;
  void validate(Problems& problems) override;

 private:
  void lookOut() override;
  void upkeep() override;
  void useSkills() override;
  bool keepsPose() const override { return DreamFighter::keepsPose() || (isAiming && !isWalking()); }
  void shoot();
  void strike();

  int Skill_2_temp = 0;   // which gauntlet is next
  bool isAiming = false;  // he has just shot, and still faces whom he shot at
  float aimingTime = 0;
};
