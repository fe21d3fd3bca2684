#include "hud/EquipmentView.h"

#include <algorithm>

#include "core/ClockText.h"
#include "hud/HudScreen.h"
#include "hud/UI_All.h"
#include "items/Game_Items.h"
#include "items/TankParts.h"
#include "menus/popups/UI_3Jqv_WeaponView_button.h"
#include "vehicles/Player.h"
#include "weapons/Player_SpecialWeapon.h"

namespace {

using parts::Kind;

std::string targetsOf(const std::string& model) {
  const std::pair<const char*, const char*> kTargets[] = {
      {"_CanToLand", "地面"}, {"_CanToSky", "空中"}, {"_InWater", "水下"}};
  std::string list;
  for (const auto& [key, word] : kTargets) {
    const int reach = plain().getInt(model + key);
    if (reach == 1 || reach == 2) list += join(list.empty() ? "" : "、", reach == 2 ? "次-" : "", word);
  }
  return list;
}

std::string mountWords(const std::string& code) {
  std::string words;
  for (const char mount : parts::checkedMountCode(code)) {
    if (!words.empty()) words += ":";
    words += mount == parts::ZhupaoMount  ? "主"
             : mount == parts::FupaoMount ? "副"
             : mount == parts::SeMount    ? "SE"
                                          : "-";
  }
  return words;
}

std::string drivingTime(float seconds) { return seconds > 0 ? clockText(toInt(seconds), 2) : "--:--:--"; }

class Sheet {
 public:
  Sheet(const std::string& model, const std::string& instance)
      : model(model), instance(instance), kind(parts::kindOf(model)), owned(!instance.empty()) {
    if (!owned) return;
    level = std::min(parts::reformLevel(instance), 10);
    driving = parts::drivingLevel(instance);
  }

  std::string write() {
    if (const std::string about = plain().getText(model + "_Tip"); !about.empty())
      lines = UI_All::Color_Grey + about + "\n\n";
    if (owned) add("强化界限：", join(level, "/10"));
    add("强度：", join(plain().getInt(model + "_Slv", 1)));
    addFighting();
    addCarrying();
    if (kind == Kind::Chassis)
      addChassis();
    else
      addUpkeep();
    if (lines.ends_with('\n')) lines.pop_back();
    return lines;
  }

 private:
  void add(const char* caption, const std::string& value) {
    if (value.empty() || value == "0") return;
    lines += join(UI_All::Color_Grey, caption, UI_All::Color_Blue, value, "\n");
  }

  // In whole numbers, since a factor of 1.3 is not exact and would often come out one short.
  std::int64_t tenthsReformed(const char* property) const {
    return std::int64_t(10 + level) * plain().getInt(model + property);
  }
  std::string reformed(const char* property) const { return join(tenthsReformed(property) / 10); }
  std::string tons(const char* property) const {
    const std::int64_t hundredths = (tenthsReformed(property) + 5) / 10;
    return hundredths == 0 ? "" : withDecimals(double(hundredths) / 100, 2) + "T";
  }

  void addFighting() {
    add("攻击力：", reformed("_Atk_Value"));
    add("防御力：", reformed("_Def_Value"));
    if (const std::string shells = reformed("_BulletMax_Value"); shells != "0")
      add("弹药：", owned ? join(secure().getInt(instance + "_Bullet"), "/", shells) : shells);
    add("填装速度：", join(plain().getFloat(model + "_HitCD")));
    add("射程：", join(plain().getInt(model + "_Range")));
    if (parts::isWeapon(kind)) add("目标：", targetsOf(model));
    if (kind == Kind::Zhupao) add("特殊弹支持：", plain().getInt(model + "_SpecialWeapon") == 1 ? "发射型" : "无");
    add("瞄准速度：", reformed("_RotSpeed_Value"));
  }

  void addCarrying() {
    add("移动速度：", join(std::llround(double(plain().getFloat(model + "_MoveSpeed_Value")) * (10 + level) * 10)));
    add("最大载重：", tons("_Max_Value"));
    const std::int64_t health = plain().getInt(model + "_HpMax_Value");
    add("耐力值：", join(health + level * (health / 5) + driving * level * (health / 10) + driving * (health / 5)));
    add("重量：", tons("_Weight_Value"));
  }

