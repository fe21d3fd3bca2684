/*
 * Keeps the ID and type that Input() hands over, and on a press copies both to UI_All before
 * opening the card; while either is empty a press does nothing.
 */
#include "menus/popups/UI_3Jqv_ViewTip_button.h"

#include "engine/ui/button.h"
#include "hud/UI_All.h"

COMPONENT(UI_3Jqv_ViewTip_button);

void UI_3Jqv_ViewTip_button::Input(const std::string& obj, const std::string& other) {
  ViewTipID = obj;
  ViewTipType = other;
}

void UI_3Jqv_ViewTip_button::created() { object().get<ui::Button>().colour = {1, 1, 1, 0.01f}; }

void UI_3Jqv_ViewTip_button::pressed() {
  if (ViewTipID.empty() || ViewTipType.empty()) return;
  UI_All::ViewTipID = ViewTipID;
  UI_All::ViewTipType = ViewTipType;
  UI_All::OpenOrClose_UI(UI_All::ViewTip, true);
}
