#include "combat/aim/Find_TagObj.h"
#include "enemies/people/Brawler.h"
#include "party/Game_Team.h"

// The girl whom the ants raised. She fights because she must: she taps whom she has been set upon, steps back, and
// waits. Now and then she sighs, and turns to somebody else. Nobody of the player's party attacks her.
class Npc_AntGirl_1 : public Brawler {
 private:
  void prepare() override {
    stats().IsNeutral = stats().IsKeepFight = true;
    Game_Team::IsKnow(stats().ApcID);
    Brawler::prepare();
  }

  void alive() override {
    const bool wasFiring = Firing;
    Brawler::alive();
    if (!wasFiring || Firing) return;
    Firing_timer = float(randomInt(-3, 2));
    if (oneIn(3)) sigh();
  }

  void sigh() {
    shout("为什么啊……");
    auto& finder = object().get<Find_TagObj>();
    const auto& candidates = finder.Tag_obj_all();
    if (candidates.empty()) return;
    if (const Ref<Object>& other = candidates[std::size_t(randomInt(0, int(candidates.size())))])
      finder.Taunt_Tag_obj = other;
  }

  void rest() override { play("Wait"); }

  void bite() override {
    Brawler::bite();
    object().get<Body>().velocity -= object().up();
  }
};
COMPONENT(Npc_AntGirl_1);
