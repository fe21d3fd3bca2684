/*
 * Fills the warehouse with a button for each bag entry and keeps the buttons in step with what the
 * bag holds. Work is done on request: ReTurn asks for new entries to be added, while raising
 * ReTurn_State only redraws, and lateFrame() notices either by comparing with drawnState. Buttons
 * whose item is gone are removed and their entries dropped from ItemsList, which is what lets
 * AddButton() list those entries again. created() must run before any of this, since the static
 * functions work through the scene references it copies. A pressed button hands its item name to
 * the use popup.
 */
#include "menus/UI_2Jqv_Items.h"

#include <algorithm>
#include <optional>

#include "core/Game.h"
#include "hud/HudScreen.h"
#include "hud/UI_All.h"
#include "hud/buttons/QuickItems.h"
#include "items/Game_Items.h"
#include "menus/VehicleView.h"
#include "menus/popups/UI_3Jqv_ItemsUse.h"

COMPONENT(UI_2Jqv_Items);

namespace {

constexpr int kFirstGroup = 3;  // of the catalogue's sort groups, which are listed downwards to 0

// Which bodies can use an item.
struct Restriction {
  bool UserOnlyByTank = false;
  bool OffIsInShip = false;
  // When set, only this User_Num may use the item, whatever the two flags say.
  std::optional<int> onlyBody;

  // The first match decides, and an item that matches nothing is free for every body. A quick item
  // that does not suit TheLiving is barred on foot; every quick item is barred in a ship.
  static Restriction of(const std::string& id) {
    if (id == "Items_FixedPointFax" || id == "Items_CampingTent") return {false, true, kHunter};
    if (id.starts_with("Items_SpecialSkill_") || id.starts_with("Items_Paint") || id == "Items_TankUseData")
      return {true, true, kOwnTank};
    if (id == "Items_chuanzhenNeed") return {true, true};
    if (const QuickItems* family = QuickItems::familyOf(id)) return {family->suits != QuickItems::TheLiving, true};
    return {};
  }

  bool barsControlledBody() const {
    if (onlyBody && Game::User_Num != *onlyBody) return true;
    if (OffIsInShip && Game::User_Num == kShip) return true;
    return UserOnlyByTank && isOnFoot();
  }
};

// A long name takes two lines, the second for what stands in brackets.
std::string fitToCell(const ui::Label& label, const std::string& name) {
  // Measured at the label's own font size. The split works on whole characters, since cutting
  // UTF-8 bytes in half could break one: nine letters without a bracket divide after the fourth.
  if (text::measure(name, {.size = label.font}).x <= label.size.x) return name;
  std::u32string letters = decodeUtf8(name);
  const std::size_t bracket = letters.find(U'（');
  letters.insert(bracket == letters.npos ? letters.size() / 2 : bracket, 1, U'\n');
  return encodeUtf8(letters);
}

// One item of the warehouse. Its cooldown cover shows how things stood at the last redraw.
class UI_2Jqv_Items_button : public Component {
 public:
  std::string Items_List;  // its bag entry
  std::string Items_Name;

  // The restriction and the family have to be set before redraw(), which reads both.
  void bind(const std::string& entry, const std::string& id) {
    Items_List = entry;
    object().name = Items_Name = id;
    icon->art = itemArt(id);
    label_name->text = fitToCell(*label_name, Game_Items::nameOf(id));
    restriction = Restriction::of(id);
    family = QuickItems::familyOf(id);
    redraw();
  }

  // The entry may have gone to another item while the page was closed.
  bool isInBag() const {
    return Game_Items::GetNum(Items_Name) > 0 && plain().getText(Items_List + "_Id") == Items_Name;
  }

  void redraw() {
    // Redrawing also writes: the count is cut to the item's cap and stored, so 120 held with a cap
    // of 99 is saved as 99.
    const int count = std::min(Game_Items::GetNum(Items_Name), Game_Items::capOf(Items_Name));
    secure().setInt(Items_Name, count);

    const bool restricted = restriction.barsControlledBody();
    const float UseCD = family ? *family->cooldownLeft : 0;
    label_cd->text = UseCD >= 1 ? join(toInt(UseCD)) : "";
    // A restricted item is fully covered. Otherwise the cover is the share of the cooldown left:
    // 15 of 60 gives 0.25. The larger of the two values divides, so 90 left of 60 gives 1 and not
    // more. UseCD of 1 or above implies a family, so the pointer is valid here.
    CdTop->amount = restricted ? 1 : UseCD >= 1 ? UseCD / std::max(*family->cooldown, UseCD) : 0;
    label_num->text = restricted ? "限制" : count > 1 ? join(count) : "";
    object().get<ui::Button>().usable = !restricted;
  }

