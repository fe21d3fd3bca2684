// The supply counter: shells for the three slots and armour for the hull of whatever vehicle is driven.
#include <algorithm>

#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "engine/ui/ui.h"
#include "hud/UI_All.h"
#include "menus/Figures.h"
#include "menus/VehicleView.h"
#include "vehicles/Player.h"

namespace {

constexpr int kArmourPerGold = 10, kArmourPack = 1;  // the price of one pack

bool canPay(int price) { return secure().getInt("Gold") >= price; }

class UI_2Jqv_TankSupply : public Component {
 public:
  // These prices are shared by the page and its buttons, and hold for the vehicle last passed to
  // price().
  static inline PerSlot<int> Danjia_Weapon{};   // price of one pack
  static inline PerSlot<int> Quanjia_Weapon{};  // price of filling the slot; 0 when it is full
  static inline int Quanjia_Sp = 0;             // of filling the armour
  static inline int Quanjia_all = 0;            // of everything

  static void price(const Vehicle& vehicle);

  void lateFrame() override;

 private:
  // The defaults describe an empty row, so a default Line is what is shown for an empty slot or
  // when nothing is driven.
  struct Line {
    std::string model, name = "-", stock = "-", pack = "-", fill = "-";
    float share = 0;
    int packPrice = 0, fillPrice = 0;  // the latter 0 when it is full
  };

  static std::string fillText(int price) { return price < 1 ? "已满载" : join(price, " 金币"); }
  static std::string titleOf(const Vehicle& vehicle);
  static Line weaponLine(const Vehicle& vehicle, int slot);
  static Line armourLine(const Vehicle& vehicle);
  static void show(Object& row, const Line& line);
};
COMPONENT(UI_2Jqv_TankSupply);

// Recomputes all the shared prices from the vehicle's present stock. It has to run before
// weaponLine(), armourLine() or a button's cost is read.
void UI_2Jqv_TankSupply::price(const Vehicle& v) {
  constexpr int kDearestFill = 99'999'999;
  const std::int64_t armourMissing = std::int64_t(v.stats().Sp_max) - v.stats().Sp;
  // Ten points cost one gold, rounded down but at least 1: 57 missing points cost 5 and 4 missing
  // points cost 1.
  Quanjia_Sp = armourMissing < 1 ? 0 : std::max(clampCount(armourMissing / kArmourPerGold), 1);
  Quanjia_all = Quanjia_Sp;

  for (int slot = 0; slot < Vehicle::kSlots; ++slot) {
    // An empty slot or a weapon without a magazine is priced 0, which makes it count as full.
    const bool takesShells = !v.Id_Weapon[slot].empty() && v.BulletMax_Weapon[slot] > 0;
    const auto priceOf = [&](int shells) { return toInt(v.Supply_Weapon[slot] * float(shells)); };
    const int missing = v.BulletMax_Weapon[slot] - v.Bullet_Weapon[slot];
    // A pack costs at least 1 gold, so ten shells at 0.05 each are not free. Filling may come to
    // 0.
    Danjia_Weapon[slot] = takesShells ? clamp(priceOf(v.SupplyValue_Weapon[slot]), 1, kMostCount) : 0;
    // The upper limit keeps the sum in Quanjia_all within an int.
    Quanjia_Weapon[slot] = takesShells ? clamp(priceOf(missing), 0, kDearestFill) : 0;
    Quanjia_all += Quanjia_Weapon[slot];
  }
}

void UI_2Jqv_TankSupply::lateFrame() {
  const Vehicle* vehicle = drivenVehicle();
  if (vehicle) price(*vehicle);

  const std::vector<Object*>& rows = ui::part(object(), "Rows").children();
  // The children of "Rows" must be the weapon slots in order, followed by one row for the armour.
  for (int slot = 0; slot < Vehicle::kSlots; ++slot) show(*rows[slot], vehicle ? weaponLine(*vehicle, slot) : Line{});
  show(*rows[Vehicle::kSlots], vehicle ? armourLine(*vehicle) : Line{});
  ui::write(object(), "Vehicle", vehicle ? text::literal(titleOf(*vehicle)) : "-");
  showPrice(ui::part(object(), "Total"), vehicle ? fillText(Quanjia_all) : "-", vehicle && Quanjia_all > 0,
            canPay(Quanjia_all));
}

std::string UI_2Jqv_TankSupply::titleOf(const Vehicle& vehicle) {
  // Only the player's own tank gets a made-up title when it has no name; any other nameless
  // vehicle keeps its empty one.
  return vehicle.Name.empty() && Game::User_Num == kOwnTank ? Game::Player_Name + "的战车" : vehicle.Name;
}

UI_2Jqv_TankSupply::Line UI_2Jqv_TankSupply::weaponLine(const Vehicle& v, int slot) {
  if (v.Id_Weapon[slot].empty()) return {};
  Line line{.model = v.Id_Weapon[slot], .name = v.Name_Weapon[slot], .fill = fillText(Quanjia_Weapon[slot])};
  // A weapon without a magazine keeps its name and a "已满载" fill text but has dashes for stock and
  // pack. Returning here also spares the division below a zero.
  if (v.BulletMax_Weapon[slot] < 1) return line;
  line.stock = join(v.Bullet_Weapon[slot], "/", v.BulletMax_Weapon[slot]);
  line.pack = join(Danjia_Weapon[slot], "金币/", v.SupplyValue_Weapon[slot], "发");
  line.share = float(v.Bullet_Weapon[slot]) / float(v.BulletMax_Weapon[slot]);
  line.packPrice = Danjia_Weapon[slot];
  line.fillPrice = Quanjia_Weapon[slot];
  return line;
}

UI_2Jqv_TankSupply::Line UI_2Jqv_TankSupply::armourLine(const Vehicle& v) {
  const int held = v.stats().Sp, most = v.stats().Sp_max;
  // The values are given by position and must follow the order of Line's members. The pack text
  // repeats kArmourPack and kArmourPerGold in words, so it has to change with them.
  return {v.Id_Chassis,          v.Name_Chassis,
          join(held, "/", most), "1金币/10装甲",
          fillText(Quanjia_Sp),  most > 0 ? float(held) / float(most) : 0,
          kArmourPack,           Quanjia_Sp};
}

void UI_2Jqv_TankSupply::show(Object& row, const Line& line) {
  ui::image(row, "icon").art = partArt(line.model);
  ui::write(row, "label_name", line.name);
  ui::write(row, "label_tip", line.stock);
  // The pack is priced as available only while something is missing, hence the test on fillPrice
  // and not on packPrice.
  showPrice(ui::part(row, "label_dan"), line.pack, line.fillPrice > 0, canPay(line.packPrice));
  showPrice(ui::part(row, "label_quan"), line.fill, line.fillPrice > 0, canPay(line.fillPrice));
  ui::bar(row, "Gauge").value = clamp(line.share, 0, 1);
}

// Num 0 buys everything. Then come two buttons for each slot and for the armour: one pack, and all that is missing.
class UI_2Jqv_TankSupply_button : public Component {
 public:
  int Num = 0;

