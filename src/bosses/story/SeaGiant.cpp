#include "bosses/story/SeaGiant.h"

#include <algorithm>

#include "core/Game.h"
#include "core/randomOffset.h"

void RoamingScene::fields(Fields& f) {
  f("key", key);
  f("Show_TagScene", Show_TagScene);
}

int RoamingScene::Show_TagSceneMax() const { return std::max(int(Show_TagScene.size()) / 4, 1); }

std::string RoamingScene::stored() const {
  std::string Show_TagSceneID = plain().getText(key, "0");
  if (Show_TagSceneID.size() < Show_TagScene.size()) {
    Show_TagSceneID.resize(Show_TagScene.size(), '0');
    plain().setText(key, Show_TagSceneID);
  }
  return Show_TagSceneID;
}

bool RoamingScene::isHeldBy(const std::string& area) const {
  if (Show_TagScene.empty()) return true;
  if (std::ranges::count(stored(), '1') != Show_TagSceneMax()) ReShowScene();
  const std::string Show_TagSceneID = stored();
  for (std::size_t i = 0; i < Show_TagScene.size(); ++i)
    if (Show_TagSceneID[i] == '1' && Show_TagScene[i] == area) return true;
  return false;
}

// It goes round the list until enough are chosen, so the first areas are the likelier ones.
void RoamingScene::ReShowScene() const {
  if (Show_TagScene.empty()) return;
  std::string Show_TagSceneID(stored().size(), '0');
  int missing = Show_TagSceneMax();
  for (std::size_t i = 0; missing > 0; i = (i + 1) % Show_TagScene.size()) {
    if (Show_TagSceneID[i] == '1' || !oneIn(3)) continue;
    Show_TagSceneID[i] = '1';
    --missing;
  }
  plain().setText(key, Show_TagSceneID);
}

COMPONENT(SeaGiant);

void SeaGiant::fields(Fields& f) {
  StoryBoss::fields(f);
  f("roaming", roaming);
  f("salvo", salvo);
  f("missiles", missiles);
  f("salvoLamps", salvoLamps);
  f("bursts", bursts);
}

void SeaGiant::validate(Problems& problems) {
  StoryBoss::validate(problems);
  problems.require(!roaming.key.empty(), "roaming has no key");
  problems.require(salvoLamps && !missiles.Hitdian.empty(), "it needs missiles and salvoLamps");
}

bool SeaGiant::staysAway() const { return !roaming.isHeldBy(Game::TagScene_ID); }

void SeaGiant::workSalvo(const Shooter& gunner, bool mayLoad) {
  if (mayLoad && begins(salvo)) salvo.on = true;
  salvoLamps->activate(salvo.on || (mayLoad && isAlmostDue(salvo)));
  if (!salvo.on) return;
  beginFiring();
  missiles.cool();
  if (!missiles.isLoaded()) return;
  missiles.fire(gunner);
  if (++missilesFired < missiles.Hitdian.size()) return;
  missilesFired = 0;
  salvo.on = false;
}

bool SeaGiant::isAlmostDue(const Skill& skill) const { return skill.timer >= skill.wait(Rage_power) - 1.5f; }

Vec2 SeaGiant::pointNear(Vec2 middle, int reach) { return middle + randomOffset(reach); }

void SeaGiant::burst() const {
  for (const Ref<Object>& effect : bursts)
    instantiate(*effect, object().place() + pointNear({}, 40) / 10, object().angle());
}

void SeaGiant::die() {
  roaming.ReShowScene();
  StoryBoss::die();
}

// The records count neither among the bosses.
void SeaGiant::recordKill() { Game::SaveNpcDead(Kill, false); }