  void fields(Fields& f) override {
    f("icon", icon);
    f("label_name", label_name);
    f("label_num", label_num);
    f("CdTop", CdTop);
    f("label_cd", label_cd);
  }

  void pressed() override {
    UI_3Jqv_ItemsUse::on = true;
    UI_All::ItemsName = Items_Name;
  }

 private:
  Ref<ui::Image> icon, CdTop;
  Ref<ui::Label> label_name, label_num, label_cd;
  Restriction restriction;
  const QuickItems* family = nullptr;
};
COMPONENT(UI_2Jqv_Items_button);

void redrawButtons() {
  for (Object* cell : UI_2Jqv_Items::Grid_Tag->children()) {
    if (!cell->ownActive()) continue;
    auto& button = cell->get<UI_2Jqv_Items_button>();
    if (button.isInBag()) {
      button.redraw();
    } else {
      // The entry's name is read from the button, so this must come before the cell is destroyed.
      // Deactivating the cell makes a later pass skip it.
      UI_2Jqv_Items::ItemsList.erase(button.Items_List);
      cell->activate(false);
      destroy(*cell);
    }
  }
}

}  // namespace

void UI_2Jqv_Items::AddButton(const std::string& Items_List) {
  const std::string id = plain().getText(Items_List + "_Id");
  // The emplace comes last, so an entry refused as empty or nameless is not recorded and can still
  // be listed later.
  if (Game_Items::GetNum(id) < 1 || Game_Items::nameOf(id).empty() || !ItemsList.emplace(Items_List, 1).second) return;
  instantiateIn(*Items_button, *Grid_Tag).get<UI_2Jqv_Items_button>().bind(Items_List, id);
  ScrollView->toTop();
}

void UI_2Jqv_Items::addMissingButtons() {
  std::array<std::vector<std::string>, kFirstGroup + 1> groups;
  for (int n = 0; n < Game_Items::ListMax; ++n) {
    const std::string id = plain().getText(Game_Items::listKey(n));
    if (id.empty()) continue;
    // Turns the group number round, so that 3 lands in the first list and 0 in the last; anything
    // above 3 joins the first. Negative groups are not shown. Within a group the bag order stays.
    if (const int group = plain().getInt(id + "_list"); group >= 0)
      groups[std::max(kFirstGroup - group, 0)].push_back(join("ItemsList_", n));
  }
  for (const auto& group : groups)
    for (const std::string& entry : group) AddButton(entry);
}

void UI_2Jqv_Items::fields(Fields& f) {
  f("Grid_Tag_obj", Grid_Tag_obj);
  f("Items_button_obj", Items_button_obj);
  f("ScrollView_obj", ScrollView_obj);
}

void UI_2Jqv_Items::created() {
  // The statics outlive the component, so entries from an earlier page would otherwise keep their
  // items from getting buttons.
  ItemsList.clear();
  Grid_Tag = Grid_Tag_obj;
  Grid_Tag2 = Grid_Tag_obj->get<ui::Grid>();
  Items_button = Items_button_obj;
  ScrollView = ScrollView_obj;
}

// Runs the update at once instead of waiting for the frame's own call, so the page is current as
// soon as it is enabled.
void UI_2Jqv_Items::enabled() {
  ReTurn = true;
  lateFrame();
}

void UI_2Jqv_Items::lateFrame() {
  // Taking the request clears it. A rebuild raises the state itself, so with drawnState 4 the
  // state becomes 5 and the comparison below lets it through.
  const bool rebuild = std::exchange(ReTurn, false);
  if (rebuild) ++ReTurn_State;
  if (std::exchange(drawnState, ReTurn_State) == ReTurn_State) return;
  redrawButtons();  // first, so that the entries of what has run out are free for new finds
  if (rebuild) addMissingButtons();
}
