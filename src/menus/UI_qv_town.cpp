#include "menus/UI_qv_town.h"

#include <algorithm>

#include "areas/seas/Map_ShipInRoom.h"
#include "core/Arrival.h"
#include "core/Game.h"
#include "core/Game_ToScene.h"
#include "core/Locations.h"
#include "dialogue/UI_NpcSay.h"
#include "engine/draw/art.h"
#include "engine/ui/ui.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "items/Notices.h"
#include "menus/ItemCounters.h"
#include "menus/VehicleView.h"
#include "menus/counters/UI_2Jqv_Hotel.h"
#include "vehicles/Player_Ship.h"

COMPONENT(UI_qv_town);

namespace {

constexpr int kTabs = 8;

struct Service {
  std::string caption, clerk, portrait, greeting;
  std::string panel;                        // none for what no town offers
  std::string shop;                         // the picture of the room behind the clerk
  std::string captionAtSea, greetingAtSea;  // on the harbour side; to a ship
  std::string onFoot, inVehicle, inRented;  // remarks on how the customer has come

  void fields(Fields& f) {
    f.required("caption", caption);
    f("panel", panel);
    f.required("clerk", clerk);
    f.required("portrait", portrait);
    f.required("shop", shop);
    f.required("greeting", greeting);
    f("captionAtSea", captionAtSea);
    f("greetingAtSea", greetingAtSea);
    f("onFoot", onFoot);
    f("inVehicle", inVehicle);
    f("inRented", inRented);
  }
};

// A town, or one side of a port.
struct Town {
  std::string area, arrival;  // no arrival: any
  std::string name;
  std::vector<std::string> services;
  bool harbour = false;
  std::string interior, entrance;

  void fields(Fields& f) {
    f.required("area", area);
    f("arrival", arrival);
    f.required("name", name);
    f("services", services);
    f("harbour", harbour);
    f("interior", interior);
    f("entrance", entrance);
  }
};

struct Directory {
  std::map<std::string, Service> services;
  std::vector<Town> towns;

  void fields(Fields& f) {
    f("services", services);
    f("towns", towns);
  }
};

const Directory& directory() {
  static const auto table = readTable<Directory>("tables/town_services");
  return table;
}

const DataCheck check("town services", [](Problems& problems) {
  for (const auto& [name, service] : directory().services) {
    Art::require(problems, service.portrait);
    Art::require(problems, service.shop);
    problems.require(service.panel.empty() || hasTemplate(service.panel), name + " has no panel " + service.panel);
  }
  for (const Town& town : directory().towns) {
    for (const Location& place : {Location{town.area, town.arrival}, Location{town.interior, town.entrance}})
      if (!place.area.empty() && !place.arrival.empty() && !place.exists()) problems.add(Arrival::faultOf(place));
    problems.require(std::ssize(town.services) <= kTabs, town.area + " has more services than the page has tabs");
    for (const std::string& name : town.services)
      problems.require(directory().services.contains(name), join(town.area, " offers the unknown service ", name));
  }
});

bool isAtStop() { return Game::TrainStation_ID != 0 || Game::Transfer_ID != 0; }

// Where the player has arrived; a town without a name if that is nowhere known.
const Town& presentTown() {
  static const Town station{.name = "货运列车", .services = {"Train"}};
  static const Town terminal{.name = "人用传真机", .services = {"Transfer"}};
  static const Town nowhere;
  if (isAtStop()) return Game::Transfer_ID != 0 ? terminal : station;
  for (const Town& town : directory().towns)
    if (town.area == Game::TagScene_ID && (town.arrival.empty() || town.arrival == Game::TagOutDian_ID)) return town;
  return nowhere;
}

std::string tabCaption(const Town& town, int tab) {
  if (tab >= std::ssize(town.services)) return "";
  if (Game::Transfer_ID != 0) return "传送列表";
  const Service& service = directory().services.at(town.services[tab]);
  return town.harbour && !service.captionAtSea.empty() ? service.captionAtSea : service.caption;
}

void writeOnOneLine(ui::Button& tab, const std::string& caption) {
  constexpr float kFont = 21, kRoom = 112;
  tab.text = caption;
  tab.font = caption.empty() ? kFont : std::min(kFont, kRoom / float(decodeUtf8(caption).size()));
}

const std::string& remarkOf(const Service& service) {
  if (isOnFoot()) return service.onFoot;
  return Game::User_Num == kRentedTank && !service.inRented.empty() ? service.inRented : service.inVehicle;
}

// What is too long for one line of the bubble breaks where the speaker draws breath.
std::string fitToBubble(const std::string& speech) {
  constexpr std::size_t kLineLength = 12;
  std::u32string letters = decodeUtf8(speech);
  const std::size_t pause = letters.find_first_of(U"，！》");
  if (letters.size() > kLineLength && pause < kLineLength) letters.insert(pause + 1, 1, U'\n');
  return encodeUtf8(letters);
}

// A tab of the page, or the door: into the town's streets, into a ship's cabin or out of it.
class UI_qv_town_Tag : public Component {
 public:
  static constexpr int kDoor = 10000;
  int Num = 0;

