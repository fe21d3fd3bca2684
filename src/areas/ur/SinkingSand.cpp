#include <algorithm>
#include <utility>

#include "areas/objects/Fittings.h"
#include "core/Game.h"
#include "engine/draw/sprite.h"

namespace {

// Sand that closes over whoever stays in it. The gate it lies on then lets him through.
class SinkingSand : public Component {
 public:
  Ref<Sprite> Cover;             // laid over the player, thicker and thicker
  float seconds = 5;             // until nothing of him is seen
  std::vector<std::string> Say;  // what he thinks of it, spread over that time

  void fields(Fields& f) override {
    f("Cover", Cover);
    f("seconds", seconds);
    f("Say", Say);
  }

  void validate(Problems& problems) override {
    requireTrigger(problems, object());
    problems.require(bool(Cover), "needs the picture Cover");
    problems.require(seconds > 0, "seconds must be above 0");
  }

  void contactStay(const Contact& contact) override { isIn |= Game::Player_obj == contact.object; }

  void lateFrame() override {
    if (Game::ActionStop) return;
    const float before = sunk;
    sunk = std::clamp(sunk + (std::exchange(isIn, false) ? 1 : -3) * frameTime() / seconds, 0.f, 1.f);
    for (std::size_t i = 0; i < Say.size(); ++i)
      if (const float due = float(i + 1) / float(Say.size() + 1); before < due && sunk >= due) Game::note(Say[i]);

    Cover->colour.a = sunk;
    Cover->object().place(Game::Player_Pos);
  }

 private:
  bool isIn = false;
  float sunk = 0;  // 1: all of him
};
COMPONENT(SinkingSand);

}  // namespace
