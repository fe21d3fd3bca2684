// The train and the fax for people: both carry a party on foot for a fare a head. A row of either counter is a route,
// and shows wherever that route begins.
#include "areas/train_line/Map_InTrain.h"
#include "core/Arrival.h"
#include "core/Game.h"
#include "core/Game_ToScene.h"
#include "core/Locations.h"
#include "engine/ui/ui.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "menus/Figures.h"
#include "menus/VehicleView.h"
#include "party/Game_Team.h"

namespace {

class Route : public Component {
 public:
  void fields(Fields& f) override {
    f("from", from);
    f("destination", destination);
    f("Price_temp", Price_temp);
  }

  virtual bool isOffered() const = 0;

  void lateFrame() override {
    ui::write(object(), "label_tagName", destination);
    ui::write(object(), "label_num", join(passengers()));
    showCost(ui::part(object(), "label_price"), Price());
  }

  void book() {
    if (!isOnFoot()) return UI_All::Tip(oneIn(3) ? "有战车哟，还来这干什么？" : "战车可不能乘坐呢");
    if (secure().getInt("Gold") < Price()) return UI_All::Tip("金币不足");
    Game::GetGold(-Price());
    depart();
  }

 protected:
  std::string from;  // an area

  virtual void depart() = 0;

 private:
  std::string destination;  // its name
  int Price_temp = 0;       // a head

  static int passengers() { return Game_Team::Apc_ComeBack_Max + 1; }
  int Price() const { return Price_temp * passengers(); }
};

class UI_2Jqv_Train : public Route {
 public:
  void fields(Fields& f) override {
    Route::fields(f);
    f("station", station);
    f("ride", ride);
  }

  bool isOffered() const override {
    return station == Game::TrainStation_ID && (station != 0 || from == Game::TagScene_ID);
  }

 private:
  int station = 0;  // a halt outside any town, in place of `from`
  int ride = 0;

  void depart() override {
    UI_All::Tip("路途愉快");
    Map_InTrain::InTrain(ride);
  }
};
COMPONENT(UI_2Jqv_Train);

class UI_2Jqv_Transfer : public Route {
 public:
  void fields(Fields& f) override {
    Route::fields(f);
    f("area", goal.area);
    f("arrival", goal.arrival);
  }
  void validate(Problems& problems) override {
    if (const std::string fault = Arrival::faultOf(goal); !fault.empty()) problems.add(fault);
  }

  bool isOffered() const override { return from == Game::TagScene_ID; }

 private:
  Location goal;

  void depart() override {
    UI_All::Tip("乘客请站好指定位置，准备传送");
    Game_ToScene::IsFixed = Game_ToScene::IsPointFax = UI_fire::UI_open = false;
    Game_ToScene::ToScene(goal.area, goal.arrival, kOnFootOnly, kArea);
    UI_fire::Say_Transport_on = UI_fire::Say_Chongdian1_on = true;
  }
};
COMPONENT(UI_2Jqv_Transfer);

class UI_2Jqv_Train_button : public Component {
 public:
  void pressed() override { object().parent()->get<Route>().book(); }
};
COMPONENT(UI_2Jqv_Train_button);

class UI_2Jqv_Transfer_button : public UI_2Jqv_Train_button {};
COMPONENT(UI_2Jqv_Transfer_button);

class TicketOffice : public Component {
 public:
  void enabled() override {
    bool any = false;
    for (Object* row : ui::part(object(), "Routes").children()) {
      row->activate(row->get<Route>().isOffered());
      any |= row->ownActive();
    }
    ui::show(object(), "NoRoute", !any);
  }
};
COMPONENT(TicketOffice);

}  // namespace