  void addChassis() {
    add("配置：", mountWords(owned ? parts::mountCode(instance) : plain().getText(model + "_CanSetWeaponPos", "000")));
    if (!owned) return;
    add("驾驶等级：", join(driving));
    const int experience = secure().getInt(instance + "_UseExp_Exp");
    add("熟练度：", driving < parts::MaxLevel ? join(experience, "/", parts::experienceToLeave(driving)) : "Max");
    add("驾驶时间：", drivingTime(secure().getFloat(instance + "_UseExp_Timer")));
  }

  void addUpkeep() {
    if (owned) add("耐久：", join(secure().getInt(instance + "_Naijiu"), "/100"));
    const int kit = plain().getInt(model + "_RepairkitLv");
    if (kind != Kind::None) add("修理要求：", kit == 0 ? "初级" : kit == 1 ? "专业级" : kit == 2 ? "特级" : "");
  }

  const std::string &model, &instance;
  const Kind kind;
  const bool owned;
  int level = 0, driving = 0;
  std::string lines;
};

std::string typeLine(Kind kind) {
  const char* const kLines[] = {"", "类型：主炮", "类型：副炮", "类型：S-E", "类型：C装置", "类型：引擎", "类型：底盘"};
  return kLines[int(kind)];
}

struct Card {
  std::string art, name, type, text;
  int grade;
};

Card cardOf(const std::string& model, Kind kind, const std::string& instance) {
  return {parts::iconOf(model), parts::nameOf(model), typeLine(kind), partSheet(model, instance),
          plain().getInt(model + "_Slv", 1)};
}

void show(Object& panel, const Card& card) {
  ui::image(panel, "Card/Icon").art = itemArt(card.art);
  ui::image(panel, "Card/Grade").art = ui::artOr(join("Weapon_Slv", card.grade), "");
  ui::label(panel, "Card/Name").text = card.name;
  ui::label(panel, "Card/Type").text = card.type;
  ui::label(panel, "Card/Text").text = card.text;
  ui::widget<ui::ScrollView>(panel, "Card/Scroll").toTop();
}

// The card gives up the height that its text does not need, and stays in the middle of the screen.
void shortenToText(Object& card) {
  constexpr float kCard = 620, kWell = 424, kWindow = 400, kLeast = 64;
  const float spare = kWindow - clamp(ui::label(card, "Text").bounds().height, kLeast, kWindow);
  card.localPlace({0, -spare / 2});
  ui::image(card, "Window").size.y = kCard - spare;
  ui::image(card, "Well").size.y = kWell - spare;
  ui::widget<ui::ScrollView>(card, "Scroll").size.y = kWindow - spare;
}

// The picture, name and count of what is in one of the chassis' two special slots, and two lines about it.
void showFitting(Object& tab, const std::string& id, const char* whenEmpty, std::string needs, std::string strength) {
  const bool fitted = !id.empty();
  ui::image(tab, "Icon").art = itemArt(id);
  ui::label(tab, "Name").text =
      fitted ? UI_All::Color_Yellowish + Game_Items::nameOf(id) : UI_All::Color_Blue + whenEmpty;
  ui::label(tab, "Count").text = fitted ? join(secure().getInt(id)) : "-";
  ui::label(tab, "Needs").text = fitted ? std::move(needs) : "-";
  ui::label(tab, "Strength").text = fitted ? std::move(strength) : "-";
}

std::string launcherLine() {
  if (Player_SpecialWeapon::Use_SpecialWeapon_Need == 0) return UI_All::Color_Blue + "无需发射器";
  const int slot = Player_SpecialWeapon::Use_SpecialWeapon_SelectNum;
  const Player* tank = Player::own();
  if (!tank || slot < 0 || slot >= Vehicle::kSlots) return UI_All::Color_Grey + "缺少发射器";
  return UI_All::Color_Yellowish + parts::nameOf(parts::modelOf(tank->WeaponList[slot]));
}

void fillChassisSide(Object& side) {
  using Special = Player_SpecialWeapon;
  const int tab = UI_All::Panel_3jqv_SetChassis_TabNum;
  if (tab != 0 && tab != 1) return;
  ui::show(side, "Shell", tab == 0);
  ui::show(side, "Device", tab == 1);
  ui::button(side, "ShellTab").selected = tab == 0;
  ui::button(side, "DeviceTab").selected = tab == 1;

  const int attack = Special::Use_SpecialWeapon_Atk;
  showFitting(ui::part(side, "Shell"), Special::SpecialWeaponID, "缺少特殊弹", launcherLine(),
              attack < 1 ? "-" : join(attack));
  const std::string& fuel = Special::Use_AuxiliaryDevice_NeedID;
  showFitting(ui::part(side, "Device"), Special::AuxiliaryDeviceID, "缺少辅助装置",
              fuel.empty() ? "-" : Game_Items::nameOf(fuel),
              fuel.empty() ? "-" : join(Special::Use_AuxiliaryDevice_Power, "/100"));
}

void showSidePanel(Object& panel, Kind kind) {
  const bool isSetUpHere =
      (kind == Kind::Cpu || kind == Kind::Chassis) && parts::inUse(kind) == UI_All::TankWeaponListID;
  const bool cpu = isSetUpHere && kind == Kind::Cpu, chassis = isSetUpHere && kind == Kind::Chassis;
  const bool wide = isSetUpHere || parts::isWeapon(kind);
  ui::part(panel, "View").localPlace({wide ? -150.f : 0.f, 0});
  ui::part(panel, "Card/Close").localPlace({wide ? 604.f : 268.f, 298});
  ui::show(panel, "Panel_3jqv_SetWeapon", parts::isWeapon(kind));
  ui::show(panel, "Panel_3jqv_SetCpu", cpu);
  ui::show(panel, "Panel_3jqv_SetCpu/Intercept", cpu && Player::IsIntercept_on);
  ui::show(panel, "Panel_3jqv_SetCpu/ReactionTime", cpu && Player::IsReactionTime_on);
  ui::show(panel, "Panel_3jqv_SetChassis", chassis);
}

void showOwnedPart(Object& panel) {
  UI_All::Weapon_Pos = 999;
  UI_All::Weapon_SetPos = 0;
  UI_3Jqv_WeaponView_button::IsTip_ReTurn = true;

  const std::string& instance = UI_All::TankWeaponListID;
  const std::string model = parts::modelOf(instance);
  const Kind kind = parts::kindOf(model);
  if (kind != Kind::None) UI_All::TankWeaponListType = parts::word(kind);
  if (kind == Kind::Chassis) secure().setText(instance + "_CanSetWeaponPos", parts::mountCode(instance));
  showSidePanel(panel, parts::kindNamed(UI_All::TankWeaponListType));
  show(panel, cardOf(model, kind, instance));
}

}  // namespace

std::string partSheet(const std::string& model, const std::string& instance) { return Sheet(model, instance).write(); }

void fillOwnedPart(Object& panel) {
  if (std::exchange(UI_All::Panel_3Jqv_WeaponView_ReTurn, false)) showOwnedPart(panel);
  // In every frame: the tank works out a shell's attack only after the launcher was chosen.
  if (Object& side = ui::part(panel, "Panel_3jqv_SetChassis"); side.ownActive()) fillChassisSide(side);
}

void showCatalogueEntry(Object& panel) {
  const std::string& id = UI_All::ViewTipID;
  const Kind kind = parts::kindOf(UI_All::ViewTipType);
  if (UI_All::ViewTipType.find("Items") == std::string::npos)
    show(panel, cardOf(id, kind, ""));
  else
    show(panel, {id, Game_Items::nameOf(id), kind == Kind::None ? "类型：道具" : typeLine(kind),
                 UI_All::Color_Grey + plain().getText(id + "_tip"), 0});
  shortenToText(ui::part(panel, "Card"));
}
