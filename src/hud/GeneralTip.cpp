// The general tip. One line is a small plate high on the screen, clear of whatever is happening; more is a window.
#include <algorithm>

#include "dialogue/UI_NpcSay.h"
#include "hud/Popups.h"
#include "hud/UI_2Jqv_SetKeyCode.h"
#include "hud/UI_All.h"
#include "hud/buttons/HudButton.h"

namespace {

// Both shapes return the height that they leave the text.
float shapePlate(Object& panel, float textWidth) {
  constexpr float kMargin = 28, kButton = 108, kHeight = 56;
  const float width = textWidth + 2 * kMargin + kButton;
  ui::image(panel, "Plate").size.x = width;
  ui::part(panel, "Scroll").localPlace({-kButton / 2, 0});
  ui::part(panel, "Close").localPlace({(width - kButton) / 2 - 6, 0});
  ui::button(panel, "Close").size = {kButton, kHeight};
  return kHeight;
}

// It grows with its text until that has to be scrolled.
float shapeWindow(Object& panel, float textHeight) {
  constexpr float kLeast = 64, kMost = 380, kAbove = 56, kBelow = 112;
  const float height = clamp(textHeight, kLeast, kMost), half = (kAbove + height + kBelow) / 2;
  ui::image(panel, "Window").size.y = 2 * half;
  ui::part(panel, "Title").localPlace({0, half - 2});
  ui::part(panel, "Scroll").localPlace({0, (kBelow - kAbove) / 2});
  ui::part(panel, "Close").localPlace({0, 58 - half});
  ui::button(panel, "Close").size = {180, 60};
  return height;
}

void fillTip(Object& panel) {
  constexpr float kPlatePlace = 258, kShade = 0.35f;
  const std::string& lines = UI_All::Panel_3Jqv_Tip_text;
  ui::Label& label = ui::label(panel, "Panel_3Jqv_Tip_label");
  label.text = UI_All::Color_Yellowish + lines.substr(lines.starts_with('\n') ? 1 : 0);

  const float needed = label.bounds().height;
  const bool oneLine = needed < 2 * label.font;
  const float height =
      oneLine ? shapePlate(panel, text::measure(label.text, {.size = label.font}).x) : shapeWindow(panel, needed);
  label.object().localPlace({0, -std::max(height - needed, 0.f) / 2});
  ui::widget<ui::ScrollView>(panel, "Scroll").size.y = height;

  ui::show(panel, "Plate", oneLine);
  ui::show(panel, "Window", !oneLine);
  ui::part(panel, "Box").localPlace({0, oneLine ? kPlatePlace : 0});
  ui::widget<ui::Panel>(panel, "Box").hold.y = oneLine ? 1 : 0;
  panel.get<ui::Panel>().shade = oneLine ? 0 : kShade;
  // It keeps a press from the world, not from the widgets. A conversation goes on under the plate.
  ui::show(panel, "Beside", oneLine && !UI_NpcSay::NpcSay_on);
}

const JoinPopup tip({.id = UI_All::GeneralTip, .fill = fillTip});

// The confirm keys close the tip too, and so does any press while it is a plate; whatever else that does. A plate that
// has just appeared keeps the press to itself and stays to be read: it is the second of a double click on the button or
// chest that raised the tip.
class GeneralTip : public Component {
 public:
  void enabled() override { age = 0; }

  void frame() override {
    constexpr float kDoubleClick = 0.3f;
    const bool isNew = (age += realFrameTime()) < kDoubleClick;
    Object& beside = ui::part(object(), "Beside");
    beside.get<ui::Panel>().depth = isNew ? 0 : 1;

    const bool confirmed = input::take(Key("Return")) || input::take(Key("KeypadEnter"));
    const bool isPressed = std::ranges::any_of(input::pointers(), &input::Pointer::wentDown);
    const bool isLeft = beside.ownActive() && isPressed && !isNew;
    if (confirmed || isLeft || (!UI_NpcSay::NpcSay_on && UI_2Jqv_SetKeyCode::takeNextSay())) {
      ui::button(object(), "Close").click();
      enabled();  // the same press may raise the next one
    }
  }

 private:
  float age = 0;
};
COMPONENT(GeneralTip);

}  // namespace
