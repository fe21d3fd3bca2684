// What makes an area look and sound right without touching the story.
#include <algorithm>
#include <map>

#include "areas/objects/Fittings.h"
#include "combat/hit/Buff_EarthquakeUp.h"
#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Locations.h"
#include "core/Pacing.h"
#include "core/randomOffset.h"
#include "engine/draw/particles.h"
#include "engine/sound.h"
#include "hud/UI_fire.h"
#include "items/UseTarget.h"

namespace {

// On the root of an area where the snow keeps every track.
class SoftGround : public Component {
 public:
  float seconds = 60;  // that a mark stays
  Color marks{0.4f, 0.52f, 0.66f, 0.6f}, dust{0.96f, 0.98f, 1, 0.5f};

  void fields(Fields& f) override {
    f("seconds", seconds);
    f("marks", marks);
    f("dust", dust);
  }
};
COMPONENT(SoftGround);

// The marks behind one track. They are wiped whenever their vehicle jumps, so that no line runs across the map.
class Map_TankTrack : public Component {
 public:
  Ref<Object> User_obj;           // the vehicle; none: the unit that it is a part of
  float TrailRenderer_time = 20;  // s that a mark stays
  bool onSoftGroundOnly = false;  // feet leave none elsewhere

  void fields(Fields& f) override {
    f("User_obj", User_obj);
    f("TrailRenderer_time", TrailRenderer_time);
    f("onSoftGroundOnly", onSoftGroundOnly);
  }

  void validate(Problems& problems) override { problems.require(object().find<Particles>(), "needs particles"); }
  void enabled() override { ClearTimer = 3; }

  void started() override {
    if (TrailRenderer_time == 0) TrailRenderer_time = 20;
    object().eachBelow<Particles>([&](const Particles& each) { colours.push_back(each.colour); });
    suitTheGround();
    if (const auto* unit = object().findAbove<RoleAttributes>(); unit && !User_obj) User_obj = unit->object();
  }

  // Late, so that it sees a jump before the marks are laid.
  void lateFrame() override {
    if (NowScene_obj != Game::Scene_TagObj) suitTheGround();
    if (hasLeftTheArea() || (ClearTimer <= 0 && nearsTheEdge())) ClearTimer = 3;
    if (User_obj && User_obj->find<Buff_EarthquakeUp>()) ClearTimer = std::max(ClearTimer, 0.5f);
    NowScene_obj = Game::Scene_TagObj;

    Particles& marks = object().get<Particles>();
    const bool Clear_on = ClearTimer > 0;
    marks.enable(!Clear_on && (isSoft || !onSoftGroundOnly));
    if (Clear_on) {
      marks.clear();
      ClearTimer -= frameTime();
    }
    object().depth(80);
  }

 private:
  Ref<Object> NowScene_obj;
  float ClearTimer = 3;  // s until it leaves marks again
  bool isSoft = false;
  std::vector<Color> colours;  // its own, then that of its dust

  void suitTheGround() {
    const auto* soft = Game::Scene_TagObj ? Game::Scene_TagObj->find<SoftGround>() : nullptr;
    isSoft = soft != nullptr;
    const float seconds = soft ? soft->seconds : TrailRenderer_time;
    object().get<Particles>().life = {seconds, seconds};
    std::size_t each = 0;
    object().eachBelow<Particles>([&](Particles& particles) {
      particles.colour = !soft ? colours[each] : each == 0 ? soft->marks : soft->dust;
      ++each;
    });
  }

  bool hasLeftTheArea() const {
    return !Game::Scene_TagObj || NowScene_obj != Game::Scene_TagObj || Game::GC_ReTurn_on || object().place().x > 9999;
  }

  bool nearsTheEdge() const {
    const Object& self = object();
    const auto hit = castRay(self.place(), self.place() + self.up() * 2, {.ignore = User_obj.get()});
    if (!hit || (hit->object->tag() != Tag::SceneEdge && hit->object->tag() != Tag::AirFall)) return false;
    // Corpses and chests share the edge's tag, but send nobody anywhere.
    return !hit->object->findAbove<RoleAttributes>() && !hit->object->findAbove<UseTarget>();
  }
};
COMPONENT(Map_TankTrack);

// A roof or a tree's crown that fades while the player is under it.
class Scene_Top : public Component {
 public:
  std::vector<Ref<Sprite>> obj;

  void fields(Fields& f) override { f("obj", obj); }

