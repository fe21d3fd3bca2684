/*
 * Lets things and units that stand over a drop shrink, spin and vanish, then settles what the loss
 * means for each kind. Contacts enter whoever can fall in one list, and from then on the frame
 * loop alone drives an entry through hold, fall and landing. Landing either clears the entry's
 * object, which takes it off the list, or leaves it there until the area closes. Whatever is still
 * listed when the component is disabled or destroyed gets its old scale back.
 */
#include <algorithm>
#include <set>
#include <vector>

#include "areas/objects/Fittings.h"
#include "combat/fields/Bullet_Imprisonment.h"
#include "combat/hit/Buff_EarthquakeUp.h"
#include "combat/hit/RoleAttributes.h"
#include "core/Arrival.h"
#include "core/Game.h"
#include "core/Game_ToScene.h"
#include "core/view/MainCamera.h"
#include "core/view/ShakeCamera.h"
#include "dialogue/UI_NpcSay.h"
#include "enemies/machines/Mines.h"
#include "hero/Items_Ejector.h"
#include "hud/UI_fire.h"
#include "party/Game_Pet.h"
#include "party/Game_Team.h"
#include "units/AirFallResist.h"

namespace {

bool isThruster(const Object& unit) {
  bool found = false;
  unit.eachBelow<Items_Ejector>([&](const Items_Ejector&) { found = true; });
  return found;
}

bool isInTeam(const Object& unit) {
  return std::ranges::any_of(Game_Team::Apc, [&](const Ref<Object>& member) { return member == unit; });
}

// A LandMine or Bullet_Imprisonment passes without stats. A unit needs stats and a body, and must
// not be in the sky, under Buff_EarthquakeUp or the bearer of an Items_Ejector.
bool canFall(const Object& thing) {
  if (thing.find<LandMine>() || thing.find<Bullet_Imprisonment>()) return true;
  const auto* unit = thing.find<RoleAttributes>();
  return unit && thing.find<Body>() && !unit->IsInSky && !thing.find<Buff_EarthquakeUp>() && !isThruster(thing);
}

}  // namespace

// The drop beside a high place. Whoever stands over it for half a second falls: the player into the area below, where
// he does not survive it, an enemy to his death, the dog until the player leaves; and a companion has had enough of
// him.
class Map_AirFall : public Component {
 public:
  std::string DownTo_TagScene_Obj, DownTo_TagOutDian_Obj;  // the area below, and the arrival there

  void fields(Fields& f) override {
    f("DownTo_TagScene_Obj", DownTo_TagScene_Obj);
    f("DownTo_TagOutDian_Obj", DownTo_TagOutDian_Obj);
  }

  void validate(Problems& problems) override {
    requireTrigger(problems, object());
    if (const std::string fault = Arrival::faultOf({DownTo_TagScene_Obj, DownTo_TagOutDian_Obj}); !fault.empty())
      problems.add(fault);
  }

  void contactBegin(const Contact& contact) override { ToObj(contact.object); }
  void contactStay(const Contact& contact) override { ToObj(contact.object); }

  void frame() override {
    for (Faller& faller : fallers) {
      if (!faller.obj || !faller.obj->isActive()) continue;
      if (faller.isFalling)
        fall(faller);
      else if (hasNoHold(faller))
        beginFall(faller);
    }
    // Erased only after the loop, since erasing inside it would upset the iteration; landing just
    // clears the reference.
    std::erase_if(fallers, [](const Faller& faller) { return !faller.obj; });
  }

  void disabled() override { ReSize(); }
  void destroyed() override { ReSize(); }

 private:
  struct Faller {
    Ref<Object> obj;
    Vec2 scale;       // before its fall
    float timer = 0;  // s over the drop
    bool isFalling = false, isHidden = false;
    Vec2 place;  // where it fell
  };

  static constexpr std::size_t kMost = 100;
  static constexpr float kHoldSeconds = 0.5f, kSpin = 500;

  // Nobody is caught twice.
  void ToObj(Object& thing) {
    // The order matters: one who cannot fall yet is not entered in met, so a flyer who comes down
    // while still in contact is caught then.
    if (!canFall(thing) || !met.insert(thing).second || fallers.size() >= kMost) return;
    fallers.push_back({.obj = thing, .scale = thing.localScale()});
  }

