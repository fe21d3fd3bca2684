#pragma once

#include <string>

#include "engine/engine.h"

namespace engine::ui {
class Image;
class Label;
class ScrollView;
}  // namespace engine::ui

// The popup that describes the item UI_All::ItemsName and uses, sells or binds it. It shows over the field menu and
// over the lens set-up.
class UI_3Jqv_ItemsUse : public Component {
 public:
  static inline bool on = false;  // the popup is open; clearing it closes the popup
  // What it shows; empty while it is closed.
  static inline std::string Label_name_text, Label_num_text, Label_sale_text, Label_tip_text;

  void fields(Fields& f) override;
  void lateFrame() override;
  void destroyed() override { on = false; }

 private:
  Ref<Object> Panel_3Jqv_ItemsUse;
  Ref<engine::ui::Label> Panel_3Jqv_Items_Label_name, Panel_3Jqv_Items_Label_num, Panel_3Jqv_Items_Label_sale,
      Panel_3Jqv_Items_Label_tip;
  Ref<engine::ui::ScrollView> ScrollView_Items_text_Return;
  Ref<engine::ui::Image> icon;

  void describe(const std::string& id);
};
