#pragma once

#include <string>
#include <vector>

#include "bosses/story/StoryBoss.h"

// Where a roamer is to be found. Each of its areas has a spawn point for it, and a stored text chooses among them:
// character i is '1' while it is in area i.
struct RoamingScene {
  std::string key;
  std::vector<std::string> Show_TagScene;  // none: it is wherever it is put

  void fields(Fields& f);
  int Show_TagSceneMax() const;                  // so many areas hold it at a time
  bool isHeldBy(const std::string& area) const;  // draws first, if the stored choice has too few or too many
  void ReShowScene() const;                      // draws anew

 private:
  std::string stored() const;
};

// One of the two great things that roam the seas. It fires salvoes of missiles, and turns up elsewhere once it is sunk.
class SeaGiant : public StoryBoss {
 public:
  RoamingScene roaming;
  Skill salvo;
  Gun missiles;                     // one from each muzzle makes a salvo
  Ref<Object> salvoLamps;           // blink before it
  std::vector<Ref<Object>> bursts;  // of its death

  void fields(Fields& f) override;
  void validate(Problems& problems) override;

 protected:
  bool staysAway() const override;
  void wasHit() override { on = true; }  // it raises no alarm
  void holdFire() override { salvoLamps->activate(false); }
  void die() override;
  void recordKill() override;

  void workSalvo(const Shooter& gunner, bool mayLoad);
  bool isAlmostDue(const Skill& skill) const;
  void burst() const;  // each of `bursts` somewhere on its body

  static Vec2 pointNear(Vec2 middle, int reach);  // whole units off, on either axis

 private:
  std::size_t missilesFired = 0;
};
