// The rental service: the counter on a town's page, the popup of a clerk in the street, and the delivery.
#include <algorithm>

#include "core/Game.h"
#include "core/Game_EventTimer.h"
#include "core/Game_ToScene.h"
#include "core/Locations.h"
#include "dialogue/UI_NpcSay.h"
#include "engine/ui/ui.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "items/Game_Items.h"
#include "items/Notices.h"
#include "menus/counters/Haul.h"
#include "party/Game_TeamEmail.h"
#include "vehicles/Berth.h"
#include "vehicles/Player_RentTank.h"

namespace {

const std::string kSender = "Shop", kFarewell = " 已归还\n\n欢迎下次光临";
const std::string kDueIn = "save_RentTank_GetSceneID";
const std::string kShipKey = "Items_ShipKey2";

// What is for hire: the tanks, or the ships.
struct Fleet {
  const char *key, *picture;
  const std::vector<Ref<Object>>& templates;

  int rented() const { return storedTemplateID(key, templates); }
  bool has(int id) const { return id > 0 && id < std::ssize(templates); }
  const FittedVehicle& model(int id) const { return templates.at(id)->get<FittedVehicle>(); }
};
const Fleet kTanks{"User_RentTankID", "RentTank_", Game::Player_RentTank_all_Tag};
const Fleet kShips{"User_RentShipID", "RentShip_", Game::Player_RentShip_all_Tag};

int score() { return secure().getInt("RentTank_RtScore"); }
void wishLuck() { Game_TeamEmail::post(kSender, "注意安全哟"); }
void thank() { Game_TeamEmail::post(kSender, join("谢谢惠顾，你当前的积分：", score())); }

void rentTank(int id, const Berth& spot) {
  Player_RentTank::clearRental();
  plain().setInt(kTanks.key, id);
  plain().setInt("RentTank_ReTurn", 1);
  spot.park(Parking("RentTank"));
  Location::stored("Human", Location::home()).store("RentTank");
  Game::Player_RentTank_obj_Tag = instantiate(*kTanks.templates[id], {});
  plain().setText(kDueIn, spot.area);
  wishLuck();
}

void returnTank() {
  if (kTanks.rented() == 0) return;
  UI_All::Tip(kTanks.model(kTanks.rented()).Name + kFarewell);
  Player_RentTank::clearRental();
  thank();
}

// A rental_row. The top row of a list shows what is rented, and takes it back.
void showRental(Object& row, const Fleet& fleet, int id, bool isTop) {
  const FittedVehicle* model = fleet.has(id) ? &fleet.model(id) : nullptr;
  ui::image(row, "icon").art = ui::artOr(join(fleet.picture, id), "Npc_0");
  ui::write(row, "label_name", model ? model->Name : "-");
  ui::write(row, "label_jiage", model ? withDecimals(model->Rate * 100, 0) + "%" : "-");
  ui::write(row, "label_tip", isTop ? join(score()) : model ? model->Tip : "");
  ui::Button& button = ui::button(row, "Buy");
  button.usable = model && (isTop || id != fleet.rented());
  button.text = isTop ? "归还" : id == fleet.rented() ? "使用中" : "租用";
}

// What the counter of one town offers.
struct TownFleet {
  int Outdian_ID = 0;  // it delivers to the arrival OutDian_RentTank<this>
  std::vector<int> models;

  std::string spotPath() const { return arrivalPath(join("OutDian_RentTank", Outdian_ID)); }

  void fields(Fields& f) {
    f.required("Outdian_ID", Outdian_ID);
    f.required("models", models);
  }
};

class RentalDesk : public Component {
 public:
  void fields(Fields& f) override {
    f("fleets", fleets);
    f("TankRent_button_obj", TankRent_button_obj);
  }

  void validate(Problems& problems) override {
    for (const auto& [town, fleet] : fleets)
      problems.require(hasTemplate(fleet.spotPath()),
                       join(town, " needs the arrival OutDian_RentTank", fleet.Outdian_ID,
                            ": in sight of its gate, with six units of room to the north"));
  }

  void enabled() override;

  void rent(int id) const {
    const Object& spot = load(fleets.at(Game::TagScene_ID).spotPath());
    returnTank();
    rentTank(id, {Game::TagScene_ID, UI_fire::Town_name, spot.place(), spot.angle()});
    UI_fire::UI_open = false;
  }

 private:
  std::map<std::string, TownFleet> fleets;
  Ref<Object> TankRent_button_obj;  // template of a row
};
COMPONENT(RentalDesk);

class UI_2Jqv_TankRent_button : public Component {
 public:
  int TankRentID = 0;
  bool IsTop = false;

  void fields(Fields& f) override { f("IsTop", IsTop); }
  void lateFrame() override { showRental(*object().parent(), kTanks, IsTop ? kTanks.rented() : TankRentID, IsTop); }

