#include "core/SpecificObject_all.h"

#include "core/Game.h"
#include "core/Locations.h"
#include "dialogue/FeederTask_all.h"

COMPONENT(SpecificObject_all);

namespace {

// Where the coffin was left; until then, on an islet in the sea of Ur.
struct Grave {
  std::string area = "Scene_UrSea1";
  Vec2 place{63.9f, -84.9f};
  float angle = 98.36685f;

  static std::string key(const char* property) { return join("Tombstone_FeederTask_00006_", property); }

  static Grave stored() {
    const Grave usual;
    return {plain().getText(key("MapID"), usual.area),
            {plain().getFloat(key("X"), usual.place.x), plain().getFloat(key("Y"), usual.place.y)},
            plain().getFloat(key("Rot"), usual.angle)};
  }

  void store() const {
    plain().setText(key("MapID"), area);
    plain().setFloat(key("X"), place.x);
    plain().setFloat(key("Y"), place.y);
    plain().setFloat(key("Rot"), angle);
  }
};

}  // namespace

void SpecificObject_all::fields(Fields& f) {
  f("FeederTask_00009_1", FeederTask_00009_1);
  f("FeederTask_00009_2", FeederTask_00009_2);
  f("FeederTask_00009_3", FeederTask_00009_3);
}

void SpecificObject_all::started() { ReTurn = true; }

void SpecificObject_all::lateFrame() {
  if (!Game::Scene_TagObj) return;
  if (std::exchange(NowScene_obj, Game::Scene_TagObj) != Game::Scene_TagObj) ReTurn = true;
  if (std::exchange(ReTurn, false)) placeTombstone();
}

void SpecificObject_all::placeTombstone() {
  if (plain().getInt("FeederTask_00006_Save") < FeederTask_all::Finished) return removeTombstone();

  Grave grave = Grave::stored();
  if (!isAreaID(grave.area) || (grave.area == Game::TagScene_ID && Game::InSide_on)) {
    grave = {};
    grave.store();
  }
  if (grave.area != Game::TagScene_ID) return removeTombstone();

  const int stage = plain().getInt("FeederTask_00009_Save");
  const Ref<Object>& stone = stage == 2 ? FeederTask_00009_2 : stage == 1 ? FeederTask_00009_1 : FeederTask_00009_3;
  if (FeederTask_00009_obj && FeederTask_00009_obj->name == stone->name) return;
  removeTombstone();
  FeederTask_00009_obj = instantiate(*stone, grave.place, grave.angle);
}

void SpecificObject_all::removeTombstone() { destroy(std::exchange(FeederTask_00009_obj, nullptr)); }