  // A thing without stats falls at once. A unit must be over the drop for 0.5 s on end: after 0.4
  // s, one frame on firm ground puts the timer back to 0. In town a unit's timer stays at 0.
  static bool hasNoHold(Faller& faller) {
    const RoleAttributes* unit = statsOf(faller.obj);
    if (!unit) return true;
    const bool holds = !isOverDrop(*unit) || Game::InTown;
    faller.timer = holds ? 0 : faller.timer + frameTime();
    return faller.timer >= kHoldSeconds;
  }

  static void beginFall(Faller& faller) {
    faller.isFalling = true;
    faller.timer = 0;
    faller.place = faller.obj->place();
    if (isInTeam(*faller.obj) || Game_Pet::Pet_obj_Tag == faller.obj) MainCamera::LookAtTag(faller.place);
  }

  void fall(Faller& faller) {
    Object& falling = *faller.obj;
    // Put back in every frame of the fall, so that its own motion cannot carry it off the spot.
    falling.place(faller.place);
    falling.turn(kSpin * frameTime());
    if (RoleAttributes* unit = statsOf(faller.obj)) unit->State_Inaction = true;
    MainCamera::MC_temp = -3;
    // Both axes lose 1 a second: a body of scale 1 is gone after 1 s, one of 1.5 after 1.5 s. The
    // x axis alone decides the end.
    const Vec2 scale = falling.localScale() - Vec2{1, 1} * frameTime();
    falling.localScale({std::max(scale.x, 0.f), std::max(scale.y, 0.f)});
    if (scale.x > 0) return;
    faller.isFalling = false;
    UI_fire::Say_IsDown_on = true;
    land(faller);
  }

  void land(Faller& faller) {
    RoleAttributes* unit = statsOf(faller.obj);
    if (!unit) {
      destroy(std::exchange(faller.obj, nullptr));
    } else if (Game::Player_obj == faller.obj) {
      dropPlayer(*unit);
    } else if (isInTeam(*faller.obj)) {
      // The reference is cleared last because lose still needs it. Once it is cleared, ReSize
      // passes the companion over, so he stays hidden, with his scale already restored.
      leaveTeam(*unit);
      lose(faller, *unit, "啊啊……啊~");
      faller.obj->localScale(faller.scale);
      faller.obj = nullptr;
    } else if (Game_Pet::Pet_obj_Tag == faller.obj) {
      // The dog keeps his entry: frame skips him while he is inactive, and isHidden tells ReSize
      // to wake him.
      UI_fire::Say_Dog1_on = true;
      lose(faller, *unit, "汪汪……汪~");
    } else {
      unit->Hp = 0;
      unit->AirFall_SceneID = DownTo_TagScene_Obj;
      faller.obj = nullptr;
    }
  }

  void dropPlayer(RoleAttributes& body) const {
    Game::User_OnlyOne_State(true);
    ShakeCamera::quake(12);
    Game_ToScene::ToScene(DownTo_TagScene_Obj, DownTo_TagOutDian_Obj, kByLand, kArea);
    body.AirFall_SceneID = DownTo_TagScene_Obj;
  }

  static void lose(Faller& faller, const RoleAttributes& friendly, const std::string& cry) {
    MainCamera::LookAtTag(faller.place);
    UI_fire::Tip(UI_fire::Color_White, cry, faller.place, 2);
    UI_NpcSay::SayOn(friendly.Name, friendly.IconName, cry);
    faller.obj->activate(false);
    faller.isHidden = true;
  }

  static void leaveTeam(const RoleAttributes& member) {
    Game_Team::RelieveApc(member.ID, false);
    Game_Team::Feel(member.ID, -5);
  }

  // The area closes.
  void ReSize() {
    // The list is emptied first, so a second call, as when destroyed follows disabled, finds
    // nothing to do.
    for (const Faller& faller : std::exchange(fallers, {})) {
      if (!faller.obj) continue;
      faller.obj->localScale(faller.scale);
      if (faller.isHidden) faller.obj->activate(true);
      // A companion still in mid-fall counts as lost too. One who has landed has no object here
      // any more, so he is not dismissed twice.
      if (!faller.isFalling || !isInTeam(*faller.obj)) continue;
      leaveTeam(*statsOf(faller.obj));
      faller.obj->activate(false);
    }
  }

  std::set<Ref<Object>> met;
  std::vector<Faller> fallers;
};
COMPONENT(Map_AirFall);
