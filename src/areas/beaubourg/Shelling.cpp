#include "core/Game.h"
#include "core/Pacing.h"
#include "dialogue/Vocabulary.h"

namespace {

// The giant cannon's stray shells. Until it has been silenced they come down on this ground, in sight of the player but
// never on him.
class Shelling : public Component {
 public:
  static inline Ref<Shelling> here;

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

  void started() override { here = *this; }

  void barrage(int shells) { barrageLeft = shells; }

  void step() override {
    if (Game::ActionStop || Game::InTown) return;
    // A barrage comes down wherever he stands.
    if (barrageLeft > 0 && hasPassed(barrageTimer, kBarragePause)) {
      --barrageLeft;
      instantiate(*shell, nearPlayer());
    }

    if (!hasPassed(timer, wait)) return;
    wait = randomFloat(pause.x, pause.y);
    if (plain().getInt("Boss_Artillery_Kill") != 0) return;

    // From further off they are only heard.
    Vec2 place = nearPlayer();
    place = {clamp(place.x, ground.x, ground.x + ground.width), clamp(place.y, ground.y, ground.y + ground.height)};
    if (distance(place, Game::Player_Pos) >= kNearest) instantiate(*shell, place);
  }

 private:
  static constexpr Vec2 kAround{6.5f, 3.8f};  // the ring round him, as wide and flat as the view
  static constexpr float kNearest = 3, kBarragePause = 0.22f;

  static Vec2 nearPlayer() {
    const Vec2 way = rotated({0, randomFloat(0.8f, 1.1f)}, randomFloat(0, 360));
    return Game::Player_Pos + Vec2{way.x * kAround.x, way.y * kAround.y};
  }

  float timer = 0, wait = 1;
  int barrageLeft = 0;
  float barrageTimer = 0;
};
COMPONENT(Shelling);

const script::Effects effects{{"barrage", {script::Kind::Number}, [](const script::Call& c) {
                                 if (Shelling::here) Shelling::here->barrage(c.whole(0));
                               }}};

}  // namespace