  void pressed() override {
    if (!IsTop) return object().findAbove<RentalDesk>()->rent(TankRentID);
    if (Game::User_Num == kRentedTank) UI_fire::UI_open = false;
    returnTank();
  }
};
COMPONENT(UI_2Jqv_TankRent_button);

void RentalDesk::enabled() {
  const auto here = fleets.find(Game::TagScene_ID);
  std::vector<int> TankRentList = here != fleets.end() ? here->second.models : std::vector<int>{};
  std::ranges::stable_partition(TankRentList, [](int id) { return id == kTanks.rented(); });
  Object& list = ui::part(object(), "List");
  list.get<ui::ScrollView>().toTop();
  const std::vector<Object*> rows = ui::rows(list, *TankRent_button_obj, TankRentList.size());
  for (std::size_t i = 0; i < rows.size(); ++i)
    rows[i]->findBelow<UI_2Jqv_TankRent_button>()->TankRentID = TankRentList[i];
}

class UI_3Jqv_ShopMan_Rent_button : public Component {
 public:
  void fields(Fields& f) override {
    f("Num", Num);
    f("IsTop", IsTop);
  }

  void lateFrame() override { showRental(*object().parent(), fleet(), RentID(), IsTop); }

  void pressed() override {
    if (!rentsShips())
      IsTop ? returnTank() : SetTankSavePos();
    else if (Game::User_Num == kShip && plain().getInt("User_ShipID") == Game::kRentedShipID)
      notice::warn("请先下船");
    else
      IsTop ? returnShip() : rentShip();
    UI_All::OpenOrClose_UI(UI_All::ShopManRent, false);
    Game::Game_AllReTurn();
  }

 private:
  int Num = 0;  // of the clerk's offers
  bool IsTop = false;

  static bool rentsShips() { return UI_All::ShopMan_Rent_Type == 2; }
  static const Fleet& fleet() { return rentsShips() ? kShips : kTanks; }
  int RentID() const { return IsTop ? fleet().rented() : UI_All::ShopMan_RentID[Num]; }
  const std::string& name() const { return fleet().model(RentID()).Name; }

  void announce(const char* sentTo) const {
    UI_All::Tip(
        join(UI_All::Color_Yellowish, "[", name(), "]\n", sentTo, Berth::ofClerk().address(), "\n\n记得好评哦！"));
  }

  void SetTankSavePos() const {
    announce("已使至");
    rentTank(RentID(), Berth::ofClerk());
  }

  void rentShip() const {
    if (UI_NpcSay::dockRefusal()) return notice::warn("暂时无法租贷");
    secure().setText("Ship2_Name", name());
    plain().setText(kShipKey + "_name", name() + "-启动钥匙");
    plain().setText(kShipKey + "_tip", "租贷船舰[" + name() + "]-启动钥匙");
    if (secure().getInt(kShipKey) < 1) Game_Items::Get_Items(kShipKey, 1, true);
    wishLuck();
    announce("已出航至");
    SetShipSavePos(RentID(), Berth::ofClerk());
  }

  void returnShip() const {
    Game_Items::Get_Items(kShipKey, -secure().getInt(kShipKey), true);
    UI_All::Tip(join(UI_All::Color_Yellowish, "[", name(), "]", kFarewell));
    thank();
    SetShipSavePos(0, {.name = "-"});
  }

  // The berth is its home too. The world makes the ship when that lies in the present area.
  static void SetShipSavePos(int id, const Berth& berth) {
    constexpr int kSlot = Game::kRentedShipID;
    destroy(std::exchange(Game::Player_Ship_all_Tag[kSlot], nullptr));
    secure().setInt("Ship2_Have", id != 0);
    plain().setInt(kShips.key, id);
    for (const char* key : {"RentShipID_Before", "Ship2_AutoBack_timer", "Ship2_AutoBack_on"}) plain().setInt(key, 0);
    Game_EventTimer::Ship_AutoBack_timer[kSlot] = 0;
    berth.assign(kSlot);
    berth.moor(kSlot);
  }
};
COMPONENT(UI_3Jqv_ShopMan_Rent_button);

// Has a new rental pulled in when the player first sees the area in which it waits.
class UI_2Jqv_TankRent : public Component {
 public:
  void lateFrame() override {
    haul.pull();
    Object* rental = Game::Player_RentTank_obj_Tag.get();
    if (!rental || Game_ToScene::isUnderWay() || !Game::Scene_TagObj) return;
    if (plain().getText(kDueIn) != Game::TagScene_ID) return;

    plain().setText(kDueIn, "");
    const Parking spot("RentTank");
    if (Game::hasCoordinates()) spot.storeCoordinates({Game::Coordinates_X, Game::Coordinates_Y});
    rental->pose(spot.place(), plain().getFloat(spot.key("rot")));
    haul.begin(*rental, Game::ReRentTankPos_Save);
  }

 private:
  Haul haul;
};
COMPONENT(UI_2Jqv_TankRent);

}  // namespace