  void fields(Fields& f) override { f("Num", Num); }
  // Relies on the prices that the page last worked out; pressed() works them out again before any
  // gold moves.
  void lateFrame() override { object().get<ui::Button>().usable = isOnOffer(); }

  void pressed() override {
    Vehicle* vehicle = drivenVehicle();
    if (!vehicle) return UI_All::Tip(Game::User_Num == kHunter ? "这可是好几吨重的……" : "？？？");
    // The stock may have changed since the last frame, so the offer and the cost are taken from
    // fresh prices.
    Supply::price(*vehicle);
    if (!isOnOffer()) return;

    Game::GetGold(-cost());
    // Num 0 restocks every row, and buysPack() is false for it, so each row is filled up.
    for (int each = 0; each <= kArmourRow; ++each)
      if (Num == 0 || each == row()) restock(*vehicle, each);
    Game::Game_AllReTurn();
  }

 private:
  using Supply = UI_2Jqv_TankSupply;
  static constexpr int kArmourRow = Vehicle::kSlots;

  // Odd numbers buy a pack and even ones fill. With three slots, 1 and 2 are the first slot, and 7
  // and 8 the armour. Num 0 must be ruled out before this is used, since -1 / 2 is 0 and would
  // pass for the first slot.
  int row() const { return (Num - 1) / 2; }
  bool buysPack() const { return Num % 2 == 1; }

  // A pack is paid in full, however much of it fits.
  int cost() const {
    return !buysPack() ? costOfFilling() : row() == kArmourRow ? kArmourPack : Supply::Danjia_Weapon[row()];
  }
  int costOfFilling() const {
    if (Num == 0) return Supply::Quanjia_all;
    return row() == kArmourRow ? Supply::Quanjia_Sp : Supply::Quanjia_Weapon[row()];
  }
  // A pack, too, needs a filling cost of at least 1. With filling at 50, a pack at 20 and 30 gold
  // in hand, the pack can be bought and the filling cannot.
  bool isOnOffer() const { return costOfFilling() >= 1 && canPay(cost()); }

  void restock(Vehicle& v, int which) const {
    // Stock at or above the maximum is left as it is. A pack adds no more than fits: 95 of 100
    // with a pack of 10 ends at 100.
    const auto topUp = [this](int& held, int most, int pack) {
      if (held < most) held = buysPack() ? held + std::min(pack, most - held) : most;
    };
    if (which == kArmourRow)
      topUp(v.stats().Sp, v.stats().Sp_max, kArmourPerGold);
    else
      topUp(v.Bullet_Weapon[which], v.BulletMax_Weapon[which], v.SupplyValue_Weapon[which]);
  }
};
COMPONENT(UI_2Jqv_TankSupply_button);

}  // namespace
