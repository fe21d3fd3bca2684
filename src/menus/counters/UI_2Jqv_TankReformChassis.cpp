// The chassis shop turns each of the three holes into a mount for another kind of weapon, or plates it over.
#include "core/Game.h"
#include "engine/ui/ui.h"
#include "hud/UI_All.h"
#include "items/Game_TankWeapon.h"
#include "items/Notices.h"
#include "menus/Figures.h"
#include "menus/counters/Reform.h"

COMPONENT(UI_2Jqv_TankReformChassis);

namespace {

using Shop = UI_2Jqv_TankReformChassis;

struct HoleType {
  const char *state, *icon, *choice, *result;
};

// By the digit of the mount code.
constexpr HoleType kTypes[] = {
    {"-", "icon_null", "-", ""},
    {"主炮类型", "icon_Zhupao", "主炮", "主炮类型"},
    {"副炮类型", "icon_Fupao", "副炮", "副炮类型"},
    {"S-E类型", "icon_SE", "S-E", "S-E类型"},
    {"未开启", "icon_null", "关闭", "关闭"},
};
constexpr int kClosed = 4, kDefencePerClosedHole = 50;

std::string chassis() { return parts::inUse(parts::Kind::Chassis); }
std::string model() { return parts::modelOf(chassis()); }
std::string quotedName() { return join("[ ", parts::nameOf(model()), " ]"); }

Bill priceOf(int holes) {
  const std::int64_t grade = plain().getInt(model() + "_Slv", 1), weight = grade * grade + 1;
  return {parts::material(parts::Kind::Chassis), holes * 3 * weight, holes * (grade + 3) * 9000 * weight};
}

class UI_2Jqv_TankReformChassis_button : public Component {
 public:
  static constexpr int kReform = 999;
  int Num = kReform;         // otherwise its hole
  bool LeftOrRight = false;  // it steps backwards

  void fields(Fields& f) override {
    f("Num", Num);
    f("LeftOrRight", LeftOrRight);
  }

  void lateFrame() override {
    object().get<ui::Button>().usable =
        Game::User_Num == kOwnTank && Shop::CanReform && (Num != kReform || Shop::ChangeValue() > 0);
  }

  void pressed() override {
    if (Num == kReform) return Shop::ReformChassis_on();
    int& type = Shop::SetType.at(Num);
    type = LeftOrRight ? (type < 2 ? kClosed : type - 1) : type % kClosed + 1;
  }
};
COMPONENT(UI_2Jqv_TankReformChassis_button);

}  // namespace

int UI_2Jqv_TankReformChassis::ChangeValue() {
  int changes = 0;
  for (int hole = 0; hole < parts::MountCount; ++hole) changes += SetType[hole] != ChassisType[hole];
  return changes;
}

void UI_2Jqv_TankReformChassis::readChassis() {
  CanReform = plain().getInt(model() + "_CanReform") == 1;
  const std::string code = parts::mountCode(chassis());
  for (int hole = 0; hole < parts::MountCount; ++hole) ChassisType[hole] = code[hole] - parts::NoMount;
  const std::string mounted = chassis() + model() + code;
  if (std::exchange(chosenFor, mounted) != mounted) SetType = ChassisType;
}

void UI_2Jqv_TankReformChassis::ReformChassis_on() {
  if (Game::User_Num != kOwnTank) return notice::warn("嗯？");
  readChassis();
  if (!CanReform) return notice::warn(quotedName() + "无法改造");
  const Bill bill = priceOf(ChangeValue());
  if (bill.count < 1 || !bill.canBePaid()) return notice::warn("条件不足");

  bill.pay();
  UI_All::Tip(UI_All::Color_Yellowish + quotedName() + "已完成改造");
  int gained = 0;
  for (int hole = 0; hole < parts::MountCount; ++hole) {
    if (SetType[hole] == ChassisType[hole]) continue;
    UI_All::Tip(join(UI_All::Color_Blue, "穴", hole + 1, "改造为", kTypes[SetType[hole]].result));
    Game_TankWeapon::SetChassis(hole, SetType[hole]);
    if (SetType[hole] == kClosed) gained += kDefencePerClosedHole;
  }
  if (gained > 0) UI_All::Tip(join(UI_All::Color_Blue, "整体防御力提高", gained, "%"));
}

void UI_2Jqv_TankReformChassis::lateFrame() {
  readChassis();
  const bool present = Game::User_Num == kOwnTank;
  const std::string shown = present ? model() : "", tip = plain().getText(shown + "_Tip");
  ui::image(object(), "icon_chassis").art = partArt(shown);
  ui::write(object(), "label_chassisName", present ? parts::nameOf(shown) : "-");
  ui::write(object(), "label_chassisTip", tip.empty() ? "-" : inTwoLines(tip));
  ui::write(object(), "label_chassisSlv", present ? join(plain().getInt(shown + "_Slv", 1)) : "-");
  for (int hole = 0; hole < parts::MountCount; ++hole) showHole(hole, present);

  if (present && !CanReform)
    Bill::showNone(object(), "无法改造");
  else
    priceOf(present ? ChangeValue() : 0).show(object());
}

void UI_2Jqv_TankReformChassis::showHole(int hole, bool present) {
  Object& card = *ui::part(object(), "Holes").children()[hole];
  const int now = present ? ChassisType[hole] : 0, wanted = present ? SetType[hole] : 0;
  ui::image(card, "icon").art = kTypes[now].icon;
  ui::write(card, "label_type", kTypes[now].state);
  ui::write(card, "label_SetType", (wanted == now ? UI_All::Color_Grey : UI_All::Color_Blue) + kTypes[wanted].choice);
}
