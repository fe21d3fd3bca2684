#include "engine/engine.h"

// Rides on the water and gives way to whatever swims into it. Its chain draws it back.
class Afloat : public Component {
 public:
  float chain = 0.8f;  // its pull, for each unit that it is off its place

  void fields(Fields& f) override { f("chain", chain); }
  void validate(Problems& problems) override { problems.require(object().find<Body>(), "needs a body"); }
  void started() override { home = object().place(); }

  void step() override {
    const Vec2 way = home - object().place();
    if (length(way) > 0.05f) object().get<Body>().velocity += way * (chain * frameTime());
  }

 private:
  Vec2 home;
};
COMPONENT(Afloat);
