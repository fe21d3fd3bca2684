#include "menus/popups/UI_3Jqv_Repairkit.h"

#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "engine/ui/ui.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "items/Game_Items.h"
#include "items/Notices.h"
#include "menus/Figures.h"
#include "menus/VehicleView.h"

COMPONENT(UI_3Jqv_Repairkit);

namespace {

WearingPart partInRow(int row) { return WearingPart::of(Game::inTank() ? drivenVehicle() : nullptr, row); }

// The cheapest kit in the bag that is good enough; without one, the kind that the part asks for.
std::string kitFor(const WearingPart& part) {
  constexpr int kBestKit = 2;
  const auto kit = [](int level) { return join("Items_repairkit", level); };
  const int needed = clamp(part.repairLevel, 0, kBestKit);
  for (int level = needed; level <= kBestKit; ++level)
    if (Game_Items::GetNum(kit(level)) > 0) return kit(level);
  return kit(needed);
}

class UI_3Jqv_Repairkit_button : public Component {
 public:
  int Num = 0;  // its row

  void fields(Fields& f) override { f("Num", Num); }

  void pressed() override {
    UI_3Jqv_Repairkit::ReTurn = true;
    const WearingPart part = partInRow(Num);
    const std::string kit = kitFor(part);
    if (Game_Items::GetNum(kit) < 1) return notice::refuse("缺少" + Game_Items::nameOf(kit));
    if (UI_fire::Repairkit_CD > 0) return notice::refuse(join("修理间隔中..[ ", UI_fire::Repairkit_CD, " ]"));
    if (part.condition() >= WearingPart::kIntact) return notice::refuse("条件不足");

    Game_Items::Get_Items(kit, -1, true);
    *part.durability = WearingPart::kIntact;
    UI_3Jqv_Repairkit::on = false;
    UI_All::Tip(UI_All::Color_Blue + "修理完毕");
    UI_fire::Repairkit_CD = UI_fire::HpSp_UseCD;
    Game::Game_AllReTurn();
  }
};
COMPONENT(UI_3Jqv_Repairkit_button);

}  // namespace

// No kit mends a wreck, and whoever sits in one has to see it, and to get out.
void UI_3Jqv_Repairkit::lateFrame() {
  if (const RoleAttributes* body = statsOf(Game::Player_obj); body && body->Hp < 1) on = false;
  const bool appears = on && !Panel_3Jqv_Repairkit->ownActive();
  Panel_3Jqv_Repairkit->activate(on);
  if (std::exchange(ReTurn, false) || appears) fill();
}

void UI_3Jqv_Repairkit::fill() {
  const std::vector<Object*>& rows = ui::part(object(), "Rows").children();
  for (int i = 0; i < WearingPart::kRows; ++i) {
    const WearingPart part = partInRow(i);
    const bool damaged = part.condition() < WearingPart::kIntact;
    const std::string kit = kitFor(part);
    const int owned = Game_Items::GetNum(kit);

    part.show(*rows[i]);
    if (Game::User_Num == kRentedTank && !part.durability) ui::write(*rows[i], "label_Naijiu", "-/-");
    const std::string quote = damaged ? join(Game_Items::nameOf(kit), " 1个/拥有 ", owned, "个") : "无损坏";
    showPrice(ui::part(*rows[i], "label_Repair"), Game::inTank() ? quote : "-", damaged, owned > 0);
    rows[i]->findBelow<ui::Button>()->usable = damaged && owned > 0;
  }
}
