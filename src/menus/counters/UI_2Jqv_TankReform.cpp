// The reform shop shows a part as it is beside what the next level would make of it.
#include "core/Game.h"
#include "engine/ui/ui.h"
#include "hud/UI_All.h"
#include "items/Notices.h"
#include "items/TankParts.h"
#include "menus/Figures.h"
#include "menus/VehicleView.h"
#include "menus/counters/Reform.h"
#include "party/Game_Hunter.h"
#include "vehicles/FittedVehicle.h"
#include "vehicles/Player.h"

COMPONENT(UI_2Jqv_TankReform);

namespace {

using Shop = UI_2Jqv_TankReform;
using parts::Kind;

const std::string kNone = "-";

const std::map<Kind, int> kPriceBase = {{Kind::Zhupao, 2000}, {Kind::Fupao, 1500}, {Kind::Se, 2400},
                                        {Kind::Cpu, 2400},    {Kind::Power, 2200}, {Kind::Chassis, 4600}};

const Vehicle* customer() { return Game::inTank() ? drivenVehicle() : nullptr; }

struct Part {
  std::string model, name;  // no model: an empty slot
  int level = 0;

  static Part of(const Vehicle* tank, int tab) {
    if (!tank) return {};
    if (tab == Shop::kCpu) return {tank->Id_Cpu, tank->Name_Cpu, tank->Lv_Cpu};
    if (tab == Shop::kEngine) return {tank->Id_Power, tank->Name_Power, tank->Lv_Power};
    if (tab == Shop::kChassis) return {tank->Id_Chassis, tank->Name_Chassis, tank->Lv_Chassis};
    const int slot = tab - Shop::kFirstWeapon;
    return {tank->Id_Weapon.at(slot), tank->Name_Weapon[slot], tank->Lv_Weapon[slot]};
  }

  int base(const char* column) const { return plain().getInt(model + column); }
  float nextExactly(const char* column) const { return levelFactor(level + 1) * float(base(column)); }
  int next(const char* column) const { return scaleByLevel(base(column), level + 1); }
};

// The own tank's instance of the part on a tab.
std::string instanceOn(int tab) {
  if (tab < Shop::kCpu) return parts::weaponOn(tab - Shop::kFirstWeapon);
  return parts::inUse(tab == Shop::kCpu ? Kind::Cpu : tab == Shop::kEngine ? Kind::Power : Kind::Chassis);
}

// Before and after.

struct Figure {
  std::string caption = kNone, before = kNone, after = kNone;
  bool staysAtTheTop = false;  // it does not turn into "Max"
};

std::string tons(float hundredths) { return withDecimals(hundredths / 100, 2) + "T"; }
std::string rounded(float speed) { return withDecimals(speed, 0); }
std::string unlessNone(int now, int shown) { return now < 1 ? kNone : join(shown); }

Figure weight(const Part& part, int now) { return {"重量：", tons(now), tons(part.nextExactly("_Weight_Value"))}; }
Figure defence(int now, int next) { return {"防御力：", join(now), join(next)}; }

std::vector<Figure> weaponFigures(const Vehicle& tank, const Part& part, int slot) {
  const bool own = Game::User_Num == kOwnTank;
  const int attack = tank.Fire_Weapon_atkUse[slot], armour = tank.Def_Weapon[slot],
            shells = tank.BulletMax_Weapon[slot];
  const int nextAttack =
      own ? Player::withBonuses(part.model, part.nextExactly("_Atk_Value")) : part.next("_Atk_Value");
  const int nextArmour = part.next("_Def_Value");
  return {{"攻击力：", unlessNone(attack, attack), unlessNone(attack, nextAttack)},
          {"防御力：", unlessNone(armour, armour), own ? join(nextArmour) : unlessNone(armour, nextArmour)},
          {"弹仓上限：", unlessNone(shells, shells), unlessNone(shells, part.next("_BulletMax_Value")), shells < 1},
          weight(part, tank.Weight_Weapon[slot])};
}

std::vector<Figure> cpuFigures(const Vehicle& tank, const Part& part) {
  return {{"瞄准速度：", rounded(tank.Rot_SpeedValue),
           join(Game_Hunter::Skill_TankRotSpeed + part.next("_RotSpeed_Value"))},
          defence(tank.Def_Cpu, part.next("_Def_Value")),
          weight(part, tank.Weight_Cpu)};
}

std::vector<Figure> engineFigures(const Vehicle& tank, const Part& part) {
  const float speed = plain().getFloat(part.model + "_MoveSpeed_Value") * levelFactor(part.level + 1) +
                      Game_Hunter::Skill_TankMoveSpeed;
  const int load = Game::User_Num == kOwnTank ? scaleByLevel(part.base("_Max_Value"), part.level) : tank.Max_Power;
  return {{"移动速度：", rounded(tank.Move_SpeedValue * 100), rounded(speed * 100)},
          defence(tank.Def_Power, part.next("_Def_Value")),
          {"最大载重：", tons(load), tons(part.nextExactly("_Max_Value"))},
          weight(part, tank.Weight_Power)};
}

std::vector<Figure> chassisFigures(const Vehicle& tank, const Part& part) {
  const auto* rented = dynamic_cast<const FittedVehicle*>(&tank);
  const int practice = rented ? rented->Use_Lv : Player::own()->UseExp_Lv;
  const int health = Vehicle::chassisHealth(part.base("_HpMax_Value"), part.level + 1, practice);
  return {{"耐力值：", join(tank.HpMax_Chassis), join(health)},
          defence(tank.Def_Chassis, part.next("_Def_Value") + 2 * practice),
          weight(part, tank.Weight_Chassis)};
}

std::vector<Figure> figuresOf(const Vehicle& tank, const Part& part, int tab) {
  if (tab == Shop::kCpu) return cpuFigures(tank, part);
  if (tab == Shop::kEngine) return engineFigures(tank, part);
  if (tab == Shop::kChassis) return chassisFigures(tank, part);
  return weaponFigures(tank, part, tab - Shop::kFirstWeapon);
}

void showFigures(Object& table, const Part& part, const std::vector<Figure>& figures) {
  for (std::size_t i = 0; i < table.children().size(); ++i) {
    Object& row = *table.children()[i];
    row.activate(i < figures.size());
    if (i >= figures.size()) continue;
    const Figure& figure = figures[i];
    ui::write(row, "Caption", figure.caption);
    ui::write(row, "Before", figure.before);
    ui::write(row, "After", part.level >= Shop::kTopLevel && !figure.staysAtTheTop ? "Max" : figure.after);
    ui::show(row, "Up", !part.model.empty());
  }
}

void showPart(Object& card, const Part& part) {
  const bool present = !part.model.empty();
  ui::image(card, "icon").art = present ? partArt(part.model) : "";
  ui::image(card, "Grade").art = present ? gradeArt(part.model) : "";
  ui::write(card, "label_name", present ? part.name : kNone);
  showGauge(ui::part(card, "label_lv"), part.level, Shop::kTopLevel);
  if (!present) ui::write(card, "label_lv", kNone);
}

class UI_2Jqv_TankReform_button : public Component {
 public:
  static constexpr int kReform = 0;
  int Num = kReform;  // otherwise its tab

