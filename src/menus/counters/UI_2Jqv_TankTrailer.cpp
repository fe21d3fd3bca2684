#include "menus/counters/UI_2Jqv_TankTrailer.h"

#include <algorithm>

#include "core/ClockText.h"
#include "core/Game.h"
#include "core/Game_EventTimer.h"
#include "core/Game_ToScene.h"
#include "core/Locations.h"
#include "engine/ui/ui.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "items/Notices.h"
#include "menus/Figures.h"
#include "party/Game_TeamEmail.h"
#include "vehicles/Player.h"
#include "vehicles/Player_Tow.h"

COMPONENT(UI_2Jqv_TankTrailer);

namespace {

const std::string kSender = "Shop";
const std::string kWhereabouts = "save_Tank_mapName", kOnTheRoad = "回收中", kWaiting = "等待接收中";

int& secondsLeft = Game_EventTimer::IsTankTrailer_timer;

int fullSeconds() { return plain().getInt("IsTankTrailer_timerMax"); }
bool isTravelling() { return secondsLeft >= 1; }
bool isWaiting() { return !isTravelling() && fullSeconds() >= 1; }
bool isTankDriven() { return Game::User_Num == kOwnTank; }
std::string orderingTown() { return plain().getText("TankTrailer_TagTownName", "-"); }

std::string spotPath(int spot) { return arrivalPath(join("OutDian_TankTrailer", spot)); }

int spotOfThisTown() {
  const KnownTown* town = knownTown(Game::TagScene_ID);
  return town ? town->trailerSpot : 0;
}

const DataCheck check("trailer spots", [](Problems& problems) {
  for (const KnownTown& town : knownTowns())
    if (town.trailerSpot != 0)
      problems.require(hasTemplate(spotPath(town.trailerSpot)),
                       join(town.gate.area, " needs the arrival OutDian_TankTrailer", town.trailerSpot,
                            ": in sight of its gate, with six units of room to the north"));
});

// What it takes to fetch the tank here.
struct Quote {
  int Price = 0, TankTrailer_Timer = 0;

  static Quote now() {
    const float way = Parking("Tank").distanceFromHere();
    return {toInt((way / 10 + 1) * 1500), journeySeconds(way)};
  }

  bool isAffordable() const { return secure().getInt("Gold") >= Price; }
};

void storeOrder(const std::string& area, int spot, int seconds) {
  secondsLeft = seconds;
  plain().setText("TankTrailer_TagTownID", area);
  plain().setInt("TankTrailer_OutDianID", spot);
  plain().setInt("IsTankTrailer_timer", seconds);
  plain().setInt("IsTankTrailer_timerMax", seconds);
  UI_2Jqv_TankTrailer::TankTrailer_Over = false;
}

class TowingDesk : public Component {
 public:
  void created() override { ui::onClick(object(), "Order", order); }

  void lateFrame() override {
    const Quote quote = Quote::now();
    const bool quotes = !isTravelling() && !isTankDriven(), waits = quotes && isWaiting();
    ui::write(object(), "label_TankMap", waits ? kWaiting : plain().getText(kWhereabouts, "-"));
    ui::write(object(), "label_NowMap", UI_fire::Town_name);
    ui::write(object(), "label_TrailerTimer",
              isTravelling() ? clockText(secondsLeft, 2)
              : quotes       ? clockText(quote.TankTrailer_Timer, 2)
                             : kNoClock);
    if (quotes)
      showCost(ui::part(object(), "label_Price"), quote.Price);
    else
      showPrice(ui::part(object(), "label_Price"), "--", false);

    if (isTravelling())
      showProgress(1 - clamp(float(secondsLeft) / float(std::max(fullSeconds(), 1)), 0, 1), "你的战车正在回来的路上");
    else if (waits)
      showProgress(1,
                   join(UI_All::Color_White, "你的战车已经抵达 ", UI_All::Color_Yellowish, "[", orderingTown(), "]"));
    else
      showProgress(0, "欢迎使用拖车服务");

    auto& button = ui::button(object(), "Order");
    button.usable = canOrder() && quote.isAffordable();
    button.text = isTravelling()  ? kOnTheRoad
                  : waits         ? (canOrder() ? "转移回收" : "回收完毕")
                  : button.usable ? "开始回收"
                                  : "无法回收";
  }

 private:
  static bool canOrder() {
    const bool waitsHere = isWaiting() && orderingTown() == UI_fire::Town_name;
    return !isTravelling() && !isTankDriven() && !waitsHere && spotOfThisTown() != 0;
  }

  static void order() {
    Game::Game_AllReTurn();
    if (isTankDriven()) return UI_All::Tip("你还有别的车？");
    if (!canOrder()) return;
    const Quote quote = Quote::now();
    if (!quote.isAffordable()) return notice::lacksGold(quote.Price - secure().getInt("Gold"));

    Game::GetGold(-quote.Price);
    storeOrder(Game::TagScene_ID, spotOfThisTown(), quote.TankTrailer_Timer);
    plain().setText("TankTrailer_TagTownName", UI_fire::Town_name);
    const Parking parking("Tank");
    parking.storePose(Game::Null_V3, 0);
    parking.storeArea("", kOnTheRoad);
    UI_All::Tip("已派人去回收了，请稍等");
    Game_TeamEmail::post(kSender, "你的战车正在回收中，请耐心等待");
  }

  void showProgress(float share, const std::string& tip) {
    ui::write(object(), "label_tip", tip);
    ui::bar(object(), "bar_obj").value = share;
    const Vec2 left = ui::part(object(), "Left_obj").localPlace(), right = ui::part(object(), "Right_obj").localPlace();
    ui::part(object(), "Tip_obj").localPlace(mix(left, right, share));
  }
};
COMPONENT(TowingDesk);

}  // namespace

void UI_2Jqv_TankTrailer::clearOrder() { storeOrder("", 0, 0); }

void UI_2Jqv_TankTrailer::lateFrame() {
  haul.pull();
  // Behind the cover the town has no name or coordinates yet, and nobody would see the truck.
  if (!TankTrailer_Over || Game_ToScene::isUnderWay() || isTankDriven()) return;
  if (plain().getText(kWhereabouts) != kWaiting) {
    plain().setText(kWhereabouts, kWaiting);
    Game_TeamEmail::post(kSender, join("你的战车已经抵达", orderingTown(), "，我们在那里等待你接收哦"));
  }
  if (plain().getText("TankTrailer_TagTownID") == Game::TagScene_ID) deliver();
}

void UI_2Jqv_TankTrailer::deliver() {
  // An imported order may name a spot that there is not.
  const Object* spot = findTemplate(spotPath(plain().getInt("TankTrailer_OutDianID")));
  const Vec2 place = spot ? spot->place() : Game::Player_Pos + Vec2{3, 0};
  const float angle = spot ? spot->angle() : 0;
  clearOrder();

  Object& tank = *Game::Player_tank_obj_Tag;
  tank.pose(place, angle);
  Game::Player_tank_paotai_obj_Tag->angle(angle);
  Game::ReTankPos_Save(place);
  Location{Game::TagScene_ID, spot ? spot->name : Game::TagOutDian_ID}.store("Tank");  // he may have come by ship
  Player::ReTurn = Player_Tow::ReTurn = Game::GC_ReTurn_on = UI_fire::Say_closedoor_on = true;

  haul.begin(tank, Game::ReTankPos_Save);
  notice::floatAt("回收完成！", place);
}
