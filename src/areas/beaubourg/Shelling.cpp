#include "core/Game.h"
#include "core/Pacing.h"

namespace {

// The giant cannon's stray shells. Until it has been silenced they come down on this ground, in sight of the player but
// never on him.
class Shelling : public Component {
 public:
  Ref<Object> shell;
  Rect ground;
  Vec2 pause{2, 5};  // s between two shells, least and most

  void fields(Fields& f) override {
    f("shell", shell);
    f("ground", ground);
    f("pause", pause);
  }
  void validate(Problems& problems) override {
    problems.require(shell && ground.width > 0 && ground.height > 0, "it needs a shell and its ground");
  }

  void step() override {
    if (Game::ActionStop || Game::InTown || !hasPassed(timer, wait)) return;
    wait = randomFloat(pause.x, pause.y);
    if (plain().getInt("Boss_Artillery_Kill") != 0) return;

    const Vec2 way = rotated({0, randomFloat(0.8f, 1.1f)}, randomFloat(0, 360));
    Vec2 place = Game::Player_Pos + Vec2{way.x * kAround.x, way.y * kAround.y};
    // From further off they are only heard.
    place = {clamp(place.x, ground.x, ground.x + ground.width), clamp(place.y, ground.y, ground.y + ground.height)};
    if (distance(place, Game::Player_Pos) >= kNearest) instantiate(*shell, place);
  }

 private:
  static constexpr Vec2 kAround{6.5f, 3.8f};  // the ring round him, as wide and flat as the view
  static constexpr float kNearest = 3;

  float timer = 0, wait = 1;
};
COMPONENT(Shelling);

}  // namespace
