#include "engine/data.h"
#include "engine/draw/art.h"
#include "engine/draw/region.h"
#include "engine/draw/sprite.h"

namespace engine {
namespace {

// Makes one copy of a set piece differ from the next. What it draws depends on the area and the place alone, so that
// every visit finds the same.
class Vary : public Component {
 public:
  float chance = 1;              // that the object is there at all
  std::vector<std::string> art;  // its sprite shows one of these
  float turn = 0;                // degrees at most, either way
  float stray = 0;               // units at most from its place
  Vec2 scale{1, 1};              // least and most
  bool oneChild = false;         // its children are alternatives

  void fields(Fields& f) override {
    f("chance", chance);
    f("art", art);
    f("turn", turn);
    f("stray", stray);
    f("scale", scale);
    f("oneChild", oneChild);
  }

  void validate(Problems& problems) override {
    problems.require(art.empty() || object().find<Sprite>(), "there is no sprite to vary");
    for (const std::string& name : art) Art::require(problems, name);
    problems.require(!oneChild || !object().children().empty(), "there are no children to choose from");
  }

  void created() override {
    Object& piece = object();
    int seed = areaSeed(piece);
    for (const Object* above = piece.parent(); above; above = above->parent()) seed += 7;  // members may share a place
    const Vec2 place = piece.place() * 16;
    const auto draw = [&](int what) { return hashed(toInt(place.x), toInt(place.y), seed * 8 + what); };
    const auto oneOf = [&](int what, std::size_t count) { return std::size_t(draw(what) * float(count)) % count; };

    if (draw(0) >= chance) return piece.activate(false);
    if (!art.empty()) piece.get<Sprite>().art = art[oneOf(1, art.size())];
    piece.angle(piece.angle() + turn * (2 * draw(2) - 1));
    piece.move(Vec2{2 * draw(3) - 1, 2 * draw(4) - 1} * stray);
    piece.localScale(piece.localScale() * mix(scale.x, scale.y, draw(5)));
    if (!oneChild) return;
    const std::vector<Object*>& choices = piece.children();
    for (std::size_t i = 0; i < choices.size(); ++i) choices[i]->activate(i == oneOf(6, choices.size()));
  }
};

const ComponentName name("vary", detail::creatable<Vary>());

}  // namespace
}  // namespace engine
