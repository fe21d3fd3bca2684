#pragma once
#include <functional>
#include <string>

#include "engine/ui/widget.h"

namespace engine::ui {

// A click calls `onClick`, then `pressed()` of the other components on the button's object.
// `colour` tints the picture.
class Button final : public Widget {
 public:
  struct Pictures {
    std::string normal, hover, pressed, disabled;
    void fields(Fields& f);
  };

  bool usable = true;     // otherwise it is greyed, and swallows presses without a click
  bool selected = false;  // the chosen tab or row: shows "<skin>_selected"
  bool repeats = false;   // held for more than ten frames, it clicks in every frame
  std::string skin;       // stands for the pictures "<skin>_normal", "_hover", "_pressed" and "_disabled"
  Pictures pictures;      // any that is named here goes before the skin's
  float border = 0;
  std::string text;  // the caption
  float font = 24;
  Color textColour = kTextColour;
  Align align = Align::Centre;
  std::string icon;  // left of the caption, or in the middle without one
  float iconSize = 36;
  std::string keyHint;  // a key's name on a small cap at the corner
  std::string sound = "ui_click";

  std::function<void()> onClick;
  std::function<void(bool down)> onPress;

  void click();  // as the player would; nothing happens unless it is usable
  bool isHeld() const { return held_; }

  void fields(Fields& f) override;
  void validate(Problems&) override;
  void disabled() override;
  void draw(const Placement&) override;
  void drawOverChildren(const Placement&) override;
  void listTexts(std::vector<std::string>&) const override;
  bool isControl() const override { return true; }
  void hover(bool over) override { hovered_ = over; }
  void pointerDown(const Placement&, Vec2 point) override;
  void pointerHeld(const Placement&, Vec2 point) override;
  void pointerUp(bool inside) override;

 private:
  std::string picture() const;
  void report(bool down);
  bool hovered_ = false, held_ = false;
  int heldFrames_ = 0;
};

}  // namespace engine::ui
