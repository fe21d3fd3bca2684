#include "hud/Popups.h"

#include <algorithm>
#include <numeric>

#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "dialogue/UI_NpcSay.h"
#include "hero/Player_1.h"
#include "hud/EquipmentView.h"
#include "hud/HudScreen.h"
#include "hud/UI_All.h"
#include "items/Game_Items.h"
#include "items/TankParts.h"
#include "menus/popups/UI_3Jqv_Mima.h"
#include "party/Game_Team.h"
#include "vehicles/Player.h"
#include "weapons/Player_SpecialWeapon.h"

namespace {

const std::string& White = UI_All::Color_White;
const std::string& Red = UI_All::Color_Red;
const std::string& Yellow = UI_All::Color_Yellow;
const std::string& Blue = UI_All::Color_Blue;
const std::string& Grey = UI_All::Color_Grey;
const std::string& Yellowish = UI_All::Color_Yellowish;

using ui::write;

void fillBuy(Object& panel) {
  const std::string& id = UI_All::ItemsName;
  const int price = secure().getInt(id + "_buy");
  UI_All::SetNum = clamp(UI_All::SetNum, 1, 999);
  const std::int64_t total = std::int64_t(price) * UI_All::SetNum;
  UI_All::ItemsBuy_Price = clampCount(total);

  ui::image(panel, "Panel_ItemsBuy_icon").art = itemArt(id);
  write(panel, "Panel_ItemsBuy_label_name", Yellowish + Game_Items::nameOf(id));
  write(panel, "Panel_ItemsBuy_label_num", join(Yellowish, "拥有数量：", Blue, secure().getInt(id)));
  write(panel, "Panel_ItemsBuy_label_buy", join(Yellowish, "价格：", Blue, price));
  write(panel, "Panel_ItemsBuy_label_tip", Grey + plain().getText(id + "_tip"));
  const bool affordable = secure().getInt("Gold") >= total;
  write(panel, "Panel_ItemsBuy_label_buyAll",
        Yellowish + "买入价格：" + (affordable ? join(Yellow, total, Yellowish, " 金币") : Red + "缺少金币"));
  write(panel, "Quantity", join(White, UI_All::SetNum));
}

void fillSale(Object& panel) {
  const std::string& id = UI_All::ItemsName;
  UI_All::SetNum = clamp(UI_All::SetNum, 0, secure().getInt(id));
  UI_All::ItemsSale_Price = clampCount(std::int64_t(secure().getInt(id + "_sale")) * UI_All::SetNum);

  const std::string name = Blue + Game_Items::nameOf(id);
  ui::image(panel, "Icon").art = itemArt(id);
  if (UI_All::SetNum < 1)
    write(panel, "Panel_ItemsSale_label_tip", Red + "选择数量");
  else if (UI_All::ItemsSale_Price < 1)
    write(panel, "Panel_ItemsSale_label_tip", Red + "无法卖出 " + name);
  else
    write(panel, "Panel_ItemsSale_label_tip",
          join(Yellowish, "卖出 ", name, Yellowish, "\n将获得 ", Yellow, UI_All::ItemsSale_Price, Yellowish, " 金币"));
  write(panel, "Quantity", join(White, UI_All::SetNum));
}

void fillSkillReset(Object& panel) {
  const std::string fragments = "Items_MemoryFragments";
  write(panel, "Text",
        join("重置技能\n\n需要 ", Game_Items::nameOf(fragments), " [", secure().getInt(fragments), White, "/",
             Player_1::Hunter_Lv * 3, "]"));
}

void fillFax(Object& panel) {
  const std::string map = plain().getText("FixedPointFax_mapName");
  if (map.empty() || map == "-") return write(panel, "Text", "缺少传送坐标");
  write(panel, "Text",
        join("传送位置\n\n", map, " [ X：", withDecimals(plain().getFloat("FixedPointFax_Csys_x"), 1), " Y：",
             withDecimals(plain().getFloat("FixedPointFax_Csys_y"), 1), " ]"));
}

void switchFax(bool open) {
  if (!open) UI_3Jqv_Mima::TagObj = nullptr;
}

void fillCompanionPicker(Object&) {
  UI_All::SelectApc_obj[0] = Game::Player_obj;
  for (int slot = 1; slot <= 3; ++slot) UI_All::SelectApc_obj[slot] = Game_Team::Apc[slot];
}

void forgetCompanionPicker() {
  UI_All::SelectApc_TagID = UI_All::SelectApc_UseItemsType = 0;
  UI_All::SelectApc_UseItemsID.clear();
}

// One row of the list for each entry that is not empty.
template <class Entries>
void showRows(Object& panel, const Entries& entries) {
  const std::vector<Object*>& rows = ui::part(panel, "List").children();
  for (std::size_t i = 0; i < std::min(rows.size(), entries.size()); ++i)
    rows[i]->activate(entries[i] != typename Entries::value_type{});
}

void fillGoods(Object& panel) {
  showRows(panel, UI_All::ShopMan_ItemsName);
  write(panel, "Purse", join(secure().getInt("Gold")));
}

// Not while a talk is still to lead to them.
void forgetGoods() {
  if (UI_NpcSay::IsOpenShop) return;
  UI_All::ShopMan_ItemsName = UI_All::ShopMan_NeedItemsName = {};
  UI_All::ShopMan_ItemsValue = UI_All::ShopMan_NeedItemsValue = {};
}

void forgetRentals() {
  if (!UI_NpcSay::IsOpenShop_Rent) UI_All::ShopMan_RentID = {};
}

void fillAdvertShop(Object& panel) {
  write(panel, "label_ShopAds_tip", join(secure().getInt("Ad_videoScore")));
  const int tab = UI_All::Panel_3Jqv_ShopAds_TabNum;
  if (tab != 0 && tab != 1) return;
  ui::show(panel, "Tab0", tab == 0);
  ui::show(panel, "Tab1", tab == 1);
}

// Each row bears the name of its volume's key.
void fillVolumes(Object& panel) {
  for (Object* row : ui::part(panel, "List").children())
    ui::bar(*row, "Bar").value = clamp((plain().getFloat(row->name) + 100) / 100, 0, 1);
}

void askDismantle(Object& panel) {
  const std::string model = parts::modelOf(UI_All::TankWeaponListID);
  write(panel, "Text", join(Red, "是否拆解\n", Yellow, "[ ", parts::nameOf(model), " ]"));
}

void askImportDrivingData(Object& panel) {
  const Player* tank = Player::own();
  write(panel, "Text",
        join(Yellow, "是否将数据", Blue, " [ ", secure().getInt("Items_TankUseData_UseExp"), " ]\n", Yellow, "导入 ",
             Blue, " [", tank ? tank->Name_Chassis : "", " ]"));
}

void showDamage(Object& panel) {
  const std::int64_t dealt = std::accumulate(Game::Dps_atk.begin(), Game::Dps_atk.end(), std::int64_t(0));
  write(panel, "label_Dps_AtkAll", join(dealt));
  write(panel, "label_Dps_BeHitAll",
        join(std::accumulate(Game::Dps_behit.begin(), Game::Dps_behit.end(), std::int64_t(0))));

  const auto figure = [](int value) { return value < 1 ? "-" : join(value); };
  for (int slot = 0; slot < 4; ++slot) {
    std::string name = slot == 0 ? Game::Player_Name : "-", portrait = "Npc_0";
    if (const Ref<Object>& companion = Game_Team::Apc[slot]; slot > 0 && companion && companion->isActive()) {
      name = companion->get<RoleAttributes>().Name;
      portrait = companion->get<RoleAttributes>().IconName;
    } else if (slot > 0) {
      Game::Dps_atk[slot] = Game::Dps_behit[slot] = 0;
    }
    Object& row = *ui::part(panel, "List").children()[slot];
    const int own = Game::Dps_atk[slot];
    ui::image(row, "icon_Dps_icon").art = ui::artOr(portrait, "");
    write(row, "label_Dps_name", text::literal(name));
    write(row, "label_Dps_atk", figure(own));
    write(row, "label_Dps_behit", figure(Game::Dps_behit[slot]));
    write(row, "label_Dps_rate", own < 1 || dealt < 1 ? "-" : withDecimals(own * 100.0 / double(dealt), 2) + "%");
  }
}

void fillNotes(Object& panel) {
  const std::vector<std::string>& pages = UI_All::Panel_3Jqv_NoteTip_text;
  if (pages.empty()) return;
  int& page = UI_All::Panel_3Jqv_NoteTip_num;
  page = clamp(page, 0, pages.size() - 1);
  write(panel, "Panel_3Jqv_NoteTip_label", Yellowish + pages[page]);
  write(panel, "Page", join(page + 1, " / ", pages.size()));
}

void switchNotes(bool open) {
  if (open) return;
  UI_All::Panel_3Jqv_NoteTip_text.clear();
  UI_All::Panel_3Jqv_NoteTip_num = 0;
}

void switchTip(bool open) {
  if (!open) UI_All::Panel_3Jqv_Tip_text.clear();
}

using All = UI_All;

// The general tip comes last, so that it shows what the others had to say in the same frame.
const Popup kPopups[] = {
    {.id = All::ItemsBuy, .isOpen = &All::Panel_ItemsBuy_on, .panel = "Panel_ItemsBuy", .fill = fillBuy},
    {.id = All::ItemsSale, .isOpen = &All::Panel_ItemsSale_on, .panel = "Panel_ItemsSale", .fill = fillSale},
    {All::OutDream, &All::Panel_3Jqv_OutDream_on, "Panel_3Jqv_OutDream"},
    {.id = All::SkillReset,
     .isOpen = &All::Panel_3Jqv_SkillReTurn_on,
     .panel = "Panel_3Jqv_SkillReTurn",
     .fill = fillSkillReset},
    {.id = All::FixedPointFax,
     .isOpen = &All::Panel_3Jqv_FixedPointFax_on,
     .panel = "Panel_3Jqv_FixedPointFax",
     .fill = fillFax,
     .switched = switchFax},
    {.id = All::SelectApc,
     .isOpen = &All::Panel_3Jqv_SelectApc_on,
     .panel = "Panel_3Jqv_SelectApc",
     .fill = fillCompanionPicker,
     .forget = forgetCompanionPicker},
    {.id = All::ShopMan,
     .isOpen = &All::Panel_3Jqv_ShopMan_on,
     .panel = "Panel_3Jqv_ShopMan",
     .fill = fillGoods,
     .switched = [](bool open) { UI_NpcSay::IsOpenShop &= open; },
     .forget = forgetGoods,
     .isDevice = true},
    {.id = All::ShopManRent,
     .isOpen = &All::Panel_3Jqv_ShopMan_Rent_on,
     .panel = "Panel_3Jqv_ShopMan_Rent",
     .fill = [](Object& panel) { showRows(panel, All::ShopMan_RentID); },
     .switched = [](bool open) { UI_NpcSay::IsOpenShop_Rent &= open; },
     .forget = forgetRentals,
     .isDevice = true},
    {.id = All::ShopAds, .isOpen = &All::Panel_3Jqv_ShopAds_on, .panel = "Panel_3Jqv_ShopAds", .fill = fillAdvertShop},
    {All::SaveData, &All::Panel_3jqv_SaveData_on, "Panel_3jqv_SaveData"},
    {All::SaveDataPages, &All::Panel_3jqv_SaveDataCopyBuffer_on, "Panel_3jqv_SaveDataCopyBuffer"},
    {All::Contribution, &All::Panel_3jqv_Contribution_on, "Panel_3jqv_Contribution"},
    {.id = All::SceneDevice, .isOpen = &All::Scene_Device_on, .panel = "Panel_Scene_Device", .isDevice = true},
    {.id = All::HumanTransfer,
     .isOpen = &All::Scene_Device_HumanTransfer_on,
     .panel = "Panel_Scene_HumanTransfer",
     .isDevice = true},
    {.id = All::Lift, .isOpen = &All::Scene_Device_Lift_on, .panel = "Panel_Scene_Lift", .isDevice = true},
    {.id = All::Colosseum,
     .isOpen = &All::Scene_Device_Colosseum_on,
     .panel = "Panel_Scene_Colosseum",
     .isDevice = true},
    {.id = All::LensSetup,
     .isOpen = &All::Panel_HumanWeapon5_Set_on,
     .panel = "Panel_HumanWeapon5_Set",
     .isDevice = true},
    {.id = All::Volume, .isOpen = &All::Panel_SetVolume_on, .panel = "Panel_SetVolume", .fill = fillVolumes},
    {.id = All::WeaponView,
     .isOpen = &All::Panel_3Jqv_WeaponView_on,
     .panel = "Panel_3Jqv_WeaponView",
     .appear = [](Object&) { All::Panel_3Jqv_WeaponView_ReTurn = true; },
     .fill = fillOwnedPart,
     .switched =
         [](bool) { Player_SpecialWeapon::Use_SpecialWeapon_ReCheck = All::Panel_3Jqv_WeaponView_ReTurn = true; }},
    {All::RemoveWeapon, &All::Panel_3Jqv_RemoveWeapon_on, "Panel_3Jqv_RemoveWeapon", askDismantle},
    {All::TankUseData, &All::Panel_3Jqv_TankUseData_on, "Panel_3Jqv_TankUseData", askImportDrivingData},
    {All::ViewTip, &All::Panel_3Jqv_ViewTip_on, "Panel_3Jqv_ViewTip", showCatalogueEntry},
    {All::DeleteAll, &All::Panel_3Jqv_DeleteAll_on, "Panel_3Jqv_DeleteAll"},
    {All::Dps, &All::Panel_3Jqv_Dps_on, "Panel_3Jqv_Dps", showDamage},
    {All::Notes, &All::Panel_3Jqv_NoteTip_on, "Panel_3Jqv_NoteTip", nullptr, fillNotes, switchNotes},
    {.id = All::GeneralTip,
     .isOpen = &All::Panel_3Jqv_Tip_on,
     .panel = "Panel_3Jqv_Tip",
     .switched = switchTip,
     .forget = [] { All::Panel_3Jqv_Tip_text.clear(); }},
};

std::vector<Popup>& joined() {
  static std::vector<Popup> popups;
  return popups;
}

void takeOver(Popup& listed, const Popup& owners) {
  if (owners.isOpen) listed.isOpen = owners.isOpen;
  if (owners.panel) listed.panel = owners.panel;
  if (owners.appear) listed.appear = owners.appear;
  if (owners.fill) listed.fill = owners.fill;
  if (owners.switched) listed.switched = owners.switched;
  if (owners.forget) listed.forget = owners.forget;
  listed.isDevice |= owners.isDevice;
}

const DataCheck check("popups", [](Problems& problems) {
  for (const Popup& popup : allPopups()) {
    problems.require(popup.isOpen && popup.panel && hasTemplate(popup.panel),
                     join(popup.id, " needs a flag and a panel"));
    problems.require(std::ranges::count(joined(), popup.id, &Popup::id) < 2, join(popup.id, " has two owners"));
  }
});

}  // namespace

JoinPopup::JoinPopup(const Popup& popup) { joined().push_back(popup); }

std::span<const Popup> allPopups() {
  static const std::vector<Popup> popups = [] {
    std::vector<Popup> all(std::begin(kPopups), std::end(kPopups));
    for (const Popup& popup : joined()) {
      if (const auto listed = std::ranges::find(all, popup.id, &Popup::id); listed != all.end())
        takeOver(*listed, popup);
      else
        all.insert(all.end() - 1, popup);
    }
    return all;
  }();
  return popups;
}