  void validate(Problems& problems) override {
    requireTrigger(problems, object());
    problems.require(!obj.empty(), "obj needs at least one sprite to fade");
  }

  // Asked anew in every step: a vehicle that he leaves standing here is the player no longer.
  void step() override { on = false; }
  void contactBegin(const Contact& contact) override { contactStay(contact); }
  void contactStay(const Contact& contact) override { on |= isPlayer(contact); }

  void lateFrame() override {
    if (Game::ActionStop || obj.empty()) return;
    on_timer = moveToward(on_timer, on ? 0 : 1, frameTime());
    obj[temp]->colour.a = on_timer;
    temp = (temp + 1) % obj.size();
  }

 private:
  bool on = false;
  float on_timer = 1;    // its opacity
  std::size_t temp = 0;  // one sprite a frame, however large the roof
};
COMPONENT(Scene_Top);

// Its sound rests while the menu is open.
class Scene_inUiColseSound : public Component {
 public:
  void frame() override {
    if (auto* voice = object().find<Sound>()) voice->mute = UI_fire::UI_open;
  }
};
COMPONENT(Scene_inUiColseSound);

// A searchlight that creeps round after the player.
class Map_tanzhaodeng : public Component {
 public:
  Ref<Object> Rot_obj;  // its head

  void fields(Fields& f) override { f("Rot_obj", Rot_obj); }
  void validate(Problems& problems) override { problems.require(bool(Rot_obj), "needs the head Rot_obj"); }
  void started() override { Rot_obj->angle(float(randomInt(0, 360))); }

  void step() override {
    if (Game::ActionStop || !Game::Main_Camera_obj) return;
    const float Rot_z = heading(object().place(), Game::Main_Camera_obj->place(), Rot_obj->angle());
    Rot_obj->angle(turnToward(Rot_obj->angle(), Rot_z, 3 * frameTime()));
  }
};
COMPONENT(Map_tanzhaodeng);

// Wanders about inside a rectangle of the area.
class Scene_RangeRandomMove : public Component {
 public:
  int X_min = 0, X_max = 0, Y_min = 0, Y_max = 0;
  float Speed = 0;
  bool NeedSeed = true;  // it rests while the player is far away
  bool RollCsys = true;  // it begins anywhere in the rectangle

  void fields(Fields& f) override {
    f("X_min", X_min);
    f("X_max", X_max);
    f("Y_min", Y_min);
    f("Y_max", Y_max);
    f("Speed", Speed);
    f("NeedSeed", NeedSeed);
    f("RollCsys", RollCsys);
  }

  void validate(Problems& problems) override {
    problems.require(X_min <= X_max && Y_min <= Y_max && (X_min < X_max || Y_min < Y_max),
                     "needs a rectangle from X_min, Y_min to X_max, Y_max");
  }

  void started() override {
    if (RollCsys) object().place({float(randomInt(X_min, X_max)), float(randomInt(Y_min, Y_max))});
  }

  void step() override {
    if (Game::ActionStop) return;
    Object& self = object();
    if (NeedSeed && hasPassed(timer, 1)) SeeOut = distance(self.place(), Game::Player_Pos) > float(Game::SeeOut);
    if (NeedSeed && SeeOut) return;

    if (hasPassed(move_timer, 5)) {
      move_timer = float(randomInt(0, 4));
      tag_v3 = self.place() + randomOffset(10);
    }
    Vec2 place = self.place();
    if (distance(place, tag_v3) >= 1) {
      self.face(tag_v3);
      place += self.up() * (Speed * frameTime());
    }
    self.place({clamp(place.x, X_min, X_max), clamp(place.y, Y_min, Y_max)});
  }

 private:
  float timer = 1;
  bool SeeOut = true;
  float move_timer = 5;
  Vec2 tag_v3;  // its goal
};
COMPONENT(Scene_RangeRandomMove);

// Marks in the areas, for whoever works on them: a town, a building, a kind of ground. They do nothing in play.
class Map_Town : public Component {
 public:
  void validate(Problems& problems) override {
    problems.require(knownTown(object().name), "a town needs its row in data/tables/towns.yaml");
  }
};
COMPONENT(Map_Town);

class Scene_BuildDisplacement : public Component {};
COMPONENT(Scene_BuildDisplacement);

class Map_TerrainProperties : public Component {
 public:
  int ID = 0;  // 1 land, 2 water, 3 ice
  std::map<Ref<Object>, int> Obj;

  void fields(Fields& f) override { f("ID", ID); }
};
COMPONENT(Map_TerrainProperties);

}  // namespace
