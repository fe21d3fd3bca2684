// Scenery that follows the tide, the clock, the story or the player's steps.
#include <utility>

#include "areas/objects/Fittings.h"
#include "core/Game.h"
#include "core/Pacing.h"
#include "core/behaviours/Rotators.h"
#include "dialogue/UI_NpcSay.h"
#include "dialogue/Vocabulary.h"
#include "hud/UI_fire.h"

bool harboursShip() {
  for (int ship = 1; ship < Game::kShipSlots; ++ship)
    for (const std::string& key : {join("save_Ship", ship, "_mapID"), join("Ship", ship, "_StartMapID")})
      if (plain().getText(key) == Game::TagScene_ID) return true;
  return false;
}

namespace {

// Before it has been seen or touched.
void removeAtOnce(Object& object) {
  object.activate(false);
  destroy(object);
}

// Exists at one tide only. A ship of the player's that lies here keeps the water in.
class Scene_Seaside : public Component {
 public:
  enum Tide { kHigh = 0, kLow = 1 };
  int Num = kHigh;

  void fields(Fields& f) override { f("Num", Num); }

  void created() override {
    const bool fromTheCave = Game::TagOutDian_ID == "OutDian_Scene_RockSeasideB1F_To_UrSea1";
    if (!fromTheCave && !Game::Seaside_on) Game::Seaside_on = harboursShip();
    if (Num == (!fromTheCave && Game::Seaside_on ? kLow : kHigh)) removeAtOnce(object());
  }
};
COMPONENT(Scene_Seaside);

// A shelter: the weather stops a second after the player has come in, and is back a second after he has left.
class Scene_WeatherReTurn : public Component {
 public:
  void validate(Problems& problems) override { problems.require(object().find<Collider>(), "needs a collider"); }
  void started() override { object().get<Collider>().trigger(true); }
  void destroyed() override { Game::Weather_Clear = false; }  // or the next area's shelters would never answer

  void contactBegin(const Contact& contact) override { contactStay(contact); }
  void contactStay(const Contact& contact) override { isSensed |= isPlayer(contact); }

  // Asked anew in every step: a vehicle that he leaves standing here is the player no longer.
  void step() override {
    if (Late_timer > 0) return void(Late_timer -= frameTime());
    const bool wasInside = std::exchange(isInside, std::exchange(isSensed, false));
    if (isInside ? !Game::Weather_Clear : wasInside) {
      Game::Weather_Clear = isInside;
      isPending = true;
      timer = 0;
    }
    if (!isPending || !hasPassed(timer, 1)) return;
    isPending = false;
    Game::Weather_ReTurn = true;
  }

 private:
  float Late_timer = 1;  // s for which it still sleeps
  bool isSensed = false, isInside = false;
  bool isPending = false;  // the sky has yet to follow
  float timer = 0;
};
COMPONENT(Scene_WeatherReTurn);

// Is not there while a stored timer runs, or only then.
class Map_ByTagTimer_Destroy : public Component {
 public:
  std::string TagTimer_Name;
  bool IsGreaterThanZero = true;

  void fields(Fields& f) override {
    f("TagTimer_Name", TagTimer_Name);
    f("IsGreaterThanZero", IsGreaterThanZero);
  }

  void validate(Problems& problems) override {
    problems.require(!TagTimer_Name.empty(), "needs the key TagTimer_Name");
  }

  void started() override {
    if ((plain().getInt(TagTimer_Name) > 0) == IsGreaterThanZero) removeAtOnce(object());
  }
};
COMPONENT(Map_ByTagTimer_Destroy);

// A crater that glows at night.
class Map_MeteoriteCrater : public Component {
 public:
  Ref<Animator> MeteoriteCrater_red;

  void fields(Fields& f) override { f("MeteoriteCrater_red", MeteoriteCrater_red); }

  void validate(Problems& problems) override {
    requireStates(problems, "MeteoriteCrater_red", MeteoriteCrater_red, {"MeteoriteCrater_on", "MeteoriteCrater_off"});
  }

  void lateFrame() override {
    if (Game::ActionStop || !hasPassed(timer, 3) || on == Game::InNight_on) return;
    on = Game::InNight_on;
    MeteoriteCrater_red->play(on ? "MeteoriteCrater_on" : "MeteoriteCrater_off");
  }

 private:
  float timer = 3;
  bool on = false;
};
COMPONENT(Map_MeteoriteCrater);

// The giant lighthouse. Its beam goes on from where it was left, and its light puts Louis in mind of a lens.
class Map_GiantLightHouse : public Component {
 public:
  Ref<Object> Light_on_obj, Light_off_obj;  // the lamp, lit and dark
  Ref<RotAte> Light_obj;                    // the beam

  void fields(Fields& f) override {
    f("Light_on_obj", Light_on_obj);
    f("Light_off_obj", Light_off_obj);
    f("Light_obj", Light_obj);
  }

  void validate(Problems& problems) override {
    problems.require(Light_on_obj && Light_off_obj && Light_obj, "needs Light_on_obj, Light_off_obj and Light_obj");
  }

  void started() override { Light_obj->object().localAngle(plain().getFloat(kBeamKey)); }

  // It does not dazzle anybody who cannot see it yet.
  void lateFrame() override {
    if (UI_fire::ToNextScene_heidi_on) return;
    const bool powered = plain().getInt("GiantLightHouse_Light_on", 1) == 1;
    if (powered && !Light_on_obj->ownActive()) dazzle();
    Light_on_obj->activate(powered);
    Light_off_obj->activate(!powered);
    Light_obj->Speed = powered ? 5 : 0;
  }

  void destroyed() override {
    if (hasStarted() && Light_obj) plain().setFloat(kBeamKey, Light_obj->object().localAngle());
  }

 private:
  static constexpr const char* kBeamKey = "GiantLightHouse_Light_RotZ";

  static void dazzle() {
    const script::Call gift{.arguments = {std::string("Items_LensConsumeLv3"), std::string("Louis")}};
    if (script::findQuestion("lensGiftDue")->run(gift).number != 0) return UI_NpcSay::Say(100204);
    Game::note("啊……好耀眼……");
  }
};
COMPONENT(Map_GiantLightHouse);

}  // namespace
