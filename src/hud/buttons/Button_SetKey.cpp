#include "hud/buttons/Button_SetKey.h"

#include "engine/input.h"
#include "engine/ui/button.h"

COMPONENT(Button_SetKey);

void Button_SetKey::frame() {
  const Key key(_KeyCode);
  if (input::isDown(key) || input::wentUp(key)) object().get<ui::Button>().hover(input::isDown(key));
}
