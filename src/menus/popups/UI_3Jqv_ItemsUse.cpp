#include "menus/popups/UI_3Jqv_ItemsUse.h"

#include "core/Game.h"
#include "hud/HudScreen.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "hud/buttons/QuickItems.h"
#include "items/Game_Items.h"
#include "items/Human_Weapon_all.h"
#include "items/Notices.h"
#include "menus/popups/UI_3Jqv_SelectApc_button.h"

COMPONENT(UI_3Jqv_ItemsUse);

namespace {

bool requireHeld(const std::string& id) {
  if (Game_Items::GetNum(id) > 0) return true;
  notice::refuse("条件不足");
  return false;
}

void use(const std::string& id) {
  using Picker = UI_3Jqv_SelectApc_button;
  if (!requireHeld(id)) return;
  if (UI_All::Panel_HumanWeapon5_Set_on)
    return Human_Weapon_all::Weapon5_Set(id, UI_All::Panel_HumanWeapon5_Set_tabNum);

  const QuickItems* family = QuickItems::familyOf(id);
  if (family && family->suits == QuickItems::TheLiving)
    UI_All::OpenSelectApc(0, id, Picker::kForTheLiving);
  else if (family && family->suits == QuickItems::Machines && id.starts_with("Items_Armoredbag"))
    UI_All::OpenSelectApc(0, id, Picker::kForMachines);
  else
    Game_Items::UseItems(id);
}

class UI_3Jqv_ItemsUse_button : public Component {
 public:
  enum Role { kClose, kUse, kSell, kQuickKey1, kQuickKey2 };
  int Num = kClose;

  // Puts the item on quick key 1 or 2, taking it off the other; on its own key it comes off.
  static void Set_QuickKey(const std::string& ItemsName, int ID) {
    const std::string key = QuickItems::bindingKey(ID), other = QuickItems::bindingKey(ID == 1 ? 2 : 1);
    if (key.empty()) return;
    if (plain().getText(key) == ItemsName) return plain().setText(key, "");
    if (plain().getText(other) == ItemsName) plain().setText(other, "");
    plain().setText(key, ItemsName);
  }

  void fields(Fields& f) override {
    f("Num", Num);
    f("Panel_Set_QuickKey", Panel_Set_QuickKey);
    f("Set_QuickKey_icon", Set_QuickKey_icon);
  }

  void enabled() override { lateFrame(); }

  void lateFrame() override {
    if (Num == kUse) Panel_Set_QuickKey->activate(QuickItems::familyOf(UI_All::ItemsName) != nullptr);
    if (Num == kSell) object().get<ui::Button>().usable = !UI_All::Panel_HumanWeapon5_Set_on;
    if (Num >= kQuickKey1) showQuickKey();
  }

  void pressed() override {
    const std::string id = UI_All::ItemsName;
    if (Num == kClose || Num == kUse) UI_3Jqv_ItemsUse::on = false;
    if (Num == kUse) use(id);
    if (Num == kSell) UI_All::OpenOrClose_UI(UI_All::ItemsSale, true);
    if (Num >= kQuickKey1 && requireHeld(id)) Set_QuickKey(id, quickKey());
    Game::Game_AllReTurn();
  }

 private:
  Ref<Object> Panel_Set_QuickKey;
  Ref<ui::Image> Set_QuickKey_icon;

  int quickKey() const { return Num == kQuickKey1 ? 1 : 2; }

  void showQuickKey() {
    const std::string key = QuickItems::bindingKey(quickKey());
    std::string id = plain().getText(key);
    if (!id.empty() && Game_Items::GetNum(id) < 1) plain().setText(key, id = "");
    Set_QuickKey_icon->art = id.empty() ? "" : itemArt(id);

    auto& button = object().get<ui::Button>();
    button.icon = id.empty() ? "glyph_plus" : "";
    button.selected = id == UI_All::ItemsName;
    button.usable = !key.empty();
  }
};
COMPONENT(UI_3Jqv_ItemsUse_button);

}  // namespace

void UI_3Jqv_ItemsUse::fields(Fields& f) {
  f("Panel_3Jqv_ItemsUse", Panel_3Jqv_ItemsUse);
  f("Panel_3Jqv_Items_Label_name", Panel_3Jqv_Items_Label_name);
  f("Panel_3Jqv_Items_Label_num", Panel_3Jqv_Items_Label_num);
  f("Panel_3Jqv_Items_Label_sale", Panel_3Jqv_Items_Label_sale);
  f("Panel_3Jqv_Items_Label_tip", Panel_3Jqv_Items_Label_tip);
  f("ScrollView_Items_text_Return", ScrollView_Items_text_Return);
  f("icon", icon);
}

void UI_3Jqv_ItemsUse::lateFrame() {
  const bool shown = on && (UI_fire::UI_open || UI_All::Panel_HumanWeapon5_Set_on);
  Panel_3Jqv_ItemsUse->activate(shown);
  if (shown) return describe(UI_All::ItemsName);
  Label_name_text = Label_num_text = Label_sale_text = Label_tip_text = "";
  ScrollView_Items_text_Return->toTop();
}

void UI_3Jqv_ItemsUse::describe(const std::string& id) {
  const int price = secure().getInt(id + "_sale");
  Label_name_text = Game_Items::nameOf(id);
  Label_num_text = join(Game_Items::GetNum(id));
  Label_sale_text = price < 1 ? "无法卖出" : join(price, " 金币");
  Label_tip_text = plain().getText(id + "_tip");

  icon->art = itemArt(id);
  Panel_3Jqv_Items_Label_name->text = Label_name_text;
  Panel_3Jqv_Items_Label_num->text = "拥有数量：" + Label_num_text;
  Panel_3Jqv_Items_Label_sale->text = "售出价格：" + Label_sale_text;
  Panel_3Jqv_Items_Label_tip->text = UI_All::Color_Grey + Label_tip_text;
}
