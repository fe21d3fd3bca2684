#include "core/Game.h"
#include "dialogue/UI_NpcSay.h"
#include "engine/draw/world_text.h"
#include "hud/UI_2Jqv_SetKeyCode.h"

namespace {

// Words on the ground of the prologue that teach a control, in the terms of the player's own way of steering.
// They show while he is near and nobody speaks.
class Lesson : public Component {
 public:
  std::array<std::string, 3> words;  // by ControlScheme; {drive} and {widen} stand for the keys
  float reach = 4;

  void fields(Fields& f) override {
    f("words", words);
    f("reach", reach);
  }

  void started() override { show(0); }

  void frame() override {
    const bool wanted =
        !Game::ActionStop && !UI_NpcSay::NpcSay_on && distance(Game::Player_Pos, object().place()) < reach;
    show(moveToward(alpha, wanted ? 1.f : 0.f, 2 * frameTime()));
  }

 private:
  void show(float now) {
    alpha = now;
    WorldText& label = object().get<WorldText>();
    label.colour.a = label.outlineColour.a = alpha;
    label.text = alpha > 0 ? withKeys(words.at(std::size_t(Game::KeyCode_Num))) : "";
  }

  static std::string withKeys(std::string text) {
    using Keys = UI_2Jqv_SetKeyCode;
    const auto put = [&](std::string_view mark, std::initializer_list<Key> keys) {
      const std::size_t at = text.find(mark);
      if (at == text.npos) return;
      std::string caps;
      for (const Key key : keys) caps += "[" + Keys::keyCap(key) + "]";
      text.replace(at, mark.size(), caps);
    };
    put("{drive}", {Keys::Move_Up, Keys::Move_Left, Keys::Move_Down, Keys::Move_Right});
    put("{widen}", {Keys::Map_Up});
    return text;
  }

  float alpha = 0;
};

}  // namespace

COMPONENT(Lesson);