  void fields(Fields& f) override { f("Num", Num); }

  void lateFrame() override {
    if (Num == kDoor) return;
    auto& button = object().get<ui::Button>();
    const bool exists = !button.text.empty();
    button.selected = exists && Num == UI_qv_town::Tag_Num;
    button.usable = exists && !button.selected;
    button.pictures.normal = button.selected ? "qv_tab_button_on" : exists ? "qv_tab_button_off" : "qv_tab_button_over";
  }

  void pressed() override {
    if (Num != kDoor) return choose();
    if (Game::InTown) return enterTown();
    if (Game::InShip_on) return Map_ShipInRoom::goOnDeck();
    if (const auto* ship = dynamic_cast<const Player_Ship*>(drivenVehicle())) enterCabin(*ship);
  }

 private:
  void choose() const {
    UI_qv_town::Tag_Num = Num;
    UI_qv_town::Refresh = true;
  }

  static void closeMenu() {
    UI_fire::UI_open = false;
    UI_fire::ReTurn = true;
  }

  static void goTo(const Location& place) {
    Game_ToScene::ToScene(place.area, place.arrival, kByLand, kArea);
    closeMenu();
  }

  static void enterTown() {
    const Town& town = presentTown();
    if (town.interior.empty()) return UI_All::Tip("地图未开放，请等待后续更新");
    if (town.entrance.empty()) return closeMenu();
    goTo({town.interior, town.entrance});
  }

  static void enterCabin(const Player_Ship& ship) {
    if (Game::IsFire) return notice::warn("战斗中，无法进入");
    Game::ReShipPos_Save(ship.ID, ship.object().place());
    Game::Player_human_obj_Tag->place(ship.object().place());
    Game::User_Num = kHunter;
    goTo({"Scene_ShipInRoom", "OutDian_Scene_ShipInRoom"});
  }
};
COMPONENT(UI_qv_town_Tag);

}  // namespace

void UI_qv_town::lateFrame() {
  if (std::exchange(Refresh, false)) clear();
  if (std::exchange(Tag_Num_Now, Tag_Num) != Tag_Num) layOut();
}

// Or the clerk would go on talking before the next counter, or out in the street.
void UI_qv_town::endRemark() const {
  if (!clerk.empty() && UI_NpcSay::PasserbyName == clerk) UI_NpcSay::NpcSay_on = false;
}

void UI_qv_town::clear() {
  endRemark();
  for (const auto& [name, counter] : counters) counter->activate(false);
  ui::show(object(), "Clerk", false);
  UI_2Jqv_TankItems::on = UI_2Jqv_HumanItems::on = UI_2Jqv_Hotel::on = false;
  Tag_Num_Now = kNoTab;
}

void UI_qv_town::layOut() {
  const Town& town = presentTown();
  ui::write(object(), "Label_town_name", town.name);
  ui::show(object(), "InTown_button_obj", !town.interior.empty());
  const std::vector<Object*>& tabs = ui::part(object(), "Tabs").children();
  for (int tab = 0; tab < kTabs; ++tab) writeOnOneLine(tabs[tab]->get<ui::Button>(), tabCaption(town, tab));
  if (Tag_Num < std::ssize(town.services)) openService(town.services[Tag_Num]);
}

void UI_qv_town::openService(const std::string& name) {
  const Service& service = directory().services.at(name);
  clerk = service.clerk;
  const bool atSea = Game::User_Num == kShip && !service.greetingAtSea.empty();
  ui::show(object(), "Clerk");
  ui::image(object(), "Booth").art = service.shop;
  ui::image(object(), "Npc_icon").art = service.portrait;
  ui::write(object(), "Npc_name", service.clerk);
  ui::write(object(), "Npc_sayText", fitToBubble(atSea ? service.greetingAtSea : service.greeting));

  if (!service.panel.empty()) {
    Ref<Object>& counter = counters[service.panel];
    if (!counter) counter = instantiateIn(load(service.panel), ui::part(object(), "Counter"));
    counter->activate(true);
  }
  if (const std::string& remark = remarkOf(service); !remark.empty())
    UI_NpcSay::SayOn(service.clerk, service.portrait, remark);
}