  void fields(Fields& f) override { f("Num", Num); }

  void lateFrame() override {
    if (Num == kReform) return;
    auto& tab = object().get<ui::Button>();
    tab.selected = Num == Shop::Tab_Num;
    const Part part = Part::of(customer(), Num);
    ui::image(object(), "icon").art = part.model.empty() ? "" : partArt(part.model);
    ui::write(object(), "Level", part.model.empty() ? kNone : join("Lv.", part.level));
  }

  void pressed() override {
    if (!Game::inTank())
      UI_All::Tip("是要改造你？");
    else if (Num != kReform)
      Shop::Tab_Num = Num;
    else if (Game::User_Num == kOwnTank)
      Shop::Reform_on();
    Game::Game_AllReTurn();
  }
};
COMPONENT(UI_2Jqv_TankReform_button);

}  // namespace

Bill UI_2Jqv_TankReform::stepPrice(const std::string& model, int level) {
  const Kind kind = parts::kindOf(model);
  const std::int64_t base = kPriceBase.at(kind), grade = plain().getInt(model + "_Slv", 1);
  const float gold = float(base * grade + 2 * base) / 3.f * float(level * level + 1);
  return {parts::material(kind), 2 * (3 * level + grade) + 2, toInt(gold)};
}

// Level and price come from the store: the tank's own fields are a frame behind.
void UI_2Jqv_TankReform::Reform_on() {
  Game::Game_AllReTurn();
  const std::string instance = instanceOn(Tab_Num), model = parts::modelOf(instance);
  if (parts::kindOf(model) == Kind::None) return;
  const int level = parts::reformLevel(instance);
  const Bill bill = stepPrice(model, level);
  if (level >= kTopLevel || !bill.canBePaid()) return notice::warn("条件不足");
  secure().setInt(instance + "_Lv", level + 1);
  bill.pay();
}

void UI_2Jqv_TankReform::lateFrame() {
  const Vehicle* tank = customer();
  if (!tank) Tab_Num = kFirstWeapon;
  const Part part = Part::of(tank, Tab_Num);
  const bool present = parts::kindOf(part.model) != Kind::None;
  showPart(ui::part(object(), "Part"), part);
  showFigures(ui::part(object(), "Figures"), part, present ? figuresOf(*tank, part, Tab_Num) : std::vector<Figure>(4));

  Can_Reform = present && Game::User_Num == kOwnTank && part.level < kTopLevel;
  const Bill bill = Can_Reform ? stepPrice(part.model, part.level) : Bill{};
  if (Can_Reform)
    bill.show(object());
  else
    Bill::showNone(object(), present ? "无法改造" : kNone);
  ui::button(object(), "Reform").usable = Can_Reform && bill.canBePaid();
}
