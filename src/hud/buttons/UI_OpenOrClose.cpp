#include "hud/buttons/UI_OpenOrClose.h"

#include "hud/UI_All.h"

COMPONENT(UI_OpenOrClose);

void UI_OpenOrClose::fields(Fields& f) {
  f("Panel_ID", Panel_ID);
  f("Open", Open);
}

void UI_OpenOrClose::pressed() {
  UI_All::Panel_DepthMax = 0;
  UI_All::OpenOrClose_UI(Panel_ID, Open);
}
